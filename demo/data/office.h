#pragma once

#include "demo/router.h"

// What the demo router holds: the network of one small office, a file for each area. The files include
// nothing of the menus: every number is written twice on purpose, so that a wrong one on either side shows.
namespace sample {

// The ids of the interfaces, by which the other areas name them.
enum : unsigned { ether1 = 1, ether2, ether3, bridge1, vlan10 };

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

void addInterfaces(DemoRouter& router);
void addIp(DemoRouter& router);
void addFirewall(DemoRouter& router);
void addQueues(DemoRouter& router);
void addSystem(DemoRouter& router);
void addLog(DemoRouter& router);
void addFiles(DemoRouter& router);
void addUsers(DemoRouter& router);
void addTools(DemoRouter& router);

void addOffice(DemoRouter& router); // all of them

} // namespace sample
