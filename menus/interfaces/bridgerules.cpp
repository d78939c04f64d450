#include "menus/interfaces/bridgerules.h"

#include "menus/interfaces/protocols.h"
#include "menus/shared/interfaces.h"
#include "menus/shared/marks.h"

static SNumber& number(nv::u32_id field, unsigned most) { return snumber().id(field) | range(0, most); }
static SNumber& hexNumber(nv::u32_id field, unsigned most) {
    return number(field, most) | hexadecimal | unit("hex");
}
static SNumberRange& shortRange(nv::u32_id low, nv::u32_id high) {
    return snumberRange().id(low, high) | range(0, 65535);
}
static SEnum& port(nv::u32_id field) {
    return senum().id(field) | values(interfacesServingAs(iface::bridgePort));
}
static SEnum& bridge(nv::u32_id field) { return senum().id(field) | values(interfacesOfKind(iface::bridge)); }

// clang-format off
static SlotList& generalMatchers(bool outgoing) {
    // These two slots have no name but their group's, so the condition "ip" refers to them by pointer.
    SNumber& frameType = macProtocol(5_u32);
    SNot& notFrameType = negatable("MAC Protocol", 13_bool, frameType);

    return slotList() | with({
        sgroup("Interfaces")
            .add(          matcher("In. Interface",  205_bool,  14_bool, port(1_u32)) | width(60))
            .add(outgoing, matcher("Out. Interface", 206_bool,  15_bool, port(2_u32)) | width(60)),
        sgroup("Bridges")
            .add(          matcher("In. Bridge",     200_bool, 100_bool, bridge(23_u32)))
            .add(outgoing, matcher("Out. Bridge",    201_bool, 101_bool, bridge(24_u32))),
        section("Src. MAC Address", 202_bool, {negatable("Src. MAC Address", 11_bool, smacAddress().id(3_raw)) | width(100),
                                               macMask(25_raw, "Src. MAC Mask")}),
        section("Dst. MAC Address", 203_bool, {negatable("Dst. MAC Address", 12_bool, smacAddress().id(4_raw)) | width(100),
                                               macMask(26_raw, "Dst. MAC Mask")}),
        section("MAC Protocol",     204_bool, {notFrameType | width(60)}),
        sgroup("IP") | with({
            matcher("Src. Address", 207_bool,  16_bool, snetwork().id(6_be32, 7_be32)) | when("ip"),
            matcher("Src. Port",    237_bool, 128_bool, portRange(74_u32, 75_u32))     | when("tcp"),
            matcher("Dst. Address", 208_bool,  17_bool, snetwork().id(8_be32, 9_be32)) | when("ip"),
            matcher("Dst. Port",    238_bool, 129_bool, portRange(76_u32, 77_u32))     | when("tcp"),
            option("Protocol", 209_bool, negatable("Protocol-Not", 18_bool, ipProtocol(10_u32, "Protocol-Num"))) | when("ip"),
        }),
        section("Packet Mark",      219_bool, {negatable("Packet Mark",      111_bool, sstring().id(40_string) | values(flowMarkPath()))}),
        section("Ingress Priority", 240_bool, {negatable("Ingress Priority", 130_bool, number(93_u32, 63))}),

        scond("ip").on(&notFrameType, createFalsePredicate()).on(&frameType, createEqualPredicate(ipFrame)),
        scond("tcp").on("Protocol-Not", createFalsePredicate()).on("Protocol-Num", createOneOfPredicate(tcpProtocol, udpProtocol)),
    });
}

static SlotList& advancedMatchers() {
    return slotList() | with({
        sgroup("VLAN") | with({
            matcher("VLAN ID",       233_bool, 125_bool, number(64_u32, 4095)),
            matcher("VLAN Priority", 234_bool, 126_bool, number(65_u32, 7)),
            matcher("VLAN Encap",    235_bool, 127_bool, macProtocol(66_u32)),
        }),
        sgroup("802.3") | with({
            matcher("802.3 SAP",     210_bool, 102_bool, hexNumber(27_u32, 255)),
            matcher("802.3 Type",    211_bool, 103_bool, hexNumber(28_u32, 65535)),
        }),
        section("Packet Type", 220_bool, {
            negatable("Packet Type", 112_bool, senum().id(41_u32) | values({"host", "broadcast", "multicast", "otherhost"})),
        }),
        section("Limit", 236_bool, {
            stuple("Rate") | sideBySide | with({
                snumber().id(38_u32)    | def(1),
                snumber().id(71_u32)    | def(1) | values(ratePeriods()),
            }),
            snumber("Burst").id(39_u32) | def(5),
        }),
        section("Time", 239_bool, {
            timeOfDay(79_u32, 80_u32) | unit("        "),
            daysOfWeek(78_u32),
        }),
    });
}

