// Logging: which topics are logged, and where their lines go.
#include "menus/system/logging.h"

#include "api/container/iobjectmap.h"
#include "menus/menus.h"
#include "menus/system/common.h"

static unsigned* actionPath() { return path(3, 1); }
static unsigned* topicPath() { return path(3, 3); }

// Looks up the live map at a path and activates it before handing out its list of names. Null
// means that there is no live map there yet, and callers get it unchanged.
static IEnum* namesOf(const ObjectMapRef& reference) {
    IObjectMap* live = reference.getObjectMap();
    if (!live) return nullptr;
    live->activate();
    return live->getEnum();
}

// The paths here and in logFilterMap() must stay equal to those of topics() and filters() below,
// which describe the same maps.
IEnum* logViewMap() { return namesOf({3, 3}); }
IEnum* logFilterMap() { return namesOf({3, 5}); }

// clang-format off
static CType& rules() {
    // "Topics" is one field kept in two arrays of numbers, 1 and 2, because each chosen topic has
    // a tristate and not just a name.
    return cmap("Rules").path(3, 2) | with({
        smultiTristateArray("Topics").id(1_u32s, 2_u32s) | of(stristate() | values(topicPath())) | maxEntries(16) | width(120),
        sstring("Prefix").id(3_string)                   | optional | width(80),
        senum("Action").id(4_u32)                        | values(actionPath()) | width(80),
        senable(), sinvalid(), spreset(),
    }) | named("Log Rule", "Topics");
}

// A facility's place in this list is its number: "kern" is 0, and the default 3 is "daemon". The
// three places after "ntp" must stay, since they keep "local0" at 16.
static constexpr const char* facilities[] = {
    "kern", "user", "mail", "daemon", "auth", "syslog", "lpr", "news", "uucp", "cron", "authpriv", "ftp", "ntp", "", "", "",
    "local0", "local1", "local2", "local3", "local4", "local5", "local6", "local7", nullptr};
// Numbered by place as well, from 0 to 7, which is the range of "Syslog Severity". That field's
// default of -1 lies outside it and so matches no name.
static constexpr const char* severities[] = {
    "emergency", "alert", "critical", "error", "warning", "notice", "info", "debug", nullptr};

static CType& actions() {
    // The order must match the names given to "Type", from memory as 0 to email as 4. The panes of
    // the deck are picked by these numbers, so they may come in another order.
    enum { memory, disk, echo, remote, email };
    // "sys" holds while "default" is false, and the name can't be edited otherwise. "bsd" holds
    // while "BSD Syslog" is on, and governs the facility and the severity.
    return cmap("Actions").path(actionPath()) | with({
        sstring("Name").id(1_string) | when("sys") | width(80),
        senum("Type").id(2_u32)      | values({"memory", "disk", "echo", "remote", "email"}) | width(60),
        sseparator(),
        sdeck() | selectedBy("Type") | with({
            spane(memory), snumber("Lines").id(3_u32)                        | atLeast(1) | def(100),
                           sbool("Stop on Full").id(4_bool),
            spane(disk),   sstring("File Name").id(16_string),
                           snumber("Lines Per File").id(5_u32)               | range(1, 65535) | def(100),
                           snumber("File Count").id(17_u32)                  | range(1, 65535) | def(2),
                           sbool("Stop on Full").id(6_bool),
            spane(remote), serverAddress("Remote Address", 7_be32, 30_addr6),
                           snumber("Remote Port").id(8_u32)                  | range(1, 65535) | def(514),
                           eitherAddress("Src. Address", 15_be32, 31_addr6)  | optional,
                           sbool("BSD Syslog").id(12_bool),
                           sseparator(),
                           snumber("Syslog Facility").id(13_u32)             | values(facilities) | def(3) | when("bsd"),
                           snumber("Syslog Severity").id(14_u32)             | values(severities) | optional | range(0, 7) | def(-1) | when("bsd"),
            spane(email),  sstring("Email").id(9_string),
                           sbool("Start TLS").id(18_bool),
            spane(echo),   sbool("Save").id(11_bool),
        }),
        spreset(),

        scond("sys").on("default", createFalsePredicate()) | readOnlyUnless,
        scond("bsd").on("BSD Syslog", createTruePredicate()),
    }) | named("Log Action", "Name", "action");
}

// This map and the next serve as lists of names: topics for the rules and the Log window, filters
// for that window's combo box. Their names are kept under different IDs.
static CType& topics()  { return cmap().path(topicPath()) | with({sstring("Name").id(0xfe0010_string)}) | named("", "Name"); }
static CType& filters() { return cmap().path(3, 5)        | with({sstring("Name").id(1_string)})        | named("", "Name"); }

IService* loggingService() {
    return CService("System", "Logging", "Logging", 500).add(rules()).add(actions()).add(topics()).add(filters()).service();
}
// clang-format on
