// Queues and their types.
#include "demo/data/office.h"

namespace sample {

// clang-format off
void addQueues(DemoRouter& router) {
    constexpr Text name{22};
    constexpr Number kind{21}, packets{201};
    enum : unsigned { pfifo = 2, sfq = 4 };
    router.add({.path = {20, 10}, .name = "queue type"}, {
        {name("default"),  kind(pfifo), packets(50), isDefault},
        {name("wireless"), kind(sfq)},
        {name("short"),    kind(pfifo), packets(10)},
    });
}

} // namespace sample
