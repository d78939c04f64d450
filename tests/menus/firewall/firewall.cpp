/*
 * Drives the firewall window against a demo router and checks both ends: what tables and forms
 * show, and which fields stand in the messages sent or the objects stored. The window tests give
 * the router its rules first, then open a tab, edit through the form and read the last request or
 * the stored rule. A field key called with a value makes a field for a rule, and its of() reads
 * that field from a message. Much of it is about fields that go grey with the rule's protocol:
 * when they are kept, sent or cleared. The last test opens no window and builds types from the
 * matcher functions directly.
 */
#include "api/object/iobject.h"
#include "menus/firewall/matchers.h"
#include "tests/menus/menutest.h"

namespace {

using namespace sample;

const Path filter{20, 3}, nat{20, 5}, mangle{20, 7}, connections{20, 32}, tracking{20, 17};
// resetOne goes out with the id of a rule, resetAll without any.
enum : unsigned { resetAll = 1, resetOne };

// The number in braces is the key of the field in a message. The "has" flags here lie between 400
// and 450, the range that ANewRuleTestsNothing scans; a negation is a separate flag outside it.
constexpr sample::Text chain{39};
constexpr Number action{40}, protocol{11}, state{19};
constexpr Flag hasProtocol{404}, notProtocol{22}, hasSource{418}, notSource{200}, hasDestinationPorts{440},
    hasState{417}, passesOn{1009};
constexpr Address firstSource{50}, lastSource{51};
// A flat list of pairs, first and last port of each range, where a single port is its own end:
// "53,5000-5010" is {53, 53, 5000, 5010}.
constexpr Numbers destinationPorts{99};

class FirewallMenu : public MenuTest {
protected:
    // The three rule tables exist but are empty, so any of their tabs can be opened. A test that
    // wants rules calls haveRules for the path before it opens the window.
    FirewallMenu() {
        router.add({.path = {20, 2}, .name = "chain"}, {{listedName("input")}, {listedName("forward")}});
        for (const Path& path : {filter, nat, mangle}) haveRules(path, {});
    }

