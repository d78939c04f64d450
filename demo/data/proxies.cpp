// The web proxy and the SOCKS proxy.
#include <memory>

#include "demo/data/matchers.h"
#include "demo/data/office.h"
#include "demo/data/rules.h"

namespace sample {
namespace {

// Two sections share proxyPath: the settings, which are a single item, and the list of
// connections. contentsPath links the command that clears the cache to the section that it
// empties.
const Path proxyPath{96, 1}, contentsPath{96, 8};
constexpr Flag enabled{1};

// The web proxy

// clang-format off
Fields statistics(unsigned seconds) {
    struct Counter { unsigned field, perMinute; };
    static constexpr Counter counters[] = {
        {102, 240}, {103, 84},                                                  // requests, hits
        {121, 5200}, {122, 7900}, {123, 2700},                                  // KiB from servers, to clients, of hits
        {128, 84}, {129, 90}, {130, 40}, {131, 6}, {132, 12}, {133, 8},         // lookups
        {256, 70}, {257, 14}, {258, 4}, {259, 1}, {260, 2},                     // inserts
        {261, 9}, {262, 5}, {263, 12}, {264, 7}, {265, 3}, {266, 6}, {267, 1},  // refreshes
    };
    Fields fields;
    // The factor 1ull makes the product 64 bits wide. In 32 bits, 7900 per minute would overflow
    // after about 543,000 seconds, a little over six days. Dividing last keeps the parts of a
    // minute.
    for (const Counter& counter : counters) fields.setU32(counter.field, 1ull * seconds * counter.perMinute / minute);
    return fields;
}
// clang-format on

auto reporting() {
    Meter meter;
    meter.startAtBoot(itemID);
    return [meter](unsigned id, nv::message& fields, unsigned uptime) mutable {
        constexpr Number status{20}, startedAt{100};
        enum : unsigned { stopped, running };
        // Clearing the meter while the proxy is disabled drops the time it ran before, so that the
        // time isn't carried over when the proxy is enabled again.
        if (!enabled.of(fields)) meter.clear(id);
        const unsigned seconds = enabled.of(fields) ? meter.read(id, true, uptime) : 0;
        // A disabled proxy has 0 seconds, so this also resets each counter to 0 instead of leaving
        // old values in the object.
        fields.merge(statistics(seconds));
        status.set(fields, enabled.of(fields) ? running : stopped);
        // The start is worked out from the same seconds as the counters, so the two agree: at an
        // uptime of 500 with 200 seconds run, the proxy started at 300. A disabled proxy has noID
        // as its start.
        startedAt.set(fields, enabled.of(fields) ? uptime - seconds : noID);
    };
}

// clang-format off
void addWebProxy(DemoRouter& router) {
    constexpr Address source{8}, parent{3};
    constexpr Address6 source6{23}, parent6{22};
    constexpr Numbers ports{2};
    constexpr Text administrator{9};
    constexpr Number parentPort{4}, cacheSize{11}, clients{5}, servers{6}, freshTime{17}, dscp{24}, drive{14}, cacheUsed{111}, memoryUsed{113};
    constexpr Flag onDisk{13}, serializes{18}, alwaysFromCache{19};
    enum : unsigned { clearCache = 2, resetHtml = 7 };
    // The cached uris are added after this section, which works because emptying looks up the path
    // only when the command runs. The two address pairs are source and parent; the object starts
    // with an IPv6 parent, so when a client sends an IPv4 one, field 22 is dropped.
    router.add({.path = proxyPath, .name = "web proxy", .kind = Section::item, .commands = {emptying(clearCache, contentsPath), resetHtml},
                .update = reporting(), .accept = keepingOneFamily({{source, source6}, {parent, parent6}})}, {
        {enabled, source("203.0.113.7"), ports({8080, 3128}), parent6("2001:db8::80"), parentPort(3128), administrator("admin@office.example"),
         cacheSize(65536), onDisk, clients(600), servers(400), freshTime(3 * day), serializes(false), alwaysFromCache(false), dscp(4),
         drive(1), cacheUsed(1874), memoryUsed(2310)},
    });
}

void addWebRules(DemoRouter& router) {
    constexpr Matcher bySrc{418, 200}, byDst{419, 202}, byLocalPort{3213, 3113}, byHost{3204, 3104}, byPath{3205, 3105}, byMethod{3206, 3106};
    constexpr Network src{{50}, {51}}, dst{{52}, {53}};
    // A rule's ports stand in pairs of first and last, so a single port is written twice: {80, 80,
    // 8000, 8080} means port 80 and the ports 8000 to 8080. The proxy's own ports above are a
    // plain list instead.
    constexpr Numbers ports{3006};
    constexpr Flag otherPorts{24}, denies{3010};
    constexpr Number localPort{3013};
    // This is static so that the lambda in counters can call its member function without a
    // capture.
    static constexpr Number hits{99};
    constexpr Text host{3007}, path{3008}, method{3009};
    constexpr Option<string> redirect{3208, {3012}};
    // A rule shows a quarter of the count as its hits: a count of 4000 gives 1000.
    const Counters counters{.write = [](nv::message& rule, unsigned long long count) { hits.set(rule, count / 4); }, .clearOne = 5, .clearAll = 6};
    // The two allOff ranges cover the first number of every matcher below and that of redirect, so
    // a rule needs to list only what it uses. A new matcher outside these ranges needs a range of
    // its own. deny is allow with the denies flag set afterwards, which replaces the false one.
    const Fields allow{allOff(418, 419), allOff(3204, 3213), ports({}), otherPorts(false), denies(false)}, deny{allow, denies};
    addCounting(router, {.path = {96, 3}, .name = "web proxy access rule", .kind = Section::ordered}, counters, {
        {deny,  byMethod.is(method("CONNECT")), ports({443, 443}), otherPorts, comment("tunnels only for secure pages")},
        {deny,  byHost.is(host("*.ads.example")), redirect("router.office.example")},
        {allow, bySrc.is(src("10.10.0.0", "10.10.255.255")), byDst.isNot(dst("192.0.2.0", "192.0.2.255")), byLocalPort.is(localPort(8080))},
    });
    addCounting(router, {.path = {96, 5}, .name = "web proxy cache rule", .kind = Section::ordered}, counters, {
        {deny,  byPath.is(path("/cgi-bin/*"))},
        {allow, byMethod.is(method("GET")), ports({80, 80, 8000, 8080})},
    });
    addCounting(router, {.path = {96, 6}, .name = "web proxy direct rule", .kind = Section::ordered}, counters, {
        {allow, byDst.is(dst("10.20.0.0", "10.20.255.255")), comment("branch")},
        {allow, byHost.is(host("*.office.example"))},
    });
}

// Makes a connection's byte counters grow with the uptime, at a pace that depends on its id.
auto carrying(Number sent, Number received) {
    return [=](unsigned id, nv::message& fields, unsigned uptime) {
        // The remainder makes both counters start again from 0 after each day of uptime. That also
        // bounds them: the received bytes stay below 363 million times the id, which fits in 32
        // bits for ids up to 11. With id 2 and 100 seconds, 62,000 bytes are sent and 840,000
        // received.
        sent.set(fields, uptime % day * id * 310);
        received.set(fields, uptime % day * id * 4200);
    };
}

void addWebConnections(DemoRouter& router) {
    constexpr Address src{3}, dst{6};
    constexpr Text protocol{5};
    constexpr Number state{4}, sent{9}, received{10};
    constexpr Flag toServer{1}, toClient{2};
    enum : unsigned { receivingBody = 4, sendingBody = 6, idle };
    router.add({.path = proxyPath, .name = "web proxy connection", .access = Section::removable, .update = carrying(sent, received)}, {
        {toClient, src("10.10.0.23"),  dst("198.51.100.80"), protocol("HTTP/1.1"), state(sendingBody)},
        {toServer, src("203.0.113.7"), dst("198.51.100.80"), protocol("HTTP/1.1"), state(receivingBody)},
        {toClient, src("192.0.2.101"), dst("198.51.100.81"), protocol("HTTP/1.0"), state(idle)},
    });
}

void addCacheContents(DemoRouter& router) {
    constexpr Text uri{1};
    constexpr Number size{2}, modified{3}, accessed{4};
    // The times are worked out once, when the section is added, and don't move on with the clock.
    router.add({.path = contentsPath, .name = "cached uri", .access = Section::readOnly}, {
        {uri("http://example.com/"),          size(14),   modified(now() - 2 * day),  accessed(now())},
        {uri("http://example.com/logo.png"),  size(60),   modified(now() - 90 * day), accessed(now())},
        {uri("http://example.net/guide.pdf"), size(1800), modified(now() - 12 * day), accessed(now() - day)},
    });
}

// SOCKS

void addSocks(DemoRouter& router) {
    constexpr Number port{2}, idleTime{3}, most{4};
    router.add({.path = {42, 3}, .name = "socks", .kind = Section::item}, {{enabled, port(1080), idleTime(2 * minute), most(200)}});

    constexpr Matcher bySrc{22, 10}, bySrcPort{24, 13}, byDst{25, 16}, byDstPort{27, 19};
    constexpr Network src{{11}, {23}}, dst{{17}, {26}};
    constexpr Range srcPorts{{14}, {15}}, dstPorts{{20}, {21}};
    constexpr Number action{30};
    // The range 22 to 27 covers the first number of all four matchers. accept repeats the action
    // after deny, so the later value 1 replaces 0.
    const Fields deny{allOff(22, 27), action(0)}, accept{deny, action(1)};
    // The order of the rules carries their meaning: the last one uses no matcher and so fits
    // everything, which is why it must stay at the end. Both connections below fit the second
    // rule, with source ports above 1023 and the destination ports 22 and 21.
    router.add({.path = {42, 5}, .name = "socks rule", .kind = Section::ordered}, {
        {deny,   bySrc.isNot(src("192.0.2.0", "192.0.2.255")), comment("only the office")},
        {accept, bySrcPort.is(srcPorts(1024, 65535)), byDst.is(dst("198.51.100.0", "198.51.100.255")), byDstPort.is(dstPorts(20, 22))},
        {deny},
    });

    constexpr Endpoint from{{11}, {14}}, to{{17}, {20}};
    constexpr Number sent{40}, received{41};
    router.add({.path = {42, 4}, .name = "socks connection", .access = Section::removable, .update = carrying(sent, received)}, {
        {from("192.0.2.20", 40112), to("198.51.100.25", 22)},
        {from("192.0.2.10", 38754), to("198.51.100.44", 21)},
    });
}
// clang-format on

} // namespace

void addProxies(DemoRouter& router) {
    for (auto add : {addWebProxy, addWebRules, addWebConnections, addCacheContents, addSocks}) add(router);
}

} // namespace sample
