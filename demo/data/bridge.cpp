// The bridge: its ports and spanning tree, the hosts that it has learned, and its rules.
#include "demo/data/interfaces.h"
#include "demo/data/matchers.h"
#include "demo/data/rules.h"

namespace sample {
namespace {

// The spanning tree. Its root is the servers' switch, behind bonding1.

constexpr const char* rootAddress = "02:00:00:00:10:01";
// Lower than the 0x8000 of bridge1, and the spanning tree elects the lowest priority, which is why
// the switch and not bridge1 is the root.
constexpr unsigned rootPriority = 0x1000;

constexpr Number pathCost{1}, portInterface{3}, portBridge{4}, role{200};
enum : unsigned { disabledPort, rootPort, designatedPort };

// clang-format off
void reportPort(Section& interfaces, unsigned number, nv::message& port) {
    constexpr Number portNumber{207}, status{208}, rootPathCost{214};
    constexpr Flag edge{201}, pointToPoint{202}, sendsRstp{203}, learning{204}, forwarding{205}, externalFdb{206}, discoversEdge{213};
    constexpr Number designatedPriority{0x10017}, designatedNumber{0x10019}, designatedCost{0x1001a};
    constexpr Mac designatedAddress{0x10018};

    const unsigned interface = portInterface.of(port);
    // get is called without an uptime; passing one would start the circle that addPorts describes.
    const bool works = !disabled.of(port) && iface::running.of(interfaces.get(interface).fields);
    const bool leadsToRoot = works && interface == bonding1;
    port.merge(Fields{status(1), portNumber(number), role(leadsToRoot ? rootPort : works ? designatedPort : disabledPort),
                      invalid(!works), edge(works && !leadsToRoot), discoversEdge, pointToPoint(leadsToRoot), externalFdb(interface == wlan1),
                      sendsRstp(works), learning(works), forwarding(works)});
    // The root is the direct neighbour and offers a cost of 0, so the whole cost of the path is
    // that of this port, 4 for bonding1.
    if (leadsToRoot)
        port.merge(Fields{designatedPriority(rootPriority), designatedAddress(rootAddress), designatedNumber(24), designatedCost(0),
                          rootPathCost(pathCost.of(port))});
}

void reportBridge(Section& ports, unsigned number, nv::message& bridge) {
    constexpr Number priority{2}, status{200}, priorityOfRoot{204}, rootPathCost{205}, portCount{206}, designatedCount{207}, portToRoot{208};
    constexpr Flag isRoot{202};
    constexpr Mac address{1001}, addressOfRoot{203};

    // Starts as if the bridge were the root itself: own priority, own address, no cost. The two
    // counts must be set to 0 here, because the loop reads them back from the message to add to
    // them.
    bridge.merge(Fields{status(1), isRoot, priorityOfRoot(priority.of(bridge)), addressOfRoot(address.of(bridge)),
                        rootPathCost(0), portToRoot(0), portCount(0), designatedCount(0)});
    // Relies on the roles that reportPort puts into the ports. If all four sample ports work, the
    // counts become 4 and 3, and the port of bonding1 replaces the assumed root with the switch,
    // at cost 4.
    ports.visit(noID, 0, [&](unsigned, const nv::message& port) {
        if (portBridge.of(port) != number) return true;
        portCount.set(bridge, portCount.of(bridge) + 1);
        designatedCount.set(bridge, designatedCount.of(bridge) + (role.of(port) == designatedPort));
        if (role.of(port) == rootPort)
            bridge.merge(Fields{isRoot(false), priorityOfRoot(rootPriority), addressOfRoot(rootAddress),
                                rootPathCost(pathCost.of(port)), portToRoot(portInterface.of(port))});
        return true;
    });
}

void addInterface(DemoRouter& router) {
    constexpr Number priority{2}, ageingTime{4}, forwardDelay{5}, maxMessageAge{8}, protocol{100}, holdCount{103};
    constexpr Flag automaticAddress{101};
    constexpr Mac adminAddress{102};
    // The times keep the spanning tree's rule that twice the forward delay less one second is at
    // least the maximum age: 2 * (15 - 1) = 28 against 20.
    iface::add(router, {{iface::create(bridge1, "bridge1", iface::bridge), automaticAddress(false), adminAddress(iface::addressOf(bridge1)),
                         protocol(2), priority(0x8000), maxMessageAge(20), forwardDelay(15), holdCount(6), ageingTime(300)}});
}

void addPorts(DemoRouter& router) {
    constexpr Number priority{2}, edge{10}, pointToPoint{11}, externalFdb{12}, horizon{13};
    // These come first in a row, so that a later field can replace one of them: bonding1 ends with
    // priority 0x40 and cost 4 in place of 0x80 and 10.
    const Fields usual{portBridge(bridge1), priority(0x80), pathCost(10), edge(0), pointToPoint(0), externalFdb(0)};
    Section& interfaces = iface::listIn(router);
    const auto report = [&interfaces](unsigned number, nv::message& port, unsigned) { reportPort(interfaces, number, port); };
    Section& ports = router.add({.path = {16, 2}, .name = "bridge port", .update = report}, {
        {portInterface(ether2),   usual, edge(1)},
        {portInterface(ether3),   usual, comment("meeting room")},
        {portInterface(bonding1), usual, priority(0x40), pathCost(4), edge(2), pointToPoint(1)},
        {portInterface(wlan1),    usual, pathCost(100), horizon(1), externalFdb(1)},
    });
    // A bridge's report reads its ports, and a port's report reads its interface. The port does so with an
    // uptime of 0, for which no bridge is reported: otherwise the two would call each other for ever.
    interfaces.update = [&ports, moveTraffic = interfaces.update](unsigned number, nv::message& object, unsigned uptime) {
        // The update that the list had before is copied before this one takes its place, and runs
        // first. Without this call it would be lost.
        moveTraffic(number, object, uptime);
        if (uptime != 0 && iface::kind.of(object) == iface::bridge) reportBridge(ports, number, object);
    };
}

void addSettings(DemoRouter& router) {
    constexpr Flag usesFirewall{1}, forVlans{2}, forPppoe{3};
    router.add({.path = {16, 4}, .name = "bridge settings", .kind = Section::item}, {{usesFirewall, forVlans, forPppoe(false)}});
}

void addHosts(DemoRouter& router) {
    // static, because the lambda age captures nothing and yet calls heard.set.
    static constexpr Number interface{1}, heard{3}, bridge{5}, origin{6};
    constexpr Mac address{2};
    enum : unsigned { local, learned, external = 10 };
    const auto age = [](unsigned number, nv::message& host, unsigned uptime) { heard.set(host, iface::lastHeard(number, uptime)); };
    router.add({.path = {16, 3}, .name = "bridge host", .access = Section::readOnly, .update = age}, {
        {address(iface::addressOf(ether2)), interface(ether2),   bridge(bridge1), origin(local)},
        {address(rootAddress),              interface(bonding1), bridge(bridge1), origin(learned)},
        {address("02:00:00:00:10:0A"),      interface(bonding1), bridge(bridge1), origin(learned)},
        {address("02:00:00:00:10:14"),      interface(ether2),   bridge(bridge1), origin(learned)},
        {address("02:00:00:00:20:01"),      interface(wlan1),    bridge(bridge1), origin(external)},
    });
}

// Rules

constexpr Text chain{20}, jumpTarget{21};
constexpr Number action{19}, inInterface{1}, outInterface{2}, macProtocol{5};
constexpr Both<MacBytes> srcMac{{3}, {25}}, dstMac{{4}, {26}};
// The first number of each matcher, here and in the functions below, lies between 200 and 241, the
// range that rule switches off; a matcher outside it would escape that.
constexpr Matcher byInInterface{205, 14}, byOutInterface{206, 15}, bySrcMac{202, 11}, byDstMac{203, 12}, byMacProtocol{204, 13};
constexpr const char *wholeMac = "FF:FF:FF:FF:FF:FF", *makersPart = "FF:FF:FF:00:00:00";
enum : unsigned { accept, passthrough, drop, jump, leave, log, markPacket, srcNat, dstNat, redirect, arpReply, setPriority };
enum : unsigned { ip = 0x800, arp = 0x806, vlan = 0x8100 };

Fields rule(const char* itsChain, unsigned itsAction) {
    // Switches off all matchers, so that a row names only those it uses. rule must therefore come
    // first in a row, before the matchers that switch themselves on.
    constexpr unsigned firstMatcher = 200, lastMatcher = 241;
    return {allOff(firstMatcher, lastMatcher), chain(itsChain), action(itsAction)};
}

Fields callsOfTelephones() {
    constexpr Matcher byInBridge{200, 100}, byOutBridge{201, 101}, bySrc{207, 16}, byDst{208, 17}, bySrcPort{237, 128}, byDstPort{238, 129},
                      byProtocol{209, 18};
    constexpr Number inBridge{23}, outBridge{24}, protocol{10};
    constexpr Both<Ip> src{{6}, {7}}, dst{{8}, {9}};
    constexpr Range srcPort{{74}, {75}}, dstPort{{76}, {77}};
    return {byInBridge.is(inBridge(bridge1)), byOutBridge.is(outBridge(bridge1)), byMacProtocol.is(macProtocol(ip)),
            bySrc.is(src("192.0.2.64", "255.255.255.224")), byDst.isNot(dst("10.10.0.0", "255.255.0.0")),
            byProtocol.is(protocol(17)), bySrcPort.is(srcPort(1024, 65535)), byDstPort.is(dstPort(5060, 5061))};
}

Fields taggedVoice() {
    constexpr Matcher byMark{219, 111}, byIngress{240, 130}, byVlan{233, 125}, byPriority{234, 126}, byContent{235, 127};
    constexpr Text mark{40};
    constexpr Number ingress{93}, vlanID{64}, priority{65}, content{66};
    // The frame itself has the type of a VLAN tag, 0x8100, so the type of what it carries, IP,
    // needs a test of its own. The mark is spelt as in newMark of the telephones' rule.
    return {byMacProtocol.is(macProtocol(vlan)), byMark.is(mark("voice")), byIngress.isNot(ingress(6)),
            byVlan.is(vlanID(10)), byPriority.isNot(priority(7)), byContent.is(content(ip))};
}

Fields oldBroadcastsAtWork() {
    constexpr Matcher bySap{210, 102}, byType{211, 103}, byPacketType{220, 112};
    constexpr Flag limited{236}, timed{239};
    constexpr Number sap{27}, type{28}, packetType{41}, rate{38}, period{71}, burst{39}, days{78};
    constexpr Range time{{79}, {80}};
    // Bit 0 is Sunday and bit 6 Saturday; both are clear, and bits 1 to 5 are set.
    constexpr unsigned mondayToFriday = 0b0111110;
    // limited and timed switch on tests that have no Matcher, so their values follow as plain
    // fields. The hours are seconds since midnight, 28800 to 64800.
    return {bySap.is(sap(0xaa)), byType.is(type(0x809b)), byPacketType.is(packetType(1)),
            limited, rate(10), period(60), burst(3), timed, time(8 * 3600, 18 * 3600), days(mondayToFriday)};
}

Fields falseGateway() {
    constexpr Matcher byOpcode{212, 104}, byHardware{213, 105}, byType{214, 106}, bySrc{215, 107}, byDst{216, 108},
                      bySender{217, 109}, byTarget{218, 110};
    constexpr Number opcode{29}, hardware{30}, type{31};
    constexpr Both<Ip> src{{32}, {72}}, dst{{33}, {73}};
    constexpr Both<MacBytes> sender{{34}, {35}}, target{{36}, {37}};
    constexpr Flag byGratuitous{241}, gratuitous{94};
    return {byMacProtocol.is(macProtocol(arp)), byOpcode.is(opcode(2)), byHardware.is(hardware(1)), byType.is(type(ip)),
            bySrc.is(src("192.0.2.1", "255.255.255.255")), byDst.is(dst("192.0.2.0", "255.255.255.0")),
            bySender.isNot(sender(iface::addressOf(bridge1), wholeMac)), byTarget.is(target("02:00:00:00:00:00", makersPart)),
            byGratuitous, gratuitous};
}

Fields falseRoot() {
    constexpr Matcher byType{221, 113}, byFlags{222, 114}, byRootPriority{223, 115}, byRoot{224, 116}, byCost{225, 117},
                      bySenderPriority{226, 118}, bySender{227, 119}, byPort{228, 120}, byAge{229, 121}, byMaxAge{230, 122},
                      byHello{231, 123}, byDelay{232, 124};
    constexpr Number type{42}, flags{43};
    constexpr Both<MacBytes> root{{46}, {47}}, sender{{52}, {53}};
    // In this function rootPriority is a range that hides the constant of the same name.
    constexpr Range rootPriority{{44}, {45}}, cost{{48}, {49}}, senderPriority{{50}, {51}}, port{{54}, {55}}, age{{56}, {57}},
                    maxAge{{58}, {59}}, hello{{60}, {61}}, delay{{62}, {63}};
    // Matches configuration messages to the spanning tree's group address that name another root.
    // The range of root priorities ends at 4096, the real root's 0x1000, because a higher number
    // couldn't win the election.
    return {byDstMac.is(dstMac("01:80:C2:00:00:00", wholeMac)), byType.is(type(0)), byFlags.isNot(flags(128)),
            byRoot.isNot(root(rootAddress, wholeMac)), bySender.isNot(sender("02:00:00:00:00:00", makersPart)),
            byRootPriority.is(rootPriority(0, 4096)), bySenderPriority.is(senderPriority(0, 32768)),
            byCost.is(cost(0, 100)), byPort.is(port(1, 48)), byAge.is(age(0, 5)), byMaxAge.is(maxAge(6, 40)),
            byHello.is(hello(1, 10)), byDelay.is(delay(4, 30))};
}

void addRules(DemoRouter& router) {
    constexpr Text logPrefix{22}, newMark{67};
    constexpr Number newPriority{81};
    constexpr Flag passesOn{82};
    constexpr Mac toSource{68}, toDestination{69}, replyAddress{70};
    const Counters counters{bytesAndPackets({10001}, {10000})};

    // A jump names its chain by text, so jumpTarget must equal the chain in the rules it leads to,
    // here "wireless".
    addCounting(router, {.path = {20, 31}, .name = "bridge filter rule", .kind = Section::ordered}, counters, {
        {rule("forward", markPacket),  callsOfTelephones(), newMark("voice"), comment("telephones")},
        {rule("forward", setPriority), taggedVoice(), newPriority(6), passesOn},
        {rule("forward", jump),        byInInterface.is(inInterface(wlan1)), byOutInterface.isNot(outInterface(ether2)), jumpTarget("wireless")},
        {rule("wireless", drop),       falseGateway(), comment("nobody else is the gateway")},
        {rule("wireless", log),        oldBroadcastsAtWork(), logPrefix("old printer"), disabled},
        {rule("input", drop),          falseRoot(), comment("nobody else is the root")},
    });
    // The addresses fit the hosts of addHosts: frames from the one ending in 14 leave wlan1 under
    // the address of wlan1, and frames for the old 09 go on to 0A.
    addCounting(router, {.path = {20, 29}, .name = "bridge NAT rule", .kind = Section::ordered}, counters, {
        {rule("srcnat", srcNat),   byOutInterface.is(outInterface(wlan1)), bySrcMac.is(srcMac("02:00:00:00:10:14", wholeMac)),
                                   toSource(iface::addressOf(wlan1))},
        {rule("dstnat", dstNat),   byDstMac.is(dstMac("02:00:00:00:10:09", wholeMac)), toDestination("02:00:00:00:10:0A"),
                                   comment("the server's old address")},
        {rule("dstnat", arpReply), byInInterface.is(inInterface(wlan1)), byMacProtocol.is(macProtocol(arp)),
                                   replyAddress(iface::addressOf(bridge1)), disabled},
    });
    addNamesInUse(router, {20, 30}, {"input", "forward", "output"}, {{{20, 31}, {chain, jumpTarget}}});
    addNamesInUse(router, {20, 28}, {"srcnat", "dstnat"},           {{{20, 29}, {chain, jumpTarget}}});
}
// clang-format on

} // namespace

void addBridge(DemoRouter& router) {
    // addInterface comes first, since the ports belong to bridge1 and addPorts wraps the update of
    // the interfaces' list.
    for (auto add : {addInterface, addPorts, addSettings, addHosts, addRules}) add(router);
}

} // namespace sample
