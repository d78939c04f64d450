/*
 * Checks the texts of durations, dates, times of day and timezones, with many cases at the edges
 * of 32 bits. Dates count seconds from Jan/01/1970, and intervals count units whose size a divisor
 * sets. The two clock convertors share one number: one changes the day, the other the time within
 * it, and each leaves the other's part alone. Their tests run several parses on one variable, so
 * the order of these matters.
 */
#include "tests/values/convertors/documented.h"
#include "values/convertors/dates.h"
#include "values/convertors/intervals.h"

namespace {

constexpr unsigned open = 0xFFFFFFFF, day = 86400;

// 4294967295 is 49710 days and 23295 seconds, so 50000d does not fit and is refused. The third
// argument is the number of units in a second: with 100, "1.5" reads as 150 and "0:0:1.259" as
// 125, the last digit being dropped.
TEST(Times, ReadIntervals) {
    expectAsDocumented<unsigned>({
        {.convertor = intervalConvertor(0, open, 1),
         .expects = "time interval",
         .bothWays =
             {{0, "00:00:00"}, {day - 1, "23:59:59"}, {day + 3661, "1d 01:01:01"}, {open, "49710d 06:28:15"}},
         .alsoReads =
             {{"90", 90}, {"4294967295", open}, {"0:1:30", 90}, {"0:90:0", 5400}, {"1d0:0:1", day + 1}},
         .refuses = {"1:30", "-5", "0:0:-5", "0:0:", "0:0:5 x", "0:0:1.5", "4294967296", "50000d 0:0:0", "1d",
                     "5x"}},
        {.convertor = intervalConvertor(0, open, 100),
         .expects = "time interval",
         .bothWays = {{100, "00:00:01"}, {150, "00:00:01.50"}},
         .alsoReads = {{"1.5", 150}, {"0:0:1.259", 125}},
         .refuses = {"0:0:1.5abc", "1.5abc"}},
        {.convertor = intervalConvertor(10, open, 1),
         .expects = "timer interval greater then 00:00:09",
         .refuses = {"9"}},
        {.convertor = intervalConvertor(0, 5000, 1000),
         .expects = "time interval in range [00:00:00;00:00:05]",
         .bothWays = {{1250, "00:00:01.250"}},
         .refuses = {"5.001"}},
    });
}

TEST(Times, ReadDatesThatExist) {
    // Midnight of Jan/01/2000. That year is a leap year, so 59 days later is Feb/29 and 365 days
    // later is still Dec/31. 2100 is not one, and its Feb/29 is refused.
    constexpr unsigned y2k = 946684800;
    expectAsDocumented<unsigned>({
        {.convertor = dateConvertor(),
         .expects = "date",
         .bothWays = {{0, "Jan/01/1970"},
                      {3661, "Jan/01/1970 01:01:01"},
                      {y2k + 59 * day, "Feb/29/2000"},
                      {y2k + 365 * day, "Dec/31/2000"},
                      {4107542400, "Mar/01/2100"},
                      {open, "Feb/07/2106 06:28:15"}},
         .alsoReads = {{"jan/1/2000 12:30:00", y2k + 45000}, {"JAN/1/2000 ", y2k}},
         .refuses = {"jan/32/2000", "feb/29/2001", "feb/29/2100", "apr/31/2020", "jan/0/2000", "dec/31/1969",
                     "feb/8/2106", "jan/4294967295/2000", "feb/7/2106 6:28:16", "ja/1/2000", "janu/1/2000",
                     "jan/1/2000x", "1/1/2000", "jan/1/2000 24:00:00", "jan/1/2000 x", ""}},
        {.convertor = clockDateConvertor(),
         .expects = "date",
         .bothWays = {{day, "Jan/02/1970"}},
         .onlyShows = {{day + 5, "Jan/02/1970"}},
         .refuses = {"jan/2/1970 ", "jan/2/1970 0:0:0"}},
        {.convertor = clockTimeConvertor(),
         .expects = "time",
         .bothWays = {{day - 1, "23:59:59"}},
         .onlyShows = {{5 * day + 5, "00:00:05"}},
         .alsoReads = {{"1:2:3", 3723}},
         .refuses = {"24:00:00", "12:60:00", "12:00:60", "12:00", "1:2:3 ", "-1:0:0"}},
    });
    expectAsDocumented<NumberPair>({
        {.convertor = dateAndTimeConvertor(),
         .expects = "date and time",
         .bothWays = {{{day, 0}, "Jan/02/1970 00:00:00"}, {{day, 61}, "Jan/02/1970 00:01:01"}},
         .alsoReads = {{"jan/2/1970", {day, 0}}}},
    });
}

TEST(Times, ChangeOnePartOfTheClock) {
    Reference<IConvertor> date = clockDateConvertor(), time = clockTimeConvertor();
    unsigned clock = 3600;
    EXPECT_TRUE(date->parse(&clock, "jan/2/1970"));
    // The day was replaced and the 3600 seconds, one o'clock, stayed.
    EXPECT_EQ(clock, day + 3600);
    EXPECT_TRUE(time->parse(&clock, "0:0:5"));
    EXPECT_EQ(clock, day + 5);

    clock = open - 1; // the last day ends at 06:28:15
    // 7:00 on that day would be 4294969200, beyond 32 bits, so the parse fails and the clock keeps
    // its value.
    EXPECT_FALSE(time->parse(&clock, "7:0:0"));
    EXPECT_EQ(clock, open - 1);
}

TEST(Times, KeepNothingOfAClockThatWasNotSet) {
    Reference<IConvertor> date = clockDateConvertor(true), time = clockTimeConvertor();
    unsigned clock = noMoment;
    EXPECT_TRUE(time->parse(&clock, "12:00:00"));
    // With no moment set before, the time is counted from day 0, and nothing of noMoment gets into
    // the result.
    EXPECT_EQ(clock, day / 2);

    EXPECT_TRUE(date->parse(&clock, ""));
    EXPECT_EQ(clock, noMoment);
    EXPECT_EQ(date->toString(&clock), "");
    EXPECT_TRUE(date->parse(&clock, "jan/2/1970"));
    EXPECT_EQ(clock, day);
}

TEST(Times, ReadTimezones) {
    // 600000 hours are 2160000000 seconds, more than an int holds. 4294967297 is 2^32 + 1, which
    // would pass as 1 hour if it wrapped. The sign is shown even when the hours are 0, as in
    // -00:30.
    expectAsDocumented<int>({
        {.convertor = timezoneConvertor(),
         .expects = "timezone",
         .bothWays = {{7200, "+02:00"}, {-19800, "-05:30"}, {0, "+00:00"}, {-1800, "-00:30"}},
         .onlyShows = {{7259, "+02:00"}, {-2147483648, "-596523:14"}},
         .alsoReads = {{"5:00", 18000}},
         .refuses = {"5", "+5:00x", "+-5:00", "600000:00", "4294967297:00"}},
    });
    expectOrder<int>(timezoneConvertor(), {-3600, 0, 3600});
}

} // namespace
