/*
 * Builds the parts that the tables of firewall rules have in common: lists of matcher fields, the
 * statistics page, the action icons and two tables of named values. Fields, conditions and graphs
 * find one another by label within the finished type, so a label is as binding as a field id. A
 * matcher() takes two flags, one that says whether it is in use and one that inverts it; an
 * option() has just the first. A section() likewise has a flag that says whether its fields count.
 */
#include "menus/firewall/matchers.h"

#include "menus/shared/interfaces.h"
#include "menus/shared/marks.h"
#include "menus/shared/matchers.h"

// clang-format off
enum : int {
    // Just the first icon has an explicit number and the others count on from it, so jumpIcon is
    // 2303. An icon inserted in the middle would shift those after it.
    acceptIcon = 2300, dropIcon, passOnIcon, jumpIcon, returnIcon, redirectIcon, translateIcon,
    markPacketIcon, markConnectionIcon, markRoutingIcon, listSourceIcon, listDestinationIcon,
};

// Callers get a bare pointer without a length, so the empty entry at the end is what stops them.
// The array is static because it must outlive the call.
const MapEntry* p2pProtocolNames() {
    static constexpr MapEntry names[] = {
        {1, "fasttrack (kazaa)"}, {2, "gnutella"}, {3, "direct connect"}, {4, "edonkey"}, {5, "bit-torrent"},
        {6, "blubster"},          {7, "soulseek"}, {8, "winmx"},          {9, "warez"},   {255, "all-p2p"}, {}};
    return names;
}

// The numbers are those of the ICMP standard, so the gaps at 1, 2, 6 and 7 must stay. The empty
// entry ends the list, as in p2pProtocolNames().
const MapEntry* icmpTypeNames() {
    static constexpr MapEntry names[] = {
        {0, "echo reply"},           {3, "destination unreachable"}, {4, "source quench"},
        {5, "redirect"},             {8, "echo request"},            {9, "router advertisement"},
        {10, "router solicitation"}, {11, "time exceeded"},          {12, "parameter problem"},
        {13, "timestamp request"},   {14, "timestamp reply"},        {15, "information request"},
        {16, "information reply"},   {17, "address mask request"},   {18, "address mask reply"}, {}};
    return names;
}

// One array field holds the whole list of ranges. Unlike in the table of service ports, 0 is
// allowed here.
static SNumberRangeList& ports(nv::u32_array_id field) { return snumberRangeList().id(field) | range(0, 65535); }
// The rule stores the interface's number, and ifacePath() supplies the names to choose from. The
// bridge port matchers use it too.
static SEnum& interface(nv::u32_id field)              { return senum().id(field) | values(ifacePath()); }

// Lets a choice stand in the middle of a braced list, where an "if" can't. An unwanted group
// becomes an empty list. Its rows are built even then, because arguments are evaluated before the
// call, so they must not have side effects.
static const SlotList& onlyWith(bool wanted, SlotRows rows) { return wanted ? slotList() | with(rows) : slotList(); }

// The condition needs three things at once: the protocol matcher is in use, it is not inverted,
// and its number fits. A rule for "not TCP" also has TCP's number in "Protocol-Num", but fails on
// "Protocol-Not", so it gets no TCP fields.
static SlotCondition& protocolIs(const char* name, Predicate* number, bool hasProtocol) {
    // A table without the protocol field has nothing to test. With no tests the condition holds,
    // and the port fields remain usable.
    if (!hasProtocol) return scond(name);
    return scond(name).on("Protocol", createTruePredicate()).on("Protocol-Not", createFalsePredicate()).on("Protocol-Num", number);
}

