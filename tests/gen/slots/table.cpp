/*
 * Tests slots that show several values at once: a table from another path placed inside a form
 * with details of its selection, a grid of numbered positions, and an array of numbers cut into
 * rows. Most tests put records on a simulated router, open a form on them, act as the user or as
 * the router, and read labels, rows and texts back. After a change to the router's section they
 * wait before looking, so that the change can reach the form. What the grid sends is checked on
 * bare records, without a form.
 */
#include "api/container/irowsource.h"
#include "tests/gen/slots/shapetest.h"
#include "wtk/edit/itextedit.h"

namespace shapetest {
namespace {

class InnerTables : public ShapeTest {
protected:
    const Path far{201, 1};
    Section& networks =
        router.add({.path = far}, {{name("home"), text("open"), count(11)}, {name("office")}});

    void openScan() {
        openForm(serveItem(
            {
                sbool("Scan").id(5_bool),
                scond("scan").on("Scan", createTruePredicate()) | hideViews,
                stable().path(201, 1) | when("scan") |
                    with({sstring("SSID").id(1_string) | width(80), snumber("Channel").id(4_u32)}) |
                    withDetails({sstring("Chosen").id(1_string) | readOnly | def("unknown"),
                                 snumber("Channel").id(4_u32) | range(0, 13), sstring("Text").id(2_string)}),
                sstring("Own").id(2_string),
            },
            {active, text("own")}));
    }
    std::string details() { return textOf("Chosen") + "," + textOf("Channel") + "," + textOf("Text"); }
};

TEST_F(InnerTables, TheDetailsAreThoseOfTheSelectedRow) {
    openScan();
    EXPECT_EQ(rows(), "1 2");
    EXPECT_EQ(details(), "unknown,0,");
    selectRows({1});
    EXPECT_EQ(details(), "home,11,") << "only what the table's own slots carry";
    enter("Text", "typed");
    change(itemID, {text("changed")});
    // Field 2 serves both Text in the details and Own in the form. The change reaches Own alone,
    // so the details must keep their values apart from the form's record.
    EXPECT_EQ(details() + " " + textOf("Own"), "home,11,typed changed");
    router.set(networks, 1, {count(6)});
    wait(100);
    EXPECT_EQ(details(), "home,6,typed");
    selectRows({1, 2});
    // With both rows selected the details follow row 2, and the text typed for row 1 is gone.
    EXPECT_EQ(details(), "office,0,");
    router.change(networks, 2, {});
    wait(100);
    EXPECT_EQ(details(), "unknown,0,");
}

TEST_F(InnerTables, TableAndDetailsHideTogetherAndEndWithTheForm) {
    openScan();
    enter("Channel", "99");
    press("Scan");
    EXPECT_EQ(labels(), "Own");
    EXPECT_TRUE(shownOf<ITable>().empty());
    press("Apply");
    // Channel holds 99, outside 0 to 13, but hidden details don't hold up Apply. Nor does their
    // Text replace the item's own field 2.
    EXPECT_FALSE(active.of(stored()));
    EXPECT_EQ(text.of(stored()), "own");
    press("Scan");
    EXPECT_EQ(labels(), "Chosen Channel Text Own");
    EXPECT_EQ(rows(), "1 2");
    closeAll();
    EXPECT_EQ(getObjectMap(::path(201, 1)), nullptr);
    EXPECT_EQ(router.getAsked(far, CMD_UNSUBSCRIBE).size(), router.getAsked(far, CMD_SUBSCRIBE).size());
}

constexpr Numbers numbers{8};

SGridMultiNumber& powers() {
    return sgridMultiNumber("Powers").id(8_u32s, 4) | values({"1M", "2M", "", "11M"}) | unit("dBm");
}

TEST(GridSlots, TravelAsPairsWithoutZeros) {
    CType& type = typeOf({powers()});
    // The array holds pairs of position and value, and there are 4 positions. In the first case 9
    // is out of range; in the second the pairs are sorted and the last 2 has no partner; in the
    // third position 0 holds a zero and the others don't exist.
    const std::pair<vector<unsigned>, vector<unsigned>> cases[] = {
        {{1, 7, 9, 3}, {1, 7}}, {{3, 2, 1, 7, 2}, {1, 7, 3, 2}}, {{0, 0, noID, 1, 4, 1}, {}}};
    for (const auto& [came, sent] : cases)
        EXPECT_TRUE(sendsExactly(recordOf(type, {numbers(came)}), {numbers(sent)}));
    EXPECT_EQ(slotText(recordOf(type, {numbers({1, 7})}), "Powers"), "0, 7, 0, 0");
    EXPECT_REFUSED(typeOf({sgridMultiNumber("Powers").id(8_u32s, 4)}), "<Powers> has no names");
}

TEST_F(InnerTables, AGridEditsTheNamedPositionsAndKeepsTheOthers) {
    openForm(serveItem({powers()}, {numbers({0, 1, 2, 9})}));
    EXPECT_EQ(labels(), "1M 11M 2M");
    enter("2M", "5");
    change(itemID, {numbers({0, 3, 1, 4, 2, 9})});
    // The typed 5 outlives the 4 that came for position 1, while the untouched 1M takes the new 3.
    EXPECT_EQ(textOf("1M") + textOf("2M") + textOf("11M"), "350");
    press("OK");
    // Position 2 has no name and so no edit, yet its 9 must go back.
    EXPECT_TRUE(stored().includes(numbers({0, 3, 1, 5, 2, 9})));
}

TEST_F(InnerTables, AGridInAReadOnlyFormHasNoEditors) {
    openForm(serveList({sdynamic(), powers()}, {{name("a"), dynamic, numbers({1, 7})}}), 1);
    EXPECT_EQ(textOf("2M"), "7");
    EXPECT_TRUE(shownOf<ITextEdit>().empty());
}

TEST_F(InnerTables, AListOfNumbersIsCutIntoRows) {
    openForm(
        serveItem({snumberTable("Rates").id(8_u32s) | with({snumber("Rate") | width(80), snumber("Frames")})},
                  {numbers({1, 10, 2, 20, 3})}));
    const auto cells = [&](unsigned row) {
        IObject* record = table()->getSource()->find(row);
        return cellText(record, "Rate") + " " + cellText(record, "Frames");
    };
    EXPECT_TRUE(find("Rates"));
    // Two columns cut five numbers into three rows. The row ids are four times the 2, 4 and 5
    // numbers used up by the end of each row.
    ASSERT_EQ(rows(), "8 16 20");
    // The last row is one number short, and its Frames reads 0.
    EXPECT_EQ(cells(16) + ", " + cells(20), "2 20, 3 0");
    testdesk::doubleClick(placeOfRow(8).x, placeOfRow(8).y);
    EXPECT_EQ(title(), "Settings");
    change(itemID, {numbers({})});
    EXPECT_EQ(rows(), "");
    EXPECT_REFUSED(typeOf({snumberTable("T").id(8_u32s) | with({sstring("Name")})}), "no plain number");
}

} // namespace
} // namespace shapetest
