/*
 * Drives the interface list and the forms of its kinds: Ethernet ports, tunnels, VLAN, VRRP,
 * bonding and LTE. The interfaces come from the fixture, whose kinds and ability bits decide which
 * tabs, choices and editable fields appear. Most tests open the list, act in a form and then
 * compare the message that was sent, or the stored row, with what the form showed. The LTE tests
 * register tools instead, which are started, polled and cancelled by three commands of their own.
 */
#include "menus/shared/interfaces.h"

#include "app/mainwindow.h"
#include "tests/menus/interfaces/interfacetest.h"

namespace {

constexpr sample::Number mtuField{0x10064}, l2Mtu{0x10065};

// The list

TEST_F(InterfaceTest, EachTabShowsItsKindAndTheFirstShowsAll) {
    open("Interfaces");
    EXPECT_EQ(tabs(), "Interface, Ethernet, EoIP Tunnel, IP Tunnel, GRE Tunnel, VLAN, VRRP, Bonding, LTE");
    // Rows are sorted by name and not by the order in which the fixture adds them. The kind of
    // radio is unknown to the menus, which is why its type is just "Interface".
    EXPECT_EQ(column("Name"), "console, lan, modem, office, radio, wan, web");
    EXPECT_EQ(column("Type"), "Ethernet, Ethernet, LTE, Bridge, Interface, Ethernet, Mesh");
    // Bridge and Mesh can be added here although they have no tab of their own. Just the start is
    // compared, so further kinds may follow.
    EXPECT_TRUE(kinds().starts_with("EoIP Tunnel, IP Tunnel, GRE Tunnel, VLAN, VRRP, Bonding, Bridge, Mesh"))
        << kinds();
    turnTo("Ethernet");
    EXPECT_EQ(column("Name"), "console, lan, wan");
    EXPECT_FALSE(find("Add")) << "ports are what the board has";
    EXPECT_TRUE(columns().starts_with("Name, Type, MTU, L2 MTU, Tx, Rx")) << columns();
}

TEST_F(InterfaceTest, CountersFollowTheRouterEverySecond) {
    // These need more than 32 bits: the 5,000,000,000 used below exceeds 4,294,967,295.
    constexpr sample::BigNumber sentRate{0x100d4}, receivedRate{0x100d3};
    unsigned long long rate = 2000;
    // The callback captures rate by reference, so a later assignment to the local changes what the
    // router reports next.
    interfaces->update = [&](unsigned, nv::message& fields, unsigned) { // nobody is told of these
        sentRate.set(fields, rate);
        receivedRate.set(fields, 2 * rate);
    };
    open("Interfaces");
    openRow("wan");
    turnTo("Traffic");
    // The rate changes after the form was filled, so the new texts can come only from the poll
    // within the second waited for.
    rate = 5'000'000'000;
    takeRequests();
    wait(1000);
    EXPECT_EQ(lastAsked(interfacesPath, CMD_GETALL).getU32(STD_DETAILS), 0x102u);
    EXPECT_EQ(textOf("Tx/Rx Rate"), "5.0 Gbps, 10.0 Gbps");
    raise("Interface List");
    EXPECT_EQ(cell("wan", "Tx"), "5.0 Gbps");
    // The callback refers to a local of this test, while the router belongs to the fixture and
    // lives on after the body; it must not be called any more.
    interfaces->update = {};
}

TEST_F(InterfaceTest, DisablingIsUndone) {
    open("Interfaces");
    select("lan");
    press("Disable");
    EXPECT_EQ(flags("lan"), "disabled");
    EXPECT_TRUE(sample::disabled.of(stored(interfacesPath, lan)));
    // Undo stands in the toolbar of the main window, so it is looked up there by its label.
    for (IWindow* button : shownBelow(getMainToolbar()))
        if (labelOf(button) == "Undo") click(button);
    EXPECT_EQ(flags("lan"), "");
}

TEST_F(InterfaceTest, LinksAreKnownWithoutAWindow) {
    EXPECT_EQ(interfaceLink("wan"), 0u) << "there is no list yet";
    logIn();
    EXPECT_EQ(interfaceLink("wan"), 11u);
    EXPECT_EQ(interfaceLink(lan), 12u);
    // Names have to match as a whole: neither a beginning, a longer name nor an empty one finds
    // wan. 0 is the answer for an unknown interface.
    for (const char* unknown : {"wa", "wan2", ""}) EXPECT_EQ(interfaceLink(unknown), 0u) << unknown;
    EXPECT_EQ(interfaceLink(99u), 0u);

    // The lookup has to follow a rename at once; the old name must stop answering, or a caller
    // would get the link of an interface no longer called that.
    router.set(*interfaces, wan, {name("uplink"), link(21)});
    talk();
    EXPECT_EQ(interfaceLink("uplink"), 21u);
    EXPECT_EQ(interfaceLink("wan"), 0u);
}

// Ethernet

TEST_F(InterfaceTest, APortOfASwitchChipHasMore) {
    constexpr sample::Number receiveLimit{1017}, sendLimit{1018}, masterPort{1016};
    open("Interfaces");
    turnTo("Ethernet");
    // "Reset Counters" is there for a switch chip alone; the test for other boards expects the
    // menu to end one entry earlier.
    EXPECT_TRUE(rowMenu("lan").ends_with("Blink, Reset MAC Address, Reset Counters")) << rowMenu("lan");
    chooseFromRowMenu("lan", "Reset Counters");
    EXPECT_EQ(lastAsked(interfacesPath, 1001).getU32(STD_ID), lan);

    openRow("lan");
    EXPECT_EQ(tabs(), "General, Ethernet, Status, Overall Stats, Rx Stats, Tx Stats, Traffic");
    EXPECT_TRUE(hasField("PoE Out"));
    EXPECT_EQ(textOf("Switch"), "");
    EXPECT_EQ(choices("Master Port"), "console, lan, none, wan");
    EXPECT_EQ(choices("Bandwidth (Rx/Tx)"), "unlimited, 64k, 128k, 256k, 512k, 1M, 2M, 4M, 5M, 8M, 10M");
    choose("Master Port", "wan");
    // A bare number is sent as it is, 300, whereas "1M" from the list becomes 1000. Index 1 is the
    // second half of the pair, the limit for sending.
    enter("Bandwidth (Rx/Tx)", "300");
    choose("Bandwidth (Rx/Tx)", "1M", 1);
    press("OK");
    const nv::message saved = lastAsked(interfacesPath, CMD_SETOBJ);
    EXPECT_EQ(masterPort.of(saved), wan);
    EXPECT_EQ(receiveLimit.of(saved), 300u);
    EXPECT_EQ(sendLimit.of(saved), 1000u);
    EXPECT_FALSE(saved.hasField(nv::makeTag(1152, nv::u64Type))) << "counters are the router's";
    EXPECT_EQ(cell("lan", "Rx Bandwidth"), "300");
}

TEST_F(InterfaceTest, OnOtherBoardsNothingOfASwitchChipIsShownOrSent) {
    // The board is changed before anything is opened, so that the launcher, the columns and the
    // tabs are made for it.
    becomeX86();
    EXPECT_EQ(launcher().find("Switch"), Text::npos);
    open("Interfaces");
    turnTo("Ethernet");
    EXPECT_TRUE(columns().ends_with("Rx Errors")) << columns();
    EXPECT_TRUE(rowMenu("lan").ends_with("Blink, Reset MAC Address")) << rowMenu("lan");

    openRow("lan");
    EXPECT_EQ(tabs(), "General, Ethernet, Status, Traffic");
    for (const char* field : {"Master Port", "Bandwidth (Rx/Tx)", "Switch", "PoE Out"})
        EXPECT_FALSE(hasField(field)) << field;
    EXPECT_TRUE(buttons().ends_with("Blink Reset MAC Address")) << buttons();
    // The MTU is changed so that the save has something to carry, among which the switch chip's
    // fields must not turn up.
    enter("MTU", "1400");
    press("OK");
    const nv::message saved = lastAsked(interfacesPath, CMD_SETOBJ);
    EXPECT_EQ(mtuField.of(saved), 1400u);
    // 1016 to 1018 are the master port and the two limits that the test above finds in its save.
    for (unsigned field : {1016, 1017, 1018, 1023})
        EXPECT_FALSE(saved.hasField(nv::makeTag(field, nv::u32Type))) << field;
}

TEST_F(InterfaceTest, OnlyWhoHasAnL2MtuCanChangeIt) {
    open("Interfaces");
    // console has abilities 0, unlike lan, whose value can be changed and is stored below.
    openRow("console");
    EXPECT_FALSE(isEditable("L2 MTU"));
    close();
    openRow("lan");
    enter("L2 MTU", "1598");
    press("OK");
    EXPECT_EQ(l2Mtu.of(stored(interfacesPath, lan)), 1598u);
}

// The kinds that the user adds

TEST_F(InterfaceTest, ANewOneProposesItsNameAndMtuAndTellsItsKind) {
    struct Case {
        const char *kind, *name, *mtu;
    };
    open("Interfaces");
    // The tunnels propose 1500 less their overhead: 20 bytes for an IPv4 header gives 1480, and 4
    // more for GRE give 1476. EoIP stays at 1500.
    for (const Case& each : {Case{"EoIP Tunnel", "eoip-tunnel1", "1500"},
                             {"IP Tunnel", "ipip1", "1480"},
                             {"GRE Tunnel", "gre-tunnel1", "1476"},
                             {"VLAN", "vlan1", "1500"},
                             {"VRRP", "vrrp1", "1500"},
                             {"Bonding", "bonding1", "1500"},
                             {"Bridge", "bridge1", "1500"}}) {
        // Each form is closed without saving, so no proposed name gets taken. For Bridge the
        // number is 1 although office is a bridge already: the number depends on the names in use,
        // not on how many there are of the kind.
        add(each.kind);
        EXPECT_EQ(textOf("Type"), each.kind);
        EXPECT_EQ(textOf("Name"), each.name);
        EXPECT_EQ(textOf("MTU"), each.mtu);
        close();
    }
}

TEST_F(InterfaceTest, AVlanIsAddedUnderItsCarrier) {
    constexpr sample::Number vlanID{2001}, carrier{2002};
    open("Interfaces");
    add("VLAN");
    // Of the fixture's interfaces, office and wan have the ability bit 0x200: 0x22240 & 0x200 is
    // 0x200 for wan, but 0x22040 & 0x200 is 0 for lan.
    EXPECT_EQ(choices("Interface"), "office, wan");
    // A VLAN ID has 12 bits, so 4096 is the first number that doesn't fit.
    enter("VLAN ID", "4096");
    expectRefused("VLAN ID");
    enter("VLAN ID", "20");
    // Nobody has chosen wan; the form proposes it, and the message has to carry what was visible.
    EXPECT_EQ(textOf("Interface"), "wan");
    press("OK");
    const nv::message added = lastAsked(interfacesPath, CMD_ADDOBJ);
    EXPECT_EQ(kind.of(added), 30u);
    EXPECT_EQ(vlanID.of(added), 20u);
    EXPECT_EQ(carrier.of(added), wan) << "what the form showed";
    // By name vlan1 would come before wan; it stands after it because wan is its carrier.
    EXPECT_EQ(column("Name"), "console, lan, modem, office, radio, wan, vlan1, web");
}

TEST_F(InterfaceTest, TunnelsNeedTheirEnds) {
    constexpr sample::Mac address{1001};
    constexpr sample::Number dscp{1003};
    open("Interfaces");
    add("EoIP Tunnel");
    // An EoIP tunnel needs the remote address only, as the OK below shows, whereas an IP tunnel
    // asks for both ends.
    expectRefused("Remote Address");
    enter("Remote Address", "198.51.100.7");
    press("OK");
    const nv::bytes random = address.of(lastAsked(interfacesPath, CMD_ADDOBJ));
    // This has to stop the test on failure, since the next line reads the first byte.
    ASSERT_EQ(random.size(), 6u);
    // In the first byte of a MAC address bit 0 marks a group and bit 1 a locally administered
    // address, so the two lowest bits must read binary 10. The other bits are random and can't be
    // compared.
    EXPECT_EQ(random[0] & 3, 2) << "locally administered, and no group";

    add("IP Tunnel");
    enter("Remote Address", "198.51.100.7");
    expectRefused("Local Address");
    enter("Local Address", "192.0.2.1");
    // DSCP has six bits, so 63 is the largest value. "inherit" is sent as 256, outside that range,
    // and can't be confused with a real one.
    enter("DSCP", "64");
    expectRefused("DSCP");
    choose("DSCP", "inherit");
    press("OK");
    EXPECT_EQ(dscp.of(lastAsked(interfacesPath, CMD_ADDOBJ)), 256u);
    EXPECT_EQ(asked(interfacesPath, CMD_ADDOBJ).size(), 1u);
}

TEST_F(InterfaceTest, VrrpFollowsItsVersionAndHidesItsPassword) {
    constexpr sample::Number state{10};
    constexpr sample::Text password{9};
    // The router tells the password in clear text, so hiding it is the task of the list.
    const unsigned id =
        router.insert(*interfaces, {name("gateway"), kind(3), state(1), password("swordfish")});
    open("Interfaces");
    turnTo("VRRP");
    EXPECT_EQ(flags("gateway"), "master");
    EXPECT_EQ(cell("gateway", "Password").find("swordfish"), Text::npos);
    // State 1 is marked as master, state 3 has no mark; the old mark must go when the state
    // changes.
    router.set(*interfaces, id, {state(3)});
    talk();
    EXPECT_EQ(flags("gateway"), "");

    add();
    turnTo("VRRP");
    EXPECT_EQ(choices("Version"), "2, 3");
    // A new one starts with a version that has this field; choosing version 2 must lock it.
    EXPECT_TRUE(isEditable("V3 Protocol"));
    choose("Version", "2");
    EXPECT_FALSE(isEditable("V3 Protocol"));
    enter("Interval", "-1");
    expectRefused("Interval");
}

TEST_F(InterfaceTest, BondingAsksForWhatItsModeAndMonitoringNeed) {
    constexpr sample::Numbers slaves{2001};
    constexpr sample::Addresses targets{2006};
    open("Interfaces");
    add("Bonding");
    turnTo("Bonding");
    EXPECT_EQ(choices("Slaves"), "lan, wan");
    EXPECT_FALSE(isEditable("Primary"));
    // A primary slave has a meaning in this mode; before it was chosen the field was locked.
    choose("Mode", "active backup");
    EXPECT_EQ(choices("Primary"), "lan, none, wan");

    // The two intervals exclude each other, and without link monitoring neither is shown.
    EXPECT_FALSE(hasField("MII Interval") || hasField("ARP Interval"));
    choose("Link Monitoring", "mii type 2");
    EXPECT_TRUE(hasField("MII Interval") && !hasField("ARP Interval"));
    choose("Link Monitoring", "arp");
    EXPECT_TRUE(!hasField("MII Interval") && hasField("ARP Interval"));
    // A host name has to be resolved before the form can be sent, so the request may come after
    // press has returned. That is why the test waits for it below.
    enter("ARP IP Targets", "localhost");
    choose("Slaves", "lan");
    choose("Slaves", "wan", 1);
    press("OK");
    // If nothing is sent in time, the text of a message box tells why the form refused.
    ASSERT_TRUE(testdesk::waitUntil([&] { return !asked(interfacesPath, CMD_ADDOBJ).empty(); })) << box();
    const nv::message added = lastAsked(interfacesPath, CMD_ADDOBJ);
    // The slaves are sent in the order of the fields, each as the interface's id.
    EXPECT_EQ(slaves.of(added), (vector<unsigned>{lan, wan}));
    ASSERT_EQ(targets.of(added).size(), 1u);
    EXPECT_EQ(targets.of(added)[0], sample::Ip("127.0.0.1"));
}

TEST_F(InterfaceTest, OneSlaveIsNoBond) {
    router.insert(*interfaces, {name("trunk"), kind(40), sample::Numbers{2001}({lan})});
    open("Interfaces");
    openRow("trunk");
    // The edit concerns the MTU alone, yet the save is refused for the slaves: fields that weren't
    // touched are checked as well.
    enter("MTU", "1400");
    expectRefused("Slaves");
}

// LTE

TEST_F(InterfaceTest, AModemScansAndTellsOfItself) {
    const Path path{20, 61};
    const auto scan = [](const nv::message&, unsigned, nv::message& reply) {
        constexpr sample::Text network{11};
        constexpr sample::Flag current{13}, available{14};
        // The network is both current and available; the list is to show just the first of the two
        // marks.
        sample::NestedList{STD_OBJS}.set(reply, {{sample::id(1), network("Example"), current, available}});
    };
    const auto tell = [](const nv::message&, unsigned, nv::message& reply) {
        reply.setString(2, "Example Modems");
    };
    // Both tools share one path and differ in their three commands: to start, to poll and to
    // cancel. For the second these are 2, 1 and 3.
    router.tools = {{path, CMD_START, CMD_GETALL, CMD_CANCEL, scan}, {path, 2, 1, 3, tell}};
    open("Interfaces");
    turnTo("LTE");
    // The scanner has a button on the tab, while the information about a modem is reached from the
    // row's menu.
    EXPECT_TRUE(find("LTE Scanner"));
    EXPECT_FALSE(find("LTE Info"));

    chooseFromRowMenu("modem", "Scan...");
    EXPECT_TRUE(title().starts_with("LTE Scanner")) << title();
    // Choosing the entry starts the scan at once, with the modem already filled in.
    EXPECT_EQ(lastAsked(path, CMD_START).getU32(STD_ID), modem);
    wait(1000);
    EXPECT_EQ(flags("Example"), "current") << "and no second letter";
    // The reply has no signal strength, so the cell must stay empty instead of showing a zero.
    EXPECT_EQ(cell("Example", "Signal Strength"), "");
    press("Stop");
    // This is the cancel sent by Stop; the info window below is stopped by closing it.
    EXPECT_EQ(asked(path, CMD_CANCEL).size(), 1u);
    EXPECT_EQ(choices("Interface"), "modem");
    close();

    chooseFromRowMenu("modem", "Info...");
    EXPECT_EQ(lastAsked(path, 2).getU32(STD_ID), modem);
    wait(1000);
    EXPECT_EQ(textOf("Manufacturer"), "Example Modems");
    close();
    EXPECT_EQ(asked(path, 3).size(), 1u);
}

// Runs are numbered from 1 here, whichever the tool.
TEST_F(InterfaceTest, AModemsNumberIsNeverTakenForThatOfARun) {
    const Path path{20, 61};
    const auto tell = [](auto&, unsigned, auto&) {};
    router.tools = {{path, CMD_START, CMD_GETALL, CMD_CANCEL, tell}, {path, 2, 1, 3, tell}};
    open("Interfaces");
    turnTo("LTE");
    // Counts the runs as the router does, over both tools. Scan has the runs 1 to 5, so Info
    // starts with 6.
    unsigned run = 0;
    const std::tuple<const char*, unsigned, unsigned> tools[] = {{"Scan...", CMD_START, CMD_CANCEL},
                                                                 {"Info...", 2, 3}};
    for (const auto& [entry, start, cancel] : tools) {
        chooseFromRowMenu("modem", entry);
        ++run;
        for (int i = 0; i < 2; ++i) {
            press("Stop");
            EXPECT_EQ(lastAsked(path, cancel).getU32(STD_ID), run);
            // The answer with the number of the run comes a second late, so that Stop is pressed
            // while the client doesn't know the number yet.
            router.delayNext(start, 1000);
            press("Start");
            ++run;
            EXPECT_EQ(lastAsked(path, start).getU32(STD_ID), modem);
            // Forgets the cancel of the round before, so that the checks below see just the one
            // for this run.
            router.asked.clear();
            press("Stop");
            // There is no number to cancel yet. Sending the modem's id instead would stop some
            // other run.
            EXPECT_TRUE(asked(path, cancel).empty());
            wait(1000);
            // As soon as the number is known the postponed cancel goes out, once.
            ASSERT_EQ(asked(path, cancel).size(), 1u);
            EXPECT_EQ(lastAsked(path, cancel).getU32(STD_ID), run);
            // Starts again without delay, so that the next round, or closing the window, has a run
            // to stop.
            press("Start");
            ++run;
        }
        close();
    }
}

} // namespace
