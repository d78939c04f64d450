/*
 * Checks the mesh window against the mesh interface "web" of the fixture, with two entries
 * registered for the FDB tab. The tests change rows at the router or fill in forms and compare
 * shown texts with stored or sent fields. The traceroute runs as a tool whose reply is made up
 * here.
 */
#include "tests/menus/interfaces/interfacetest.h"

namespace {

using sample::Mac, sample::Number;

class MeshMenu : public InterfaceTest {
protected:
    MeshMenu() {
        constexpr Mac address{2};
        router.add({.path = {16, 7}, .name = "entry"},
                   {{address("02:00:00:00:00:01"), sample::invalid(false)},
                    {address("02:00:00:00:00:02"), sample::invalid}});
    }
};

TEST_F(MeshMenu, TheDelayTravelsInTens) {
    constexpr Number delay{104};
    // The router holds a tenth of what is shown: 30 appears as 300, and 500 is stored as 50.
    router.set(*interfaces, web, {delay(30)});
    open("Mesh");
    openRow("web");
    turnTo("HWMP");
    EXPECT_EQ(textOf("RANN Propagation Delay"), "300");
    // 90 is a multiple of ten as well, but below what the field accepts.
    enter("RANN Propagation Delay", "90");
    expectRefused("RANN Propagation Delay");
    enter("RANN Propagation Delay", "500");
    press("OK");
    EXPECT_EQ(delay.of(stored(interfacesPath, web)), 50u);
}

TEST_F(MeshMenu, EitherAbilityMakesAPort) {
    router.add({.path = {16, 6}, .name = "port"});
    open("Mesh");
    turnTo("Ports");
    add();
    // radio has just the bit 0x10000 and lan has others, 0x22040, yet both can become ports.
    EXPECT_EQ(choices("Interface"), "lan, radio, wan");
    EXPECT_EQ(choices("Mesh"), "web");
}

TEST_F(MeshMenu, AnEntryThatIsNotInactiveIsActive) {
    open("Mesh");
    turnTo("FDB");
    EXPECT_EQ(flags("02:00:00:00:00:01"), "active");
    EXPECT_EQ(flags("02:00:00:00:00:02"), "");
}

TEST_F(MeshMenu, TheTracerouteWaitsForItsAddressAndKeepsTheOrderOfTheHops) {
    const Path path{16, 8};
    constexpr Number mesh{1}, hopLimit{3};
    constexpr Mac target{2};
    const auto trace = [](const nv::message&, unsigned, nv::message& reply) {
        constexpr Mac hop{4};
        // Id 2 comes before id 1 on purpose: sorting by id would turn the route around.
        sample::NestedList{STD_OBJS}.set(
            reply, {{sample::id(2), hop("02:00:00:00:00:09")}, {sample::id(1), hop("02:00:00:00:00:02")}});
    };
    router.tools = {{path, CMD_START, CMD_GETALL, CMD_CANCEL, trace}};
    open("Mesh");
    chooseFromRowMenu("web", "Mesh Traceroute");
    EXPECT_EQ(textOf("Mesh"), "web");
    // The mesh is filled in from the row, but without an address nothing may be started.
    EXPECT_TRUE(asked(path, CMD_START).empty());
    choose("Address", "02:00:00:00:00:02");
    press("Start");
    const nv::message started = lastAsked(path, CMD_START);
    EXPECT_EQ(mesh.of(started), web);
    EXPECT_EQ(target.of(started), sample::MacBytes("02:00:00:00:00:02"));
    // Nobody entered a limit; 255 is what the form proposes.
    EXPECT_EQ(hopLimit.of(started), 255u);
    wait(1000);
    EXPECT_EQ(column("Address"), "02:00:00:00:00:09, 02:00:00:00:00:02");
}

} // namespace
