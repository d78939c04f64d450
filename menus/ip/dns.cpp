// IP > DNS: the router's resolver, the names that it answers by itself, and those that it remembers.
#include "menus/menus.h"
#include "menus/shared/addresses.h"
#include "menus/shared/icons.h"

// clang-format off
static constexpr MapEntry recordTypes[] = {
    {1, "A"},     {2, "NS"},   {3, "MD"},   {4, "MF"},     {5, "CNAME"},  {6, "SOA"}, {7, "MB"},   {8, "MG"},    {9, "MR"},
    {10, "NULL"}, {11, "WKS"}, {12, "PTR"}, {13, "HINFO"}, {14, "MINFO"}, {15, "MX"}, {16, "TXT"}, {28, "AAAA"}, {33, "SRV"}, {}};

static CItem& settings() {
    return citem("Settings").path(14, 2) | refresh(3000) | title("DNS Settings") | with({
        smulti("Servers").id(10_messages)         | of(sunion() | with({sipAddress().id(1_be32) | nonZero, sip6Address().id(2_addr6) | nonZero})),
        smulti("Dynamic Servers").id(11_messages) | of(sunion() | with({sipAddress().id(1_be32), sip6Address().id(2_addr6)})) | readOnly,
        sseparator(),
        sbool("Allow Remote Requests").id(3_bool),
        snumber("Max UDP Packet Size").id(9_u32)  | range(50, 65507) | def(4096),
        snumber("Cache Size").id(4_u32)           | atLeast(512) | def(2048) | unit("KiB"),
        snumber("Cache Used").id(5_u32)           | readOnly,
    });
}

static CMap& staticEntries() {
    return cmap("Static").path(14, 3) | ordered | windowTitle("DNS Static") | icon(serviceIcon) | with({
        sstring("Name").id(1_string)               | width(100),
        serverAddress("Address", 5_be32, 19_addr6) | width(100),
        sinterval("TTL").id(4_u32)                 | def(86400) | unit("s") | width(95),
        senable(),
        sflag("Regexp", 'R').id(21_bool),
    }) | named("DNS Static Entry", "Name");
}

static CMap& cache() {
    constexpr unsigned flush = 1;
    return cmap("Cache").path(14, 1) | readOnly | refresh(3000) | windowTitle("DNS Cache") | icon(serviceIcon) | with({
        sstring("Name").id(1_string) | readOnly | width(150),
        senum("Type").id(2_u32)      | readOnly | values(recordTypes) | width(50),
        sunion("Data")               | readOnly | width(130) | with({
            sipAddress().id(5_be32),
            sip6Address().id(19_addr6),
            sstring().id(6_string),
            stuple() | with({sstring().id(7_string), sstring().id(8_string)}),
            stuple() | with({snumber().id(9_u32), sstring().id(10_string)}),
            sstring().id(11_string),
        }),
        sage("TTL").id(4_u32)        | readOnly | countsDown | width(95),
        sflag("static", 'S').id(3_bool),
        sflag("negative", 'N').id(20_bool),
        sdoit("Flush Cache")         | command(flush) | noObject,
    }) | named("DNS Entry", "Name");
}
// clang-format on

IService* dnsService() {
    return CService("IP", "DNS", "DNS", 500).add(settings()).add(staticEntries()).add(cache()).service();
}
