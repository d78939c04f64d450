// Drivers: the drivers that the router has loaded. An x86 machine loads more on request.
#include "menus/menus.h"
#include "menus/system/common.h"

static constexpr int driverIcon = 2218;
static constexpr unsigned listDriverTypes = 1024;

static unsigned* driverPath() { return path(6); }

// clang-format off
// Several maps share this path. Value lists and conditions find the first, so this map must be added first.
static CType& driverTypes() {
    // The ids mean something else here than in x86Drivers(): 1024 is the type's name here and the
    // IO port there, and 1028 is a number here and a text there.
    return cmap().path(driverPath()) | onlyIf(isX86()) | listCommand(listDriverTypes) | with({
        sstring("Name").id(1024_string) | readOnly,
        snumber("Flags").id(1028_u32)   | readOnly,
    }) | named("", "Name");
}

static SlotCondition& typeTakes(const char* name, unsigned flag) {
    // Follows the chosen "Driver-Type" to its object in driverTypes() and tests one bit of that
    // object's "Flags". A type with Flags 0x3 meets "io" and "irq", so the rows IO and IRQ apply,
    // while MEM and ISDN Protocol don't.
    return scond(name).on("Driver-Type", pobject(driverPath(), pslot("Flags", createMaskPredicate(flag))));
}

static CType& x86Drivers() {
    // "Driver" is either a text from the router, which is readOnly, or a type to choose, with -1
    // as the default for none. The conditions at the end refer to the inner slot by its name,
    // "Driver-Type".
    return cmap("Drivers2").path(driverPath()) | onlyIf(isX86()) | icon(driverIcon) | with({
        sunion("Driver")                    | width(150) | with({
            sstring().id(1028_string)         | readOnly,
            senum("Driver-Type").id(1027_u32) | values(driverPath()) | def(-1),
        }),
        snumber("IO").id(1024_u32)          | optional | hexadecimal | unit("hex") | range(0, 65535) | when("io") | width(60),
        snumber("IRQ").id(1025_u32)         | optional | range(0, 15) | when("irq") | width(60),
        snumber("MEM").id(1026_u32)         | optional | hexadecimal | unit("hex") | when("mem") | width(60),
        senum("ISDN Protocol").id(1030_u32) | optional | values({{1, "Euro"}, {2, "German"}}) | when("isdn") | width(60),
        sdynamic(),

        typeTakes("io", 0x1), typeTakes("irq", 0x2), typeTakes("mem", 0x4), typeTakes("isdn", 0x8),
    }) | named("Driver", "Driver");
}

static CType& boardDrivers() {
    // There are no driver types on these boards, so the name comes as text and nothing can be
    // edited.
    return cmap("Drivers").path(driverPath()) | onlyIf(isNotX86()) | readOnly | icon(driverIcon) | with({
        sstring("Driver").id(1028_string) | readOnly | width(200),
        sdynamic(),
    }) | named("Driver", "Driver");
}

IService* driversService() {
    return CService("System", "Drivers", "Driver List", 500).add(driverTypes()).add(x86Drivers()).add(boardDrivers()).service();
}
// clang-format on
