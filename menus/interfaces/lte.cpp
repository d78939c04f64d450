// LTE: a mobile modem's interface, the cells that the modem sees, and what it reports about itself.
#include "gen/menu.h"
#include "menus/interfaces/kinds.h"
#include "menus/shared/interfaces.h"

enum : unsigned { pollInfo = 1, startInfo, stopInfo };
static constexpr unsigned cellState = 1; // a cell shows one of the flags of this group

// The chosen interface travels as STD_ID, so the router takes it as the object that the request is about.
static SEnum& modem() {
    return senum("Interface").id(nv::u32_id(STD_ID)) | values(interfacesOfKind(iface::lte));
}

// clang-format off
CMap& lteKind() {
    return interfaceKind("LTE", iface::lte) | noAdd | with({
        mtu(1500)                               | width(50),
        smacAddress("MAC Address").id(1001_raw) | randomDefault,
        sseparator(),
        sstring("User").id(1010_string)         | optional,
        ssecret("Password").id(1011_string)     | optional,
        sseparator(),
        senum("Network Mode").id(1009_u32)      | values({"auto", "GSM", "3G", "LTE"}),
        sseparator(),
        ssecret("PIN").id(1006_string)          | optional,
        sstring("APN").id(1008_string)          | optional,
        sstring("Modem Init").id(1007_string)   | optional,

        scontextMenu("Scan...").open(nullptr, "Interfaces", "LTE Scanner").link(nullptr, "Interface"),
        scontextMenu("Info...").open(nullptr, "Interfaces", "LTE Info").link(nullptr, "Interface"),
    }) | named("Interface", "Name");
}

CQuery& lteScanner() {
    return cquery("LTE Scanner").path(20, 61) | with({modem()}) | withReply({
        sstring("Operator").id(11_string)          | width(100),
        snumber("Code").id(12_u32)                 | width(60),
        sstring("Access Technology").id(16_string) | width(60),
        sstring("Signal Strength").id(10_string)   | optional | unit("dBm") | width(60),
        sflag("current", 'C').id(13_bool)          | flagGroup(cellState),
        sflag("available", 'A').id(14_bool)        | flagGroup(cellState),
        sflag("forbidden", 'F').id(15_bool)        | flagGroup(cellState),
    }) | named("Cell Operator", "Operator");
}

CAction& lteInfo() {
    return caction("LTE Info").path(20, 61) | unlisted
            | startCommand(startInfo) | pollCommand(pollInfo) | cancelCommand(stopInfo) | with({modem()}) | withReply({
        sstring("Status").id(7_string),
        sstring("PIN Status").id(1_string),
        sstring("Functionality").id(8_string),
        sseparator(),
        sstring("Manufacturer").id(2_string)      | characters(10),
        sstring("Model").id(3_string),
        sstring("Revision").id(4_string),
        sstring("Serial Number").id(5_string),
        sseparator(),
        sstring("Current Operator").id(9_string),
        sstring("Access Technology").id(16_string),
        sstring("Signal Strength").id(10_string)  | optional,
        sstring("Frame Error Rate").id(18_string) | optional,
        sstring("User Command").id(17_string)     | optional,
    });
}
// clang-format on
