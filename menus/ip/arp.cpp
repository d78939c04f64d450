// IP > ARP: which MAC address each IP address has.
#include "gen/menu.h"
#include "menus/ip/hosttools.h"
#include "menus/menus.h"
#include "menus/shared/interfaces.h"

static constexpr int arpIcon = 2215;

// clang-format off
static CMap& arpList() {
    return cmap("ARP List").path(20, 8) | refetchEach | icon(arpIcon) | with({
        sipAddress("IP Address").id(1_be32)  | nonZero | width(110),
        smacAddress("MAC Address").id(2_raw) | width(130),
        senum("Interface").id(3_u32)         | values(ifacePath()) | width(100),
        senable(), scomment(), sinvalid(), sdynamic(),
        scontextMenu("Make Static").open("IP", "ARP", "ARP List")
            .link("IP Address", "IP Address").link("MAC Address", "MAC Address").link("Interface", "Interface"),
        hostTools(),
    }) | named("ARP", "IP Address");
}
// clang-format on

IService* arpService() { return CService("IP", "ARP", "ARP List", 500).add(arpList()).service(); }
