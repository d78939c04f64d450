/*
 * Checks the whole table through its public calls and simulated input: what it shows, selects,
 * sorts, filters, saves and restores as its sources change. Items tell the table about their
 * changes through listeners, so most tests act on the source and then compare shownKeys, selected
 * or the status text. Where an item is changed directly, the table learns of it only from a later
 * tell or reload.
 */
#include "tests/ui/table/viewtest.h"
#include "ui/table/textfilter.h"
#include "wtk/persist/settingsrecord.h"

namespace tabletest {
namespace {

using TableViewTest = TableTest;

// Stands in for whatever a column's cells depend on. The list is public, so that a test can send
// events itself and see whether the table is listening.
struct Changes : IEventSource {
    void addListener(EventListener* listener) override { listeners.add(listener); }
    void removeListener(EventListener* listener) override { listeners.remove(listener); }
    Listeners listeners;
};

TEST_F(TableViewTest, CountsItsRowsInTheStatusText) {
    EXPECT_EQ(status->text, "0 items");
    items->add(1, "a", 1);
    EXPECT_EQ(status->text, "1 item");
    // Lets only keys 1 and 2 pass, so of the four items two have rows. Removing 3 later lowers the
    // total but leaves the selection alone, and no change of it is reported.
    table->setRowFilter([](IObject* item, void*, void*) { return item->getID() < 3; }, nullptr, nullptr);
    for (unsigned key : {2, 3, 4}) items->add(key, "b", key);
    table->selectAll();
    EXPECT_EQ(status->text, "2 items out of 4 (2 selected)");

    selectionChanges = 0;
    items->remove(3);
    EXPECT_EQ(selectionChanges, 0);
    items->remove(2);
    EXPECT_EQ(selectionChanges, 1);
    EXPECT_EQ(status->text, "1 item out of 2 (1 selected)");
}

TEST_F(TableViewTest, FollowsItsSourcesOnlyWhileItIsShown) {
    const Reference<Items> further = new Items;
    table->addSource(further);
    table->addSource(nullptr);
    items->fill(3);
    table->setDetailMode(true);
    table->selectAll();

    // A hidden table gives up its listeners, so it hears nothing of the removal and the new item
    // until it is shown again. Its rows must outlive their objects' stay in the source meanwhile.
    table->setVisible(false);
    EXPECT_TRUE(items->listeners.empty() && further->listeners.empty());
    items->remove(2);
    items->add(4, "new");
    resize(700, 300); // measures the row whose object has gone
    table->keyAt({}, false);

    table->setVisible(true);
    // The new item sorts before the others by name and isn't selected, while key 2 has left both
    // the rows and the selection.
    EXPECT_EQ(shownKeys(), Keys({4, 1, 3}));
    EXPECT_EQ(selected(), Keys({1, 3}));
    table->destroy();
    EXPECT_TRUE(items->listeners.empty() && further->listeners.empty());
    // After destroy no reference to the item is left except the one the source holds.
    EXPECT_EQ((*items)[1].getCount(), 1);
}

TEST_F(TableViewTest, ColumnsShowTheSourceThatWasAddedBeforeThem) {
    const Reference<Items> further = new Items;
    table->setSource(nullptr);
    table->addSource(further); // not the primary one, though there is none
    table->addColumn(new SizeColumn, "Further", 50, {}, true, nullptr);
    table->setSource(items);
    table->addSource(further);
    // A code counted down from 255 means descending order, so this is column 2, the one that shows
    // the further source.
    table->setSortOrder({255 - 2});
    items->fill(3);
    // The further source is still empty, so all rows tie and their keys decide.
    EXPECT_EQ(shownKeys(), Keys({1, 2, 3}));

    for (auto [key, size] : {std::pair{1, 5}, {2, 7}, {9, 1}}) further->add(key, "", size);
    // Row 3 has no further item and comes first, then 7 before 5. Key 9 is missing from the
    // primary source and gets no row.
    EXPECT_EQ(shownKeys(), Keys({3, 2, 1}));
    further->remove(1);
    EXPECT_EQ(shownKeys(), Keys({1, 3, 2}));
}

TEST_F(TableViewTest, NothingStaysSelectedThatHasNoRow) {
    items->fill(4);
    table->selectAll();
    table->setRowFilter([](IObject* item, void*, void*) { return static_cast<Item*>(item)->size < 4; },
                        nullptr, nullptr);
    table->reload();
    EXPECT_EQ(selected(), Keys({1, 2, 3}));
    (*items)[1].size = 9;
    // A row that no longer passes the filter leaves the selection too, though its item is still in
    // the source.
    items->tell(IEnumEvent::Changed, 1);
    EXPECT_EQ(selected(), Keys({2, 3}));

    const Reference<Items> other = new Items;
    other->fill(3);
    selectionChanges = 0;
    // The new source has keys 1 to 3 as well, but they are other objects, so the selection is
    // cleared rather than carried over, and this is reported once.
    table->setSource(other);
    EXPECT_FALSE(table->hasSelection());
    EXPECT_EQ(selectionChanges, 1);
    EXPECT_TRUE(items->listeners.empty());
}

TEST_F(TableViewTest, ALongListShowsItsChangesTogether) {
    items->fill(1500);
    testdesk::advance(50);
    table->selectAll();
    testdesk::settle();
    selectionChanges = 0;
    for (unsigned key = 1; key <= 300; ++key) items->remove(key);
    // The rows wait for the clock, but the selection already lacks the removed keys. After 50 more
    // the rows follow, and the 300 removals are reported as one change.
    EXPECT_EQ(shownKeys().size(), 1500u);
    EXPECT_EQ(selected().size(), 1200u);

    testdesk::advance(50);
    EXPECT_EQ(shownKeys().size(), 1200u);
    EXPECT_EQ(selectionChanges, 1);
    EXPECT_EQ(status->text, "1200 items (1200 selected)");

    items->remove(301);
    // keyAt brings the rows up to date first, so 302 is at the top without any time passing.
    EXPECT_EQ(table->keyAt({nameX, rowY(0)}, false), 302u); // who asks needn't wait
}

TEST_F(TableViewTest, SortsAgainWhenTheColumnSaysThatItsCellsHaveChanged) {
    const Reference<Changes> changes = new Changes;
    names->changes = changes.get();
    table->setSortOrder({0});
    items->fill(3);
    EXPECT_EQ(shownKeys(), Keys({1, 2, 3}));
    names->isReversed = true;
    // An event for noID concerns no single row, so the table has to sort all of them again.
    changes->listeners.tell(createEnumEvent(IEnumEvent::Settled, noID));
    EXPECT_EQ(shownKeys(), Keys({3, 2, 1}));

    table->setVisible(false);
    EXPECT_TRUE(changes->listeners.empty());
    table->setVisible(true);
    EXPECT_FALSE(changes->listeners.empty());
}

TEST_F(TableViewTest, AlsoHearsOfAHiddenColumnThatItSortsBy) {
    const Reference<Changes> changes = new Changes;
    names->changes = changes.get();
    table->setSortOrder({0});
    // The hidden column still decides the order, so the table must go on listening to its changes.
    table->setColumnVisible(0, false);
    items->fill(3);
    EXPECT_EQ(shownKeys(), Keys({1, 2, 3}));
    names->isReversed = true;
    changes->listeners.tell(createEnumEvent(IEnumEvent::Settled, noID));
    EXPECT_EQ(shownKeys(), Keys({3, 2, 1}));
}

TEST_F(TableViewTest, SortCodesNameDeclaredColumns) {
    table->addColumn(new SizeColumn, "Third", 50, {}, true, nullptr);
    const auto roundTrip = [&](const vector<unsigned>& codes) {
        table->setSortOrder(codes);
        vector<unsigned> back;
        table->getSortOrder(back);
        return Keys(back.begin(), back.end());
    };
    // 1 is the second column ascending, 253 the third one descending and 0 the first one
    // ascending.
    EXPECT_EQ(roundTrip({1, 253, 0}), Keys({1, 253, 0}));
    // There is no column 9, and 253 names the third column again after 2, so only 2 remains.
    EXPECT_EQ(roundTrip({9, 2, 253}), Keys({2}));
    // An empty list falls back to the first column, and 0 is also what a strict order reports
    // below.
    EXPECT_EQ(roundTrip({}), Keys({0}));
    table->setStrictOrdering(true);
    EXPECT_EQ(roundTrip({1}), Keys({0}));
}

TEST_F(TableViewTest, OnlyDeclaredColumnsAreShownAndHidden) {
    const auto preferredWidth = [&] { return table->computeSize(-1, -1).x; };
    EXPECT_EQ(table->computeSize(0, 0), Point(50, 244));
    // None of these is the index of a declared column. The negative ones ask to hide and the
    // others to show, and the preferred width must stay as it was.
    for (int index : {-3, -1, 2, 99}) table->setColumnVisible(index, index > 0);
    for (const char* name : {"", "Comment", "name"}) table->setColumnVisible(name, *name);
    EXPECT_EQ(preferredWidth(), 250);
    table->setColumnVisible("Size", false);
    EXPECT_EQ(preferredWidth(), 150);
}

TEST_F(TableViewTest, AnswersByKey) {
    items->fill(30);
    table->setSortOrder({254});
    EXPECT_FALSE(table->scrollToKey(30));
    EXPECT_FALSE(table->scrollToKey(77));
    EXPECT_TRUE(table->scrollToKey(1));
    EXPECT_EQ(table->keyAt({nameX, rowY(9)}, false), 1u);
    EXPECT_EQ(table->keyAt({nameX, headerY}, false), noID);

    clickRow(9);
    clickRow(7, VK_CONTROL);
    vector<unsigned> keys = {99};
    // Adds to what the list already holds, so 99 stays and the result is the size of the whole
    // list. getSelection below replaces the contents instead and orders them by key.
    EXPECT_EQ(table->getSelectionInRowOrder(keys), 3u);
    EXPECT_EQ(keys, vector<unsigned>({99, 3, 1}));
    EXPECT_EQ(table->getSelection(keys), 2u);
    EXPECT_EQ(keys, vector<unsigned>({1, 3}));
}

TEST_F(TableViewTest, AChangeOfModeKeepsTheTopRow) {
    items->fill(60);
    // With a comment on every other row the heights above the top row change with the modes, so an
    // unchanged scroll position would show another row.
    for (unsigned key = 1; key <= 60; key += 2) (*items)[key].comment = "odd";
    table->reload();
    // Scrolling to the end first matters: coming back up from there puts 24 at the top of the
    // view, which is where the loop expects it.
    table->scrollToKey(60);
    table->scrollToKey(24);
    for (auto set : {&ITable::setShowCategories, &ITable::setInlineComments, &ITable::setDetailMode})
        for (bool on : {true, false}) {
            (table->*set)(on);
            EXPECT_EQ(table->keyAt({nameX, headerHeight}, false), 24u);
        }
}

TEST_F(TableViewTest, ItsModesComeBackInAnotherTable) {
    const Reference<IMessage> record = createMessage();
    table->setInlineComments(true);
    table->setShowCategories(true);
    table->setColumnVisible(0, false);
    table->saveState(record, 0);
    EXPECT_EQ(*record->get("mode"), "\x0C");

    for (const bool hasComments : {false, true}) {
        const Reference<TableView> other = new TableView(true);
        other->addColumn(new NameColumn, "Name", 100, {}, true, nullptr);
        other->setCommentsAvailable(hasComments);
        // An empty record leaves this table in strict order, so the record restored afterwards has
        // to switch that off as well.
        other->restoreState(Reference(createMessage()));
        EXPECT_TRUE(other->rows.isStrict());

        other->restoreState(record);
        EXPECT_TRUE(other->isShowCategories());
        EXPECT_FALSE(other->rows.isStrict() || other->isDetailMode() || other->columns[4].visible);
        // Inline comments come back only where comments are available, though the record asks for
        // them both times.
        EXPECT_EQ(other->isInlineComments(), hasComments);
    }
}

TEST_F(TableViewTest, ARestoredOrderAppliesToTheRowsThatAreThere) {
    const Reference<IMessage> record = createMessage();
    table->setSortOrder({255});
    table->saveState(record, 0);
    table->setSortOrder({0});
    items->fill(3);
    EXPECT_EQ(shownKeys(), Keys({1, 2, 3}));
    // The rows are already loaded in ascending order, so restoring has to sort them again and not
    // just set the codes.
    table->restoreState(record);
    EXPECT_EQ(shownKeys(), Keys({3, 2, 1}));
}

TEST_F(TableViewTest, AConditionOnAFurtherSourceIsNotHandedToThePrimaryOne) {
    const Reference<Items> further = new Items;
    items->fill(3);
    further->put(2, "up");
    further->put(3, "down");
    table->addSource(further);
    table->insertColumn("State", createTextFilter(names));
    table->setFilterBarVisible(true);
    testdesk::type("up");
    testdesk::stroke(VK_RETURN);
    EXPECT_EQ(shownKeys(), Keys({2}));
    // The primary source knows nothing of the further one's objects, so the table must test this
    // condition itself. Key 1 has no further item and fails.
    EXPECT_TRUE(items->filters.empty());
}

TEST_F(TableViewTest, TheFilterBarFiltersUntilItIsHidden) {
    items->fill(3);
    (*items)[2].comment = "the one";
    table->setFilterBarVisible(true);
    EXPECT_GT(table->viewport.getFilterHeight(), 20);
    testdesk::type("onx");
    testdesk::stroke(VK_LEFT); // the field's own key, though it shares the table's window
    // Left puts the caret before the x and Delete removes it, which leaves "on". That is found in
    // the comment of key 2 and in no name.
    testdesk::stroke(VK_DELETE);
    testdesk::stroke(VK_RETURN);
    EXPECT_EQ(shownKeys(), Keys({2}));
    // This condition concerns the primary source, so it is handed over to it, and hiding the bar
    // must take it back.
    EXPECT_EQ(items->filters.size(), 1u);

    table->requestFocus();
    // With the focus on the table the same key opens the row instead of applying the filter.
    testdesk::stroke(VK_RETURN);
    EXPECT_EQ(takeEvents(), "open row2; ");

    table->setFilterBarVisible(false);
    EXPECT_EQ(shownKeys(), Keys({1, 2, 3}));
    EXPECT_TRUE(items->filters.empty());
    EXPECT_EQ(table->viewport.getFilterHeight(), 0);
}

} // namespace
} // namespace tabletest
