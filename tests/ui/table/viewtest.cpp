/*
 * Builds a table with its find field in a frame window and gives the tests ways to click, drag and
 * read it back. What is read goes through testdesk::settle() first where pending work could still
 * change rows, focus or scroll position. Listeners add to the fixture's event text and selection
 * count, which the tests then compare.
 */
#include "tests/ui/table/viewtest.h"

namespace tabletest {

TableTest::TableTest() {
    table->columns[flagsColumn].width = table->columns[flagsColumn].defaultWidth = 30;
    table->addColumn(names, "Name", 100, {}, true, nullptr);
    table->addColumn(new SizeColumn, "Size", 100, {}, true, nullptr);
    table->setSortOrder({1});
    table->setSource(items);
    table->setStatusText(status);
    table->setFindField(findField);
    table->setActivateListener(noteRowEvent("open"));
    table->addSelectionListener(bindFunction([this](IEvent*) { ++selectionChanges; }));

    frame->add(table);
    frame->add(findField);
    resize(400, 169);
    findField->setBounds(nullptr, {0, 470, 100, 490}, 0);
    table->requestFocus();
    testdesk::settle();
}

void TableTest::clickRow(int line, int heldKey) {
    testdesk::advance(1000); // no double click
    // The key is held around the whole click, so that the table sees it as a modifier; 0 means
    // none.
    if (heldKey) testdesk::keyDown(heldKey);
    testdesk::click(nameX, rowY(line));
    if (heldKey) testdesk::keyUp(heldKey);
}

void TableTest::dragTo(int fromLine, int y) {
    testdesk::advance(1000);
    testdesk::moveMouse(nameX, rowY(fromLine));
    // The button stays down, so a test can look at the table in mid-drag and must release it
    // itself.
    testdesk::press();
    testdesk::moveMouse(nameX, y);
}

Keys TableTest::shownKeys() {
    testdesk::settle();
    Keys keys;
    for (int row = 0; row < table->rows.size(); ++row) keys.push_back(table->rows.keyAt(row));
    return keys;
}

Keys TableTest::selected() {
    vector<unsigned> keys;
    table->getSelection(keys);
    return {keys.begin(), keys.end()};
}

unsigned TableTest::focusKey() {
    testdesk::settle();
    return table->rows.keyAt(table->selection.getFocusRow());
}

int TableTest::scrollTop() {
    testdesk::settle();
    return table->viewport.getScrollTop();
}

EventListener* TableTest::noteRowEvent(const char* what) {
    // Only the pointer is captured, so the text has to outlive the listener, as a literal does.
    // Without an item, column or target the entry is just "open -; ".
    return bindFunction([this, what](IEvent* event) {
        const auto* row = static_cast<IRowEvent*>(event);
        EXPECT_EQ(row->getTable(), table.get());
        events += std::string(what) + " " +
                  (row->getItem() ? static_cast<Item*>(row->getItem())->name.c_str() : "-");
        if (row->getColumn() >= 0) events += " column " + std::to_string(row->getColumn());
        if (row->getTargetKey() != noID) events += " before " + std::to_string(row->getTargetKey());
        events += "; ";
    });
}

} // namespace tabletest
