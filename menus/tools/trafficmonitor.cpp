// Traffic Monitor: scripts that run when the traffic of an interface crosses a threshold.
#include "gen/menu.h"
#include "menus/menus.h"
#include "menus/shared/interfaces.h"

// clang-format off
static CMap& monitors() {
    return cmap("Traffic Monitor").path(20, 49) | with({
        sstring("Name").id(0xfe0010_string) | width(80),
        senum("Interface").id(7_u32)        | values(ifacePath()) | width(80),
        senum("Traffic").id(12_u32)         | values({{1, "transmitted"}, {2, "received"}}) | def(1) | width(60),
        senum("Trigger").id(11_u32)         | values({{1, "above"}, {2, "below"}, {3, "always"}}) | def(1) | width(60),
        snumber("Threshold").id(10_u32)     | width(60),
        sscript("On Event").id(9_string)    | width(80),
        senable(), scomment(),
    }) | named("Traffic Monitor", "Name", "tmon");
}
// clang-format on

IService* trafficMonitorService() {
    return CService("Tools", "Traffic Monitor", "Traffic Monitor List", 500).add(monitors()).service();
}
