// Simple queues: limits for the traffic of some target addresses. "Rx" is what the targets upload, "Tx" what
// they download.
#include <cstddef>
#include <vector>

#include "gen/slots/commands/linkconverters.h"
#include "menus/queues/queues.h"
#include "menus/shared/addresses.h"
#include "menus/shared/interfaces.h"
#include "menus/shared/matchers.h"
#include "values/convertors/dates.h"

static constexpr unsigned defaultQueueType = 0xFFFFFFFE;
static constexpr unsigned notDownload = 1, notUpload = 2;

// Converters for the link to Torch, which takes only one IPv4 network as its source and one as its
// destination.

static void firstTargetThatFits(Slot* targets, void* queue, Slot* to, void* torch) {
    IAccessor* const list = targets->accessor();
    std::vector<std::max_align_t> room(list->elementSize() / sizeof(std::max_align_t) + 1);
    void* const target = room.data();
    list->constructElement(target);
    for (unsigned i = 0; i < list->count(targets->memberIn(queue)); ++i) {
        list->get(targets->memberIn(queue), i, target);
        if (carryPlainly(targets->lookupSlot(""), target, to, torch)) break;
    }
    list->destroyElement(target);
}

static void onlyIfGiven(Slot* option, void* queue, Slot* to, void* torch) {
    if (option->valueIn<bool>(queue)) carryPlainly(option, queue, to, torch);
}

// clang-format off
// Most rows have two columns: for the upload and for the download. Some rows get a unit that is only blanks,
// so that their columns line up with the other rows'.
static STuple& bothWays(const char* name, Slot& upload, Slot& download) {
    return stuple(name) | sideBySide | separator(" ") | with({upload, download});
}

static STuple& headings() { return bothWays(nullptr, slabel("Target Upload"), slabel("Target Download")); }

static STuple& limits(const char* name, ASlot& upload, ASlot& download) {
    return bothWays(name, upload | when("up"), download | when("down"));
}

static STuple& counters(const char* name, ASlot& upload, ASlot& download) {
    return bothWays(name, upload | optional | readOnly, download | optional | readOnly);
}

static SEnum& rate(const char* name, nv::u32_id field) {
    static constexpr MapEntry usual[] = {
        {0, "unlimited"}, {64000, "64k"}, {128000, "128k"}, {256000, "256k"}, {512000, "512k"}, {1000000, "1M"}, {2000000, "2M"}, {}};
    return senum(name).id(field) | values(usual) | byValue | otherwise(sunit());
}

static SEnum& queueType(const char* name, nv::u32_id field) {
    return senum(name).id(field) | values(queueTypePath()) | def(defaultQueueType);
}

static SlotList& generalPage() {
    return slotList() | with({
        stab("General"),
        sstring("Name").id(2_string)              | width(70),
        smulti("Target Address").id(114_messages) | of(eitherNetwork(snetwork().id(1_be32, 2_be32), snetwork6().id(3_addr6, 4_u32))) | width(65),
        sseparator(),
        bothWays(nullptr,   sbool("Target Upload").idInv(13_u32, notUpload)     | def(true),
                            sbool("Target Download").idInv(13_u32, notDownload) | def(true)) | unit("      "),
        limits("Max Limit", rate("Rx Max Limit", 60_u32) | width(70),
                            rate("Tx Max Limit", 71_u32) | width(70)) | unit("bits/s"),
        sgroup("Burst") | with({
            limits("Burst Limit",     rate("Rx Burst Limit", 65_u32)      | width(70),
                                      rate("Tx Burst Limit", 72_u32)      | width(70)) | unit("bits/s"),
            limits("Burst Threshold", rate("Rx Burst Threshold", 66_u32)  | width(70),
                                      rate("Tx Burst Threshold", 73_u32)  | width(70)) | unit("bits/s"),
            limits("Burst Time",      snumber("Rx Burst Time").id(67_u32) | width(70),
                                      snumber("Tx Burst Time").id(74_u32) | width(70)) | unit("s"),
        }) | keys({"Burst Limit", "Burst Threshold", "Burst Time"}),
        sgroup("Time").id(109_bool) | with({
            stuple("Time") | sideBySide | separator("-") | unit("         ") | with({
                sinterval("Time From").id(107_u32) | range(0, secondsOfDay - 1),
                sinterval("Time To").id(108_u32)   | range(0, secondsOfDay) | def(secondsOfDay),
            }),
            sset("Days").id(106_u32) | compact | values({"sun", "mon", "tue", "wed", "thu", "fri", "sat"}) | def(everyDay),
        }),
    });
}

static constexpr unsigned allP2P = 255;
static constexpr MapEntry p2pProtocols[] = {
    {1, "fasttrack (kazaa)"}, {2, "gnutella"}, {3, "direct connect"}, {4, "edonkey"}, {5, "bit-torrent"},
    {6, "blubster"}, {7, "soulseek"}, {8, "winmx"}, {allP2P, "all-p2p"}, {}};

static SlotList& advancedPage() {
    return slotList() | with({
        stab("Advanced"),
        option("P2P", 111_bool, senum().id(110_u32) | values(p2pProtocols) | def(allP2P)),
        packetMarks(),
        option("Dst. Address", 115_bool, eitherNetwork(snetwork().id(101_be32, 103_be32) | optional, snetwork6().id(112_addr6, 113_u32))),
        senum("Interface").id(104_u32) | values(defenum(ifacePath(), 0, "all")),
        sseparator(),
        headings() | unit(" "),
        limits("Limit At",   rate("Rx Limit At", 50_u32),        rate("Tx Limit At", 70_u32))        | unit("bits/s"),
        limits("Queue Type", queueType("Rx Queue Type", 10_u32), queueType("Tx Queue Type", 75_u32)) | unit("     "),
        sseparator(),
        senum("Parent").id(1_u32)      | values(defenum(simpleQueuePath(), 0, "none")),
        queuePriority(),
    });
}

