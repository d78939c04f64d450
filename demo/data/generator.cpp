// The traffic generator: what it sends, and what it measures.
#include <algorithm>
#include <cctype>
#include <string>

#include "demo/data/tools.h"

namespace sample {
namespace {

// Makes up the results of a packet generator from a few constants. figures works out the numbers
// for a span of seconds, writeRows puts them into three statistics sections, and countLatencies
// splits the packets sent into bands; generate does all this for one second of a run. addGenerator
// adds the settings, the templates and the statistics sections, then calls generate for the first
// five seconds. The sections have to be there first, because generate dereferences what find
// returns. Settings and results use the same rate and packet size, so a change to either constant
// shows in both.
const Path rawStatsPath{119, 3}, streamStatsPath{119, 4}, portStatsPath{119, 5}, latencyPath{119, 7};
enum : unsigned { toServers = 1, toGuests }; // ports
enum : unsigned { plainUdp = 1, pattern };   // raw templates
enum : unsigned { mac = 1, vlan, ip, udp };  // headers
// The total row carries noID as its sequence, which tells it from the rows for single seconds,
// numbered from 1.
constexpr unsigned total = noID, packetsPerSecond = 8000, packetSize = 1500;

// The figures measured during `seconds` seconds, beginning with the second `first`.
Fields figures(unsigned first, unsigned seconds) {
    // seconds must be at least 1, since rateOf divides by it. One second sends 8000 packets,
    // 12,000,000 bytes, at 96,000,000 bits a second; five seconds send 40,000 packets at the same
    // rate.
    constexpr BigNumber txPackets{108}, txBytes{109}, txRate{110}, rxPackets{111}, rxBytes{112}, rxRate{113};
    constexpr BigNumber lostPackets{120}, lostBytes{121}, lostRate{122};
    constexpr Text shortest{115}, average{116}, longest{117}, jitter{119};
    unsigned long long lost = 0;
    // A second's loss comes from the same call whether it is counted for its own row or for the
    // total.
    for (unsigned second = first; second < first + seconds; ++second) lost += sway(12, second);
    // The product starts in 64 bits because the bytes sent pass 32 bits after 357 seconds. The
    // loss must not exceed what was sent, or the unsigned difference wraps.
    const unsigned long long sent = 1ull * seconds * packetsPerSecond, received = sent - lost;
    const auto rateOf = [&](unsigned long long packets) { return 8 * packets * packetSize / seconds; };
    const auto micros = [&](unsigned usual) {
        return string((std::to_string(sway(usual, first + usual)) + "us").c_str());
    };
    // clang-format off
    return {txPackets(sent),     txBytes(sent * packetSize),     txRate(rateOf(sent)),
            rxPackets(received), rxBytes(received * packetSize), rxRate(rateOf(received)),
            lostPackets(lost),   lostBytes(lost * packetSize),   lostRate(rateOf(lost)),
            shortest("21us"), average(micros(48)), longest("310us"), jitter("289us")};
    // clang-format on
}

void writeRows(DemoRouter& router, unsigned rowID, const Fields& measured) {
    constexpr Number interface { 100 }, stream{107}, port{118};
    constexpr BigNumber unknownPackets{104}, unknownBytes{105}, unknownRate{106};
    const Fields place{port(toServers), interface(bonding1)};
    // These three agree with each other: 3 packets of 60 bytes are 180 bytes, or 1440 bits in one
    // second.
    const Fields unknown{unknownPackets(3), unknownBytes(180), unknownRate(1440)};
    const auto write = [&](const Path& path, const Fields& row) {
        router.change(*router.objects.find(path, false), rowID, {true, row});
    };
    // The rows differ in what they are keyed to: the stream's row leaves out port and interface,
    // and the port's row leaves out the stream but adds the unknown packets.
    write(rawStatsPath, {measured, place, stream(1)});
    write(streamStatsPath, {measured, stream(1)});
    write(portStatsPath, {measured, place, unknown});
}

void countLatencies(DemoRouter& router, unsigned seconds) {
    constexpr Text latency{5};
    constexpr BigNumber count{7};
    constexpr Number share{8}; // in thousandths of a per cent
    // The parts add up to 100,000, so the bands cover what was sent. Counts round down: after one
    // second the first band gets 8000 * 12345 / 100000 = 987, and the five together make 7999.
    const std::pair<const char*, unsigned> bands[] = {{"0-32us", 12345},
                                                      {"32us-64us", 61200},
                                                      {"64us-128us", 22105},
                                                      {"128us-256us", 4100},
                                                      {"256us-", 250}};
    // The bands take ids 1 to 5 on each call, so they overwrite the earlier ones and need no
    // clearing when a run starts.
    unsigned number = 0;
    for (const auto& [name, part] : bands)
        router.change(*router.objects.find(latencyPath, false), ++number,
                      {true, Fields{latency(name), share(part),
                                    count(1ull * seconds * packetsPerSecond * part / 100000)}});
}

// Keeps a row for each of the latest seconds, and a row with the totals of the whole run.
void generate(DemoRouter& router, unsigned second) {
    constexpr Number sequence{101};
    constexpr unsigned mostRows = 20, totalID = 0x1000000;
    for (const Path& path : {rawStatsPath, streamStatsPath, portStatsPath}) {
        Section& list = *router.objects.find(path, false);
        if (second == 0) removeAll(router, list);
        // Row ids are second + 1. At second 20, row 1 goes and row 21 is written below, which
        // leaves rows 2 to 21 besides the total.
        if (second >= mostRows) router.change(list, second + 1 - mostRows, {});
    }
    writeRows(router, second + 1, {sequence(second + 1), figures(second, 1)});
    // The totals are counted afresh from second 0, so no sum has to be kept between calls.
    writeRows(router, totalID, {sequence(total), figures(0, second + 1)});
    countLatencies(router, second + 1);
}

// clang-format off
void addTemplates(DemoRouter& router) {
    constexpr Numbers headers{100};
    // A template fixes either the port or the interface and gives the other as assumed. The pairs,
    // toServers with bonding1 and toGuests with ether2, repeat the generator ports in
    // addGenerator.
    constexpr Flag hasPort{316}, hasInterface{317};
    constexpr Number port{216}, interface{217}, assumedPort{416}, assumedInterface{417};
    router.add({.path = {119, 9}, .name = "packet template"}, {
        {listedName("plain-udp"),  headers({mac, ip, udp}),       hasPort, port(toServers), assumedInterface(bonding1), comment("full frames")},
        {listedName("tagged-udp"), headers({mac, vlan, ip, udp}), hasInterface, interface(ether2), assumedPort(toGuests)},
    });
}

void addRawTemplates(DemoRouter& router) {
    // Static, so that measure can use header and headerLength without capturing them.
    static constexpr Text header{2};
    static constexpr Number headerLength{3}, data{4}, dataByte{5}, port{10};
    constexpr Numbers ipOffsets{8}, udpOffsets{9};
    constexpr Flag hasPort{11};
    enum : unsigned { random = 1, specificByte };
    const auto measure = [](unsigned, nv::message& object, unsigned) {
        const string text = header.of(object);
        // Two hex digits make a byte, and other characters are not counted: the 28 digits of
        // plain-udp give 14, which is also its IP offset. A 20-byte IP header then puts UDP at 34.
        headerLength.set(object, std::ranges::count_if(text, [](unsigned char c) { return std::isxdigit(c); }) / 2);
    };
    router.add({.path = {119, 6}, .name = "raw packet template", .update = measure}, {
        {id(plainUdp), listedName("plain-udp"), header("02000000100A0200000000080800"), data(random),
         hasPort, port(toServers), ipOffsets({14}), udpOffsets({34}), dynamic},
        {id(pattern),  listedName("pattern"),   header("FFFFFFFFFFFF02000000000288B5"), data(specificByte), dataByte(0xA5),
         comment("finds bad cables")},
    });
}

void addStreams(DemoRouter& router) {
    // The stream "load" has number 1, the stream that writeRows reports, and takes its size and
    // rate from the constants behind figures. "cable" is set by megabits instead of packets.
    constexpr Number number{3}, smallest{4}, largest{5}, packetRate{6}, megabits{7}, rawTemplate{8}, port{9}, defaultPort{11};
    constexpr Flag hasPort{10};
    router.add({.path = {119, 2}, .name = "packet stream"}, {
        {listedName("load"),  defaultPort(toServers),  number(1), smallest(packetSize), largest(packetSize), packetRate(packetsPerSecond), rawTemplate(plainUdp)},
        {listedName("cable"), hasPort, port(toGuests), number(2), smallest(64),         largest(512),        megabits(10), rawTemplate(pattern), disabled},
    });
}

} // namespace

void addGenerator(DemoRouter& router) {
    constexpr Flag running{1};
    constexpr Number scale{2}, samples{3}, testID{5};
    constexpr Text interval{4};
    router.add({.path = {119, 1}, .name = "traffic generator", .kind = Section::item, .commands = startAndStop(running, generate)}, {
        {testID(7), scale(15), samples(64), interval("0-2.1ms"), running(false)},
    });

    static constexpr Number interface{1}, firstHeader{2};
    const auto complete = [](unsigned, nv::message& port, unsigned) { firstHeader.set(port, mac); };
    router.add({.path = {119, 8}, .name = "generator port", .update = complete}, {
        {id(toServers), listedName("servers"), interface(bonding1)},
        {id(toGuests),  listedName("guests"),  interface(ether2)},
    });
    for (auto add : {addTemplates, addRawTemplates, addStreams}) add(router);

    for (const Path& path : {rawStatsPath, streamStatsPath, portStatsPath}) router.add({.path = path, .access = Section::readOnly});
    router.add({.path = latencyPath, .kind = Section::ordered, .access = Section::readOnly});
    // Leaves rows 1 to 5 and a total in the three lists.
    for (unsigned second = 0; second < 5; ++second) generate(router, second); // as if left by an earlier run
}
// clang-format on

} // namespace sample
