// Scripts, their jobs and variables, and the schedules that run them.
#include "demo/data/office.h"

namespace sample {
namespace {

constexpr Text name{102}, owner{103};
constexpr Number policies{113}, runs{109}, lastStarted{108};
constexpr Number startDate{303}, startTime{302}, interval{305}, nextRun{306};
// Both share one value, but in different fields: `atStartup` is read from the start time and
// `never` from the start date.
constexpr unsigned atStartup = noID, never = noID;

// Leaves only the traces of a run: the count, the time and a line in the log. The source isn't
// carried out. An unknown id is refused before anything is written.
Answer run(DemoRouter& router, Section& scripts, const Request& request) {
    const ObjectState script = scripts.get(request.id());
    if (!script.exists) return {ERROR_UNKNOWNID};
    router.set(scripts, request.id(), {runs(runs.of(script.fields) + 1), lastStarted(router.getTime())});
    router.log("script " + name.of(script.fields) + " run by " + request.session.user,
               {topic::script, topic::info});
    return {};
}

// Writes into a schedule when it is due next. No script is really run.
void findNextRun(unsigned present, nv::message& schedule) {
    // Erased first, so that a schedule which is disabled, waits for a startup or has had its only
    // run doesn't keep an old time.
    schedule.eraseU32(nextRun.number);
    if (disabled.of(schedule) || startTime.of(schedule) == atStartup) return;
    // Without a start date the schedule counts from the present day.
    const unsigned date = startDate.of(schedule) == never ? present : startDate.of(schedule);
    // Cuts the date down to its midnight and adds the time of day.
    const unsigned first = date - date % day + startTime.of(schedule) % day, period = interval.of(schedule);
    if (first > present)
        nextRun.set(schedule, first);
    else if (period)
        nextRun.set(schedule, present + period - (present - first) % period);
}

} // namespace

// clang-format off
void addScripts(DemoRouter& router) {
    constexpr Text source{101};
    constexpr unsigned runCommand = 1, reading = 0x40, writing = 0xc0, testing = 0x240;
    // These ids are fixed so that a job can refer to its script by `watch`.
    enum : unsigned { backup = 1, watch };
    const unsigned today = now() / day * day, lastNight = lastAt(3 * hour);
    router.add({.path = {48, 101}, .name = "script", .commands = {{runCommand, run, DemoRouter::writePolicy}}}, {
        {id(backup), name("backup"), owner("admin"), policies(writing), runs(12), lastStarted(lastNight),
         source("# Keeps the last good state.\r\nsave backup nightly\r\nset lastBackup nightly.backup\r\nlog \"backup saved\"\r\n")},
        {id(watch), name("watch"), owner("admin"), policies(testing), runs(1), lastStarted(now() - 95),
         source("# Tells the log when the provider is gone.\r\nevery 10s\r\n    ping 203.0.113.1 or log \"no provider\"\r\n")},
        {name("greet"), owner("guest"), policies(reading), runs(0), source("log \"hello"), invalid},
    });

    constexpr Number parent{106}, script{110}, started{111}, kind{116};
    enum : unsigned { command = 1, ofScript, login };
    // The jobs form a chain through `parent`: the login started the script, and the script started
    // the command. The second job began 95 seconds ago, which matches `lastStarted` of the script
    // it runs.
    router.add({.path = {48, 102}, .name = "job", .access = Section::removable}, {
        {id(1), parent(noID), kind(login),    started(now() - 98), owner("admin"), policies(0x7ffe)},
        {id(2), parent(1),    kind(ofScript), started(now() - 95), owner("admin"), policies(testing), script(watch)},
        {id(3), parent(2),    kind(command),  started(now() - 5),  owner("admin"), policies(testing)},
    });

    constexpr Text user{1}, value{5};
    router.add({.path = {48, 8}, .name = "variable", .access = Section::editable | Section::removable}, {
        {user("admin"), listedName("provider"),   value("203.0.113.1")},
        {user("admin"), listedName("lastBackup"), value("nightly.backup")},
    });

    constexpr Text onEvent{301};
    // Start dates are compared with the router's clock, so the uptime in the last parameter is
    // ignored. The router is held by reference and must outlive the section.
    const auto plan = [&router](unsigned, nv::message& schedule, unsigned) { findNextRun(router.getTime(), schedule); };
    router.add({.path = {48, 3}, .name = "schedule", .update = plan}, {
        {name("nightly"), startDate(today - 12 * day), startTime(3 * hour), interval(day), onEvent("backup"),
         owner("admin"), policies(writing), runs(12), comment("while nobody works")},
        {name("at-start"), startDate(never), startTime(atStartup), interval(0), onEvent("watch"),
         owner("admin"), policies(testing), runs(1)},
    });
}
// clang-format on

} // namespace sample
