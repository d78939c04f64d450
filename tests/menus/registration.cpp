#include "api/services.h"
#include "tests/menus/menutest.h"

namespace {

using Registration = MenuTest;

TEST_F(Registration, TheLauncherOffersEveryMenuAtItsPlace) {
    declareMenus();
    EXPECT_EQ(getServiceManager()->getServices().size(), 70u);
    EXPECT_EQ(launcher(),
              "Quick Set, Interfaces, Bridge, Switch, Mesh, IP, System, Queues, Files, Log, Radius, "
              "Tools, New Terminal, Nestivo, Make Kernix.kxr, Manual, Exit");
    EXPECT_EQ(launcher("IP"),
              "ARP, Accounting, Addresses, DNS, Firewall, Neighbors, Packing, Pool, Routes, SMB, SNMP, "
              "Services, Socks, TFTP, Traffic Flow, UPnP, Web Proxy");
    EXPECT_EQ(launcher("System"),
              "Auto Upgrade, Certificates, Clock, Console, Drivers, Health, History, Identity, LEDs, "
              "Logging, Packages, Password, Ports, Reboot, Reset Configuration, Resources, SNTP Client, "
              "Scheduler, Scripts, Shutdown, Special Login, Stores, Users, Watchdog");
    EXPECT_EQ(launcher("Tools"),
              "Bandwidth Test, Email, Graphing, MAC Server, Packet Sniffer, Ping, Profile, Ratex Server, "
              "Telnet, Torch, Traceroute, Traffic Generator, Traffic Monitor");
}

TEST_F(Registration, WhatABoardLacksIsNotOffered) {
    becomeX86();
    const Texts entries = split(launcher());
    for (const char* entry : {"Switch", "Nestivo"}) EXPECT_FALSE(std::ranges::count(entries, entry)) << entry;
}

} // namespace
