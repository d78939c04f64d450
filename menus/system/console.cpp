// Console: where one can log in at the router itself. Only an x86 machine has a screen, with virtual
// consoles.
#include "menus/menus.h"
#include "menus/system/common.h"
#include "menus/system/ports.h"

static constexpr unsigned onSerialPort = noID; // in place of a virtual console's number

// clang-format off
static SlotList& terminalAndState() {
    return slotList() | with({
        sstring("Term").id(3_string) | optional | width(65),
        senable(),
        sflag("wedged", 'W').id(6_bool),
        sflag("used", 'U').id(5_bool),
    });
}

static CType& x86Consoles() {
    return cmap("Console").path(37, 1) | onlyIf(isX86()) | icon(portIcon, onSerialPort) | iconOn("VC#") | with({
        senum("Port").id(1_u32)  | values(portPath()) | when("port") | width(100),
        snumber("VC#").id(2_u32) | readOnly | def(onSerialPort) | when("vc") | width(45),
        terminalAndState(),

        scond("vc").on("VC#", createNotEqualPredicate(onSerialPort)) | omitUnless,
        scond("port").on("VC#", createEqualPredicate(onSerialPort))  | omitUnless,
    }) | named("Console", concat("Port", "VC#", "")); // a console has only one of the two
}

static CType& screen() {
    return citem("Screen").path(37, 2) | onlyIf(isX86()) | title("Screen Settings") | with({
        senum("Line Count").id(1_u32)     | values({"50", "40", "25"}),
        senum("Blank Interval").id(2_u32) | values({{0, "never"}, {1, "1 min"}, {10, "10 min"}, {60, "60 min"}}),
    });
}

static CType& boardConsoles() {
    return cmap("Console").path(37, 1) | onlyIf(isNotX86()) | icon(portIcon) | with({
        senum("Port").id(1_u32) | values(portPath()) | width(100),
        terminalAndState(),
    }) | named("Console", "Port");
}

IService* consoleService() {
    return CService("System", "Console", "Console", 500).add(x86Consoles()).add(screen()).add(boardConsoles()).service();
}
// clang-format on
