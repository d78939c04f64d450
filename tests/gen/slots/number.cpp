/*
 * Checks how numeric slots turn the numbers of a record into text for cells and forms, and typed
 * text back into the numbers to send. Three tables hand rows to expectAsDeclared: a slot, the
 * fields that came in, the text expected for them and the fields expected after edits. The
 * remaining tests build a type, unpack news into one of its records and compare the text after a
 * step. The rate tests also run on the test clock, which has to be moved before the unpack that
 * brings a sample.
 */
#include "tests/gen/slots/valuetest.h"

namespace valuetest {
namespace {

// number, big and numbers share the number 1 and differ in value type only. One record can hold
// number(1) and big(3) side by side, so a field is told apart by type and number together.
constexpr Number number{1}, second{2};
constexpr BigNumber big{1};
constexpr Numbers numbers{1};
// The largest 32-bit value serves twice: as a default that a real 0 can't be mistaken for, and as
// the last count before a 32-bit counter starts again at 0.
constexpr unsigned none = 0xFFFFFFFF;
using NumberSlots = ValueTest;

// clang-format off
TEST_F(NumberSlots, OfThirtyTwoBits) {
    // A filter names a text that lets the record through, then one that doesn't: 1400 is above 999
    // but not above itself. Scaling drops the remainder, so 6999 with a factor of 1000 is sent as
    // 6. The dotted form is high half times 65536 plus low half: 1.10 gives 65546. Fixed point
    // travels in tenths: 12.5 is 125, and 4.9 would be 49, below the limit of 50. An emptied
    // optional slot still sends a number, its default if it has one (50), otherwise 0.
    expectAsDeclared({
        {.slot = snumber("limited").id(1_u32) | range(64, 65535) | def(1500) | unit("bytes"),
         .came = {number(1400)}, .cell = "1400", .form = "1400|bytes",
         .changes = {{{"64"}, {number(64)}}}, .refused = {"63", "65536", "x"}, .readOnlyForm = "(1400 bytes)",
         .newForm = "1500|bytes", .newSent = {number(1500)}, .filters = {{IFilter::Above, "999", "1400"}}},
        {.slot = snumber("optional").id(1_u32) | range(5, 9) | optional,
         .came = {number(5)}, .cell = "", .form = "()",
         .changes = {{{upperButton(), "6"}, {number(6)}}}, .newForm = "()", .newSent = {number(5)}},
        {.slot = snumber("hexadecimal").id(1_u32) | hexadecimal, .came = {number(0x8100)}, .cell = "8100",
         .changes = {{{"ff"}, {number(255)}}}, .filters = {{IFilter::Is, "8100", "33024"}}},
        {.slot = snumber("named").id(1_u32) | values({{80, "http"}, {22, "ssh"}}), .came = {number(80)},
         .cell = "80 (http)", .changes = {{{"ssh"}, {number(22)}}, {{"81"}, {number(81)}}}},
        {.slot = snumber("named and optional").id(1_u32) | values({{80, "http"}}) | optional, .came = {number(80)},
         .cell = "80 (http)", .changes = {{{upperButton()}, {number(0)}}}, .newForm = "()", .newSent = {number(0)}},
        {.slot = snumber("scaled").id(1_u32, 1000), .came = {number(5)}, .cell = "5000",
         .changes = {{{"6999"}, {number(6)}}}},
        {.slot = snumber("boolean").id(1_bool), .came = {Flag{1}}, .cell = "1", .changes = {{{"0"}, {Flag{1}(false)}}}},
        {.slot = snumber("carried").id(1_u32) | hidden, .came = {number(3)}, .form = ""},
        {.slot = sinteger("signed").id(1_u32) | atLeast(-10), .came = {number(-5)}, .cell = "-5",
         .changes = {{{"-10"}, {number(-10)}}}, .refused = {"-11"}, .newForm = "0", .newSent = {number(0)},
         .filters = {{IFilter::Below, "0", "-6"}}},
        {.slot = stimezone("zone").id(1_u32), .came = {number(-19800)}, .cell = "-05:30",
         .changes = {{{"+02:00"}, {number(7200)}}}},
        {.slot = sas("as").id(1_u32) | def(7), .came = {number(65001)}, .cell = "65001",
         .changes = {{{"1.10"}, {number(65546)}}}, .newForm = "0", .newSent = {number(0)}},
        {.slot = sunit("unit").id(1_u32) | atMost(1000), .came = {number(64000)}, .cell = "64k",
         .changes = {{{"2M"}, {number(2000000)}}}},
        {.slot = sdecimal("decimal").id(1_u32) | unit("p/s"), .came = {number(1234567)}, .cell = "1 234 567",
         .form = "(1 234 567 p/s)"},
        {.slot = sbytes("bytes").id(1_u32), .came = {number(40960)}, .cell = "40.0 KiB", .form = "(40.0 KiB)"},
        {.slot = skbytes("kilobytes").id(1_u32), .came = {number(500)}, .cell = "500 kB", .form = "(500 kB)"},
        {.slot = sbitrate("rate").id(1_u32), .came = {number(500)}, .cell = "500 bps", .form = "(500 bps)"},
        {.slot = sfixedPoint("fixed").id(1_u32) | scale(10) | range(50, 200), .came = {number(125)}, .cell = "12.5",
         .changes = {{{"20"}, {number(200)}}}, .refused = {"4.9"}, .newForm = "5.0", .newSent = {number(50)},
         .filters = {{IFilter::Above, "12.4", "12.5"}}},
        {.slot = sfixedPoint("optional fixed").id(1_u32) | scale(10) | def(50) | optional, .came = {number(125)}, .cell = "12.5",
         .changes = {{{upperButton()}, {number(50)}}}},
        {.slot = sfixedPoint("bar").id(1_u32) | scale(10) | bar(100, 50), .came = {number(-75)}, .cell = "-7.5"},
    });
}

TEST_F(NumberSlots, OfSixtyFourBits) {
    // 1ull << 40 and 10000000000 don't fit into 32 bits, so any narrowing on the way would show in
    // the text. A slot on an array takes its first element: {4, 5} shows 4, and only {4} is kept.
    // The memory row counts in units of 1024: 16 << 20 of them are 16 GiB.
    expectAsDeclared({
        {.slot = sbigNumber("plain").id(1_u64), .came = {big(1ull << 40)}, .cell = "1099511627776",
         .changes = {{{"4294967296"}, {big(1ull << 32)}}}, .refused = {"-1"}, .newForm = "0", .newSent = {big(0)},
         .filters = {{IFilter::Above, "4294967296", "1099511627776"}}},
        {.slot = sbigNumber("head").id(1_u64s), .came = {BigNumbers{1}({4, 5})}, .cell = "4",
         .kept = Fields{BigNumbers{1}({4})}},
        {.slot = sbigUnit("unit").id(1_u64), .came = {big(10000000000)}, .cell = "10G",
         .changes = {{{"5G"}, {big(5000000000)}}}},
        {.slot = sbigDecimal("decimal").id(1_u64), .came = {big(5000000000)}, .cell = "5000 000 000",
         .form = "(5000 000 000)"},
        {.slot = sbigBitrate("rate").id(1_u64), .came = {big(50000000000)}, .cell = "50.0 Gbps", .form = "(50.0 Gbps)"},
        {.slot = sbigBytes("memory").id(1_u32, 1024), .came = {number(16 << 20)}, .cell = "16.0 GiB", .form = "(16.0 GiB)"},
    });
}

TEST_F(NumberSlots, RangesAndLists) {
    // A range uses two fields, and a lone 7 fills both. A list of ranges packs its bounds in pairs
    // into one array: {1, 3, 7, 7} reads 1-3,7, and 2,4-6 is sent as {2, 2, 4, 6}. Signed bounds
    // are joined by two dots, which keeps -3..-1 apart from its minus signs.
    expectAsDeclared({
        {.slot = snumberRange("range").id(1_u32, 2_u32) | range(1, 100), .came = {number(2), second(5)}, .cell = "2-5",
         .changes = {{{"7"}, {number(7), second(7)}}}, .refused = {"0-5"},
         .newForm = "1-100", .newSent = {number(1), second(100)}, .filters = {{IFilter::Contains, "3", "6"}}},
        {.slot = sintegerRange("signed").id(1_u32, 2_u32) | def(-5, 5), .came = {number(-3), second(-1)}, .cell = "-3..-1",
         .newForm = "-5..5", .newSent = {number(-5), second(5)}, .filters = {{IFilter::Contains, "-2", "0"}}},
        {.slot = snumberList("list").id(1_u32s) | atMost(9), .came = {numbers({1, 3})}, .cell = "1,3",
         .changes = {{{"9,8"}, {numbers({9, 8})}}}, .refused = {"1,10"}, .newForm = "_", .newSent = {numbers({})},
         .filters = {{IFilter::Above, "0", "1"}}},
        {.slot = snumberRangeList("ranges").id(1_u32s) | def(1, 10), .came = {numbers({1, 3, 7, 7})}, .cell = "1-3,7",
         .changes = {{{"2,4-6"}, {numbers({2, 2, 4, 6})}}}, .refused = {"3-"},
         .newForm = "1-10", .newSent = {numbers({1, 10})}, .filters = {{IFilter::Contains, "2", "5"}}},
        {.slot = scommunity("community").id(1_u32, 2_u32) | optional, .came = {number(65000), second(100)}, .cell = "65000:100",
         .changes = {{{upperButton()}, {number(0), second(0)}}}, .newForm = "0:0", .newSent = {number(0), second(0)}},
    });
}
// clang-format on

TEST(NumberRecords, AnOptionalOneThatIsOnlyReadGoesWhenTheRouterLeavesItOut) {
    // The default of Goes is not 0, so the 0 that came in counts as a value and is shown.
    CType& type = typeOf({snumber("Stays").id(1_u32) | readOnly,
                          snumber("Goes").id(2_u32) | readOnly | optional | def(none),
                          sbigNumber("Big").id(1_u64) | readOnly | optional});
    const Reference<IObject> record = recordOf(type, {number(1), second(0), big(3)});
    EXPECT_EQ(cellText(record, "Goes"), "0");
    // Empty news stand for fields the router has left out. The optional slots lose their value,
    // with or without a default; Stays isn't optional and keeps its 1.
    record->unpack({});
    EXPECT_EQ(cellText(record, "Stays"), "1");
    EXPECT_EQ(cellText(record, "Goes"), "");
    EXPECT_EQ(cellText(record, "Big"), "");
}

TEST(NumberRecords, ABarShowsOnlyInRowsToWhichItApplies) {
    CType& type =
        typeOf({snumber("Kind").id(1_u32), sfixedPoint("Level").id(2_u32) | bar(0, 50) | when("radio"),
                scond("radio").on("Kind", createEqualPredicate(1))});
    // Both rows hold the same 7, so the empty cell below comes from the condition and not from the
    // value.
    EXPECT_EQ(cellText(recordOf(type, {number(1), second(7)}), "Level"), "7");
    EXPECT_EQ(cellText(recordOf(type, {number(2), second(7)}), "Level"), "");
}

TEST_F(NumberSlots, AHiddenOneStillSteersConditions) {
    // Kind has no editor here, so the condition has to take its value from the record.
    CType& type = typeOf({snumber("Kind").id(1_u32) | hidden, snumber("Port").id(2_u32) | when("tcp"),
                          scond("tcp").on("Kind", createEqualPredicate(6)) | hideViews});
    const Reference<IObject> record = recordOf(type, {number(1), second(80)});
    open(record);
    EXPECT_EQ(shown(), "");
    record->unpack(number(6));
    // The pane is brought up to date before its text is read. Kind is 6 by now, so Port appears
    // with the 80 it held from the start.
    pane->update();
    EXPECT_EQ(shown(), "80");
}

TEST_F(NumberSlots, RatesFollowTheirCounters) {
    // One rate stands before its counter and the other behind it, so their order doesn't matter.
    // Bits counts eight for each byte: 20 more in a second are 20 packets but 160 bps.
    CType& type = typeOf({schangeRate("Packets") | rateOf("Count"), snumber("Count").id(1_u32),
                          sbigNumber("Bytes").id(1_u64), sbigBitChangeRate("Bits") | rateOf("Bytes")});
    const Reference<IObject> record = type.create();
    const struct {
        const char* what;
        int after;
        unsigned count;
        const char *packets, *bits;
    } samples[] = {
        {"the first", 0, none - 30, "0", "0 bps"},
        {"too early", 500, none - 25, "0", "0 bps"},
        {"against the first", 500, none - 10, "20", "160 bps"},
        {"around the end", 2000, 89, "50", "160 bps"}, // for 64 bits that is a reset
        {"reset", 1000, 5, "50", "160 bps"},
        {"from the reset", 1000, 15, "10", "80 bps"},
        {"standing", 1000, 15, "0", "0 bps"},
    };
    // The second sample comes too early to replace the first, so the third is measured over 1000
    // ms: 30 - 10 = 20. From none - 10 to 89 is a step of 100 across the end, in two seconds 50.
    // The fall to 5 is a reset: the old rates stay, 5 becomes the base, and 15 then gives 10.
    for (const auto& each : samples) {
        testdesk::advance(each.after);
        // Both counters get the same count, but only the 32-bit one can have gone around its end
        // at 89.
        record->unpack(Fields{number(each.count), big(each.count)});
        EXPECT_EQ(cellText(record, "Packets"), each.packets) << each.what;
        EXPECT_EQ(cellText(record, "Bits"), each.bits) << each.what;
    }

    const Reference<IObject> copy = type.create();
    // The copy has to take the last sample along: 45 - 15 in one second is 30. Without it, 45
    // would be a first sample and show 0.
    type.getLayout().copy(copy, record);
    testdesk::advance(1000);
    copy->unpack(number(45));
    EXPECT_EQ(cellText(copy, "Packets"), "30") << "a copy goes on from the same sample";

    open(record);
    // The count is still 15, so what the copy unpacked didn't reach the original.
    EXPECT_EQ(shown(), "(0)|15|15|(0 bps)");
}

TEST_F(NumberSlots, RatesTakeOnlyWhatIsASample) {
    CType& type = typeOf({schangeRate("Packets") | rateOf("Count"), snumber("Count").id(1_u32), snumber("Other").id(2_u32)});
    const Reference<IObject> record = type.create();
    const struct {
        const char* what;
        int after;
        Fields news;
        const char* rate;
    } samples[] = {
        {"the first", 0, number(3'000'000'000), "0"},
        {"the second", 1000, number(3'000'000'500), "500"},
        {"counters were reset", 1000, number(20), "500"},
        {"news of something else", 1000, second(7), "500"},
        {"over both seconds", 1000, number(620), "300"},
    };
    // A drop from 3'000'000'500 to 20 would be a step of 1'294'966'816 modulo 2^32, yet it counts
    // as a reset: 500 stays and 20 is the new base. News without the counter must not move the
    // time of that base, so 620 is 600 more over two seconds.
    for (const auto& each : samples) {
        testdesk::advance(each.after);
        record->unpack(each.news);
        EXPECT_EQ(cellText(record, "Packets"), each.rate) << each.what;
    }
    // Time asleep counts as well: 30620 - 620 over 99 + 1 seconds is 300. Left out, it would make
    // 30000 in a single second.
    testdesk::sleep(99'000);
    testdesk::advance(1000);
    record->unpack(number(30620));
    EXPECT_EQ(cellText(record, "Packets"), "300") << "the router has counted on while the machine slept";
}

} // namespace
} // namespace valuetest
