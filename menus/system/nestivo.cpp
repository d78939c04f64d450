// Nestivo: the virtual machines that some boards can run, and how they reach the network.
#include "menus/system/nestivo.h"

#include "api/container/iobjectmap.h"
#include "api/login/boards.h"
#include "gen/menu.h"
#include "menus/files/files.h"
#include "menus/files/routerfile.h"
#include "menus/menus.h"
#include "menus/shared/icons.h"
#include "menus/shared/interfaces.h"

static constexpr LinkConverter machineConsole = conv_const_4; // the "Type" of Telnet that reaches a machine

static unsigned* machinePath() { return path(109, 1); }

IEnum* nestivoMap() {
    IObjectMap* machines = ObjectMapRef(109, 1).getObjectMap();
    return machines ? machines->getEnum() : nullptr;
}

// clang-format off
static SNumber& memorySize() { return snumber("Memory Size").id(1_u32) | atLeast(4) | def(16) | unit("MiB") | width(50); }

static constexpr const char* machineStates[] = {
    "disabled", "stopped", "booting", "running", "rebooting", "shutting-down", "importing", nullptr};

static CType& machines() {
    enum { reboot = 1, shutDown = 2, start = 3 };
    return cmap("Nestivos").path(machinePath()) | refresh(5000) | with({
        sstring("Name").id(0xfe0010_string) | nonEmpty | width(100),
        memorySize(),
        snumber("Disk Size").id(3_u32)      | optional | unit("kiB") | width(50),
        sseparator(),
        snumber("Used Disk").id(4_u32)      | readOnly | optional | unit("kiB") | width(50),
        snumber("Disk Reads").id(5_u32)     | readOnly | optional,
        snumber("Disk Writes").id(6_u32)    | readOnly | optional,
        sstatusBar() | with({senum("Status").id(2_u32) | values(machineStates) | width(100)}),
        senable(),
        scontextMenu("Console").open("Tools", "Telnet", "Telnet").link(nullptr, "Type", machineConsole).link(nullptr, "VM"),
        sdoit("Start")                      | command(start) | menuEntry,
        sdoit("Shut down")                  | command(shutDown) | menuEntry,
        sdoit("Reboot")                     | command(reboot) | menuEntry,
    }) | named("Nestivo", "Name", "ntv");
}

static CType& importImage() {
    return caction("Import Image").path(machinePath()) | startCommand(4) | pollCommand(6) | cancelCommand(5) | windowFlag | with({
        sstring("File Name").id(1_string)     | characters(10) | values(filesOfKind(RouterFile::plain)),
        memorySize(),
        sbool("Enabled").idInv(0xfe000a_bool) | def(true),
        sseparator(),
    }) | withReply({
        snumber("Imported").id(2_u32)         | optional | unit("%"),
    });
}

static CType& machineInterfaces() {
    enum { dynamicPort, staticPort };
    return cmap("Interfaces").path(109, 3) | with({
        senum("Virtual Machine").id(1_u32)      | values(machinePath()) | width(100),
        senum("Type").id(2_u32)                 | values({"dynamic", "static"}) | def(staticPort) | radioPlain | width(50),
        sdeck() | selectedBy("Type") | with({
            spane(staticPort),  senum("Static Interface").id(3_u32)          | values(interfacesServingAs(iface::machinePort)) | def(-1) | width(100),
            spane(dynamicPort), smacAddress("Dynamic MAC Address").id(4_raw) | randomDefault,
                                senum("Dynamic Bridge").id(6_u32)            | values(defenum(interfacesServingAs(iface::machineBridge), -1, "none")) | def(-1),
        }),
        sseparator(),
        smacAddress("VM MAC Address").id(5_raw) | randomDefault | width(130),
        senable(),
    }) | named("VM Interface", "VM MAC Address");
}

static CType& virtualEthernet() {
    return interfaceKind("Virtual Ethernet", iface::virtualEthernet) | unlisted | noTable | icon(interfaceIcon)
        | onlyIf(createBoardPredicate(boards::withVirtualEthernet)) | with({
        mtu(1500),
        smacAddress("MAC Address").id(1001_raw) | randomDefault,
        arpMode(),
    }) | named("Interface", "Name", "vif");
}

IService* nestivoService() {
    return CService("Nestivo", "Nestivos", 999).on(createBoardPredicate(boards::withNestivo))
        .add(machines()).add(importImage()).add(machineInterfaces()).add(virtualEthernet()).service();
}
// clang-format on
