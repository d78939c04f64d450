// The log, with the names of its topics and of the logs.
#include "demo/data/office.h"

namespace sample {
namespace {

constexpr Number time{1};
constexpr Text log{2}, text{3}, logName{1};
constexpr Numbers topics{4};

} // namespace

// clang-format off
void addLog(DemoRouter& router) {
    using namespace topic;
    router.add({.path = {3, 4}, .name = "log entry", .access = Section::readOnly}, {
        {time(now() - 100), log("disk"),   topics({topic::system, critical}), text("router was rebooted without proper shutdown")},
        {time(now() - 90),  log("memory"), topics({topic::system, info}),     text("router started")},
        {time(now() - 85),  log("memory"), topics({interface, info}),         text("ether1 link up (speed 1Gbps, full duplex)")},
        {time(now() - 84),  log("memory"), topics({interface, info}),         text("ether2 link up (speed 1Gbps, full duplex)")},
        {time(now() - 70),  log("memory"), topics({firewall, info}),
         text("input: in:ether1 out:(none), src-mac 02:00:00:00:01:fe, proto TCP (SYN), 198.51.100.9:51514->203.0.113.2:23, len 60")},
        {time(now() - 60),  log("memory"), topics({topic::system, error}),    text("login failure for user root from 198.51.100.9 via ssh")},
    });
    router.add({.path = {3, 3}, .name = "topic", .access = Section::readOnly}, {
        {listedName("system")}, {listedName("critical")}, {listedName("error")}, {listedName("info")}, {listedName("interface")},
        {listedName("warning")}, {listedName("debug")}, {listedName("script")}, {listedName("firewall")}, {listedName("account")},
        {listedName("dns")},
    });
    router.add({.path = {3, 5}, .name = "log", .access = Section::readOnly}, {{logName("memory")}, {logName("disk")}});
}
// clang-format on

} // namespace sample

// The oldest entry makes room for a new one.
void DemoRouter::log(const string& line, const vector<unsigned>& about) {
    using namespace sample;
    Section& entries = *objects.find({3, 4}, false);
    const vector<unsigned> usual{topic::system, topic::info};
    insert(entries,
           {sample::time(now()), sample::log("memory"), text(line), topics(about.empty() ? usual : about)});
    if (entries.size() <= longestLog) return;
    unsigned oldest = noID;
    entries.visit(noID, 0, [&](unsigned id, const nv::message&) {
        oldest = id;
        return false;
    });
    change(entries, oldest, {});
}
