/*
 * Checks which keys are selected after clicks and moves of the focus, and where focus and anchor
 * go when rows move or disappear. A click has two halves: press changes the selection at once
 * where it can and returns what is left to do, and finishClick does that at the release.
 */
#include "ui/table/selection.h"

#include "tests/ui/table/partstest.h"

namespace tabletest {
namespace {

constexpr Selection::Modifiers plain, shift{.shift = true}, control{.control = true};

class SelectionTest : public PartsTest {
protected:
    // Row 0 holds key 1, row 1 holds key 2 and so on, up to key 9.
    SelectionTest() { loadRows(9); }

    Keys selected() { return {selection.getKeys().begin(), selection.getKeys().end()}; }
    void moveTo(int row, Selection::Modifiers held) {
        selection.setFocusRow(row);
        selection.followFocus(held);
    }
    void settle() {
        // The places must be taken before the rows settle, because afterwards a removed row can no
        // longer be found.
        const Selection::Places places = selection.getPlaces();
        rows.settle();
        selection.fallBackTo(places);
    }

    Selection selection{rows};
};

TEST_F(SelectionTest, ClicksSelectToggleAndExtend) {
    // A selected row that is pressed stays selected until the release: with control, 6 is dropped
    // only then, and the plain click on 7 drops the others only then.
    const struct {
        int row;
        Selection::Modifiers held;
        Keys atPress, afterRelease;
    } clicks[] = {
        {2, shift, {3}, {3}},
        {4, plain, {5}, {5}},
        {6, shift, {5, 6, 7}, {5, 6, 7}},
        {5, control, {5, 6, 7}, {5, 7}},
        {3, shift, {4, 5, 7}, {4, 5, 7}}, // from the row that was toggled, which stays as it is
        {noRow, control, {4, 5, 7}, {4, 5, 7}},
        {1, control, {2, 4, 5, 7}, {2, 4, 5, 7}},
        {6, plain, {2, 4, 5, 7}, {7}},
        {noRow, plain, {}, {}},
        {0, shift, {1}, {1}},
    };
    for (const auto& click : clicks) {
        const Selection::Click unfinished = selection.press(click.row, click.held);
        EXPECT_EQ(selected(), click.atPress) << &click - clicks;
        selection.finishClick(unfinished, rows.keyAt(click.row));
        EXPECT_EQ(selected(), click.afterRelease) << &click - clicks;
    }
}

TEST_F(SelectionTest, ShiftOnlyAddsAndControlOnlyMovesTheFrame) {
    moveTo(2, plain);
    // Going back from row 5 to row 4 doesn't take key 6 out again.
    for (int row : {3, 4, 5, 4}) moveTo(row, shift);
    EXPECT_EQ(selected(), Keys({3, 4, 5, 6}));
    moveTo(8, control);
    EXPECT_EQ(selected(), Keys({3, 4, 5, 6}));
    selection.toggleFocusRow();
    EXPECT_EQ(selected(), Keys({3, 4, 5, 6, 9}));
    moveTo(noRow, plain);
    EXPECT_EQ(selected(), Keys());
}

TEST_F(SelectionTest, ASingleOneNeverHasTwoRows) {
    selection.setSingle(true);
    EXPECT_FALSE(selection.selectAll());
    selection.press(1, plain);
    selection.press(4, shift);
    EXPECT_EQ(selected(), Keys({5}));
    moveTo(6, control);
    EXPECT_EQ(selected(), Keys({7}));

    selection.selectOnly(2); // as a right click does, which leaves the anchor
    // The anchor is still at another row, but shift selects just the row that was pressed.
    selection.press(1, shift);
    EXPECT_EQ(selected(), Keys({2}));
    selection.finishClick(selection.press(1, control), 2);
    EXPECT_EQ(selected(), Keys());
}

TEST_F(SelectionTest, FrameAndAnchorStayOnTheirObjects) {
    selection.press(1, plain);
    sortBy({{sizeIndex, false}});
    settle();
    // In descending order key 2 is in row 7. Shift at row 5 then takes in rows 5 to 7, which are
    // keys 4, 3 and 2.
    EXPECT_EQ(selection.getFocusRow(), 7);
    selection.press(5, shift);
    EXPECT_EQ(selected(), Keys({2, 3, 4}));
}

TEST_F(SelectionTest, WhenTheirRowGoesTheyStayInItsPlace) {
    selection.press(7, plain);
    rows.remove(8);
    settle();
    EXPECT_EQ(selection.getFocusRow(), 7);
    EXPECT_EQ(selection.getAnchorKey(), 9u);
    // Key 9 was the last row, so no row takes its place: the focus is lost, while the anchor falls
    // back to key 7, now the last.
    rows.remove(9);
    settle();
    EXPECT_EQ(selection.getFocusRow(), noRow);
    EXPECT_EQ(selection.getAnchorKey(), 7u);
}

} // namespace
} // namespace tabletest
