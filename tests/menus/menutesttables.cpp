// The tables of MenuTest.
#include "tests/menus/menutest.h"
#include "ui/table/tableview.h"
#include "wtk/bars/toolbarbutton.h"
#include "wtk/edit/icombobox.h"
#include "wtk/widget/iflag.h"

using Text = std::string;

static Text textAt(TableView& view, int row, int column) {
    const ColumnRecord& shown = view.columns[column];
    IObject* object = RowCells(view.sources, view.rows[row]).get(shown);
    if (!object) return {};
    const bool hasText = column == view.columns.getCommentColumn() || shown.renderer->hasValue(object);
    return hasText ? shown.renderer->getText(object).c_str() : "";
}

TableView* MenuTest::table() {
    const std::vector<TableView*> tables = shownBelow<TableView>(front());
    if (tables.empty()) return nullptr;
    tables[0]->catchUp();
    return tables[0];
}

// Looking

int MenuTest::rowCount() {
    EXPECT_TRUE(table()) << title() << " shows no table";
    return table() ? table()->rows.size() : 0;
}

int MenuTest::findRow(const Row& row) {
    const int count = rowCount();
    if (row.text.empty() || !count) return row.place < count ? row.place : -1;
    TableView& view = *table();
    for (int column = firstDeclaredColumn; column < view.columns.size(); ++column)
        for (int place = 0; place < count; ++place)
            if (textAt(view, place, column) == row.text) return place;
    return -1;
}

bool MenuTest::hasRow(const Row& row) { return findRow(row) >= 0; }

// Of several with that title, one that is shown.
int MenuTest::findColumn(const Text& wanted) {
    int found = noColumn;
    TableView* view = table();
    for (int index = view ? view->columns.size() : 0; index-- > 0;) {
        const ColumnRecord& one = view->columns[index];
        if (!one.renderer || wanted != one.name.c_str()) continue;
        if (found == noColumn || one.visible || !view->columns[found].visible) found = index;
    }
    EXPECT_NE(found, noColumn) << title() << " has no column " << wanted;
    return found;
}

Text MenuTest::columns() {
    Texts titles;
    TableView* view = table();
    for (int index = firstDeclaredColumn; view && view->columns.isDeclared(index); ++index)
        if (view->columns[index].visible) titles.push_back(view->columns[index].name.c_str());
    return join(titles);
}

Text MenuTest::column(const Text& wanted) {
    const int index = findColumn(wanted);
    Texts cells;
    for (int row = 0; index != noColumn && row < rowCount(); ++row)
        cells.push_back(textAt(*table(), row, index));
    return join(cells);
}

Text MenuTest::cell(const Row& row, const Text& wanted) {
    const int place = findRow(row), index = findColumn(wanted);
    return place < 0           ? "(no such row)"
           : index == noColumn ? "(no such column)"
                               : textAt(*table(), place, index);
}

Text MenuTest::flags(const Row& row) {
    const int place = findRow(row);
    if (place < 0) return "(no such row)";
    RowLook look;
    table()->getSource()->describeRow(table()->rows[place].item, look);
    Texts texts;
    for (IFlag* flag : look.flags) {
        if (!flag->getTooltipText().empty()) texts.push_back(flag->getText().c_str()); // else it is not drawn
    }
    return join(texts);
}

// Doing

Point MenuTest::placeOf(const Row& row, const Text& wanted) {
    const int place = findRow(row);
    if (place < 0) {
        ADD_FAILURE() << title() << " has no row "
                      << (row.text.empty() ? std::to_string(row.place) : row.text);
        return {};
    }
    TableView* view = table();
    view->scrollToKey(view->rows.keyAt(place));
    const int index = wanted.empty() ? noColumn : findColumn(wanted);
    const int left = index == noColumn ? 0 : view->viewport.getColumnLeft(index);
    const int notes = std::max(0, view->rows[place].height - lineHeight); // they stand above its cells
    return view->toScreen({left + 12, view->viewport.getRowRect(place).top + notes + lineHeight / 2});
}

void MenuTest::select(const Row& row, int heldKey) {
    const Point place = placeOf(row);
    if (heldKey) testdesk::keyDown(heldKey);
    clickAt(place);
    if (heldKey) testdesk::keyUp(heldKey);
}

void MenuTest::openRow(const Row& row, const Text& wanted) {
    avoidDoubleClick(placeOf(row, wanted));
    const Point place = placeOf(row, wanted); // it may have moved meanwhile
    testdesk::doubleClick(place.x, place.y);
    talk();
}

void MenuTest::dragRow(const Row& row, const Row& before) {
    const Point from = placeOf(row);
    ASSERT_TRUE(hasRow(before));
    const Point to = table()->toScreen({12, table()->viewport.getRowRect(findRow(before)).top + 2});
    avoidDoubleClick(from);
    testdesk::moveMouse(from.x, from.y);
    testdesk::press();
    const auto drop = [=] {
        testdesk::moveMouse(to.x, to.y);
        testdesk::release();
    };
    bool dropped = false;
    testdesk::whenMenuOpens([&] { drop(), dropped = true; }); // where the drag has a loop of its own
    testdesk::moveMouse(from.x + 20, from.y);
    testdesk::whenMenuOpens(nullptr);
    if (!dropped) drop();
    talk();
}

Text MenuTest::rowMenu(const Row& row) {
    return driveMenu([&] { clickAt(placeOf(row), MK_RBUTTON); });
}

void MenuTest::chooseFromRowMenu(const Row& row, const Text& entry) {
    driveMenu([&] { clickAt(placeOf(row), MK_RBUTTON); }, entry);
}

Text MenuTest::kinds() {
    auto* button = dynamic_cast<ToolbarButton*>(find("Add"));
    return button && button->menu ? driveMenu([&] { click(button); }) : "";
}

void MenuTest::add(const Text& kind) {
    driveMenu([&] { press("Add"); }, kind);
}

void MenuTest::chooseCategory(const Text& name) {
    for (IComboBox* combo : shownBelow<IComboBox>(front()))
        if (!table() || combo->getHandle() != table()->getHandle()) return pick(combo, name);
    ADD_FAILURE() << title() << " has no categories";
}
