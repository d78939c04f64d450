#include "menus/interfaces/protocols.h"

// clang-format off
SNumber& macProtocol(nv::u32_id field) {
    return snumber().id(field) | hexadecimal | unit("hex") | range(1, 65535) | def(ipFrame) | values({
        {0x0800, "ip"},   {0x0806, "arp"}, {0x8035, "rarp"}, {0x809b, "appletalk-ddp"},   {0x80f3, "appletalk-aarp"},
        {0x8100, "vlan"}, {0x8137, "ipx"}, {0x86dd, "ipv6"}, {0x8863, "pppoe-discovery"}, {0x8864, "pppoe-session"}});
}

SNumber& ipProtocol(nv::u32_id field, const char* name) {
    return snumber(name).id(field) | range(1, 255) | def(tcpProtocol) | values({
        {1, "icmp"},       {2, "igmp"},  {3, "ggp"},        {4, "ip-encap"},  {5, "st"},
        {6, "tcp"},        {8, "egp"},   {12, "pup"},       {17, "udp"},      {20, "hmp"},
        {22, "xns-idp"},   {27, "rdp"},  {29, "iso-tp4"},   {36, "xtp"},      {37, "ddp"},
        {39, "idpr-cmtp"}, {47, "gre"},  {50, "ipsec-esp"}, {51, "ipsec-ah"}, {73, "rspf"},
        {81, "vmtp"},      {89, "ospf"}, {94, "ipip"},      {98, "encap"},    {112, "vrrp"}});
}
// clang-format on

SNumberRange& portRange(nv::u32_id low, nv::u32_id high) {
    return snumberRange().id(low, high) | range(0, 65535) | def(0, 65535);
}

SMACAddress& macMask(nv::raw_id field, const char* name) { return smacAddress(name).id(field).def(0xff); }
