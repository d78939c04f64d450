#pragma once

#include "gen/menu.h"

// The rows that all tables of firewall rules share, also for add-ons that declare a table of their own. Each
// call makes new slots, for one type. The advanced matchers need the conditions of the basic ones.

// The basic matchers also bring the standard slots, the buttons that reset the counters, and the conditions
// "tcp", "tcpudp", "icmp", "dyn" and "nondyn". `stateful` adds "P2P" and "Connection State". `routed` adds
// "Protocol", "Routing Mark" and "Routing Table"; without `routed` the conditions on the protocol always
// hold.
SlotList& basicFirewallMatchers(bool stateful, bool routed);
SlotList& advancedFirewallMatchers(bool tcpFlags);
SlotList& extraFirewallMatchers();
SlotList& firewallStats(); // the page "Statistics"

CIconList& firewallIcons(); // the icon for each firewallAction
unsigned* filterChainPath();

namespace firewallAction {
// clang-format off
enum : unsigned {
    accept = 0,      jump, goBack, logPacket, passthrough, listSource, listDestination,
    drop = 10,       reject, tarpit,
    srcNat = 20,     masquerade, dstNat, redirect, same, netmap,
    markPacket = 30, markConnection, changeMss, changeDscp, stripOptions, changeTtl, markRouting, setPriority,
    clearDontFragment = 39,
};
// clang-format on
} // namespace firewallAction

// Named values that the table of connections uses too
const MapEntry* p2pProtocolNames();
const MapEntry* icmpTypeNames();
