// IP > Routes: the routing table, the next hops that the router has resolved for it, the rules that choose
// among tables, and the separate tables (VRF) that interfaces can be given.
#include "menus/menus.h"
#include "menus/shared/interfaces.h"
#include "menus/shared/marks.h"
#include "menus/shared/matchers.h"

static constexpr int routeIcon = 2207;
static constexpr unsigned routeDetails = 0x20000, mostRoutes = 10000;
// The text points to "Dst. Address", the field that routes() marks with fieldFilter, so the two
// names must stay alike.
static constexpr const char* tooManyRoutes =
    "There are too many routes to show them all.\nPlease specify more specific Dst. Address filter.\n";

static constexpr unsigned mainTable = 254;
// The last two continue from blackhole: unreachable is 7 and prohibit 8. All four travel in field
// 35 of a route.
enum : unsigned { unicast = 1, blackhole = 6, unreachable, prohibit };
enum : unsigned { byArp = 1, byPing };
static constexpr MapEntry gatewayChecks[] = {{byArp, "arp"}, {byPing, "ping"}, {}};
static constexpr const char* gatewayStates[] = {"unreachable", "reachable", "recursive", " ", nullptr};
// The position of " " in gatewayStates, counted from 0. It is the default in gatewayState()
// because 0 would read "unreachable". A state added ahead of the blank shifts it.
static constexpr unsigned noGatewayState = 3;

// clang-format off
static SEnum& interface() { return senum() | values(ifacePath()); }

// On a text field values() only suggests, so a mark that isn't in use yet can be typed too.
static SString& routingMark(const char* name, nv::string_id field) { return sstring(name).id(field) | values(routeMarkPath()); }

// What the user types: "192.0.2.9%ether2", "192.0.2.9@main", "192.0.2.9" or "ether2"
static SUnion& gateway() {
    // Position among the forms below, counted from 0; it must follow if they are reordered.
    constexpr unsigned addressAlone = 2;
    return sunion() | keepsChoice | def(addressAlone) | with({
        stuple() | separator("%") | with({sipAddress().id(1_be32) | nonZero, interface().id(3_u32)}),
        stuple() | separator("@") | with({sipAddress().id(1_be32) | nonZero, senum().id(9_u32) | values({{mainTable, "main"}})}),
        sipAddress().id(1_be32) | nonZero,
        interface().id(3_u32),
    });
}

// What the router says of a gateway: "on guests recursive via 203.0.113.1 ether1"
static STuple& gatewayState() {
    // In the example above, field 4 holds "guests", 5 holds 2, 6 the address and 8 the id of
    // ether1. The words "on" and "via" belong to optional parts and vanish with them.
    return stuple() | readOnly | separator(" ") | with({
        sprefix("on ").slot(sstring().id(4_string)           | readOnly | optional),
        senum().id(5_u32)                                    | readOnly | values(gatewayStates) | def(noGatewayState),
        sprefix("via ").slot(smultiIPAddress().id(6_be32s)   | readOnly | optional | of(sipAddress())),
        smultiNumber().id(8_u32s)                            | readOnly | of(interface()),
    });
}

// Leaves out "main" because the filter in routes() adds that entry itself, tied to the condition
// "main". Otherwise the name could be offered twice.
static CEnum* marksButMain() {
    return cenum(mapfilter{routeMarkPath(), pslot("Name", createNotPredicate(createStringPredicate("main")))});
}

// Field 46 holds one message per gateway: gateway() is the part that the user sets, gatewayState()
// the part that the router reports. Ids count within that message, so 1 is the gateway's address
// there and Dst. Address in the route itself. Each option() has a used-flag whose id is the
// value's plus 1000, such as 1008 for the distance in 8; thus a BGP MED of 0 differs from none.
static CMap& routes() {
    // The colour goes by the condition "inactive" near the end, which looks at the slots "enable",
    // "invalid" and "active". Field 35 feeds both "Type" and the flags B, U and P; unicast has no
    // flag.
    return cmap("Routes").path(44, 1) | refetchEach | refreshFlags(routeDetails) | listLimit(mostRoutes, tooManyRoutes)
            | icon(routeIcon) | color("inactive", 64, 64, 255) | with({
        stab("General"),
        snetwork("Dst. Address").id(1_be32, 2_be32) | fieldFilter | width(100),
        smulti("Gateway").id(46_messages)           | width(300)
            | of(stuple() | sideBySide | firstGrows | separator(" ") | with({gateway(), gatewayState()})),
        sseparator(),
        option("Check Gateway", 1017_bool, senum().id(17_u32) | values(gatewayChecks) | def(byPing)),
        senum("Type").id(35_u32)                    | def(unicast)
            | values({{unicast, "unicast"}, {blackhole, "blackhole"}, {unreachable, "unreachable"}, {prohibit, "prohibit"}}),
        sseparator(),
        option("Distance", 1008_bool, snumber().id(8_u32) | range(1, 255))        | width(60),
        snumber("Scope").id(15_u32)                 | range(0, 255) | def(30),
        snumber("Target Scope").id(16_u32)          | range(0, 255) | def(10),
        option("Routing Mark", 1019_bool, routingMark("Routing Mark", 19_string)) | width(80),
        option("Pref. Source", 1003_bool, sipAddress().id(3_be32))                | width(80),

        stab("Attributes"),
        option("BGP AS Path",          1021_bool, sstring().id(21_string)),
        option("BGP Weight",           1026_bool, sinteger().id(26_u32)),
        option("BGP Local Pref.",      1023_bool, snumber().id(23_u32)),
        option("BGP Prepend",          1025_bool, senum().id(25_u32)  | values({{255, "default"}}) | otherwise(snumber() | range(0, 16))),
        option("BGP MED",              1022_bool, snumber().id(22_u32)),
        option("BGP Atomic Aggregate", 1024_bool, senum().id(24_bool) | values({"present", "absent"})),
        option("BGP Origin",           1020_bool, senum().id(20_u32)  | values({"igp", "egp", "incomplete"})),
        section("BGP Communities",     1027_bool, {smultiNumberRange("BGP Communities").id(27_u32s) | of(scommunity())}),
        sseparator(),
        option("Route Tag",            1029_bool, snumber().id(29_u32) | range(0, 65535)),
        sseparator(),
        snumber("OSPF Metric").id(47_u32) | readOnly | optional,
        senum("OSPF Type").id(48_u32)     | readOnly | optional
            | values({{1, "intra area"}, {2, "inter area"}, {3, "external type 1"}, {4, "external type 2"}}),

        sdynamic(), sinvalid(), senable(), scomment(),
        sflag("active", 'A').id(14_bool),
        snumflag().id(7_u32).add(3, "static", 'S').add(2, "connected", 'C').add(4, "RIP", 'r')
                            .add(6, "OSPF", 'o').add(8, "BGP", 'b').add(7, "HXE", 'm'),
        snumflag().id(35_u32).add(blackhole, "blackhole", 'B').add(unreachable, "unreachable", 'U').add(prohibit, "prohibit", 'P'),
        sfilter("Routing Mark", marksButMain()).on("main", "main"),

        scond("inactive").on("enable", createTruePredicate()).on("invalid", createFalsePredicate()).on("active", createFalsePredicate()),
        scond("main").on("Routing Mark", createFalsePredicate()),
    }) | named("Route", "Dst. Address");
}

