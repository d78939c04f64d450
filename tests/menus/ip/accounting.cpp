/*
 * Checks the IP Accounting window and those opened from it, by the commands that reach the router
 * and by the settings that survive a hasty save.
 */
#include "tests/menus/ip/iptest.h"

namespace {

using namespace sample;
using AccountingMenu = IpTest;

TEST_F(AccountingMenu, EachOfItsWindowsHasItsOwnCommands) {
    // Two sections share path 46, so only the command numbers tell them apart. Path 50 swaps the
    // pair: there 1 reads and 2 writes.
    router.add({.path = {46}, .kind = Section::item, .getCommand = 2, .setCommand = 1}, {{Number{20}(256)}});
    router.add({.path = {46}, .access = Section::readOnly, .commands = {3}});
    router.add({.path = {50}, .kind = Section::item, .getCommand = 1, .setCommand = 2}, {{Flag{3}}});
    open("IP", "Accounting");
    EXPECT_EQ(textOf("Threshold"), "256");
    // Drops what opening the window sent, so that the next comparison sees the save alone.
    takeRequests();
    press("Enable Accounting");
    press("Apply");
    EXPECT_EQ(takeRequests(), "46 command 1");

    press("Web Access");
    EXPECT_EQ(textOf("Accessible via Web"), "yes");
    enter("Address", "192.0.2.0/24");
    press("OK");
    EXPECT_EQ(takeRequests(), "50 command 1; 50 command 2");

    press("Snapshot");
    press("Take Snapshot");
    EXPECT_EQ(takeRequests(), "46 list 5; 46 command 3");
}

TEST_F(AccountingMenu, AnOKThatOutrunsTheSettingsChangesOnlyWhatWasEdited) {
    constexpr unsigned getCommand = 2;
    logIn();
    // With its first fetch refused, the window shows a threshold of 0 instead of the router's 256.
    router.refuseNext(getCommand, ERROR_NOTALLOWED);
    open("IP", "Accounting");
    ASSERT_EQ(textOf("Threshold"), "0");
    press("Account Local Traffic");
    // Holds back the next settings for two seconds, so OK is pressed before they come. Saving the
    // shown 0 would overwrite the 256.
    router.delayNext(getCommand, 2000);
    press("OK");
    answer("OK");
    press("OK");
    wait(2000);
    EXPECT_EQ(windows(), "");
    open("IP", "Accounting");
    EXPECT_EQ(textsOf("Enable Accounting, Account Local Traffic, Threshold"), "yes, yes, 256");
}

} // namespace
