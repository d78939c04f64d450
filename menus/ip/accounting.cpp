// IP > Accounting: how much each pair of hosts has sent, and who may fetch that over the web. Both forms of
// settings use commands of their own in place of the standard get and set.
#include "gen/menu.h"
#include "menus/menus.h"

static constexpr int snapshotIcon = 2228, webAccessIcon = 2229;

// clang-format off
static CItem& settings() {
    return citem("Traffic Accounting").path(46) | getCommand(2) | setCommand(1) | with({
        sbool("Enable Accounting").id(21_bool),
        sbool("Account Local Traffic").id(22_bool),
        snumber("Threshold").id(20_u32),
    });
}

static CMap& snapshot() {
    constexpr unsigned takeSnapshot = 3;
    return cmap("Snapshot").path(46) | readOnly | windowTitle("Traffic Accounting Snapshot") | with({
        sipAddress("Src. Address").id(1_be32) | width(90),
        sipAddress("Dst. Address").id(2_be32) | width(90),
        snumber("Packets").id(3_u32)          | width(90),
        snumber("Bytes").id(4_u32)            | width(90),
        sdoit("Take Snapshot")                | command(takeSnapshot) | noObject | icon(snapshotIcon),
    });
}

static CItem& webAccess() {
    return citem("Web Access").path(50) | getCommand(1) | setCommand(2) | title("Traffic Accounting Web Access") | icon(webAccessIcon) | with({
        sbool("Accessible via Web").id(3_bool),
        snetwork("Address").id(1_be32, 2_be32),
    });
}

IService* accountingService() {
    return CService("IP", "Accounting", "IP Traffic Accounting", 500).add(settings()).add(snapshot()).add(webAccess()).service();
}
// clang-format on
