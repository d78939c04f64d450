/*
 * Tests the web proxy's settings, its cache command and its rules. The constructor serves the
 * settings, an ordered access list and a cache list, and keeps the settings section so that a test
 * can change the status while the window is open. The tests type, let refreshes or refusals come
 * in between, and look at the messages sent.
 */
#include "tests/menus/ip/iptest.h"

namespace {

using namespace sample;

const Path proxyPath{96, 1}, accessPath{96, 3}, cachePath{96, 5};
constexpr unsigned clearCache = 2, resetCounters = 5;
constexpr Number cacheSize{11}, state{20};
constexpr Address source{8}, parent{3};

class WebProxyMenu : public IpTest {
protected:
    WebProxyMenu() {
        settings = &router.add({.path = proxyPath, .kind = Section::item, .commands = {clearCache}},
                               {{Numbers{2}({8080}), Number{5}(600), Number{6}(600), cacheSize(noID),
                                 state(0), source("0.0.0.0"), parent("192.0.2.3")}});
        router.add({.path = accessPath, .kind = Section::ordered, .commands = {resetCounters}});
        serveList(cachePath);
    }

    Section* settings;
};

TEST_F(WebProxyMenu, WhatIsTypedOutlivesTheRefreshesThatMoveTheStatus) {
    open("IP", "Web Proxy");
    EXPECT_EQ(status(), "stopped");
    EXPECT_EQ(textOf("Max. Cache Size"), "unlimited");
    EXPECT_EQ(textOf("Src. Address"), "");
    enter("Max. Cache Size", "4096");
    enter("Src. Address", "2001:db8::1");
    unset("Parent Proxy");
    // The state changes on the router while three edits are not yet saved. The refresh must bring
    // "running" and leave the edits alone.
    router.set(*settings, itemID, state(1));
    wait(2500);
    EXPECT_EQ(status(), "running");
    press("OK");
    const nv::message saved = lastAsked(proxyPath, CMD_SET);
    // The IPv6 source goes to field 23, not to field 8, which holds the IPv4 one.
    EXPECT_TRUE(saved.includes(Fields{cacheSize(4096), Address6{23}("2001:db8::1")}));
    EXPECT_EQ(parent.of(stored(proxyPath)), 0u);
}

TEST_F(WebProxyMenu, TheCacheIsClearedOnlyAfterAYes) {
    open("IP", "Web Proxy");
    press("Clear Cache");
    EXPECT_EQ(box(), "Clear Cache|Clear all web proxy cache?");
    answer("No");
    EXPECT_TRUE(asked(proxyPath, clearCache).empty());
    // The refusal shows that Yes has sent the command, and its box that a failure is reported.
    router.refuseNext(clearCache, ERROR_FAILED, "busy");
    press("Clear Cache");
    answer("Yes");
    EXPECT_NE(box().find("Couldn't clear cache"), Text::npos) << box();
    answer("OK");
}

TEST_F(WebProxyMenu, OnlyAnAccessRuleThatDeniesRedirects) {
    open("IP", "Web Proxy");
    press("Cache");
    add();
    // A cache rule lacks the field altogether, while an access rule has it but locks it until the
    // action is deny.
    EXPECT_FALSE(hasField("Redirect To"));
    raise("Web Proxy Settings");
    press("Access");
    add();
    EXPECT_FALSE(isEditable("Redirect To"));
    choose("Action", "deny");
    enter("Redirect To", "");
    expectRefused("Redirect To");
    enter("Redirect To", "www.example.com");
    enter("Src. Address", "192.0.2.10-192.0.2.20");
    enter("Dst. Port", "80,8000-8080");
    negate("Dst. Port");
    press("Apply");
    EXPECT_EQ(title(), "Web Proxy Rule <192.0.2.10-192.0.2.20>");
    // Ports are sent in pairs of first and last: 80 becomes 80, 80 and the range 8000, 8080.
    EXPECT_TRUE(lastAsked(accessPath, CMD_ADDOBJ)
                    .includes(Fields{Flag{3010}, Flag{3208}, Flag{24}, Numbers{3006}({80, 80, 8000, 8080})}));
    press("Reset Counters");
    // The reset names the rule it is for; the one just added has the id 1.
    EXPECT_EQ(id.of(lastAsked(accessPath, resetCounters)), 1u);
}

} // namespace
