/*
 * Draws on a paper of six by five pixels and compares the whole surface, as letters, with a
 * picture in the source. Each parameter pairs a drawing function with its picture, and one
 * parameterised test runs them on a fresh paper. Two further tests draw the same thing twice in an
 * inverting mode and expect a blank paper again. The pictures start with the line break that
 * follows the opening of the raw string, so the tests put one before the text they compare.
 */
#include <functional>

#include "tests/platform/drawing/paper.h"

struct Drawing {
    const char* name;
    std::function<void(HDC)> draw;
    const char* picture;
};
// GoogleTest finds this by the type of its argument, so a failure shows the name of the drawing;
// it has to stay in the namespace of Drawing for that.
void PrintTo(const Drawing& drawing, std::ostream* out) { *out << drawing.name; }

// Sets the current position first, and LineTo leaves it at the end point. A LineTo without a move
// therefore continues this line.
static void line(HDC context, int x, int y, int toX, int toY) {
    MoveToEx(context, x, y, nullptr);
    LineTo(context, toX, toY);
}

static void fill(HDC context, RECT area, HBRUSH brush) { FillRect(context, &area, brush); }

static void edge(HDC context, RECT area, UINT kind, UINT sides) { DrawEdge(context, &area, kind, sides); }

// FillRect takes a system colour index plus one in place of a brush handle; the one keeps colour 0
// apart from a null handle.
constexpr HBRUSH black = COLOR_WINDOWTEXT + 1, face = COLOR_BTNFACE + 1;

static HBRUSH checked() {
    // Each row of a bitmap fills a whole WORD, whose low byte comes first in memory. A set bit
    // takes the white background and a clear one the black text colour, so the rows read ".#" and
    // "#.".
    const WORD rows[] = {0x80 /* leftmost of the first byte */, 0x40};
    HBITMAP bitmap = CreateBitmap(2, 2, 1, 1, rows);
    HBRUSH brush = CreatePatternBrush(bitmap);
    // The pattern brush has its own copy of the bitmap, so the bitmap can go before the brush is
    // used.
    DeleteObject(bitmap);
    return brush;
}

class Shapes : public testing::TestWithParam<Drawing> {};

TEST_P(Shapes, FillExactlyThesePixels) {
    Paper paper(6, 5);
    GetParam().draw(paper.context);
    EXPECT_EQ('\n' + paper.text(), GetParam().picture);
}

