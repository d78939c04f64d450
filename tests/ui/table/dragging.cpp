/*
 * Tests dragging rows with the mouse and dragging data over a table, mostly by comparing the log
 * of move events. Line n shows key n + 1 until a test changes the rows, and rowY(n) - 3 aims at
 * the boundary above line n. The listeners only log and move nothing, so a test can drag
 * repeatedly from the same order. With copy hooks dragTo returns only when the drag is over, so
 * the mouse's further way is handed to whenMenuOpens beforehand.
 */
#include "platform/exchange.h"
#include "tests/ui/table/viewtest.h"
#include "wtk/exchange/dataobject.h"

namespace tabletest {
namespace {

using namespace testdesk;

class TableDragging : public TableTest {
protected:
    TableDragging() {
        OleInitialize(nullptr);
        items->fill(8);
        table->setMoveListener(noteRowEvent("move"));
        settle();
    }
    ~TableDragging() override {
        // Ctrl+C may have left data on the clipboard; it is emptied here, before giver and taker
        // are destroyed.
        OleSetClipboard(nullptr);
        data->Release();
    }

    struct Giver : ICopyHooks {
        bool fill(IBase*, IDataObject*) override { return ++fills; }
        bool complete(IDataObject*) override { return true; }
        void dataReleased(IDataObject*) override {}
        int fills = 0;
    };
    struct Taker : IPasteHooks {
        unsigned canPaste(IBase*, IDataObject*, const Point&) override { return answer; }
        bool paste(IBase*, IDataObject*, const Point&) override { return ++pastes; }
        void leave(IBase*, IDataObject*) override { ++leaves; }
        unsigned answer = copies;
        int pastes = 0, leaves = 0;
    };

    void lengthen() {
        for (unsigned key = 9; key <= 40; ++key) items->add(key, "more");
    }
    // Whether the marker lies on the boundary above that line.
    bool isMarked(int line) {
        // The marker flips bits of the white it lies on, so this is the colour to look for, in the
        // strip just above the line.
        return countPixels({300, rowY(line) - 9, 310, rowY(line) - 8}, white ^ 0x808080);
    }
    unsigned dragOver(int y) { return table->canPaste(table, data, {nameX, y}); }

    // Logs what a move would carry: "2 4 6 before 8; "
    void logMovedRows() {
        table->setMoveListener(bindFunction([this](IEvent* event) {
            vector<unsigned> keys;
            table->getSelectionInRowOrder(keys);
            for (unsigned key : keys) events += std::to_string(key) + " ";
            const unsigned target = static_cast<IRowEvent*>(event)->getTargetKey();
            events += target == noID ? "last; " : "before " + std::to_string(target) + "; ";
        }));
    }

