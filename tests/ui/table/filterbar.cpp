/*
 * Serves three hosts from a simulated router, works the table's filter bar with keys and clicks,
 * and compares the rows left on show with the state of the bar. The constructor serves the hosts
 * before a test opens the pane, through open() or, with the bar, through openBar(). The helpers
 * look up the condition rows anew at each call, so indexes go by the rows as they stand after one
 * is added or removed. What is typed takes effect only once it is applied, by Enter or by the
 * bar's own button, and several tests look at both sides of that moment.
 */
#include "tests/client.h"
#include "tests/ui/tablepane/panetest.h"
#include "ui/table/filterrow.h"
#include "values/filters/filters.h"
#include "wtk/bars/toolbarbutton.h"
#include "wtk/edit/icombobox.h"
#include "wtk/edit/itextedit.h"

namespace {

using namespace hosts;

// Written as 0xRRGGBB. Each has a single full channel, so isWrittenIn can use it both as the mask
// and as the value sought.
constexpr std::uint32_t blue = 0x0000FF, red = 0xFF0000;

SectionPlan filteringByNetwork() {
    SectionPlan plan;
    plan.addressField = address.number;
    plan.maskField = mask.number;
    return plan;
}

class FilterBar : public PaneTest {
protected:
    FilterBar() {
        // The keys follow this order: db is 1, mail 2 and web 3, as find() and router.set() use
        // them below.
        serve({{name("db"), load(70), zone(0), address("10.1.0.0"), mask("255.255.0.0"), password("tiger")},
               {name("mail"), load(3), zone(1), address("10.1.2.0"), mask("255.255.255.0"),
                sample::comment("Old")},
               {name("web"), load(40), zone(1), address("10.2.0.0"), mask("255.255.0.0"), password("lion")}},
              filteringByNetwork());
    }
    // One test shows the passwords; this hides them again even when a failed ASSERT ends that test
    // early.
    ~FilterBar() override { setHidingPasswords(true); }

    void openBar() {
        open();
        // The F key opens the bar only from the table, so the focus has to be there first.
        table()->requestFocus();
        press('F');
    }
    vector<FilterRow*> conditions() { return findAll<FilterRow>(table()); }
    IComboBox* combo(int row, int which) { return findAll<IComboBox>(conditions()[row])[which]; }
    IWindow* value(int row) { return findAll<ITextEdit>(conditions()[row])[0]; }
    // The column has to be chosen first, since a change of column brings other operators and
    // empties the value.
    void enter(int row, const char* column, const char* op, const char* text) {
        choose(combo(row, 0), column);
        choose(combo(row, 1), op);
        click(value(row));
        testdesk::type(text);
    }
    void clickInRow(int row, const char* label) {
        click(findButton(conditions()[row], label));
        // Longer than the 500 ms that Windows allows by default for a double click, so two clicks
        // on one spot stay two.
        testdesk::advance(600);
    }
    // This is the button inside the table, which applies the conditions. clickButton("Filter")
    // presses the toolbar's button of the same label, which opens and closes the bar.
    bool canApply() { return findButton(table(), "Filter")->isEnabled(); }

