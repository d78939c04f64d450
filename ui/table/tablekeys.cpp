/*
 * Offers a pressed key to one taker after another: a running move of rows, Enter and Escape, the
 * focus movement, the Ctrl shortcuts and last the owner's handlers. A key that moves the focus
 * frame first changes only the focus row; `followFocus` then adapts the selection, and after that
 * the view scrolls and reports the change. `getDialogCode` decides beforehand which keys a
 * surrounding dialog leaves to the table.
 */
#include "ui/table/tablekeys.h"

#include "ui/table/tableview.h"
#include "wtk/window/navigation.h"

namespace {

class KeyEvent : public IKeyEvent {
public:
    KeyEvent(void* value, int key) : value(value), key(key) {}

    void* getValue() const override { return value; }
    int getKey() const override { return key; }

private:
    void* const value;
    const int key;
};

// A letter or Insert pressed with Ctrl, Alt or Super must not run the command of the plain key: Ctrl+Insert
// copies elsewhere.
bool isChord(int key) {
    // The virtual key codes of letters equal their capitals. Other keys are never chords here, so
    // Ctrl+Delete still reaches a handler for Delete.
    const bool hasCommand = (key >= 'A' && key <= 'Z') || key == VK_INSERT;
    return hasCommand && (isHeld(VK_CONTROL) || isHeld(VK_MENU) || isHeld(VK_RMENU) || isHeld(VK_LWIN));
}

} // namespace

void TableKeys::addHandler(int key, EventListener* listener, void* value) {
    handlers.insertUnique(key, {listener, value});
}

bool TableKeys::onKeyDown(int key, bool repeats) {
    // A listener called below may release the last other reference to the view.
    const Reference<TableView> kept = &view;
    const Selection::Modifiers held{isHeld(VK_SHIFT), isHeld(VK_CONTROL)};
    if (view.isMovingRows()) {
        if (key == VK_ESCAPE) view.cancelMove();
        return true;
    }
    view.catchUp();
    if (key == VK_RETURN) {
        const unsigned focused = view.rows.keyAt(view.selection.getFocusRow());
        if (focused != noID && !repeats) tell(view.owner.activateListener, view.createRowEvent(focused));
        return true;
    }
    if (key == VK_ESCAPE) {
        if (!view.isFindFieldFocused()) return true;
        view.clearFind();
        view.requestFocus();
        return true;
    }

    // In the find field Space is text: it falls through to `moveFocus` and `tellOwner`, which both
    // refuse it, and stays unhandled.
    if (key == VK_SPACE && view.hasFocus()) {
        if (held.control) view.selection.toggleFocusRow();
    } else if (!moveFocus(key)) {
        return (held.control && runShortcut(key, repeats)) || tellOwner(key, repeats);
    }
    view.selection.followFocus(held);
    view.viewport.ensureRowVisible(view.selection.getFocusRow());
    view.selectionChanged();
    return true;
}

// False for a key that doesn't move the focus frame.
bool TableKeys::moveFocus(int key) {
    const int last = view.rows.size() - 1, focus = view.selection.getFocusRow();
    // Without a focus row the movement starts at the top of the view: if that is row 20, Down goes
    // to 21.
    const int from = focus != noRow ? focus : view.viewport.getTopRow();
    switch (key) {
    case VK_UP:
        view.selection.setFocusRow(std::max(from - 1, 0));
        return true;
    case VK_DOWN:
        view.selection.setFocusRow(std::min(from + 1, last));
        return true;
    case VK_HOME:
        view.selection.setFocusRow(0);
        return true;
    case VK_END:
        view.selection.setFocusRow(last);
        return true;
    case VK_PRIOR:
        pageUp();
        return true;
    case VK_NEXT:
        pageDown();
        return true;
    }
    return false;
}

// Page Up and Page Down first move the focus to the edge of the view, and only from there a page further.

void TableKeys::pageUp() {
    Viewport& viewport = view.viewport;
    // The scrolling has to come first, because the new focus row is read from the view's top
    // afterwards.
    if (view.selection.getFocusRow() == viewport.getTopRow()) viewport.scrollBy(-viewport.getPageHeight());
    view.selection.setFocusRow(viewport.getTopRow());
}

void TableKeys::pageDown() {
    const RowOrder& rows = view.rows;
    if (rows.empty()) return;
    const int page = view.viewport.getPageHeight();
    // The row at the lower edge may be cut off, so the one before it is taken: if `findAt` gives
    // 12, that is row 11. A first row taller than the page would give -1 without the lower bound.
    int row = std::max(rows.findAt(view.viewport.getScrollTop() + page) - 1, 0);
    if (view.selection.getFocusRow() >= row) {
        row = std::min(rows.findAt(rows[row].top + page), rows.size() - 1);
        view.viewport.scrollBy(page);
    }
    view.selection.setFocusRow(row);
}

// A letter with Ctrl.
bool TableKeys::runShortcut(int letter, bool repeats) {
    const TableView::Owner& owner = view.owner;
    // F and G are tested before the focus, so they also work from the find field, while A, C and V
    // stay unhandled there and are left to the field.
    if (letter == 'F' && owner.findField)
        owner.findField->requestFocus();
    else if (letter == 'G' && owner.findField)
        view.findNext();
    else if (!view.hasFocus())
        return false;
    else if (letter == 'A')
        view.selectAll();
    else if (letter == 'V' && owner.pasteHooks)
        repeats ? void() : view.paste();
    else if (letter != 'C' || !owner.copyHooks)
        return false;
    else if (view.hasSelection())
        view.copy();
    return true;
}

bool TableKeys::tellOwner(int key, bool repeats) {
    const auto found = handlers.find(key);
    if (found == handlers.end() || !view.hasFocus() || isChord(key)) return false;
    if (!repeats) tell(found->value.listener, new KeyEvent(found->value.value, key));
    return true;
}

bool TableKeys::onChar(char c) {
    if (c != '/' || !view.owner.findField) return false;
    view.owner.findField->requestFocus();
    return true;
}

// Enter normally goes to the window's default button. While the filter bar is shown the table takes Enter
// itself, or it would press "Filter" although the user isn't in the bar.
int TableKeys::getDialogCode(const MSG* message) const {
    if (view.isMovingRows()) return DLGC_WANTEVERYKEY;
    if (!message || (message->message != WM_KEYDOWN && message->message != WM_KEYUP)) return 0;
    const int key = int(message->wParam);
    // A dialog would use the arrows to move between controls and Escape to cancel, so these are
    // claimed when the table needs them. Another key, such as Tab, gets 0 and stays with the
    // dialog.
    const bool isWanted = key == VK_UP || key == VK_DOWN || (key == VK_ESCAPE && view.isFindFieldFocused()) ||
                          (key == VK_RETURN && view.isFilterBarVisible());
    return isWanted ? DLGC_WANTALLKEYS : 0;
}
