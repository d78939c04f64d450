// The log, with the names of its topics and of the logs.
#include "demo/data/office.h"

namespace sample {
namespace {

constexpr Number time{1};
constexpr Text log{2}, text{3}, logName{1};
constexpr Numbers topics{4};

// clang-format off
// The logging rules and actions, which say where each line of the log goes.
void addLogging(DemoRouter& router) {
    constexpr Text name{1}, fileName{16}, email{9};
    constexpr Number kind{2}, lines{3}, linesPerFile{5}, fileCount{17}, remotePort{8}, facility{13}, severity{14};
    constexpr Flag stopsInMemory{4}, stopsOnDisk{6}, saves{11}, bsdSyslog{12}, startsTls{18};
    constexpr Address remoteAddress{7}, source{15};
    constexpr Address6 remoteAddress6{30}, source6{31};
    enum : unsigned { memory = 1, disk, echo, remote, mail };
    router.add({.path = {3, 1}, .name = "log action",
                .accept = keepingOneFamily({{remoteAddress, remoteAddress6}, {source, source6}})}, {
        {id(memory), name("memory"), kind(0), lines(1000), stopsInMemory(false), isDefault},
        {id(disk),   name("disk"),   kind(1), fileName("log"), linesPerFile(500), fileCount(4), stopsOnDisk, isDefault},
        {id(echo),   name("echo"),   kind(2), saves, isDefault},
        {id(remote), name("remote"), kind(3), remoteAddress("192.0.2.10"), remotePort(514), source("192.0.2.1"),
         bsdSyslog, facility(16), severity(5), isDefault},
        {id(mail),   name("mail"),   kind(4), email("admin@office.example"), startsTls},
    });

    constexpr Numbers wanted{1}, unwanted{2};
    constexpr Text prefix{3};
    constexpr Number action{4};
    router.add({.path = {3, 2}, .name = "log rule"}, {
        {wanted({topic::info}),     unwanted({}), action(memory), isDefault},
        {wanted({topic::error}),    unwanted({}), action(memory), isDefault},
        {wanted({topic::warning}),  unwanted({}), action(memory), isDefault},
        {wanted({topic::critical}), unwanted({}), action(disk),   isDefault},
        {wanted({topic::firewall}), unwanted({topic::debug}), prefix("office"), action(remote)},
        {wanted({topic::system, topic::critical}), unwanted({}), action(mail), disabled},
    });
}

} // namespace

void addLog(DemoRouter& router) {
    using namespace topic;
    addLogging(router);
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

// When the log is full, the oldest entry makes room for the new entry.
void DemoRouter::log(const string& line, const vector<unsigned>& about) {
    using namespace sample;
    Section& entries = *objects.find({3, 4}, false);
    const vector<unsigned> usual{topic::system, topic::info};
    insert(entries, {sample::time(getTime()), sample::log("memory"), text(line),
                     topics(about.empty() ? usual : about)});
    if (entries.size() <= longestLog) return;
    unsigned oldest = noID;
    entries.visit(noID, 0, [&](unsigned id, const nv::message&) {
        oldest = id;
        return false;
    });
    change(entries, oldest, {});
}
