// Interfaces: the list of all interfaces, whatever their kind, with their traffic.
#include "menus/shared/interfaces.h"

#include "gen/menu.h"
#include "menus/interfaces/kinds.h"
#include "menus/menus.h"
#include "menus/shared/icons.h"

static constexpr unsigned trafficDetails = 0x102; // what each refresh asks for

static STuple& bothWays(const char* name, ASlot& sent, ASlot& received) {
    return stuple(name) | sideBySide | with({sent | readOnly, received | readOnly});
}

// clang-format off
static SlotList& traffic() {
    return slotList() | with({
        stab("Traffic") | lastPage,
        sage("Answer Time").id(0x100ca_u32) | hidden | readOnly,
        bothWays("Tx/Rx Rate",        sbigBitrate("Tx").id(0x100d4_u64)         | width(60),
                                      sbigBitrate("Rx").id(0x100d3_u64)         | width(60)),
        bothWays("Tx/Rx Packet Rate", sdecimal("Tx Packet").id(0x100cd_u32)     | unit("p/s") | width(50),
                                      sdecimal("Rx Packet").id(0x100cb_u32)     | unit("p/s") | width(50)) | width(100),
        bothWays("Tx/Rx Bytes",       sbigBytes("Tx Bytes").id(0x100fd_u64),
                                      sbigBytes("Rx Bytes").id(0x100fc_u64)),
        bothWays("Tx/Rx Packets",     sbigDecimal("Tx Packets").id(0x100ff_u64),
                                      sbigDecimal("Rx Packets").id(0x100fe_u64)),
        bothWays("Tx/Rx Drops",       sdecimal("Tx Drops").id(0x100f9_u32)      | width(50),
                                      sdecimal("Rx Drops").id(0x100f8_u32)      | width(50)),
        bothWays("Tx/Rx Errors",      sdecimal("Tx Errors").id(0x100fb_u32)     | width(50),
                                      sdecimal("Rx Errors").id(0x100fa_u32)     | width(50)),
        sgraphBox() | with({
            sgraph("Byte Graph").time("Answer Time").curve("Tx").curve("Rx"),
            sgraph("Packet Graph").time("Answer Time").curve("Tx Packet").curve("Rx Packet"),
        }),
    });
}

static CMap& anyInterface() {
    return cmap("Interface").path(ifacePath()).generic(iface::family, "type") | noAdd | autoStart
            | refresh(1000) | refreshFlags(trafficDetails) | icon(interfaceIcon) | italicWhen("notrunning") | with({
        snumber("type").id(0x10001_u32) | hidden | readOnly,
        snumber("caps").id(0x10002_u32) | hidden | readOnly,
        snumber("link").id(0x10004_u32) | hidden | readOnly,

        stab("General"),
        sstring("Name").id(0x10006_string) | nonEmpty | width(100),
        sobjectType("Type")                | width(120),
        snumber("MTU").id(0x10064_u32)     | hidden | range(64, 65535) | def(1500) | width(50),
        snumber("L2 MTU").id(0x10065_u32)  | optional | when("l2mtu") | width(50),

        traffic(),

        scontextMenu("Torch").open("Tools", "Torch", "Torch").link(nullptr, "Interface"),
        senable(), scomment(), sdynamic(), sabout(),
        sflag("running", 'R').id(0x1000e_bool),
        sflag("slave", 'S').id(0x10029_bool),

        scond("l2mtu").on("caps", createMaskPredicate(iface::hasL2Mtu)) | readOnlyUnless,
        scond("notrunning").on("running", createFalsePredicate()),
    }) | named("Interface", "Name");
}

IService* interfacesService() {
    return CService("Interfaces", "Interface List", 99)
        .add(anyInterface())
        .add(ethernetKind())
        .add(eoipTunnelKind()).add(ipTunnelKind()).add(greTunnelKind())
        .add(vlanKind()).add(vrrpKind()).add(bondingKind())
        .add(lteKind()).add(lteScanner()).add(lteInfo())
        .service();
}
// clang-format on
