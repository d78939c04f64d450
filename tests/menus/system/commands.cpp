// What acts on the router as a whole, its packages, stores and disks.
#include "tests/menus/system/systemtest.h"
#include "wtk/persist/settings.h"

namespace {

using namespace sample;

const Path wholeRouter{24}, preferences{13, 6};

class SystemCommands : public SystemMenu {
protected:
    // The router takes them and stays as it is.
    SystemCommands() {
        // Each number is used below: 5 reboots, 6 shuts down, 7 resets the configuration, 9
        // downgrades and 10 makes the support file.
        router.add({.path = wholeRouter, .kind = Section::commandsOnly, .commands = {5, 6, 7, 9, 10}});
    }
};

// Each pair holds the menu entry, which also starts the title of the question, and the requests
// that a Yes must send, in their order.
class GoingDown : public SystemCommands,
                  public testing::WithParamInterface<std::pair<const char*, const char*>> {};

TEST_P(GoingDown, AsksFirstAndSendsTheSettingsAhead) {
    const auto [entry, requests] = GetParam();
    openSystem(entry);
    EXPECT_TRUE(box().starts_with(Text(entry) + "|Do you want to")) << box();
    answer("No");
    EXPECT_TRUE(asked(preferences, CMD_SET).empty());
    EXPECT_TRUE(asked(wholeRouter, 5).empty() && asked(wholeRouter, 6).empty());
    wait(7000); // until the resources are no longer asked for
    openSystem(entry);
    // Drops the requests that opening the entry has made, so that the comparison below sees just
    // what the Yes sends.
    takeRequests();
    answer("Yes");
    // One string holds the order too: for Reboot, the set on 13,6 has to come before command 5 on
    // 24, or the router would go down without the settings.
    EXPECT_EQ(takeRequests(), requests);
}

// The router stays up here, as after a refusal: the session goes on.
TEST_P(GoingDown, SavesTheWindowsThatAreOpenEachTime) {
    const auto goDown = [&] {
        openSystem(GetParam().first);
        answer("Yes");
        // The windows are saved as raw array 1 of the settings, so its size tells how many records
        // a save holds.
        return lastAsked(preferences, CMD_SET).getRawArray(1);
    };
    open("IP", "Addresses");
    open("IP", "Pool");
    // The same two windows are open at both saves. If the second added its records to those of the
    // first, the count would grow.
    const unsigned records = goDown().size();
    EXPECT_EQ(goDown().size(), records) << "the records of the save before have gone";
    open("IP", "ARP");
    const Text opened = windows();
    const auto saved = goDown();
    // With nothing left open, the windows compared below can come only from the saved records. ARP
    // was opened after the first two saves, so it must come from the last one.
    closeAll();
    loadSettings(saved);
    loadAllSettings();
    talk();
    EXPECT_EQ(windows(), opened);
}

INSTANTIATE_TEST_SUITE_P(By, GoingDown,
                         testing::Values(std::pair{"Reboot", "13,6 set; 24 command 5"},
                                         std::pair{"Shutdown", "13,6 set; 24 command 6"}));

TEST_F(SystemCommands, AResetAsksAndTellsOfARefusal) {
    openSystem("Reset Configuration");
    press("Reset Configuration");
    answer("No");
    EXPECT_TRUE(asked(wholeRouter, 7).empty());
    // Set after the No, which sends no command 7, so the refusal meets the reset that is confirmed
    // next.
    router.refuseNext(7, ERROR_NOTALLOWED);
    openSystem("Reset Configuration");
    press("Reset Configuration");
    answer("Yes");
    EXPECT_NE(box().find("Could't reset configuration"), Text::npos) << box();
    answer("OK");
    for (unsigned option : {1, 3, 4}) EXPECT_FALSE(lastAsked(wholeRouter, 7).getBool(option, true)) << option;
}

TEST_F(SystemCommands, TheSupportFileNeedsAName) {
    open("Make Kernix.kxr");
    EXPECT_EQ(textOf("File Name"), "kernix.kxr");
    EXPECT_GT(widgetsOf("File Name").at(0)->getBounds().width(), 100) << "the whole name shows";
    // An empty name is refused in the form itself: command 10 goes out only after a name has been
    // entered.
    enter("File Name", "");
    EXPECT_EQ(refusalOf("Make it!"), "Wrong File Name");
    EXPECT_TRUE(asked(wholeRouter, 10).empty());
    enter("File Name", "help.kxr");
    press("Make it!");
    EXPECT_EQ(lastAsked(wholeRouter, 10).getString(1), "help.kxr");
}

TEST_F(SystemCommands, OnlyCommandsChangePackages) {
    const Path path{21};
    serveList(path, {{id(3), sample::Text{1}("routing"), Number{7}(0)}}, {1, 2, 3, 4});
    openSystem("Packages");
    EXPECT_EQ(cell("routing", "Scheduled"), "");
    EXPECT_FALSE(find("Add") || find("Remove"));
    select("routing");
    // The row is selected once and stays so through all four presses; each button sends its own
    // command with the id of that package, 3.
    for (auto [button, command] : {std::pair{"Unschedule", 1}, std::pair{"Uninstall", 2},
                                   std::pair{"Disable", 3}, std::pair{"Enable", 4}}) {
        press(button);
        EXPECT_EQ(id.of(lastAsked(path, command)), 3u) << button;
    }
    EXPECT_TRUE(asked(path, CMD_SETOBJ).empty());

    press("Downgrade");
    EXPECT_EQ(box(), "Confirm Reboot|To downgrade, router needs to be rebooted, reboot?");
    answer("Yes");
    // Unlike the four commands above, this one goes to the whole router and names no package,
    // though a row is selected.
    EXPECT_FALSE(lastAsked(wholeRouter, 9).findU32(STD_ID));
}

TEST_F(SystemCommands, TheMirrorIsNotCheckedTooOften) {
    serveItem({72, 4}, {});
    openSystem("Auto Upgrade");
    turnTo("Upgrade Package Sources");
    press("Mirror");
    // One second below the limit: 7 * 60 + 11 = 431 seconds are refused, while 432, entered next,
    // are taken.
    enter("Check Interval", "00:07:11");
    EXPECT_EQ(refusalOf("Apply"), "Wrong Check Interval");
    enter("Check Interval", "00:07:12");
    EXPECT_EQ(refusalOf("Apply"), "");
}

class StoresMenu : public SystemMenu {
protected:
    StoresMenu() {
        serveList({79, 3}, {{id(1), listedName("cache")}});
        serveList(diskPath, {{id(7), sample::Text{1}("usb1")}}, {formatDrive});
        // Both stores lie on disk 7, which is usb1 in the list above. They differ in state, where
        // 0 shows as the active flag and 1 shows no flag.
        serveList(storePath,
                  {{id(1), name("first"), type(1), disk(7), state(0)},
                   {id(2), name("second"), type(1), disk(7), state(1)}},
                  {copy});
    }

