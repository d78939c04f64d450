// Several interfaces that work as one.
#include "gen/menu.h"
#include "menus/interfaces/kinds.h"
#include "menus/shared/interfaces.h"

static constexpr unsigned activeBackupMode = 1;
enum : unsigned { arpMonitoring = 1, miiMonitoring1, miiMonitoring2 };

// clang-format off
CMap& bondingKind() {
    return interfaceKind("Bonding", iface::bonding) | with({
        mtu(1500)                               | width(50),
        smacAddress("MAC Address").id(1001_raw) | readOnly,
        arpMode(),

        stab("Bonding"),
        smultiNumber("Slaves").id(2001_u32s)       | of(senum() | values(interfacesServingAs(iface::bondingSlave))) | minEntries(2),
        senum("Mode").id(2002_u32)                 | values({"balance rr", "active backup", "balance xor", "broadcast", "802.3ad", "balance tlb", "balance alb"}),
        senum("Primary").id(2003_u32)              | values(defenum(interfacesServingAs(iface::bondingSlave), 0, "none")) | when("backup"),
        senum("Link Monitoring").id(2004_u32)      | values({"none", "arp", "mii type 1", "mii type 2"}),
        senum("Transmit Hash Policy").id(2011_u32) | values({"layer 2", "layer 3 and 4", "layer 2 and 3"}),
        sseparator(),
        snumber("Down Delay").id(2008_u32)         | unit("ms"),
        snumber("Up Delay").id(2009_u32)           | unit("ms"),
        senum("LACP Rate").id(2010_u32)            | values({"30 s", "1 s"}),
        sdeck() | selectedBy("Link Monitoring") | with({
            spane(arpMonitoring),                  sseparator(),
                                                   snumber("ARP Interval").id(2005_u32)             | unit("ms") | def(100),
                                                   smultiIPAddress("ARP IP Targets").id(2006_be32s) | of(sipAddress()),
            spane(miiMonitoring1, miiMonitoring2), sseparator(),
                                                   snumber("MII Interval").id(2007_u32)             | unit("ms") | def(100),
        }),

        scond("backup").on("Mode", createEqualPredicate(activeBackupMode)),
    }) | named("Interface", "Name", "bonding");
}
// clang-format on
