// The switch chip behind the five Ethernet ports: its counters, hosts, VLANs and rules.
#include "demo/data/interfaces.h"

namespace sample {
namespace {

// Describes a switch chip by fixed records and works out its port counters. addSwitch calls four
// functions, which add the sections for the chip with its ports, the hosts, the VLANs and the
// rules. Their rows refer to the chip by the id switch1 and to ports by interface ids, with `cpu`
// as one more port. switchCounters stands apart: it keeps no state and derives each counter from
// the number of packets it is given.
constexpr unsigned switch1 = 1, cpu = 0x1000000;
constexpr Number chip{1}, vlanID{13};
constexpr Numbers ports{11};
constexpr Flag copiesToCpu{2}, redirectsToCpu{3}, mirrors{8};

// clang-format off
void addChip(DemoRouter& router) {
    // Field numbers count per section: 1 is the type of a switch but the chip of a port, and 6 is
    // switchesAllPorts in the one and vlanMode in the other.
    constexpr Number type{1}, mirrorSource{2}, mirrorTarget{5}, vlanMode{6};
    constexpr Flag switchesAllPorts{6};
    enum : unsigned { off, fallback, check, secure };
    router.add({.path = {20, 51}, .name = "switch", .access = Section::editable}, {
        {id(switch1), listedName("switch1"), type(7), mirrorSource(ether2), mirrorTarget(cpu), switchesAllPorts},
    });
    router.add({.path = {20, 55}, .name = "switch port", .access = Section::editable}, {
        {id(ether1), chip(switch1), vlanMode(off)},
        {id(ether2), chip(switch1), vlanMode(check)},
        {id(ether3), chip(switch1), vlanMode(secure)},
        {id(ether4), chip(switch1), vlanMode(fallback)},
        {id(ether5), chip(switch1), vlanMode(fallback)},
        {id(cpu),    chip(switch1), vlanMode(fallback)},
    });
}

void addHosts(DemoRouter& router) {
    constexpr Mac address{12};
    constexpr Number timeout{6};
    constexpr Flag drops{7}, sharesVlans{60};
    // Gives every host the same set of fields. What a row names after `plain` replaces the value
    // from here: a flag named alone is on, and vlanID(10) takes the place of noID.
    const Fields plain{chip(switch1), copiesToCpu(false), redirectsToCpu(false), drops(false), mirrors(false), sharesVlans(false), vlanID(noID)};
    router.add({.path = {20, 52}, .name = "switch host"}, {
        {plain, address("02:00:00:00:10:0A"), ports({ether4, ether5}), copiesToCpu, mirrors, sharesVlans},
        {plain, address("02:00:00:00:10:14"), ports({ether2}), timeout(240), dynamic},
        {plain, address("02:00:00:00:30:01"), ports({ether2}), vlanID(10), redirectsToCpu},
        {plain, address("02:00:00:00:30:66"), ports({ether2}), vlanID(10), drops},
    });
}

void addVlans(DemoRouter& router) {
    constexpr Flag learnsAlone{61};
    router.add({.path = {20, 53}, .name = "switch VLAN"}, {
        {chip(switch1), vlanID(10), ports({ether2, cpu}),              learnsAlone},
        {chip(switch1), vlanID(20), ports({ether3, ether4, ether5}), learnsAlone(false), disabled},
    });
}

void addRules(DemoRouter& router) {
    // A condition has a flag that switches it on and separate fields for what it compares:
    // bySrcMac goes with srcMac and srcMacMask, bySrcPort with firstSrcPort and lastSrcPort. The
    // actions further down are built alike, such as setsVlan with newVlan.
    constexpr Flag bySrcMac{52}, byDstMac{53}, byMacProtocol{48}, byHeader{24}, hasHeader{25}, byVlan{26}, byPriority{9};
    constexpr Mac srcMac{20}, srcMacMask{21}, dstMac{22}, dstMacMask{23};
    constexpr Number macProtocol{49}, priority{10};

    constexpr Flag bySrc{54}, byDst{55}, byProtocol{31}, bySrcPort{35}, byDstPort{38}, byDscp{33};
    constexpr Address src{27}, srcMask{28}, dst{29}, dstMask{30};
    constexpr Number protocol{32}, firstSrcPort{36}, lastSrcPort{37}, firstDstPort{39}, lastDstPort{40}, dscp{34};

    constexpr Flag bySrc6{57}, byDst6{56}, byClass{50}, byFlow{45};
    constexpr Address6 src6{43}, dst6{41};
    constexpr Number src6Length{44}, dst6Length{42}, trafficClass{51}, flow{46};

    constexpr Flag setsPorts{14}, setsVlan{16}, setsPriority{18};
    constexpr Numbers newPorts{15};
    constexpr Number newVlan{17}, newPriority{19};

    // Every flag is given as false, so that an undo can switch it off again (see allOff in matchers.h).
    Fields plain{chip(switch1)};
    // Must run before the rows copy `plain`. A new condition or action needs its flag in this list
    // too.
    for (Flag flag : {bySrcMac, byDstMac, byMacProtocol, byHeader, byVlan, byPriority, bySrc, byDst, byProtocol, bySrcPort, byDstPort, byDscp,
                      bySrc6, byDst6, byClass, byFlow, copiesToCpu, redirectsToCpu, mirrors, setsPorts, setsVlan, setsPriority})
        flag.set(plain, false);

    router.add({.path = {20, 54}, .name = "switch rule"}, {
        {plain, ports({ether2}), bySrcMac, srcMac("02:00:00:00:30:00"), srcMacMask("FF:FF:FF:FF:FF:00"),
         byHeader, hasHeader, byVlan, vlanID(10), byPriority, priority(1), redirectsToCpu, mirrors},
        {plain, ports({ether2, ether3}), byDstMac, dstMac("02:00:00:00:10:0A"), dstMacMask("FF:FF:FF:FF:FF:FF"), byMacProtocol, macProtocol(0x800),
         bySrc, src("192.0.2.64"), srcMask("255.255.255.224"), byDst, dst("192.0.2.10"), dstMask("255.255.255.255"),
         byProtocol, protocol(17), bySrcPort, firstSrcPort(1024), lastSrcPort(65535), byDstPort, firstDstPort(5060), lastDstPort(5061),
         byDscp, dscp(46), setsVlan, newVlan(20), setsPriority, newPriority(6)},
        {plain, ports({ether3}), byMacProtocol, macProtocol(0x86dd), bySrc6, src6("2001:db8:1::"), src6Length(48),
         byDst6, dst6("2001:db8:2::"), dst6Length(64), byClass, trafficClass(184), byFlow, flow(1000),
         copiesToCpu, setsPorts, newPorts({0, ether4}), disabled},
    });
}
// clang-format on

} // namespace

Fields iface::switchCounters(unsigned long long packets) {
    // A counter's field, and how far it gets while a million packets arrive.
    struct Share {
        unsigned field, count;
    };
    // clang-format off
    static constexpr Share shares[] = {
        // Received: packets and bytes; by size; broadcast, pause and multicast; errors
        {1144, 1000000}, {1116, 900000000},
        {1107, 150000}, {1108, 120000}, {1109, 60000}, {1110, 50000}, {1111, 80000}, {1112, 530000}, {1113, 10000}, {1114, 0},
        {1100, 9000}, {1101, 40}, {1102, 14000},
        {1103, 9}, {1104, 0}, {1105, 0}, {1106, 0}, {1115, 0}, {1145, 40}, {1146, 0}, {1147, 0}, {1148, 0}, {1149, 0}, {1150, 0}, {1151, 20},
        // Sent: the same
        {1152, 500000}, {1129, 150000000},
        {1121, 240000}, {1122, 110000}, {1123, 45000}, {1124, 25000}, {1125, 20000}, {1126, 58000}, {1127, 2000}, {1128, 0},
        {1117, 3000}, {1118, 25}, {1119, 5000},
        {1120, 0}, {1130, 0}, {1131, 0}, {1132, 0}, {1133, 0}, {1134, 0}, {1135, 0}, {1136, 0},
        {1153, 0}, {1154, 40}, {1155, 0}, {1156, 0}, {1157, 0}, {1158, 25}, {1159, 0}, {1160, 0},
    };
    // clang-format on
    Fields counters;
    // Dividing by 1000 first keeps the product within 64 bits; with the largest count, it would
    // otherwise overflow from about 20 billion packets on. The price is that counters move once
    // per 1000 packets: 2500999 packets count as 2500 * 530000 / 1000 = 1325000 for field 1112.
    for (const Share& share : shares) counters.setU64(share.field, packets / 1000 * share.count / 1000);
    return counters;
}

void addSwitch(DemoRouter& router) {
    for (auto add : {addChip, addHosts, addVlans, addRules}) add(router);
}

} // namespace sample
