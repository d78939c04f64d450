/*
 * Checks the arithmetic of points, rects and colours at their edges: signs, empty rects, overflow
 * and rounding.
 */
#include "wtk/drawing/geometry.h"

#include "tests/wtk/windowtest.h"

namespace {

TEST(Geometry, UnpacksMousePositionsWithTheirSigns) {
    // The low word is x and the high word y, both signed: 0xFFFF is -1, as happens left of or
    // above a window.
    EXPECT_EQ(Point(0xFFFF0001L), Point(1, -1));
    EXPECT_EQ(Point(0x80007FFFL), Point(32767, -32768));
}

TEST(Geometry, RectsExcludeTheirRightAndBottomEdge) {
    const Rect rect(Point(10, 20), Point(5, 6));
    EXPECT_EQ(rect, Rect(10, 20, 15, 26));
    EXPECT_TRUE(rect.includes({10, 20}));
    EXPECT_FALSE(rect.includes({15, 20}));
    EXPECT_FALSE(rect.includes({10, 26}));
}

TEST(Geometry, MarginsWidenAndNarrow) {
    Rect rect(10, 10, 20, 20);
    EXPECT_EQ(rect.extend({1, 2, 3, 4}), Rect(9, 8, 23, 24));
    // Gives the first rect back because extend() changed the rect itself; the next line moves it
    // on from there.
    EXPECT_EQ(rect.narrow({1, 2, 3, 4}), Rect(10, 10, 20, 20));
    rect.moveBy(5, -5);
    EXPECT_EQ(rect, Rect(15, 5, 25, 15));
}

TEST(Geometry, OnlyRectsWithAreaOverlapAndJoin) {
    // They share only the edge at x = 10, which belongs to the second alone, so the result is the
    // empty rect.
    EXPECT_EQ(Rect(0, 0, 10, 10).intersect({10, 0, 20, 10}), Rect());
    EXPECT_EQ(Rect().join({2, 3, 4, 5}), Rect(2, 3, 4, 5));
}

TEST(Geometry, ColorsKeepTheLowBytesAndRoundTheirShades) {
    // 300 is 256 + 44, and only the low byte stays.
    EXPECT_EQ(Color(300, 0, 0).value, 44u);
    const Color color(255, 0, 100);
    EXPECT_EQ(color.brightness(100), color);
    EXPECT_EQ(color.brightness(0), Color());
    EXPECT_EQ(color.brightness(200), Color(255, 255, 255));
    EXPECT_EQ(color.brightness(50), Color(128, 0, 50));     // a half goes up
    EXPECT_EQ(color.brightness(150), Color(255, 127, 177)); // and here down
}

} // namespace
