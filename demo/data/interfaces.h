#pragma once

#include "demo/data/office.h"

// What the files on interfaces, bridge, switch, mesh and Quick Set have in common.
namespace sample::iface {

constexpr Text name{0x10006};
constexpr Number kind{0x10001};
constexpr Flag running{0x1000e};

// Kinds
enum : unsigned {
    ethernet = 1,
    vrrp = 3,
    bridge = 12,
    eoip = 17,
    ipip = 21,
    vlan = 30,
    wireless = 35, // no menu declares it
    bonding = 40,
    mesh = 46,
    virtualEthernet = 50,
    gre = 55,
    lte = 58
};

inline Section& listIn(DemoRouter& router) { return *router.objects.find({20, 0}, false); }

// A running interface, with the fields that the router adds itself: abilities, link number and MAC address.
Fields create(unsigned id, const char* name, unsigned kind);
void add(DemoRouter& router, std::initializer_list<Fields> interfaces);
MacBytes addressOf(unsigned id);

// The counters of a port of the switch chip, after so many packets have arrived.
Fields switchCounters(unsigned long long packets);

// The uptime at which a host was last heard; every host sends something twice a minute.
inline unsigned lastHeard(unsigned id, unsigned uptime) { return uptime - (uptime + id * 11) % 30; }

} // namespace sample::iface
