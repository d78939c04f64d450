// The servers that the router asks about its users, and the router's own listener for their requests.
#include "demo/data/office.h"

namespace sample {
namespace {

constexpr unsigned resetStatus = 1;
constexpr Number clearedAt{0x7f00}; // the uptime of the last reset; a private field that no menu knows

// A list's request names its object. Any other section keeps its object under the fixed itemID, so
// the id in the request is ignored there.
unsigned objectOf(const Section& section, const Request& request) {
    return section.isList() ? request.id() : itemID;
}

// Both polls derive their numbers from these seconds. With an uptime of 500 and a reset at 200 the
// result is 300. A reset that lies above the uptime dates from before a restart, so the whole
// uptime counts; a plain subtraction would wrap round to a huge unsigned number. A missing or
// disabled object counts nothing.
unsigned secondsCounted(DemoRouter& router, Section& section, const Request& request) {
    const ObjectState object = section.get(objectOf(section, request));
    const unsigned uptime = router.getUptime(), cleared = clearedAt.of(object.fields);
    if (!object.exists || disabled.of(object.fields)) return 0;
    return cleared <= uptime ? uptime - cleared : uptime;
}

// Stores the present uptime instead of zeroing any counters, because the polls compute them afresh
// from that moment.
Answer clear(DemoRouter& router, Section& section, const Request& request) {
    router.set(section, objectOf(section, request), clearedAt(router.getUptime()));
    return {};
}

Answer pollServer(DemoRouter& router, Section& section, const Request& request) {
    constexpr Number roundTrip{100}, requests{101}, accepts{102}, rejects{103}, badReplies{104}, pending{105},
        timeouts{106}, resends{107};
    const unsigned count = secondsCounted(router, section, request) / 2;
    // After 200 seconds there are 100 requests: 10 rejected, 4 timed out and 86 accepted. The
    // accepted ones are the remainder, so these three add up to the requests in spite of the
    // rounding.
    return {.fields = Fields{requests(count), accepts(count - count / 10 - count / 25), rejects(count / 10),
                             timeouts(count / 25), resends(count / 8), badReplies(count / 45),
                             pending(count % 2), roundTrip(count ? 12 + count % 7 : 0)}};
}

Answer pollListener(DemoRouter& router, Section& section, const Request& request) {
    constexpr Number requests{100}, badRequests{101}, acks{102}, naks{103};
    const unsigned count = secondsCounted(router, section, request) / 5;
    // 480 seconds give 96 requests: 6 bad ones, 16 naks and 74 acks. Here the acks take up the
    // rounding.
    return {.fields = Fields{requests(count), badRequests(count / 16), naks(count / 6),
                             acks(count - count / 16 - count / 6)}};
}

} // namespace

// clang-format off
void addRadius(DemoRouter& router) {
    constexpr Number services{1}, authenticationPort{6}, accountingPort{7}, timeout{8};
    constexpr Text calledID{2}, domain{3}, secret{5}, realm{10};
    constexpr Address address{4}, source{11};
    constexpr Address6 address6{12}, source6{13};
    constexpr Flag isBackup{9};
    enum : unsigned { ppp = 1 << 0, login = 1 << 8, wireless = 1 << 10, dhcp = 1 << 12 };
    const Fields usual{authenticationPort(1812), accountingPort(1813), timeout(300), secret("only-a-sample")};
    // One command can serve both sections because `clear` finds its object through `objectOf`.
    const Section::Command clearing{resetStatus, clear, DemoRouter::writePolicy};
    router.add({.path = {5, 1}, .name = "radius server", .kind = Section::ordered, .commands = {clearing, {CMD_POLL, pollServer}},
                .accept = keepingOneFamily({{address, address6}, {source, source6}})}, {
        {usual, services(login | wireless), address("192.0.2.10"), source("192.0.2.1"), calledID("office"), domain("OFFICE"),
         realm("office.example"), comment("the office's server")},
        {usual, services(ppp | dhcp), address6("2001:db8::10"), source6("2001:db8::1"), timeout(1000), isBackup, disabled},
    });

    constexpr Flag accepts{1};
    constexpr Number port{2};
    router.add({.path = {5, 3}, .name = "radius listener", .kind = Section::item, .commands = {clearing, {CMD_POLL, pollListener}}}, {
        {accepts, port(3799)},
    });
}
// clang-format on

} // namespace sample
