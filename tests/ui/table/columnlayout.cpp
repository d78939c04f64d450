/*
 * Tests a table's column layout: sort keys, places and widths, detail mode, the saved form and the
 * way back from it. Some tests use the fixture's shared columns, others build a layout of their
 * own with add, whose columns are visible and 100 wide. The built-in columns come first, so a
 * test's first added column has index 4, and the expected numbers rest on that.
 */
#include "tests/ui/table/partstest.h"
#include "ui/table/savedlayout.h"
#include "wtk/widget/widgets.h"

namespace tabletest {
namespace {

using SortKeys = vector<SortKey>;

class ColumnLayoutTest : public PartsTest {
protected:
    static string bytes(std::initializer_list<unsigned char> all) {
        // The length is passed along because a saved layout may contain zero bytes.
        return string(reinterpret_cast<const char*>(all.begin()), all.size());
    }
    static void add(ColumnLayout& layout, const string& name) {
        layout.add({0, new SizeColumn, name, {}, 100, 100, true, true, nullptr, nullptr});
    }

    const string hiddenComment = bytes({0xA4, 0x19, 0xDC, 0xFF});
};

TEST_F(ColumnLayoutTest, TheFirstColumnWithARendererIsTheSortKey) {
    ColumnLayout layout(sources);
    layout.add({0, nullptr, "For the filter bar", {}, 0, 0, false, false, nullptr, nullptr});
    EXPECT_TRUE(layout.getSortKeys().empty());
    add(layout, "First");
    add(layout, "Second");
    EXPECT_EQ(layout.getSortKeys(), SortKeys({{5, true}}));
    // Neither key can be used: column 4 has no renderer and 99 doesn't exist. With none left, the
    // first column that has a renderer, 5, becomes the key again.
    layout.setSortKeys({{4, false}, {99, true}});
    EXPECT_EQ(layout.getSortKeys(), SortKeys({{5, true}}));
}

TEST_F(ColumnLayoutTest, SortingByAColumnTurnsItRoundOrPutsItFirst) {
    columns.sortBy(nameIndex);
    EXPECT_EQ(columns.getSortKeys(), SortKeys({{nameIndex, false}}));
    columns.sortBy(sizeIndex);
    columns.sortBy(columns.getCommentColumn());
    addColumn("Later", new SizeColumn);
    // By now the name is the last of three keys, descending. Only the first key is turned round;
    // this one moves to the front, ascending, and leaves no second entry behind.
    columns.sortBy(nameIndex);
    EXPECT_EQ(columns.getSortKeys(),
              SortKeys({{nameIndex, true}, {columns.getCommentColumn(), true}, {sizeIndex, true}}));
    EXPECT_FALSE(columns.findMarkedKey(sizeIndex));
}

TEST_F(ColumnLayoutTest, OnlyWhatIsInTheHeaderTakesRoom) {
    addColumn("Third", new SizeColumn);
    EXPECT_EQ(columns.getScrollRange(300), 300);
    // The last of the three columns begins at 200, and 200 + 150 = 350.
    EXPECT_EQ(columns.getScrollRange(150), 350); // at the end the last column stands at the left

    columns[sizeIndex].visible = false;
    // With the middle column hidden, column 6 covers 100 to 199. Its right edge at 200 can be
    // caught from 197 to 202.
    for (auto [x, column] :
         {std::pair{-1, noColumn}, {0, nameIndex}, {99, nameIndex}, {100, 6}, {200, noColumn}})
        EXPECT_EQ(columns.findAt(x), column) << x;
    for (auto [x, column] : {std::pair{196, noColumn}, {197, 6}, {202, 6}, {203, noColumn}})
        EXPECT_EQ(columns.findEdgeAt(x), column) << x;

    columns.setDetailMode(true);
    EXPECT_EQ(columns.findAt(columns[nameColumn].width + 119), valueColumn);
    EXPECT_EQ(columns.findAt(columns[nameColumn].width + 120), noColumn);
}

TEST_F(ColumnLayoutTest, DetailModeFitsTheNamesOnceAndAlwaysHasAPairPerLine) {
    columns.setDetailMode(true);
    EXPECT_EQ(columns[nameColumn].width, widgets::measureText(nullptr, "Name:").x + 16 + 10);
    // A width set by hand must outlast leaving the mode and coming back. A pair is then 80 + 120 =
    // 200 wide, so 399 holds one, 400 two and 700 three; less than one still counts as one.
    columns[nameColumn].width = 80;
    columns.setDetailMode(false);
    columns.setDetailMode(true);
    for (auto [width, pairs] : {std::pair{-5, 1}, {399, 1}, {400, 2}, {700, 3}}) {
        columns.fitPairs(width);
        EXPECT_EQ(columns.getPairsPerLine(), pairs) << width;
    }
    // Pairs without any width must not lead to a division by zero.
    columns[nameColumn].width = columns[valueColumn].width = 0;
    columns.fitPairs(700);
    EXPECT_EQ(columns.getPairsPerLine(), 1);
}

TEST_F(ColumnLayoutTest, SavesOnlyWhatDiffersFromTheDeclaration) {
    ColumnLayout layout(sources);
    EXPECT_EQ(saveLayout(layout), hiddenComment);
    add(layout, "Name");
    layout[nameIndex].width = 150;
    EXPECT_EQ(saveLayout(layout), bytes({0x4B, 0x03, 0xA2, 0x25}) + hiddenComment);

    layout[nameIndex].width = 100;
    layout[nameIndex].visible = false;
    layout.setInlineComments(true);
    layout.setSortKeys({{flagsColumn, true}, {layout.getCommentColumn(), false}});
    EXPECT_EQ(saveLayout(layout), bytes({0x4B, 0x03, 0xDC, 0xFF, 0xA4, 0x19, 0xC6, 0xFF}));
}

TEST_F(ColumnLayoutTest, ComesBackAsItWasSaved) {
    ColumnLayout before(sources), after(sources);
    for (const char* name : {"Name", "bb", "a`", "ad", "Wide", "Last"})
        add(before, name); // bb and ad collide
    for (const char* name : {"New", "Name", "bb", "ad", "Wide", "Last"}) add(after, name);
    before[flagsColumn].width = 0;
    before[4].visible = false;
    before[7].width = 1022;
    before[8].width = 1024;
    before.setSortKeys({{9, false}, {6, true}, {4, true}, {8, false}, {5, true}});

    // Columns are matched by name: Name was 4 and is 5 behind the new column, and its sort key
    // follows. The key of a` is dropped, as there is no such column now, and so is the fifth key,
    // that of bb. A width of 1022 comes back whole, 1024 as 1022.
    restoreLayout(after, saveLayout(before));
    EXPECT_EQ(after[flagsColumn].width, 0);
    EXPECT_TRUE(after[4].visible);
    EXPECT_FALSE(after[5].visible);
    EXPECT_EQ(after[6].width, 100);
    EXPECT_EQ(after[7].width, 1022);
    EXPECT_EQ(after[8].width, 1022);
    EXPECT_EQ(after.getSortKeys(), SortKeys({{9, false}, {5, true}, {8, false}}));
}

TEST_F(ColumnLayoutTest, KeepsWhatFitsOfALayoutThatIsCutOrForeign) {
    const string wideName = bytes({0x4B, 0x03, 0xA2, 0x25});
    const string hiddenFlagsFirstKey = bytes({0, 0, 0xE0, 0xFF}),
                 shownComment = bytes({0xA4, 0x19, 0xDD, 0xFF});
    // A stray byte at the end doesn't harm the entry before it, but an entry that comes after the
    // comment column's is ignored.
    for (auto [saved, width] : {std::pair{string(), 100},
                                {wideName + "x", 150},
                                {string("no layout at all"), 100},
                                {hiddenComment + wideName, 100}, // out of order
                                {hiddenFlagsFirstKey + shownComment, 100}}) {
        // The rounds share one layout, so each starts again from 100 and from a sort by size. A
        // restore replaces that sort even when the saved bytes are empty or make no sense.
        columns[nameIndex].width = 100;
        columns.setSortKeys({{sizeIndex, false}});
        restoreLayout(columns, saved);
        EXPECT_EQ(columns[nameIndex].width, width);
        EXPECT_EQ(columns.getSortKeys(), SortKeys({{nameIndex, true}}));
        EXPECT_TRUE(columns[flagsColumn].visible);
        EXPECT_FALSE(columns[columns.getCommentColumn()].visible);
    }
}

TEST_F(ColumnLayoutTest, TheBuiltInColumnsAskTheSource) {
    Item &first = items->put(7, "a"), &second = items->put(3, "b");
    first.comment = "Uplink";
    IColumn &number = *columns[numberColumn].renderer,
            &comment = *columns[columns.getCommentColumn()].renderer;
    EXPECT_EQ(number.getText(&second), "");
    items->isNumbered = true;
    EXPECT_EQ(number.getText(&second), "1");

    // An empty comment sorts before "Uplink". hasValue stays false until comments are shown
    // inline, and then is true only for an item that has one.
    EXPECT_TRUE(comment.less(&second, &first));
    EXPECT_FALSE(comment.hasValue(&first));
    columns.setInlineComments(true);
    EXPECT_TRUE(comment.hasValue(&first));
    EXPECT_FALSE(comment.hasValue(&second));

    const Reference<IFilterPredicate> contains =
        columns[columns.getCommentColumn()].filter->createPredicate(IFilter::Contains, "link");
    EXPECT_TRUE(contains->test(&first));
    EXPECT_FALSE(contains->test(&second));
}

} // namespace
} // namespace tabletest
