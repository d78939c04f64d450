// Watchdog: when the router restarts by itself, and whom it tells.
#include "gen/menu.h"
#include "menus/menus.h"

// clang-format off
static CType& watchdog() {
    return citem("Watchdog").path(75, 1) | with({
        sbool("Watchdog Timer").id(1_bool),
        sseparator(),
        sunion("Watch Address")                      | optional | keepsChoice | with({
            sipAddress().id(2_be32) | optional,
            sip6ZonedAddress().id(10_addr6, 11_u32),
        }),
        sinterval("Ping Start After Boot").id(4_u32) | scale(100),
        sseparator(),
        sbool("Automatic Kernix").id(5_bool),
        sseparator(),
        sbool("Auto Send Kernix").id(6_bool),
        sstring("Send Email To").id(7_string)        | when("auto"),
        sstring("Send Email From").id(8_string)      | when("auto"),
        sipAddress("Send SMTP Server").id(9_be32)    | when("auto"),

        scond("auto").on("Auto Send Kernix", createTruePredicate()),
    });
}
// clang-format on

IService* watchdogService() {
    return CService("System", "Watchdog", "Watchdog", 500).add(watchdog()).service();
}
