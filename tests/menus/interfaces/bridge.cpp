/*
 * Drives the bridge window against a router made of registered sections, and checks both what the
 * forms show and what they send. The fixture registers ports, filter rules and NAT rules on top of
 * the interfaces it inherits. Tests then put rows in with insert or set, or fill in a form, and
 * read the outcome from lastAsked, stored or the cells of a list. The field constants serve both
 * ways: called with a value they build a router's field, and with of() they read a message. After
 * a change at the router, talk() has to run before the open window is checked.
 */
#include "tests/menus/interfaces/interfacetest.h"

namespace {

using sample::Flag, sample::Mac, sample::Number, sample::id;

const Path portsPath{16, 2}, filtersPath{20, 31}, natPath{20, 29};

class BridgeMenu : public InterfaceTest {
protected:
    static constexpr sample::Text chain{20};
    static constexpr Number portInterface{3}, portBridge{4}, action{19};

    void openTab(const Text& tab) {
        open("Bridge");
        turnTo(tab);
    }
    // Those of the section "IP" that can be used.
    Text ipMatchers() {
        // The texts come out in the order of the list below, so the expected texts of the tests
        // have to keep that order too.
        Texts usable;
        for (const char* field : {"Src. Address", "Src. Port", "Dst. Address", "Dst. Port", "Protocol"})
            if (isEditable(field)) usable.push_back(field);
        return join(usable);
    }

