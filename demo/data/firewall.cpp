// The firewall, and the names of its marks.
#include "demo/data/office.h"

namespace sample {

// clang-format off
void addFirewall(DemoRouter& router) {
    router.add({.path = {20, 13}, .name = "packet mark"},     {{listedName("voice")}, {listedName("bulk")}});
    router.add({.path = {20, 14}, .name = "connection mark"}, {{listedName("voice")}});
    router.add({.path = {44, 11}, .name = "routing mark"},    {{listedName("provider2")}});
    router.add({.path = {20, 36}, .name = "routing table"},   {{listedName("main")}, {listedName("provider2")}});
}

} // namespace sample
