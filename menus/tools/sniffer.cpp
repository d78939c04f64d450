// Packet Sniffer: what the router shall capture, and four views of what it has captured. The sniffer runs
// until it is stopped, whether a window is open or not.
#include "menus/menus.h"
#include "menus/shared/interfaces.h"
#include "menus/shared/matchers.h"
#include "menus/shared/portnames.h"

enum : unsigned { startSniffer = 1, stopSniffer };
static constexpr unsigned listDetails = 2, packetDetails = 4;

// clang-format off
static constexpr MapEntry ipProtocols[] = {
    {1, "icmp"}, {6, "tcp"}, {17, "udp"}, {4, "ip-encap"}, {50, "ipsec"},
    {2, "igmp"}, {12, "pup"}, {3, "ggp"}, {8, "egp"}, {89, "ospf"}, {}};

static constexpr MapEntry macProtocols[] = {
    {2048, "ip"}, {2054, "arp"}, {32821, "rarp"}, {32923, "appletalk-ddp"}, {33011, "appletalk-aarp"},
    {33024, "vlan"}, {33079, "ipx"}, {34525, "ipv6"}, {34915, "pppoe-discovery"}, {34916, "pppoe-session"}, {}};

static SMulti& filter(const char* name, nv::message_array_id field, ASlot& value) {
    return smulti(name).id(field) | of(negatable(nullptr, 1_bool, value)) | maxEntries(16);
}

static CItem& settings() {
    return citem("Packet Sniffer Settings").path(45, 1) | with({
        stab("General"),
        senum("Interface").id(1_u32)      | values(defenum(ifacePath(), 0, "all")),
        snumber("Memory Limit").id(3_u32) | unit("kb"),
        sbool("Only Headers").id(5_bool),
        sseparator(),
        sstring("File Name").id(2_string) | optional,
        snumber("File Limit").id(4_u32)   | unit("kb"),

        stab("Streaming"),
        sbool("Streaming Enabled").id(7_bool),
        sipAddress("Server").id(8_be32),
        sbool("Filter Stream").id(19_bool),

        stab("Filter"),
        filter("MAC Address",  201_messages, smacAddressAndMask().id(2_raw, 3_raw)),
        filter("MAC Protocol", 202_messages, snumber().id(2_u32) | hexadecimal | values(macProtocols)),
        filter("IP Address",   204_messages, snetwork().id(2_be32, 3_be32)),
        filter("IP Protocol",  203_messages, snumber().id(2_u32) | values(ipProtocols)),
        filter("Port",         205_messages, snumber().id(2_u32) | values(portNameTable())),
        senum("Direction").id(207_u32)    | values({"any", "tx", "rx"}),

        sdoit("Start")                    | command(startSniffer) | noObject,
        sdoit("Stop")                     | command(stopSniffer) | noObject | endsRun,
        sstatusBar() | with({senum().id(6_bool) | values({"stopped", "running"})}),
        sbutton(),
    });
}

static CMap& captured(const char* name, const char* titleOfWindow, const unsigned* served) {
    return cmap(name).path(served) | windowTitle(titleOfWindow) | readOnly | refreshFlags(listDetails);
}

static CMap& packets() {
    return captured("Packets", "Packet Sniffer Packets", path(45, 1)) | openArgument(packetDetails) | with({
        stab("General"),
        sfixedPoint("Time").id(15_u32)                        | scale(1000) | unit("s") | width(50),
        senum("Interface").id(1_u32)                          | values(ifacePath()) | width(80),
        senum("Direction").id(19_u32)                         | values({"rx", "tx"}) | width(50),
        smacAddress("Src. MAC Address").id(16_raw)            | optional,
        smacAddress("Dst. MAC Address").id(17_raw)            | optional,
        snumber("VLAN ID").id(18_u32)                         | optional,
        sipAddressAndPort("Src. Address").id(13_be32, 20_u32) | optional | width(80),
        sipAddressAndPort("Dst. Address").id(14_be32, 21_u32) | optional | width(80),
        snumber("Protocol").id(2_u32)                         | optional | values(macProtocols) | width(35),
        snumber("IP Protocol").id(11_u32)                     | optional | values(ipProtocols) | width(40),
        snumber("Size").id(3_u32)                             | width(50),
        snumber("IP Packet Size").id(7_u32),

        stab("IP"),
        snumber("IP Header Size").id(4_u32),
        snumber("TOS").id(6_u32),
        snumber("Fragment Offset").id(9_u32),
        snumber("TTL").id(10_u32),
        snumber("Identification").id(8_u32),

        stab("Packet"),
        sfixedFontString("Raw Data").id(40_string),
    }) | named("Sniffer Packet", concat("Src. Address", "Dst. Address", "->"));
}

static CMap& connections() {
    return captured("Connections", "Packet Sniffer Connections", path(45, 4)) | with({
        sipAddressAndPort("Src. Address").id(1_be32, 2_u32) | width(100),
        sipAddressAndPort("Dst. Address").id(3_be32, 4_u32) | width(100),
        stuple("Bytes")   | with({snumber().id(5_u32), snumber().id(8_u32)})  | width(60),
        stuple("Resends") | with({snumber().id(6_u32), snumber().id(9_u32)})  | width(60),
        stuple("MSS")     | with({snumber().id(7_u32), snumber().id(10_u32)}) | width(60),
        sflag("active", 'A').id(11_bool),
    }) | named("Sniffer Connection", concat("Src. Address", "Dst. Address", "->"));
}

static CMap& hosts() {
    return captured("Hosts", "Packet Sniffer Hosts", path(45, 3)) | with({
        sipAddress("Address").id(7_be32) | width(100),
        stuple("Rate")      | with({sbitrate().id(1_u32), sbitrate().id(4_u32)}) | width(105),
        stuple("Peek Rate") | with({sbitrate().id(2_u32), sbitrate().id(5_u32)}) | width(105),
        stuple("Total")     | with({snumber().id(3_u32), snumber().id(6_u32)})   | width(90),
    }) | named("Sniffer Host", "Address");
}

static CMap& protocols() {
    return captured("Protocols", "Packet Sniffer Protocols", path(45, 2)) | with({
        snumber("Protocol").id(1_u32)    | optional | values(macProtocols) | width(60),
        snumber("IP Protocol").id(2_u32) | optional | values(ipProtocols) | width(60),
        snumber("Port").id(3_u32)        | optional | width(50),
        snumber("Packets").id(4_u32)     | width(60),
        snumber("Bytes").id(5_u32)       | width(60),
        sfixedPoint("Share").id(6_u32)   | scale(100) | bar(0, 10000) | unit("%") | width(50),
    }) | named("Sniffer Protocol", concat("Protocol", concat("IP Protocol", "Port", ", "), ", "));
}

IService* packetSnifferService() {
    return CService("Tools", "Packet Sniffer", "Packet Sniffer", 500)
        .add(settings()).add(packets()).add(connections()).add(hosts()).add(protocols()).service();
}
// clang-format on
