/*
 * Declares the tables of filter, NAT and mangle rules, which differ in their chains, actions and
 * action fields but share one form. Each table function joins its own actions with the common ones
 * and hands them, with the matchers and panes, to rules(), which lays out the pages. The number of
 * an action ties together its menu entry, its pane and its icon. Field ids from 1000 to 1011
 * belong to one table: 1010 is the reject reason in a filter rule but the new priority in a mangle
 * rule.
 */
#include "menus/firewall/rules.h"

#include "menus/firewall/matchers.h"
#include "menus/shared/details.h"
#include "menus/shared/marks.h"
#include "menus/shared/matchers.h"

using namespace firewallAction;

// clang-format off
static SNetwork& addresses(nv::be32_id first, nv::be32_id last) { return snetwork().id(first, last) | addressRange; }

// The rule refers to a list by its name, not by a number. Inside a matcher the label comes from
// the matcher, so `name` stays null; a field that stands alone in a pane must pass one.
static SString& addressList(nv::string_id field, const char* name = nullptr) {
    return sstring(name).id(field) | values(addressListNamesPath());
}

// The chosen types share one number as bits, so a rule can accept several at once, up to the four
// on offer. "Invert" applies to the whole choice: unicast and local inverted means neither of
// them.
static SGroup& addressType(const char* name, nv::bool_id used, nv::u32_id types, nv::bool_id inverse) {
    return section(name, used, {
        smultiBits("Address Type").id(types) | maxEntries(4)
            | of(senum() | values({{1, "unicast"}, {2, "local"}, {3, "broadcast"}, {5, "multicast"}})),
        sbool("Invert").id(inverse),
    });
}

// The pages that say to which packets a rule applies. Without `full` they lack "P2P", "Connection State" and
// "TCP Flags".
static SlotList& firewallRuleSlots(CEnum* chains, const char* firstChain, bool full) {
    // The basic matchers must be part of this list, because the port scan fields under "PSD" and
    // the advanced matchers depend on their conditions, and the filter at the end uses "dyn" and
    // "nondyn". With the defaults of "PSD", seven low ports reach the threshold (7 x 3 = 21), as
    // do 21 high ones; the delay of 300 hundredths is 3 seconds. "IP Fragment" needs two flags:
    // 438 says whether to test, 97 which answer is wanted, so a rule can also ask for packets that
    // are not fragments.
    return slotList() | with({
        stab("General"),
        sstring("Chain").id(39_string) | def(firstChain) | values(chains)             | width(65),
        matcher("Src. Address",      418_bool, 200_bool, addresses(50_be32, 51_be32)) | width(70),
        matcher("Dst. Address",      419_bool, 202_bool, addresses(52_be32, 53_be32)) | width(70),
        basicFirewallMatchers(full, true),

        stab("Advanced"),
        matcher("Src. Address List", 435_bool, 213_bool, addressList(89_string)),
        matcher("Dst. Address List", 436_bool, 214_bool, addressList(90_string)),
        sseparator(),
        matcher("Layer7 Protocol",   443_bool, 219_bool, senum().id(113_u32) | values(layer7Path())),
        sseparator(),
        advancedFirewallMatchers(full),
        option("IPv4 Options", 425_bool, senum().id(72_u32) | values({
            {1, "strict source routing"}, {2, "loose source routing"}, {4, "no source routing"}, {8, "record route"},
            {16, "no record route"},      {32, "timestamp"},           {64, "no timestamp"},     {128, "router alert"},
            {256, "no router alert"},     {512, "any"},                {1024, "none"}})),
        option("TTL", 448_bool, stuple() | sideBySide | separator(":") | with({
            senum().id(122_u32)   | values({"equal", "not equal", "less than", "greater than"}),
            snumber().id(123_u32) | range(0, 255),
        })),

        stab("Extra"),
        extraFirewallMatchers(),
        addressType("Src. Address Type", 426_bool, 73_u32, 204_bool),
        addressType("Dst. Address Type", 427_bool, 74_u32, 205_bool),
        section("PSD", 423_bool, {
            snumber("Weight Threshold").id(65_u32)  | when("tcp") | atLeast(1) | def(21),
            sinterval("Delay Threshold").id(66_u32) | when("tcp") | atLeast(1) | def(300) | scale(100),
            snumber("Low Port Weight").id(67_u32)   | when("tcp") | def(3),
            snumber("High Port Weight").id(68_u32)  | when("tcp") | def(1),
        }),
        section("Hotspot", 437_bool, {
            smultiTristate("Hotspot").id(94_u32, 95_u32) | maxEntries(3)
                | of(stristate() | values({"from client", "auth", "local dst", "to client", "http"})),
        }),
        section("IP Fragment", 438_bool, {sbool("IP Fragment").id(97_bool)}),

        sfilter("Chain", chains).on("nondyn", "static").on("dyn", "dynamic"),
    });
}

