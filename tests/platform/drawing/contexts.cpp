/*
 * Checks device contexts by drawing on a tiny picture and comparing it as text, a character per
 * pixel and a line per row. Covered are clipping, copying between and within pictures, and the
 * rules for selecting and deleting bitmaps and pens. Expected clip boxes are in the context's own
 * coordinates, while the text and the damage are in those of the whole surface.
 */
#include <climits>
#include <vector>

#include "tests/platform/drawing/paper.h"

// A system colour's index plus one passes for a brush, so there is nothing to create or delete.
constexpr HBRUSH black = COLOR_WINDOWTEXT + 1;

static std::vector<LONG> sides(const RECT& area) { return {area.left, area.top, area.right, area.bottom}; }

TEST(Contexts, OfAWindowTouchOnlyWhatItMay) {
    // The visible area reaches past the surface and is cut to {2, 1, 8, 3}. Seen from the origin
    // (1, 1) that is {1, 0, 7, 2}, the box expected below.
    Paper paper(8, 4, {2, 1, 20, 3}, {1, 1});
    RECT box;
    EXPECT_EQ(GetClipBox(paper.context, &box), SIMPLEREGION);
    EXPECT_EQ(sides(box), (std::vector<LONG>{1, 0, 7, 2}));

    // The program's own clip can't widen what the window gave, and goes without touching it.
    EXPECT_EQ(IntersectClipRect(paper.context, 3, 1, 90, 90), SIMPLEREGION);
    // The clip is now {3, 1, 7, 2}, so row 0 is out, and with it the whole rectangle tested next.
    EXPECT_FALSE(PtVisible(paper.context, 3, 0));
    RECT above{0, 0, 9, 1};
    EXPECT_FALSE(RectVisible(paper.context, &above));
    EXPECT_EQ(SelectClipRgn(paper.context, 0), SIMPLEREGION);
    EXPECT_TRUE(RectVisible(paper.context, &above));
    // Column 0 lies left of the window's own area, which outlasts the removed clip.
    EXPECT_FALSE(PtVisible(paper.context, 0, 0));

    // Moving these corners by the origin, or taking the width, would overflow an int; the fill
    // must still cover just the visible part.
    RECT all{INT_MIN, INT_MIN, INT_MAX, INT_MAX};
    FillRect(paper.context, &all, black);
    EXPECT_EQ(paper.text(), "........\n..######\n..######\n........\n");
    EXPECT_EQ(sides(paper.surface.damage.bounds()), (std::vector<LONG>{2, 1, 8, 3}));
}

// The way every buffered window is painted.
TEST(Contexts, ABufferInWindowCoordinatesLandsWhereItBelongs) {
    Paper paper(8, 4, {3, 1, 8, 3});
    RECT area;
    GetClipBox(paper.context, &area);
    HDC memory = CreateCompatibleDC(paper.context);
    HBITMAP buffer = CreateCompatibleBitmap(paper.context, area.right - area.left, area.bottom - area.top);
    HGDIOBJ smallest = SelectObject(memory, buffer);
    ASSERT_NE(smallest, 0u);
    // The buffer is 5 by 2 pixels, but painting code uses window coordinates. With the origin
    // moved, (3, 1) means its first pixel, and x = 5 lands in its column 2.
    OffsetWindowOrgEx(memory, area.left, area.top, nullptr);
    RECT box;
    GetClipBox(memory, &box);
    EXPECT_EQ(sides(box), sides(area));

    RECT all{0, 0, 8, 4}, right{5, 0, 8, 4};
    FillRect(memory, &all, COLOR_WINDOW + 1);
    FillRect(memory, &right, black);
    BitBlt(paper.context, area.left, area.top, 5, 2, memory, area.left, area.top, SRCCOPY);
    EXPECT_EQ(paper.text(), "........\n.....###\n.....###\n........\n");
    // The buffer is still selected, so the context goes first and gives it up.
    EXPECT_TRUE(DeleteDC(memory));
    EXPECT_TRUE(DeleteObject(buffer));
}

