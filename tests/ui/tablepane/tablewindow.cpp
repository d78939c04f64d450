/*
 * Checks what a table window remembers: sorting, grouping, inline comments, the chosen tab and the
 * records behind them. The tests change the layout with mouse and keys, then bring the window back
 * by reopen(), which destroys it first, or by restart(), which finds it still open. Others hand
 * records straight to save() and load(), some of them spoiled, to see which parts are taken over.
 */
#include "tests/ui/tablepane/panetest.h"
#include "wtk/edit/itextedit.h"
#include "wtk/persist/settings.h"

namespace {

using namespace hosts;

// Name is 100 wide and Load the next 100, so this x lies in the header of Load.
constexpr int loadHeader = 180;
constexpr int showCategoriesItem = 1, inlineCommentsItem = 3;

class TableWindowTest : public PaneTest {
protected:
    // The printers are served last, so a plain open() shows them unless a test sets map itself.
    TableWindowTest() {
        servers = serve({{name("db"), load(70)}, {name("mail"), load(3)}, {name("web"), load(40)}});
        printers = serve({{name("hall"), load(9)}, {name("lab"), load(2)}});
    }
    void openTabs() {
        open(
            [this](ITableWindow* filled) {
                // setMap() and addColumns() work on the pane added last, so addPane() has to come
                // first in each round. Afterwards the window still works on the printers, although
                // the first tab is the one shown.
                for (auto [title, shown] : {std::pair{"Servers", servers}, {"Printers", printers}}) {
                    filled->addPane(title);
                    filled->setMap(shown);
                    addColumns(filled);
                }
            },
            true);
    }
    void nextTab() {
        testdesk::stroke(VK_TAB, false, true);
        talk();
    }
    static vector<unsigned> panesOf(IMessage* record) {
        vector<unsigned> ids;
        unpackArray32(record->get("panes"), ids);
        return ids;
    }

    IObjectMap *servers, *printers;
};

TEST_F(TableWindowTest, ATableIsSortedGroupedAndSearchedAndComesBackAsItWas) {
    map = servers;
    open();
    EXPECT_EQ(rows(), "db mail web");
    clickHeader(loadHeader);
    EXPECT_EQ(rows(), "mail web db");
    const Point ungrouped = placeOf("db");
    chooseFromMenu(placeOf("web"), showCategoriesItem);
    const Point grouped = placeOf("db");
    // The heading of a category takes up room above the rows, so the last row moves down. This
    // position later proves that the grouping came back, which the order of names alone wouldn't
    // show.
    EXPECT_GT(grouped.y, ungrouped.y);

    click(findAll<ITextEdit>(frame())[0]);
    testdesk::type("AI");
    table()->requestFocus();
    press(VK_RETURN);
    ASSERT_TRUE(Host::lastOpened);
    EXPECT_EQ(Host::lastOpened->name, "mail");
    findFrame("Host mail")->destroy();

    reopen();
    EXPECT_EQ(rows(), "mail web db");
    EXPECT_EQ(placeOf("db"), grouped);
    restart();
    EXPECT_EQ(rows(), "mail web db");
    EXPECT_EQ(placeOf("db"), grouped);
}

TEST_F(TableWindowTest, EachTabKeepsItsOwnLayoutAndTheChosenOneComesBack) {
    openTabs();
    EXPECT_EQ(castTo<ITableWindow>(window), window.get());
    EXPECT_EQ(window->getMap(), printers);
    EXPECT_EQ(rows(), "db mail web");
    nextTab();
    clickHeader(loadHeader);
    EXPECT_EQ(rows(), "lab hall");
    for (bool wasLeftOpen : {false, true}) {
        wasLeftOpen ? restart() : reopen();
        EXPECT_EQ(rows(), "lab hall");
        nextTab();
        EXPECT_EQ(rows(), "db mail web");
        // With two tabs, the second step leads back to the printers, so the next round starts from
        // the same tab.
        nextTab();
    }
}

TEST_F(TableWindowTest, CommentsComeBackInTheirColumn) {
    open();
    chooseFromMenu(placeOf("lab"), inlineCommentsItem);
    restart();
    EXPECT_TRUE(table()->isInlineComments());
}

TEST_F(TableWindowTest, TroubleInAHiddenTabLeavesTheFocusWhereItIs) {
    printers->setFetchArgument(1, "too many");
    openTabs();
    EXPECT_TRUE(table()->hasFocus());
    nextTab();
    EXPECT_EQ(findAll<ITextEdit>(table()).size(), 1u); // of its filter bar
}

TEST_F(TableWindowTest, AWindowThatIsLeftOpenDoesNotFillTheSettings) {
    openTabs();
    reopen();
    restart();
    // Counted only after one reopening and one restart, when the window has its records; from then
    // on each restart must use those again.
    const unsigned records = listSettings().size();
    restart();
    restart();
    EXPECT_EQ(listSettings().size(), records);
}

TEST_F(TableWindowTest, TheRecordsOfPanesAreUsedAgain) {
    openTabs();
    const Reference<IMessage> record = createMessage();
    window->save(record, 1);
    const vector<unsigned> ids = panesOf(record);
    ASSERT_EQ(ids.size(), 2u);
    EXPECT_NE(ids[0], ids[1]);
    EXPECT_EQ(*record->get("active"), packData(0u));

    // The third id belongs to no pane. Loading must pass over it, and saving must give back just
    // the two known ids.
    record->set("panes", packArray32({ids[0], ids[1], 4711}));
    window->load(record);
    window->save(record, 1);
    EXPECT_EQ(panesOf(record), ids);
}

TEST_F(TableWindowTest, ASpoiledRecordChangesNothing) {
    openTabs();
    // The window has tabs 0 and 1, so 2 is the first number past the end, and the last value is
    // too short to be a number.
    for (const string& active : {packData(noID), packData(2), string("\1", 1)}) {
        const Reference<IMessage> record = createMessage();
        record->set("panes", packArray32({4711}) + "x");
        record->set("active", active);
        window->load(record);
        EXPECT_EQ(rows(), "db mail web");
    }
}

} // namespace
