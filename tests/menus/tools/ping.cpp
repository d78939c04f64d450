/*
 * Starts Ping and Traceroute from their windows and through the calls ipPing() and macPing(), and
 * checks both the request that leaves and the rows that come back. Most tests send a target with
 * pingTo() and look into the start request it returns. Where the answers matter, a test serves its
 * own rows before it opens the window. takeRequests() empties the record of requests, so that a
 * later check sees only what came after it.
 */
#include "menus/tools/ping.h"

#include "demo/data/office.h"
#include "tests/menus/tools/tooltest.h"

namespace {

using namespace sample;

// A target travels in one of three fields, according to its kind: 1 for IPv4, 14 for IPv6 and 8
// for a MAC address.
constexpr Address host{1};
constexpr Address6 host6{14};
constexpr Mac hostMac{8};
constexpr Number packetSize{3}, through{10};

class PingMenu : public ToolTest {
protected:
    // Meant for targets that the form accepts: a refused one sends no start request of its own
    // that could be returned.
    nv::message pingTo(const Text& address) {
        enter("Ping To", address);
        press("Start");
        return lastAsked(pingPath, CMD_START);
    }
};

TEST_F(PingMenu, PingsUntilItIsStopped) {
    open("Tools", "Ping");
    expectRefused("Ping To", "Start");
    EXPECT_EQ(host.of(pingTo("192.0.2.20")), Ip("192.0.2.20"));
    EXPECT_EQ(title(), "Ping (Running)");
    wait(3000);
    EXPECT_GE(rowCount(), 3);
    EXPECT_EQ(cell(0, "Host"), "192.0.2.20");

    press("Stop");
    EXPECT_EQ(asked(pingPath, CMD_CANCEL).size(), 1u);
    // Forgets the polls made so far. If any were still made after Stop, the check after the wait
    // would find them, while the rows already shown stay.
    takeRequests();
    wait(2000);
    EXPECT_EQ(asked(pingPath, CMD_GETALL).size(), 0u);
    EXPECT_GE(rowCount(), 3);
}

TEST_F(PingMenu, SendsOnlyTheKindOfTargetThatWasTypedLast) {
    open("Tools", "Ping");
    pingTo("192.0.2.20");
    const nv::message byMac = pingTo("02:00:00:00:00:20");
    EXPECT_EQ(hostMac.of(byMac), MacBytes("02:00:00:00:00:20"));
    // The IPv4 address of the ping before must not go along with the MAC address.
    EXPECT_FALSE(byMac.findU32(host.number));
    // Zero addresses of each kind count as no target, just like an empty field.
    for (const char* nobody : {"0.0.0.0", "::", "", "00:00:00:00:00:00"}) {
        enter("Ping To", nobody);
        expectRefused("Ping To", "Start");
    }
}

TEST_F(PingMenu, TheInterfaceWinsOverTheZoneWhileItIsGiven) {
    open("Tools", "Ping");
    EXPECT_FALSE(pingTo("192.0.2.20").findU32(through.number));
    // The typed text is split: the address goes to the IPv6 field, and the zone after the %
    // becomes the id of that interface. An interface chosen in the form takes precedence over the
    // zone.
    const nv::message zoned = pingTo("fe80::1%ether2");
    EXPECT_EQ(host6.of(zoned), Ip6("fe80::1"));
    EXPECT_EQ(through.of(zoned), ether2);
    choose("Interface", "ether3");
    EXPECT_EQ(through.of(pingTo("fe80::1%ether2")), ether3);
}

TEST_F(PingMenu, ShowsTimeoutsAndOnlyTheFiguresThatHaveCome) {
    constexpr Number time{4}, fastest{100}, loss{103};
    constexpr sample::Text summary{104};
    // A time of 0 is a real answer and shown as 0ms, while a missing time and noID both mean
    // timeout. Where a row has an IP and a MAC address, both are shown.
    serve(pingPath, rows({{id(1), host("192.0.2.20"), hostMac("02:00:00:00:00:20"), time(0)},
                          {id(2), host6("2001:db8::1"), time(12)},
                          {id(3), hostMac("02:00:00:00:00:20")},
                          {id(4), host("192.0.2.20"), time(noID), summary("2 of 4"), loss(0), fastest(0)}}));
    open("Tools", "Ping");
    EXPECT_EQ(status(), "0 items|||||");
    pingTo("192.0.2.20");
    wait(1000);
    EXPECT_EQ(column("Host"), "192.0.2.20 - 02:00:00:00:00:20, 2001:db8::1, 02:00:00:00:00:20, 192.0.2.20");
    EXPECT_EQ(column("Time"), "0ms, 12ms, timeout, timeout");
    // A loss and a minimum of 0 have been reported and are shown. The average and the maximum
    // never came, so their places stay empty.
    EXPECT_EQ(status(), "4 items|2 of 4|0% packet loss|Min: 0 ms||");
}

TEST_F(PingMenu, AnAddOnStartsItFromTheDefaults) {
    open("Tools", "Ping");
    turnTo("Advanced");
    // This size belongs to the ping that was typed by hand. The one started by ipPing() must go
    // out with the default of 50 instead.
    enter("Packet Size", "1000");
    turnTo("General");
    pingTo("192.0.2.20");

    ipPing(Ip("192.0.2.30"));
    talk();
    EXPECT_EQ(windows(), "Ping (Running)");
    EXPECT_EQ(textOf("Ping To"), "192.0.2.30");
    EXPECT_EQ(host.of(lastAsked(pingPath, CMD_START)), Ip("192.0.2.30"));
    EXPECT_EQ(packetSize.of(lastAsked(pingPath, CMD_START)), 50u);

    closeAll();
    macPing(MacBytes("02:00:00:00:00:20"));
    talk();
    EXPECT_EQ(hostMac.of(lastAsked(pingPath, CMD_START)), MacBytes("02:00:00:00:00:20"));

    takeRequests();
    // A zero address and a MAC address of two bytes are no targets: the window is there, but
    // nothing is started.
    ipPing(0);
    macPing({1, 2});
    talk();
    EXPECT_EQ(windows(), "Ping");
    EXPECT_TRUE(asked(pingPath, CMD_START).empty());
}

TEST_F(PingMenu, AnAddOnsTargetReplacesWhatWasTyped) {
    open("Tools", "Ping");
    enter("Ping To", "192.0.2.99");
    enter("Timeout", "5000");
    ipPing(Ip("192.0.2.30"));
    talk();
    EXPECT_EQ(windows(), "Ping (Running)");
    // The call resets the other fields too, so the timeout of 5000 is back at 1000.
    EXPECT_EQ(textsOf("Ping To, Timeout"), "192.0.2.30, 1000");
    press("Stop");
    // Starting by hand shows that the new target really is in the form and wasn't just used for
    // one request.
    press("Start");
    EXPECT_EQ(host.of(lastAsked(pingPath, CMD_START)), Ip("192.0.2.30"));
}

TEST_F(PingMenu, TracerouteKeepsTheOrderOfTheHops) {
    const Path path{26};
    constexpr Number firstTime{3}, hops{9};
    // The ids run against the order of the rows, so sorting by id would swap the hops. The second
    // hop has no time, which is shown as a timeout.
    serve(path, rows({{id(2), host("192.0.2.1"), firstTime(3)}, {id(1), host("203.0.113.1"), hops(2)}}));
    open("Tools", "Traceroute");
    EXPECT_FALSE(isEditable("Port"));
    choose("Protocol", "udp");
    EXPECT_TRUE(isEditable("Port"));
    enter("Traceroute To", "203.0.113.1");
    press("Start");
    wait(1000);
    EXPECT_EQ(column("Host"), "192.0.2.1, 203.0.113.1");
    EXPECT_EQ(column("Time 1"), "3ms, timeout");
    EXPECT_EQ(status(), "2 items|Hops: 2");
}

} // namespace
