/*
 * Registers four tables that hold nothing but names, each at its own path. Those of the flow,
 * connection and routing marks supply the choices for the mark fields of firewall rules.
 */
#include "menus/shared/marks.h"

#include "gen/menu.h"
#include "menus/menus.h"

// clang-format off
static CType& names(const char* title, const unsigned* path) {
    return cmap().path(path) | autoStart | with({
        sstring("Name").id(0xfe0010_string),
    }) | named(title, "Name");
}
// clang-format on

IService* marksService() {
    return CService(nullptr, "Marks", 500)
        .add(names("Flow Mark", flowMarkPath()))
        .add(names("Conn Mark", connMarkPath()))
        .add(names("Route Mark", routeMarkPath()))
        .add(names("Route Mark", routeTablePath()))
        .service();
}