    // The tests count on ids that run from 1 in the order given, as in stored(filter, 1). The
    // section is ordered because rules are dragged, and it knows both reset commands.
    void haveRules(const Path& path, std::initializer_list<Fields> rules) {
        router.add({.path = path, .name = "rule", .kind = Section::ordered, .commands = {resetAll, resetOne}},
                   rules);
    }
    void openTab(const Text& tab) {
        open("IP", "Firewall");
        turnTo(tab);
    }
    // The form on top must be one for a new rule of this path, since OK goes to whichever form is
    // open and the last add request for the path is returned.
    nv::message addRule(const Path& path) {
        press("OK");
        return lastAsked(path, CMD_ADDOBJ);
    }
    // Keeps the names that pass the test, in the order given, and joins them again; the result is
    // empty if none passes. Expected texts must therefore list the fields in the order of the
    // question.
    Text those(const Text& names, bool (MenuTest::*test)(const Text&)) {
        Texts found = split(names);
        std::erase_if(found, [&](const Text& name) { return !(this->*test)(name); });
        return join(found);
    }
    // Taking the address through FirewallMenu also works for a protected member of the base, and
    // the pointer still fits the MenuTest parameter of those().
    Text shownOf(const Text& names) { return those(names, &FirewallMenu::hasField); }
    Text editableOf(const Text& names) { return those(names, &FirewallMenu::isEditable); }
};

// Rules

TEST_F(FirewallMenu, ARuleIsAddedDraggedToTheTopAndItsCountersAreReset) {
    // These get the ids 1 and 2, so the rule added below is number 3.
    haveRules(filter, {{chain("input"), action(0)}, {chain("input"), action(3)}});
    open("IP", "Firewall");
    add();
    enter("Src. Address", "192.168.7.0/24");
    negate("Src. Address");
    enter("Protocol", "udp");
    enter("Dst. Port", "53,5000-5010");
    turnTo("Action");
    choose("Action", "drop");
    const nv::message rule = addRule(filter);
    EXPECT_TRUE(hasSource.of(rule) && notSource.of(rule));
    EXPECT_EQ(firstSource.of(rule), Ip("192.168.7.0"));
    EXPECT_EQ(lastSource.of(rule), Ip("192.168.7.255"));
    EXPECT_TRUE(hasProtocol.of(rule) && !notProtocol.of(rule) && hasDestinationPorts.of(rule));
    EXPECT_EQ(protocol.of(rule), 17u);
    EXPECT_EQ(destinationPorts.of(rule), (vector<unsigned>{53, 53, 5000, 5010}));
    EXPECT_EQ(cell("drop", "Src. Address"), "!192.168.7.0/24");
    EXPECT_EQ(cell("drop", "Protocol"), "17 (udp)");

    dragRow("drop", 0);
    // A move names the rule that will come next after the moved one. Dropped on row 0, the new
    // rule lands before rule 1.
    EXPECT_EQ(Number{STD_NEXTID}.of(lastAsked(filter, CMD_MOVEOBJ)), 1u);
    wait(2000);
    EXPECT_EQ(column("Action"), "drop, accept, log");

    select("drop");
    press("Reset Counters");
    EXPECT_EQ(id.of(lastAsked(filter, resetOne)), 3u);
    press("Reset All Counters");
    // The request for the whole table must carry no id, unlike the one for a single rule above.
    EXPECT_FALSE(lastAsked(filter, resetAll).findU32(STD_ID));
    openRow("drop");
    EXPECT_EQ(title(), "Firewall Rule <!192.168.7.0/24->53,5000-5010>");
}

TEST_F(FirewallMenu, WhoMayOnlyReadCannotBeginToDragARule) {
    haveRules(filter, {{chain("input"), action(0)}, {chain("input"), action(3)}});
    // Only the write right is taken away, and before the window opens. The drag must then do
    // nothing at all: no message box and no move request.
    router.policy &= ~DemoRouter::writePolicy;
    open("IP", "Firewall");
    dragRow(1, 0);
    EXPECT_EQ(box(), "");
    EXPECT_TRUE(asked(filter, CMD_MOVEOBJ).empty());
}

TEST_F(FirewallMenu, ANewRuleTestsNothing) {
    open("IP", "Firewall");
    // The first chain differs from tab to tab, and NAT has no field for the connection state.
    for (const auto& [tab, path, firstChain] :
         {std::tuple{"Filter Rules", filter, "forward"}, std::tuple{"NAT", nat, "srcnat"},
          std::tuple{"Mangle", mangle, "prerouting"}}) {
        SCOPED_TRACE(tab);
        turnTo(tab);
        add();
        EXPECT_EQ(hasField("Connection State"), path != nat);
        const nv::message rule = addRule(path);
        EXPECT_EQ(chain.of(rule), firstChain);
        EXPECT_EQ(action.of(rule), 0u);
        // Scans the whole range of flags that switch a test on, so that a matcher which is on by
        // default is caught, whichever it is.
        for (unsigned used = 400; used <= 450; ++used) EXPECT_FALSE(Flag{used}.of(rule)) << used;
    }
}

TEST_F(FirewallMenu, APortOutlastsAPollWhileItsFieldIsGrey) {
    haveRules(filter, {{chain("input"), hasProtocol, protocol(6)}});
    open("IP", "Firewall");
    openRow(0);
    enter("Dst. Port", "22");
    enter("Protocol", "icmp");
    // Only the chain changes on the router. Seeing "forward" in the form proves that a poll has
    // refreshed it while the port was grey, so the 22 sent at the end really outlasted it.
    router.set(*router.objects.find(filter, false), 1, {chain("forward")});
    wait(3000);
    EXPECT_EQ(textOf("Chain"), "forward");
    enter("Protocol", "udp");
    press("OK");
    EXPECT_EQ(destinationPorts.of(stored(filter, 1)), (vector<unsigned>{22, 22}));
}

// Tests that the form would not let the user add with the rule's protocol.
class GreyMatchers : public FirewallMenu {
protected:
    // The form offers ports for 6 but not for 132, so a rule that comes with 132 has its port test
    // grey from the start.
    static constexpr unsigned tcp = 6, sctp = 132;
    static constexpr Flag hasBytes{430}, notDestinationPorts{216}, hasTcpFlags{407}, hasIcmp{408},
        notIcmpType{27};
    static constexpr Number tcpFlags{86}, icmpCode{13}, lastIcmpCode{96};

