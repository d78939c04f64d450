// IP > Pool: ranges of addresses that the router's services hand out, and who has which.
#include "menus/ip/pool.h"

#include "gen/menu.h"
#include "menus/menus.h"
#include "menus/shared/icons.h"

// clang-format off
static CMap& pools() {
    return cmap("Pools").path(ipPoolPath()) | icon(addressIcon) | with({
        sstring("Name").id(10_string)           | nonEmpty | width(100),
        smultiNetwork("Addresses").id(11_be32s) | of(snetwork() | addressRange) | minEntries(1) | width(200),
        senum("Next Pool").id(12_u32)           | optional | values(defenum(ipPoolPath(), 0, "none")) | width(100),
    }) | named("IP Pool", "Name", "pool");
}

static CMap& usedAddresses() {
    return cmap("Used Addresses").path(84, 1) | readOnly | icon(addressIcon) | with({
        senum("Pool").id(1_u32)          | values(ipPoolPath()) | width(100),
        sipAddress("Address").id(2_be32) | width(100),
        sstring("Owner").id(3_string)    | width(100),
        sstring("Info").id(4_string)     | width(100),
    }) | named("IP Pool Address", "Address");
}
// clang-format on

IService* poolService() {
    return CService("IP", "Pool", "IP Pool", 500).add(pools()).add(usedAddresses()).service();
}
