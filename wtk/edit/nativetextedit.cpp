/*
 * Implements a text field on the platform's EDIT control. What is set before the control exists is
 * kept in members, and realize passes it on; later calls go to the control as messages. Before the
 * control handles a focus or key message, onMsg tells the window notifier, which reaches the
 * listeners, and returns false so that the control still does the editing. When the dialog around
 * it asks about a key, the field answers whether it gives that key up.
 */
#include "wtk/edit/nativetextedit.h"

#include "wtk/edit/textedit.h"
#include "wtk/window/events.h"
#include "wtk/window/idc.h"
#include "wtk/window/notifier.h"

ITextEdit* createTextEdit(bool multiLine, bool enterToDialog) {
    if (multiLine) return new NativeTextEdit(true, enterToDialog, false);
    return new TextEdit;
}

NativeTextEdit::NativeTextEdit(bool multiLine, bool enterToDialog, bool password)
    : multiLine(multiLine), enterToDialog(enterToDialog), password(password), font(getDefaultGUIFont()) {
    setTabStop(true);
}

void* NativeTextEdit::cast(unsigned id) {
    return id == castId ? static_cast<ITextEdit*>(this) : IWindow::cast(id);
}

void NativeTextEdit::realize(IWindow* parent) {
    // Without ES_WANTRETURN the Enter key in a dialog presses the default button instead of
    // starting a new line.
    const unsigned lines =
        multiLine ? WS_VSCROLL | ES_MULTILINE | ES_AUTOVSCROLL | (enterToDialog ? 0 : ES_WANTRETURN)
                  : ES_AUTOHSCROLL;
    const unsigned style = WS_CHILD | lines | (password ? ES_PASSWORD : 0);
    if (!createWindow(parent, "EDIT", style, WS_EX_CLIENTEDGE, nullptr)) return;
    // These setters send only to a realized control, so what was set earlier reaches it here.
    if (!editable) setEditable(false);
    if (passwordChar) setPasswordChar(passwordChar);
    setFont(font);
}

// What the control is told

void NativeTextEdit::setColumns(int newColumns) {
    columns = newColumns;
    // Makes computeSize measure again; otherwise it goes on returning the stored size.
    measured = {};
}

void NativeTextEdit::setRows(int newRows) {
    rows = newRows;
    measured = {};
}

void NativeTextEdit::setFont(IFont* newFont) {
    font = newFont;
    measured = {};
    if (isRealized()) sendMessage(WM_SETFONT, font->getHandle(), 0);
}

void NativeTextEdit::setEditable(bool newEditable) {
    editable = newEditable;
    if (isRealized()) sendMessage(EM_SETREADONLY, !editable, 0);
}

void NativeTextEdit::setPasswordChar(char shown) {
    if (isRealized())
        sendMessage(EM_SETPASSWORDCHAR, shown, 0);
    else
        passwordChar = shown;
}

void NativeTextEdit::setSelection(unsigned start, unsigned end) { sendMessage(EM_SETSEL, start, end); }

void NativeTextEdit::getSelection(unsigned* start, unsigned* end) {
    LONG ends[2] = {};
    sendMessage(EM_GETSEL, 0, reinterpret_cast<long>(ends));
    *start = ends[0];
    *end = ends[1];
}

void NativeTextEdit::cut() { sendMessage(WM_CUT, 0, 0); }
void NativeTextEdit::copy() { sendMessage(WM_COPY, 0, 0); }
void NativeTextEdit::paste() { sendMessage(WM_PASTE, 0, 0); }
void NativeTextEdit::clear() { sendMessage(WM_CLEAR, 0, 0); }
void NativeTextEdit::undo() { sendMessage(WM_UNDO, 0, 0); }

// The text of a live field may change while the user reads it, so the selection and the scroll position are
// kept.
void NativeTextEdit::setText(const string& newText) {
    if (!isRealized()) return IWindow::setText(newText);
    if (newText == getText()) return;
    unsigned start, end;
    getSelection(&start, &end);
    const int line = GetScrollPos(getHandle(), SB_VERT);
    IWindow::setText(newText);
    sendMessage(EM_LINESCROLL, 0, line);
    setSelection(start, end);
}

// Looks

Color NativeTextEdit::getBackground() {
    return SysColor(isEnabled() && editable ? COLOR_WINDOW : COLOR_BTNFACE);
}

Color NativeTextEdit::getForeground() { return SysColor(isEnabled() ? COLOR_BTNTEXT : COLOR_GRAYTEXT); }

Point NativeTextEdit::computeSize(int width, int height) {
    // Measured once and kept until the font, columns or rows change. With a "W" of 8 by 16 pixels,
    // 20 columns and 3 rows give 167 by 55. Without a device context nothing is stored, so the
    // next call tries again.
    if (measured == Point()) {
        const Reference<IDC> dc = createWindowDC(this);
        if (!dc) return {width, height};
        dc->selectFont(font);
        measured = Point(dc->getCharWidth('W') * columns, dc->getTextExtent("W").y * rows) + Point(7, 7);
    }
    // Only a multi-line field takes more height than it needs.
    return {std::max(width, measured.x), multiLine ? std::max(height, measured.y) : measured.y};
}

// What listeners are told

// Whether Tab types a tab character rather than moving the focus. Tabbing into a field selects all its text,
// which a second Tab would replace, so Tab moves on while everything is selected. It also moves on with Shift
// or Ctrl, so that the keyboard can always leave the field.
bool NativeTextEdit::typesTab() {
    if (!editable || isHeld(VK_SHIFT) || isHeld(VK_CONTROL)) return false;
    unsigned start, end;
    getSelection(&start, &end);
    return std::max(start, end) - std::min(start, end) < getText().size();
}

bool NativeTextEdit::leavesToDialog(const MSG* key) {
    // The dialog may also ask without a key at hand; the control then gives its own answer.
    if (!key || key->message != WM_KEYDOWN) return false;
    if (key->wParam == VK_TAB) return !typesTab();
    if (key->wParam == VK_RETURN) return enterToDialog && !isHeld(VK_CONTROL); // Ctrl: a new line
    return key->wParam == VK_ESCAPE;
}

bool NativeTextEdit::onMsg(unsigned message, unsigned wParam, long lParam, long* result) {
    switch (message) {
    case WM_GETDLGCODE:
        // An answer of 0 claims no key, so the dialog uses this one itself, such as Tab to move
        // the focus.
        if (!leavesToDialog(reinterpret_cast<const MSG*>(lParam))) return false;
        *result = 0;
        return true;
    case WM_SETFOCUS:
    case WM_KILLFOCUS:
        getWindowNotifier()->notify(this, message, 0, createWindowEvent(this, message, 0));
        return false;
    case WM_KEYDOWN:
    case WM_CHAR:
        getWindowNotifier()->notify(this, message, 0, createMsgEvent(this, wParam, lParam));
        return false;
    }
    return false;
}

// The value tells apart the notifications that share a message, such as EN_CHANGE in WM_COMMAND.
// Removing a listener takes the same pair as adding it.
void NativeTextEdit::listen(EventListener* listener, unsigned message, unsigned value) {
    getWindowNotifier()->addListener(this, listener, message, value);
}

void NativeTextEdit::stopListening(EventListener* listener, unsigned message, unsigned value) {
    getWindowNotifier()->removeListener(this, listener, message, value);
}
