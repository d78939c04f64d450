// What the office's hosts say to others, as Torch and the packet sniffer see it.
#include <algorithm>
#include <cstdio>

#include "demo/data/interfaces.h"
#include "demo/data/tools.h"

namespace sample {
namespace {

enum : unsigned { ip = 0x800, arp = 0x806, ip6 = 0x86dd }; // what a frame carries
enum : unsigned { icmp = 1, tcp = 6, udp = 17 };

struct Flow {
    unsigned frameType, protocol;
    const char* source; // null without IP
    unsigned sourcePort;
    const char* destination;
    unsigned destinationPort;
    // 0 stands for an untagged frame, and then no VLAN field is written.
    unsigned vlan;
    unsigned packetRate, packetSize; // as sent by the source; half as many packets of answerSize come back
};
constexpr unsigned answerSize = 66;

// clang-format off
constexpr Flow flows[] = {
    {ip,  tcp,  "192.0.2.20",     50412, "198.51.100.80",  443,  0,  420, 1380},
    {ip,  tcp,  "192.0.2.20",     50418, "198.51.100.80",  80,   0,  60,  900},
    {ip,  udp,  "192.0.2.70",     5060,  "198.51.100.60",  5060, 0,  50,  214},
    {ip,  udp,  "192.0.2.10",     41873, "203.0.113.53",   53,   0,  6,   82},
    {ip,  tcp,  "10.10.0.23",     61002, "198.51.100.25",  993,  10, 35,  640},
    {ip,  icmp, "192.0.2.101",    0,     "203.0.113.1",    0,    0,  4,   98},
    {ip6, tcp,  "2001:db8:1::10", 44120, "2001:db8:80::1", 443,  0,  110, 1280},
    {arp, 0,    nullptr,          0,     nullptr,          0,    0,  4,   60},
};
// clang-format on

// Torch

// Torch's fields for one end of a flow, source or destination: the flags that say whether its address is
// collected, and the address fields, which hold a filter in the arguments and a value in a row.
struct End {
    Flag isCollected, isCollected6;
    Address address, mask;
    Address6 address6;
    Number prefixLength;
};
// The numbers follow the order of End's members, so moving a member would give it another's field
// number.
constexpr End sourceEnd{100, 105, {2}, {3}, {18}, {19}}, destinationEnd{101, 106, {5}, {6}, {20}, {21}};

bool isWithin(const IP6Address& address, const IP6Address& network, unsigned prefixLength) {
    // Bits count from the highest of the first byte: place 10 is in byte 1, under the mask 0x80 >>
    // 2 = 0x20.
    const auto bit = [](const IP6Address& of, unsigned place) {
        return reinterpret_cast<const unsigned char*>(&of)[place / 8] & 0x80 >> place % 8;
    };
    // A prefix length of 0 compares nothing and accepts any address; the limit of 128 keeps the
    // loop within the 16 bytes.
    for (unsigned place = 0; place < std::min(prefixLength, 128u); ++place)
        if (bit(address, place) != bit(network, place)) return false;
    return true;
}

// Both `collect` functions copy into the row those properties of the flow that the arguments ask to collect,
// and answer whether the flow passes the arguments' filters.
bool collect(const End& end, const Flow& flow, const char* host, const nv::message& arguments, Fields& row) {
    // If an end isn't collected, its mask and prefix length count as 0, which filters nothing. A
    // nonzero mask shuts out all but IPv4 flows and a nonzero prefix length all but IPv6 flows, so
    // ARP passes only when both are 0.
    const unsigned mask = end.isCollected.of(arguments) ? end.mask.of(arguments).value : 0;
    const unsigned prefixLength = end.isCollected6.of(arguments) ? end.prefixLength.of(arguments) : 0;
    if (flow.frameType == ip) {
        if (end.isCollected.of(arguments)) end.address.set(row, host);
        return !prefixLength && (Ip(host) & mask) == (end.address.of(arguments) & mask);
    }
    if (flow.frameType != ip6) return !mask && !prefixLength;
    if (end.isCollected6.of(arguments)) end.address6.set(row, host);
    return !mask && isWithin(Ip6(host), end.address6.of(arguments), prefixLength);
}

bool collect(const Flow& flow, const nv::message& arguments, Fields& row) {
    constexpr Flag byFrameType{107}, byProtocol{102}, byPort{103}, byVlan{104};
    constexpr Number frameType{8}, protocol{9}, port{10}, destinationPort{11}, vlan{12};
    constexpr unsigned anyFrameType = 3, anyProtocol = 256, anyPort = 0, anyVlan = 0xFFFF;
    // Besides testing, passes copies the value into the row. A property that isn't collected can't
    // exclude a flow, and a value of 0 is tested but not copied.
    const auto passes = [&](Flag isCollected, Number field, unsigned value, unsigned any) {
        if (!isCollected.of(arguments)) return true;
        if (value) field.set(row, value);
        return field.of(arguments) == any || field.of(arguments) == value;
    };
    // The port filter accepts either end: with 443, a flow from 50412 to 443 fails passes but gets
    // through by its destination. passes stands on the left so that the source port is copied in
    // both cases.
    const bool portPasses =
        passes(byPort, port, flow.sourcePort, anyPort) || port.of(arguments) == flow.destinationPort;
    if (byPort.of(arguments) && flow.destinationPort) destinationPort.set(row, flow.destinationPort);
    // A flow without addresses is shown only when frame types are collected, as its row would
    // otherwise be empty. Copying stops at the first failed test, which is harmless because torch
    // drops such a row.
    return portPasses && (flow.source || byFrameType.of(arguments)) &&
           passes(byFrameType, frameType, flow.frameType, anyFrameType) &&
           passes(byProtocol, protocol, flow.protocol, anyProtocol) &&
           passes(byVlan, vlan, flow.vlan, anyVlan) &&
           collect(sourceEnd, flow, flow.source, arguments, row) &&
           collect(destinationEnd, flow, flow.destination, arguments, row);
}

// The first addition to a new row relies on a missing field reading as 0.
void addTo(nv::message& object, Number field, unsigned more) { field.set(object, field.of(object) + more); }

// Sizes are in bytes and rates in bits, hence the 8. For 420 packets of 1380 bytes txRate grows by
// 4636800 and rxRate by 8 * 210 * 66 = 110880. An odd count is halved downwards.
void addRates(nv::message& row, const Flow& flow, unsigned packets) {
    constexpr Number txRate{14}, rxRate{15}, txPacketRate{16}, rxPacketRate{17};
    addTo(row, txPacketRate, packets);
    addTo(row, txRate, 8 * packets * flow.packetSize);
    addTo(row, rxPacketRate, packets / 2);
    addTo(row, rxRate, 8 * (packets / 2) * answerSize);
}

// Flows that agree in all collected properties share a row. The totals have the same field numbers as a row,
// so they are sent as a last row without an id.
void torch(DemoRouter& router, const nv::message& arguments, unsigned seconds, nv::message& report) {
    constexpr Number interface { 1 };
    const bool isRunning = iface::running.of(iface::listIn(router).get(interface.of(arguments)).fields);
    vector<Fields> kinds, all;
    Fields totals;
    // Adding an empty flow writes zeros, so the totals have their fields even if no flow passes or
    // the interface isn't running.
    addRates(totals, {}, 0);
    for (const Flow& flow : flows) {
        Fields kind;
        if (!isRunning || !collect(flow, arguments, kind)) continue;
        // Each must include the other; one direction alone would also merge a row with one that
        // merely has more fields.
        const auto isSame = [&](const Fields& other) { return other.includes(kind) && kind.includes(other); };
        // kinds and all run in parallel. The search needs kinds, because the rows in all also have
        // an id and growing rates and would not compare equal.
        const unsigned place = std::ranges::find_if(kinds, isSame) - kinds.begin();
        if (place == kinds.size()) {
            kinds.push_back(kind);
            all.push_back({kind, id(place + 1)});
        }
        const unsigned packets = sway(flow.packetRate, seconds + flow.packetSize);
        addRates(all[place], flow, packets);
        addRates(totals, flow, packets);
    }
    all.push_back(totals);
    rows.set(report, all);
}

// The sniffer

const Path snifferPath{45, 1}, protocolPath{45, 2}, hostPath{45, 3}, connectionPath{45, 4};

Section& listAt(DemoRouter& router, const Path& path) { return *router.objects.find(path, false); }

constexpr unsigned frameHeader = 14, firstIdentification = 4100, hops = 64;
// 184 is DSCP 46, which the mangle rules give to voice, moved up two bits: 46 * 4.
unsigned serviceOf(const Flow& flow) { return flow.protocol == udp ? 184 : 0; }

// The first bytes of a frame: headers that agree with the fields of packetOf, without checksums.
nv::bytes beginningOf(const Flow& flow, unsigned number) {
    nv::bytes frame;
    // Each word becomes two bytes, the high one first, as network headers need.
    const auto put = [&](std::initializer_list<unsigned> words) {
        for (unsigned word : words)
            for (unsigned byte : {word >> 8, word}) frame.push_back(byte & 0xff);
    };
    // The destination comes before the source, three words each. The source's words spell the same
    // address as sourceMac in packetOf, so the two must change together.
    put({0x0200, 0, bridge1, 0x0200, 0, 0x1014, flow.frameType});
    if (flow.frameType == ip) {
        // 0x45 is version 4 with five header words, the 20 bytes of headerSize. The length leaves
        // out the frame header, so 1380 becomes 1366. For TCP, hops << 8 | 6 is 0x4006.
        put({0x4500 | serviceOf(flow), flow.packetSize - frameHeader, firstIdentification + number, 0,
             hops << 8 | flow.protocol, 0});
        // The first byte of an address is in the lowest bits of Ip's value, so the shifts start at
        // 0, whereas put would begin with the high byte.
        for (unsigned address : {Ip(flow.source).value, Ip(flow.destination).value})
            for (unsigned shift : {0, 8, 16, 24}) frame.push_back(address >> shift & 0xff);
        put({flow.sourcePort, flow.destinationPort});
    }
    while (frame.size() < std::min(flow.packetSize, 64u)) frame.push_back(sway(190, number + frame.size()));
    return frame;
}

// Sixteen bytes a line.
string dump(const nv::bytes& frame) {
    string text;
    for (unsigned place = 0; place < frame.size(); ++place) {
        char piece[16];
        if (place % 16 == 0) text += string(piece, std::snprintf(piece, sizeof piece, "%04x:", place));
        text += string(piece, std::snprintf(piece, sizeof piece, " %02x", frame[place]));
        // Only a full line gets a break, so a dump of 60 bytes ends without one and a dump of 64
        // with one.
        if (place % 16 == 15) text += "\r\n";
    }
    return text;
}

// Packets are 250 apart, to match four a second in sniff, plus an uneven part below 100, so the
// times keep rising: number 3 gets 750 + 11 = 761.
Fields packetOf(const Flow& flow, unsigned number) {
    constexpr Number interface { 1 }, frameType{2}, size{3}, time{15}, vlan{18}, direction{19};
    constexpr Number headerSize{4}, tos{6}, ipSize{7}, identification{8}, offset{9}, ttl{10}, protocol{11};
    constexpr Number sourcePort{20}, destinationPort{21};
    constexpr Address source{13}, destination{14};
    constexpr Mac sourceMac{16}, destinationMac{17};
    constexpr Text data{40};
    // clang-format off
    Fields packet{time(number * 250 + number * 37 % 100), interface(flow.vlan ? ether2 : bridge1), direction(number % 3 == 0),
                  sourceMac("02:00:00:00:10:14"), destinationMac(iface::addressOf(bridge1)), frameType(flow.frameType),
                  size(flow.packetSize), data(dump(beginningOf(flow, number)))};
    if (flow.vlan) vlan.set(packet, flow.vlan);
    // The fields below are for IPv4 only: the ARP flow has no addresses, and those of IPv6 don't
    // fit an Address field.
    if (flow.frameType != ip) return packet;
    return {packet, source(flow.source), sourcePort(flow.sourcePort), destination(flow.destination),
            destinationPort(flow.destinationPort), protocol(flow.protocol), ipSize(flow.packetSize - frameHeader), headerSize(20),
            tos(serviceOf(flow)), offset(0), ttl(hops), identification(firstIdentification + number)};
    // clang-format on
}

// The next three functions each make a row of the sniffer's statistics, for a flow after the given number of
// packets.

Fields connectionOf(const Flow& flow, unsigned packets) {
    constexpr Address source{1}, destination{3};
    constexpr Number sourcePort{2}, destinationPort{4}, bytes{5}, resends{6}, mss{7};
    constexpr Number bytesBack{8}, resendsBack{9}, mssBack{10};
    constexpr Flag isActive{11};
    // clang-format off
    return {source(flow.source), sourcePort(flow.sourcePort), destination(flow.destination), destinationPort(flow.destinationPort),
            bytes(packets * flow.packetSize), bytesBack(packets * answerSize), resends(packets / 9), resendsBack(packets / 20),
            mss(1460), mssBack(1380), isActive(!flow.vlan)};
    // clang-format on
}

Fields hostOf(const Flow& flow, unsigned packets) {
    constexpr Address address{7};
    constexpr Number rate{1}, peak{2}, total{3}, rateBack{4}, peakBack{5}, totalBack{6};
    const unsigned usual = 8 * flow.packetSize, usualBack = 8 * answerSize;
    // clang-format off
    return {address(flow.source), rate(sway(usual, packets)), peak(usual * 13 / 10), total(packets * flow.packetSize),
            rateBack(sway(usualBack, packets + flow.packetSize)), peakBack(usualBack * 13 / 10), totalBack(packets * answerSize)};
    // clang-format on
}

Fields protocolOf(const Flow& flow, unsigned count) {
    constexpr Number frameType{1}, protocol{2}, port{3}, packets{4}, bytes{5}, share{6};
    // share counts hundredths of a percent. The flows take turns, so their sizes alone give the
    // proportions. The sizes add up to 4654, and 1380 bytes get 13800000 / 4654 = 2965, or 29.65
    // percent.
    unsigned all = 0;
    for (const Flow& any : flows) all += any.packetSize;
    // clang-format off
    return {frameType(flow.frameType), protocol(flow.protocol), port(flow.destinationPort), packets(count),
            bytes(count * flow.packetSize), share(10000 * flow.packetSize / all)};
    // clang-format on
}

// The flows take turns. Only the latest packets are kept.
void capture(DemoRouter& router, unsigned number) {
    constexpr unsigned mostPackets = 100;
    Section& packets = listAt(router, snifferPath);
    // number starts from 0. With eight flows, number 17 is the third packet of the flow at place
    // 1.
    const unsigned place = number % std::size(flows), count = number / std::size(flows) + 1;
    const Flow& flow = flows[place];
    router.change(packets, number + 1, {true, packetOf(flow, number)});
    // Ids are one above the numbers, and empty fields remove a row. Number 100 adds id 101 and
    // removes id 1, which leaves 100 rows.
    if (number >= mostPackets) router.change(packets, number + 1 - mostPackets, {});

    router.change(listAt(router, protocolPath), place + 1, {true, protocolOf(flow, count)});
    if (flow.frameType != ip) return;
    // The search ends at flow itself at the latest. The ARP flow has a null source, from which no
    // string can be made, so it must stay behind the IPv4 flows.
    const auto hasSameSource = [&](const Flow& other) { return string(other.source) == flow.source; };
    // A host with several flows has one row, kept by the first of them; a later flow finds that
    // first one here and writes nothing.
    if (std::ranges::find_if(flows, hasSameSource) == &flow)
        router.change(listAt(router, hostPath), place + 1, {true, hostOf(flow, count)});
    if (flow.protocol == tcp)
        router.change(listAt(router, connectionPath), place + 1, {true, connectionOf(flow, count)});
}

void sniff(DemoRouter& router, unsigned second) {
    constexpr unsigned perSecond = 4;
    // Numbers start again with second 0, so the rows of an earlier run must go first, or their ids
    // would mix with the new ones. Second 3 then captures numbers 12 to 15.
    if (second == 0)
        for (const Path& path : {snifferPath, protocolPath, hostPath, connectionPath})
            removeAll(router, listAt(router, path));
    for (unsigned i = 0; i < perSecond; ++i) capture(router, second * perSecond + i);
}

} // namespace

void addTorch(DemoRouter& router) {
    enum : unsigned { start = 1, stop };
    // std::ref keeps bind_front from copying the router, so the router must live as long as the
    // tool may be called.
    router.tools.push_back({{45, 5}, start, CMD_GETALL, stop, std::bind_front(torch, std::ref(router))});
}

// clang-format off
void addSniffer(DemoRouter& router) {
    constexpr Number interface{1}, memoryLimit{3}, fileLimit{4}, direction{207};
    constexpr Text fileName{2};
    constexpr Flag onlyHeaders{5}, running{6}, streams{7}, filtersStream{19};
    constexpr Address server{8};
    constexpr NestedList macs{201}, frameTypes{202}, protocols{203}, networks{204}, ports{205};
    constexpr Flag isNot{1};
    constexpr Number number{2};
    constexpr Mac mac{2}, macMask{3};
    constexpr Address network{2}, mask{3};
    // snifferPath is added twice: here as the single item of settings, below as the list of
    // captured packets.
    router.add({.path = snifferPath, .name = "sniffer", .kind = Section::item, .commands = startAndStop(running, sniff)}, {
        {interface(0), memoryLimit(100), onlyHeaders, fileName("office.pcap"), fileLimit(1000), running(false),
         streams(false), server("192.0.2.10"), filtersStream, direction(0),
         macs({{isNot, mac("02:00:00:00:09:00"), macMask("FF:FF:FF:FF:FF:00")}}),
         frameTypes({{number(ip)}, {number(arp)}, {number(ip6)}}),
         networks({{isNot, network("10.255.0.0"), mask("255.255.255.252")}}),
         protocols({{isNot, number(89)}}), ports({{isNot, number(22)}, {isNot, number(123)}})},
    });
    // clang-format on
    for (const Path& path : {snifferPath, protocolPath, hostPath, connectionPath})
        router.add({.path = path, .name = "capture", .access = Section::readOnly});
    // This must follow the loop above, as capture looks those lists up. One packet of each flow
    // gives the statistics their first rows; sniff clears them when it starts.
    for (unsigned packet = 0; packet < std::size(flows); ++packet)
        capture(router, packet); // as if left by an earlier run
}

} // namespace sample
