// The menus under IP.
#include "demo/data/office.h"

namespace sample {

// clang-format off
void addIp(DemoRouter& router) {
    constexpr Address address{1}, network{2}, netmask{3};
    constexpr Number interface{10};
    router.add({.path = {20, 1}, .name = "address"}, {
        {address("203.0.113.7"), network("203.0.113.0"), netmask("255.255.255.0"), interface(ether1)},
        {address("192.0.2.1"),   network("192.0.2.0"),   netmask("255.255.255.0"), interface(bridge1), comment("office")},
        {address("10.10.0.1"),   network("10.10.0.0"),   netmask("255.255.0.0"),   interface(vlan10),  comment("guests")},
    });

    router.add({.path = {34, 2}, .name = "trap generator", .access = Section::readOnly, .listCommand = 100}, {
        {listedName("interfaces")}, {listedName("start-trap")},
    });
}

} // namespace sample
