/*
 * Checks bar and graph columns by the exact pixels they fill and by their texts, order and
 * categories. The record stores numbers unsigned, so negative ones are passed as wrapped values,
 * and the tests tell where a column reads them as signed. Full bars are 12 pixels high, from 11 to
 * 23, inside a cell of 14.
 */
#include "tests/ui/columns/columntest.h"

namespace {

constexpr std::uint32_t blue = 0x3FBBEF, red = 0xFF0000, green = 0x00FF00;

using GraphicColumns = ColumnTest;

TEST_F(GraphicColumns, ABarShowsItsShareOfWhatTheNumberLeaves) {
    const Reference<IColumn> column = createBarColumn(number, 1, 0, 100);
    const int start = widthOf("100") + 5;
    // The cell leaves 60 pixels after the number and a gap of 5: 50 of 100 gives 30, 150 stops at
    // 60, and 1, whose share is 0.6 pixels, still gets 2.
    for (auto [value, length] : {std::pair{0, 0}, {1, 2}, {50, 30}, {100, 60}, {150, 60}, {-1, 0}}) {
        EXPECT_EQ(paint(column, {.number = unsigned(value)}, start + 60), start + 60);
        EXPECT_EQ(areaOf(blue), length ? Rect({10 + start, 11}, {length, 12}) : Rect()) << value;
    }
    paint(column, {.number = 100}, 250, {}, true);
    EXPECT_EQ(areaOf(blue).width(), 100);

    paint(column, {.number = 100}, start);
    EXPECT_EQ(areaOf(blue), Rect());
    EXPECT_GT(drawnArea().width(), 0);
    EXPECT_EQ(paint(column, {.number = 100}, 5), 0);
    EXPECT_EQ(drawnArea(), Rect());
}

TEST_F(GraphicColumns, BarsAreGroupedByTheirPercentage) {
    // A group is named by its upper bound: 30 is still in "30%", 31 is in "50%". The bias is added
    // first, so -60 + 100 makes 40 of 100, hence "50%". A maximum of 0 must not lead to a division
    // by zero.
    const struct {
        int value, bias;
        unsigned maximum;
        const char* category;
    } cases[] = {{5, 0, 100, "5%"},     {6, 0, 100, "10%"},    {30, 0, 100, "30%"},
                 {31, 0, 100, "50%"},   {150, 0, 100, "100%"}, {-60, 100, 100, "50%"},
                 {-101, 100, 50, "5%"}, {5, 0, 0, "5%"},       {2000000000, 0, 4000000000, "50%"}};
    for (const auto& [value, bias, maximum, category] : cases) {
        const Reference<IColumn> column = createBarColumn(number, 1, bias, maximum);
        Record row{.number = unsigned(value)};
        EXPECT_EQ(column->getCategoryName(&row), category) << value;
        paint(column, row, 200);
    }
}

TEST_F(GraphicColumns, ABarsNumberIsScaledAndSignedButNotBiased) {
    const Reference<IColumn> column = createBarColumn(number, 10, 1000, 2000);
    EXPECT_EQ(tooltip(column, {.number = unsigned(-125)}, 200), "-12.5");
    EXPECT_TRUE(less(column, {.number = unsigned(-125)}, {.number = 3}));
}

TEST_F(GraphicColumns, AGraphShowsEverySecondSampleFromTheRight) {
    const int thresholds[] = {20, -1};
    const Color colors[] = {{255, 0, 0}, {0, 255, 0}};
    const Reference<IColumn> column = createGraphColumn(samples, 100, 48, thresholds, colors, 2);
    // With the bias of 100 the outer samples are 16 and 24 of 48, so 4 and 6 of the 12 pixels. 16
    // is within the threshold of 20 and therefore red. The middle sample is skipped.
    EXPECT_EQ(paint(column, {.samples = {unsigned(-84), 0, unsigned(-76)}}, 40), 40);
    EXPECT_EQ(areaOf(green), Rect(47, 17, 50, 23));
    EXPECT_EQ(areaOf(red), Rect(43, 19, 46, 23));

    // Biased to -100 and 600, these are held to 1 and 12 pixels.
    paint(column, {.samples = {unsigned(-200), 0, 500}}, 40);
    EXPECT_EQ(areaOf(green), Rect(47, 11, 50, 23));
    EXPECT_EQ(areaOf(red), Rect(43, 22, 46, 23));

    const Reference<IColumn> plain = createGraphColumn(samples, 0, 10, nullptr, nullptr, 0);
    // A bar takes 3 pixels and a gap 1, so a second bar needs a width of 7.
    for (auto [width, drawn] : {std::pair{2, 0}, {3, 3}, {6, 3}, {7, 7}}) {
        paint(plain, {.samples = {5, 5, 5, 5, 5, 5}}, width);
        EXPECT_EQ(areaOf(blue).width(), drawn) << width;
    }
}

TEST_F(GraphicColumns, AGraphReadsAsItsLastSampleAndSortsByItsFirst) {
    const Reference<IColumn> column = createGraphColumn(samples, 0, 10, nullptr, nullptr, 0);
    Record none, negative{.samples = {unsigned(-1), unsigned(-70)}};
    EXPECT_EQ(textOf(column, negative), "-70");
    EXPECT_EQ(textOf(column, none), "");
    EXPECT_FALSE(column->hasValue(&none));
    EXPECT_TRUE(less(column, none, {.samples = {0}}));
    EXPECT_TRUE(less(column, {.samples = {1, 9}}, {.samples = {2, 0}}));
    // The order is unsigned, unlike the text: -1 counts as 4294967295, after 9.
    EXPECT_TRUE(less(column, {.samples = {9}}, negative));
    EXPECT_FALSE(less(column, negative, negative));
}

} // namespace
