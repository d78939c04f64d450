// An add-on with a menu, a kind of interface and pictures of its own. It is loaded before the client starts.

#include "api/services.h"
#include "app/entry.h"
#include "gen/menu.h"
#include "menus/shared/interfaces.h"

constexpr int beaconIcon = 2100;
constexpr unsigned radioLinkKind = 900;

// clang-format off
static CType& beacon() {
    return cmap("Beacon").path(210, 1) | icon(thisModule, beaconIcon) | with({
        sstring("Name").id(1_string) | nonEmpty | width(100),
        snumber("Period").id(2_u32)  | range(1, 60) | unit("s") | width(60),
        senable(), scomment(),
    }) | named("Beacon", "Name", "beacon");
}

// Its objects stand among the router's other interfaces.
static CType& radioLink() {
    return interfaceKind("Radio Link", radioLinkKind) | noTable | icon(thisModule, beaconIcon) | with({
        mtu(1400),
        senum("Beacon").id(1001_u32) | values(path(210, 1)),
    }) | named("Radio Link", "Name", "radio");
}
// clang-format on

static void addMenus() {
    getServiceManager()->addService(
        CService("Beacons", "Beacon List", 300).add(beacon()).add(radioLink()).service());
}

[[gnu::constructor]] static void registerAddon() { registerCtor(addMenus, "example"); }

extern "C" HMODULE exampleModule() { return thisModule; }
