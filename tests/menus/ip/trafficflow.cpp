/*
 * Tests the Traffic Flow window and its targets. The settings and the polled counters use the same
 * field number for different things, so the first test shows both pages and then saves; the second
 * follows which fields a version unlocks.
 */
#include "demo/data/office.h"
#include "tests/menus/ip/iptest.h"

namespace {

using namespace sample;
using TrafficFlowMenu = IpTest;

const Path settingsPath{97, 1}, targetsPath{97, 2};

TEST_F(TrafficFlowMenu, TheCountersAndTheSettingsShareNumbersAndStayApart) {
    constexpr Numbers interfaces{2};
    constexpr Number cacheEntries{4}, unmanagedBytes{4};
    serveItem(settingsPath, {interfaces({noID}), cacheEntries(4096), Number{6}(1800), Number{7}(15)});
    // The poll answers 8192 in field 4, where the settings have 4096. If the two were merged,
    // Cache Entries would show and save the wrong one.
    router.answerNext(CMD_POLL, unmanagedBytes(8192));
    open("IP", "Traffic Flow");
    turnTo("Status");
    EXPECT_EQ(textOf("Unmanaged Bytes"), "8192");
    turnTo("General");
    EXPECT_EQ(textOf("Cache Entries"), "4k");
    EXPECT_TRUE(choices("Cache Entries").starts_with("1k, 2k, 4k, 8k, 16k"));

    // Position 0 already holds the served noID, so the new interfaces go to 1 and 2.
    choose("Interfaces", "local", 1);
    choose("Interfaces", "ether2", 2);
    // One second below a minute is refused and the full minute is taken.
    enter("Active Flow Timeout", "00:00:59");
    expectRefused("Active Flow Timeout");
    enter("Active Flow Timeout", "00:01:00");
    press("OK");
    EXPECT_TRUE(
        lastAsked(settingsPath, CMD_SET).includes(Fields{interfaces({noID, 0, ether2}), cacheEntries(4096)}));
}

TEST_F(TrafficFlowMenu, OnlyVersion9HasTemplates) {
    serveItem(settingsPath, {});
    serveList(targetsPath);
    open("IP", "Traffic Flow");
    press("Targets");
    add();
    EXPECT_FALSE(isEditable("v9 Template Refresh") || isEditable("v9 Template Timeout"));
    choose("Version", "9");
    EXPECT_TRUE(isEditable("v9 Template Refresh") && isEditable("v9 Template Timeout"));
    EXPECT_EQ(textOf("v9 Template Timeout"), "1800");
}

} // namespace
