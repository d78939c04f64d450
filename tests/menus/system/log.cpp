#include "menus/system/logview.h"
#include "tests/menus/menutest.h"

namespace {

using LogMenu = MenuTest;

TEST_F(LogMenu, FollowsTheRouterWithTheNamesOfItsTopicsAndLogs) {
    open("Log");
    LogView* view = shownBelow<LogView>(front()).at(0);
    const auto newest = [&] { return view->getLines().rowAt(view->getLines().size() - 1).entry->message; };
    router.log("something has happened");
    talk();
    wait(100);
    EXPECT_EQ(newest(), "something has happened");
    EXPECT_EQ(Reference(view->getTooltipWindow({180, 5}))->getText(), "system critical");

    chooseCategory("disk");
    EXPECT_EQ(newest(), "router was rebooted without proper shutdown");
    chooseCategory("all");
    EXPECT_EQ(newest(), "something has happened");
}

} // namespace