INSTANTIATE_TEST_SUITE_P(Drawing, Shapes,
                         testing::Values(Drawing{"a line leaves out its end point",
                                                 [](HDC dc) { line(dc, 1, 1, 4, 1); }, R"(
......
.###..
......
......
......
)"},
                                         Drawing{"also to the left and upwards",
                                                 [](HDC dc) {
                                                     // Going left from 5 to 3 paints columns 5 and 4;
                                                     // going up from 4 to 1 paints rows 4, 3 and 2.
                                                     line(dc, 5, 4, 3, 4);
                                                     line(dc, 0, 4, 0, 1);
                                                 },
                                                 R"(
......
......
#.....
#.....
#...##
)"},
                                         Drawing{"a slanted line", [](HDC dc) { line(dc, 0, 0, 4, 4); }, R"(
#.....
.#....
..#...
...#..
......
)"},
                                         Drawing{"lines go on where the last one ended",
                                                 [](HDC dc) {
                                                     // This line leaves out (1, 1), its end. The next one
                                                     // starts there and fills it, so the corner has no
                                                     // gap.
                                                     line(dc, 1, 3, 1, 1);
                                                     LineTo(dc, 4, 1);
                                                 },
                                                 R"(
......
.###..
.#....
.#....
......
)"},
                                         Drawing{"a rectangle leaves out its right and lower edge",
                                                 [](HDC dc) {
                                                     fill(dc, {1, 1, 3, 3}, black);
                                                     // The left side, 5, lies beyond the right side, 4,
                                                     // so this paints nothing.
                                                     fill(dc, {5, 0, 4, 5}, black);
                                                 },
                                                 R"(
......
.##...
.##...
......
......
)"},
                                         Drawing{"a frame lies inside",
                                                 [](HDC dc) {
                                                     RECT area{1, 0, 5, 4};
                                                     FrameRect(dc, &area, black);
                                                 },
                                                 R"(
.####.
.#..#.
.#..#.
.####.
......
)"},
                                         Drawing{"a sunken edge",
                                                 [](HDC dc) {
                                                     fill(dc, {0, 0, 6, 5}, face);
                                                     // The shadow runs along the left and top, white
                                                     // along the right and bottom. The corners at the
                                                     // upper right and lower left belong to the white
                                                     // sides.
                                                     edge(dc, {1, 1, 5, 5}, BDR_SUNKENOUTER, BF_RECT);
                                                 },
                                                 R"(
ffffff
fsss.f
fsff.f
fsff.f
f....f
)"},
                                         Drawing{"an etched line across the top",
                                                 [](HDC dc) {
                                                     fill(dc, {0, 0, 6, 5}, face);
                                                     // Only the top side is drawn: a shadow in row 2 and
                                                     // white in row 3. Row 4 keeps the face colour
                                                     // because the inside is not filled.
                                                     edge(dc, {0, 2, 6, 5}, EDGE_ETCHED, BF_TOP);
                                                 },
                                                 R"(
ffffff
ffffff
ssssss
......
ffffff
)"},
                                         Drawing{"a raised edge is two pixels wide",
                                                 [](HDC dc) {
                                                     // Black shows what the edge leaves alone: two pixels
                                                     // on each side leave 2 by 1 of the 6 by 5.
                                                     fill(dc, {0, 0, 6, 5}, black);
                                                     edge(dc, {0, 0, 6, 5}, EDGE_RAISED, BF_RECT);
                                                 },
                                                 R"(
fffffk
f...sk
f.##sk
fssssk
kkkkkk
)"},
                                         Drawing{"a pattern follows the logical origin",
                                                 [](HDC dc) {
                                                     fill(dc, {0, 0, 3, 2}, checked());
                                                     // The same logical rectangle now lands at (3, 2),
                                                     // and its pattern starts afresh with a white pixel.
                                                     // A pattern tied to the surface would have a black
                                                     // one in column 3 of row 2.
                                                     OffsetViewportOrgEx(dc, 3, 2, nullptr);
                                                     fill(dc, {0, 0, 3, 2}, checked());
                                                 },
                                                 R"(
.#....
#.#...
....#.
...#.#
......
)"},
                                         Drawing{"what is cut out stays",
                                                 [](HDC dc) {
                                                     ExcludeClipRect(dc, 2, 0, 4, 9);
                                                     // Columns 2 and 3 are already out; this narrows the
                                                     // rest to columns from 1 on and rows 1 and 2, so
                                                     // only columns 1, 4 and 5 take the fill.
                                                     IntersectClipRect(dc, 1, 1, 9, 3);
                                                     fill(dc, {-5, -5, 50, 50}, black);
                                                 },
                                                 R"(
......
.#..##
.#..##
......
......
)"}));

TEST(Shapes, AFocusFrameDrawnTwiceIsGone) {
    Paper paper(6, 5);
    RECT area{0, 1, 6, 5};
    // Pixels on the frame turn black where column and row add up to an even number, such as (1, 1)
    // and (0, 2).
    DrawFocusRect(paper.context, &area);
    EXPECT_EQ('\n' + paper.text(), R"(
......
.#.#.#
#.....
.....#
#.#.#.
)");
    DrawFocusRect(paper.context, &area);
    EXPECT_EQ(paper.text(), Paper(6, 5).text());
}

TEST(Shapes, AnExclusiveOrLineDrawnTwiceIsGone) {
    Paper paper(6, 5);
    SelectObject(paper.context, CreatePen(PS_SOLID, 1, 0x123456));
    // SetROP2 returns the mode it replaces, so this also checks that a new context starts by
    // copying.
    EXPECT_EQ(SetROP2(paper.context, R2_XORPEN), R2_COPYPEN);
    line(paper.context, 0, 0, 5, 3);
    // Without this check, a line that draws nothing at all would pass the test.
    EXPECT_NE(paper.text(), Paper(6, 5).text());
    line(paper.context, 0, 0, 5, 3);
    EXPECT_EQ(paper.text(), Paper(6, 5).text());
}
