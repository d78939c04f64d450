#pragma once

#include "base/string.h"

class CEnum;
class CMap;
class IObjectConsumer;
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

// The bits in an interface's slot "caps": what the interface can serve as.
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
unsigned* ifacePath();                          // all interfaces
CEnum* interfacesOfKind(unsigned kind);         // an iface::Kind
CEnum* interfacesServingAs(unsigned abilities); // interfaces with any of these iface::Ability bits

// The number by which the router's IP stack knows an interface; the zone of an IPv6 address is such a number.
// 0 for an interface that isn't in the client's list: these two functions don't ask the router.
unsigned interfaceLink(const string& name);
unsigned interfaceLink(unsigned id);
void lookUpInterface(unsigned id, IObjectConsumer* consumer); // asks the router if it isn't in the list yet

// For a menu that declares a kind of interface, after the Interfaces menu:
//
//     interfaceKind("VLAN", iface::vlan) | with({mtu(1500), arpMode(), ...})
//         | named("Interface", "Name", "vlan")
CMap& interfaceKind(const char* name, unsigned kind); // the caller's rows continue the page "General"
SNumber& mtu(unsigned bytes);                         // `bytes` is the default
SEnum& arpMode();                                     // default: "enabled"

inline constexpr const char* arpsEnum[] = {"disabled", "enabled", "proxy-arp", "reply-only", nullptr};
