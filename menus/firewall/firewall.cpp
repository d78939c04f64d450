// IP > Firewall: the rules, the connections that the router follows, and the lists that rules refer to.
#include "menus/firewall/matchers.h"
#include "menus/firewall/rules.h"
#include "menus/menus.h"
#include "menus/shared/icons.h"
#include "menus/shared/matchers.h"

// clang-format off
static CMap& servicePorts() {
    // Nobody can add an entry here. An entry holds at most eight ports, and 0 is refused because
    // the range starts at 1.
    return cmap("Service Ports").path(20, 33) | noAdd | icon(serviceIcon) | with({
        sstring("Name").id(1_string)     | width(80),
        smultiNumber("Ports").id(2_u32s) | of(snumber() | range(1, 65535)) | maxEntries(8) | width(230),
        senable(),
    }) | named("Firewalling Service", "Name");
}

// A connection can be removed but not edited. The deck compares the number in "Protocol" with the
// panes' numbers, so a UDP connection shows neither the TCP state nor the ICMP fields. Deck and
// title find their fields by label, so a renamed label must change there too.
static CMap& connections() {
    // "unreplied" is inverted: 'U' appears while field 3 is false. The status bar has a path of
    // its own, that of tracking(), so "Max Entries" comes from the settings and not from a
    // connection.
    return cmap("Connections").path(20, 32) | readOnly | removable | refresh(5000) | with({
        sipAddressAndPort("Src. Address").id(7_be32, 9_u32)  | width(115),
        sipAddressAndPort("Dst. Address").id(8_be32, 10_u32) | width(115),
        sipAddressAndPort("Reply Src. Address").id(11_be32, 13_u32),
        sipAddressAndPort("Reply Dst. Address").id(12_be32, 14_u32),
        snumber("Protocol").id(1_u32)            | values(ipProtocolNames()) | width(40),
        sseparator(),
        sstring("Connection Type").id(22_string) | width(60),
        sstring("Connection Mark").id(24_string) | width(60),
        senum("P2P").id(25_u32)                  | optional | values(p2pProtocolNames()) | width(40),
        sage("Timeout").id(23_u32)               | countsDown | width(60),
        sseparator(),
        sdeck() | selectedBy("Protocol") | with({
            spane(tcpProtocol),  senum("TCP State").id(15_u32) | optional | width(60) | values({
                                     {1, "syn sent"}, {2, "syn received"}, {3, "established"}, {4, "fin wait"}, {5, "close wait"},
                                     {6, "last ack"}, {7, "time wait"},    {8, "close"},       {9, "listen"}}),
            spane(icmpProtocol), senum("ICMP Type").id(16_u32) | values(icmpTypeNames()),
                                 snumber("ICMP Code").id(17_u32),
                                 snumber("ICMP Id").id(18_u32),
        }),
        sflag("assured", 'A').id(4_bool),
        sflag("unreplied", 'U').id(3_bool) | inverted,
        sstatusBar().path(20, 17) | with({snumber("Max Entries").id(14_u32)}),
    }) | named("Connection", concat("Src. Address", "Dst. Address", "->"));
}

// The router counts in hundredths of a second, so a timeout of 5 seconds travels as 500.
static SInterval& timeout(const char* name, nv::u32_id hundredths) { return sinterval(name).id(hundredths) | scale(100); }

// One set of settings rather than a table. Field 14 of the same path is the "Max Entries" that
// connections() shows in its status bar.
static CItem& tracking() {
    return citem("Tracking").path(20, 17) | title("Connection Tracking") | with({
        sbool("Enabled").id(1_bool),
        sseparator(),
        timeout("TCP Syn Sent Timeout",     2_u32),
        timeout("TCP Syn Received Timeout", 3_u32),
        timeout("TCP Established Timeout",  4_u32),
        timeout("TCP Fin Wait Timeout",     5_u32),
        timeout("TCP Close Wait Timeout",   6_u32),
        timeout("TCP Last Ack Timeout",     7_u32),
        timeout("TCP Time Wait",            8_u32),
        timeout("TCP Close",                9_u32),
        sseparator(),
        timeout("UDP Timeout",              10_u32),
        timeout("UDP Stream Timeout",       11_u32),
        sseparator(),
        timeout("ICMP Timeout",             12_u32),
        timeout("Generic Timeout",          13_u32),
        sseparator(),
        sbool("TCP SynCookie").id(16_bool),
    });
}

// Entries with the same name form one list together, so a name may repeat. That is why "Name"
// offers the names already in use and why the table can be filtered by it. Fields 3 and 4 are the
// first and last address of the range.
static CMap& addressLists() {
    return cmap("Address Lists").path(20, 35) | icon(serviceIcon) | with({
        sstring("Name").id(0xfe0010_string)    | values(addressListNamesPath()) | width(80),
        snetwork("Address").id(3_be32, 4_be32) | addressRange | width(120),
        senable(), scomment(), sdynamic(),
        sfilter("Name", addressListNamesPath()),
    }) | named("Firewall Address List", "Name");
}

// The "Layer7 Protocol" matcher of the rules takes its choices from this same path and stores an
// entry's number, not its name.
static CMap& layer7Protocols() {
    return cmap("Layer7 Protocols").path(layer7Path()) | icon(serviceIcon) | with({
        sstring("Name").id(0xfe0010_string) | width(80),
        sscript("Regexp").id(1_string)      | width(360),
        scomment(),
    }) | named("Firewall L7 Protocol", "Name");
}

// Each rule table comes with the list of its chain names, from which "Chain", "Jump Target" and
// the chain filter take their choices. A further table with chains needs its nameList() here as
// well. The marks that rules refer to are registered by marksService() instead.
IService* firewallService() {
    return CService("IP", "Firewall", "Firewall", 500)
        .add(filterRules()).add(nameList(filterChainPath()))
        .add(natRules()).add(nameList(natChainPath()))
        .add(mangleRules()).add(nameList(mangleChainPath()))
        .add(servicePorts())
        .add(connections()).add(tracking())
        .add(addressLists()).add(nameList(addressListNamesPath()))
        .add(layer7Protocols())
        .service();
}
// clang-format on
