// IP > Packing: on which interfaces small packets travel together, and how far they are compressed.
#include "gen/menu.h"
#include "menus/menus.h"
#include "menus/shared/icons.h"
#include "menus/shared/interfaces.h"

// clang-format off
static constexpr unsigned simple = 1;
static constexpr MapEntry modes[] = {{0, "none"}, {simple, "simple"}, {3, "compress headers"}, {7, "compress all"}, {}};

static CMap& packers() {
    return cmap("IP Packing").path(10, 2) | icon(serviceIcon) | with({
        senum("Interface").id(4_u32)         | values(ifacePath()) | width(120),
        senum("Packing").id(1_u32)           | values(modes) | def(simple) | width(60),
        senum("Unpacking").id(2_u32)         | values(modes) | def(simple) | width(60),
        snumber("Aggregated Size").id(3_u32) | range(20, 16384) | def(1500) | width(60),
        senable(),
    }) | named("IP Packer", "Interface");
}
// clang-format on

IService* packingService() { return CService("IP", "Packing", "IP Packing", 500).add(packers()).service(); }
