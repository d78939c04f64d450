// IP > Socks: the router's SOCKS proxy, who may use it, and its open connections.
#include "menus/menus.h"
#include "menus/shared/matchers.h"

// clang-format off
static CItem& settings() {
    return citem("Settings").path(42, 3) | title("Socks Settings") | with({
        sbool("Enabled").id(1_bool),
        snumber("Port").id(2_u32)            | range(1, 65535),
        sinterval("Connection Idle Timeout").id(3_u32),
        snumber("Max Connections").id(4_u32) | range(1, 500),
    });
}

static CMap& accessRules() {
    enum : unsigned { deny, accept };
    return cmap("Access").path(42, 5) | ordered | windowTitle("Socks Access") | with({
        matcher("Src. Address", 22_bool, 10_bool, snetwork().id(11_be32, 23_be32) | addressRange) | width(100),
        matcher("Src Port",     24_bool, 13_bool, portRange(14_u32, 15_u32))                      | width(80),
        matcher("Dst. Address", 25_bool, 16_bool, snetwork().id(17_be32, 26_be32) | addressRange) | width(100),
        matcher("Dst. Port",    27_bool, 19_bool, portRange(20_u32, 21_u32))                      | width(80),
        senum("Action").id(30_u32) | values({{deny, "deny"}, {accept, "accept"}}) | def(accept)   | width(55),
        senable(), scomment(),
    }) | named("Socks Rule", concat("Src. Address", "Dst. Address", "->"));
}

static CMap& connections() {
    return cmap("Connections").path(42, 4) | readOnly | removable | refresh(5000) | windowTitle("Socks Connections") | with({
        sipAddressAndPort("Src. Address").id(11_be32, 14_u32) | width(100),
        sipAddressAndPort("Dst. Address").id(17_be32, 20_u32) | width(100),
        snumber("Tx").id(40_u32)                              | width(60),
        snumber("Rx").id(41_u32)                              | width(60),
    });
}

IService* socksService() {
    return CService("IP", "Socks", "Socks", 500).add(settings()).add(accessRules()).add(connections()).service();
}
// clang-format on
