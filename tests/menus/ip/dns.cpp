/*
 * Checks the DNS settings window and the Static and Cache windows opened from it, mostly where an
 * address can be of either family. Each test first gives the router its settings or lists, then
 * opens the window and compares the texts shown with the messages sent. One test also controls the
 * timing of replies, to let an old one arrive after a save.
 */
#include "tests/menus/ip/iptest.h"

namespace {

using namespace sample;
using DnsMenu = IpTest;

const Path cachePath{14, 1}, settingsPath{14, 2}, staticPath{14, 3};
constexpr sample::Text name{1};
constexpr Address address{5};
constexpr Address6 address6{19};

TEST_F(DnsMenu, ServersAreOfEitherFamilyAndNeverZero) {
    constexpr NestedList servers{10}, dynamicServers{11};
    constexpr Address server{1};
    constexpr Address6 server6{2};
    serveItem(settingsPath, {servers({{server("192.0.2.53")}, {server6("2001:db8::53")}}),
                             dynamicServers({{server("203.0.113.1")}})});
    open("IP", "DNS");
    EXPECT_EQ(textOf("Servers"), "192.0.2.53, 2001:db8::53");
    EXPECT_EQ(textOf("Dynamic Servers"), "203.0.113.1");
    // The family that an entry lacks reads as zero in the messages below, so a typed zero would
    // look like no address.
    for (const char* zero : {"0.0.0.0", "::"}) {
        enter("Servers", zero);
        expectRefused("Servers");
    }

    // Each entry changes family: the first was IPv4 and becomes IPv6, the second the reverse. The
    // old family's field must not linger in either.
    enter("Servers", "2001:db8::1");
    enter("Servers", "192.0.2.2", 1);
    press("Apply");
    EXPECT_EQ(textOf("Servers"), "2001:db8::1, 192.0.2.2");
    const nv::message saved = lastAsked(settingsPath, CMD_SET);
    ASSERT_EQ(servers.of(saved).size(), 2u);
    EXPECT_EQ(server.of(servers.of(saved)[0]), 0u) << "the router would go on asking the old one";
    EXPECT_EQ(server6.of(servers.of(saved)[1]), Ip6());
    // The dynamic servers are shown in the window but aren't part of what it saves.
    EXPECT_TRUE(dynamicServers.of(saved).empty());
}

TEST_F(DnsMenu, APollTakesNoSaveBack) {
    constexpr Number cacheSize{4};
    constexpr int pollPeriod = 3000;
    serveItem(settingsPath, {cacheSize(2048), Number{9}(4096)});
    open("IP", "DNS");
    enter("Cache Size", "4096");
    const unsigned fetches = asked(settingsPath, CMD_GET).size();
    // Steps through one poll period until a new fetch has gone out, setting the delay again at
    // each step so that it is still in force for that fetch. Its reply, with the old 2048, is then
    // on its way when Apply is pressed.
    for (int time = 0; time <= pollPeriod && asked(settingsPath, CMD_GET).size() == fetches; time += 100) {
        router.delayNext(CMD_GET, 1000); // more than once: the main window polls too
        wait(100);
    }
    press("Apply");
    // Lets the delayed reply come in; the field must still show 4096 afterwards.
    wait(1000);
    EXPECT_EQ(textOf("Cache Size"), "4096");
    // A second save that edits another field shows that the old size didn't creep back into what
    // is sent.
    enter("Max UDP Packet Size", "512");
    press("OK");
    EXPECT_EQ(cacheSize.of(stored(settingsPath)), 4096u);
}

TEST_F(DnsMenu, AStaticEntrySendsOnlyTheFamilyThatItHas) {
    serveList(staticPath, {{name("printer"), address("192.0.2.20")}});
    open("IP", "DNS");
    press("Static");
    EXPECT_EQ(title(), "DNS Static");
    openRow("printer");
    enter("Address", "2001:db8::20");
    press("OK");
    EXPECT_EQ(address6.of(lastAsked(staticPath, CMD_SETOBJ)), Ip6("2001:db8::20"));
    EXPECT_EQ(address.of(lastAsked(staticPath, CMD_SETOBJ)), 0u);
}

TEST_F(DnsMenu, TheCacheShowsWhicheverDataCameAndIsFlushedAsAWhole) {
    using T = sample::Text;
    constexpr unsigned flush = 1;
    // Each entry fills different data fields. Where there are two, they are joined by a slash, and
    // a number of 0 still counts: entry e gives 0/mail.example.com.
    router.add({.path = cachePath, .access = Section::readOnly, .commands = {flush}},
               {{name("a"), address("192.0.2.1")},
                {name("b"), address6("2001:db8::1")},
                {name("c"), T{6}("www.example.com")},
                {name("d"), T{7}("arm"), T{8}("os")},
                {name("e"), Number{9}(0), T{10}("mail.example.com")},
                {name("f"), T{11}("hello")}});
    open("IP", "DNS");
    press("Cache");
    EXPECT_EQ(column("Data"), "192.0.2.1, 2001:db8::1, www.example.com, arm/os, 0/mail.example.com, hello");
    EXPECT_EQ(buttons(), "Flush Cache");
    // A row is selected to prove that it makes no difference: the flush carries no id, which reads
    // as 0.
    select("a");
    press("Flush Cache");
    ASSERT_EQ(asked(cachePath, flush).size(), 1u);
    EXPECT_EQ(id.of(lastAsked(cachePath, flush)), 0u);
}

} // namespace
