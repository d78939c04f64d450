// Ports and Special Login: the serial ports, and who reaches them from the network.
#include "menus/system/ports.h"

#include "menus/files/files.h"
#include "menus/files/routerfile.h"
#include "menus/menus.h"
#include "menus/system/common.h"
#include "menus/system/users.h"

// clang-format off
static constexpr MapEntry baudRates[] = {
    {50, "50"}, {75, "75"}, {110, "110"}, {134, "134"}, {150, "150"}, {200, "200"}, {300, "300"}, {600, "600"},
    {1200, "1200"}, {1800, "1800"}, {2400, "2400"}, {4800, "4800"}, {9600, "9600"}, {19200, "19200"}, {38400, "38400"},
    {57600, "57600"}, {115200, "115200"}, {230400, "230400"}, {460800, "460800"}, {500000, "500000"}, {576000, "576000"},
    {921600, "921600"}, {1000000, "1000000"}, {1152000, "1152000"}, {1500000, "1500000"}, {2000000, "2000000"},
    {2500000, "2500000"}, {3000000, "3000000"}, {3500000, "3500000"}, {4000000, "4000000"}, {}};

static CType& ports() {
    return cmap("Ports").path(portPath()) | autoStart | noAdd | removable | refetchEach | icon(portIcon) | with({
        sstring("Name").id(1_string)    | nonEmpty | width(100),
        sstring("Used By").id(2_string) | readOnly | width(100),
        snumber("Channels").id(23_u32)  | readOnly | width(50),
        senum("Baud Rate").id(3_u32)    | values(baudRates) | byValue | when("i386") | width(70),
        senum("Baud Rate").id(3_u32)    | values(defenum(baudRates, 0, "auto")) | byValue | when("n386") | width(70),
        senum("Data Bits").id(4_u32)    | values({"7 bits", "8 bits"}),
        senum("Parity").id(5_u32)       | values({"none", "odd", "even"}),
        senum("Stop Bits").id(6_u32)    | values({{1, "1 bit"}, {2, "2 bits"}}),
        senum("Flow Control").id(7_u32) | values({"xon/xoff", "hardware", "none"}) | width(80),
        sinvalid(),

        scond("i386").on(isX86())    | omitUnless,
        scond("n386").on(isNotX86()) | omitUnless,
    }) | named("Port", "Name");
}

static CType& firmware() {
    return citem("Firmware").path(6, 1) | with({
        sstring("Directory").id(1_string) | characters(10) | values(filesOfKind(RouterFile::folder)),
    });
}

static CType& remoteAccess() {
    return cmap("Remote Access").path(83, 1) | refresh(1000) | with({
        senum("Port").id(1_u32)                          | values(portPath()) | width(80),
        snumber("Channel").id(14_u32)                    | width(50),
        snetwork("Allowed Addresses").id(3_be32, 4_be32) | addressRange | def(ip4(0, 0, 0, 0), ip4(255, 255, 255, 255)) | width(100),
        sseparator(),
        sopt("Local Address").id(7_bool).slot(sipAddress().id(2_be32)),
        snumber("TCP Port").id(5_u32)                    | optional | range(1, 65535) | def(0),
        senum("Protocol").id(6_u32)                      | values({"raw", "rfc2217"}) | def(1) | width(50),
        sseparator(),
        sstring("Log File").id(13_string)                | optional,
        sseparator(),
        stuple("Remote Address")                         | readOnly | separator(":") | width(100) | with({
            sipAddress().id(10_be32) | readOnly | optional,
            snumber().id(11_u32)     | readOnly | optional,
        }),
        senable(), sinvalid(),
        sflag("active", 'A').id(8_bool)                  | flagGroup(1),
        sflag("busy", 'B').id(9_bool)                    | flagGroup(1),
        sflag("logging active", 'L').id(12_bool),
    }) | named("Remote Port", "Port");
}

static CType& specialLogins() {
    return cmap("Special Login").path(48, 4) | with({
        sstring("User").id(209_string) | values(userPath()) | width(100),
        senum("Port").id(204_u32)      | values(portPath()) | width(100),
        senable(),
    }) | named("Special Login", "User");
}

IService* portsService() {
    return CService("System", "Ports", "Port List", 120).add(ports()).add(firmware()).add(remoteAccess()).service();
}

IService* specialLoginService() {
    return CService("System", "Special Login", "Special Login List", 121).add(specialLogins()).service();
}
// clang-format on
