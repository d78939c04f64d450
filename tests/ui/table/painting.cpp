/*
 * Checks what a table paints by exact pixel counts and positions. A test puts items into the
 * source, drives the window with simulated input and then measures the picture. The helpers here
 * settle the desk before they take a picture, so that pending work shows in it. The index they
 * take counts lines of text and not rows: a comment or a note above the cells is a line too.
 */
#include "tests/ui/table/viewtest.h"
#include "wtk/exchange/dragging.h"
#include "wtk/widget/iflag.h"

namespace tabletest {
namespace {

using namespace testdesk;

class TablePainting : public TableTest {
protected:
    // The area is 14 pixels high, from 6 above rowY to 8 below it, and its right and bottom edges
    // are exclusive.
    static Rect line(int index, int left, int right) {
        return {left, rowY(index) - 6, right, rowY(index) + 8};
    }
    // The first x from `left` on at which something is written or drawn in that line, or 400.
    int findInk(int index, int left) {
        settle();
        const Picture picture = screen();
        // Each pixel is compared with the one at rowY + 6 in the same column, just below the
        // scanned lines, so a background of any colour, even one that changes from left to right,
        // isn't taken for ink.
        for (int x = left; x < 400; ++x)
            for (int y = rowY(index) - 5; y < rowY(index) + 6; ++y)
                if (picture.at(x, y) != picture.at(x, rowY(index) + 6)) return x;
        return 400;
    }
    int countRed(const Rect& area) {
        settle();
        const Picture picture = screen();
        // A pixel must not be below red as a number, and its lowest byte must be under 0x80. That
        // counts the stronger blended edges of red letters but leaves out white.
        int count = 0;
        for (int y = area.top; y < area.bottom; ++y)
            for (int x = area.left; x < area.right; ++x)
                count += picture.at(x, y) >= red && (picture.at(x, y) & 0xFF) < 0x80;
        return count;
    }
    // The table's whole window, for comparing two states of it.
    std::vector<std::uint32_t> pixels() {
        settle();
        return window(table->getHandle()).pixels;
    }

