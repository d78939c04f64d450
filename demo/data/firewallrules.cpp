// The firewall's three lists of rules. Between them they use every test and most actions.
#include "demo/data/firewall.h"
#include "demo/data/matchers.h"
#include "demo/data/rules.h"

namespace sample::firewall {
namespace {

// clang-format off
constexpr Number action{40};
// A name without a number is one more than the name before it, so a new one must not go into the
// middle of a run: reject is 11, same 24, markRouting 36.
enum : unsigned { accept, jump, leave, log, passthrough, listSource, listDestination, drop = 10, reject, tarpit,
                  srcNat = 20, masquerade, dstNat, redirect, same,
                  markPacket = 30, markConnection, changeMss, changeDscp, changeTtl = 35, markRouting, setPriority };

constexpr Matcher bySrc{418, 200}, byDst{419, 202}, byProtocol{404, 22}, bySrcPort{439, 215}, byDstPort{440, 216}, byAnyPort{441, 217},
                  byIn{400, 25}, byOut{401, 26}, byPacketMark{410, 29}, byConnectionMark{411, 31}, byRoutingMark{434, 212},
                  byRoutingTable{450, 224}, bySrcList{435, 213}, byDstList{436, 214};
constexpr Network src{{50}, {51}}, dst{{52}, {53}}; // the first and the last address
constexpr Numbers srcPorts{98}, dstPorts{99}, anyPorts{100};
constexpr Number protocol{11}, in{1}, out{2};
constexpr Option<unsigned> state{417, {19}};
// These are the states that rules test, where established is 2. In the list of connections
// established is a TCP state and has the number 3.
enum : unsigned { fresh = 1, established, related, broken };

// allOff comes first and switches off the tests numbered 400 to 450; the fields listed after
// rule() switch on those that the rule uses. So rule() must lead each entry, and a test outside
// that range needs its own off value.
Fields rule(const char* itsChain, unsigned itsAction) {
    constexpr unsigned firstMatcher = 400, lastMatcher = 450;
    return {allOff(firstMatcher, lastMatcher), chain(itsChain), action(itsAction)};
}
Fields speaking(unsigned itsProtocol) { return byProtocol.is(protocol(itsProtocol)); }
// ranges holds pairs of first and last port, so a single port is written twice: {22, 22, 8291,
// 8291} is two ports, {3478, 3479} one range of two. The protocol goes along because a port test
// needs a protocol that has ports.
Fields toPorts(unsigned itsProtocol, const vector<unsigned>& ranges) { return {speaking(itsProtocol), byDstPort.is(dstPorts(ranges))}; }
Fields fromGuests() { return bySrc.is(src("10.10.0.0", "10.10.255.255")); }

// A ping above the rate doesn't match, so the accept rule passes it by and the rules below decide.
// perSeconds takes a count and the seconds it is spread over: (50, 1) here, (30, minute) in
// floods().
Fields fewPings() {
    constexpr Matcher byType{408, 27};
    constexpr Number type{12}, burst{18};
    constexpr Range code{{13}, {96}};
    constexpr Both<unsigned> perSeconds{{16}, {17}};
    constexpr Flag isLimited{416};
    constexpr unsigned echoRequest = 8;
    return {speaking(icmp), byType.is({type(echoRequest), code(0, 3)}), isLimited, perSeconds(50, 1), burst(10)};
}

// Each low port that a source tries weighs 4 and each high one 2, against a limit of 25: six low
// ports give 24, the seventh makes 28. SYN without ACK restricts the test to packets that open a
// connection.
Fields portScans() {
    constexpr Flag detects{423}, byFlags{407}, flagsInverted{211};
    constexpr Number weight{65}, delay{66}, lowPort{67}, highPort{68}, flagsSet{86}, flagsClear{87};
    constexpr unsigned syn = 1 << 1, ack = 1 << 4;
    // flagsInverted is 211, outside the range that rule() switches off, so its false is written
    // out.
    return {speaking(tcp), detects, weight(25), delay(250), lowPort(4), highPort(2), byFlags, flagsSet(syn), flagsClear(ack), flagsInverted(false)};
}

Fields floods() {
    constexpr Matcher byCount{415, 42};
    // The mask makes one count for all hosts that share the first three bytes of their address, so
    // up to 256 hosts have the 200 connections between them.
    constexpr Number count{43}, burst{55}, limitBy{56}, expiry{59};
    constexpr Address perNetwork{44};
    constexpr Both<unsigned> perSeconds{{54}, {57}};
    constexpr Flag byDestination{420};
    constexpr unsigned srcAddress = 4;
    return {speaking(tcp), byCount.is({count(200), perNetwork("255.255.255.0")}),
            byDestination, perSeconds(30, minute), burst(15), limitBy(srcAddress), expiry(6000)};
}

Fields officeHours() {
    constexpr Flag byTime{421};
    constexpr Range hours{{62}, {63}};
    constexpr Number days{61};
    // One bit a day, with Sunday in bit 0: bits 1 to 5 are set, and Saturday's bit 6 is clear.
    constexpr unsigned mondayToFriday = 0b0111110;
    return {byTime, hours(8 * hour, 18 * hour), days(mondayToFriday)};
}

Fields fileSharing() {
    constexpr Matcher byP2p{413, 35};
    constexpr Number p2p{36};
    constexpr unsigned all = 255;
    return byP2p.is(p2p(all));
}

Fields oddPackets() {
    constexpr Matcher bySrcType{426, 204}, byDstType{427, 205};
    constexpr Number srcTypes{73}, dstTypes{74}, ttlTest{122}, ttl{123}, hotspotSet{94}, hotspotClear{95};
    constexpr Option<unsigned> ipOptions{425, {72}};
    constexpr Option<bool> isFragment{438, {97}};
    constexpr Flag byTtl{448}, byHotspot{437};
    constexpr unsigned unicast = 1 << 1, broadcast = 1 << 3, multicast = 1 << 5, looseSourceRouting = 2, lessThan = 2,
                       fromClient = 1 << 0, authorized = 1 << 1;
    // All tests of a rule must hold at once. Within one test the bits are alternatives: broadcast
    // | multicast is 8 | 32 = 40 and accepts either type.
    return {bySrcType.isNot(srcTypes(unicast)), byDstType.is(dstTypes(broadcast | multicast)), ipOptions(looseSourceRouting), isFragment(true),
            byTtl, ttlTest(lessThan), ttl(3), byHotspot, hotspotSet(fromClient), hotspotClear(authorized)};
}

Fields samplesOfOneHost() {
    constexpr Matcher byMac{409, 28}, byInPort{432, 209}, byOutPort{433, 210}, byContent{412, 32}, bySize{431, 208}, byNth{424, 203};
    constexpr Mac mac{15};
    constexpr Number inPort{84}, outPort{85}, every{69}, packet{71};
    constexpr Text content{34};
    constexpr Range size{{80}, {81}};
    constexpr Option<unsigned> percent{422, {64}};
    return {byMac.is(mac("02:00:00:00:10:14")), byInPort.is(inPort(ether2)), byOutPort.isNot(outPort(wlan1)), byContent.is(content("invoice")),
            bySize.is(size(200, 1500)), byNth.is({every(10), packet(1)}), percent(25)};
}

// byAnyPort accepts the port at either end, so both directions of a call match. The pattern is
// given by its id in the layer 7 list, which addPatterns must keep equal to sipPattern.
Fields calls() {
    constexpr Matcher byType{429, 207}, byPattern{443, 219}, byDscp{442, 218}, byPriority{444, 220};
    constexpr Text type{77};
    constexpr Number pattern{113}, dscp{105}, priority{114};
    return {speaking(udp), byAnyPort.is(anyPorts({5060, 5061})), byType.is(type("sip")), byPattern.is(pattern(sipPattern)),
            byDscp.isNot(dscp(8)), byPriority.isNot(priority(1))};
}

Fields downloads() {
    constexpr Flag byBytes{430};
    constexpr Matcher byRate{449, 223};
    constexpr Range bytes{{78}, {79}}, rate{{124}, {125}};
    // These are source ports because a download's data comes from the server. The upper end 0
    // means no limit, so the test holds from 5000000 bytes on.
    return {speaking(tcp), bySrcPort.is(srcPorts({80, 80, 443, 443})), byBytes, bytes(5000000, 0), byRate.is(rate(200000, 100000000))};
}

// A hash splits the traffic in two, and remainder 1 matches. It takes only the two addresses, so
// all connections between the same two hosts fall on the same side and use the same provider.
Fields everyOtherConnection() {
    constexpr Matcher byClassifier{447, 222};
    constexpr Number hashed{119};
    constexpr Both<unsigned> share{{120}, {121}};
    constexpr unsigned bothAddresses = 3;
    return byClassifier.is({hashed(bothAddresses), share(2, 1)});
}

void addRules(DemoRouter& router, const Path& path, const char* name, std::initializer_list<Fields> rules) {
    constexpr BigNumber bytes{10000}, packets{10001};
    // The section is ordered because rules are tried from the top, and the first that decides ends
    // the search.
    addCounting(router, {.path = path, .name = name, .kind = Section::ordered}, {bytesAndPackets(bytes, packets)}, rules);
}

} // namespace

void addFilterRules(DemoRouter& router) {
    constexpr Text logPrefix{45};
    constexpr Number timeout{93}, rejectWith{1010};
    constexpr unsigned adminProhibited = 8;
    // The drop of all else from ether1 has to follow the accept rules. listSource only notes the
    // sender, and the packet goes on down the list. A guest's packet jumps from forward to guests,
    // whose rules are tried in turn; leave returns it to forward.
    addRules(router, filterPath, "filter rule", {
        {rule("input", accept),     state(established), comment("answers to the router")},
        {rule("input", accept),     fewPings()},
        {rule("input", accept),     toPorts(tcp, {22, 22, 8291, 8291}), bySrcList.is(srcList("admins"))},
        {rule("input", listSource), portScans(), byIn.is(in(ether1)), targetList("scanners"), timeout(day)},
        {rule("input", tarpit),     floods(), disabled},
        {rule("input", drop),       byIn.is(in(ether1)), bySrc.isNot(src("198.51.100.0", "198.51.100.255")), comment("all else from outside")},
        {rule("forward", drop),     state(broken)},
        {rule("forward", drop),     oddPackets()},
        {rule("forward", log),      samplesOfOneHost(), logPrefix("sample"), disabled},
        {rule("forward", jump),     fromGuests(), byIn.is(in(vlan10)), jumpTarget("guests")},
        {rule("guests", reject),    byDst.is(dst("192.0.2.0", "192.0.2.255")), byOut.is(out(bridge1)), rejectWith(adminProhibited),
                                    comment("guests stay out of the office")},
        {rule("guests", drop),      fileSharing(), officeHours()},
        {rule("guests", leave),     byDstList.isNot(dstList("scanners"))},
    });
}

void addNatRules(DemoRouter& router) {
    // The lists reuse numbers for their actions' fields: 1006 is changesAddress here but ttlAction
    // for mangle rules, and 1010 is rejectWith in the filter but newPriority there. Such a
    // constant fits only its own list.
    constexpr Flag changesAddress{1006}, changesPort{1007}, notByDst{1005};
    constexpr Network newAddress{{1000}, {1001}};
    constexpr Range newPort{{1002}, {1003}};
    const Fields toUs = byDst.is(dst("203.0.113.7", "203.0.113.7"));
    addRules(router, natPath, "nat rule", {
        {rule("srcnat", masquerade), byOut.is(out(ether1)), comment("to the provider")},
        {rule("srcnat", srcNat),     byOut.is(out(lte1)), byRoutingMark.is(routingMark("provider2")),
                                     changesAddress, newAddress("10.64.0.2", "10.64.0.2")},
        {rule("srcnat", same),       fromGuests(), changesAddress, newAddress("203.0.113.8", "203.0.113.11"), notByDst, disabled},
        {rule("dstnat", dstNat),     toUs, toPorts(tcp, {443, 443}), changesAddress, newAddress("192.0.2.10", "192.0.2.10"),
                                     changesPort, newPort(8443, 8443), comment("web server")},
        {rule("dstnat", redirect),   fromGuests(), toPorts(tcp, {80, 80}), changesPort, newPort(8080, 8080)},
        {rule("dstnat", dstNat),     toUs, toPorts(udp, {3478, 3479}), changesAddress, newAddress("192.0.2.101", "192.0.2.101"), dynamic},
    });
}

void addMangleRules(DemoRouter& router) {
    constexpr Matcher byMss{428, 206};
    constexpr Range mss{{75}, {76}};
    constexpr Number newMss{1003}, newDscp{1011}, ttlAction{1006}, newTtl{1007}, newPriority{1010};
    constexpr Flag passesOn{1009};
    constexpr unsigned clamped = 65535, increment = 1, fromDscp = 65536;
    // The connection is marked before the packet: a call's first packet gets the connection mark,
    // passes on, and the next rule marks it voice. Later packets are no longer fresh but still
    // match by their connection's mark. In postrouting the packet mark leads to DSCP 46.
    addRules(router, manglePath, "mangle rule", {
        {rule("prerouting", markConnection), calls(), state(fresh), newConnectionMark("voice"), passesOn, comment("telephones")},
        {rule("prerouting", markPacket),     byConnectionMark.is(connectionMark("voice")), newPacketMark("voice"), passesOn(false)},
        {rule("prerouting", markRouting),    fromGuests(), everyOtherConnection(), newRoutingMark("provider2"), passesOn},
        {rule("forward", markPacket),        downloads(), newPacketMark("bulk"), passesOn(false)},
        {rule("forward", changeMss),         speaking(tcp), byOut.is(out(gre1)), byMss.is(mss(1437, 65535)), newMss(clamped), passesOn},
        {rule("postrouting", changeDscp),    byPacketMark.is(packetMark("voice")), newDscp(46), passesOn},
        {rule("postrouting", setPriority),   byOut.is(out(wlan1)), newPriority(fromDscp), passesOn},
        {rule("postrouting", changeTtl),     byRoutingTable.is(routingTable("provider2")), ttlAction(increment), newTtl(1), passesOn},
    });
}
// clang-format on

} // namespace sample::firewall
