#include "gen/menu.h"
#include "menus/menus.h"
#include "menus/shared/icons.h"
#include "menus/shared/interfaces.h"

// clang-format off
static CType& address() {
    return cmap("Address").path(20, 1) | refetchEach | icon(addressIcon) | with({
        snetwork("Address").id(1_be32, 3_be32) | nonZero | hostBits | width(100),
        sipAddress("Network").id(2_be32)       | optional | width(90),
        senum("Interface").id(10_u32)          | values(ifacePath()) | width(90),
        senable(), sdynamic(), sinvalid(), scomment(),
    }) | named("Address", "Address");
}
// clang-format on

IService* addressesService() {
    return CService("IP", "Addresses", "Address List", 110).add(address()).service();
}
