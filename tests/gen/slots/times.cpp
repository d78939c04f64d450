/*
 * Tests slots that hold a time: intervals, ages, dates, clock times and both together, in one
 * field or two. The first two tests are tables of cases run by expectAsDeclared(), with the uptime
 * fixed beforehand because ages are reckoned from it. The last one creates a record and compares
 * what it would send with the real clock, so it works with bounds instead of fixed results.
 */
#include "tests/client.h"
#include "tests/gen/slots/valuetest.h"

namespace valuetest {
namespace {

constexpr Number number{1}, second{2};
// Times on the wire are seconds, multiplied by the slot's scale if it has one. The highest
// unsigned value stands for no time at all.
constexpr unsigned day = 86400, none = 0xFFFFFFFF;
using TimeSlots = ValueTest;

// clang-format off
TEST_F(TimeSlots, TravelShowAndStore) {
    // An age is the uptime less the moment that came: 4000 at a scale of 100 is second 40, and 100
    // - 40 gives one minute.
    setUptime(100);
    // Limits and defaults are in wire units: atMost(360000) at a scale of 100 is one hour, so
    // 01:00:01 is refused. A named value may lie outside the limits, as "disabled" does with 0
    // below 10. A clock slot edits its part of the number and keeps the other: day + 5 becomes day
    // + 7 when the time is set to 0:0:7, and 5 when the date is removed.
    expectAsDeclared({
        {.slot = sinterval("interval").id(1_u32) | scale(100) | atMost(360000) | def(1000),
         .came = {number(6000)}, .cell = "00:01:00", .changes = {{{"5"}, {number(500)}}}, .refused = {"01:00:01"},
         .newForm = "00:00:10", .newSent = {number(1000)}, .filters = {{IFilter::Above, "59", "60"}}},
        {.slot = sinterval("named").id(1_u32) | atLeast(10) | values({"disabled"}), .came = {number(30)}, .cell = "00:00:30",
         .changes = {{{"disabled"}, {number(0)}}}, .refused = {"9"}, .newForm = "disabled", .newSent = {number(0)}},
        {.slot = sage("age").id(1_u32) | scale(100), .came = {number(4000)}, .cell = "00:01:00", .form = "(00:01:00)",
         .newForm = "()", .newSent = {number(none)}, .filters = {{IFilter::Above, "59", "61"}}},
        {.slot = sdate("date").id(1_u32), .came = {number(day)}, .cell = "Jan/02/1970",
         .changes = {{{"jan/3/1970"}, {number(2 * day)}}}, .refused = {"feb/30/2000"}},
        {.slot = sdateAndTime("one field").id(1_u32), .came = {number(90061)}, .cell = "Jan/02/1970 01:01:01",
         .changes = {{{"jan/3/1970 0:0:5"}, {number(2 * day + 5)}}}},
        {.slot = sdateAndTime("two fields").id(1_u32, 2_u32) | def(day) | values({"never"}),
         .came = {number(day), second(61)}, .cell = "Jan/02/1970 00:01:01", .changes = {{{"never"}, {number(0), second(0)}}},
         .newForm = "Jan/02/1970 00:00:00", .newSent = {number(day), second(0)}},
        {.slot = sclockTime("clock").id(1_u32), .came = {number(day + 5)}, .cell = "00:00:05",
         .changes = {{{"0:0:7"}, {number(day + 7)}}}, .newForm = "00:00:00", .newSent = {number(0)}},
        {.slot = sclockTime("optional time").id(1_u32) | optional, .came = {number(day + 5)}, .cell = "00:00:05",
         .changes = {{{upperButton()}, {number(day)}}}},
        {.slot = sclockDate("optional date").id(1_u32) | optional, .came = {number(day + 5)}, .cell = "Jan/02/1970",
         .changes = {{{upperButton()}, {number(5)}}}},
        {.slot = sclockDate("optional or none").id(1_u32) | def(none) | optional, .came = {number(day)}, .cell = "Jan/02/1970",
         .changes = {{{upperButton()}, {number(none)}}}},
        {.slot = sclockDate("no date").id(1_u32) | def(none), .came = {number(none)}, .cell = "", .form = "_",
         .changes = {{{"jan/2/1970"}, {number(day)}}}},
        {.slot = senum("start").id(1_u32) | values({{none, "startup"}}) | otherwise(sclockTime() | def(none)),
         .came = {number(none)}, .cell = "startup", .changes = {{{"12:00:00"}, {number(day / 2)}}}},
    });
}
// clang-format on

// clang-format off
TEST_F(TimeSlots, AScaleOfNothingCountsAsOne) {
    setUptime(100);
    // The stored number is divided by the scale for display and multiplied by it on the way back;
    // with 0 taken as 1, 60 shows as one minute and "1:0:5" is stored as 3605.
    expectAsDeclared({
        {.slot = sinterval("interval").id(1_u32) | scale(0), .came = {number(60)}, .cell = "00:01:00",
         .changes = {{{"5"}, {number(5)}}, {{"1:0:5"}, {number(3605)}}}, .filters = {{IFilter::Above, "59", "60"}}},
        {.slot = sage("age").id(1_u32) | scale(0), .came = {number(40)}, .cell = "00:01:00", .form = "(00:01:00)"},
        {.slot = sfixedPoint("fixed").id(1_u32) | scale(0), .came = {number(40)}, .cell = "40", .changes = {{{"5"}, {number(5)}}}},
    });
}
// clang-format on

TEST(TimeRecords, ClocksWithADefaultStartNow) {
    CType& type = typeOf({sclockDate("Date").id(1_u32) | def(none), sclockTime("Time").id(2_u32) | def(none),
                          sdateAndTime("Today").id(3_u32) | today});
    unsigned before;
    Fields sent;
    do { // within one day
        // Taken ahead of the record, this is the lower bound for the time it starts with.
        before = now();
        sent = sentBy(Reference<IObject>(type.create()));
    } while (now() / day != before / day);
    // The date starts at midnight, so the seconds since then are taken off.
    EXPECT_EQ(number.of(sent), before - before % day);
    EXPECT_EQ(Number{3}.of(sent), number.of(sent));
    EXPECT_GE(second.of(sent), before % day);
    // Date and time add up to a moment no later than now, which also shows that the time carries
    // no day of its own.
    EXPECT_LE(number.of(sent) + second.of(sent), now());
}

} // namespace
} // namespace valuetest
