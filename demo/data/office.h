#pragma once

#include "demo/router.h"

// What the demo router holds: the network of one small office, a file for each area. The files include
// nothing of the menus: every number is written twice on purpose, so that a wrong one on either side shows.
namespace sample {

// The ids of the interfaces, by which the other areas name them.
enum : unsigned {
    ether1 = 1, // to the provider: 203.0.113.7/24
    ether2,     // in bridge1
    ether3,     // in bridge1, without a cable
    bridge1,    // the office: 192.0.2.1/24
    vlan10,     // the guests, on ether2: 10.10.0.1/16
    ether4,     // with ether5 in bonding1
    ether5,
    bonding1, // in bridge1, to the servers' switch
    wlan1,    // the radio of Quick Set, in bridge1
    vrrp1,    // on bridge1
    eoip1,    // to the warehouse, 198.51.100.20; in mesh1
    gre1,     // to the branch, 198.51.100.30
    ipip1,    // disabled
    lte1,     // to the second provider
    mesh1,
    vif1, // of a virtual machine
    lastInterface = vif1
};

enum : unsigned { officeQueue = 3, phonesQueue, guestsQueue }; // simple queues
constexpr unsigned webCertificate = 1;

// The ids of the log's topics
namespace topic {
enum : unsigned {
    system = 1,
    critical,
    error,
    info,
    interface,
    warning,
    debug,
    script,
    firewall,
    account,
    dns
};
}

constexpr unsigned minute = 60, hour = 60 * minute, day = 24 * hour; // in seconds
// The latest moment, in seconds since 1970, at which it was this time of day.
inline unsigned lastAt(unsigned ofDay) { return now() - (now() - ofDay) % day; }

// A command that sets these fields in the object that the request names.
Section::Command setting(unsigned number, const Fields& fields);
// A command that removes all objects from the list at that path.
Section::Command emptying(unsigned number, const Path& list);

vector<Fields> objectsIn(Section& list, unsigned uptime = 0);
void removeAll(DemoRouter& router, Section& list);

// For an address that is either IPv4 or IPv6. A client sends only the field of the family in use, so after a
// change of family the object has both fields: keepingOneFamily drops the older field.
struct EitherAddress {
    Address v4;
    Address6 v6;
};
SectionPlan::Accept keepingOneFamily(const vector<EitherAddress>& addresses);

void addInterfaces(DemoRouter& router);
void addLte(DemoRouter& router);
void addBridge(DemoRouter& router);
void addSwitch(DemoRouter& router);
void addMesh(DemoRouter& router);
void addRoutes(DemoRouter& router);
void addKnownHosts(DemoRouter& router);
void addProxies(DemoRouter& router);
void addIp(DemoRouter& router);
void addFirewall(DemoRouter& router); // after the bridge and the routes, whose marks it lists
void addQueues(DemoRouter& router);
void addSystem(DemoRouter& router);
void addHardware(DemoRouter& router);
void addScripts(DemoRouter& router);
void addPackages(DemoRouter& router);
void addStores(DemoRouter& router);
void addNestivo(DemoRouter& router);
void addCertificates(DemoRouter& router);
void addRadius(DemoRouter& router);
void addLog(DemoRouter& router);
void addFiles(DemoRouter& router);
void addUsers(DemoRouter& router);
void addTools(DemoRouter& router);
void addQuickSet(DemoRouter& router); // after the identity, which it shares

void addOffice(DemoRouter& router); // calls all the functions above, directly or through an area's function

} // namespace sample
