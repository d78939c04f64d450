/*
 * Opens the Log window of the whole client and feeds it through the test router. One test follows
 * new messages, topic names and the choice of a log, the other the arrow keys.
 */
#include "menus/system/logview.h"
#include "tests/menus/menutest.h"

namespace {

using LogMenu = MenuTest;

TEST_F(LogMenu, FollowsTheRouterWithTheNamesOfItsTopicsAndLogs) {
    open("Log");
    LogView* view = shownBelow<LogView>(front()).at(0);
    // Asks for the lines anew at each call, since they change with the log and the category.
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

TEST_F(LogMenu, IsScrolledByTheArrows) {
    for (int line = 0; line < 60; ++line) router.log("something has happened");
    open("Log");
    wait(100);
    LogView* view = shownBelow<LogView>(front()).at(0);
    view->requestFocus();
    const int last = view->getTopLine();
    // Two steps up need two lines above the end. Up, up and down then leave the view one line
    // higher.
    ASSERT_GT(last, 1);
    for (int key : {VK_UP, VK_UP, VK_DOWN}) testdesk::stroke(key);
    EXPECT_EQ(view->getTopLine(), last - 1);
    EXPECT_TRUE(view->hasFocus());
}

} // namespace
