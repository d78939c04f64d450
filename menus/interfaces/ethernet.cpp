// The router's Ethernet ports. On a board with a switch chip they have more settings and more counters.
#include "api/login/boards.h"
#include "gen/menu.h"
#include "menus/interfaces/kinds.h"
#include "menus/shared/interfaces.h"

static constexpr int ethernetIcon = 2239;
enum : unsigned { blinkCommand = 2, resetAddressCommand = 8, resetCountersCommand = 1001 };

Predicate* hasSwitchChip() {
    return createAnyPredicate(
        {createBoardPredicate(boards::withSwitchChip), createDaughterPredicate(boards::switchCard)});
}

// clang-format off
static SEnum& bandwidth(const char* name, nv::u32_id kilobits) {
    return senum(name).id(kilobits) | otherwise(snumber()) | byValue | width(50) | values({
        {0, "unlimited"}, {64, "64k"}, {128, "128k"}, {256, "256k"}, {512, "512k"},
        {1000, "1M"}, {2000, "2M"}, {4000, "4M"}, {5000, "5M"}, {8000, "8M"}, {10000, "10M"}});
}

static SBigNumber& counter(const char* name, nv::u64_id field) {
    return sbigNumber(name).id(field) | readOnly | when("qbswitch");
}

static STuple& counters(const char* name, nv::u64_id sent, nv::u64_id received) {
    return stuple(name) | readOnly | when("qbswitch") | with({counter(nullptr, sent), counter(nullptr, received)});
}

static SlotList& switchCounters() {
    return slotList() | with({
        stab("Overall Stats") | when("qbswitch"),
        counters("Tx/Rx Packets",   1152_u64, 1144_u64),
        counters("Tx/Rx Bytes",     1129_u64, 1116_u64),
        counters("Tx/Rx 64",        1121_u64, 1107_u64),
        counters("Tx/Rx 65-127",    1122_u64, 1108_u64),
        counters("Tx/Rx 128-255",   1123_u64, 1109_u64),
        counters("Tx/Rx 256-511",   1124_u64, 1110_u64),
        counters("Tx/Rx 512-1023",  1125_u64, 1111_u64),
        counters("Tx/Rx 1024-1518", 1126_u64, 1112_u64),
        counters("Tx/Rx 1519-max",  1127_u64, 1113_u64),
        counters("Tx/Rx Too Long",  1128_u64, 1114_u64),

        stab("Rx Stats") | when("qbswitch"),
        counter("Broadcast",     1100_u64),
        counter("Pause",         1101_u64),
        counter("Multicast",     1102_u64),
        counter("FCS Error",     1103_u64),
        counter("Align Error",   1104_u64),
        counter("Too Short",     1105_u64),
        counter("Fragment",      1106_u64),
        counter("Overflow",      1115_u64),
        counter("Control",       1145_u64),
        counter("Unknown Op",    1146_u64),
        counter("Length Error",  1147_u64),
        counter("Code Error",    1148_u64),
        counter("Carrier Error", 1149_u64),
        counter("Jabber",        1150_u64),
        counter("Drop",          1151_u64),

        stab("Tx Stats") | when("qbswitch"),
        counter("Broadcast",           1117_u64),
        counter("Pause",               1118_u64),
        counter("Multicast",           1119_u64),
        counter("Underrun",            1120_u64),
        counter("Collision",           1130_u64),
        counter("Excessive Collision", 1131_u64),
        counter("Multiple Collision",  1132_u64),
        counter("Single Collision",    1133_u64),
        counter("Excessive Deferred",  1134_u64),
        counter("Deferred",            1135_u64),
        counter("Late Collision",      1136_u64),
        counter("Total Collision",     1153_u64),
        counter("Pause Honorred",      1154_u64),
        counter("Drop",                1155_u64),
        counter("Jabber",              1156_u64),
        counter("FCS Error",           1157_u64),
        counter("Control",             1158_u64),
        counter("Too Short",           1159_u64),
        counter("Fragment",            1160_u64),
    });
}

CMap& ethernetKind() {
    return interfaceKind("Ethernet", iface::ethernet) | noAdd | icon(ethernetIcon) | with({
        mtu(1500)                               | width(50),
        snumber("Max L2 MTU").id(0x10067_u32)   | readOnly | optional,
        smacAddress("MAC Address").id(1001_raw) | readOnly,
        senum("ARP").id(1002_u32)               | values(arpsEnum),
        sseparator()                            | when("qbswitch"),
        senum("Master Port").id(1016_u32)       | values(defenum(interfacesOfKind(iface::ethernet), 0, "none")) | when("qbswitch") | width(60),
        stuple("Bandwidth (Rx/Tx)")             | sideBySide | when("qbswitch") | with({
            bandwidth("Rx Bandwidth", 1017_u32),
            bandwidth("Tx Bandwidth", 1018_u32),
        }),
        snumber("Switch").id(1019_u32)          | readOnly | optional | def(-1) | when("qbswitch") | width(40),
        senum("PoE Out").id(1023_u32)           | values({"off", "auto", "on"}) | when("poe"),

        stab("Ethernet"),
        senum("Speed").id(1010_u32) | values({"10Mbps", "100Mbps", "1Gbps"}) | radio,
        sseparator(),
        sbool("Auto Negotiation").id(1011_bool),
        sbool("Full Duplex").id(1012_bool),

        stab("Status"),
        senum("Auto Negotiation").id(1101_u32) | readOnly | values({"incomplete", "done", "no-negotiation", "failed", "restarted", "disabled", "not supported"}),
        senum("Rate").id(1102_u32)             | readOnly | values({"unknown", "10Mbps", "100Mbps", "1Gbps", "2.5Gbps", "10Gbps"}),
        sbool("Full Duplex").id(1103_bool)     | readOnly,

        switchCounters(),

        sbutton(),
        sdoit("Blink")             | command(blinkCommand)         | menuEntry,
        sdoit("Reset MAC Address") | command(resetAddressCommand)  | menuEntry,
        sdoit("Reset Counters")    | command(resetCountersCommand) | menuEntry | when("qbswitch"),
        sstatusBar() | with({senum().id(1100_u32) | values({"unknown", "link ok", "no link"})}),

        scond("qbswitch").on(hasSwitchChip())                 | omitUnless,
        scond("poe").on(createBoardPredicate(boards::withPoE)) | omitUnless,
    });
}
// clang-format on
