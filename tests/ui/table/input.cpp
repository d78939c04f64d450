/*
 * Sends keys, clicks, drags and wheel turns to a table of forty rows and checks selection, focus,
 * scrolling and the events its owner hears. Input passes through the simulated desktop to the
 * table, whose listeners append text to a shared record; takeEvents() returns that record and
 * empties it, so each check covers what came since the last. The simulated clock has to be
 * advanced between clicks that are not meant as a double click.
 */
#include "tests/ui/table/viewtest.h"
#include "wtk/widget/imenu.h"
#include "wtk/widget/tooltip.h"

namespace tabletest {
namespace {

using namespace testdesk;

class TableInput : public TableTest {
protected:
    TableInput() {
        // Keys and sizes run from 1 to 40, so while the rows are sorted by size, row n holds key n
        // + 1.
        items->fill(40);
        settle();
    }

    struct MenuHooks : ITableMenuHooks {
        void fillMenu(IRowEvent* target, IMenu* menu) override {
            menu->addItem(firstCommand, "Mine", false);
            tell(filled, target);
        }
        void menuCommand(IRowEvent* target, int) override { tell(chosen, target); }
        Reference<EventListener> filled, chosen;
    };
    void giveMenuHooks() {
        auto* hooks = new MenuHooks;
        hooks->filled = noteRowEvent("menu");
        hooks->chosen = noteRowEvent("command");
        table->setMenuHooks(hooks);
    }
    // The reaction is set up before the click, because a popup menu keeps control until it is
    // closed. What is passed as meanwhile runs while the menu is open, before the choice is made.
    void choose(
        int id, const Point& at, UINT button = MK_RBUTTON, std::function<void()> meanwhile = [] {}) {
        advance(1000);
        whenMenuOpens([=] {
            meanwhile();
            chooseMenuItem(id);
        });
        click(at.x, at.y, button);
    }
    void clickHeader(int x) {
        advance(1000);
        click(x, headerY);
    }
    bool hasTooltip(int x, int y) { return Reference(table->getTooltipWindow({x, y})); }
};

TEST_F(TableInput, KeysWalkTheRowsAndScroll) {
    // Rows are 15 high and paging shows whole ones. Down to key 20, its bottom edge at 300 meets
    // the lower edge of a view of 149, which gives 151; up to key 21, its top edge at 20 * 15 =
    // 300 becomes the scroll position.
    const struct {
        int key;
        unsigned selected;
        int top;
    } strokes[] = {
        {VK_HOME, 1, 0},   {VK_UP, 1, 0},      {VK_DOWN, 2, 0},     {VK_NEXT, 10, 1},    {VK_NEXT, 20, 151},
        {VK_END, 40, 450}, {VK_DOWN, 40, 450}, {VK_PRIOR, 31, 450}, {VK_PRIOR, 21, 300}, {VK_UP, 20, 285},
    };
    for (auto [key, row, top] : strokes) {
        stroke(key);
        EXPECT_EQ(selected(), Keys({row})) << key;
        EXPECT_EQ(scrollTop(), top) << key;
    }

    // Shift extends the selection from 20 to 21. Ctrl moves only the focus, to 22 and on to 23,
    // where Ctrl and Space add that row.
    stroke(VK_DOWN, true);
    stroke(VK_DOWN, false, true);
    stroke(VK_DOWN, false, true);
    stroke(VK_SPACE, false, true);
    EXPECT_EQ(selected(), Keys({20, 21, 23}));
    stroke('A', false, true);
    EXPECT_EQ(status->text, "40 items (40 selected)");
}

TEST_F(TableInput, KeysInAnEmptyTableDoNothing) {
    table->setSource(nullptr);
    for (int key : {VK_HOME, VK_END, VK_UP, VK_DOWN, VK_PRIOR, VK_NEXT, VK_SPACE, VK_RETURN})
        stroke(key, true);
    EXPECT_EQ(status->text, "0 items");
    EXPECT_EQ(takeEvents(), "");
}

TEST_F(TableInput, EnterOpensTheSelectedObjectWhereverItHasGone) {
    clickRow(2);
    items->add(41, "first", 0);
    (*items)[3].size = 7;
    // The new size moves row3 down among the sevens, and Enter has to follow the object, not the
    // place that was clicked.
    items->tell(IEnumEvent::Changed, 3);
    stroke(VK_RETURN);
    doubleClick(sizeX, rowY(1));
    advance(1000);
    // The new item with size 0 is now on top. A point left of the columns reports the row without
    // a column.
    doubleClick(10, rowY(0));
    EXPECT_EQ(takeEvents(), "open row3; open row1 column 1; open first; ");
}

TEST_F(TableInput, TheOwnersKeysCountOnlyInTheTableItself) {
    // Two handlers for one key: the first one added gets the stroke and the second is not called.
    for (const char* value : {"first", "second"})
        table->addKeyHandler('D', bindFunction([this](IEvent* event) {
                                 const auto* key = static_cast<IKeyEvent*>(event);
                                 events +=
                                     char(key->getKey()) + std::string(static_cast<char*>(key->getValue()));
                             }),
                             const_cast<char*>(value));
    stroke('D');
    EXPECT_EQ(takeEvents(), "Dfirst");
    findField->requestFocus();
    stroke('D', false, true);
    stroke('A', false, true);
    EXPECT_EQ(takeEvents(), "");
    EXPECT_FALSE(table->hasSelection());
}

TEST_F(TableInput, FindingMovesOnlyTheFrameUntilEscapeOrAClick) {
    // The slash goes to the table and moves the focus to the find field; the rest is typed there
    // and matches in either case.
    type("/W3");
    EXPECT_EQ(findField->getText(), "W3");
    EXPECT_EQ(focusKey(), 3u);
    stroke('G', false, true);
    EXPECT_EQ(focusKey(), 30u);
    // Key 30 ends at 450, and 450 - 149 = 301 just brings it into view.
    EXPECT_EQ(scrollTop(), 301);
    EXPECT_FALSE(table->hasSelection());
    // Down and Enter work on the table's rows although the focus is still in the find field.
    stroke(VK_DOWN);
    stroke(VK_RETURN);
    EXPECT_EQ(takeEvents(), "open row31; ");

    stroke(VK_ESCAPE);
    EXPECT_TRUE(table->hasFocus());
    EXPECT_EQ(findField->getText(), "");
    stroke('F', false, true);
    type("1");
    EXPECT_EQ(table->finder.getText(), "1");
    clickRow(0);
    EXPECT_EQ(table->finder.getText(), "");

    // With nothing left to find, Escape closes the window instead.
    stroke(VK_ESCAPE);
    EXPECT_FALSE(frame->isRealized());
}

TEST_F(TableInput, AClickInASelectionSelectsThatRowAloneOnRelease) {
    clickRow(1);
    clickRow(3, VK_SHIFT);
    // A press inside the selection leaves it alone, so that several rows can be dragged; only the
    // release narrows it to the row under the mouse.
    dragTo(2, rowY(2));
    EXPECT_EQ(selected(), Keys({2, 3, 4}));
    release();
    EXPECT_EQ(selected(), Keys({3}));

    table->selectAll();
    clickHeader(nameX);
    EXPECT_EQ(selected().size(), 40u);
}

TEST_F(TableInput, TheHeaderSortsAndItsFirstCellSwitchesToTheSourcesOrder) {
    // Key 7 now leads the source's own order, which tells that order apart from the one by name or
    // size.
    items->move(7, 1);
    table->setStrictOrdering(true);
    const int shift = 24;
    for (auto [x, first] :
         {std::pair{shift + 15, 7u}, {shift + nameX, 1u}, {shift + nameX, 9u}, {10, 7u}, {10, 9u}}) {
        clickHeader(x);
        EXPECT_EQ(shownKeys()[0], first) << x;
    }

    // Pressed on one title and released on another is no click, so the order stays.
    moveMouse(shift + sizeX, headerY);
    press();
    moveMouse(shift + nameX, headerY);
    release();
    EXPECT_EQ(shownKeys()[0], 9u);
    advance(1000);
    // A double click sorts twice, ascending and then descending, which puts key 40 on top.
    doubleClick(shift + sizeX, headerY);
    EXPECT_EQ(shownKeys()[0], 40u);
}

TEST_F(TableInput, AColumnsEdgeIsDraggedWithinTheView) {
    EXPECT_EQ(table->getCursor({127, headerY}), getSystemCursor(IDC_SIZEWE));
    EXPECT_EQ(table->getCursor({127, rowY(0)}), getSystemCursor(IDC_ARROW));
    moveMouse(130, headerY);
    press();
    // The column starts at 30, so the mouse at 150 makes it 120 wide. It never gets narrower than
    // 6, and at 600 it stops where its edge is at 378, 4 short of 382. The mouse is below the
    // header here, yet the drag goes on.
    for (auto [x, width] : {std::pair{150, 120}, {0, 6}, {600, 382 - 30 - 4}}) {
        moveMouse(x, rowY(3));
        EXPECT_EQ(table->columns[firstDeclaredColumn].width, width);
    }
    release();
    EXPECT_TRUE(table->viewport.horizontal->isVisible());
    EXPECT_EQ(shownKeys()[1], 2u);
    EXPECT_FALSE(table->hasSelection());
}

// As when a message box opens.
TEST_F(TableInput, WhatWasDraggedStaysWhenTheMouseIsTakenAway) {
    // A reference, so it shows the live width after each step.
    const int& width = table->columns[firstDeclaredColumn].width;
    moveMouse(130, headerY);
    press();
    moveMouse(150, headerY);
    ASSERT_EQ(width, 120);
    // Losing the mouse ends the drag and restores the width from before it, so later movement
    // changes nothing.
    cancelMouse();
    EXPECT_EQ(width, 100);
    moveMouse(160, headerY);
    release();
    EXPECT_EQ(width, 100);

    table->setMoveListener(noteRowEvent("move"));
    dragTo(2, rowY(5));
    EXPECT_NE(table->getCursor({}), getSystemCursor(IDC_ARROW));
    cancelMouse();
    EXPECT_EQ(table->getCursor({}), getSystemCursor(IDC_ARROW));
    release();
    EXPECT_EQ(takeEvents(), "");
}

// As when Ctrl+Tab shows another page.
TEST_F(TableInput, APressedRowStaysWhenItsTableIsHidden) {
    table->setMoveListener(noteRowEvent("move"));
    moveMouse(50, rowY(2));
    press();
    // Hiding the table in mid-press has to end the press, or the release on another row would be
    // told as a move.
    table->setVisible(false);
    moveMouse(50, rowY(5));
    release();
    table->setVisible(true);
    EXPECT_EQ(takeEvents(), "");
}

TEST_F(TableInput, TheWheelAndTheBarScroll) {
    moveMouse(nameX, rowY(0));
    // Two notches of 120 each, and each scrolls by one row of 15.
    turnWheel(-240);
    EXPECT_EQ(scrollTop(), 30);
    click(391, 160);
    EXPECT_EQ(scrollTop(), 45);
    EXPECT_FALSE(table->hasSelection());
}

TEST_F(TableInput, ARightClickSelectsItsRowUnlessItIsSelected) {
    click(nameX, rowY(1), MK_RBUTTON);
    EXPECT_FALSE(table->hasSelection()); // without hooks
    giveMenuHooks();
    click(nameX, headerY, MK_RBUTTON);
    choose(ITableMenuHooks::firstCommand, {sizeX, rowY(1)});
    EXPECT_EQ(takeEvents(), "menu row2 column 1; command row2 column 1; ");
    EXPECT_EQ(selected(), Keys({2}));

    clickRow(3, VK_CONTROL);
    // Row 2 is already selected, so both rows stay selected and only the focus moves.
    click(nameX, rowY(1), MK_RBUTTON);
    EXPECT_EQ(selected(), Keys({2, 4}));
    EXPECT_EQ(focusKey(), 2u);
}

TEST_F(TableInput, TheCornersMenuSwitchesModesAndColumns) {
    const Point corner(391, headerY);
    table->setCommentsAvailable(true);
    // The menu entries are switches: choosing 2 once more below turns detail mode off again.
    for (int id : {1, 2, 3}) choose(id, corner, MK_LBUTTON);
    EXPECT_TRUE(table->isShowCategories() && table->isDetailMode() && table->isInlineComments());
    choose(2, corner, MK_LBUTTON);
    EXPECT_FALSE(table->isDetailMode());

    giveMenuHooks();
    choose(16 + firstDeclaredColumn, corner, MK_LBUTTON);
    EXPECT_FALSE(table->columns[firstDeclaredColumn].visible);
    // The corner belongs to no row, so the hooks get no target, and a choice that the table
    // handles itself is not passed on to them.
    EXPECT_EQ(takeEvents(), "menu -; ");
    choose(5, corner, MK_LBUTTON);
    EXPECT_TRUE(findField->hasFocus());
    choose(1, corner, MK_LBUTTON);
    EXPECT_TRUE(table->hasFocus());
}

TEST_F(TableInput, AChoiceIsDroppedWhenItsRowOrTheTableHasGone) {
    giveMenuHooks();
    // The row is taken while its menu is open. The choice that follows must not reach the hooks
    // with an object that has gone, so only the filling of the menu is recorded.
    choose(ITableMenuHooks::firstCommand, {10, rowY(0)}, MK_RBUTTON, [&] { items->remove(1); });
    choose(ITableMenuHooks::firstCommand, {10, rowY(0)}, MK_RBUTTON, [&] { table->destroy(); });
    EXPECT_EQ(takeEvents(), "menu row1; menu row2; ");
}

TEST_F(TableInput, AListenerMayDestroyATableThatNobodyElseHolds) {
    table->setVisible(false);
    const std::function<void()> inputs[] = {[] { click(nameX, rowY(1)); },
                                            [] { click(nameX, rowY(1), MK_RBUTTON); },
                                            [] { stroke(VK_DOWN); }, [] { stroke('A', false, true); }};
    for (const auto& input : inputs) {
        ITable* doomed = createTable(true);
        doomed->setSource(items);
        doomed->setMenuHooks(new MenuHooks);
        // Each input changes the selection, so the table is destroyed in the middle of handling it
        // and must not touch itself afterwards.
        doomed->addSelectionListener(bindFunction([=](IEvent*) { doomed->destroy(); }));
        frame->add(doomed);
        doomed->setBounds(nullptr, {0, 0, 400, 169}, 0);
        doomed->requestFocus();
        advance(1000);
        input();
        // The destroyed table has to have taken its listener off the source, which outlives it.
        EXPECT_TRUE(items->listeners.empty());
    }
}

TEST_F(TableInput, OnlyWhatIsCutHasATooltip) {
    (*items)[2].name = "a name that is far too long for its cell";
    (*items)[3].name = (*items)[4].name = "WWWWWWWW";
    (*items)[4].look.icon = loadIcon(getModule(), 2200);
    table->addColumn(new SizeColumn, "A title that is cut", 40, {}, true, nullptr);
    EXPECT_FALSE(hasTooltip(nameX, rowY(0)));
    EXPECT_TRUE(hasTooltip(nameX, rowY(1)));
    EXPECT_FALSE(hasTooltip(nameX, rowY(2)));
    // The same text fits in the row above; here the icon takes some of the room, and the text is
    // cut.
    EXPECT_TRUE(hasTooltip(nameX, rowY(3)));
    EXPECT_FALSE(hasTooltip(nameX, headerY));
    EXPECT_TRUE(hasTooltip(250, headerY));
    EXPECT_FALSE(hasTooltip(300, headerY));
}

} // namespace
} // namespace tabletest
