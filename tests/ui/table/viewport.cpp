/*
 * Drives a viewport over 100 rows and compares the pixel positions that come out of scrolling, hit
 * testing, bar layout and following new rows. Changes to rows, columns or size take effect through
 * arrange(), which settles the rows before it arranges the viewport on them. Scroll tops count
 * from the start of the content, while points and rectangles count from the view's corner and
 * include the header.
 */
#include "ui/table/viewport.h"

#include "tests/ui/table/partstest.h"

namespace tabletest {
namespace {

// A page of 20 rows, and a view 300 pixels wide beside the vertical bar.
class ViewportTest : public PartsTest {
protected:
    ViewportTest() {
        loadRows(100);
        // Of the 319 pixels 19 are not for rows, which leaves 300, so the last scroll top is 1500
        // - 300 = 1200.
        resize(318, 319);
    }

    void resize(int width, int height) {
        viewport.setSize({width, height}, 0);
        arrange();
    }
    void arrange() {
        rows.settle();
        viewport.arrange();
    }
    void append(unsigned key) {
        items->put(key, "new", key);
        rows.update(key);
    }

    Viewport viewport{rows, columns};
};

TEST_F(ViewportTest, ScrollsByLinesPagesAndTheThumb) {
    EXPECT_FALSE(viewport.scrollVertically(ScrollEvent::lineBack, 0));
    // Each step starts where the one before ended. A moved thumb snaps to the nearest line: 337 /
    // 15 is 22.47, so 22 * 15 = 330, while 308 goes up to 315.
    const struct {
        int code, thumb, top;
    } steps[] = {
        {ScrollEvent::lineForward, 0, 15},   {ScrollEvent::pageForward, 0, 315},
        {ScrollEvent::thumbMoved, 337, 330}, {ScrollEvent::thumbMoved, 308, 315},
        {ScrollEvent::lineBack, 0, 300},     {ScrollEvent::thumbReleased, 1200, 1200},
        {ScrollEvent::pageForward, 0, 1200}, {ScrollEvent::pageBack, 0, 900},
        {ScrollEvent::toStart, 900, 0},      {ScrollEvent::toEnd, 0, 1200},
    };
    for (auto [code, thumb, top] : steps) {
        viewport.scrollVertically(code, thumb);
        EXPECT_EQ(viewport.getScrollTop(), top);
    }
    viewport.scrollTo(7);
    viewport.scrollVertically(ScrollEvent::thumbMoved, 0);
    EXPECT_EQ(viewport.getScrollTop(), 0);
}

TEST_F(ViewportTest, TheWheelKeepsWhatIsLessThanAPixel) {
    // Eight wheel units make a pixel and the rest is carried on: 12 moves one pixel and leaves 4,
    // which the next 4 complete.
    for (auto [delta, top] : {std::pair{-120, 15}, {12, 14}, {4, 13}, {-7, 13}, {-1, 14}}) {
        viewport.turnWheel(delta);
        EXPECT_EQ(viewport.getScrollTop(), top);
    }
}

TEST_F(ViewportTest, BringsARowIntoViewByTheShortestWay) {
    EXPECT_FALSE(viewport.ensureRowVisible(18));
    EXPECT_FALSE(viewport.ensureRowVisible(noRow));
    // Row 19 ends at 300 and needs one pixel. With the view at 1200, row 79 lies just above it and
    // comes to the upper edge, 79 * 15 = 1185.
    for (auto [row, top] : {std::pair{19, 1}, {99, 1200}, {79, 1185}}) {
        EXPECT_TRUE(viewport.ensureRowVisible(row));
        EXPECT_EQ(viewport.getScrollTop(), top);
    }
}

TEST_F(ViewportTest, HeaderAndBandsHitNoRow) {
    rows.setShowCategories(true);
    arrange();
    viewport.scrollTo(17 + 8 * 15); // row 8 at the top, and after it a band of 20
    for (auto [y, row] : {std::pair{16, noRow}, {17, 8}, {31, 8}, {32, noRow}, {51, noRow}, {52, 9}})
        EXPECT_EQ(viewport.getRowAt({0, y}), row) << y;
    // A gap has the number of the row below it. y 23 is in the upper half of row 8, hence the gap
    // before that row.
    EXPECT_EQ(viewport.getGapAt({0, 23}), 8);
    EXPECT_EQ(viewport.getGapAt({0, 35}), 9);
    EXPECT_EQ(viewport.getRowRect(9), Rect(0, 52, 300, 67));
    EXPECT_EQ(viewport.getGapRect(9), Rect(1, 49, 300, 55));
    EXPECT_EQ(viewport.getRowRect(7), Rect());
    EXPECT_EQ(viewport.getRowRect(60), Rect());
}

TEST_F(ViewportTest, ScrollsSidewaysToTheEdgesOfColumns) {
    for (const char* name : {"C", "D", "E", "F", "G", "H"}) addColumn(name, new SizeColumn);
    arrange();
    // Columns are 100 wide. An edge only 10 pixels away is passed over, so 90 goes on to 200.
    // Pages stop at edges too: 50 + 300 becomes 300, and 450 - 300 becomes 200.
    const struct {
        int code, from, to;
    } steps[] = {
        {ScrollEvent::lineForward, 80, 100}, {ScrollEvent::lineForward, 90, 200},
        {ScrollEvent::lineBack, 120, 100},   {ScrollEvent::lineBack, 110, 0},
        {ScrollEvent::lineBack, 5, 0},       {ScrollEvent::pageForward, 0, 300},
        {ScrollEvent::pageForward, 50, 300}, {ScrollEvent::pageForward, 400, 500},
        {ScrollEvent::toStart, 450, 0},      {ScrollEvent::toEnd, 50, 500},
        {ScrollEvent::pageBack, 450, 200},   {ScrollEvent::pageBack, 500, 200},
    };
    for (auto [code, from, to] : steps) {
        viewport.scrollHorizontally(ScrollEvent::thumbMoved, from);
        viewport.scrollHorizontally(code, 0);
        EXPECT_EQ(viewport.getScrollLeft(), to) << code << " from " << from;
    }
    EXPECT_EQ(viewport.getColumnAt(0), nameIndex + 2);
}

TEST_F(ViewportTest, OneBarCanMakeTheOtherNecessary) {
    resize(210, 19 + 1500);
    EXPECT_FALSE(viewport.vertical->isVisible() || viewport.horizontal->isVisible());
    // The rows lack one pixel, so the vertical bar comes and takes 17 of the 210, which leaves too
    // little for the columns.
    resize(210, 19 + 1499);
    EXPECT_EQ(viewport.vertical->getBounds(), Rect(193, 17, 210, 1502));
    EXPECT_EQ(viewport.horizontal->getBounds(), Rect(0, 1501, 194, 1518));
    EXPECT_TRUE(viewport.vertical->isVisible() && viewport.horizontal->isVisible());
}

TEST_F(ViewportTest, ShowsNoEmptySpaceAfterRowsHaveGone) {
    viewport.scrollTo(1200);
    // 30 rows remain, so the last top is 450 - 300.
    for (unsigned key = 31; key <= 100; ++key) rows.remove(key);
    arrange();
    EXPECT_EQ(viewport.getScrollTop(), 150);
}

TEST_F(ViewportTest, FollowsNewRowsOnlyWhileItShowsTheEnd) {
    viewport.setAutoScroll(true);
    viewport.scrollTo(1200);
    for (unsigned key : {101, 102, 103}) append(key);
    arrange();
    EXPECT_EQ(viewport.getScrollTop(), 1245);

    // One line away from the end is enough to stop the following.
    viewport.scrollBy(-15);
    append(104);
    arrange();
    EXPECT_EQ(viewport.getScrollTop(), 1230);
}

TEST_F(ViewportTest, AWiderViewHasMorePairsAndLowerRows) {
    columns.setDetailMode(true);
    columns[nameColumn].width = 80;
    rows.measureAgain();
    resize(417, 319);
    EXPECT_EQ(rows.getTotalHeight(), 3000);
    // One more pixel of width halves the rows from 30 pixels to 15, and 1500 - 300 is 1200 again.
    resize(418, 319);
    EXPECT_EQ(viewport.getLastScrollTop(), 1200);
}

} // namespace
} // namespace tabletest
