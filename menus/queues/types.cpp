// Queue types: the disciplines by which queues hold and drop packets.
#include "menus/queues/queues.h"

enum Kind : unsigned { bfifo = 1, pfifo, red, sfq, pcq, multiQueuePfifo };
static constexpr unsigned byDstAddress = 1 << 1;
static constexpr unsigned oneHost = ip4(255, 255, 255, 255);

// clang-format off
CMap& queueTypes() {
    return cmap("Queue Types").path(queueTypePath()) | autoStart | with({
        sstring("Type Name").id(22_string) | nonEmpty | width(150),
        senum("Kind").id(21_u32)           | values({"", "bfifo", "pfifo", "red", "sfq", "pcq", "mq pfifo", "none"}) | def(pfifo) | width(80),
        sseparator(),
        sdeck() | selectedBy("Kind") | with({
            spane(bfifo),           snumber("Queue Size").id(101_u32)          | def(15000) | unit("bytes"),
            spane(pfifo),           snumber("Queue Size").id(201_u32)          | def(10) | unit("packets"),
            spane(multiQueuePfifo), snumber("Queue Size").id(601_u32)          | atLeast(1) | def(50) | unit("packets"),
            spane(red),             snumber("Queue Size").id(301_u32)          | def(60) | unit("packets"),
                                    snumber("Min Threshold").id(303_u32)       | def(10) | unit("packets"),
                                    snumber("Max Threshold").id(302_u32)       | def(50) | unit("packets"),
                                    snumber("Burst").id(304_u32)               | def(20) | unit("packets"),
                                    snumber("Avg. Packet Size").id(305_u32)    | def(1000) | unit("bytes"),
            spane(sfq),             snumber("Perturb").id(401_u32)             | def(5) | unit("s"),
                                    snumber("Allot").id(402_u32)               | def(1514) | unit("bytes"),
            spane(pcq),             sunit("Rate").id(501_u32),
                                    sunit("Limit").id(502_u32)                 | atLeast(1) | def(50),
                                    snumber("Total Limit").id(504_u32)         | atLeast(1) | def(2000),
                                    sseparator(),
                                    sunit("Burst Rate").id(505_u32)            | optional,
                                    sunit("Burst Threshold").id(506_u32)       | optional,
                                    sinterval("Burst Time").id(507_u32)        | atLeast(1) | def(10),
                                    sset("Classifier").id(503_u32)             | values({"Src. Address", "Dst. Address", "Src. Port", "Dst. Port"}) | def(byDstAddress),
                                    sseparator(),
                                    snetmask("Src. Address Mask").id(508_be32) | def(oneHost),
                                    snetmask("Dst. Address Mask").id(509_be32) | def(oneHost),
                                    snumber("Src. Address6 Mask").id(510_u32)  | range(0, 128) | def(64),
                                    snumber("Dst. Address6 Mask").id(511_u32)  | range(0, 128) | def(64),
        }),
        spreset(),
    }) | named("Queue Type", "Type Name", "queue");
}
// clang-format on