TEST(Contexts, CopyOverlappingRowsOfOnePicture) {
    Paper paper(4, 4);
    RECT first{0, 0, 1, 1}, third{2, 2, 3, 3};
    FillRect(paper.context, &first, black);
    FillRect(paper.context, &third, black);
    // Source and target overlap, and the copy runs over the edge. The black pixels move from (0,
    // 0) to (1, 1) and from (2, 2) to (3, 3). Copying the rows from the top down would read the
    // new pixel at (1, 1) again and smear it along the diagonal.
    BitBlt(paper.context, 1, 1, 4, 4, paper.context, 0, 0, SRCCOPY);
    EXPECT_EQ(paper.text(), "#...\n.#..\n....\n...#\n");
}

TEST(Contexts, HoldOneBitmapOnlyOnce) {
    Paper paper(2, 2);
    HDC one = CreateCompatibleDC(paper.context), other = CreateCompatibleDC(0);
    HBITMAP bitmap = CreateCompatibleBitmap(paper.context, 3, 3);
    HGDIOBJ smallest = SelectObject(one, bitmap);
    EXPECT_EQ(SelectObject(other, bitmap), 0u);
    EXPECT_EQ(SelectObject(paper.context, bitmap), 0u);
    // Putting the first bitmap back frees this one for the other context.
    EXPECT_EQ(SelectObject(one, smallest), bitmap);
    EXPECT_NE(SelectObject(other, bitmap), 0u);
    DeleteDC(one);
    DeleteDC(other);
    EXPECT_TRUE(DeleteObject(bitmap));
}

TEST(Contexts, KeepDrawingWithADeletedBrushAndRefuseItAfterwards) {
    Paper paper(2, 1);
    HPEN pen = CreatePen(PS_SOLID, 1, 0x808080);
    HGDIOBJ first = SelectObject(paper.context, pen);
    EXPECT_TRUE(DeleteObject(pen));
    // A line leaves out its end point, so just the pixel at x = 0 turns grey.
    LineTo(paper.context, 1, 0);
    EXPECT_EQ(paper.text(), "s.\n");
    // The old handle still comes back here, but once out of the context it can't be selected
    // again.
    EXPECT_EQ(SelectObject(paper.context, first), pen);
    EXPECT_EQ(SelectObject(paper.context, pen), 0u);
    EXPECT_EQ(GetLastError(), ERROR_INVALID_HANDLE);
    EXPECT_TRUE(DeleteObject(first)) << "the platform's own objects stay";
    EXPECT_EQ(SelectObject(paper.context, first), first);
}

TEST(Contexts, LargeBitmapsStartBlackAndShareNothingWhateverCameBefore) {
    const HDC one = CreateCompatibleDC(0), other = CreateCompatibleDC(0);
    for (int side : {300, 200, 300, 400}) {
        SCOPED_TRACE(side);
        const RECT all{0, 0, side, side};
        std::vector<std::pair<HDC, HGDIOBJ>> before;
        for (HDC context : {one, other}) {
            before.emplace_back(context, SelectObject(context, CreateCompatibleBitmap(context, side, side)));
            EXPECT_EQ(GetPixel(context, 0, 0), 0u);
            EXPECT_EQ(GetPixel(context, side - 1, side - 1), 0u);
            // White is left behind on purpose: memory reused for a later bitmap, or shared with
            // the other context's, would fail the checks for black.
            FillRect(context, &all, COLOR_WINDOW + 1);
        }
        // Selecting the small bitmap returns the large one, which is then free to be deleted.
        for (auto [context, smallest] : before) EXPECT_TRUE(DeleteObject(SelectObject(context, smallest)));
    }
    DeleteDC(one);
    DeleteDC(other);
}

TEST(Contexts, ABitmapWithoutAreaIsOnePixel) {
    Paper paper(2, 2);
    // One side of zero is enough: the height of 7 is dropped too.
    HBITMAP bitmap = CreateCompatibleBitmap(paper.context, 0, 7);
    BITMAPINFO info{};
    info.bmiHeader.biSize = sizeof info.bmiHeader;
    ASSERT_TRUE(GetDIBits(paper.context, bitmap, 0, 0, nullptr, &info, DIB_RGB_COLORS));
    EXPECT_EQ(info.bmiHeader.biWidth, 1);
    EXPECT_EQ(info.bmiHeader.biHeight, 1);
}