static SlotList& statisticsPage() {
    return slotList() | with({
        stab("Statistics"),
        headings(),
        counters("Avg. Rate",        sbitrate("Rx Avg. Rate").id(204_u32),        sbitrate("Tx Avg. Rate").id(304_u32)),
        counters("Avg. Packet Rate", sdecimal("Rx Avg. Packet Rate").id(205_u32), sdecimal("Tx Avg. Packet Rate").id(305_u32)),
        sseparator(),
        counters("Queued Bytes",     sbytes("Rx Queued Bytes").id(207_u32),       sbytes("Tx Queued Bytes").id(307_u32)),
        counters("Queued Packets",   sdecimal("Rx Queued Packets").id(206_u32),   sdecimal("Tx Queued Packets").id(306_u32)),
        sseparator(),
        counters("Bytes",            sbigBytes("Total Rx Bytes").id(200_u64),     sbigBytes("Total Tx Bytes").id(300_u64)),
        counters("Packets",          sdecimal("Total Rx Packets").id(201_u32),    sdecimal("Total Tx Packets").id(301_u32)),
        sseparator(),
        counters("Dropped",          sdecimal("Rx Dropped").id(202_u32),          sdecimal("Tx Dropped").id(302_u32)),
        counters("Lends",            sdecimal("Rx Lends").id(208_u32),            sdecimal("Tx Lends").id(308_u32)),
        counters("Borrows",          sdecimal("Rx Borrows").id(209_u32),          sdecimal("Tx Borrows").id(309_u32)),
        counters("PCQ Queues",       sdecimal("Rx PCQ Queues").id(213_u32),       sdecimal("Tx PCQ Queues").id(313_u32)),
    });
}

static SlotList& trafficPage() {
    return slotList() | with({
        stab("Traffic"),
        headings(),
        bothWays("Rate",        sbigBitChangeRate("Rx")   | rateOf("Total Rx Bytes"),
                                sbigBitChangeRate("Tx")   | rateOf("Total Tx Bytes")),
        bothWays("Packet Rate", schangeRate("Rx Packets") | rateOf("Total Rx Packets") | unit("p/s"),
                                schangeRate("Tx Packets") | rateOf("Total Tx Packets") | unit("p/s")),
        sgraphBox() | with({
            sgraph("Byte Graph").curve("Rx").curve("Tx"),
            sgraph("Packet Graph").curve("Rx Packets").curve("Tx Packets"),
        }),
    });
}

static SlotList& totalPages() {
    return slotList() | with({
        stab("Total"),
        sunit("Total Limit At").id(80_u32)        | when("both") | optional | unit("bits/s"),
        sunit("Total Max Limit").id(81_u32)       | when("both") | optional | unit("bits/s"),
        sunit("Total Burst Limit").id(82_u32)     | when("both") | optional | unit("bits/s"),
        sunit("Total Burst Threshold").id(83_u32) | when("both") | optional | unit("bits/s"),
        snumber("Total Burst Time").id(84_u32)    | when("both") | optional | unit("s"),
        queueType("Total Queue Type", 85_u32)     | when("both"),

        stab("Total Statistics"),
        sdeck() | byCondition | with({
            spane("both"),
            sbitrate("Total Avg. Rate").id(404_u32)        | readOnly,
            sdecimal("Total Avg. Packet Rate").id(405_u32) | readOnly,
            sseparator(),
            sbytes("Total Queued Bytes").id(407_u32)       | readOnly,
            sdecimal("Total Queued Packets").id(406_u32)   | readOnly,
            sseparator(),
            sbigBytes("Total Bytes").id(400_u64)           | readOnly,
            sdecimal("Total Packets").id(401_u32)          | readOnly,
            sseparator(),
            sdecimal("Total Dropped").id(402_u32)          | readOnly,
            sdecimal("Total Lends").id(408_u32)            | readOnly,
            sdecimal("Total Borrows").id(409_u32)          | readOnly,
            sdecimal("Total PCQ Queues").id(413_u32)       | readOnly | optional,
        }),
    });
}

CMap& simpleQueues() {
    return limitingQueues("Simple Queues", simpleQueuePath()) | ordered | with({
        generalPage(), advancedPage(), statisticsPage(), trafficPage(), totalPages(),
        senable(), sinvalid(), sdynamic(), scomment(),
        counterResets(),
        queuedInAll(),
        // Torch has no interface "all": for a queue on all interfaces it opens and waits until the user picks
        // an interface.
        scontextMenu("Torch").open("Tools", "Torch", "Torch")
            .link("Interface", "Interface")
            .link("Target Address", "Src. Address", firstTargetThatFits)
            .link("Dst. Address", "Dst. Address", onlyIfGiven)
            .link(nullptr, "Protocol ", conv_const_true)
            .link(nullptr, "Port ", conv_const_true),
        queueLoad(),

        scond("up").on("Target Upload", createTruePredicate()),
        scond("down").on("Target Download", createTruePredicate()),
        scond("both").on("Target Upload", createTruePredicate()).on("Target Download", createTruePredicate()),
    }) | named("Simple Queue", "Name", "queue");
}
// clang-format on
