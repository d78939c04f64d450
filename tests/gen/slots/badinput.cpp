/*
 * Puts one object on show in a table and a form together and overwrites it with arbitrary fields,
 * round after round. Its slots include graphs, grids, panes and groups that read several fields or
 * arrays at once, so fields that are absent or do not fit together reach code that combines them.
 */
#include "tests/gen/slots/shapetest.h"
#include "tests/gen/slots/valuetest.h"

namespace shapetest {
namespace {

using BadInput = ShapeTest;

// The sanitizers and the internal checks are the judges.
TEST_F(BadInput, NoFieldsHarmAFormOrATable) {
    // Makes hidden arrays of numbers, which the graphs use for their times and their model.
    const auto numbers = [](const char* label, unsigned field) -> ATextSlot& {
        return smultiNumber(label).id(nv::u32_array_id(field)) | of(sinteger()) | hidden;
    };
    // clang-format off
    CMap& rules = serveList({
        senum("Kind").id(2_u32) | values({"a", "b"}),
        snumber("Time").id(3_u32) | hidden, sbigNumber("Big").id(4_u64) | hidden,
        smultiBigNumber("Values").id(5_u64s) | of(sbigBitrate()) | hidden, numbers("Times", 6),
        sflag("flag", 'F').id(7_u32, 1), snumflag().id(8_u32).add(1, "one", 'O'),
        sdeck() | selectedBy("Kind") | with({spane(0, noID), snumber("Paged").id(9_u32) | width(30)}),
        sgroup("Group").id(2_bool) | with({sstring("Member").id(2_string) | width(30)}),
        sgraph().time("Time").curve("Big").curve("Kind"),
        sgraph().time("Times").curve("Values") | historySince("Time"),
        sgraph("Model").model(numbers(nullptr, 7)).curve("A", sinteger()).curve("B", sinteger()).band(5, 9, 9, 9)
            | valueOffset(100) | valueRange(50) | width(60),
        sgridMultiNumber("Grid").id(8_u32s, 3) | values({"x", "y"}),
        snumberTable("Table").id(9_u32s) | with({snumber("Small") | width(30), sbigNumber("Large") | width(30)}),
        sstatusBar() | with({senum().id(1_u32) | values({"up"})}),
    }, {{name("a")}});
    // clang-format on
    openTable(rules);
    IObject* rule = openForm(rules, 1);
    for (unsigned seed = 0; seed < 30; ++seed) {
        rule->unpack(valuetest::anyFields(seed));
        // Unpacking only changes the object. The owner has to announce it for the table and the
        // form to take up the new values.
        rule->getOwner()->changed(rule);
        testdesk::advance(2);
    }
    // Shows that the form is still there after the last round. What follows the bracket depends on
    // the fields, so only the start is compared.
    EXPECT_TRUE(title().starts_with("Rule <"));
}

} // namespace
} // namespace shapetest
