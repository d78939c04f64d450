// The interfaces, of all kinds.
#include "demo/data/office.h"

namespace sample {
namespace {

constexpr Text name{0x10006};
constexpr Number kind{0x10001}, abilities{0x10002}, link{0x10004}, mtu{0x10064}, arp{1002};
constexpr Flag running{0x1000e};
constexpr Mac mac{1001};
enum : unsigned { ethernet = 1, bridge = 12, vlan = 30 };
enum : unsigned { blink = 2, resetMac = 8, resetCounters = 1001 };

constexpr Number speed{1010}, linkState{1100}, vlanID{2001}, carrier{2002};
constexpr Flag fullDuplex{1012};

// Each interface has a rate of its own that swells and sinks, and all it ever carried.
void moveTraffic(unsigned id, nv::message& object, unsigned uptime) {
    if (!running.of(object)) return;
    const unsigned packets = id * 100 + uptime * 7 % 40;
    const unsigned long long total = 1ull * uptime * id * 120;
    object.setU32(0x100ca, uptime);
    for (unsigned direction : {0, 1}) { // received, sent
        const unsigned share = direction + 1;
        object.setU32(0x100cb + 2 * direction, packets / share);
        object.setU64(0x100d3 + direction, 8ull * packets * 600 / share);
        object.setU64(0x100fc + direction, total * 600 / share);
        object.setU64(0x100fe + direction, total / share);
    }
}

Fields interface(unsigned number, const char* called, const char* address) {
    return {id(number), name(called), link(number + 1), mtu(1500), mac(address), arp(1)};
}

} // namespace

// clang-format off
void addInterfaces(DemoRouter& router) {
    const Fields port{kind(ethernet), abilities(0x32240), speed(2)}, up{running, fullDuplex, linkState(1)};
    router.add({.path = {20, 0}, .name = "interface", .commands = {blink, resetMac, resetCounters}, .update = moveTraffic}, {
        {interface(ether1, "ether1", "02:00:00:00:00:01"), port, up, comment("provider")},
        {interface(ether2, "ether2", "02:00:00:00:00:02"), port, up},
        {interface(ether3, "ether3", "02:00:00:00:00:03"), port, linkState(2)},
        {interface(bridge1, "bridge1", "02:00:00:00:00:02"), kind(bridge), abilities(0x22200), running},
        {interface(vlan10, "vlan10", "02:00:00:00:00:02"), kind(vlan), abilities(0x20240), running, vlanID(10), carrier(ether2)},
    });
}

} // namespace sample
