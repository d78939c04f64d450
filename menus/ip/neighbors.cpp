// IP > Neighbors: the devices that the router has discovered, and the interfaces on which it looks for them.
#include "menus/ip/neighbors.h"

#include "gen/menu.h"
#include "menus/ip/hosttools.h"
#include "menus/menus.h"
#include "menus/shared/interfaces.h"

static constexpr int neighborIcon = 2216;

// clang-format off
static CMap& neighbors() {
    return cmap("Neighbors").path(neighborPath()) | readOnly | refresh(2000) | icon(neighborIcon) | with({
        senum("Interface").id(4_u32)             | values(ifacePath()) | width(100),
        sipAddress("IP Address").id(1_be32)      | optional | width(95),
        sip6Address("IPv6 Address").id(14_addr6) | optional,
        smacAddress("MAC Address").id(2_raw)     | width(105),
        sstring("Identity").id(6_string)         | characters(10) | width(60),
        sstring("Platform").id(8_string)         | characters(10) | width(60),
        sversion("Version").id(7_string)         | width(60),
        sstring("Board Name").id(12_string)      | width(60),
        sstring("Interface Name").id(15_string),
        sstring("Software ID").id(11_string),
        sseparator(),
        senum("Unpacking").id(5_u32)             | values({{0, "none"}, {1, "simple"}, {3, "uncompress headers"}, {7, "uncompress all"}}),
        sbool("IPv6").id(13_bool)                | width(40),
        snumber("Age").id(3_u32)                 | unit("s") | width(50),
        hostTools(),
    }) | named("Neighbour", "MAC Address") | alias("Identity");
}

// An entry's id is the id of its interface.
static CMap& discoveryInterfaces() {
    return cmap("Discovery Interfaces").path(10, 0) | noAdd | icon(neighborIcon) | with({
        senum("Interface").id(nv::u32_id(STD_ID)) | readOnly | values(ifacePath()) | width(150),
        senable(),
    }) | named("Discovery Interface", "Interface");
}

IService* neighborsService() {
    return CService("IP", "Neighbors", "Neighbor List", 500).add(neighbors()).add(discoveryInterfaces()).service();
}
// clang-format on
