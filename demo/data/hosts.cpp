// What the router knows of the hosts around it: their names, MAC addresses and leases, and its neighbours.
#include <algorithm>

#include "demo/data/matchers.h"
#include "demo/data/office.h"

namespace sample {
namespace {

// DNS

void addDnsCache(DemoRouter& router) {
    constexpr Text name{1}, target{6}, server{7}, contact{8}, exchanger{10}, text{11};
    constexpr Number type{2}, preference{9};
    // Static, so that expire can use it without a capture.
    static constexpr Number expiry{4};
    constexpr Address address{5};
    constexpr Address6 address6{19};
    constexpr Flag isStatic{3}, isNegative{20};
    // The standard DNS type numbers; soa follows cname as 6 and txt follows mx as 16. The type
    // decides which of the other fields a row fills, such as target for cname or exchanger for mx.
    enum : unsigned { a = 1, cname = 5, soa, mx = 15, txt, aaaa = 28 };
    constexpr unsigned flush = 1;
    const auto expire = [](unsigned id, nv::message& fields, unsigned uptime) {
        // An entry's lifetime depends on its id, which must not be 0 because of the modulo below.
        const unsigned life = id * 10 * minute;
        // Gives the next multiple of life after the uptime, so an entry renews itself and is never
        // seen expired. For id 2, life is 20 minutes: at an uptime of 50 minutes the expiry is 60,
        // and at 60 it is 80.
        expiry.set(fields, uptime + life - uptime % life);
    };
    // clang-format off
    router.add({.path = {14, 1}, .name = "dns entry", .access = Section::readOnly, .commands = {emptying(flush, {14, 1})}, .update = expire}, {
        {name("router.office.example"), type(a),     address("192.0.2.1"), isStatic},
        {name("example.com"),           type(a),     address("198.51.100.80")},
        {name("example.com"),           type(aaaa),  address6("2001:db8:80::1")},
        {name("www.example.com"),       type(cname), target("example.com")},
        {name("example.com"),           type(soa),   server("ns.example.com"), contact("admin.example.com")},
        {name("example.net"),           type(mx),    preference(10), exchanger("mail.example.net")},
        {name("example.net"),           type(txt),   text("v=spf1 mx -all")},
        {name("nowhere.example"),       type(a),     isNegative},
    });
}

void addDnsSettings(DemoRouter& router) {
    // An element of these lists holds one server, under server for IPv4 or server6 for IPv6.
    constexpr NestedList servers{10}, learnedServers{11};
    constexpr Address server{1};
    constexpr Address6 server6{2};
    constexpr Flag answersOthers{3};
    // cacheUsed is a fixed figure and does not follow the rows of the cache.
    constexpr Number largestPacket{9}, cacheSize{4}, cacheUsed{5};
    router.add({.path = {14, 2}, .name = "dns", .kind = Section::item}, {
        {servers({{server("203.0.113.53")}, {server6("2001:db8::53")}}), learnedServers({{server("10.64.0.1")}}),
         answersOthers, largestPacket(4096), cacheSize(2048), cacheUsed(12)},
    });
}

void addStaticNames(DemoRouter& router) {
    constexpr Text name{1};
    constexpr Address address{5};
    constexpr Address6 address6{19};
    constexpr Number life{4};
    // With this flag the name is a regular expression, hence the escaped dots in the last row; in
    // the others a dot is just a dot.
    constexpr Flag isPattern{21};
    router.add({.path = {14, 3}, .name = "static dns entry", .kind = Section::ordered, .accept = keepingOneFamily({{address, address6}})}, {
        {name("router.office.example"), address("192.0.2.1"),       life(day)},
        {name("files.office.example"),  address6("2001:db8:1::10"), life(hour)},
        {name(".*\\.ads\\.example"),    address("192.0.2.254"),     life(day), isPattern, disabled},
    });
}

// ARP

void addArp(DemoRouter& router) {
    // Static, because the handler below uses it and captures only the learned entries.
    static constexpr Address address{1};
    constexpr Mac mac{2};
    constexpr Number interface{3};
    Section& entries = router.add({.path = {20, 8}, .name = "arp entry"}, {
        {address("192.0.2.10"),  mac("02:00:00:00:10:0A"), interface(bridge1), comment("server")},
        {address("192.0.2.20"),  mac("02:00:00:00:10:14"), interface(bridge1), dynamic},
        {address("192.0.2.101"), mac("02:00:00:00:20:01"), interface(bridge1), dynamic},
        {address("10.10.0.23"),  mac("02:00:00:00:30:17"), interface(vlan10),  dynamic},
        {address("203.0.113.1"), mac("02:00:00:00:50:01"), interface(ether1),  dynamic},
    });
    // clang-format on

    // A learned entry is removed while an enabled static entry has its address, and comes back afterwards.
    entries.changed = [learned = objectsIn(entries)](DemoRouter& router, Section& entries, unsigned,
                                                     const ObjectState&) {
        // Goes through the list taken at set-up, not the section, because the section changes on
        // the way and a removed entry must still be known in order to return.
        for (const Fields& host : learned) {
            // Entries that are dynamic or disabled do not count, so a learned entry never replaces
            // itself.
            const bool isReplaced = std::ranges::any_of(objectsIn(entries), [&](const Fields& entry) {
                return !dynamic.of(entry) && !disabled.of(entry) && address.of(entry) == address.of(host);
            });
            if (dynamic.of(host) && entries.has(id.of(host)) == isReplaced)
                router.change(entries, id.of(host), {!isReplaced, host});
        }
    };
}

// Neighbours

// Each interface has a discovery setting, whose id is the interface's id.
void addDiscovery(DemoRouter& router) {
    // The interfaces must have been added before this, since the result of find is dereferenced.
    Section& interfaces = *router.objects.find({20, 0}, false);
    Section& discovery = router.add({.path = {10, 0}, .name = "discovery", .access = Section::editable});
    // Discovery starts out enabled on the interfaces in the list, except on lte1.
    for (const Fields& interface : objectsIn(interfaces))
        discovery.put(id.of(interface), {true, disabled(id.of(interface) == lte1)});
    // Keeps discovery by reference, so that section must stay where it is for as long as
    // interfaces can call this.
    interfaces.follow([&discovery](DemoRouter& router, Section& interfaces, unsigned id, const ObjectState&) {
        // Only coming and going matters: an edited interface is present in both lists, and its
        // setting is left alone. A new one gets a row without fields, and a removed one loses its
        // row.
        if (discovery.has(id) != interfaces.has(id)) router.change(discovery, id, {interfaces.has(id)});
    });
}

// clang-format off
void addNeighbors(DemoRouter& router) {
    constexpr Address address{1};
    constexpr Address6 address6{14};
    constexpr Mac mac{2};
    constexpr Number interface{4}, unpacking{5};
    static constexpr Number age{3};
    constexpr Text identity{6}, version{7}, platform{8}, softwareID{11}, board{12}, itsInterface{15};
    constexpr Flag hasIp6{13};
    // The age climbs with the uptime and falls back to 0 after a minute, as if the neighbour had
    // just been heard again. The 17 seconds per id keep neighbours out of step: at uptime 100, id
    // 2 shows 134 % 60 = 14.
    const auto grow = [](unsigned id, nv::message& fields, unsigned uptime) { age.set(fields, (uptime + id * 17) % minute); };
    const Fields ours{platform("Kestrune"), version("6.0")};
    router.add({.path = {10, 1}, .name = "neighbor", .access = Section::readOnly, .update = grow}, {
        {interface(bridge1), address("192.0.2.2"),  mac("02:00:00:00:10:01"), identity("Servers"), ours, board("Demo Core"),
            itsInterface("ether1"), softwareID("DEMO-0002"), unpacking(0), hasIp6, address6("2001:db8:1::2")},
        {interface(gre1),    address("10.255.0.2"), mac("02:00:00:00:40:01"), identity("Branch"),  ours, board("Demo Office"),
            itsInterface("gre1"),   softwareID("DEMO-0003"), unpacking(1)},
        {interface(eoip1),                          mac("02:00:00:00:40:02"), identity("Warehouse"), ours, board("Demo Warehouse"),
            itsInterface("eoip1"),  softwareID("DEMO-0004"), unpacking(7)},
    });
}

// Pools

void addPools(DemoRouter& router) {
    // Pool ids start at 1, which leaves 0 for "no next pool". A full guests pool is meant to go on
    // in spare.
    enum : unsigned { none, office, guests, spare };
    constexpr Text name{10};
    // Pairs of first and last address, both included: office has 100 addresses, and spare has two
    // separate ranges.
    constexpr Addresses ranges{11};
    constexpr Number next{12};
    router.add({.path = {84, 2}, .name = "pool"}, {
        {id(office), name("office"), ranges({"192.0.2.100", "192.0.2.199"}), next(none)},
        {id(guests), name("guests"), ranges({"10.10.0.10", "10.10.0.250"}),  next(spare)},
        {id(spare),  name("spare"),  ranges({"10.10.1.0", "10.10.1.255", "10.10.2.10", "10.10.2.99"}), next(none)},
    });

    // The id of a pool above. The addresses lie in that pool's ranges, and those also found in the
    // ARP list have the same MAC address there, so a change to one list has to be made in the
    // other.
    constexpr Number pool{1};
    constexpr Address address{2};
    constexpr Text owner{3}, info{4};
    router.add({.path = {84, 1}, .name = "used address", .access = Section::readOnly}, {
        {pool(office), address("192.0.2.101"), owner("DHCP"), info("02:00:00:00:20:01")},
        {pool(office), address("192.0.2.102"), owner("DHCP"), info("02:00:00:00:20:02")},
        {pool(guests), address("10.10.0.23"),  owner("DHCP"), info("02:00:00:00:30:17")},
    });
}
// clang-format on

} // namespace

// Call this after the interfaces are added, because addDiscovery looks them up at once.
void addKnownHosts(DemoRouter& router) {
    for (auto add :
         {addDnsCache, addDnsSettings, addStaticNames, addArp, addDiscovery, addNeighbors, addPools})
        add(router);
}

} // namespace sample
