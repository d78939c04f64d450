#pragma once

#include "base/string.h"

class CEnum;
class CMap;
class Predicate;
class SEnum;
class SNumber;

// How menus reach the router's interfaces. All lie in one generic map, which the Interfaces menu declares and
// keeps current from the login on; a field that names an interface holds its id.

namespace iface {

inline constexpr const char* family = "iface"; // the generic map's name

// The numbers in an interface's slot "type".
enum Kind : unsigned {
    ethernet = 1,
    vrrp = 3,
    bridge = 12,
    eoipTunnel = 17,
    ipTunnel = 21,
    vlan = 30,
    bonding = 40,
    mesh = 46,
    virtualEthernet = 50,
    greTunnel = 55,
    lte = 58,
};

// The bits in its slot "caps": what it can serve as.
enum Ability : unsigned {
    machinePort = 0x2, // of a virtual machine
    bridgePort = 0x40,
    carrier = 0x200, // of a VLAN or a VRRP interface
    bondingSlave = 0x2000,
    machineBridge = 0x8000, // takes in the ports of virtual machines
    meshPort = 0x10000,
    hasL2Mtu = 0x20000,
};

} // namespace iface

// Value lists: values(ifacePath()), values(defenum(interfacesOfKind(iface::bridge), 0, "none"))
unsigned* ifacePath();                          // all of them
CEnum* interfacesOfKind(unsigned kind);         // an iface::Kind
CEnum* interfacesServingAs(unsigned abilities); // those with at least one of these iface::Ability bits

// The number by which the router's IP stack knows an interface, as the zone of an IPv6 address needs it. 0
// for one that the client doesn't know: nothing is fetched.
unsigned interfaceLink(const string& name);
unsigned interfaceLink(unsigned id);

// For a menu that declares a kind of interface, after the Interfaces menu:
//
//     interfaceKind("VLAN", iface::vlan) | with({mtu(1500), arpMode(), ...}) | named("Interface", "Name",
//     "vlan")
CMap& interfaceKind(const char* name, unsigned kind); // its rows go on with the page "General"
SNumber& mtu(unsigned bytes);                         // of a new one
SEnum& arpMode();                                     // "enabled" in a new one

inline constexpr const char* arpsEnum[] = {"disabled", "enabled", "proxy-arp", "reply-only", nullptr};
