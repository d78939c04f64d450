// Identity: what the router is called.
#include "gen/menu.h"
#include "menus/menus.h"

// clang-format off
static CType& identity() {
    return citem("Identity").path(24, 1) | fetchedAtStart | with({
        sstring("Identity").id(12_string),
        sstring("Version").id(13_string) | hidden,
    });
}
// clang-format on

IService* identityService() {
    return CService("System", "Identity", "Identity", 500).add(identity()).service();
}
