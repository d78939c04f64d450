/*
 * Checks the order, depth, bands and heights that RowOrder gives its rows, without a window. The
 * tests change the items first and then tell the rows through load, update or remove. The rows put
 * off the sorting until they settle, which keys and each make them do before reading. Reading rows
 * directly can therefore show the state before the latest changes.
 */
#include "tests/ui/table/partstest.h"

namespace tabletest {
namespace {

using Numbers = std::vector<int>;

class RowOrderTest : public PartsTest {
protected:
    void change(unsigned key, unsigned size) {
        (*items)[key].size = size;
        rows.update(key);
    }
    void remove(unsigned key) {
        // The source lets go of the item first, so the rows have to manage with the object they
        // hold themselves.
        items->remove(key);
        rows.remove(key);
    }
    // The rows aren't told, so load or update has to follow.
    void putChild(unsigned key, const char* name, unsigned parent) { items->put(key, name).parent = parent; }
};

TEST_F(RowOrderTest, SortsByEachKeyInTurnAndLastByTheRowsOwnAscending) {
    for (auto [key, name, size] : {std::tuple{5, "a", 1}, {2, "b", 1}, {4, "a", 2}, {1, "a", 1}, {3, "b", 2}})
        items->put(key, name, size);
    rows.load();
    EXPECT_EQ(keys(), Keys({1, 4, 5, 2, 3}));
    sortBy({{nameIndex, true}, {sizeIndex, false}});
    EXPECT_EQ(keys(), Keys({4, 1, 5, 3, 2}));
    sortBy({{sizeIndex, false}, {nameIndex, false}});
    // Both sort keys descend, yet 1 stands before 5, which has the same size and name: the row's
    // own key still ascends.
    EXPECT_EQ(keys(), Keys({3, 4, 2, 1, 5}));
}

TEST_F(RowOrderTest, RowsThatAnotherSourceLacksComeFirstInBothDirections) {
    const Reference<Items> further = new Items;
    further->put(1, "", 20);
    further->put(3, "", 10);
    sources.add(further);
    // A column shows the source that was added last, so this must come after sources.add.
    addColumn("Further", new SizeColumn);
    for (auto [key, name] : {std::pair{1, "a"}, {2, "z"}, {3, "b"}, {4, "y"}}) items->put(key, name);
    rows.load();

    sortBy({{sizeIndex + 1, true}, {nameIndex, true}});
    // Rows 4 and 2 have no further item, so they stand first, ordered by the next sort key, y
    // before z. Only 3 and 1, with 10 and 20, change places when the direction turns.
    EXPECT_EQ(keys(), Keys({4, 2, 3, 1}));
    sortBy({{sizeIndex + 1, false}, {nameIndex, true}});
    EXPECT_EQ(keys(), Keys({4, 2, 1, 3}));
    further->put(4, "", 15);
    rows.update(4);
    // With 15, row 4 leaves the first group and goes between 20 and 10.
    EXPECT_EQ(keys(), Keys({2, 1, 4, 3}));
}

TEST_F(RowOrderTest, AChangedRowGoesToItsPlace) {
    loadRows(5);
    change(3, 10);
    EXPECT_EQ(keys(), Keys({1, 2, 4, 5, 3}));
    change(5, 0);
    EXPECT_EQ(keys(), Keys({5, 1, 2, 4, 3}));
    EXPECT_EQ(rows.indexOf(4), 3);
}

TEST_F(RowOrderTest, EndsSortedWhenObjectsChangeBeforeTheyAreTold) {
    for (const bool isRemoved : {false, true}) {
        items->order.clear();
        loadRows(9);
        (*items)[6].size = 100; // it misleads the search for the other one
        // Row 1 is placed while 6 stands between 5 and 7 with a size of 100, so the rows being
        // searched aren't sorted. Once 6 is told as well, the order must be right all the same.
        change(1, 50);
        rows.settle();
        isRemoved ? remove(6) : rows.update(6);
        EXPECT_EQ(keys(), isRemoved ? Keys({2, 3, 4, 5, 7, 8, 9, 1}) : Keys({2, 3, 4, 5, 7, 8, 9, 1, 6}));
    }
}

TEST_F(RowOrderTest, AFewChangesCostAFewComparisons) {
    items->fill(2000);
    load();
    // Leaves out the cost of loading. Finding a place among 2000 rows by halving takes about 11
    // comparisons, so three changed rows stay well below 100.
    names->comparisons = 0;
    for (unsigned key : {7, 700, 1700}) {
        (*items)[key].name = "row5";
        rows.update(key);
    }
    EXPECT_EQ(names->comparisons, 0u);
    rows.settle();
    EXPECT_LT(names->comparisons, 100u);
}

TEST_F(RowOrderTest, BearsAnOrderThatContradictsItself) {
    struct Circle : SizeColumn {
        // By their remainders, 0 is less than 1, 1 less than 2 and 2 less than 0, so no sorted
        // order exists. The test asks only that no row is lost or doubled.
        bool less(void* a, void* b) override { return (sizeOf(a) + 1) % 3 == sizeOf(b) % 3; }
        // The prefix is the same for all rows, so it can't decide between them.
        SortPrefix getSortPrefix(void*) override { return {}; }
    };
    addColumn("Circle", new Circle);
    items->fill(3000);
    sortBy({{sizeIndex + 1, true}});
    load();
    for (unsigned key = 1; key < 20; ++key) change(key, key + 1);
    Keys all = keys();
    std::ranges::sort(all);
    EXPECT_EQ(all, items->order);
}

TEST_F(RowOrderTest, InStrictOrderRowsStandAsInTheSource) {
    rows.filter.ownersTest = [](IObject* item, void*, void*) { return static_cast<Item*>(item)->size < 50; };
    rows.setStrict(true);
    for (unsigned key : {3, 1, 2}) items->put(key, "");
    // Goes before 2, so the source holds 3, 1, 9, 2 while the filter hides 9. Row 4 is then put
    // before this hidden item and must still find its place between 1 and 2.
    items->put(9, "hidden", 99, 2);
    rows.load();
    EXPECT_EQ(keys(), Keys({3, 1, 2}));

    items->put(4, "", 0, 9);
    rows.update(4);
    EXPECT_EQ(keys(), Keys({3, 1, 4, 2}));
    items->move(3, noID);
    rows.update(3);
    EXPECT_EQ(keys(), Keys({1, 4, 2, 3}));
    change(9, 0);
    EXPECT_EQ(keys(), Keys({1, 4, 9, 2, 3}));
    rows.setStrict(false);
    EXPECT_EQ(keys(), Keys({1, 2, 3, 4, 9}));
}

TEST_F(RowOrderTest, ConditionsTestTheObjectOfTheirSource) {
    struct IsSmall : IFilterPredicate {
        bool test(const void* record) override { return static_cast<const Item*>(record)->size < 3; }
    };
    const Reference<Items> further = new Items;
    further->put(1, "", 9);
    further->put(2, "", 1);
    further->put(4, "", 1);
    sources.add(further);
    loadRows(5);
    // Source 0 is the primary one, 1 the further one, and 2 doesn't exist. A row without an object
    // in the source fails the condition, as 3 and 5 do for source 1 and all rows do for source 2.
    for (auto [source, passing] : {std::pair{0u, Keys{1, 2}}, {1u, Keys{2, 4}}, {2u, Keys{}}}) {
        rows.filter.conditions = {{new IsSmall, source}};
        rows.load();
        EXPECT_EQ(rows.getCount(), passing.size());
        EXPECT_EQ(keys(), passing);
    }
}

TEST_F(RowOrderTest, ARowThatHasGoneKeepsItsObjectUntilTheRowsSettle) {
    loadRows(3);
    const Reference<Item> item = &(*items)[2];
    remove(2);
    EXPECT_FALSE(rows.has(2));
    EXPECT_EQ(rows[1].item.get(), item.get());
    EXPECT_EQ(keys(), Keys({1, 3}));
    // Only the test's own reference is left.
    EXPECT_EQ(item->getCount(), 1);
}

TEST_F(RowOrderTest, InATreeChildrenFollowTheirParents) {
    rows.setHierarchical(true);
    putChild(1, "m", noID);
    putChild(2, "z", 1);
    putChild(3, "a", 1);
    putChild(4, "b", 3);
    putChild(5, "c", 6); // its parent is still to come
    putChild(7, "n", noID);
    rows.load();
    // While its parent is missing, 5 stands as a root, c before m. Row 4 follows its parent 3 at
    // depth 2, ahead of 2 at depth 1.
    EXPECT_EQ(keys(), Keys({5, 1, 3, 4, 2, 7}));
    EXPECT_EQ(each(&Row::depth), Numbers({0, 0, 1, 2, 1, 0}));

    putChild(6, "x", noID);
    rows.update(6);
    EXPECT_EQ(keys(), Keys({1, 3, 4, 2, 7, 6, 5}));
    sortBy({{nameIndex, false}});
    EXPECT_EQ(keys(), Keys({6, 5, 7, 1, 2, 3, 4}));

    rows.setStrict(true);
    EXPECT_EQ(keys(), items->order);
    // Strict order ignores the tree. The parentheses make seven zeros, where braces would make the
    // two numbers 7 and 0.
    EXPECT_EQ(each(&Row::depth), Numbers(7, 0));
}

TEST_F(RowOrderTest, AParentWithoutARowHoldsThePlaceOfItsChildrenUntilItGoes) {
    rows.setHierarchical(true);
    rows.filter.ownersTest = [](IObject* item, void*, void*) { return item->getID() != 1; };
    putChild(1, "z", noID);
    putChild(2, "a", 1);
    putChild(3, "m", noID);
    rows.load();
    // Row 2 is placed by z, the name of its hidden parent, and so comes after m. When the parent
    // goes, it becomes a root and is placed by its own name.
    EXPECT_EQ(keys(), Keys({3, 2}));
    EXPECT_EQ(each(&Row::depth), Numbers({0, 1}));
    remove(1);
    EXPECT_EQ(keys(), Keys({2, 3}));
}

TEST_F(RowOrderTest, ParentsInACircleAndEndlessChainsDoNoHarm) {
    rows.setHierarchical(true);
    putChild(3, "a", 2);
    putChild(2, "b", 4);
    putChild(4, "c", 3);
    putChild(1, "d", 4);
    putChild(5, "e", 5);
    rows.load();
    // Rows 3, 2 and 4 form the circle. It is opened at 2, which becomes a root, and 1 hangs from 4
    // at depth 3. Row 5, its own parent, is a root too.
    EXPECT_EQ(keys(), Keys({2, 3, 4, 1, 5}));
    EXPECT_EQ(each(&Row::depth), Numbers({0, 1, 2, 3, 0}));

    constexpr unsigned last = 20000;
    // Each hangs from the key before it, starting below 5 at depth 0, so the last has depth 19995.
    // A walk that recursed once per level would go that deep.
    for (unsigned key = 6; key <= last; ++key) putChild(key, "f", key - 1);
    rows.load();
    EXPECT_EQ(each(&Row::depth).back(), int(last - 5));
}

TEST_F(RowOrderTest, TheFirstRowOfEachCategoryHasABandUnlessThereIsOnlyOne) {
    rows.setShowCategories(true);
    loadRows(4);
    EXPECT_EQ(each(&Row::band), Numbers({0, 0, 0, 0}));
    change(3, 11);
    change(4, 12);
    EXPECT_EQ(each(&Row::band), Numbers({17, 0, 20, 0}));
    // The top of a row is where its band begins: 17 + 15 gives 32, another 15 gives 47, and 47 +
    // 20 + 15 gives 82.
    EXPECT_EQ(each(&Row::top), Numbers({0, 32, 47, 82}));
    remove(3);
    // The band passes to row 4, which is now the first of its category.
    EXPECT_EQ(each(&Row::band), Numbers({17, 0, 20}));

    sortBy({{nameIndex, true}});
    EXPECT_EQ(each(&Row::band), Numbers({0, 0, 0}));
    sortBy({{sizeIndex, true}});
    rows.setShowCategories(false);
    EXPECT_EQ(each(&Row::band), Numbers({0, 0, 0}));
    EXPECT_EQ(rows.getTotalHeight(), 45);
}

TEST_F(RowOrderTest, CommentsNotesAndPairsTakeLines) {
    for (const char* name : {"C", "D", "E", "F", "G", "H"}) addColumn(name, new SizeColumn);
    items->put(1, "a");
    items->put(2, "b").comment = "why";
    items->put(3, "c", 1).notes = {"one", "two"};
    rows.load();
    EXPECT_EQ(each(&Row::height), Numbers({15, 30, 45}));

    columns.setInlineComments(true);
    rows.measureAgain();
    EXPECT_EQ(each(&Row::height), Numbers({15, 15, 45}));

    columns.setDetailMode(true);
    rows.measureAgain();
    // Each pair of name and value now takes a line of 15. The third row has 8 pairs, from Name,
    // Size and C to H, and 2 notes, so 10 lines. The comment of the second is a pair as well,
    // while the sizes that weren't given add none.
    EXPECT_EQ(each(&Row::height), Numbers({15, 30, 150}));
    // Three pairs now fit side by side, so the 8 pairs take 3 lines, and with the 2 notes the
    // height is 5 * 15 = 75.
    columns.fitPairs(3 * (columns[nameColumn].width + columns[valueColumn].width));
    rows.measureAgain();
    EXPECT_EQ(each(&Row::height), Numbers({15, 15, 75}));
}

} // namespace
} // namespace tabletest
