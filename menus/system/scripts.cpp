// Scripts and Scheduler: what the router runs on request, and what at fixed times.
#include "menus/system/scripts.h"

#include "gen/menu.h"
#include "menus/menus.h"
#include "menus/system/users.h"

static constexpr unsigned runScript = 1;
static constexpr unsigned scriptPolicy = 0; // the "Type" of the policies that a script can have

// clang-format off
static SSet& policy() {
    return sset("Policy").id(113_u32) | values(mapfilter{policyPath(), pslot("Type", createEqualPredicate(scriptPolicy))});
}

static CType& scripts() {
    return cmap("Scripts").path(scriptPath()) | autoStart | refresh(2000) | with({
        sstring("Name").id(102_string)         | width(80),
        sseparator(),
        sstring("Owner").id(103_string)        | readOnly | width(80),
        policy()                               | fromLogin,
        sseparator(),
        sdate("Last Time Started").id(108_u32) | readOnly | optional | width(120),
        snumber("Run Count").id(109_u32)       | readOnly | width(60),
        sseparator(),
        sscript("Source").id(101_string),
        sinvalid(),
        sdoit("Run Script")                    | command(runScript),
    }) | named("Script", "Name", "script");
}

static CType& jobs() {
    return cmap("Jobs").path(48, 102) | refresh(2020) | readOnly | removable | treeOn("parent") | with({
        snumber("parent").id(106_u32)   | hidden,
        sdate("Started").id(111_u32)    | width(120),
        sstring("Owner").id(103_string) | width(80),
        policy(),
        senum("Script").id(110_u32)     | optional | values(scriptPath()) | width(80),
        snumflag().id(116_u32).add(1, "command", 'C').add(3, "login", 'L').add(4, "api-login", 'A'),
    }) | named("Job", "Started");
}

static CType& environment() {
    return cmap("Environment").path(48, 8) | refresh(1000) | noAdd | removable | with({
        sstring("User").id(1_string)        | readOnly | width(80),
        sstring("Name").id(0xfe0010_string) | readOnly | width(100),
        sstring("Value").id(5_string)       | width(150),
    }) | named("Variable", "Name");
}

static CType& schedules() {
    return cmap("Scheduler").path(48, 3) | refresh(2000) | with({
        sstring("Name").id(102_string)       | nonEmpty | width(80),
        sclockDate("Start Date").id(303_u32) | def(-1) | width(80),
        senum("Start Time").id(302_u32)      | values({{noID, "startup"}}) | otherwise(sclockTime() | def(-1)) | width(80),
        sinterval("Interval").id(305_u32)    | width(80),
        sscript("On Event").id(301_string)   | width(80),
        sseparator(),
        sstring("Owner").id(103_string)      | readOnly | width(80),
        policy()                             | fromLogin,
        sseparator(),
        snumber("Run Count").id(109_u32)     | readOnly | width(60),
        sdate("Next Run").id(306_u32)        | readOnly | optional | width(80),
        senable(), scomment(),
    }) | named("Schedule", "Name", "schedule");
}

IService* scriptsService() {
    return CService("System", "Scripts", "Script List", 500).add(scripts()).add(jobs()).add(environment()).service();
}

IService* schedulerService() { return CService("System", "Scheduler", "Scheduler", 500).add(schedules()).service(); }
// clang-format on
