/*
 * Draws graphs from the fields of an item and checks them by their pixels. A test opens a form,
 * sends changes, and compares the string from bars, in which each digit is one sample from the
 * oldest at the left. Digits are relative to the top of the graph, so a larger sample changes
 * those of the others. The last tests check which graphs get a column and which declarations are
 * refused.
 */
#include "wtk/graph/graph.h"

#include "tests/client.h"
#include "tests/gen/slots/shapetest.h"

namespace shapetest {
namespace {

constexpr std::uint32_t blue = 0x0000FF, red = 0xFF0000;
constexpr BigNumber tx{10};
constexpr Number rx{11}, stamp{12};

class Graphs : public ShapeTest {
protected:
    // The bars of one colour from the left, each in eighths of the graph's height.
    std::string bars(std::uint32_t color, unsigned graph = 0) {
        talk();
        const testdesk::Picture picture = testdesk::window(shownOf<IGraph>().at(graph)->getHandle());
        std::string heights;
        for (int x = 0; x < picture.width; ++x) {
            int height = 0;
            while (height < picture.height && picture.at(x, picture.height - 1 - height) == color) ++height;
            // Rounds to the nearest eighth: 50 of 100 pixels give (400 + 50) / 100 = 4. A bar of
            // only a few pixels gives '0', while a column without the colour adds nothing.
            if (height) heights += char('0' + (height * 8 + picture.height / 2) / picture.height);
        }
        return heights;
    }
};

TEST_F(Graphs, EachChangeIsASampleAtItsOwnTime) {
    // Needs more than 32 bits, so a curve that cut its values short would fail.
    constexpr unsigned long long big = 1ull << 33;
    openForm(
        serveItem({sbigBitrate("Tx").id(10_u64) | hidden, sdecimal("Rx").id(11_u32) | hidden,
                   sage("Time").id(12_u32) | hidden,
                   sgraphBox() | with({sgraph().time("Time").curve("Tx").curve("Rx"),
                                       sgraph().curve("Rx") | hidden, sgraph().time("Time").curve("Rx")})},
                  {stamp(100), tx(big), rx(64)}));
    ASSERT_EQ(shownOf<IGraph>().size(), 2u);
    change(itemID, {stamp(101), tx(big * 4), rx(16)});
    // The same time again replaces the sample before it. What stays is big and big * 2, hence
    // "48", and for Rx 64 and 32, hence "84".
    change(itemID, {stamp(101), tx(big * 2), rx(32)});
    // These times stand for no time at all, so the samples are ignored; one of big * 8 would have
    // lowered the other bars.
    for (const unsigned never : {noID, 0x7FFFFFFFu}) change(itemID, {stamp(never), tx(big * 8)});
    EXPECT_EQ(bars(blue), "48");
    EXPECT_EQ(bars(red), "00");
    EXPECT_EQ(bars(blue, 1), "84");
}

TEST_F(Graphs, WithoutATimeSlotTheUptimeCountsAndAConditionHidesTheBox) {
    setUptime(50);
    openForm(serveItem({snumber("Rx").id(11_u32), sbool("Shown").id(5_bool),
                        scond("shown").on("Shown", createTruePredicate()) | hideViews,
                        sgraphBox() | when("shown") | with({sgraph().curve("Rx")})},
                       {rx(64)}));
    EXPECT_TRUE(shownOf<IGraph>().empty());
    setUptime(51);
    // The sample of 64 taken while the box was hidden is there when it appears, before the 16.
    change(itemID, {rx(16), active});
    EXPECT_EQ(bars(blue), "82");
}

TEST_F(Graphs, AHistoryTakesAsManySamplesAsHaveBothParts) {
    const auto list = [](const char* label, unsigned field) -> Slot& {
        return smultiBigNumber(label).id(nv::u64_array_id(field)) | of(sbigBitrate()) | hidden;
    };
    const auto times = [](const char* label, unsigned field) -> Slot& {
        return smultiNumber(label).id(nv::u32_array_id(field)) | of(snumber()) | hidden;
    };
    // Times are added to the start: 64, 32 and 16 lie at 1003, 1002 and 1001 and are drawn as
    // "248". The fourth value has no time and is dropped, as are the two times without an Rx
    // value.
    openForm(
        serveItem({list("Tx", 1), list("Rx", 2), times("Tx Time", 3), times("Rx Time", 4),
                   sage("Start").id(12_u32) | hidden,
                   sgraph().time("Tx Time").curve("Tx").time("Rx Time").curve("Rx") | historySince("Start")},
                  {stamp(1000), BigNumbers{1}({64, 32, 16, 8}), Numbers{3}({3, 2, 1}), BigNumbers{2}({48}),
                   Numbers{4}({0, 1, 2})}));
    EXPECT_EQ(bars(blue), "248");
    EXPECT_EQ(bars(red), "6");
    change(itemID, {stamp(1010), BigNumbers{1}({8}), Numbers{4}({})});
    EXPECT_EQ(bars(blue), "2481");
    change(itemID, {stamp(900), BigNumbers{1}({64, 32, 16}), Numbers{3}({0, -1u, -2u})});
    EXPECT_EQ(bars(blue), "248") << "times may count back from the base";
}

SGraph& signal(const char* label) {
    return sgraph(label)
               .model(smultiNumber().id(8_u32s) | of(sinteger()))
               .curve("Signal", sinteger() | unit("dB")) |
           valueOffset(100);
}

TEST_F(Graphs, AModelIsDrawnAsItLiesInTheRecord) {
    constexpr Numbers samples{8};
    // The list holds pairs of position and value, and the last 3 has no partner. With the offset
    // of 100, -68 becomes 32 of 64, which is 4 eighths, and -84 becomes 16, which is 2.
    CItem& item = serveItem({signal("Strength") | valueRange(64)}, {samples({1, -68u, 2, -84u, 3})});
    openForm(item);
    EXPECT_EQ(bars(blue), "42");
    change(itemID, {samples({1, -36u})});
    EXPECT_EQ(bars(blue), "8");
    const int value = -68;
    // The offset counts only for drawing; the text keeps the real value.
    EXPECT_EQ(item.slot("Strength")->getConvertor()->toString(&value), "-68 dB");
}

TEST(GraphSlots, OnlyAModelWithARangeHasAColumn) {
    EXPECT_EQ(
        columnNames(typeOf({signal("Free"), signal("Fixed").band(18, 1, 2, 3) | valueRange(50) | width(80)})),
        "Fixed");
    EXPECT_REFUSED(typeOf({sgraph().curve("Tx")}), "no slot <Tx> found for sgraph");
    // Refused by sgraph itself, before any type is made: a time applies to the curves after it.
    EXPECT_REFUSED(sgraph("G").curve("Tx").time("Time"), "sgraph <G> has curves before its time");
    EXPECT_REFUSED(typeOf({snumber("Tx").id(1_u32), sgraph("G").curve("Tx", true)}), "sgraph <G> can't read");
    EXPECT_REFUSED(typeOf({snumber("Tx").id(1_u32), sgraph("G").curve("Tx") | historySince(nullptr)}),
                   "sgraph <G> can't read");
}

} // namespace
} // namespace shapetest