    const Path storePath{79, 1}, diskPath{79, 2};
    static constexpr sample::Text name{9};
    static constexpr Number type{2}, disk{3}, state{6};
    static constexpr unsigned copy = 3, formatDrive = 2;
};

TEST_F(StoresMenu, TypeAndDiskAreChosenOnce) {
    openSystem("Stores");
    EXPECT_EQ(flags("first"), "active");
    EXPECT_EQ(flags("second"), "");
    add();
    EXPECT_EQ(editableOf("Type, Disk, Activate"), "Type, Disk, Activate");
    EXPECT_FALSE(hasField("Status"));
    enter("Name", "third");
    press("OK");
    // No disk was chosen in the form, yet 7 is sent: the form starts with usb1, the one disk there
    // is.
    EXPECT_EQ(disk.of(lastAsked(storePath, CMD_ADDOBJ)), 7u);

    openRow("second");
    // All three fields show for a store that exists, but of Name, Type and Disk only the name can
    // still be edited.
    EXPECT_EQ(shownOf("Type, Disk, Status"), "Type, Disk, Status");
    EXPECT_EQ(editableOf("Name, Type, Disk"), "Name");
    enter("Name", "renamed");
    press("OK");
    EXPECT_EQ(state.of(stored(storePath, 2)), 1u) << "the flag shares the field, and doesn't write it";
}

TEST_F(StoresMenu, AStoreIsCopiedToADiskOrAnotherStore) {
    openSystem("Stores");
    openRow("first");
    press("Copy");
    choose("Store", "second");
    // Stores and disks stand in one list, and the store that the form was opened from is among
    // them.
    EXPECT_EQ(choices("To"), "first, second, usb1");
    choose("To", "usb1");
    press("Copy");
    const nv::message sent = lastAsked(storePath, copy);
    // The form was opened from the first store, but the choice made in it counts, so id 2 is sent.
    // Field 1 carries the target, 7 for usb1, and field 4 is true with this disk as the target.
    EXPECT_EQ(id.of(sent), 2u);
    EXPECT_EQ(sent.getU32(1), 7u);
    EXPECT_TRUE(sent.getBool(4));
}

TEST_F(StoresMenu, ACopyStartsWithTheStoreFromWhichItWasOpened) {
    openSystem("Stores");
    // Begins with the second row, so a form that just took the first store in the list would fail
    // at once.
    for (const char* store : {"second", "first"}) {
        select(store);
        press("Copy");
        EXPECT_EQ(textOf("Store"), store);
        raise("Store List");
    }
    // The same must hold when Copy is pressed in the form of a store instead of in the list.
    openRow("second");
    press("Copy");
    EXPECT_EQ(textOf("Store"), "second");
}

TEST_F(StoresMenu, ADiskIsFormattedOnlyWhenTheUserAgrees) {
    openSystem("Stores");
    turnTo("Disks");
    select("usb1");
    press("Format Drive");
    EXPECT_EQ(box(), "Format Drive|All disk data will be lost! Format anyway?");
    answer("No");
    EXPECT_TRUE(asked(diskPath, formatDrive).empty());
    // The No has left the row selected, so the same button asks again, and only this Yes sends the
    // command.
    press("Format Drive");
    answer("Yes");
    EXPECT_EQ(id.of(lastAsked(diskPath, formatDrive)), 7u);
}

} // namespace