    // All that the combo box offers, from the top of its list.
    static string offered(IComboBox* choice) {
        string names, above;
        click(choice);
        // Walks down until a stroke no longer changes the text, which is how the end of the list
        // shows. An empty list ends at once, as its text equals the empty start value. The walk
        // leaves the last entry chosen, so callers choose again if they need another.
        for (testdesk::stroke(VK_HOME); !(choice->getText() == above); testdesk::stroke(VK_DOWN))
            names += (above = choice->getText()) + ',';
        testdesk::stroke(VK_RETURN);
        return names;
    }
    // Whether its text is more of that colour than black.
    static bool isWrittenIn(IWindow* control, std::uint32_t color) {
        testdesk::settle();
        const testdesk::Picture picture = testdesk::window(control->getHandle());
        const Rect area = control->getBounds();
        for (int y = area.top; y < area.bottom; ++y)
            for (int x = area.left; x < area.right; ++x) {
                const std::uint32_t pixel = picture.at(x, y);
                // The first test passes for white too, so the second asks for little green:
                // 0x4040FF, the edge of a blue letter, has full blue and green 0x40 and counts,
                // while white has green 0xFF and black has no blue.
                if ((pixel & color) == color && (pixel & 0xFF00) < 0x8000) return true;
            }
        return false;
    }
};

TEST_F(FilterBar, TheKeyAndTheButtonOpenAndCloseIt) {
    openBar();
    ASSERT_EQ(conditions().size(), 1u);
    EXPECT_EQ(combo(0, 0)->getText() + " " + combo(0, 1)->getText(), "Name contains");
    EXPECT_FALSE(canApply());
    // The blanks around the letter are dropped when it is applied, or neither db nor web would
    // match.
    testdesk::type(" b ");
    EXPECT_TRUE(canApply() && isWrittenIn(value(0), blue));
    EXPECT_EQ(rows(), "db mail web");
    press(VK_RETURN);
    EXPECT_EQ(rows(), "db web");
    EXPECT_EQ(status(), "2 items out of 3");
    EXPECT_FALSE(canApply() || isWrittenIn(value(0), blue));

    // Closing the bar also lifts its filter, and what was typed is not kept for the next opening.
    clickButton("Filter");
    EXPECT_TRUE(conditions().empty() && table()->hasFocus());
    EXPECT_EQ(rows(), "db mail web");
    press('F');
    EXPECT_EQ(value(0)->getText(), "");
    EXPECT_FALSE(canApply());
}

TEST_F(FilterBar, ColumnsBringTheirOperatorsAndValues) {
    openBar();
    window->insertColumn("Dynamic", boolFilter(field(&Host::dynamic)));
    EXPECT_EQ(offered(combo(0, 0)), "Comment,Dynamic,Load,Name,Network,Zone,");
    choose(combo(0, 0), "Load");
    EXPECT_EQ(offered(combo(0, 1)), "is,is not,<,<=,>,>=,");

    // Only mail has a comment. Rows without one count as not containing the text, so db and web
    // stay.
    enter(0, "Comment", "contains not", "Old");
    EXPECT_EQ(offered(combo(0, 1)), "contains,contains not,");
    press(VK_RETURN);
    EXPECT_EQ(rows(), "db web");

    choose(combo(0, 0), "Zone");
    EXPECT_EQ(value(0)->getText(), "");
    EXPECT_TRUE(canApply()); // what is in force is no longer what is shown
    choose(combo(0, 1), "is");
    // A zone is picked from a list, not typed; the strokes arrive at border, the zone of mail and
    // web.
    click(value(0));
    testdesk::stroke(VK_DOWN);
    testdesk::stroke(VK_DOWN);
    testdesk::stroke(VK_RETURN);
    EXPECT_EQ(value(0)->getText(), "border");
    press(VK_RETURN);
    EXPECT_EQ(rows(), "mail web");

    testdesk::stroke(VK_BACK);
    EXPECT_TRUE(canApply());
}

TEST_F(FilterBar, AllRowsMustHoldAndAWrongOneIsLeftOut) {
    openBar();
    enter(0, "Name", "contains", "b");
    clickInRow(0, "Add");
    enter(1, "Load", "<", "many");
    // The new row goes right below the one whose button was clicked, so the wrong condition moves
    // from row 1 to row 2 and the blank one takes its place.
    clickInRow(0, "Add");
    ASSERT_EQ(conditions().size(), 3u);
    EXPECT_TRUE(value(1)->hasFocus());
    EXPECT_EQ(value(1)->getBounds().left, value(2)->getBounds().left);
    EXPECT_LT(value(1)->getBounds().top, value(2)->getBounds().top);
    testdesk::type("  ");
    // The blank row is skipped and "many" is no number, so only the name counts. The wrong row
    // turns red and gets the focus, and the button stays enabled because that row is not in force.
    click(findButton(table(), "Filter"));
    EXPECT_EQ(rows(), "db web");
    EXPECT_TRUE(canApply() && value(2)->hasFocus() && isWrittenIn(value(2), red));

    // Four strokes, one for each letter of "many".
    for (int i = 0; i < 4; ++i) testdesk::stroke(VK_BACK);
    testdesk::type("50");
    press(VK_RETURN);
    EXPECT_EQ(rows(), "web");
    EXPECT_FALSE(canApply());

    // The filter stays in force for later changes: db falls below 50 and comes in, web rises to 90
    // and goes.
    router.set(*list, 1, load(10));
    router.set(*list, 3, load(90));
    talk();
    EXPECT_EQ(rows(), "db");
}

TEST_F(FilterBar, RemovingTheLastRowLeavesAnEmptyOne) {
    openBar();
    enter(0, "Name", "is", "db");
    clickInRow(0, "Add");
    press(VK_RETURN);
    clickInRow(1, "Remove");
    EXPECT_TRUE(value(0)->hasFocus());
    EXPECT_FALSE(canApply());
    // The last row is replaced by a blank one, but db stays alone on show until Enter applies the
    // blank.
    clickInRow(0, "Remove");
    ASSERT_EQ(conditions().size(), 1u);
    EXPECT_EQ(value(0)->getText(), "");
    EXPECT_EQ(rows(), "db");
    press(VK_RETURN);
    EXPECT_EQ(rows(), "db mail web");
}

TEST_F(FilterBar, ASecretCannotBeFilteredByWhileItIsHidden) {
    setHidingPasswords(false);
    openBar();
    enter(0, "Password", "contains", "ti");
    clickInRow(0, "Add");
    enter(1, "Name", "contains", "b");
    press(VK_RETURN);
    EXPECT_EQ(rows(), "db");

    // Hiding drops the password condition at once, without Enter, while the condition on the name
    // stays in force.
    setHidingPasswords(true);
    EXPECT_EQ(rows(), "db web");
    EXPECT_EQ(value(0)->getText(), "");
    EXPECT_EQ(offered(combo(0, 0)), "Comment,Load,Name,Network,Zone,");
}

TEST_F(FilterBar, TooManyObjectsOpenItWithWhatTheRouterCanFilterBy) {
    map->setFetchArgument(2, "There are too many hosts to show them all.\n");
    open();
    ASSERT_EQ(conditions().size(), 1u);
    EXPECT_TRUE(dynamic_cast<ToolbarButton*>(button("Filter"))->isDown());
    EXPECT_EQ(combo(0, 0)->getText() + " " + combo(0, 1)->getText(), "Network in");
    testdesk::type("10.1.0.0/16");
    press(VK_RETURN);
    EXPECT_EQ(rows(), "db mail");
    EXPECT_EQ(status(), "2 items out of 3");
    // The host web is missing from the map itself and not just from the table, so it was the
    // router that filtered.
    EXPECT_FALSE(map->find(3));

    choose(combo(0, 1), "is");
    press(VK_RETURN);
    EXPECT_EQ(rows(), "db");
    EXPECT_FALSE(map->find(2));
    EXPECT_EQ(offered(combo(0, 0)), "Comment,Load,Name,Network,Zone,");

    clickButton("Filter"); // and they are too many again
    talk();
    EXPECT_EQ(rows(), "");
    EXPECT_EQ(offered(combo(0, 0)), "Network,");
}

TEST_F(FilterBar, TheRouterStopsFilteringWhenTheWindowCloses) {
    openBar();
    enter(0, "Network", "in", "10.1.0.0/16");
    press(VK_RETURN);
    // The condition narrows the map itself, so it has to be lifted when the window goes, or the
    // next window would miss web.
    ASSERT_FALSE(map->find(3));
    reopen();
    EXPECT_TRUE(conditions().empty());
    EXPECT_EQ(rows(), "db mail web");
}

TEST_F(FilterBar, ItsConditionsGoAlongToAnotherMap) {
    // After the second serve, map is the new one; the old one is kept here to see that it gets its
    // filtered host back.
    IObjectMap* first = map;
    openBar();
    enter(0, "Network", "in", "10.1.0.0/16");
    press(VK_RETURN);
    window->setMap(serve({{name("far"), address("10.2.0.0"), mask("255.255.0.0")},
                          {name("near"), address("10.1.0.0"), mask("255.255.0.0")}},
                         filteringByNetwork()));
    talk();
    EXPECT_EQ(rows(), "near");
    EXPECT_FALSE(map->find(1));
    EXPECT_TRUE(first->find(3));
}

TEST_F(FilterBar, AFetchThatFailsBehindAnotherWindowLeavesThatInFront) {
    open();
    clickRow("db");
    press('C');
    IWindow* typedIn = IWindow::getFocusWindow();
    ASSERT_NE(typedIn->getTopParent(), frame());
    // The refusal is set before the refresh because it applies to the next fetch.
    router.refuseNext(CMD_GETALL, ERROR_NOTIMP);
    map->refreshAll(0);
    talk();
    EXPECT_EQ(conditions().size(), 1u);
    EXPECT_TRUE(typedIn->hasFocus());
    EXPECT_EQ(main->desktop->getActivePane(), typedIn->getTopParent());
}

TEST_F(FilterBar, OnceClosedItComesBackOnlyForANewFailure) {
    // Returns the number of condition rows after a fetch: 1 when the bar is open, 0 when it is
    // closed.
    const auto fetch = [this](bool fails) {
        if (fails) router.refuseNext(CMD_GETALL, ERROR_FAILED);
        map->refreshAll(0);
        talk();
        return conditions().size();
    };
    open();
    ASSERT_EQ(fetch(true), 1u);
    clickButton("Filter");
    EXPECT_EQ(fetch(true), 0u);
    // A fetch that succeeds ends the row of failures, so the next failure counts as new and opens
    // the bar again.
    EXPECT_EQ(fetch(false), 0u);
    EXPECT_EQ(fetch(true), 1u);
}

TEST_F(FilterBar, ItIsBlankWhileThereIsNothingToFilterBy) {
    router.refuseNext(CMD_GETALL, ERROR_NOTIMP);
    open([this](ITableWindow* filled) { filled->setMap(map); });
    ASSERT_EQ(conditions().size(), 1u);
    clickInRow(0, "Add");
    EXPECT_EQ(combo(0, 0)->getText() + combo(1, 0)->getText() + combo(1, 1)->getText(), "");
    // Once a fetch succeeds there are columns to offer, and both blank rows fill themselves in.
    map->refreshAll(0);
    talk();
    for (int row : {0, 1})
        EXPECT_EQ(combo(row, 0)->getText() + " " + combo(row, 1)->getText(), "Comment contains");
}

} // namespace
