// What the traffic generator has measured. The window opens only from the button "Stats" in the generator's
// settings.
#include "gen/menu.h"
#include "menus/menus.h"
#include "menus/shared/interfaces.h"
#include "menus/tools/generator.h"

static constexpr unsigned rowOfTotals = 0xFFFFFFFF;

// clang-format off
static SEnum& numberOrTotal(const char* name, nv::u32_id field) {
    return senum(name).id(field) | values({{rowOfTotals, "TOT"}}) | otherwise(snumber()) | width(45);
}

static SEnum& sequence() { return numberOrTotal("Seq", 101_u32); }
static SEnum& streamID() { return numberOrTotal("ID", 107_u32); }

static STuple& port() {
    return stuple("Port") | separator(":") | width(120) | with({
        senum().id(118_u32) | values(generatorPortPath()),
        senum().id(100_u32) | values(ifacePath()),
    });
}

static SlotList& measurements() {
    return slotList() | with({
        sseparator(),
        sbigDecimal("Tx Packet").id(108_u64)   | width(80),
        sbigBytes("Tx Bytes").id(109_u64),
        sbigBitrate("Tx Rate").id(110_u64)     | width(80),
        sseparator(),
        sbigDecimal("Rx Packet").id(111_u64)   | width(80),
        sbigBytes("Rx Bytes").id(112_u64),
        sbigBitrate("Rx Rate").id(113_u64)     | width(80),
        sseparator(),
        sbigDecimal("Lost Packet").id(120_u64) | width(80),
        sbigBytes("Lost Bytes").id(121_u64),
        sbigBitrate("Lost Rate").id(122_u64)   | width(80),
        sseparator(),
        sstring("Lat Min.").id(115_string)     | width(45),
        sstring("Lat Avg.").id(116_string)     | width(45),
        sstring("Lat Max.").id(117_string)     | width(45),
        sstring("Jitter").id(119_string)       | width(45),
    });
}

static CMap& latencies() {
    return cmap("Latency Distribution").path(119, 7) | readOnly | ordered | with({
        sstring("Latency").id(5_string) | width(100),
        sbigNumber("Count").id(7_u64)   | width(60),
        sfixedPoint("Share").id(8_u32)  | scale(1000) | bar(0, 100000) | unit("%") | width(200),
    });
}

static CMap& rawStreams() {
    return cmap("Raw").path(119, 3) | readOnly | with({sequence(), port(), streamID(), measurements()})
        | named("Traffic Generator Raw Stream Stats", concat("Seq", concat("ID", "Port", ":"), ":"));
}

static CMap& streams() {
    return cmap("Streams").path(119, 4) | readOnly | with({sequence(), streamID(), measurements()})
        | named("Traffic Generator Stream Stats", concat("Seq", "ID", ":"));
}

static CMap& ports() {
    return cmap("Ports").path(119, 5) | readOnly | with({
        sequence(),
        port(),
        sseparator(),
        sbigDecimal("Rx Unknown Packet").id(104_u64) | width(80),
        sbigBytes("Rx Unknown Bytes").id(105_u64),
        sbigBitrate("Tx Unknown Rate").id(106_u64)   | width(80),
        measurements(),
    }) | named("Traffic Generator Port Stats", concat("Seq", "Port", ":"));
}

IService* trafficGeneratorStatsService() {
    return CService("Tools", "Traffic Generator Stats", "Traffic Generator Stats", 500).nonpublic()
        .add(latencies()).add(rawStreams()).add(streams()).add(ports()).service();
}
// clang-format on