// "10.0.0.1:80->10.0.0.2:8080"
static Slot& connectionColumn() {
    // A rule has no name of its own, so this serves as its title. The labels are those of the
    // matchers in firewallRuleSlots() and must change with them.
    return concat(concat("Src. Address", "Src. Port", ":"), concat("Dst. Address", "Dst. Port", ":"), "->");
}

// `panes` holds the further fields of each action that has any; the form shows the pane of the chosen action.
static CMap& rules(CMap& table, const char* ruleTitle, SlotList& matchers, ValueList actions, SlotRows panes) {
    // The order of the rules matters, so the table keeps it. The alias puts the "Action" column in
    // front of the matchers, although the field itself comes later on its own page; noColumn there
    // prevents a second column. Icon, deck and alias all find the field by the label "Action".
    return table | ordered | refresh(2000) | refreshFlags(statusDetails) | iconOn("Action") | icons(firewallIcons()) | with({
        scolumnAlias("Action")     | width(50),
        matchers,
        stab("Action"),
        senum("Action").id(40_u32) | values(actions) | noColumn,
        sdeck()                    | selectedBy("Action") | with(panes),
        firewallStats(),
    }) | named(ruleTitle, connectionColumn());
}

// What all three tables can do besides letting a packet pass.
static constexpr MapEntry commonActions[] = {
    {logPacket, "log"}, {jump, "jump"}, {goBack, "return"},
    {listSource, "add src to address list"}, {listDestination, "add dst to address list"}, {}};

// `chains` must be the path that also fills the table's "Chain" field, so that a jump is offered
// the chains of its own table. Both list actions share one pane and so the same two fields.
// "return" takes no further values and has no pane.
static SlotList& commonPanes(const unsigned* chains) {
    return slotList() | with({
        spane(logPacket),                   sstring("Log Prefix").id(45_string)  | optional,
        spane(jump),                        sstring("Jump Target").id(41_string) | values(chains),
        spane(listSource, listDestination), addressList(91_string, "Address List"),
                                            sinterval("Timeout").id(93_u32)      | optional,
    });
}

// These numbers are what the router receives, so the gap at 4 must stay.
static SEnum& rejectWith() {
    return senum("Reject With").id(1010_u32) | values({
        {0, "icmp network unreachable"}, {1, "icmp host unreachable"}, {2, "icmp protocol unreachable"}, {3, "icmp port unreachable"},
        {5, "icmp net prohibited"},      {6, "icmp host prohibited"},  {7, "tcp reset"},                 {8, "icmp admin prohibited"}});
}

// Filter rules get the full set of matchers. Of this table's own actions, reject alone has a pane;
// the others need nothing more.
CMap& filterRules() {
    CEnum* const actions = joinEnums({
        {accept, "accept"}, {passthrough, "passthrough"}, {drop, "drop"}, {reject, "reject"}, {tarpit, "tarpit"}}, commonActions);

    return rules(cmap("Filter Rules").path(20, 3), "Firewall Rule", firewallRuleSlots(cenum(filterChainPath()), "forward", true), actions, {
        spane(reject), rejectWith(),
        commonPanes(filterChainPath()),
    });
}

