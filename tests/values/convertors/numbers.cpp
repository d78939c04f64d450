#include "values/convertors/numbers.h"

#include "tests/values/convertors/documented.h"

namespace {

constexpr unsigned open = 0xFFFFFFFF;

TEST(Numbers, ReadWithinTheirLimits) {
    expectAsDocumented<unsigned>({
        {.convertor = numberConvertor(10, 0, open, 0, 0),
         .expects = "decimal number",
         .bothWays = {{0, "0"}, {4294967295, "4294967295"}},
         .alsoReads = {{"", 0}, {" 7", 7}, {"+7", 7}, {"007", 7}},
         .refuses = {"-1", "4294967296", "99999999999999999999999", "12a", "12 ", " ", "1.5"}},
        {.convertor = numberConvertor(10, 1, open, 0, 0),
         .expects = "decimal number greater then 0",
         .bothWays = {{1, "1"}},
         .refuses = {"0", ""}},
        {.convertor = numberConvertor(10, 1, 4094, 0, 0),
         .expects = "decimal number in range [1;4094]",
         .bothWays = {{1, "1"}, {4094, "4094"}},
         .onlyShows = {{0, "1"}, {5000, "5000"}}, // the cleared value lies outside the limits
         .refuses = {"0", "4095"}},
        {.convertor = numberConvertor(16, 0, 4294967294, 0, 0),
         .expects = "hexadecimal number in range [0;4294967294]",
         .bothWays = {{255, "ff"}},
         .alsoReads = {{"0xFF", 255}, {"fF", 255}},
         .refuses = {"fg", "0x", "ffffffff"}},
    });
}

TEST(Numbers, ReadIntegersWithinTheirLimits) {
    constexpr int smallest = -2147483648, largest = 2147483647;
    expectAsDocumented<int>({
        {.convertor = integerConvertor(smallest, largest, 0, largest),
         .expects = "integer",
         .bothWays = {{smallest, "-2147483648"}, {largest, "2147483647"}},
         .refuses = {"2147483648", "-2147483649", "5x", "- 5"}},
        {.convertor = integerConvertor(-10, largest, 0, 0),
         .expects = "integer greater then -11",
         .refuses = {"-11"}},
        {.convertor = integerConvertor(-10, 10, 0, 50),
         .expects = "ingeger in range [-10;10]",
         .bothWays = {{-10, "-10"}},
         .onlyShows = {{50, "10"}, {60, "60"}}},
    });
}

TEST(Numbers, TellClearedFromMissing) {
    Reference<IConvertor> convertor = numberConvertor(10, 0, 100, 7, 5);
    unsigned value = 1;
    convertor->clear(&value);
    EXPECT_EQ(value, 5u);
    EXPECT_TRUE(convertor->isSet(&value));
    convertor->setNoValue(&value);
    EXPECT_EQ(value, 7u);
    EXPECT_FALSE(convertor->isSet(&value));
}

TEST(Numbers, ReadUnits) {
    expectAsDocumented<unsigned>({
        {.convertor = unitConvertor(0, open),
         .expects = "number",
         .bothWays = {{999, "999"},
                      {1000, "1k"},
                      {1500, "1500"},
                      {2000000, "2M"},
                      {2500000, "2500k"},
                      {4000000000, "4000M"}},
         .alsoReads = {{"10K", 10000}, {"5m", 5000000}, {"", 0}},
         .refuses = {"5000M", "4294968k", "10kb", "10 k", "1.5k", "-1k", "3G"}},
        {.convertor = unitConvertor(64, open), .expects = "number greater then 63", .refuses = {"63"}},
        {.convertor = unitConvertor(64, 4000000000), .expects = "number in range [64;4000000000]"},
    });
    expectAsDocumented<unsigned long long>({
        {.convertor = bigUnitConvertor(0, ~0ull),
         .expects = "number",
         .bothWays = {{999, "999"},
                      {1001000, "1001k"},
                      {1500000000, "1500M"},
                      {2000000000, "2G"},
                      {~0ull, "18446744073709551615"}},
         .alsoReads = {{"3g", 3000000000}},
         .refuses = {"", "k", "+5", "-5", " 5", "18446744073709551616", "18446744074G"}},
        {.convertor = bigUnitConvertor(1, 5000000000), .expects = "number in range [1;5000000000]"},
        {.convertor = bigNumberConvertor(),
         .expects = "number",
         .bothWays = {{0, "0"}, {~0ull, "18446744073709551615"}},
         .refuses = {"", "12 345", "-1", "1k", "18446744073709551616"}},
    });
}

TEST(Numbers, ReadFixedPointDecimals) {
    expectAsDocumented<int>({
        {.convertor = fixedPointConvertor(10, -2147483648, 2147483647),
         .expects = "fixed point decimal",
         .bothWays = {{15, "1.5"}, {-15, "-1.5"}, {-5, "-0.5"}, {0, "0.0"}, {-2147483648, "-214748364.8"}},
         .alsoReads = {{"1.", 10}, {"1.55", 15}, {"", 0}, {".5", 5}, {"-1", -10}},
         .refuses = {"1.x", "1.5abc", "1.55x", "1,5", "214748364.8", "999999999999"}},
        {.convertor = fixedPointConvertor(1000, 0, 5000),
         .expects = "fixed point decimal",
         .bothWays = {{1, "0.001"}, {5000, "5.000"}},
         .refuses = {"5.001", "-0.001"}},
        {.convertor = fixedPointConvertor(1, 0, 10),
         .expects = "fixed point decimal",
         .bothWays = {{7, "7"}},
         .refuses = {"7.0"}},
    });
}

TEST(Numbers, GroupByMagnitude) {
    expectCategories<unsigned>(
        numberConvertor(10, 0, open, 0, 0),
        {{10, 10, "10"}, {11, 100, "100"}, {10000, 10000, "10000"}, {open, -1, "more than 10000"}});
    expectCategories<int>(integerConvertor(-100, 100, 0, 0), {{-5, 10, "10"}});
    expectCategories<unsigned>(unitConvertor(0, open),
                               {{1000, 1000, "1k"}, {1001, 1000000, "1M"}, {3000000000, -1, "10G"}});
    expectCategories<unsigned long long>(bigUnitConvertor(0, open), {{1ull << 32, -1, "10G"}});
}

TEST(Numbers, OrderByValue) {
    expectOrder<unsigned>(numberConvertor(10, 0, open, 0, 0), {1, 2, 0x80000000});
    expectOrder<int>(integerConvertor(-5, 5, 0, 0), {-2, 0, 1});
    expectOrder<int>(fixedPointConvertor(10, -5, 5), {-2, 0, 1});
    expectOrder<unsigned long long>(bigNumberConvertor(), {1, 1ull << 32, ~0ull});
}

} // namespace
