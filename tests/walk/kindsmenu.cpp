// A menu that only an add-on would write: devices of several kinds in one list, each with fields that the
// others lack, and fields that follow others which some forms have no editor for.

#include "api/services.h"
#include "app/entry.h"
#include "gen/menu.h"
#include "tests/walk/walk.h"

// clang-format off
static CType& devices() {
    // "Kind" decides which derived form fits: 1 is a lamp, 2 a sensor. The deck follows "Mode" by
    // number, so "timed" (1) shows the time, "far" (2) the server, and "off" (0) has no pane. The
    // condition "open" holds while "Locked" is false. The choices for "Lamp" come from this same
    // list, limited to objects whose "Watts" isn't 0.
    return cmap("Devices").path(212, 1).generic("devices", "Kind") | noAdd | with({
        stab("General"),
        sstring("Name").id(1_string)     | width(60),
        snumber("Kind").id(2_u32)        | hidden | readOnly,
        senum("Mode").id(3_u32)          | values({"off", "timed", "far"}) | width(60) | when("open"),
        sdeck() | selectedBy("Mode")     | with({
            spane(1), sinterval("Time").id(4_u32)    | width(60),
            spane(2), sipAddress("Server").id(5_be32) | width(60),
        }),
        spassword("Key").id(6_string), sbool("Locked").id(7_bool),
        stab("Access"),
        salias("Key"),
        senum("Lamp").id(8_u32)          | values(cenum(mapfilter{path(212, 1), pslot("Watts", createNotPredicate(createEqualPredicate(0)))})),
        scontextMenu("Ask Server").open("Add-on", "Devices", "Search").linkEdited("Server", "Server"),
        scond("open").on("Locked", createFalsePredicate()) | omitUnless,
        senable(), sdynamic(), scomment(),
    }) | named("Device", concat("Name", "Room", " in "), "device");
}

static CType& lamp() {
    return cmap("Lamps").inherit("devices", 1) | with({snumber("Watts").id(10_u32) | width(60)});
}

static CType& sensor() {
    return cmap("Sensors").inherit("devices", 2) | with({
        sstring("Room").id(11_string) | width(60), snetwork("Range").id(12_be32, 13_be32) | fieldFilter | width(60),
    });
}

// "Ask Server" finds this window by its names and links the two "Server" fields, so renaming
// either breaks the link. The router must know command 1 on this path.
static CType& search() {
    return cdoit("Search").path(212, 2) | command(1) | with({sipAddress("Server").id(5_be32)});
}

// The ids start again at 1, as this item has a path and fields of its own.
static CType& usual() {
    return citem("Usual Device").path(212, 3) | with({
        sautoset() | wrapping(sopt("Room").id(1_bool).slot(sstring().id(2_string))),
        sautoset() | wrapping(sunion("Server") | keepsChoice | with({sipAddress().id(3_be32), sip6Address().id(4_addr6)})),
    });
}

static void addMenu() {
    getServiceManager()->addService(CService("Add-on", "Devices", "Device List", 300)
        .add(devices()).add(lamp()).add(sensor()).add(usual()).add(search()).service());
}
// clang-format on

[[gnu::constructor]] static void registerAddon() { registerCtor(addMenu, "devices"); }

void addDevices(DemoRouter& router) {
    using namespace sample;
    constexpr Text name{1}, key{6}, room{11};
    // Within this function, lamp is the id of a field and hides the function lamp().
    constexpr Number kind{2}, mode{3}, time{4}, lamp{8}, watts{10};
    constexpr Address server{5}, range{12}, mask{13};
    constexpr Flag locked{7};
    // The desk is an unlocked lamp and the only object with watts. The door is a locked sensor, so
    // "open" fails for it although it has a mode and a server. The old one has kind 3, for which
    // no derived form exists, and comes without a key.
    router.add({.path = {212, 1}, .name = "device"},
               {{name("desk"), kind(1), mode(1), time(60), key("k1"), watts(9)},
                {name("door"), kind(2), mode(2), server("192.0.2.9"), key("k2"), locked, lamp(1),
                 room("hall"), range("10.0.0.0"), mask("255.0.0.0")},
                {name("old"), kind(3), mode(2), server("192.0.2.9"), locked, dynamic}});
    router.add({.path = {212, 2}, .kind = Section::commandsOnly, .commands = {{1}}});
    // The address is given as id 3 and id 4 is left out, so the union holds its first alternative.
    router.add({.path = {212, 3}, .kind = Section::item},
               {{Flag{1}, Text{2}("hall"), Address{3}("192.0.2.9")}});
}