    // Sets four tests at once that the form doesn't offer together: with tcp the ICMP type is
    // grey, with icmp the other three are. The port and ICMP tests are negated as well, to see
    // that negations survive.
    static Fields ruleWith(const Fields& ofProtocol) {
        return {chain("input"),      ofProtocol,          hasBytes,
                hasDestinationPorts, notDestinationPorts, destinationPorts({22, 22}),
                hasTcpFlags,         tcpFlags(2),         hasIcmp,
                notIcmpType,         icmpCode(3),         lastIcmpCode(3)};
    }
    // The rule is alone in the table, so it is row 0 and has the id 1.
    void openRule(const Fields& rule) {
        haveRules(filter, {rule});
        open("IP", "Firewall");
        openRow(0);
    }
    // Names the tests that came through whole, in the fixed order that `all` repeats. Flags and
    // ICMP are judged by their values and not by hasTcpFlags or hasIcmp, so a test whose section
    // is closed still counts as long as its values are sent.
    static Text matchersOf(const nv::message& rule) {
        Texts found;
        if (hasBytes.of(rule)) found.push_back("bytes");
        if (hasDestinationPorts.of(rule) && notDestinationPorts.of(rule)) found.push_back("port");
        if (tcpFlags.of(rule) == 2) found.push_back("flags");
        if (notIcmpType.of(rule) && icmpCode.of(rule) == 3) found.push_back("icmp");
        return join(found);
    }
    // The form stays open after Apply, so a test can go on editing and call this again.
    Text applied() {
        press("Apply");
        return matchersOf(lastAsked(filter, CMD_SETOBJ));
    }

