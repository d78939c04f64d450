// Radius: the servers that the router asks about its users, and its own listener.
#include "menus/menus.h"
#include "menus/system/common.h"

static constexpr unsigned resetStatus = 1;

// clang-format off
static CType& servers() {
    return cmap("Radius").path(5, 1) | ordered | with({
        stab("General"),
        sset("Service").id(1_u32)                        | values({{0, "ppp"}, {8, "login"}, {9, "hotspot"}, {10, "wireless"}, {12, "dhcp"}}) | width(120),
        sseparator(),
        sstring("Called ID").id(2_string)                | optional | width(80),
        sstring("Domain").id(3_string)                   | optional | width(60),
        serverAddress("Address", 4_be32, 12_addr6)       | width(80),
        ssecret("Secret").id(5_string)                   | width(80),
        sseparator(),
        snumber("Authentication Port").id(6_u32)         | range(1, 65535) | def(1812),
        snumber("Accounting Port").id(7_u32)             | range(1, 65535) | def(1813),
        snumber("Timeout").id(8_u32)                     | range(10, 10000) | def(300) | unit("ms"),
        sseparator(),
        sbool("Accounting Backup").id(9_bool),
        sstring("Realm").id(10_string)                   | optional,
        eitherAddress("Src. Address", 11_be32, 13_addr6) | optional,
        senable(), scomment(),

        stab("Status"),
        sstatus() | with({
            snumber("Pending").id(105_u32)          | readOnly,
            snumber("Requests").id(101_u32)         | readOnly,
            snumber("Accepts").id(102_u32)          | readOnly,
            snumber("Rejects").id(103_u32)          | readOnly,
            snumber("Resends").id(107_u32)          | readOnly,
            snumber("Timeouts").id(106_u32)         | readOnly,
            snumber("Bad Replies").id(104_u32)      | readOnly,
            snumber("Last Request RTT").id(100_u32) | readOnly,
        }),
        sdoit("Reset Status") | command(resetStatus),
    }) | named("Radius Server", "Address");
}

static CType& incoming() {
    return citem("Incoming").path(5, 3) | title("Radius Incoming") | with({
        sbool("Accept").id(1_bool),
        snumber("Port").id(2_u32) | range(1, 65535),
        sseparator(),
        sstatus() | with({
            snumber("Requests").id(100_u32)     | readOnly,
            snumber("Bad Requests").id(101_u32) | readOnly,
            snumber("Acks").id(102_u32)         | readOnly,
            snumber("Naks").id(103_u32)         | readOnly,
        }),
        sdoit("Reset Status") | command(resetStatus),
    });
}
// clang-format on

IService* radiusService() {
    return CService("Radius", "Radius", 500).add(servers()).add(incoming()).service();
}