    // Tests register further sections while they hold these references, so router.add must not
    // move the sections it returned earlier.
    Section& ports = router.add({.path = portsPath, .name = "port"});
    // Commands 1 and 2 are the two resets: 2 goes out with the id of the selected rule, 1 without
    // an id for all of them.
    Section& filters =
        router.add({.path = filtersPath, .name = "rule", .kind = Section::ordered, .commands = {1, 2}});
    Section& nat = router.add({.path = natPath, .name = "rule", .kind = Section::ordered});
};

TEST_F(BridgeMenu, ABridgeIsAddedAndGetsAPort) {
    constexpr Flag automaticAddress{101};
    open("Bridge");
    EXPECT_EQ(tabs(), "Bridge, Ports, Filters, NAT, Hosts");
    add();
    turnTo("STP");
    EXPECT_EQ(textOf("Priority"), "8000");
    // 41 is refused and 40 is sent, so the two entries check both sides of the upper limit.
    enter("Max Message Age", "41");
    expectRefused("Max Message Age");
    enter("Max Message Age", "40");
    press("OK");
    EXPECT_EQ(kind.of(lastAsked(interfacesPath, CMD_ADDOBJ)), 12u);
    // Nothing above touches the address, so the flag has to come from what the form proposes.
    EXPECT_TRUE(automaticAddress.of(lastAsked(interfacesPath, CMD_ADDOBJ)));

    turnTo("Ports");
    add();
    // console has the same kind as lan and wan but abilities 0, and it isn't offered: the kind
    // alone doesn't make a port.
    EXPECT_EQ(choices("Interface"), "lan, wan");
    EXPECT_EQ(choices("Bridge"), "bridge1, office");
    choose("Interface", "lan");
    choose("Bridge", "bridge1");
    press("OK");
    EXPECT_EQ(portInterface.of(lastAsked(portsPath, CMD_ADDOBJ)), lan);
    // The router stores the ids of interface and bridge; the list has to turn both into names.
    EXPECT_EQ(cell("lan", "Bridge"), "bridge1");
}

TEST_F(BridgeMenu, TheStatusOfAPortGrowsWithItsRole) {
    constexpr Number status{208}, role{200}, priority{0x10017};
    constexpr Mac designated{0x10018};
    // The port starts without status and role, so that the fields of the Status page have to
    // appear one after another in the open window.
    const unsigned port = router.insert(ports, {portInterface(wan), portBridge(office)});
    openTab("Ports");
    openRow("wan");
    turnTo("Status");
    EXPECT_FALSE(hasField("Role"));

    router.set(ports, port, {status(1), role(2)});
    talk();
    EXPECT_EQ(textOf("Role"), "designated port");
    EXPECT_FALSE(hasField("Designated Bridge"));

    // The bridge is shown as one text from two fields: priority 0x8000 in hexadecimal, a dot, then
    // the address.
    router.set(ports, port, {role(1), priority(0x8000), designated("02:00:00:00:00:0A")});
    talk();
    EXPECT_EQ(textOf("Designated Bridge"), "0x8000.02:00:00:00:00:0A");
}

TEST_F(BridgeMenu, TheFirewallsDetailsWaitForIt) {
    router.add({.path = {16, 4}, .name = "settings", .kind = Section::item}, {{Flag{1}(false)}});
    open("Bridge");
    press("Settings");
    EXPECT_EQ(title(), "Bridge Settings");
    EXPECT_FALSE(isEditable("Use IP Firewall For VLAN"));
    // This has to be pressed first, since it unlocks the VLAN option below; the stored flag 2
    // proves that the second press took effect.
    press("Use IP Firewall");
    press("Use IP Firewall For VLAN");
    press("OK");
    EXPECT_TRUE(Flag{2}.of(stored({16, 4})));
}

TEST_F(BridgeMenu, HostsAreMarkedByWhereTheyComeFrom) {
    constexpr Mac address{2};
    constexpr Number origin{6};
    // Origin 0 has a meaning of its own, "local", and mustn't be taken for a missing value. Origin
    // 1 has no mark, hence the empty text at the end of the expected list.
    router.add({.path = {16, 3}, .name = "host"}, {{address("02:00:00:00:00:01"), origin(0)},
                                                   {address("02:00:00:00:00:02"), origin(10)},
                                                   {address("02:00:00:00:00:03"), origin(1)}});
    openTab("Hosts");
    EXPECT_EQ(join({flags(0), flags(1), flags(2)}), "local, external fdb, ");
}

// Rules

TEST_F(BridgeMenu, ANewRuleMatchesEverything) {
    // Only the first element names std::tuple; it sets the type to which the second braced list is
    // converted.
    for (const auto& [tab, path, first] :
         {std::tuple{"Filters", filtersPath, "forward"}, {"NAT", natPath, "srcnat"}}) {
        openTab(tab);
        add();
        press("OK");
        const nv::message added = lastAsked(path, CMD_ADDOBJ);
        EXPECT_EQ(chain.of(added), first);
        // The default is true, so a flag that is missing from the message fails here just as one
        // that is set. Each matcher has to be sent as expressly unused.
        for (unsigned used = 200; used <= 241; ++used) EXPECT_FALSE(added.getBool(used, true)) << used;
    }
}

TEST_F(BridgeMenu, AddressesNeedIpAndPortsNeedTcpOrUdp) {
    const Text all = "Src. Address, Src. Port, Dst. Address, Dst. Port, Protocol";
    openTab("Filters");
    add();
    toggleSection("MAC Protocol");
    toggleSection("IP");
    // The protocol is taken as a number or as a name; 17 is UDP and unlocks the ports as tcp does.
    enter("Protocol", "17");
    EXPECT_EQ(ipMatchers(), all);
    enter("Protocol", "icmp");
    EXPECT_EQ(ipMatchers(), "Src. Address, Dst. Address, Protocol");
    enter("Protocol", "tcp");
    // "Not TCP" includes protocols that have no ports, so the port fields have to be locked again.
    negate("Protocol");
    EXPECT_EQ(ipMatchers(), "Src. Address, Dst. Address, Protocol");
    negate("Protocol");
    EXPECT_EQ(ipMatchers(), all);

    // The IP fields depend on the MAC protocol being IP. Negating it or choosing arp locks all
    // five, and taking the negation back restores them with the protocol entered before.
    negate("MAC Protocol");
    EXPECT_EQ(ipMatchers(), "");
    negate("MAC Protocol");
    EXPECT_EQ(ipMatchers(), all);
    enter("MAC Protocol", "arp");
    EXPECT_EQ(ipMatchers(), "");
}

// A matcher goes out as several fields: a flag that it is used, its value, and where it applies a
// flag for "not" and a mask.
TEST_F(BridgeMenu, ARuleSendsWhatItShowsAndIsNamedByItsAddresses) {
    constexpr Flag usesSource{202}, notSource{11}, usesGratuitous{241}, gratuitous{94}, usesTime{239};
    constexpr Mac source{3}, sourceMask{25};
    constexpr Number days{78}, end{80};
    openTab("Filters");
    add();
    toggleSection("Src. MAC Address");
    enter("Src. MAC Address", "02:00:00:00:00:07");
    negate("Src. MAC Address");
    turnTo("ARP");
    EXPECT_EQ(choices("ARP Gratuitous"), "no, yes");
    choose("ARP Gratuitous", "no");
    turnTo("Advanced");
    toggleSection("Time");
    // The days start out ticked, so this press takes Sunday away: 0b1111111 less the bit 0b1000000
    // leaves 0b0111111.
    press("sun");
    press("Apply");

    const nv::message added = lastAsked(filtersPath, CMD_ADDOBJ);
    EXPECT_TRUE(usesSource.of(added) && notSource.of(added));
    EXPECT_EQ(source.of(added), sample::MacBytes("02:00:00:00:00:07"));
    // No mask was entered; the form proposes the one that compares the whole address.
    EXPECT_EQ(sourceMask.of(added), sample::MacBytes("FF:FF:FF:FF:FF:FF"));
    // "no" is a condition too: the matcher is in use and its value is false, which differs from a
    // matcher that is left out.
    EXPECT_TRUE(usesGratuitous.of(added) && !gratuitous.of(added));
    EXPECT_TRUE(usesTime.of(added));
    EXPECT_EQ(days.of(added), 0b0111111u);
    // The proposed end is a full day, 24 * 3600 = 86400 seconds. The same time is refused below
    // when it is entered as the start.
    EXPECT_EQ(end.of(added), 86400u);
    EXPECT_EQ(title(), "Bridge Filter Rule <!02:00:00:00:00:07>");

    enter("Time", "1d 00:00:00");
    expectRefused("Time");
}

TEST_F(BridgeMenu, EachActionHasItsOwnDetails) {
    constexpr Mac toSource{68}, toDestination{69};
    // The jump targets are the names of this list, which the router keeps apart from the NAT rules
    // themselves.
    router.add({.path = {20, 28}, .name = "chain"},
               {{sample::listedName("srcnat")}, {sample::listedName("mine")}});
    openTab("NAT");
    add();
    turnTo("Action");
    choose("Action", "jump");
    EXPECT_EQ(choices("Jump Target"), "srcnat, mine");
    choose("Action", "dst-nat");
    EXPECT_FALSE(hasField("Jump Target"));
    enter("To MAC Address", "02:00:00:00:00:09");
    press("OK");
    const nv::message added = lastAsked(natPath, CMD_ADDOBJ);
    EXPECT_EQ(action.of(added), 8u);
    EXPECT_EQ(toDestination.of(added), sample::MacBytes("02:00:00:00:00:09"));
    // Source and destination share the label "To MAC Address", so the action decides which field
    // is written; with dst-nat the address mustn't land in the field for the source as well.
    EXPECT_NE(toSource.of(added), toDestination.of(added));

    turnTo("Filters");
    add();
    turnTo("Action");
    EXPECT_EQ(choices("Action").find("nat"), Text::npos);
}

TEST_F(BridgeMenu, RulesAreMovedNarrowedAndReset) {
    router.add({.path = {20, 30}, .name = "chain"},
               {{sample::listedName("input")}, {sample::listedName("forward")}});
    // The rule for "forward" is inserted first and so stands above "input" until the drag.
    const unsigned first = router.insert(filters, {chain("forward")});
    const unsigned second = router.insert(filters, {chain("input")});
    openTab("Filters");
    dragRow("input", "forward");
    // A move names the rule before which the dragged one is put, here the former first.
    EXPECT_EQ(lastAsked(filtersPath, CMD_MOVEOBJ).getU32(STD_NEXTID), first);
    EXPECT_EQ(column("Chain"), "input, forward");

    chooseCategory("input");
    EXPECT_EQ(column("Chain"), "input");
    select("input");
    press("Reset Counters");
    EXPECT_EQ(lastAsked(filtersPath, 2).getU32(STD_ID), second);
    press("Reset All Counters");
    EXPECT_FALSE(lastAsked(filtersPath, 1).hasField(STD_ID));
}

TEST_F(BridgeMenu, WhoMayOnlyReadSeesTheMatchersInUse) {
    constexpr Flag usesInput{205};
    constexpr Number input{1};
    // Access is withdrawn before the list is opened; rows can still be put in, as insert acts at
    // the router and not through the client.
    filters.access = Section::readOnly;
    router.insert(filters, {chain("forward"), usesInput, input(wan)});
    openTab("Filters");
    openRow("forward");
    EXPECT_EQ(textOf("In. Interface"), "wan");
    EXPECT_FALSE(isEditable("In. Interface"));
    // This matcher isn't in use, and a reader couldn't switch it on, so it isn't shown at all.
    EXPECT_FALSE(hasField("In. Bridge"));
}

} // namespace
