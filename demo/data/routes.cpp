// The addresses, and the routes that follow from them.
#include <algorithm>
#include <memory>
#include <set>
#include <tuple>

#include "demo/data/matchers.h"
#include "demo/data/office.h"

namespace sample {
namespace {

const Path addressesPath{20, 1}, routesPath{44, 1};

namespace address {
constexpr Address own{1}, network{2}, mask{3};
constexpr Number interface { 10 };
} // namespace address

namespace gateway {
constexpr Address via{1};
constexpr Number interface { 3 }, table{9}, state{5};
constexpr Text foundOn{4};
constexpr Addresses forwarders{6};
constexpr Numbers reachedBy{8};
enum : unsigned { unreachable, reachable, recursive };
} // namespace gateway

constexpr Network destination{{1}, {2}};
constexpr NestedList gateways{46};
constexpr Number origin{7}, type{35}, scope{15}, targetScope{16};
constexpr Number ofAddress{9000}; // private field of a connected route: the id of its address
// An Option joins a flag, here 1008, to the field of the value, here 8. The flag tells a distance
// that was never given from a distance of 0, which connected routes have.
constexpr Option<unsigned> distance{1008, {8}};
constexpr Option<string> mark{1019, {19}};
constexpr Option<Ip> preferredSource{1003, {3}};
constexpr Flag active{14};
enum : unsigned { connected = 2, configured, ospf = 6, bgp = 8 };
enum : unsigned { unicast = 1, blackhole = 6 };
enum : unsigned { byArp = 1, byPing };

// Addresses

// Derives the network from address and mask if it is missing, or if they have changed and the network hasn't.
// Otherwise the network that the user gave stays.
Answer fillInNetwork(DemoRouter&, Section& addresses, unsigned id, nv::message& fields) {
    using namespace address;
    // The section must still hold the old state here; if the new fields were stored already,
    // `hasMoved` could not become true.
    const nv::message before = addresses.get(id).fields;
    if (!fields.findU32(mask.number)) mask.set(fields, "255.255.255.255");
    const bool hasMoved = own.of(fields) != own.of(before) || mask.of(fields) != mask.of(before);
    if (!network.of(fields) || (hasMoved && network.of(fields) == network.of(before)))
        network.set(fields, own.of(fields) & mask.of(fields));
    return {};
}

// The fields that all routes here start from. `allOff` stands first because its range includes
// 1008, the flag that `distance` then switches on. Callers put their own values after these, as
// `connectedRoute` does with its scope.
Fields route(const Ip& network, const Ip& mask, unsigned itsOrigin, unsigned itsDistance) {
    constexpr unsigned firstOption = 1003, lastOption = 1029;
    return {allOff(firstOption, lastOption),
            destination(network, mask),
            origin(itsOrigin),
            type(unicast),
            distance(itsDistance),
            scope(30),
            targetScope(10)};
}

// The mask is applied once more because the network may be one that the user gave, with bits
// outside the mask. The distance of 0 puts the route ahead of configured ones, which get 1 if they
// name none. Its gateway has an interface and no address, so `wayTo` needs no lookup for it.
Fields connectedRoute(const nv::message& fields) {
    using namespace address;
    return {route(network.of(fields) & mask.of(fields), mask.of(fields), connected, 0),
            gateways({{gateway::interface(interface.of(fields))}}),
            preferredSource(own.of(fields)),
            scope(10),
            ofAddress(id.of(fields)),
            dynamic};
}

// Keeps at most one route for an address, found again by the address's id in `ofAddress`. An
// enabled address gets its route rewritten, or a new one if there is none. A disabled or deleted
// address loses its route. As these changes go through the router, `settle` then picks the active
// routes anew.
void keepConnectedRoute(DemoRouter& router, Section& addresses, unsigned id, const ObjectState&) {
    Section& routes = *router.objects.find(routesPath, false);
    const unsigned routeID = routes.find(ofAddress(id));
    const ObjectState address = addresses.get(id);
    if (address.exists && !disabled.of(address.fields))
        router.change(routes, routeID == noID ? routes.newID() : routeID,
                      {true, connectedRoute(address.fields)});
    else if (routeID != noID)
        router.change(routes, routeID, {});
}

// Routes

Answer makeStatic(DemoRouter&, Section&, unsigned, nv::message& fields) {
    // Fills only gaps: the ospf and bgp samples bring an origin and a distance of their own, and
    // those stay. The distance is merged rather than set because its flag and its value must
    // arrive together.
    if (!origin.of(fields)) origin.set(fields, configured);
    if (!distance.used.of(fields)) fields.merge(distance(1));
    return {};
}

// The interface through which a gateway is reached, or 0.
unsigned wayTo(const Fields& next, const vector<Fields>& addresses) {
    // A gateway without an address names its interface directly, so the router's addresses play no
    // part, and neither does whether they are disabled.
    if (!gateway::via.of(next)) return gateway::interface.of(next);
    for (const Fields& fields : addresses) {
        const unsigned interface = address::interface.of(fields), demanded = gateway::interface.of(next);
        const bool isInside =
            ((gateway::via.of(next) ^ address::network.of(fields)) & address::mask.of(fields)) == 0;
        // If the gateway demands no interface, the first enabled address whose network holds it
        // decides, in the order of the section.
        if (isInside && !disabled.of(fields) && (!demanded || demanded == interface)) return interface;
    }
    return 0;
}

// Writes the state of each gateway into the route, and answers whether the route can be used. Recursive
// gateways keep their state.
bool resolve(Fields& route, const vector<Fields>& addresses) {
    using namespace gateway;
    vector<Fields> all = gateways.of(route);
    // A type above unicast, such as blackhole, is usable without any gateway, so the answer starts
    // as true for it.
    bool leadsOn = type.of(route) > unicast;
    for (Fields& next : all) {
        if (state.of(next) != recursive) {
            const unsigned way = wayTo(next, addresses);
            state.set(next, way ? reachable : unreachable);
            // Holds the interface only where it was worked out from the address. If the gateway
            // names one itself, or can't be reached, the list is emptied so that no earlier result
            // lingers.
            reachedBy.set(next, way && !interface.of(next) ? vector<unsigned>{way} : vector<unsigned>{});
        }
        // One gateway that isn't unreachable is enough for the whole route.
        leadsOn |= state.of(next) != unreachable;
    }
    // `all` is a copy, so the new states would be lost without this.
    gateways.set(route, all);
    // A disabled route has its gateways brought up to date all the same, but can't become active.
    return leadsOn && !disabled.of(route);
}

// Of the usable routes to one network in one table, the first with the least distance is active.
void settle(DemoRouter& router, Section& routes) {
    // The result is dereferenced at once, so the address section must exist before `settle` first
    // runs.
    const vector<Fields> addresses = objectsIn(*router.objects.find(addressesPath, false));
    vector<Fields> all = objectsIn(routes);
    // The sort is stable so that routes of equal distance keep the order of the section, and the
    // earlier one wins.
    std::ranges::stable_sort(all, {}, [](const Fields& route) { return distance.value.of(route); });
    std::set<std::tuple<unsigned, unsigned, string>> served;
    for (Fields& route : all) {
        const Fields before = route;
        // The mark stands for the table, and a route without one has an empty string here. So the
        // default route marked "provider2" doesn't compete with the two unmarked ones and can be
        // active beside them.
        const std::tuple<unsigned, unsigned, string> goal{
            destination.first.of(route), destination.second.of(route),
            mark.used.of(route) ? mark.value.of(route) : string()};
        // The order of the two conditions matters: a route that can't be used must not claim the
        // goal, or it would shut out the next best. If the provider's default route with distance
        // 1 fails, the one with distance 2 over lte1 is inserted first and becomes active.
        active.set(route, resolve(route, addresses) && served.insert(goal).second);
        // Only routes that came out different are written, so a settled table causes no further
        // changes.
        if (!before.includes(route)) router.change(routes, id.of(route), {true, route});
    }
}

// Calls `settle` after each change of a route, except for the changes that `settle` makes itself.
SectionPlan::Changed settling() {
    // The flag lives behind a shared pointer so that copies of this function share it. Changes
    // made by `settle` arrive here again while it is still walking its list, and the exchange,
    // which sets the flag and returns its old value in one step, turns them away.
    return [isBusy = std::make_shared<bool>()](DemoRouter& router, Section& routes, unsigned,
                                               const ObjectState&) {
        if (std::exchange(*isBusy, true)) return;
        settle(router, routes);
        *isBusy = false;
    };
}

// clang-format off
void addRouteTable(DemoRouter& router) {
    using namespace gateway;
    constexpr Option<unsigned> check{1017, {17}}, weight{1026, {26}}, localPreference{1023, {23}}, prepend{1025, {25}},
                               med{1022, {22}}, bgpOrigin{1020, {20}}, tag{1029, {29}};
    constexpr Option<string> asPath{1021, {21}};
    constexpr Option<bool> atomicAggregate{1024, {24}};
    constexpr Option<vector<unsigned>> communities{1027, {27}};
    constexpr Number ospfMetric{47}, ospfType{48};
    constexpr unsigned mainTable = 254, interArea = 2, egp = 1;
    // Most samples leave the state of their gateways open, as `addRoutes` settles the table at its
    // end. Only the recursive one has to bring its state along.
    router.add({.path = routesPath, .name = "route", .addressField = destination.first.number, .maskField = destination.second.number,
                .accept = makeStatic, .changed = settling()}, {
        {route("0.0.0.0", "0.0.0.0", configured, 1), gateways({{via("203.0.113.1")}}), check(byPing), comment("provider")},
        {route("0.0.0.0", "0.0.0.0", configured, 2), gateways({{via("10.64.0.1"), interface(lte1)}})},
        {route("0.0.0.0", "0.0.0.0", configured, 1), gateways({{via("10.64.0.1"), table(mainTable)}}), mark("provider2")},
        {route("10.20.0.0", "255.255.0.0", configured, 1), gateways({{via("10.255.0.2")}, {via("10.255.1.2")}}), check(byArp), tag(20), comment("branch")},
        {route("10.99.0.0", "255.255.0.0", configured, 1), gateways({{interface(ipip1)}}), disabled},
        {route("172.16.0.0", "255.240.0.0", configured, 250), type(blackhole)},
        {route("10.21.0.0", "255.255.255.0", ospf, 110), gateways({{via("10.255.0.2")}}), ospfMetric(20), ospfType(interArea), dynamic},
        {route("10.30.0.0", "255.255.0.0", bgp, 20), dynamic,
            gateways({{via("198.51.100.20"), foundOn("main"), state(recursive), forwarders({"203.0.113.1"}), reachedBy({ether1})}}),
            asPath("64500,64510"), weight(100), localPreference(200), prepend(2), med(50), atomicAggregate(true), bgpOrigin(egp),
            communities({64500, 100, 64510, 30})},
    });
}

void addNexthops(DemoRouter& router) {
    using gateway::reachable, gateway::unreachable, gateway::recursive;
    constexpr Address address{1};
    constexpr Addresses forwarders{3};
    constexpr Numbers interfaces{4};
    constexpr Number state{2}, itsScope{5}, check{6};
    constexpr Flag answers{7};
    constexpr Text table{8};
    router.add({.path = {44, 2}, .name = "nexthop", .access = Section::readOnly}, {
        {address("203.0.113.1"),    state(reachable),   interfaces({ether1}), itsScope(10), check(byPing), answers},
        {address("10.64.0.1"),      state(reachable),   interfaces({lte1}),   itsScope(10), table("provider2")},
        {address("10.255.0.2"),     state(reachable),   interfaces({gre1}),   itsScope(10), check(byArp), answers},
        {address("10.255.1.2"),     state(unreachable),                       itsScope(10), check(byArp), answers(false)},
        {address("198.51.100.20"),  state(recursive),   interfaces({ether1}), itsScope(30), forwarders({"203.0.113.1"})},
    });
}

void addRoutingRules(DemoRouter& router) {
    constexpr Flag bySrc{13}, byDst{14};
    constexpr Network src{{1}, {2}}, dst{{3}, {4}};
    constexpr Option<string> byMark{15, {5}};
    constexpr Option<unsigned> interface{16, {6}};
    constexpr Number action{7};
    constexpr Text table{10};
    enum : unsigned { lookup, unreachable, drop, lookupOnly };
    // Switches off the flags 13 to 16, which takes in that of `byMark`, 15. Each rule then turns
    // on what it matches by. A condition with a flag outside this range would need the range
    // widened.
    const Fields rule = allOff(bySrc.number, interface.used.number);
    router.add({.path = {44, 10}, .name = "routing rule", .kind = Section::ordered}, {
        {rule, bySrc, src("10.10.0.0", "255.255.0.0"), byDst, dst("10.20.0.0", "255.255.0.0"), action(unreachable), comment("no guests at the branch")},
        {rule, interface(vlan10),   action(lookup),     table("provider2")},
        {rule, byMark("provider2"), action(lookupOnly), table("provider2")},
    });
}

void addVrfs(DemoRouter& router) {
    constexpr Option<string> itsMark{1051, {51}};
    constexpr Numbers interfaces{52};
    constexpr Flag isDistinguished{1053}, bySystem{1054};
    constexpr Both<unsigned> ofSystem{{54}, {55}}, systemsTarget{{4002}, {4003}};
    // Both forms keep their second number in the same field, 55 here and 4003 in a target, so an
    // object can hold only one form. `bySystem` tells which one a vrf uses, and `form` does so for
    // a target.
    constexpr Both<Ip, unsigned> ofHost{{53}, {55}}, hostsTarget{{4001}, {4003}};
    constexpr NestedList imports{56}, exports{57};
    constexpr Number form{4000};
    const Fields ours{form(2), systemsTarget(64500, 1)}, theirs{form(1), hostsTarget("198.51.100.20", 7)};
    router.add({.path = {44, 15}, .name = "vrf"}, {
        {itsMark("warehouse"), interfaces({eoip1, mesh1}), isDistinguished, bySystem, ofSystem(64500, 1), imports({ours, theirs}), exports({ours})},
        {itsMark("lab"),       interfaces({ipip1}), isDistinguished, bySystem(false), ofHost("203.0.113.7", 2), imports({}), exports({}), invalid, comment("waits for its tunnel")},
    });
}

} // namespace

// The order is fixed: the routes come first, because `keepConnectedRoute` looks up their section
// and dereferences it.
void addRoutes(DemoRouter& router) {
    using namespace address;
    for (auto add : {addRouteTable, addNexthops, addRoutingRules, addVrfs}) add(router);
    Section& addresses = router.add({.path = addressesPath, .name = "address", .accept = fillInNetwork, .changed = keepConnectedRoute}, {
        {own("203.0.113.7"),    network("203.0.113.0"),    mask("255.255.255.0"),   interface(ether1)},
        {own("192.0.2.1"),      network("192.0.2.0"),      mask("255.255.255.0"),   interface(bridge1), comment("office")},
        {own("10.10.0.1"),      network("10.10.0.0"),      mask("255.255.0.0"),     interface(vlan10),  comment("guests")},
        {own("10.255.0.1"),     network("10.255.0.0"),     mask("255.255.255.252"), interface(gre1)},
        {own("10.64.0.2"),      network("10.64.0.0"),      mask("255.255.255.252"), interface(lte1),    dynamic},
    });
    Section& routes = *router.objects.find(routesPath, false);
    for (const Fields& fields : objectsIn(addresses)) routes.put(routes.newID(), {true, connectedRoute(fields)});
    // Called by hand once the connected routes are in, since the gateways of the other routes are
    // judged against the addresses added above. The id and the empty state don't matter, as
    // `settling` ignores both.
    routes.changed(router, routes, noID, {});
}
// clang-format on

} // namespace sample