// The conditions at the end test fields of this same list by label, and "dyn" and "nondyn" test
// the flag that sdynamic() brings. Protocol starts as TCP when it is switched on, so without
// inversion "tcp" and "tcpudp" hold at once and the port fields become available. Changing it to
// ICMP drops both and turns on "icmp", which also covers ICMPv6.
SlotList& basicFirewallMatchers(bool stateful, bool routed) {
    return slotList() | with({
        sseparator(),
        onlyWith(routed, {
            option("Protocol",         404_bool, negatable("Protocol-Not", 22_bool,
                snumber("Protocol-Num").id(11_u32) | range(0, 255) | def(tcpProtocol) | values(ipProtocolNames()))) | width(40),
        }),
        matcher("Src. Port",           439_bool, 215_bool, ports(98_u32s))   | when("tcpudp") | width(60),
        matcher("Dst. Port",           440_bool, 216_bool, ports(99_u32s))   | when("tcpudp") | width(60),
        matcher("Any. Port",           441_bool, 217_bool, ports(100_u32s))  | when("tcpudp") | width(60) | columnHidden,
        onlyWith(stateful, {
            matcher("P2P",             413_bool,  35_bool, senum().id(36_u32) | values(p2pProtocolNames())),
        }),
        matcher("In. Interface",       400_bool,  25_bool, interface(1_u32)) | width(50),
        matcher("Out. Interface",      401_bool,  26_bool, interface(2_u32)) | width(50),
        sseparator(),
        matcher("Packet Mark",         410_bool,  29_bool, sstring().id(30_string)  | values(flowMarkPath())),
        matcher("Connection Mark",     411_bool,  31_bool, sstring().id(33_string)  | values(connMarkPath())),
        onlyWith(routed, {
            matcher("Routing Mark",    434_bool, 212_bool, sstring().id(88_string)  | values(routeMarkPath())),
            matcher("Routing Table",   450_bool, 224_bool, sstring().id(126_string) | values(routeMarkPath())),
        }),
        sseparator(),
        matcher("Connection Type",     429_bool, 207_bool, sstring().id(77_string)
            | values({"ftp", "pptp", "h323", "sip", "irc", "quake3", "tftp"})),
        onlyWith(stateful, {
            option("Connection State", 417_bool, senum().id(19_u32)
                | values({{1, "new"}, {2, "established"}, {3, "related"}, {4, "invalid"}})),
        }),
        senable(), scomment(), sdynamic(), sinvalid(),
        counterResets(),

        protocolIs("tcp",    createEqualPredicate(tcpProtocol),                 routed),
        protocolIs("tcpudp", createOneOfPredicate(tcpProtocol, udpProtocol),    routed),
        protocolIs("icmp",   createOneOfPredicate(icmpProtocol, icmp6Protocol), routed),
        scond("dyn").on("dynamic", createTruePredicate()),
        scond("nondyn").on("dynamic", createFalsePredicate()),
    });
}

// "both addresses:3/0": what is hashed, the divisor, and the remainder that the rule takes.
static STuple& classifier() {
    // The first number is a sum of bits: 1 for the source address, 2 for the destination address,
    // 4 for the source port and 8 for the destination port. So 10 is destination address and port,
    // and 15 is everything. The divisor must be at least 1, as nothing can be divided by 0. With
    // divisor 3, three rules with remainders 0, 1 and 2 share the traffic among them.
    return stuple() | sideBySide | firstGrows | separator(":") | with({
        senum().id(119_u32) | values({
            {1, "src address"}, {2, "dst address"},           {3, "both addresses"}, {4, "src port"}, {5, "src address and port"},
            {8, "dst port"},    {10, "dst address and port"}, {12, "both ports"},    {15, "both addresses and ports"}}),
        stuple() | sideBySide | with({snumber().id(120_u32) | atLeast(1), snumber().id(121_u32)}),
    });
}

// The conditions "tcp", "tcpudp" and "icmp" are used here but defined in basicFirewallMatchers(),
// so both lists must end up in the same type. A TCP flag has three states, which one bit can't
// hold, so the eight flags need two fields. "Invert" reverses the test of the flags as a whole.
SlotList& advancedFirewallMatchers(bool tcpFlags) {
    constexpr unsigned openEnd = 0; // as the maximum: no upper limit, and "10-0" means "from 10 on"

    return slotList() | with({
        matcher("Content",                   412_bool,  32_bool, sstring().id(34_string)),
        option("Connection Bytes",           430_bool,           snumberRange().id(78_u32, 79_u32) | atMost(openEnd)) | when("tcpudp"),
        matcher("Connection Rate",           449_bool, 223_bool, snumberRange().id(124_u32, 125_u32))                 | when("tcpudp"),
        matcher("Per Connection Classifier", 447_bool, 222_bool, classifier()),
        matcher("Src. MAC Address",          409_bool,  28_bool, smacAddress().id(15_raw)),
        sseparator(),
        matcher("Out. Bridge Port",          433_bool, 210_bool, interface(85_u32)),
        matcher("In. Bridge Port",           432_bool, 209_bool, interface(84_u32)),
        sseparator(),
        matcher("Ingress Priority",          444_bool, 220_bool, snumber().id(114_u32) | range(0, 63)),
        matcher("DSCP (TOS)",                442_bool, 218_bool, snumber().id(105_u32) | range(0, 63)),
        matcher("TCP MSS",                   428_bool, 206_bool, snumberRange().id(75_u32, 76_u32) | range(0, 65535) | def(1460, 65535)) | when("tcp"),
        matcher("Packet Size",               431_bool, 208_bool, snumberRange().id(80_u32, 81_u32) | range(0, 65535) | def(0, 65535)),
        option("Random",                     422_bool,           snumber().id(64_u32) | range(1, 99) | def(50) | unit("%")) | unit("%"),
        sseparator(),
        onlyWith(tcpFlags, {
            section("TCP Flags", 407_bool, {
                smultiTristate("TCP Flags").id(86_u32, 87_u32) | when("tcp") | maxEntries(8)
                    | of(stristate() | values({"fin", "syn", "rst", "psh", "ack", "urg", "ece", "cwr"})),
                sbool("Invert").id(211_bool)                   | when("tcp"),
            }),
        }),
        section("ICMP Options", 408_bool, {
            negatable("ICMP Type", 27_bool, snumber().id(12_u32) | values(icmpTypeNames())) | when("icmp"),
            snumberRange("ICMP Code").id(13_u32, 96_u32) | range(0, 255) | optional         | when("icmp"),
        }),
    });
}

