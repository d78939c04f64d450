// LEDs: what makes the board's lights shine.
#include "gen/menu.h"
#include "menus/menus.h"
#include "menus/shared/interfaces.h"

// Serves both as the source of choices for a trigger's "LEDs" field and as the path of the map in
// leds(), so the two can't drift apart.
static unsigned* ledPath() { return path(118, 1); }

// clang-format off
static CType& triggers() {
    // These numbers are the values of the field "Type". They count up from 1, so flashAccess is 7
    // and wirelessStatus 8; a name put in the middle would shift all that follow.
    enum { status = 1, receive, transmit, activity, signalStrength, modemSignal, flashAccess, wirelessStatus };
    // Rows are matched by number, not by position, so their order is free. The empty row ends the
    // table.
    static constexpr MapEntry sources[] = {
        {status, "interface status"}, {receive, "interface receive"}, {transmit, "interface transmit"},
        {activity, "interface activity"}, {signalStrength, "wireless signal strength"}, {wirelessStatus, "wireless status"},
        {flashAccess, "flash access"}, {modemSignal, "modem signal"}, {}};

    // The conditions at the end tie two fields to "Type": values 1 to 5 and 8 go with "Interface",
    // 6 with the threshold, and 7 with neither.
    return cmap("Triggers").path(118, 2) | with({
        senum("Type").id(2_u32)                      | values(sources) | width(120),
        senum("Interface").id(4_u32)                 | values(ifacePath()) | when("iface") | width(80),
        sinteger("Modem Signal Threshold").id(5_u32) | range(-113, -51) | when("modem"),
        smulti("LEDs").id(7_messages)                | of(senum().id(3_u32) | values(ledPath())) | width(200),
        senable(), spreset(),

        scond("iface").on("Type", createAnyPredicate({createOneOfPredicate(status, receive, transmit, activity),
                                                      createOneOfPredicate(signalStrength, wirelessStatus)})),
        scond("modem").on("Type", createEqualPredicate(modemSignal)),
    }) | named("LED Trigger", "Type");
}

static CType& leds() {
    return cmap("LEDs").path(ledPath()) | unlisted | noTable | with({sstring("Name").id(1_string)}) | named("LED", "Name");
}
// clang-format on

IService* ledsService() {
    return CService("System", "LEDs", "LEDs", 500).add(triggers()).add(leds()).service();
}
