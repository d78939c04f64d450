// Resources: what the router is built of, and how much of it is in use.
#include "menus/shared/resources.h"
#include "menus/menus.h"
#include "menus/shared/details.h"
#include "menus/shared/interfaces.h"
#include "menus/system/common.h"
#include "menus/system/routerobjects.h"

static constexpr unsigned kibibyte = 1024;

// clang-format off
static CType& resources() {
    return citem("Resources").path(resourcesPath()) | refresh(1000) | readOnly | with({
        sinterval("Uptime").id(1_u32),
        uptimeCorrection(),
        sbigBytes("Free Memory").id(3_u32, kibibyte),
        sbigBytes("Total Memory").id(2_u32, kibibyte),
        sstring("CPU").id(4_string),
        snumber("CPU Count").id(24_u32),
        snumber("CPU Frequency").id(5_u32)   | optional | unit("MHz"),
        snumber("CPU Load").id(9_u32)        | unit("%"),
        skbytes("Free HDD Space").id(11_u32),
        skbytes("Total HDD Size").id(10_u32),
        sseparator(),
        sbigDecimal("Sector Writes Since Reboot").id(20_u64),
        sbigDecimal("Total Sector Writes").id(19_u64),
        sfixedPoint("Bad Blocks").id(23_u32) | scale(10) | unit("%") | when("n386"),
        sstring("Architecture Name").id(26_string),
        sstring("Board Name").id(25_string),
        sversion("Version").id(22_string),

        scond("n386").on(isNotX86()) | omitUnless,
    });
}

static CType& pciDevices() {
    return cmap("PCI").path(24, 5) | readOnly | with({
        sstring("Device").id(1_string)         | width(60),
        sstring("Vendor").id(3_string)         | width(130),
        sstring("Name").id(2_string)           | width(130),
        sstring("Catagory").id(7_string),
        sseparator(),
        sstring("Vendor ID").id(4_string),
        sstring("Device ID").id(5_string),
        sseparator(),
        snumber("IRQ").id(6_u32)               | optional,
        snumberRangeList("Memory").id(10_u32s) | optional | hexadecimal | unit("hex"),
        snumberRangeList("IO").id(11_u32s)     | optional | hexadecimal | unit("hex"),
    }) | named("PCI", "Device");
}

static CType& usbDevices() {
    return cmap("USB").path(24, 6) | readOnly | with({
        sstring("Device").id(1_string)        | width(60),
        sstring("Vendor").id(2_string)        | width(100),
        sstring("Name").id(3_string)          | characters(10) | width(130),
        sstring("Serial Number").id(4_string) | width(75),
        sseparator(),
        sstring("Vendor ID").id(8_string),
        sstring("Device ID").id(9_string),
        sseparator(),
        sstring("Speed").id(5_string)         | width(50),
        sstring("USB Version").id(7_string),
        snumber("Ports").id(6_u32),
    }) | named("USB", "Device");
}

static CType& processors() {
    return cmap("CPU").path(resourcesPath()) | refresh(1000) | readOnly | with({
        sstring("CPU").id(0xfe0010_string) | width(55),
        snumber("Load").id(9_u32)          | unit("%") | width(55),
        snumber("IRQ").id(31_u32)          | unit("%") | width(55),
        snumber("Disk").id(32_u32)         | unit("%") | width(55),
    }) | named("CPU", "CPU");
}

static SUnion& interruptUser() {
    return sunion() | keepsChoice | with({senum().id(1_u32) | values(ifacePath()), sstring().id(2_string)});
}

static CType& interrupts() {
    return cmap("IRQ").path(20, 57) | noAdd | refresh(1000) | refreshFlags(statusDetails) | with({
        snumber("IRQ").id(13_u32)        | readOnly | width(40),
        smulti("Users").id(15_messages)  | readOnly | of(interruptUser()) | width(120),
        senum("CPU").id(18_u32)          | values({{noID, "auto"}}) | otherwise(snumber()) | width(65),
        sseparator(),
        snumber("Active CPU").id(17_u32) | readOnly | width(55),
        snumber("Count").id(16_u32)      | readOnly | width(80),
    }) | named("IRQ", "IRQ");
}

static CType& packetSteering() {
    return cmap("RPS").path(20, 58) | noAdd | onlyIf(isX86()) | with({
        senum("Interface").id(0xfe0001_u32) | readOnly | values(ifacePath()) | width(120),
        senable(),
    }) | named("RPS", "Interface");
}

static CType& hardware() {
    return citem("Hardware").path(24, 10) | onlyIf(isX86()) | with({
        sbool("Multi CPU").idInv(1_bool),
    });
}

IService* resourcesService() {
    return CService("System", "Resources", "Resources", 500)
        .add(resources()).add(pciDevices()).add(usbDevices()).add(processors()).add(interrupts()).add(packetSteering()).add(hardware())
        .oninit(addResourcesApplet).onstart(startUptimeTicker).service();
}
// clang-format on
