/*
 * Checks the common part and the enclosing whole of rectangle pairs, among them neighbours that
 * only touch and rectangles without area.
 */
#include <gtest/gtest.h>

#include "platform/drawing.h"
#include "tests/platform/print.h"

TEST(Rectangles, MeetAndJoin) {
    struct {
        RECT a, b, common, whole;
    } cases[] = {
        {{0, 0, 4, 4}, {2, 1, 9, 3}, {2, 1, 4, 3}, {0, 0, 9, 4}},
        {{0, 0, 4, 4}, {4, 0, 8, 4}, {}, {0, 0, 8, 4}},
        {{5, 5, 5, 9}, {1, 1, 2, 2}, {}, {1, 1, 2, 2}}, // no area
        {{5, 5, 6, 9}, {3, 3, 1, 1}, {}, {5, 5, 6, 9}}, // inside out
    };
    for (const auto& [a, b, common, whole] : cases) {
        // Filled with sevens so that an empty intersection must really be written as zeros.
        RECT result{7, 7, 7, 7};
        EXPECT_EQ(IntersectRect(&result, &a, &b), common.right != 0);
        EXPECT_EQ(result, common);
        EXPECT_TRUE(UnionRect(&result, &a, &b));
        EXPECT_EQ(result, whole);
    }
}