    const Reference<Giver> giver = new Giver;
    const Reference<Taker> taker = new Taker;
    IDataObject* const data = createDataObject(nullptr); // from somewhere else
};

TEST_F(TableDragging, ARowGoesToTheNearestBoundary) {
    for (auto [y, event] : {std::pair{rowY(2) + 4, ""},
                            {rowY(3) + 5, "move row3 column 0 before 5; "},
                            {rowY(5) - 3, "move row3 column 0 before 6; "},
                            {-20, "move row3 column 0 before 1; "},
                            {rowY(9), "move row3 column 0; "}}) {
        dragTo(2, y);
        release();
        EXPECT_EQ(takeEvents(), event);
    }

    dragTo(2, rowY(5) - 3);
    EXPECT_TRUE(isMarked(5));
    EXPECT_NE(table->getCursor({}), getSystemCursor(IDC_ARROW));
    release();
    EXPECT_FALSE(isMarked(5));
    EXPECT_EQ(table->getCursor({}), getSystemCursor(IDC_ARROW));
}

// A filter may hide rows between the shown ones, and a move would take the dropped rows past them.
TEST_F(TableDragging, ADropThatLeavesTheShownOrderIsNoMove) {
    const struct {
        std::vector<int> lines; // the last one is dragged
        int gap;
        bool moves;
    } drops[] = {{{2}, 2, false},   {{2}, 3, false},    {{2}, 1, true},     {{2}, 4, true},
                 {{7}, 8, false},   {{2, 3}, 2, false}, {{2, 3}, 3, false}, {{2, 3}, 4, false},
                 {{2, 3}, 5, true}, {{3, 1}, 4, true}};
    for (const auto& [lines, gap, moves] : drops) {
        clickRow(0);
        for (int line : lines) clickRow(line, line == lines[0] ? 0 : VK_CONTROL);
        // The detour below the rows makes a drag of it even where the gap is right beside the
        // pressed row.
        dragTo(lines.back(), rowY(9));
        moveMouse(nameX, rowY(gap) - 3);
        release();
        EXPECT_EQ(!takeEvents().empty(), moves) << lines[0] << " to " << gap;
    }

    table->setCopyHooks(giver);
    clickRow(2);
    whenMenuOpens([&] {
        moveMouse(nameX, rowY(3) - 4);
        moveMouse(nameX, rowY(3) - 3);
        release();
    });
    dragTo(2, rowY(4));
    EXPECT_EQ(giver->fills, 1);
    EXPECT_EQ(takeEvents(), "");
}

TEST_F(TableDragging, AClickThatSlipsMovesNoneOfTheOtherSelectedRows) {
    constexpr int emptyLine = 9;
    // In the first two cases the mouse is near an edge of the pressed row. That row would stay,
    // but the other selected ones would be brought to it.
    const struct {
        const char* click;
        int y, held;
    } slips[] = {{"adds a row", rowY(6) - 4, VK_CONTROL},
                 {"takes a row away", rowY(4) + 4, VK_CONTROL},
                 {"on one of the selected rows", rowY(4), 0},
                 {"below the rows, with Ctrl", rowY(emptyLine), VK_CONTROL},
                 {"below the rows, with Shift", rowY(emptyLine), VK_SHIFT}};
    for (const auto& [click, y, held] : slips) {
        clickRow(emptyLine);
        clickRow(1);
        clickRow(4, VK_CONTROL);
        // Long enough that the press below isn't taken for a double click.
        advance(1000);
        if (held) keyDown(held);
        moveMouse(nameX, y);
        press();
        moveMouse(nameX + 5, y);
        release();
        if (held) keyUp(held);
        EXPECT_EQ(takeEvents(), "") << click;
    }
}

TEST_F(TableDragging, ADragCarriesThePressedRowAndAllThatWereSelectedThen) {
    logMovedRows();
    const struct {
        std::vector<int> clicked; // all but the first with Ctrl
        int pressed, held;
        const char* moved;
    } drags[] = {
        {{1, 3}, 5, 0, "6 before 8; "},
        {{1, 3}, 3, 0, "2 4 before 8; "},
        {{1, 3}, 3, VK_CONTROL, "2 4 before 8; "},
        {{1, 3}, 5, VK_CONTROL, "2 4 6 before 8; "},
        {{1, 3}, 5, VK_SHIFT, "2 4 5 6 before 8; "},
        {{1, 3, 3}, 3, VK_SHIFT, "2 4 before 8; "}, // the anchor, which isn't selected
    };
    for (const auto& drag : drags) {
        // Compared by address and not by value, since {1, 3, 3} clicks one line twice.
        for (const int& line : drag.clicked) clickRow(line, &line == &drag.clicked[0] ? 0 : VK_CONTROL);
        advance(1000);
        moveMouse(nameX, rowY(drag.pressed));
        if (drag.held) keyDown(drag.held);
        press();
        // None of the expected lists contains row 1, so Home must not change what the press has
        // picked.
        stroke(VK_HOME); // before the mouse has moved
        moveMouse(nameX, rowY(7) - 3);
        if (drag.held) keyUp(drag.held);
        release();
        EXPECT_EQ(takeEvents(), drag.moved) << &drag - drags;
    }
}

TEST_F(TableDragging, OnlyEscapeDoesAnythingMeanwhileAndCallsTheMoveOff) {
    logMovedRows();
    table->addKeyHandler('D', bindFunction([this](IEvent*) { events += "command; "; }), nullptr);
    const auto pressKeys = [] {
        for (int key : {VK_NEXT, VK_UP, VK_SPACE, VK_RETURN, VK_TAB, VK_F6, int('D')}) stroke(key);
        for (int key : {int('A'), int('F'), VK_F4}) stroke(key, false, true);
        type("/");
    };
    clickRow(1);
    clickRow(3, VK_CONTROL);
    dragTo(3, rowY(6) - 3);
    pressKeys();
    EXPECT_TRUE(table->hasFocus());
    release();
    EXPECT_EQ(takeEvents(), "2 4 before 7; ");

    dragTo(3, rowY(6) - 3);
    // During a drag Escape ends only the drag and the frame stays. The last Escape of this test
    // comes without a drag and closes the frame.
    stroke(VK_ESCAPE);
    EXPECT_FALSE(isMarked(6));
    moveMouse(nameX, rowY(5) - 3);
    EXPECT_FALSE(isMarked(5));
    release();
    EXPECT_EQ(takeEvents(), "");
    EXPECT_EQ(selected(), Keys({2, 4}));
    ASSERT_TRUE(frame->isRealized());

    dragTo(3, rowY(6) - 3);
    // A move without a held button tells the table that the button went up unnoticed. The drag is
    // given up, so the late release drops nothing.
    table->onMouseMove(0, {nameX, rowY(6)}); // the release was lost
    release();
    EXPECT_EQ(takeEvents(), "");
    stroke(VK_ESCAPE);
    EXPECT_FALSE(frame->isRealized());
}

TEST_F(TableDragging, TheMarkerStaysAtTheMouseWhenTheWheelScrolls) {
    lengthen();
    dragTo(2, rowY(5) - 3);
    turnWheel(-240);
    EXPECT_EQ(scrollTop(), 30);
    EXPECT_TRUE(isMarked(5));
    release();
    EXPECT_EQ(takeEvents(), "move row3 column 0 before 8; ");
}

// The filter hides the odd rows but the first: 1 2 (3) 4 (5) 6 (7) 8 (9)
TEST_F(TableDragging, BelowTheLastRowMeansRightBehindIt) {
    items->add(9, "hidden");
    table->setRowFilter(
        [](IObject* item, void*, void*) { return item->getID() < 2 || item->getID() % 2 == 0; }, nullptr,
        nullptr);
    table->reload();
    logMovedRows();
    const struct {
        std::vector<int> lines; // the last one is dragged
        int gap;
        const char* moved;
    } drops[] = {
        {{0}, 5, "1 before 9; "},           {{0, 2}, 5, "1 4 before 9; "},
        {{4, 0}, 5, "1 8 before 7; "}, // behind 6, the last row that stays
        {{3, 4, 0}, 5, "1 6 8 before 5; "}, {{3, 0}, 3, "1 6 before 7; "}, // row 6 stays where it is
        {{0}, 2, "1 before 4; "},
    };
    for (const auto& [lines, gap, moved] : drops) {
        for (const int& line : lines) clickRow(line, &line == &lines[0] ? 0 : VK_CONTROL);
        dragTo(lines.back(), rowY(gap) - 3);
        release();
        EXPECT_EQ(takeEvents(), moved);
    }
}

TEST_F(TableDragging, SortedRowsAreNotDragged) {
    table->removeMoveListener(nullptr);
    dragTo(2, rowY(5));
    release();
    EXPECT_EQ(takeEvents(), "");
}

TEST_F(TableDragging, RowsMayComeAndGoMeanwhile) {
    dragTo(2, rowY(5) - 3);
    items->remove(1);
    EXPECT_TRUE(isMarked(4));
    release();
    EXPECT_EQ(takeEvents(), "move row3 column 0 before 6; ");

    dragTo(1, rowY(4) - 3);
    // The target itself disappears, so the row after it, 7, takes over.
    items->remove(6);
    release();
    EXPECT_EQ(takeEvents(), "move row3 column 0 before 7; ");

    dragTo(1, rowY(4));
    items->remove(3);
    release();
    EXPECT_EQ(takeEvents(), "");

    // These items have the same keys, so it is the change of source that ends the drag, not a
    // missing row.
    const Reference<Items> others = new Items;
    others->fill(8);
    dragTo(1, rowY(4));
    table->setSource(others);
    release();
    EXPECT_EQ(takeEvents(), "");
}

TEST_F(TableDragging, TheViewScrollsOnWhileTheRowIsHeldAtItsEdge) {
    lengthen();
    dragTo(2, rowY(10));
    const int first = scrollTop();
    advance(200);
    EXPECT_GT(scrollTop(), first);
    advance(10000);
    EXPECT_EQ(scrollTop(), 450);

    moveMouse(nameX, 5);
    // A timer that outlived the table would fire within the next second.
    table->destroy(); // with the timer running
    advance(1000);
    release();
    EXPECT_EQ(takeEvents(), "");
}

TEST_F(TableDragging, WithCopyHooksTheRowsTravelAsDataAndStillMove) {
    table->setCopyHooks(giver);
    clickRow(1);
    clickRow(2, VK_SHIFT);
    // Gap 1 is the upper edge of the two selected rows, so the first round moves nothing. The data
    // is still asked for in both.
    for (auto [line, event] : {std::pair{1, ""}, {6, "move row3 column 0 before 7; "}}) {
        whenMenuOpens([&, line = line] {
            moveMouse(nameX, rowY(line) - 4);
            moveMouse(nameX, rowY(line) - 3);
            release();
        });
        dragTo(2, rowY(4));
        EXPECT_EQ(takeEvents(), event);
        EXPECT_EQ(selected(), Keys({2, 3}));
    }
    EXPECT_EQ(giver->fills, 2);
}

TEST_F(TableDragging, ForeignDataNeedsPasteHooksWhoseAnswerIsShown) {
    EXPECT_EQ(dragOver(rowY(3)), 0u);
    EXPECT_FALSE(table->paste(table, data, {nameX, rowY(3)}));

    table->setPasteHooks(taker);
    // A single pixel, so the count is 1 while the row is painted as the target and 0 otherwise.
    const Rect fourthRow(300, rowY(3), 301, rowY(3) + 1);
    taker->answer = IPasteHooks::copies | ITable::dropsIntoRow;
    // The hooks would agree, but the header takes nothing. Over a row the table keeps dropsIntoRow
    // to itself and passes on only the effect.
    EXPECT_EQ(dragOver(headerY), 0u);
    EXPECT_EQ(dragOver(rowY(3)), IPasteHooks::copies);
    EXPECT_EQ(countPixels(fourthRow, draggedBlue), 1);

    taker->answer = IPasteHooks::moves | ITable::dropsBetweenRows;
    EXPECT_EQ(dragOver(rowY(9)), IPasteHooks::moves);
    EXPECT_EQ(countPixels(fourthRow, draggedBlue), 0);
    EXPECT_TRUE(isMarked(8));
    table->leave(table, data);
    EXPECT_FALSE(isMarked(8));
    EXPECT_EQ(taker->leaves, 1);

    EXPECT_TRUE(table->paste(table, data, {nameX, rowY(5)}));
    EXPECT_EQ(focusKey(), 6u);
    EXPECT_EQ(takeEvents(), "");
}

TEST_F(TableDragging, DataThatRestsNearTheTopScrollsFasterAndFaster) {
    lengthen();
    table->scrollToKey(40);
    // A drop target is asked again and again while the mouse rests, here every 100 ms. One step is
    // three such calls, and its way counts as positive when the view scrolls up.
    const auto restAt = [&](int y, unsigned steps) {
        std::vector<int> ways;
        dragOver(y);
        dragOver(y);
        while (ways.size() < steps) {
            const int before = scrollTop();
            for (int call = 0; call < 3; ++call) {
                advance(100);
                dragOver(y);
            }
            ways.push_back(before - scrollTop());
        }
        return ways;
    };
    // The speed doubles after 2, 4 and 8 steps, that is after 600, 1200 and 2400 ms of rest.
    // Moving by one pixel, from 27 to 28, starts again at 1.
    EXPECT_EQ(restAt(27, 9), std::vector<int>({1, 1, 2, 2, 4, 4, 4, 4, 8}));
    EXPECT_EQ(restAt(28, 1), std::vector<int>({1}));
    EXPECT_EQ(restAt(80, 1), std::vector<int>({0}));
    EXPECT_EQ(restAt(150, 1), std::vector<int>({-1}));
}

TEST_F(TableDragging, ControlCAndVCopyAndPasteOnlyWithHooks) {
    // Must stay silent throughout: Ctrl+C doesn't count as a plain C, with hooks or without.
    table->addKeyHandler('C', bindFunction([this](IEvent*) { events += "comment"; }), nullptr);
    stroke('C', false, true);
    EXPECT_EQ(takeEvents(), "");

    table->setCopyHooks(giver);
    table->setPasteHooks(taker);
    stroke('C', false, true);
    EXPECT_EQ(giver->fills, 0); // nothing is selected
    clickRow(0);
    stroke('C', false, true);
    stroke('V', false, true);
    EXPECT_EQ(giver->fills, 1);
    EXPECT_EQ(taker->pastes, 1);
    EXPECT_EQ(takeEvents(), "");
}

} // namespace
} // namespace tabletest
