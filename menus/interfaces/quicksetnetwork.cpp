// The right half of Quick Set: the addresses of a station and of an access point, as a router or as a bridge.
#include "menus/interfaces/quickset.h"

enum : unsigned { asRouter = 1, asBridge };
enum : unsigned { staticAddress, byDhcp, byPppoe };

// clang-format off
// The hidden fields of another mode keep their values, for when the user switches back to that mode.
static SlotCondition& inMode(const char* name, unsigned mode) {
    return scond(name).on("Mode", createEqualPredicate(mode)) | hideViews | keepsValues;
}

static SlotCondition& acquiring(const char* name, unsigned how) {
    return inMode(name, asRouter).on("Address Acquisition", createEqualPredicate(how));
}

static SNetwork& ownAddress(const char* name, nv::be32_id address, nv::be32_id mask) {
    return snetwork(name).id(address, mask) | nonZero | hostBits;
}

// The choice between router and bridge, and the settings of the side (WLAN or WAN) on which a router reaches
// its provider. `whenStatic` is the name to give to the condition "the address is static".
static SlotList& uplink(const char* side, const char* address, const char* whenStatic) {
    return slotList() | with({
        stab("Configuration")                       | heading,
        senum("Mode").id(1_u32)                     | values({{asRouter, "Router"}, {asBridge, "Bridge"}}) | radioPlain,
        stab(side)                                  | when("routing") | heading,
        senum("Address Acquisition").id(2_u32)      | when("routing") | radioPlain
                                                    | values({{byDhcp, "DHCP"}, {byPppoe, "PPPoE"}, {staticAddress, "Static"}}),

        // The two DHCP buttons have a row of their own: beside the address they would cut it short.
        snetwork(address).id(14_be32, 15_be32)      | when("ipauto") | readOnly,
        sipAddress("Gateway").id(16_be32)           | when("ipauto") | readOnly,
        stoolbar()                                  | when("ipauto") | with({quickSetButton("DHCP Renew"), quickSetButton("DHCP Release")}),

        sstring("PPPoE User").id(22_string)         | when("pppoe"),
        ssecret("PPPoE Password").id(23_string)     | when("pppoe"),
        sstring("PPPoE Service Name").id(24_string) | when("pppoe") | optional,
        sseparator()                                | when("pppoe"),
        stuple("PPPoE Status")                      | when("pppoe") | sideBySide | firstGrows | separator("  ") | with({
            sstring().id(27_string) | readOnly,
            stoolbar() | with({quickSetButton("Reconnect", "PPPoE Reconnect")}),
        }),
        sipAddress("PPPoE IP Address").id(25_be32)  | when("pppoe") | readOnly | optional,
        sipAddress("Gateway").id(26_be32)           | when("pppoe") | readOnly | optional,

        ownAddress(address, 3_be32, 10_be32)        | when(whenStatic),
        sipAddress("Gateway").id(4_be32)            | when(whenStatic) | nonZero,
        smulti("DNS Servers").id(19_messages)       | when(whenStatic) | sharedField
                                                    | of(sunion() | with({sipAddress().id(1_be32) | nonZero})),

        inMode("routing", asRouter),
        acquiring("ipauto", byDhcp),
        acquiring("pppoe", byPppoe),
        acquiring(whenStatic, staticAddress),
    });
}

static SlotList& bridgeAddresses() {
    return slotList() | with({
        stab("Bridge")                               | when("bridge") | heading,
        ownAddress("IP Address", 100_be32, 101_be32) | when("bridge"),
        sipAddress("Gateway").id(102_be32)           | when("bridge") | optional,
        salias("DNS Servers")                        | when("bridge"),

        inMode("bridge", asBridge),
    });
}

static SNetwork& lanAddress() { return ownAddress("LAN IP Address", 5_be32, 11_be32) | when("routing"); }

static SlotList& lanServices() {
    return slotList() | with({
        sbool("DHCP Server").id(6_bool)                    | when("routing"),
        snetwork("DHCP Server Range").id(12_be32, 13_be32) | when("dhcp") | optional | addressRange,
        sbool("NAT").id(9_bool)                            | when("routing"),

        inMode("dhcp", asRouter).on("DHCP Server", createTruePredicate()),
    });
}

static SEnum& rateLimit(const char* name, nv::u32_id field) {
    return senum(name).id(field) | when("routing") | otherwise(sunit()) | unit("bits/s") | byValue | width(70) | values({
        {0, "unlimited"}, {64'000, "64k"}, {128'000, "128k"}, {256'000, "256k"}, {512'000, "512k"}, {1'000'000, "1M"}, {2'000'000, "2M"}});
}

SMessage& stationNetwork() {
    return smessage() | with({
        uplink("WLAN", "WLAN IP Address", "cpenoipauto"),
        sseparator(),
        rateLimit("Upload",   17_u32),
        rateLimit("Download", 18_u32),
        stab("LAN") | heading | when("routing"),
        lanAddress(),
        lanServices(),
        bridgeAddresses(),
    });
}

SMessage& accessPointNetwork() {
    return smessage() | with({
        snumber("ifaces").id(29_u32)              | hidden,
        uplink("WAN", "WAN IP Address", "noipauto"),
        smacAddress("MAC Address").id(20_raw),
        bridgeAddresses(),
        stab("LAN/WLAN")                          | heading,
        lanAddress(),
        // The condition reads this hidden copy of the router's value, so a tick doesn't hide the box.
        sbool("bridgeallports").id(28_bool)       | hidden,
        sbool("Bridge All LAN Ports").id(28_bool) | when("bridgeall"),
        lanServices(),

        scond("bridgeall").on("bridgeallports", createFalsePredicate()) | hideViews,
    });
}
// clang-format on