// A rate, as a number of packets and a period in seconds.
static STuple& rate(nv::u32_id packets, nv::u32_id period) {
    // The period is a plain number of seconds. One that ratePeriods() has no name for is entered
    // and shown as a number, so 5 packets in 7 seconds can be set as well.
    return stuple("Rate") | sideBySide | with({
        snumber().id(packets) | def(1),
        senum().id(period)    | def(1) | values(ratePeriods()) | otherwise(snumber()),
    });
}

SlotList& extraFirewallMatchers() {
    return slotList() | with({
        section("Connection Limit", 415_bool, {
            negatable("Limit", 42_bool, snumber().id(43_u32) | def(100)),
            snetmask("Netmask").id(44_be32)  | def(ip4(255, 255, 255, 255)),
        }),
        section("Limit", 416_bool, {
            rate(16_u32, 17_u32),
            snumber("Burst").id(18_u32)      | def(5),
        }),
        section("Dst. Limit", 420_bool, {
            rate(54_u32, 57_u32),
            snumber("Burst").id(55_u32)      | def(5),
            senum("Limit By").id(56_u32)     | def(1) | values({
                {1, "dst. address"},            {3, "dst. address and port"}, {4, "src. address"},
                {5, "src. and dst. addresses"}, {7, "addresses and dst. port"}}),
            sfixedPoint("Expire").id(59_u32) | scale(100) | unit("s") | atLeast(0) | def(100'00),
        }),
        section("Nth", 424_bool, {
            negatable("Every", 203_bool, snumber().id(69_u32) | def(2)),
            snumber("Packet").id(71_u32),
        }),
        section("Time", 421_bool, {timeOfDay(62_u32, 63_u32), daysOfWeek(61_u32)}),
    });
}

// The two rates have no field id, because they are worked out here from the change of the
// counters. If "Bytes" grows by 1000 in two seconds, "Rate" is 4000 bits per second. The graphs in
// turn draw the rates by label.
SlotList& firewallStats() {
    return slotList() | with({
        stab("Statistics"),
        sbigBytes("Bytes").id(10000_u64)     | readOnly | width(60),
        sbigDecimal("Packets").id(10001_u64) | readOnly | width(60),
        sseparator(),
        sbigBitChangeRate("Rate")            | rateOf("Bytes"),
        sbigChangeRate("Packet Rate")        | rateOf("Packets") | unit("p/s"),
        sseparator(),
        sgraphBox() | with({
            sgraph("Rate Graph").curve("Rate"),
            sgraph("Packet Rate Graph").curve("Packet Rate"),
        }),
    });
}

// The key is the number of the action, which rules() looks up through iconOn("Action"). Related
// actions share a picture: reject looks like drop, and actions that change a packet, such as
// changeTtl, look like accept.
CIconList& firewallIcons() {
    using namespace firewallAction;
    return createIconList()
        .add(acceptIcon, accept).add(passOnIcon, passthrough).add(dropIcon, drop).add(dropIcon, reject)
        .add(passOnIcon, logPacket).add(returnIcon, goBack).add(jumpIcon, jump)
        .add(redirectIcon, redirect).add(redirectIcon, masquerade)
        .add(translateIcon, srcNat).add(translateIcon, dstNat).add(translateIcon, same).add(translateIcon, netmap)
        .add(markPacketIcon, markPacket).add(markConnectionIcon, markConnection).add(markRoutingIcon, markRouting)
        .add(acceptIcon, changeMss).add(acceptIcon, changeDscp).add(acceptIcon, setPriority)
        .add(acceptIcon, stripOptions).add(acceptIcon, changeTtl)
        .add(listSourceIcon, listSource).add(listDestinationIcon, listDestination);
}
// clang-format on

unsigned* filterChainPath() { return path(20, 2); }
