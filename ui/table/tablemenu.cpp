/*
 * Builds the table's popup menu, waits for a choice and carries it out. The table's own entries
 * come first, then the owner's hooks may add theirs, and the command number decides who runs it:
 * numbers below `ITableMenuHooks::firstCommand` belong to the table. The corner button opens the
 * same menu without a row.
 */
#include "ui/table/tablemenu.h"

#include "ui/table/tableview.h"
#include "wtk/widget/imenu.h"
#include "wtk/widget/widgets.h"

namespace {

enum Command : unsigned {
    toggleCategories = 1,
    toggleDetailMode,
    toggleInlineComments,
    showColumns,
    focusFindField,
    findAgain,
    // Column 3 gets command 19. The fixed commands must stay below 16, and the highest column's
    // number below `ITableMenuHooks::firstCommand`, or its choice would go to the owner.
    toggleColumn = 16, // plus its index
    separator = 0xFFFFFFFF,
};

void addOwnEntries(IMenu& menu, TableView& view) {
    menu.addItem(toggleCategories, "Show Categories", view.isShowCategories());
    menu.addItem(toggleDetailMode, "Detail Mode", view.isDetailMode());
    if (view.owner.hasComments)
        menu.addItem(toggleInlineComments, "Inline Comments", view.isInlineComments());
    menu.addSeparator(separator);

    const Reference<IMenu> list = createMenu();
    // A column without a renderer is left out but keeps its index, so the numbers of the later
    // ones don't shift.
    for (int index = firstDeclaredColumn; view.columns.isDeclared(index); ++index)
        if (const ColumnRecord& column = view.columns[index]; column.renderer)
            list->addItem(toggleColumn + index, column.name, column.visible);
    menu.addSubmenu(showColumns, "Show Columns", list);

    if (!view.owner.findField) return;
    menu.addSeparator(separator);
    menu.addItem(focusFindField, "Find\tCtrl+F", false);
    menu.addItem(findAgain, "Find Next\tCtrl+G", false);
}

void runOwnEntry(TableView& view, unsigned command) {
    switch (command) {
    case toggleCategories:
        return view.setShowCategories(!view.isShowCategories());
    case toggleDetailMode:
        return view.setDetailMode(!view.isDetailMode());
    case toggleInlineComments:
        return view.setInlineComments(!view.isInlineComments());
    case focusFindField:
        if (view.owner.findField) view.owner.findField->requestFocus();
        return;
    case findAgain:
        return view.findNext();
    }
    // A command below 16 that has no case above gives a negative index, as 0 gives -16, and
    // `isDeclared` has to refuse it.
    const int index = int(command) - toggleColumn;
    if (view.columns.isDeclared(index))
        view.setColumnVisible(index - firstDeclaredColumn, !view.columns[index].visible);
}

class TableCorner : public IWindow {
public:
    explicit TableCorner(TableView& view) : view(view) {}

    void realize(IWindow* parent) override { createLightweight(parent); }

    void paint(IDC* dc) override {
        constexpr int triangle = 325, triangleWidth = 9, triangleLeft = 3, pressedBrightness = 87;
        const Rect area = getClientAreaBounds();
        const Color face = SysColor(COLOR_BTNFACE), shadow = SysColor(COLOR_BTNSHADOW);
        dc->fillRect(area, createSolidBrush(pressed ? face.brightness(pressedBrightness) : face));
        if (!pressed) {
            dc->selectPen(createPen(SysColor(COLOR_BTNHIGHLIGHT)));
            dc->drawLine(area.left + 1, area.top + 1, area.left + 1, area.bottom - 1);
            dc->drawLine(area.left + 2, area.top + 1, area.right - 1, area.top + 1);
        }
        dc->frameRect(area, createSolidBrush(shadow));
        dc->drawIcon(area.left + (area.width() - triangleWidth) / 2 - triangleLeft, area.top,
                     getBitmapIcon(triangle), 0);
    }

    bool onLButtonDown(int, const Point&) override {
        // Messages are still handled while the menu is open, so another press can arrive before
        // the first one returns.
        if (pressed) return true;
        const Reference<IWindow> kept = this;
        view.requestFocus();
        // Moving the focus can run other code, which may have destroyed this window.
        if (!isRealized()) return true;
        pressed = true;
        invalidate(false);
        // Paints the pressed look now, since the menu call below returns only after the menu has
        // closed.
        update();
        const Rect area = getClientAreaBounds();
        showTableMenu(view, noID, {area.left, area.bottom});
        pressed = false;
        invalidate(false);
        return true;
    }
    // Windows can report the second of two quick presses as a double click; without this it would
    // be lost.
    bool onLButtonDblClick(int keys, const Point& point) override { return onLButtonDown(keys, point); }

private:
    TableView& view; // its parent
    bool pressed = false;
};

} // namespace

void showTableMenu(TableView& view, unsigned key, const Point& at) {
    const Reference<TableView> kept = &view;
    const Reference<ITableMenuHooks> hooks = view.owner.menuHooks;
    const Reference<IRowEvent> target = view.createRowEvent(key, &at);
    const Reference<IMenu> menu = createPopupMenu();
    addOwnEntries(*menu, view);
    if (hooks) hooks->fillMenu(target, menu);

    const unsigned command = menu->track(&view, view.toScreen(at));
    if (!view.isRealized()) return;
    if (command < ITableMenuHooks::firstCommand) return runOwnEntry(view, command);
    // The row may have gone while the menu was open; a menu opened without a row has no item in
    // its event and isn't affected. The hooks must also still be the ones that filled the menu, or
    // the number could mean another command.
    const bool isRowGone = target->getItem() && !view.rows.has(key);
    if (hooks && hooks == view.owner.menuHooks && !isRowGone) hooks->menuCommand(target, command);
}

IWindow* createTableCorner(TableView& view) { return new TableCorner(view); }
