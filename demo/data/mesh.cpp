// The mesh that joins the office to the radios of its warehouse.
#include <algorithm>

#include "demo/data/interfaces.h"

namespace sample {
namespace {

// The addresses of the radios, from the nearest to the farthest
constexpr const char *gate = "02:00:00:00:40:01", *hall = "02:00:00:00:40:02", *yard = "02:00:00:00:40:03";

// A hop each second, until the address is reached or the radios end.
void trace(const nv::message& arguments, unsigned seconds, nv::message& reply) {
    constexpr Mac target{2}, address{4};
    constexpr Number hopLimit{3}, time{5}, status{6};
    enum : unsigned { success = 1, ttlExceeded, noRoute };

    vector<Fields> hops;
    bool isFinished = false;
    for (const char* radio : {gate, hall, yard}) {
        if (isFinished || hops.size() > seconds) break;
        const unsigned count = hops.size() + 1;
        const unsigned result = target.of(arguments) == MacBytes(radio) ? success
                                : radio == yard                         ? noRoute
                                                                        : ttlExceeded;
        hops.push_back({id(count), address(radio), time(9 + 4 * count), status(result)});
        isFinished = result != ttlExceeded || count == hopLimit.of(arguments);
    }
    NestedList{STD_OBJS}.set(reply, hops);
    reply.setBool(STD_FINISHED, isFinished);
}

// clang-format off
void addInterface(DemoRouter& router) {
    constexpr Flag automaticAddress{100}, portal{102}, reoptimizes{106}, destinationOnly{109}, repliesAndForwards{110};
    constexpr Mac adminAddress{101};
    constexpr Number rannInterval{103}, rannDelay{104}, rannLifetime{105}, hopLimit{106}, preqWait{107}, preqRetries{108}, prepLifetime{111};
    iface::add(router, {{iface::create(mesh1, "mesh1", iface::mesh), automaticAddress(false), adminAddress(iface::addressOf(mesh1)), portal,
                         hopLimit(16), preqWait(4), preqRetries(2), destinationOnly, repliesAndForwards, prepLifetime(300),
                         rannInterval(10), rannDelay(50), rannLifetime(22), reoptimizes}});
}

void addPorts(DemoRouter& router) {
    constexpr Number pathCost{1}, interface{3}, mesh{4}, type{50}, activeType{51}, helloInterval{52};
    constexpr Mac designatedRouter{53};
    router.add({.path = {16, 6}, .name = "mesh port"}, {
        {interface(eoip1), mesh(mesh1), pathCost(50), helloInterval(10), type(3), activeType(3), designatedRouter(gate), comment("warehouse")},
        {interface(vif1),  mesh(mesh1), pathCost(10), helloInterval(30), type(0), activeType(4), designatedRouter(iface::addressOf(mesh1))},
    });
}

void addEntries(DemoRouter& router) {
    static constexpr Number interface{1}, heard{3}, mesh{5}, type{6}, lifetime{7}, metric{8}, sequence{9};
    constexpr Mac address{2};
    constexpr Flag root{10};
    enum : unsigned { local = 1, outsider, direct, inMesh, neighbor };
    const Fields active{mesh(mesh1), invalid(false)}; // the client shows "active" only if `invalid` is sent
    const auto age = [](unsigned number, nv::message& entry, unsigned uptime) {
        heard.set(entry, iface::lastHeard(number, uptime));
        sequence.set(entry, number * 100 + heard.of(entry) / 30);
    };
    router.add({.path = {16, 7}, .name = "mesh entry", .access = Section::readOnly, .update = age}, {
        {active, type(local),    address(iface::addressOf(mesh1)),                              metric(0), root},
        {active, type(neighbor), address(gate),                interface(eoip1),                metric(50)},
        {active, type(inMesh),   address(hall),                interface(eoip1), lifetime(280), metric(110)},
        {active, type(inMesh),   address(yard),                interface(eoip1), lifetime(190), metric(185)},
        {active, type(outsider), address("02:00:00:00:40:51"), interface(eoip1), lifetime(12),  metric(195), invalid},
    });
}
// clang-format on

} // namespace

void addMesh(DemoRouter& router) {
    for (auto add : {addInterface, addPorts, addEntries}) add(router);
    router.tools.push_back({{16, 8}, CMD_START, CMD_GETALL, CMD_CANCEL, trace});
}

} // namespace sample
