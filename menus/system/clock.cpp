// Clock: the router's date, time and time zone.
#include "gen/menu.h"
#include "menus/menus.h"

static unsigned* timeZonePath() { return path(24, 7); }

// clang-format off
static CType& routerClock() {
    // The page "Time" shows the offset and the DST state that are in force, both readOnly, so they
    // have to be refreshed to stay true. The page "Manual Time Zone" holds settings in fields of
    // their own: 18 is the zone set by hand, 27 the offset in force.
    return citem("Clock").path(24, 0) | refresh(1000) | with({
        stab("Time"),
        srunningTime("Time").id(30_u32),
        srunningDate("Date").id(31_u32),
        sstring("Time Zone Name").id(26_string) | values(timeZonePath()),
        sseparator(),
        stimezone("GMT Offset").id(27_u32)      | readOnly,
        sbool("DST Active").id(22_bool)         | readOnly,

        stab("Manual Time Zone"),
        stimezone("Time Zone").id(18_u32),
        sseparator(),
        stimezone("DST Delta").id(23_u32),
        sdateAndTime("DST Start").id(24_u32),
        sdateAndTime("DST End").id(25_u32),
    });
}

static CType& timeZones() {
    // Has no table to show; it exists so that "Time Zone Name" finds its choices at the same path.
    return cmap().path(timeZonePath()) | unlisted | readOnly | noTable | with({
        sstring("Name").id(0xfe0010_string),
    }) | named("Timezone", "Name");
}
// clang-format on

IService* clockService() {
    return CService("System", "Clock", "Clock", 500).add(routerClock()).add(timeZones()).service();
}