    // With KESTRUN_PICTURES set to a folder, for people to look at.
    void keep(const std::string& name) {
        settle();
        if (const char* folder = getenv("KESTRUN_PICTURES"))
            screen().save(folder + ("/table-" + name + ".png"));
    }
};

TEST_F(TablePainting, ASelectedRowIsBlueToTheRightEdgeAndTheFrameNeedsTheFocus) {
    items->fill(3);
    clickRow(1);
    EXPECT_EQ(countPixels(line(1, 389, 397), selectedBlue), 8 * 13); // less the frame's lower line
    EXPECT_EQ(countPixels(line(0, 1, 399), selectedBlue) + countPixels(line(2, 1, 399), selectedBlue), 0);
    findField->requestFocus();
    EXPECT_EQ(countPixels(line(1, 389, 397), selectedBlue), 8 * 13);
    // After these two calls the frame no longer covers a line of the row, so all 14 lines of the
    // area are blue.
    frame->requestFocus();
    switchTo(0);
    EXPECT_EQ(countPixels(line(1, 389, 397), selectedBlue), 8 * 14);
}

TEST_F(TablePainting, CommentsAndNotesStandAboveTheirCells) {
    Item& item = items->put(1, "ether1", 5);
    item.comment = "uplink";
    item.notes = {"no link"};
    table->reload();
    EXPECT_NEAR(findInk(0, 2), 18, 2);
    EXPECT_EQ(countRed(line(0, 1, 399)) + countRed(line(2, 1, 399)), 0);
    EXPECT_GT(countRed(line(1, 1, 399)), 20);
    EXPECT_NEAR(findInk(2, 2), 33, 1);
    EXPECT_NEAR(findInk(2, 132), 221, 2); // numbers stand at the right

    table->setInlineComments(true);
    EXPECT_GT(countRed(line(0, 1, 399)), 20);
    EXPECT_NEAR(findInk(1, 232), 233, 1);
}

TEST_F(TablePainting, ARowThatGrewWithoutAWordIsCorrectedAtTheNextPaint) {
    items->fill(10);
    settle();
    (*items)[1].notes = {"one"};
    table->invalidate(false);
    settle();
    EXPECT_EQ(table->keyAt({nameX, rowY(1)}, false), 1u);
    EXPECT_TRUE(table->viewport.vertical->isVisible());
}

TEST_F(TablePainting, ChildrenAreIndentedAndIconsMakeRoomForThemselves) {
    items->put(1, "Max");
    items->put(2, "Max").parent = 1;
    items->put(3, "Max").look.icon = loadIcon(getModule(), 2237);
    table->setHierarchical(true);
    table->reload();
    const int plain = findInk(0, 31);
    EXPECT_EQ(findInk(1, 31), plain + 16);
    // The search starts at 49 to pass over the icon, which moves the text by 16 pixels, as much as
    // one level of the tree does.
    EXPECT_EQ(findInk(2, 49), plain + 16);

    const auto enabled = pixels();
    (*items)[3].look.enabled = false;
    items->tell(IEnumEvent::Changed, 3);
    EXPECT_NE(pixels(), enabled);
}

TEST_F(TablePainting, WhatIsFoundIsHighlightedInEveryRow) {
    constexpr std::uint32_t highlight = 0xBFBFBF;
    items->fill(3);
    (*items)[3].comment = "the last ROW";
    table->reload();
    // The slash starts a search for what follows. The four lines are two plain rows, then the
    // comment and the cells of the third, where ROW matches despite its case.
    type("/row");
    for (int index = 0; index < 4; ++index)
        EXPECT_GT(countPixels(line(index, 1, 399), highlight), 50) << index;
    stroke(VK_ESCAPE);
    EXPECT_LT(countPixels(line(1, 1, 399), highlight), 10);
}

TEST_F(TablePainting, AnEmptyTableSaysWhyAndOffersEverything) {
    const Rect text(1, 56, 399, 82);
    items->status = "There are too many records to show them all.\nTry to narrow down with a filter.\n";
    items->tell(IEnumEvent::Settled);
    EXPECT_GT(countRed(text), 100);
    const auto clickBelowText = [&] {
        // A second passes before each click, so that no two of them make a double click.
        for (int y = 84; y < 120; y += 12) advance(1000), click(200, y);
    };
    clickBelowText();
    EXPECT_EQ(items->reloads, 0);

    // Clicks at the same places reload only now that the source says it is over its limit.
    items->isOverLimit = true;
    items->tell(IEnumEvent::Settled);
    keep("empty");
    clickBelowText();
    EXPECT_GT(items->reloads, 0);

    items->status = "";
    items->add(1, "a");
    EXPECT_EQ(countPixels({1, 56, 399, 160}, white), 398 * 104);
}

TEST_F(TablePainting, TheDragImageStacksTheSelectedRows) {
    struct Context : IDragContext {
        IDC* createDC(const Rect& area, const Point& mouse, const Color&) override {
            size = area.size();
            hotSpot = mouse;
            IDC* dc = createWindowDC(canvas);
            // Moves the image down, so that its y 0 appears at y 200 of the canvas window, where
            // countPixels can read it.
            dc->offsetWindowOrg(0, -200);
            return dc;
        }
        IWindow* canvas = nullptr;
        Point size, hotSpot;
    };
    const Reference<Context> context = new Context;
    context->canvas = frame;
    items->fill(8);
    EXPECT_FALSE(table->createDragImage(context, {50, rowY(2)}));
    clickRow(2);
    clickRow(5, VK_CONTROL);
    EXPECT_TRUE(table->createDragImage(context, {50, rowY(2)}));
    EXPECT_EQ(context->size, Point(250, 67));
    EXPECT_EQ(context->hotSpot, Point(50, 14));
    EXPECT_EQ(countPixels({240, 207, 241, 237}, draggedBlue), 28);
    EXPECT_EQ(countPixels({240, 237, 241, 267}, white), 30);
}

// Whatever it was before, the window shows what a fresh paint gives.
TEST_F(TablePainting, EveryLookLeavesNothingStaleBehind) {
    const Reference<IFlag> dynamic = createFlag('D', "dynamic", {}, 0),
                           disabled = createFlag('X', "disabled", {}, 0);
    unsigned key = 0;
    for (const char* name :
         {"bridge", "ether1", "ether2", "ether3", "ether10", "vlan10", "vlan20", "wlan1"}) {
        ++key;
        items->put(key, name, key * 700).look.icon = loadIcon(getModule(), 2239);
    }
    (*items)[2].comment = "to the provider";
    (*items)[3].look = {{disabled}, (*items)[3].look.icon, Color(128, 128, 128), false};
    (*items)[4].look.color = Color(255, 0, 0);
    (*items)[4].notes = {"has no link", string(60000, 'x')};
    (*items)[5].name = string(60000, 'e');
    (*items)[6].look.flags = {dynamic, disabled};
    (*items)[6].parent = (*items)[2].parent = 1;
    (*items)[7].parent = 6;
    items->isNumbered = true;
    table->addColumn(new SizeColumn, "Rate", 90, "bps", true, nullptr);
    table->reload();
    resize(460, 300);

    // The steps build on one another. Each starts from the size, the modes and the pointer that
    // the one before left, and the button pressed in "dragged" is released only in "tiny".
    const std::pair<const char*, std::function<void()>> steps[] = {
        {"rows", [&] { clickRow(1); }},
        {"categories", [&] { click(nameX, headerY), table->setShowCategories(true); }},
        {"scrolled", [&] { resize(250, 200), click(200, 191), moveMouse(50, 50), turnWheel(-60); }},
        {"detail", [&] { resize(460, 300), table->setShowCategories(false), table->setDetailMode(true); }},
        {"tree", [&] { table->setDetailMode(false), table->setHierarchical(true), type("/an"); }},
        {"filter",
         [&] { table->setInlineComments(true), table->setFilterBarVisible(true), table->requestFocus(); }},
        {"dragged",
         [&] { table->setFilterBarVisible(false), table->setStrictOrdering(true), dragTo(1, rowY(7)); }},
        {"tiny", [&] { release(), resize(12, 12); }},
    };
    for (const auto& [name, step] : steps) {
        advance(1000);
        step();
        const auto shown = pixels();
        keep(name);
        table->invalidate(false);
        // With EXPECT_EQ a failure would print two windows full of pixels.
        EXPECT_TRUE(pixels() == shown) << name;
    }
}

} // namespace
} // namespace tabletest