// Shares the names of states and checks with routes(), but not the field ids. "Check Gateway" has
// no used-flag here and is simply optional.
static CMap& nexthops() {
    return cmap("Nexthops").path(44, 2) | readOnly | with({
        sipAddress("Address").id(1_be32)                  | width(80),
        senum("Gateway State").id(2_u32)                  | values(gatewayStates) | width(70),
        smultiIPAddress("Forwarding Nexthop").id(3_be32s) | of(sipAddress()) | width(80),
        smultiNumber("Interface").id(4_u32s)              | of(interface()) | width(80),
        snumber("Scope").id(5_u32)                        | width(45),
        senum("Check Gateway").id(6_u32)                  | optional | values(gatewayChecks) | width(65),
        sbool("Gateway Check Ok").id(7_bool),
        sstring("Table").id(8_string)                     | width(65),
    }) | named("Route Nexthop", "Address");
}

// Policy rules are tried in their order, hence ordered. The first four rows are the conditions,
// with used-flags in 13 to 16 instead of the value's id plus 1000; "Action" and "Table" say what
// follows.
static CMap& rules() {
    return cmap("Rules").path(44, 10) | ordered | icon(routeIcon) | with({
        option("Src. Address", 13_bool, snetwork().id(1_be32, 2_be32))  | width(90),
        option("Dst. Address", 14_bool, snetwork().id(3_be32, 4_be32))  | width(90),
        option("Routing Mark", 15_bool, routingMark(nullptr, 5_string)) | width(70),
        option("Interface",    16_bool, interface().id(6_u32))          | width(70),
        sseparator(),
        senum("Action").id(7_u32)       | values({"lookup", "unreachable", "drop", "lookup only in table"}) | width(70),
        routingMark("Table", 10_string) | width(70),
        senable(), scomment(), sinvalid(),
    }) | named("Policy Routing Rule", "Routing Mark");
}

// A number that is given out by an autonomous system or by the owner of an address: "64500:1", "192.0.2.1:1"
static STuple& numberOf(SlotRow owner, nv::u32_id number) { return stuple() | separator(":") | with({owner, snumber().id(number)}); }

static SUnion& routeDistinguisher() {
    return sunion().id(1054_bool) | choice(1, numberOf(sas().id(54_u32), 55_u32))
                                  | choice(0, numberOf(sipAddress().id(53_be32), 55_u32));
}

// The form is numbered differently from routeDistinguisher(): field 4000 is 2 for an AS number and
// 1 for an address.
static SUnion& routeTarget() {
    return sunion().id(4000_u32) | choice(2, numberOf(sas().id(4002_u32), 4003_u32))
                                 | choice(1, numberOf(sipAddress().id(4001_be32), 4003_u32));
}

// Flag 1053 tells whether there is a distinguisher at all, and 1054 which form it has. So a 0 in
// 1054 means the address form, not "none".
static CMap& vrf() {
    return cmap("VRF").path(44, 15) | with({
        option("Routing Mark", 1051_bool, routingMark(nullptr, 51_string)) | width(80),
        smultiNumber("Interfaces").id(52_u32s)                             | of(interface()) | width(80),
        option("Route Distinguisher", 1053_bool, routeDistinguisher())     | width(80),
        smulti("Import Route Targets").id(56_messages)                     | of(routeTarget()),
        smulti("Export Route Targets").id(57_messages)                     | of(routeTarget()),
        senable(),
        sflag("inactive", 'I').id(nv::bool_id(STD_INACTIVE)),
        scomment(),
    }) | named("VRF", "Routing Mark");
}

IService* routesService() {
    return CService("IP", "Routes", "Route List", 110).add(routes()).add(nexthops()).add(rules()).add(vrf()).service();
}
// clang-format on
