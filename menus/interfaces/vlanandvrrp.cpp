// VLAN and VRRP: interfaces that run on top of another interface. The list shows them under that interface.
#include "gen/menu.h"
#include "menus/interfaces/kinds.h"
#include "menus/shared/interfaces.h"

static constexpr int carriedIcon = 2234;

// clang-format off
CMap& vlanKind() {
    return interfaceKind("VLAN", iface::vlan) | icon(carriedIcon) | treeOn("Interface") | with({
        mtu(1500)                               | width(50),
        smacAddress("MAC Address").id(1001_raw) | readOnly | optional,
        arpMode(),
        sseparator(),
        snumber("VLAN ID").id(2001_u32)         | range(1, 4095) | def(1),
        senum("Interface").id(2002_u32)         | values(interfacesServingAs(iface::carrier)),
        sbool("Use Service Tag").id(2003_bool),
    }) | named("Interface", "Name", "vlan");
}

CMap& vrrpKind() {
    return interfaceKind("VRRP", iface::vrrp) | icon(carriedIcon) | treeOn("Interface") | with({
        mtu(1500)                               | width(50),
        smacAddress("MAC Address").id(1001_raw) | readOnly,
        arpMode(),

        stab("VRRP"),
        senum("Interface").id(2_u32)        | values(interfacesServingAs(iface::carrier)),
        snumber("VRID").id(3_u32)           | range(0, 255) | def(1) | width(45),
        snumber("Priority").id(4_u32)       | range(1, 255) | def(100) | width(60),
        sfixedPoint("Interval").id(5_u32)   | scale(100) | atLeast(0) | def(100) | unit("s"),
        sbool("Preemption Mode").id(7_bool) | def(true),
        sseparator(),
        senum("Authentication").id(8_u32)   | values({"none", "simple", "ah"}) | radio | width(60),
        ssecret("Password").id(9_string)    | optional | maxLength(16) | width(60),
        sseparator(),
        senum("Version").id(14_u32)         | values({{2, "2"}, {3, "3"}}) | def(3),
        senum("V3 Protocol").id(15_u32)     | values({{1, "IPv4"}, {2, "IPv6"}}) | def(1) | when("v3"),

        stab("Scripts"),
        sscript("On Master").id(13_string),
        sscript("On Backup").id(12_string),

        sinvalid(),
        snumflag().id(10_u32).add(1, "master", 'M').add(2, "backup", 'B'),

        scond("v3").on("Version", createEqualPredicate(3)),
    }) | named("Interface", "Name", "vrrp");
}
// clang-format on
