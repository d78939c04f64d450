// IP > UPnP: lets hosts inside ask for ports on the interfaces that face outside.
#include "menus/menus.h"
#include "menus/shared/icons.h"
#include "menus/shared/interfaces.h"
#include "menus/shared/matchers.h"

// clang-format off
static CItem& settings() {
    return citem("UPnP Settings").path(28, 0) | title("UPnP Settings") | icon(serviceIcon) | with({
        sbool("Enabled").id(1_bool),
        sbool("Allow To Disable External Interface").id(2_bool),
        sbool("Show Dummy Rule").id(3_bool),
    });
}

static CMap& interfaces() {
    enum : unsigned { external = 1, internal };
    return cmap("Interfaces").path(28, 0) | windowTitle("UPnP Interface Settings") | icon(serviceIcon) | with({
        senum("Interface").id(1_u32) | values(ifacePath()) | width(120),
        senum("Type").id(2_u32)      | values({{external, "external"}, {internal, "internal"}}) | def(internal) | radio | width(80),
        option("Forced External IP", 3_bool, sipAddress().id(4_be32)) | when("external") | width(80),
        senable(),

        scond("external").on("Type", createEqualPredicate(external)),
    }) | named("UPnP", "Interface");
}
// clang-format on

IService* upnpService() {
    return CService("IP", "UPnP", "UPnP", 500).add(settings()).add(interfaces()).service();
}
