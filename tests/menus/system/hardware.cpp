// The menus that depend on the board: Health, Ports, Drivers, Console, LEDs and Nestivo.
#include "demo/data/office.h"
#include "tests/menus/system/systemtest.h"

namespace {

using namespace sample;

using HardwareMenus = SystemMenu;

// The number caps is a bit mask, and the window shows the sensors whose bits are set: 0x0c gives
// Voltage and Temperature, 0x02 gives the three fan fields. Fan Speed is there even without the
// 0x02 bit.
TEST_F(HardwareMenus, HealthShowsTheSensorsThatTheRouterTellsOf) {
    constexpr Number caps{15}, voltage{13};
    const Text all = "Fan Mode, Use Fan, Active Fan, Voltage, Temperature, CPU Temperature, Current, "
                     "Power Consumtion, Core";
    // The section is kept because its mask is changed below while the window stays open.
    Section& health = serveItem({12, 1}, {caps(0x0c), voltage(123)});
    openSystem("Health");
    EXPECT_EQ(shownOf(all), "Voltage, Temperature");
    // The voltage travels in tenths of a volt, so 123 reads 12.3 V.
    EXPECT_EQ(textOf("Voltage"), "12.3 V");
    EXPECT_TRUE(hasField("Fan Speed"));
    for (auto [bits, shown] :
         {std::pair{0x02, "Fan Mode, Use Fan, Active Fan"}, std::pair{0x10, "CPU Temperature"},
          std::pair{0x20, "Power Consumtion"}, std::pair{0xc1, "Current"}}) {
        router.set(health, itemID, caps(bits));
        // Gives the open window time to take over the changed mask before its fields are compared.
        wait(3000);
        EXPECT_EQ(shownOf(all), shown);
    }
}

// The same mask means other sensors on this board: 0x05 gives Core and Board Temp., 0x40 gives
// Voltages. Core is counted in thousandths of a volt, so 1250 reads 1.250 V.
TEST_F(HardwareMenus, HealthOfAnX86HasOtherSensors) {
    constexpr Number caps{15}, core{1};
    becomeX86();
    Section& health = serveItem({12, 1}, {caps(0x05), core(1250), Flag{8}});
    openSystem("Health");
    EXPECT_EQ(shownOf("Voltage, Fan Speed, Core, Board Temp., Voltages"), "Core, Board Temp.");
    EXPECT_EQ(textOf("Core"), "1.250 V");
    EXPECT_EQ(status(), "enabled");
    router.set(health, itemID, {caps(0x40), Numbers{38}({3300})});
    wait(3000);
    EXPECT_EQ(shownOf("Core, Voltages"), "Voltages");
}

// The parameter tells whether the router plays an x86.
class BaudRates : public SystemMenu, public testing::WithParamInterface<bool> {};

TEST_P(BaudRates, StandByValueAndOnlyTheBoardsOwnIsSent) {
    const bool isX86 = GetParam();
    if (isX86) becomeX86();
    openSystem("Ports");
    EXPECT_EQ(columns(), "Name, Used By, Channels, Baud Rate, Flow Control");
    EXPECT_FALSE(find("Add"));
    EXPECT_TRUE(find("Remove"));
    openRow("serial0");
    // An x86 lacks the choice auto, which comes first on the other boards.
    EXPECT_TRUE(choices("Baud Rate").starts_with(isX86 ? "50, 75, 110, 134" : "auto, 50, 75, 110, 134"));
    choose("Baud Rate", "1200");
    press("OK");
    // The request carries the rate itself and not its place in the choices, which a leading auto
    // shifts by one.
    EXPECT_EQ(Number{3}.of(lastAsked({52, 1}, CMD_SETOBJ)), 1200u);
    EXPECT_EQ(cell("serial0", "Baud Rate"), "1200");
}

// Bool() yields false and true, so the test runs for both sorts of board.
INSTANTIATE_TEST_SUITE_P(OnX86, BaudRates, testing::Bool());

TEST_F(HardwareMenus, NewRemoteAccessIsOpenToAllAndHasNoTcpPort) {
    serveList({83, 1}, {});
    openSystem("Ports");
    turnTo("Remote Access");
    add();
    EXPECT_EQ(textOf("Protocol"), "rfc2217");
    EXPECT_EQ(textOf("TCP Port"), "");
    press("OK");
    const nv::message added = lastAsked({83, 1}, CMD_ADDOBJ);
    EXPECT_EQ(Address{3}.of(added), Ip("0.0.0.0"));
    EXPECT_EQ(Address{4}.of(added), Ip("255.255.255.255"));
    // A port that the form shows as empty goes out as 0.
    EXPECT_EQ(Number{5}.of(added), 0u);
    EXPECT_EQ(cell(0, "Remote Address"), "");
}

TEST_F(HardwareMenus, ADriverTakesTheResourcesOfItsType) {
    // The numbers 1024 and 1028 occur twice, as a text and as a number: typeName and flags belong
    // to a driver type, the other three fields to a driver.
    constexpr sample::Text typeName{1024}, loadedName{1028};
    constexpr Number flags{1028}, type{1027}, io{1024};
    const Text resources = "IO, IRQ, MEM, ISDN Protocol";
    becomeX86();
    // Types and drivers share the path {6}. The list command 1024 is what tells the types apart.
    router.add({.path = {6}, .name = "driver type", .listCommand = 1024},
               {{id(7), typeName("network card"), flags(0x3)}, {id(8), typeName("phone card"), flags(0xc)}});
    serveList({6}, {{loadedName("built in"), dynamic}});
    openSystem("Drivers");
    EXPECT_EQ(column("Driver"), "built in");
    add();
    choose("Driver-Type", "phone card");
    // The flags follow the order of the resources from the lowest bit: 0xc frees the third and
    // fourth, 0x3 the first two. Choosing both types in turn shows that the fields of the former
    // are locked again.
    EXPECT_EQ(editableOf(resources), "MEM, ISDN Protocol");
    choose("Driver-Type", "network card");
    EXPECT_EQ(editableOf(resources), "IO, IRQ");
    // The field reads hexadecimal digits without a prefix, hence 0x2f8 in the request below.
    enter("IO", "2f8");
    press("OK");
    // The type is sent as the id of the chosen entry, 7 for the network card, not as its name.
    EXPECT_EQ(type.of(lastAsked({6}, CMD_ADDOBJ)), 7u);
    EXPECT_EQ(io.of(lastAsked({6}, CMD_ADDOBJ)), 0x2f8u);
}

TEST_F(HardwareMenus, AConsoleOfAnX86IsOnAPortOrVirtual) {
    constexpr Number port{1}, virtualConsole{2};
    becomeX86();
    serveList({52, 1}, {{id(1), sample::Text{1}("serial0")}});
    // The first console has a port and noID for its virtual console, the second has no port field
    // at all. Each gets its title and its row name from the one that it has.
    serveList({37, 1}, {{port(1), virtualConsole(noID)}, virtualConsole(2)});
    openSystem("Console");
    EXPECT_TRUE(find("Screen"));
    // Joined, the two cells are empty only if both are.
    EXPECT_EQ(cell("serial0", "VC#") + cell("2", "Port"), "");
    openRow("serial0");
    EXPECT_EQ(title(), "Console <serial0>");
    EXPECT_EQ(shownOf("Port, VC#"), "Port");
    close();
    openRow("2");
    EXPECT_EQ(title(), "Console <2>");
    EXPECT_EQ(shownOf("Port, VC#"), "VC#");
    enter("Term", "vt102");
    press("OK");
    // The port is hidden in this form, so the request must leave the field out instead of sending
    // a value for it.
    EXPECT_FALSE(lastAsked({37, 1}, CMD_SETOBJ).findU32(port.number));
}

TEST_F(HardwareMenus, OtherBoardsHaveNoScreenAndLoadNoDrivers) {
    serveList({37, 1}, {sample::Text{3}("vt102")});
    openSystem("Console");
    EXPECT_FALSE(find("Screen"));
    EXPECT_EQ(columns(), "Port, Term");
    openRow("vt102");
    // The snapshot is compared after the restore, which has to choose the same variant of the
    // console form again.
    const Text before = windows();
    restoreWindows();
    EXPECT_EQ(windows(), before) << "although the variant for x86 is the first at the path";
    openSystem("Drivers");
    EXPECT_FALSE(find("Add"));
    // 1024 is the command that lists the driver types. Without the Add button nobody needs them,
    // so no such request may go out.
    EXPECT_TRUE(asked({6}, 1024).empty());
}

TEST_F(HardwareMenus, AnLedTriggerAsksForWhatItsTypeNeeds) {
    serveList({118, 2}, {});
    openSystem("LEDs");
    add();
    for (auto [type, needed] :
         {std::pair{"interface status", "Interface"}, std::pair{"interface activity", "Interface"},
          std::pair{"flash access", ""}, std::pair{"wireless signal strength", "Interface"},
          std::pair{"wireless status", "Interface"}, std::pair{"modem signal", "Modem Signal Threshold"}}) {
        choose("Type", type);
        EXPECT_EQ(editableOf("Interface, Modem Signal Threshold"), needed) << type;
    }
    // The type is still the last one of the loop above, so the threshold can be edited. Both
    // limits are exclusive: -113 to -51 is taken, -114 and -50 are refused.
    for (auto [threshold, isTaken] : {std::pair{"-50", false}, std::pair{"-114", false},
                                      std::pair{"-51", true}, std::pair{"-113", true}}) {
        enter("Modem Signal Threshold", threshold);
        EXPECT_EQ(refusalOf("Apply").empty(), isTaken) << threshold;
    }
}

TEST_F(HardwareMenus, AnotherTypeOfLedTriggerSendsTheFieldsThatItBrings) {
    constexpr Number kind{2}, port{4}, threshold{5};
    const Path triggers{118, 2};
    // The first two triggers come without the fields that their new types need, so what the form
    // shows for these must be sent as well. The third already has a threshold, but 0 lies outside
    // the range that the form takes.
    serveList(triggers, {{kind(7)}, {kind(7)}, {kind(6), threshold(0)}});
    openSystem("LEDs");
    openRow(0);
    choose("Type", "interface status");
    const Text shown = textOf("Interface");
    press("OK");
    EXPECT_EQ(port.of(lastAsked(triggers, CMD_SETOBJ)), ether1) << "and not none: it showed " << shown;

    openRow(1);
    choose("Type", "modem signal");
    EXPECT_EQ(textOf("Modem Signal Threshold"), "-51");
    press("OK");
    // A message holds unsigned numbers, so -51 travels as 4294967245 and is cast back here.
    EXPECT_EQ(int(threshold.of(lastAsked(triggers, CMD_SETOBJ))), -51);

    openRow(2);
    enter("Modem Signal Threshold", "-60");
    // This ends at the value with which a fresh field starts. It must still be sent, because the
    // router holds 0.
    enter("Modem Signal Threshold", "-51");
    press("OK");
    EXPECT_EQ(int(threshold.of(lastAsked(triggers, CMD_SETOBJ))), -51);
}

// Nestivo

const Path machinePath{109, 1};

TEST_F(HardwareMenus, OtherBoardsHaveNoVirtualMachines) {
    becomeX86();
    EXPECT_EQ(launcher().find("Nestivo"), Text::npos);
    open("Interfaces");
    EXPECT_EQ(kinds().find("Virtual Ethernet"), Text::npos);
}

TEST_F(HardwareMenus, AVirtualMachineIsAddedAndStarted) {
    constexpr unsigned start = 3;
    // The list is served with one more command, so that the router knows the start request.
    serveList(machinePath, {}, {start});
    open("Nestivo");
    add();
    EXPECT_EQ(textOf("Name") + " " + textOf("Memory Size"), "ntv1 16");
    // The smallest size is 4: 3 is refused and keeps the form open for the next try.
    enter("Memory Size", "3");
    EXPECT_EQ(refusalOf("OK"), "Wrong Memory Size");
    enter("Memory Size", "4");
    press("OK");
    chooseFromRowMenu("ntv1", "Start");
    // The machine is started by its id, 1 for the first one added, and not by its name.
    EXPECT_EQ(id.of(lastAsked(machinePath, start)), 1u);
}

TEST_F(HardwareMenus, AMachinesConsoleOpensATerminal) {
    serveList(machinePath, {{id(5), listedName("guest")}});
    open("Nestivo");
    chooseFromRowMenu("guest", "Console");
    EXPECT_EQ(title(), "Nestivo guest");
}

TEST_F(HardwareMenus, AMachinesInterfaceIsStaticOrDynamic) {
    const Text byType = "Static Interface, Dynamic MAC Address, Dynamic Bridge";
    serveList(machinePath, {{id(5), listedName("guest")}});
    serveList({109, 3}, {});
    open("Nestivo");
    turnTo("Interfaces");
    add();
    // A new interface starts as a static one. The type decides which of the two groups of fields
    // is shown.
    EXPECT_EQ(shownOf(byType), "Static Interface");
    choose("Type", "dynamic");
    EXPECT_EQ(shownOf(byType), "Dynamic MAC Address, Dynamic Bridge");
    EXPECT_EQ(textOf("Dynamic Bridge"), "none");
    // These are the two ends of one link, so they may not get the same address.
    EXPECT_NE(textOf("VM MAC Address"), textOf("Dynamic MAC Address"));
    press("OK");
    // The user has chosen no machine, so the id of the sole one, 5, is sent.
    EXPECT_EQ(Number{1}.of(lastAsked({109, 3}, CMD_ADDOBJ)), 5u);
}

TEST_F(HardwareMenus, VirtualEthernetIsAKindOfInterface) {
    open("Interfaces");
    add("Virtual Ethernet");
    press("OK");
    // The form is confirmed untouched, so the name vif1 is its own proposal.
    EXPECT_EQ(cell("vif1", "Type"), "Virtual Ethernet");
}

} // namespace