// NAT rules pass false for `full`, so they lack the matchers on connection state, P2P and TCP
// flags.
CMap& natRules() {
    CEnum* const actions = joinEnums({
        {srcNat, "src-nat"}, {masquerade, "masquerade"}, {dstNat, "dst-nat"}, {redirect, "redirect"}, {same, "same"},
        {netmap, "netmap"},  {accept, "accept"},         {passthrough, "passthrough"}}, commonActions);

    // Five actions share one pane, and the two conditions added at the end trim it. For redirect
    // "nredir" fails and "To Ports" alone remains; for same both conditions hold and all three
    // fields show; for srcNat "Not by Dst." is left out. Masquerade is not in the pane, so it
    // offers no target at all.
    return rules(cmap("NAT").path(20, 5), "NAT Rule", firewallRuleSlots(cenum(natChainPath()), "srcnat", false), actions, {
        spane(reject), rejectWith(),
        commonPanes(natChainPath()),
        spane(srcNat, dstNat, netmap, same, redirect),
            option("To Addresses", 1006_bool, addresses(1000_be32, 1001_be32)) | when("nredir"),
            option("To Ports",     1007_bool, portRange(1002_u32, 1003_u32)),
            sbool("Not by Dst.").id(1005_bool)                                 | when("same"),
    }) | with({
        scond("nredir").on("Action", createNotEqualPredicate(redirect)) | hideViews,
        scond("same").on("Action", createEqualPredicate(same))          | hideViews,
    });
}

// The outer joinEnums() puts "clear DF" after the common actions. The action "passthrough" and the
// field "Passthrough" are different things: the field belongs to actions that change or mark a
// packet, and says whether it goes on to the next rules afterwards.
CMap& mangleRules() {
    CEnum* const actions = joinEnums(joinEnums({
        {markPacket, "mark packet"},          {markConnection, "mark connection"}, {markRouting, "mark routing"},
        {changeMss, "change MSS"},            {changeDscp, "change DSCP (TOS)"},   {setPriority, "set priority"},
        {stripOptions, "strip IPv4 options"}, {changeTtl, "change TTL"},           {accept, "accept"},
        {passthrough, "passthrough"}}, commonActions), {{clearDontFragment, "clear DF"}});

    // "Passthrough" is declared once, in the pane of markPacket, and the other panes show the same
    // field 1009 through an alias. If that pane goes, the declaration must move to another. For
    // the MSS, 65535 is the code for clamping, so typing that number means the same as choosing
    // the name. The two named priorities, 0x10000 and 0x10001, lie just above the 16-bit numbers,
    // which keeps them apart from small priorities typed by hand.
    return rules(cmap("Mangle").path(20, 7), "Mangle Rule", firewallRuleSlots(cenum(mangleChainPath()), "prerouting", true), actions, {
        commonPanes(mangleChainPath()),
        spane(markPacket),        sstring("New Packet Mark").id(1001_string)     | values(flowMarkPath()),
                                  sbool("Passthrough").id(1009_bool)             | def(true),
        spane(markConnection),    sstring("New Connection Mark").id(1004_string) | values(connMarkPath()),
                                  salias("Passthrough"),
        spane(markRouting),       sstring("New Routing Mark").id(1008_string)    | values(routeMarkPath()),
                                  salias("Passthrough"),
        spane(changeMss),         senum("New TCP MSS").id(1003_u32)              | values({{65535, "clamp to pmtu"}})
                                                                                 | otherwise(snumber() | range(0, 65535)),
                                  salias("Passthrough"),
        spane(changeDscp),        snumber("New DSCP (TOS)").id(1011_u32)         | range(0, 63),
                                  salias("Passthrough"),
        spane(changeTtl),         senum("TTL Action").id(1006_u32)               | values({"change", "increment", "decrement"}) | radio,
                                  snumber("New TTL").id(1007_u32)                | range(0, 255),
                                  salias("Passthrough"),
        spane(setPriority),       senum("New Priority").id(1010_u32)             | values({{0x10000, "from dscp"}, {0x10001, "from ingress"}})
                                                                                 | otherwise(snumber()),
                                  salias("Passthrough"),
        spane(stripOptions),      salias("Passthrough"),
        spane(clearDontFragment), salias("Passthrough"),
    });
}
// clang-format on
