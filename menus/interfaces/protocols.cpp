#include "menus/interfaces/protocols.h"

// clang-format off
SNumber& macProtocol(nv::u32_id field) {
    return snumber().id(field) | hexadecimal | unit("hex") | range(1, 65535) | def(ipFrame) | values({
        {0x0800, "ip"},   {0x0806, "arp"}, {0x8035, "rarp"}, {0x809b, "appletalk-ddp"},   {0x80f3, "appletalk-aarp"},
        {0x8100, "vlan"}, {0x8137, "ipx"}, {0x86dd, "ipv6"}, {0x8863, "pppoe-discovery"}, {0x8864, "pppoe-session"}});
}

SNumber& ipProtocol(nv::u32_id field, const char* name) {
    return snumber(name).id(field) | range(1, 255) | def(tcpProtocol) | values(ipProtocolNames());
}
// clang-format on

SMACAddress& macMask(nv::raw_id field, const char* name) { return smacAddress(name).id(field).def(0xff); }
