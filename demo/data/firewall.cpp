// The firewall's lists beside its rules, and the names of chains and marks.
#include "demo/data/firewall.h"

#include "demo/data/matchers.h"
#include "demo/data/rules.h"

namespace sample {
namespace {

using namespace firewall;

const Path addressListsPath{20, 35};

// Connections

constexpr Number timeout{23}, tcpState{15};
constexpr Flag isReplied{3}, isAssured{4};
enum : unsigned { synSent = 1, established = 3, timeWait = 7 };
// addConnections starts with five rows to match. If another lasting row is added there, this limit
// has to rise with it, or comingAndGoing may remove the row.
constexpr unsigned lastLasting = 5; // the connections up to this id stay; later ones come and go

// A connection from a host of the office. It is masqueraded, so the replies go to the router's public
// address.
Fields connection(unsigned itsProtocol, const Ip& from, unsigned fromPort, const Ip& to, unsigned toPort) {
    // The reply's source is the original destination, and its destination is the public address
    // with the port unchanged: a connection from port 41022 to 993 is answered from 993 to 41022.
    // A row without an answer turns isReplied off again after this call.
    constexpr Endpoint src{{7}, {9}}, dst{{8}, {10}}, replySrc{{11}, {13}}, replyDst{{12}, {14}};
    constexpr Number protocol{1};
    return {protocol(itsProtocol),
            src(from, fromPort),
            dst(to, toPort),
            replySrc(to, toPort),
            replyDst("203.0.113.7", fromPort),
            isReplied};
}

// A timeout is a point on the uptime scale, not a span. The time left counts down from life to
// life - 19 and then jumps back, as if traffic renewed it; id * 7 puts the rows out of step. Row 2
// at uptime 100 loses (100 + 14) % 20 = 14.
void keepAlive(unsigned id, nv::message& fields, unsigned uptime) {
    const unsigned life = tcpState.of(fields) == established ? day : 3 * minute;
    if (id <= lastLasting) timeout.set(fields, uptime + life - (uptime + id * 7) % 20);
}

// Every few seconds somebody fetches a page.
auto comingAndGoing() {
    return [newest = 0u](DemoRouter& router, Section& connections) mutable {
        constexpr unsigned pause = 4, life = 12;
        const unsigned uptime = router.getUptime(), turn = uptime / pause;
        for (const Fields& fields : objectsIn(connections, uptime)) {
            // A new row expires life after its insertion, so a timeout further ahead means that
            // uptime has started again from a lower value. A row inserted at 1000 has 1012; at
            // uptime 5 that exceeds 17, and the row goes.
            const bool isOver = timeout.of(fields) <= uptime || timeout.of(fields) > uptime + life;
            if (id.of(fields) > lastLasting && isOver) router.change(connections, id.of(fields), {});
        }
        // newest survives between calls, so a turn inserts at most one row: uptimes 8 to 11 are
        // all turn 2, and only the first call among them goes on. At the start newest is 0, so
        // turn 0 inserts nothing.
        if (std::exchange(newest, turn) == turn) return;
        router.insert(connections, {connection(tcp, turn % 2 ? "192.0.2.101" : "10.10.0.23",
                                               50000 + turn % 10000, "198.51.100.80", 443),
                                    tcpState(timeWait), isAssured, timeout(uptime + life)});
    };
}

// clang-format off
void addConnections(DemoRouter& router) {
    constexpr Text type{22}, mark{24};
    constexpr Number p2p{25}, icmpType{16}, icmpCode{17}, icmpID{18};
    constexpr unsigned bitTorrent = 5, echoRequest = 8;
    router.add({.path = {20, 32}, .name = "connection", .access = Section::removable, .update = keepAlive, .renew = comingAndGoing()}, {
        {connection(tcp,  "192.0.2.10",  41022, "198.51.100.25", 993),  tcpState(established), isAssured},
        {connection(udp,  "192.0.2.70",  5060,  "198.51.100.60", 5060), type("sip"), mark("voice"), isAssured},
        {connection(icmp, "192.0.2.20",  0,     "198.51.100.30", 0),    icmpType(echoRequest), icmpCode(0), icmpID(4711)},
        {connection(tcp,  "10.10.0.23",  51413, "198.51.100.99", 6881), tcpState(established), p2p(bitTorrent), isAssured},
        {connection(tcp,  "192.0.2.102", 49200, "198.51.100.44", 25),   tcpState(synSent), isReplied(false)},
    });
}

void addTracking(DemoRouter& router) {
    constexpr Flag enabled{1}, synCookies{16};
    constexpr Number whileSynSent{2}, whileSynReceived{3}, whileEstablished{4}, whileFinWait{5}, whileCloseWait{6}, whileLastAck{7},
                     whileTimeWait{8}, whileClosed{9}, ofUdp{10}, ofUdpStream{11}, ofIcmp{12}, ofOthers{13}, maxEntries{14};
    // Times in this record count hundredths of a second: whileSynSent is 500 and whileTimeWait
    // 1200.
    constexpr unsigned second = 100;
    router.add({.path = {20, 17}, .name = "connection tracking", .kind = Section::item}, {
        {enabled, whileSynSent(5 * second), whileSynReceived(6 * second), whileEstablished(day * second), whileFinWait(10 * second),
         whileCloseWait(11 * second), whileLastAck(9 * second), whileTimeWait(12 * second), whileClosed(8 * second), ofUdp(15 * second),
         ofUdpStream(3 * minute * second), ofIcmp(20 * second), ofOthers(10 * minute * second), synCookies, maxEntries(32768)},
    });
}

// What rules refer to

void addServicePorts(DemoRouter& router) {
    constexpr Text name{1};
    constexpr Numbers ports{2};
    // The port list may be empty, as for h323 and pptp. Unlike the ports of rules, these are
    // single ports and not pairs of first and last.
    router.add({.path = {20, 33}, .name = "service port", .access = Section::editable}, {
        {name("ftp"), ports({21})}, {name("tftp"), ports({69})}, {name("irc"), ports({6667}), disabled},
        {name("h323"), ports({})},  {name("sip"), ports({5060, 5061})}, {name("pptp"), ports({})},
    });
}

void addAddressLists(DemoRouter& router) {
    // A range has its first and last address, so a single host is given twice. The filter rules
    // use both lists: admins may reach ports 22 and 8291, and the sources of port scans go into
    // scanners.
    constexpr Network range{{3}, {4}};
    router.add({.path = addressListsPath, .name = "address list entry"}, {
        {listedName("admins"),   range("192.0.2.20", "192.0.2.29")},
        {listedName("admins"),   range("10.20.0.0", "10.20.0.255"), comment("at the branch")},
        {listedName("scanners"), range("198.51.100.66", "198.51.100.66"), dynamic},
    });
}

void addPatterns(DemoRouter& router) {
    // The first pattern has a fixed id because calls() refers to it by sipPattern, not by name.
    constexpr Text pattern{1};
    router.add({.path = {20, 45}, .name = "layer7 protocol"}, {
        {id(sipPattern), listedName("sip"), pattern("^(invite|register|cancel) sip:"), comment("telephones")},
        {listedName("ssh"), pattern("^ssh-[12]\\.[0-9]")},
    });
}

// others is a copy, to which one source for each of the three rule lists is appended. With the
// three sources for routing tables the result has six.
vector<NameSource> inAllRules(const vector<Text>& fields, vector<NameSource> others) {
    for (const Path& path : {filterPath, natPath, manglePath}) others.push_back({path, fields});
    return others;
}

void addNames(DemoRouter& router) {
    // The names in the first braces don't depend on the rules; a chain such as guests gets in only
    // through the rules' chain and jumpTarget fields.
    addNamesInUse(router, {20, 2}, {"input", "forward", "output"}, {{filterPath, {chain, jumpTarget}}});
    addNamesInUse(router, {20, 4}, {"srcnat", "dstnat"}, {{natPath, {chain, jumpTarget}}});
    addNamesInUse(router, {20, 6}, {"prerouting", "input", "forward", "output", "postrouting"}, {{manglePath, {chain, jumpTarget}}});
    addNamesInUse(router, {20, 34}, {}, inAllRules({srcList, dstList, targetList}, {{addressListsPath, {listedName}}}));

    const vector<Text> inBridge{Text{40}, Text{67}};
    addNamesInUse(router, {20, 13}, {}, inAllRules({packetMark, newPacketMark}, {{{20, 31}, inBridge}, {{20, 29}, inBridge}}));
    addNamesInUse(router, {20, 14}, {}, inAllRules({connectionMark, newConnectionMark}, {}));

    const NameSource routes{{44, 1}, {Text{19}}}, routingRules{{44, 10}, {Text{5}, Text{10}}}, vrfs{{44, 15}, {Text{51}}};
    addNamesInUse(router, {44, 11}, {"main"}, inAllRules({routingMark, routingTable, newRoutingMark}, {routes, routingRules, vrfs}));
    addNamesInUse(router, {20, 36}, {"main"}, {routes});
}
// clang-format on

} // namespace

void addFirewall(DemoRouter& router) {
    // The loop's variable has one type, so a function added here must also return void and take
    // just a DemoRouter&.
    for (auto add : {addFilterRules, addNatRules, addMangleRules, addConnections, addTracking,
                     addServicePorts, addAddressLists, addPatterns, addNames})
        add(router);
}

} // namespace sample
