// The log, with the names of its topics and of the logs.
#include "demo/data/office.h"

namespace sample {

// clang-format off
void addLog(DemoRouter& router) {
    constexpr Number time{1};
    constexpr Text log{2}, text{3}, logName{1};
    constexpr Numbers topics{4};
    enum : unsigned { system = 1, critical, error, info, interface };
    router.add({.path = {3, 4}, .name = "log entry"}, {
        {time(now() - 90), log("memory"), topics({system, info}),    text("router started")},
        {time(now() - 85), log("memory"), topics({interface, info}), text("ether1 link up (speed 1Gbps, full duplex)")},
        {time(now() - 60), log("memory"), topics({system, error}),   text("login failure for user root from 198.51.100.9 via ssh")},
    });
    router.add({.path = {3, 3}, .name = "topic"}, {
        {listedName("system")}, {listedName("critical")}, {listedName("error")}, {listedName("info")}, {listedName("interface")},
    });
    router.add({.path = {3, 5}, .name = "log"}, {{logName("memory")}});
}

} // namespace sample