static SlotList& arpMatchers() {
    return slotList() | with({
        section("ARP Opcode",        212_bool, {negatable("ARP Opcode",    104_bool, number(29_u32, 65535) | values({
            {1, "request"},     {2, "reply"},       {3, "request-reverse"}, {4, "reply-reverse"}, {5, "DRARP-request"},
            {6, "DRARP-reply"}, {7, "DRARP-error"}, {8, "InARP-request"},   {9, "InARP-reply"},   {10, "ARP-NAK"}}))}),
        section("ARP Hardware Type", 213_bool, {negatable("Hardware Type", 105_bool, number(30_u32, 65535))}),
        section("ARP Packet Type",   214_bool, {negatable("Packet Type",   106_bool, hexNumber(31_u32, 65535))}),
        sgroup("ARP Addresses") | with({
            matcher("Src. Address", 215_bool, 107_bool, snetwork().id(32_be32, 72_be32)),
            matcher("Dst. Address", 216_bool, 108_bool, snetwork().id(33_be32, 73_be32)),
        }),
        section("ARP Src. MAC Address", 217_bool, {negatable("Src. MAC Address", 109_bool, smacAddress().id(34_raw)),
                                                   macMask(35_raw, "Src. MAC Mask")}),
        section("ARP Dst. MAC Address", 218_bool, {negatable("Dst. MAC Address", 110_bool, smacAddress().id(36_raw)),
                                                   macMask(37_raw, "Dst. MAC Mask")}),
        option("ARP Gratuitous", 241_bool, senum().id(94_bool) | values({"no", "yes"})),
    });
}

static SlotList& stpMatchers() {
    return slotList() | with({
        section("STP Type",           221_bool, {negatable("Type",        113_bool, number(42_u32, 255) | values({{0, "config"}, {128, "tcn"}}))}),
        section("STP Flags",          222_bool, {negatable("Flags",       114_bool, number(43_u32, 255) | values({{1, "topology-change"}, {128, "topology-change-ack"}}))}),
        section("STP Root Address",   224_bool, {negatable("MAC Address", 116_bool, smacAddress().id(46_raw)), macMask(47_raw, "MAC Mask")}),
        section("STP Root Cost",      225_bool, {negatable("Root Cost",   117_bool, snumberRange().id(48_u32, 49_u32))}),
        section("STP Sender Address", 227_bool, {negatable("MAC Address", 119_bool, smacAddress().id(52_raw)), macMask(53_raw, "MAC Mask")}),
        section("STP Port",           228_bool, {negatable("Port",        120_bool, shortRange(54_u32, 55_u32))}),
        sgroup("STP Priorities") | with({
            matcher("Root Priority",   223_bool, 115_bool, shortRange(44_u32, 45_u32)),
            matcher("Sender Priority", 226_bool, 118_bool, shortRange(50_u32, 51_u32)),
        }),
        sgroup("STP Ages") | with({
            matcher("Msg. Age",        229_bool, 121_bool, shortRange(56_u32, 57_u32)),
            matcher("Max. Age",        230_bool, 122_bool, shortRange(58_u32, 59_u32)),
        }),
        sgroup("STP Time") | with({
            matcher("Hello Time",      231_bool, 123_bool, shortRange(60_u32, 61_u32)),
            matcher("Forward Delay",   232_bool, 124_bool, shortRange(62_u32, 63_u32)),
        }),
    });
}

static SDeck& actionDetails(CEnum* chains) {
    using namespace bridgeAction;
    return sdeck() | selectedBy("Action") | with({
        spane(jump),        sstring("Jump Target").id(21_string) | values(chains),
        spane(logPacket),   sstring("Log Prefix").id(22_string)  | optional,
        spane(markPacket),  sstring("Packet Mark").id(67_string) | values(flowMarkPath()),
        spane(srcNat),      smacAddress("To MAC Address").id(68_raw),
        spane(dstNat),      smacAddress("To MAC Address").id(69_raw),
        spane(arpReply),    smacAddress("Src. MAC Address").id(70_raw),
        spane(setPriority), senum("New Priority").id(81_u32)     | values({{0x10001, "from ingress"}}) | otherwise(snumber()),
                            sbool("Passthrough").id(82_bool)     | def(true),
    });
}

SlotList& bridgeRuleMatchers(CEnum* chains, const char* firstChain, ValueList actions, bool outgoing) {
    return slotList() | with({
        stab("General"),    sstring("Chain").id(20_string) | values(chains) | def(firstChain) | width(65),
                            generalMatchers(outgoing),
        stab("Advanced"),   advancedMatchers(),
        stab("ARP"),        arpMatchers(),
        stab("STP"),        stpMatchers(),
        stab("Action"),     senum("Action").id(19_u32) | values(actions),
                            actionDetails(chains),
        stab("Statistics"), sbigDecimal("Bytes").id(10001_u64)   | readOnly | width(60),
                            sbigDecimal("Packets").id(10000_u64) | readOnly | width(60),

        senable(), scomment(),
        sfilter("Chain", chains),
        counterResets(),
    });
}
// clang-format on
