/*
 * Pins down how two bounds are read, shown, cleared and ordered, for unsigned ranges written with
 * a dash and signed ones written with two dots. Both kinds travel in a NumberPair of unsigned
 * numbers, so signed bounds are cast into it. The last test calls the plain functions
 * string2intRange and numPairLess directly.
 */
#include "values/convertors/ranges.h"

#include "tests/values/convertors/documented.h"

namespace {

constexpr unsigned open = 0xFFFFFFFF;
// Signed bounds keep their bits in the unsigned pair: -5 is stored as 4294967291, and the integer
// convertor has to see it as -5 again.
constexpr NumberPair pair(int from, int to) {
    return {static_cast<unsigned>(from), static_cast<unsigned>(to)};
}

TEST(Ranges, ReadTwoBoundsOrOneNumber) {
    expectAsDocumented<NumberPair>({
        {.convertor = rangeConvertor(10, 0, open),
         .expects = "range",
         .bothWays = {{{100, 200}, "100-200"}, {{80, 80}, "80"}, {{0, open}, "0-4294967295"}},
         .alsoReads = {{"", {0, 0}}, {"1- 5", {1, 5}}},
         .refuses = {"200-100", "1-", "-1", "1 -5", "1-2-3", "1--2", "0-4294967296"}},
        {.convertor = rangeConvertor(10, 1, open), .expects = "range greater then 0", .refuses = {"0-5", ""}},
        {.convertor = rangeConvertor(16, 0, 0xffff),
         .expects = "range in [0;65535]",
         .bothWays = {{{255, 511}, "ff-1ff"}},
         .refuses = {"0-10000"}},
        {.convertor = rangeConvertor(10, 5, 0), // no upper limit
         .expects = "range in [5;0]",
         .bothWays = {{{10, 0}, "10-0"}, {{10, open}, "10-4294967295"}},
         .refuses = {"10-9", "4-9", "4-0"}},
        {.convertor = integerRangeConvertor(-100, 100),
         .expects = "range in [-100;100]",
         .bothWays = {{pair(-5, -1), "-5..-1"}, {pair(7, 7), "7"}, {pair(-100, 100), "-100..100"}},
         .refuses = {"3..1", "5..", "..5", "-101..0", "1-5", "1...5"}},
    });
}

TEST(Ranges, CountTheFullRangeAsNotSet) {
    for (Reference<IConvertor> convertor : {rangeConvertor(10, 1, 9), integerRangeConvertor(-3, 9)}) {
        NumberPair value;
        EXPECT_TRUE(convertor->isSet(&value));
        convertor->clear(&value);
        EXPECT_FALSE(convertor->isSet(&value));
    }
    expectOrder<NumberPair>(rangeConvertor(10, 0, open), {{1, 9}, {2, 0}, {2, 1}, {open, 0}});
    // Compared as signed: -2 comes before 1 although its stored bits, 4294967294, are larger.
    expectOrder<NumberPair>(integerRangeConvertor(-9, 9), {pair(-2, 5), pair(1, -1), pair(1, 0)});
}

TEST(Ranges, ComeApartAsPairs) {
    int from = 0, to = 0;
    EXPECT_TRUE(string2intRange("-5..-1", &from, &to));
    EXPECT_FALSE(string2intRange("7..", &from, &to));
    // A refused text leaves the outputs alone, so they still hold the bounds from the first call.
    EXPECT_EQ(std::pair(from, to), std::pair(-5, -1));
    const NumberPair low = {1, 9}, high = {2, 0};
    EXPECT_TRUE(numPairLess(&low, &high));
    // A pair is not less than itself, as sorting needs.
    EXPECT_FALSE(numPairLess(&high, &low) || numPairLess(&low, &low));
}

} // namespace
