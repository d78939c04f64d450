#pragma once

#include "demo/data/office.h"

// What the firewall's rules have in common with its other lists.
namespace sample::firewall {

inline const Path filterPath{20, 3}, natPath{20, 5}, manglePath{20, 7};

// The fields in which rules name chains, marks and lists of addresses
constexpr Text chain{39}, jumpTarget{41};
constexpr Text packetMark{30}, connectionMark{33}, routingMark{88}, routingTable{126};
constexpr Text newPacketMark{1001}, newConnectionMark{1004}, newRoutingMark{1008};
constexpr Text srcList{89}, dstList{90}, targetList{91};

enum : unsigned { icmp = 1, tcp = 6, udp = 17 };
constexpr unsigned sipPattern = 1; // an id in the list of layer 7 protocols

void addFilterRules(DemoRouter& router);
void addNatRules(DemoRouter& router);
void addMangleRules(DemoRouter& router);

} // namespace sample::firewall