    const Text all = "bytes, port, flags, icmp";
};

TEST_F(GreyMatchers, TheyStayAsTheRouterToldThem) {
    openRule(ruleWith(hasProtocol(false)));
    enter("Chain", "forward");
    EXPECT_EQ(applied(), all);
    enter("Protocol", "132");
    EXPECT_EQ(applied(), all);
    // Passing through tcp makes ports and flags editable for a moment. Moving on to gre must not
    // clear them, because under 132, which the router was told before, they were grey too.
    enter("Protocol", "tcp");
    enter("Protocol", "gre");
    EXPECT_EQ(applied(), all) << "they were off already";
}

TEST_F(GreyMatchers, AlsoInACopyAndInTheCopyOfThat) {
    openRule(ruleWith({hasProtocol, protocol(sctp)}));
    // The second press copies the copy, so two new forms are open and OK is pressed twice below,
    // once for each.
    press("Copy");
    press("Copy");
    EXPECT_EQ(matchersOf(addRule(filter)), all);
    EXPECT_EQ(matchersOf(addRule(filter)), all);

    enter("Chain", "forward");
    // The change on the router makes the form, which holds an unsaved edit, ask a question. After
    // Yes, OK is expected to add a rule, again with the four tests.
    router.change(*router.objects.find(filter, false), 1, {});
    wait(3000);
    answer("Yes");
    EXPECT_EQ(matchersOf(addRule(filter)), all);
}

TEST_F(GreyMatchers, OnlyWhatTheUserSwitchesOffIsCleared) {
    openRule(ruleWith({hasProtocol, protocol(tcp)}));
    // Under tcp the flags were usable, so leaving it counts as switching them off. The ICMP test
    // was grey already and is kept.
    enter("Protocol", "udp");
    EXPECT_EQ(applied(), "bytes, port, icmp");
    turnTo("Advanced");
    toggleSection("ICMP Options");
    EXPECT_EQ(applied(), "bytes, port");
    turnTo("General");
    enter("Protocol", "icmp");
    // A refused request changes nothing on the router. The second Apply must therefore clear bytes
    // and ports again and not take them for grey from the start.
    router.refuseNext(CMD_SETOBJ, ERROR_FAILED, "not now");
    EXPECT_EQ(applied(), "");
    answer("OK");
    EXPECT_EQ(applied(), "");
}

TEST_F(GreyMatchers, WhatTheRouterToldLastDecides) {
    openRule(ruleWith({hasProtocol, protocol(sctp)}));
    enter("Protocol", "tcp");
    // While the answer is held back the user goes on to gre. Once it arrives, tcp is what the
    // router was told last, so bytes, port and flags count as switched off by the user; the ICMP
    // test was grey under tcp as well and stays.
    router.delayNext(CMD_SETOBJ, 5000);
    press("Apply");
    enter("Protocol", "gre");
    wait(5000);
    EXPECT_EQ(applied(), "icmp");
}

TEST_F(GreyMatchers, ASectionThatCameClosedKeepsWhatItHolds) {
    // The flags given last override those of ruleWith: both sections come closed although their
    // values are there. Saving must send the values and leave hasTcpFlags off.
    openRule({ruleWith({hasProtocol, protocol(tcp)}), hasTcpFlags(false), hasIcmp(false)});
    enter("Chain", "forward");
    EXPECT_EQ(applied(), all);
    EXPECT_FALSE(hasTcpFlags.of(stored(filter, 1)));
}

TEST_F(GreyMatchers, ANewRuleSendsNone) {
    open("IP", "Firewall");
    add();
    enter("Protocol", "tcp");
    enter("Dst. Port", "22");
    // The router has told nothing about a new rule, so there is nothing to preserve, and the port
    // typed under tcp is dropped once its field is grey.
    enter("Protocol", "132");
    EXPECT_FALSE(hasDestinationPorts.of(addRule(filter)));
}

TEST_F(FirewallMenu, TheProtocolDecidesWhatElseCanBeTested) {
    // Must be called with the General page in front, and returns to it. The result is "general
    // fields; advanced fields", so "; " means that nothing is editable.
    const auto offered = [this] {
        const Text general = editableOf("Src. Port, Dst. Port, Any. Port");
        turnTo("Advanced");
        const Text advanced = editableOf("Connection Bytes, TCP MSS, TCP Flags, ICMP Type");
        turnTo("General");
        return general + "; " + advanced;
    };
    open("IP", "Firewall");
    add();
    turnTo("Advanced");
    // Both sections are opened beforehand, so that only the protocol decides whether their fields
    // can be edited.
    toggleSection("TCP Flags");
    toggleSection("ICMP Options");
    turnTo("General");
    EXPECT_EQ(offered(), "; ");
    // Numbers work like names: 17 is udp, which has ports but none of the TCP fields, and 58 is
    // ICMP for IPv6, which offers the same as icmp.
    for (const auto& [typed, fields] :
         {std::pair{"tcp", "Src. Port, Dst. Port, Any. Port; Connection Bytes, TCP MSS, TCP Flags"},
          std::pair{"icmp", "; ICMP Type"}, std::pair{"58", "; ICMP Type"}, std::pair{"gre", "; "},
          std::pair{"17", "Src. Port, Dst. Port, Any. Port; Connection Bytes"}}) {
        enter("Protocol", typed);
        EXPECT_EQ(offered(), fields) << typed;
    }
    // "Not udp" leaves the protocol open, so there is nothing specific left to test.
    negate("Protocol");
    EXPECT_EQ(offered(), "; ");
}

TEST_F(FirewallMenu, PortsGoWithTheirProtocol) {
    haveRules(filter,
              {{chain("input"), hasProtocol, protocol(6), hasDestinationPorts, destinationPorts({22, 22})}});
    open("IP", "Firewall");
    openRow(0);
    // Here the router told tcp with ports, so the change to icmp switches the ports off and the
    // flag is cleared in the stored rule.
    enter("Protocol", "icmp");
    press("OK");
    EXPECT_FALSE(hasDestinationPorts.of(stored(filter, 1)));
}

TEST_F(FirewallMenu, WhatWasJustSwitchedOnIsSentAsItIsShown) {
    haveRules(filter, {{chain("input")}});
    open("IP", "Firewall");
    openRow(0);
    // The comma operator calls choices() first and drops its result; the text kept is the one
    // shown after that.
    const Text shownState = (choices("Connection State"), textOf("Connection State"));
    turnTo("Extra");
    // The groups are only switched on and nothing is entered, so the defaults the form shows are
    // what must be stored.
    for (const char* group : {"Limit", "Time", "Src. Address Type"}) toggleSection(group);
    const Text shownType = (choices("Address Type"), textOf("Address Type"));
    EXPECT_EQ(textOf("Rate"), "1, sec");
    press("OK");

    const nv::message rule = stored(filter, 1);
    EXPECT_EQ(shownState, "new");
    EXPECT_TRUE(hasState.of(rule));
    EXPECT_EQ(state.of(rule), 1u);
    EXPECT_EQ(shownType, "unicast");
    EXPECT_EQ(Number{73}.of(rule), 1u << 1);
    EXPECT_TRUE(Flag{416}.of(rule) && Flag{421}.of(rule) && Flag{426}.of(rule));
    // The first pair fixes the type as unsigned; the others take it over from their braces.
    for (const auto& [field, value] : {std::pair{16u, 1u}, {17, 1}, {18, 5}, {62, 0}, {63, 86400}, {61, 127}})
        EXPECT_EQ(Number{field}.of(rule), value) << field;
}

TEST_F(FirewallMenu, LimitsAreKept) {
    open("IP", "Firewall");
    add();
    // Without tcp the port and the connection bytes couldn't be edited.
    enter("Protocol", "tcp");
    turnTo("Extra");
    toggleSection("Dst. Limit");
    // Wrong and right values lie close to the limit: 65535 is the highest port and 99 the highest
    // Random. An end below the start is refused, but an end of 0 is taken and sent as 0.
    const struct {
        const char *page, *field, *wrong, *right;
    } cases[] = {{"General", "Dst. Port", "65536", "65535"},
                 {"Advanced", "Connection Bytes", "2000-1000", "2000-0"},
                 {"Advanced", "Random", "100", "99"},
                 {"Extra", "Expire", "-1", "0.5"}};
    for (const auto& [page, field, wrong, right] : cases) {
        turnTo(page);
        enter(field, wrong);
        press("OK");
        // One field is wrong at a time, because the one before has been put right. The box must
        // name that field, and it has to be answered before the form can be used again.
        EXPECT_TRUE(box().starts_with(Text("Wrong ") + field + "|")) << field << ": " << box();
        answer("OK");
        enter(field, right);
    }
    EXPECT_TRUE(asked(filter, CMD_ADDOBJ).empty());
    const nv::message rule = addRule(filter);
    EXPECT_EQ(Number{78}.of(rule), 2000u);
    EXPECT_EQ(Number{79}.of(rule), 0u);
    // Expire is sent in hundredths of a second: 0.5 becomes 50.
    EXPECT_EQ(Number{59}.of(rule), 50u);
}

TEST_F(FirewallMenu, MoreFlagsThanCanBeAddedAreSavedAsTheyCame) {
    constexpr Number flags{94}, negatedFlags{95};
    haveRules(filter, {{chain("input"), Flag{437}, flags(0b00111), negatedFlags(0b10000)}});
    open("IP", "Firewall");
    openRow(0);
    // Only the chain is edited. Plain flags 0b00111 and negated 0b10000 must go back bit for bit.
    enter("Chain", "hotspot");
    press("OK");
    const nv::message sent = lastAsked(filter, CMD_SETOBJ);
    EXPECT_EQ(flags.of(sent), 0b00111u);
    EXPECT_EQ(negatedFlags.of(sent), 0b10000u);
}

TEST_F(FirewallMenu, EachTranslationHasItsFields) {
    openTab("NAT");
    add();
    turnTo("Action");
    // dst-nat comes last for a reason: the form stays on it, and the address range below needs its
    // To Addresses field.
    for (const auto& [name, fields] :
         {std::pair{"redirect", "To Ports"}, std::pair{"same", "To Addresses, To Ports, Not by Dst."},
          std::pair{"masquerade", ""}, std::pair{"jump", "Jump Target"},
          std::pair{"dst-nat", "To Addresses, To Ports"}}) {
        choose("Action", name);
        EXPECT_EQ(shownOf("To Addresses, To Ports, Not by Dst., Jump Target"), fields) << name;
    }
    enter("To Addresses", "192.168.7.10-192.168.7.12");
    const nv::message rule = addRule(nat);
    EXPECT_TRUE(Flag{1006}.of(rule) && !Flag{1007}.of(rule));
    EXPECT_EQ(Address{1001}.of(rule), Ip("192.168.7.12"));
}

TEST_F(FirewallMenu, PassthroughIsOneFieldOfAllMarks) {
    haveRules(mangle, {{chain("forward"), action(30), passesOn(false)}});
    openTab("Mangle");
    openRow(0);
    turnTo("Action");
    choose("Action", "mark connection");
    EXPECT_EQ(textOf("Passthrough"), "no");
    press("Passthrough");
    press("Apply");
    EXPECT_TRUE(passesOn.of(stored(mangle, 1)));
    choose("Action", "mark packet");
    EXPECT_EQ(textOf("Passthrough"), "yes");

    // This time nothing is applied before the action changes, so the "no" must pass from one
    // action to the next as an unsaved edit.
    press("Passthrough");
    choose("Action", "change TTL");
    EXPECT_EQ(textOf("Passthrough"), "no") << "the edit follows the field";
    press("OK");
    EXPECT_FALSE(passesOn.of(stored(mangle, 1)));
}

TEST_F(FirewallMenu, RulesAreShownByChainOrByOrigin) {
    haveRules(
        filter,
        {{chain("input"), action(0)}, {chain("forward"), action(10), dynamic}, {chain("input"), action(3)}});
    open("IP", "Firewall");
    for (const auto& [category, actions] :
         {std::pair{"static", "accept, log"}, std::pair{"dynamic", "drop"}, std::pair{"forward", "drop"},
          std::pair{"input", "accept, log"}}) {
        chooseCategory(category);
        EXPECT_EQ(column("Action"), actions) << category;
    }
    // The new rule takes the chain of the category chosen last, "input", where it otherwise starts
    // with "forward".
    add();
    EXPECT_EQ(textOf("Chain"), "input");
}

TEST_F(FirewallMenu, RatesFollowTheCounters) {
    // The counters grow in step with uptime, so the rates are constant: 1,000,000,000 bytes a
    // second are 8.0 Gbps, and 50 packets a second stay 50. The ull keeps the product from
    // overflowing 32 bits.
    const auto count = [](unsigned, nv::message& rule, unsigned uptime) {
        BigNumber{10000}.set(rule, 1'000'000'000ull * uptime);
        BigNumber{10001}.set(rule, 50ull * uptime);
    };
    router.add({.path = filter, .name = "rule", .kind = Section::ordered, .update = count},
               {{chain("input")}});
    open("IP", "Firewall");
    openRow(0);
    turnTo("Statistics");
    // A rate needs two readings of a counter, so several polls must have time to pass.
    wait(6000);
    EXPECT_EQ(textOf("Rate"), "8.0 Gbps");
    EXPECT_EQ(textOf("Packet Rate"), "50 p/s");
}

// The other tables

TEST_F(FirewallMenu, AConnectionShowsWhatItsProtocolHasAndCanBeEnded) {
    constexpr Number kind{1}, sourcePort{9}, tcpState{15}, icmpType{16}, mostEntries{14};
    constexpr Address source{7}, destination{8};
    constexpr Flag replied{3}, assured{4};
    router.add({.path = tracking, .name = "tracking", .kind = Section::item}, {{mostEntries(4096)}});
    // The section is only removable, so there is no Add. Both entries hold a TCP state, but the
    // second is ICMP and must show an empty cell, hence the "established, " below.
    router.add({.path = connections, .name = "connection", .access = Section::removable},
               {{kind(6), source("192.168.7.5"), sourcePort(4000), destination("192.0.2.1"), tcpState(3),
                 replied, assured},
                {kind(1), source("192.168.7.6"), destination("192.0.2.1"), tcpState(3), icmpType(8),
                 replied(false)}});
    openTab("Connections");
    EXPECT_FALSE(find("Add"));
    EXPECT_EQ(column("TCP State"), "established, ");
    EXPECT_EQ(flags(0), "assured");
    EXPECT_EQ(flags(1), "unreplied");
    EXPECT_TRUE(status().ends_with("Max Entries: 4096")) << status();

    openRow(1);
    EXPECT_EQ(shownOf("TCP State, ICMP Type"), "ICMP Type");
    EXPECT_EQ(textOf("ICMP Type"), "echo request");
    close();
    select(0);
    press("Remove");
    EXPECT_EQ(column("Protocol"), "1 (icmp)");
}

TEST_F(FirewallMenu, TimeoutsTravelInHundredths) {
    // 500 hundredths are 5 seconds. One day is 86400 seconds and so 8640000 in the message.
    router.add({.path = tracking, .name = "tracking", .kind = Section::item}, {{Number{2}(500)}});
    openTab("Connections");
    press("Tracking");
    EXPECT_EQ(title(), "Connection Tracking");
    EXPECT_EQ(textOf("TCP Syn Sent Timeout"), "00:00:05");
    enter("TCP Established Timeout", "1d 00:00:00");
    press("OK");
    EXPECT_EQ(Number{4}.of(stored(tracking)), 8640000u);
}

TEST_F(FirewallMenu, AServicePortIsOnlySwitchedOff) {
    router.add({.path = {20, 33}, .name = "service port"}, {{sample::Text{1}("ftp"), Numbers{2}({21})}});
    openTab("Service Ports");
    EXPECT_FALSE(find("Add") || find("Remove"));
    select("ftp");
    press("Disable");
    EXPECT_EQ(flags("ftp"), "disabled");
}

TEST_F(FirewallMenu, AddressListsAreShownOneAtATime) {
    constexpr Address first{3}, last{4};
    // The names come from one section and the entries from another; the category picks the entries
    // whose list name matches.
    router.add({.path = {20, 34}, .name = "list name"}, {{listedName("guests")}, {listedName("staff")}});
    router.add({.path = {20, 35}, .name = "address list entry"},
               {{listedName("guests"), first("10.0.0.0"), last("10.0.0.255")},
                {listedName("staff"), first("10.0.1.5"), last("10.0.1.9")}});
    openTab("Address Lists");
    chooseCategory("staff");
    EXPECT_EQ(column("Address"), "10.0.1.5-10.0.1.9");
}

// For add-ons

TEST(FirewallMatchers, MakeATypeWithOrWithoutTheProtocol) {
    // With routed set, the type has the protocol and the routing fields but neither P2P nor the
    // connection state; without it, the other way round.
    for (const bool routed : {false, true}) {
        CType& type = cmap("Rules").path(200, 1) |
                      with({basicFirewallMatchers(!routed, routed), advancedFirewallMatchers(routed)});
        type.realize();
        for (const char* name : {"Protocol", "Routing Mark", "Routing Table", "TCP Flags"})
            EXPECT_EQ(type.slot(name) != nullptr, routed) << name;
        for (const char* name : {"P2P", "Connection State"})
            EXPECT_EQ(type.slot(name) != nullptr, !routed) << name;
        // A fresh rule names no protocol. If the type has that field, the conditions fail; if it
        // lacks it, they hold, so that fields depending on them aren't greyed for good.
        const Reference<IObject> rule = type.create();
        for (const char* name : {"tcp", "tcpudp", "icmp"})
            EXPECT_EQ(type.condition(name)->holds(rule), !routed) << name;
    }
}

} // namespace
