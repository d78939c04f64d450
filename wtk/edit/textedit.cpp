/*
 * Implements a single-line text field that draws itself and uses the platform only for the caret.
 * Edits go through replace, and both replace and setText end in showChange, which measures the
 * characters again, limits the selection, scrolls to the caret and repaints. Neither tells the
 * change listeners: the editing commands do so afterwards. The end of the selection is the caret,
 * and hasCaret says whether a place has been chosen for it; getting the focus without one selects
 * everything or restores what was selected when the user left the window.
 */
#include "wtk/edit/textedit.h"

#include "platform/codepage.h"
#include "wtk/exchange/clipboardtext.h"
#include "wtk/widget/imenu.h"
#include "wtk/widget/widgets.h"
#include "wtk/window/events.h"
#include "wtk/window/navigation.h"

static constexpr int margin = 3;         // on the left and the right of the text
static constexpr unsigned lookAhead = 5; // characters to be seen beyond the caret after scrolling
// Limits typing only; pasting and setText don't look at it.
static constexpr unsigned maxTyped = 4096;
static constexpr unsigned everything = 0xFFFFFFFF;

// The characters of Ctrl+C, Ctrl+V, Ctrl+X and Delete. They act only in a field that has the focus. The last
// is also the character of Ctrl+Backspace.
static constexpr char copyKey = 3, pasteKey = 0x16, cutKey = 0x18, deleteKey = 0x7F;

// A plain char may be signed, and then letters above 0x7F would be negative and count as control
// characters.
static bool isControl(char c) { return static_cast<unsigned char>(c) < ' '; }
static bool isLineEnd(char c) { return c == '\r' || c == '\n'; }

TextEdit::TextEdit()
    : foreground(SysColor(COLOR_BTNTEXT)), background(SysColor(COLOR_WINDOW)), font(getDefaultGUIFont()) {
    setTabStop(true);
}

void* TextEdit::cast(unsigned id) {
    switch (id) {
    case ITextEdit::castId:
        return static_cast<ITextEdit*>(this);
    case IStatic::castId:
        return static_cast<IStatic*>(this);
    }
    return IWindow::cast(id);
}

void TextEdit::destroyed() {
    if (hasFocus()) DestroyCaret();
    tooltipSource = nullptr;
}

// Settings

void TextEdit::setColumns(int newColumns) {
    columns = newColumns;
    measured = {};
}

void TextEdit::setFont(IFont* newFont) {
    font = newFont;
    measured = {};
    showChange();
}

void TextEdit::setEditable(bool newEditable) {
    editable = newEditable;
    invalidate(false);
}

void TextEdit::setPasswordChar(char shown) {
    passwordChar = shown;
    showChange();
}

// A form gets the focus before the router's values arrive. If the whole old text was selected, the whole new
// text is selected too, so that typing replaces it.
void TextEdit::setText(const string& newText) {
    if (newText == text) return;
    // An empty field with the focus counts as fully selected: {0, 0} becomes {0, 11} when a text
    // of 11 characters arrives.
    const bool isAllSelected = hasFocus() && selection == TextSelection{0, text.size()};
    text = newText;
    // The remembered selection belongs to the old text.
    left.reset();
    if (isAllSelected) selection.end = text.size();
    showChange();
}

void TextEdit::setForeground(const Color& color) {
    foreground = color;
    invalidate(false);
}

void TextEdit::setBackground(const Color& color) {
    background = color;
    invalidate(false);
}

void TextEdit::setSelection(unsigned start, unsigned end) {
    selection = TextSelection{start, end}.within(text.size());
    // Holds without the focus too: onFocus then keeps this selection instead of selecting
    // everything.
    hasCaret = true;
    scrollToCaret();
    invalidate(false);
}

void TextEdit::getSelection(unsigned* start, unsigned* end) {
    *start = selection.anchor;
    *end = selection.end;
}

// Places in the text

string TextEdit::getShownText() const {
    // Each character is replaced by exactly one, so a position means the same in the text and in
    // what is shown.
    if (passwordChar) return string(text.size(), passwordChar);
    string shown = text;
    if (marksMissing) std::replace(shown.begin(), shown.end(), missingLetter, '?');
    return shown;
}

// Has to follow every change of the text, font or mask, since painting, hit tests and scrolling
// work with the extents measured here.
void TextEdit::showChange() {
    extents.clear();
    if (const Reference<IDC> dc = createWindowDC(this)) {
        dc->selectFont(font);
        dc->getCharExtents(getShownText(), extents);
    }
    // Without a device context nothing was measured, but the extents must still have one entry for
    // each character.
    extents.resize(text.size());
    selection = selection.within(text.size());
    if (firstVisible >= text.size()) firstVisible = 0;
    scrollToCaret();
    invalidate(false);
}

// Counts from the field's left edge, where the first visible character starts at the margin. With
// offsets of 40 for that character and 64 for the position, the result is 3 + 64 - 40 = 27.
int TextEdit::getX(unsigned position) const { return margin + getOffset(position) - getOffset(firstVisible); }

// The border between two characters that is nearest to the point.
unsigned TextEdit::findPosition(const Point& point) {
    // With unscrolled characters 8 pixels wide, the first stands from 3 to 11, so x = 6 gives 0
    // and x = 7 gives 1. In a scrolled field a point left of the edge can give a position before
    // firstVisible, so dragging there scrolls back.
    const int x = point.x - getBounds().left;
    unsigned position = 0;
    while (position < text.size() && x >= getX(position) + (getX(position + 1) - getX(position)) / 2)
        ++position;
    return position;
}

// The position behind the character at the right edge. Painting stops there, since the rest of the text may
// be very long.
unsigned TextEdit::getVisibleEnd() {
    // The extents grow from left to right, so a binary search finds the first character that
    // reaches beyond the edge. It is included: with right edges at 8, 16 and 24 and a width of 20,
    // the end is 3.
    const int right = getOffset(firstVisible) + getBounds().width();
    const auto* cut = std::upper_bound(extents.begin(), extents.end(), right);
    return std::min(unsigned(cut - extents.begin()) + 1, text.size());
}

// Only blanks separate words, as in a field of many lines. In a masked text nobody sees where a word begins,
// so it counts as one.
unsigned TextEdit::findWordBefore(unsigned position) const {
    // In "add user  " with the caret at 10, the first loop below goes back over the blanks to 8
    // and the second over the word to 4.
    if (passwordChar) return 0;
    while (position > 0 && text[position - 1] == ' ') --position;
    while (position > 0 && text[position - 1] != ' ') --position;
    return position;
}

// Without a caret the text is shown from its beginning, and so is one that fits.
void TextEdit::scrollToCaret() {
    const int width = getBounds().width();
    // Without a window or a width there is nothing to scroll in; layout calls again once the field
    // has its place, if it has the focus.
    if (!isRealized() || !width) return;
    const unsigned caret = selection.end, before = firstVisible;
    if (!hasCaret || getOffset(text.size()) + 2 < width - 2 * margin) {
        firstVisible = 0;
    } else if (caret < firstVisible) {
        // Scrolling back leaves up to five characters in view before the caret.
        firstVisible = caret - std::min(caret, lookAhead);
    } else if (getX(caret) + 2 >= width - margin) {
        // The pixels that must go out on the left so that five more characters fit behind the
        // caret. With characters 8 pixels wide, a width of 100 and the caret at 20 of 40: 200 -
        // 100 + 8 = 108, which is reached within the 14th character, so firstVisible becomes 14
        // and the caret stands at 51. In a very narrow field the limit of caret - 1 keeps the
        // character before the caret in view.
        const int hidden = getOffset(std::min(caret + lookAhead, text.size())) - width + 8;
        const auto* cut = std::lower_bound(extents.begin(), extents.end(), hidden);
        firstVisible =
            hidden < 1 ? 0 : std::min(unsigned(cut - extents.begin()) + 1, caret - std::min(caret, 1u));
    }
    if (firstVisible != before) invalidate(false);
    // Needed even when nothing scrolled, since the caret itself may have moved. The caret belongs
    // to the window that holds the field, so the field's own place is added.
    if (hasFocus()) SetCaretPos(getBounds().left + getX(caret), getBounds().top + 2);
}

void TextEdit::layout() {
    // The caret is placed by the field's bounds, so it has to follow when they change.
    if (hasFocus()) scrollToCaret();
}

Point TextEdit::computeSize(int width, int) {
    // Kept until the columns or the font change. With a "W" of 9 by 16 pixels, 5 columns give 51
    // by 22. The field may become wider than that, but not higher.
    if (measured == Point()) {
        const Reference<IDC> dc = createWindowDC(this);
        if (!dc) return {width, 0};
        dc->selectFont(font);
        measured = Point(dc->getCharWidth('W') * columns, dc->getTextExtent("W").y) + Point(6, 6);
    }
    return {std::max(width, measured.x), measured.y};
}

// Painting

void TextEdit::paint(IDC* dc) {
    const Rect area = getClientAreaBounds();
    dc->setBkMode(TRANSPARENT);
    dc->fillRect(area, createSolidBrush(editable && isEnabled() ? background : SysColor(COLOR_BTNFACE)));
    widgets::drawSunkenFrame(dc, area);
    dc->selectFont(font);
    TEXTMETRICA metrics{};
    dc->getTextMetrics(&metrics);
    const int y = area.top + (area.height() - metrics.tmHeight) / 2;
    if (text.empty()) return paintHint(dc, area);

    // Only the characters in view are drawn; the hidden ones cost no time.
    const string shown = getShownText().substr(firstVisible, getVisibleEnd() - firstVisible);
    dc->setTextColor(foreground);
    dc->drawText(area.left + margin, y, shown, area.width() - 2 * margin, false);
    if (selection.last() > firstVisible && !selection.empty()) paintSelection(dc, area, y);
}

void TextEdit::paintHint(IDC* dc, const Rect& area) {
    // Made at the first hint and never released, so no destructor runs for it when the program
    // ends.
    static const auto& hintFont = *new Reference<IFont>(createFont(12, false, true, false, 0));
    dc->selectFont(hintFont);
    dc->setTextColor(SysColor(COLOR_BTNSHADOW));
    TEXTMETRICA metrics{};
    dc->getTextMetrics(&metrics);
    const int indent = margin + 2, y = area.top + (area.height() - metrics.tmHeight) / 2;
    dc->drawText(area.left + indent, y, hint, area.width() - indent - margin, false);
}

void TextEdit::paintSelection(IDC* dc, const Rect& area, int y) {
    // Only the part of the selection in view is painted, and its width ends 2 pixels before the
    // right edge, to spare the frame. The highlight covers the letters drawn before, so they are
    // drawn again on top.
    const unsigned first = std::max(selection.first(), firstVisible);
    const unsigned last = std::min(selection.last(), getVisibleEnd());
    const int x = area.left + getX(first);
    const int width = std::min(area.left + getX(last), area.right - 2) - x;
    if (width <= 0) return;
    dc->fillRect({x, area.top + 2, x + width, area.bottom - 3}, createSolidBrush(SysColor(COLOR_HIGHLIGHT)));
    dc->setTextColor(SysColor(COLOR_HIGHLIGHTTEXT));
    dc->drawText(x, y, getShownText().substr(first, last - first), width, false);
}

IWindow* TextEdit::getTooltipWindow(const Point&) {
    return tooltipSource ? widgets::createTooltipFor(tooltipSource->getTooltip()) : nullptr;
}

// Editing

void TextEdit::replace(unsigned from, unsigned to, std::string_view with) {
    // The caret ends up behind the new text: in "abcd", replacing 1 to 3 by "X" gives "aXd" with
    // the caret at 2. Callers tell the change listeners themselves.
    text.replace(from, to - from, with);
    const unsigned caret = from + unsigned(with.size());
    selection = {caret, caret};
    showChange();
}

void TextEdit::tellChanged() { changeListeners.tell(createWidgetEvent(this)); }

void TextEdit::clear() {
    if (editable && !selection.empty()) replace(selection.first(), selection.last(), {});
    tellChanged();
}

bool TextEdit::copySelection() {
    // A masked text is never copied. For other fields the result of copyText tells cut whether it
    // may delete.
    return !passwordChar && copyText(this, text.substr(selection.first(), selection.length()));
}

void TextEdit::copy() { copySelection(); }

void TextEdit::cut() {
    // When copying fails the text stays, so that it isn't lost. A masked field deletes its
    // selection without copying it.
    if (copySelection() || passwordChar) clear();
}

// A plain field ends the text at any control character. A password's field ends it at a line break only, and
// marks other control characters as missing letters.
string TextEdit::readClipboard() {
    string line;
    marksMissing ? pasteMarkedText(this, line) : pasteText(this, line);
    // From "abc", a tab and "def", a plain field keeps "abc". In a password's field the tab stays
    // and becomes a missing letter on the next line; in a plain field that line finds nothing more
    // to replace.
    line.erase(std::find_if(line.begin(), line.end(), marksMissing ? isLineEnd : isControl), line.end());
    std::replace_if(line.begin(), line.end(), isControl, missingLetter);
    return line;
}

// Without a caret the text is added at the end.
void TextEdit::paste() {
    if (!editable) return;
    const string pasted = readClipboard();
    if (!pasted.empty()) {
        if (!hasCaret) selection = {text.size(), text.size()};
        replace(selection.first(), selection.last(), pasted);
    }
    tellChanged();
}

// Handles a character that is typed and both ways of deleting. A selection is what gets replaced
// or deleted; without one, a deletion first works out its range next to the caret.
void TextEdit::type(char c) {
    unsigned from = selection.first(), to = selection.last();
    const bool deletes = c == VK_BACK || c == deleteKey;
    if (deletes && selection.empty()) {
        if (c == VK_BACK)
            from -= std::min(from, 1u);
        else if (isHeld(VK_CONTROL))
            from = findWordBefore(from);
        else
            to = std::min(to + 1, text.size());
    }
    const bool isMissing = marksMissing && c == missingLetterKey;
    // Nothing changes, and nobody is told, when a deletion has nothing to delete, as with
    // Backspace at position 0, or when a character can't be added.
    if (deletes ? from == to : (isControl(c) && !isMissing) || text.size() >= maxTyped) return;
    if (isMissing) c = missingLetter;
    replace(from, to, deletes ? std::string_view() : std::string_view(&c, 1));
    tellChanged();
}

bool TextEdit::moveCaret(unsigned position) {
    // With Shift the anchor stays and the selection grows or shrinks; without it the selection
    // collapses to the new position.
    const bool extend = isHeld(VK_SHIFT);
    setSelection(extend ? selection.anchor : position, position);
    return true;
}

// Focus and keys

void TextEdit::onFocus() {
    // A listener or the owner may destroy the field during these calls.
    const Reference<IWindow> kept = this;
    // The remembered selection is used once. Without one everything is selected, so that typing
    // replaces the old text. A press of the mouse has already set a caret, and that one stays.
    const TextSelection found = std::exchange(left, {}).value_or(TextSelection{0, everything});
    if (!hasCaret) setSelection(found.anchor, found.end);
    // The caret starts hidden, and scrollToCaret puts it in its place before it is shown.
    CreateCaret(getHandle(), 0, 1, getBounds().height() - 5);
    scrollToCaret();
    ShowCaret(getHandle());
    focusListeners.tell(createWidgetEvent(this));
    if (owner) owner->onFocus();
}

// Whether the user goes on in another part of this window.
static bool staysInWindow(IWindow* field) {
    IWindow* const next = IWindow::getFocusWindow();
    // False when no focus window is found or when it has another top parent; the field then
    // remembers its selection.
    return next && !isWithin(field, next) && next->getTopParent() == field->getTopParent();
}

// A field that is hidden loses the focus too, but then nobody has left the window.
void TextEdit::onFocusLost() {
    const Reference<IWindow> kept = this;
    // Must come before the selection is collapsed below. When the user goes on to another field of
    // the same window, nothing is remembered, and coming back selects everything.
    if (isShown() && !staysInWindow(this)) left = selection;
    DestroyCaret();
    hasCaret = false;
    // Collapses the selection to its anchor, so that a field without the focus shows no highlight
    // left over from editing.
    selection.end = selection.anchor;
    invalidate(false);
    if (owner) owner->onFocusLost();
    focusLostListeners.tell(createWidgetEvent(this));
}

int TextEdit::getDialogCode(const MSG* message) {
    // With DLGC_HASSETSEL a dialog selects the text by sending EM_SETSEL, which onMsg answers.
    const int code = (owner ? owner->getDialogCode(message) : 0) | DLGC_HASSETSEL |
                     (marksMissing ? DLGC_WANTMISSINGLETTERS : 0);
    const bool isKey = message && (message->message == WM_KEYDOWN || message->message == WM_KEYUP);
    // Otherwise the dialog would use the left and right arrows to move the focus between its
    // controls.
    const bool movesCaret = isKey && (message->wParam == VK_LEFT || message->wParam == VK_RIGHT);
    return movesCaret ? code | DLGC_WANTALLKEYS : code;
}

// As the platform's own edits hear it.
bool TextEdit::onMsg(unsigned message, unsigned wParam, long lParam, long*) {
    if (message != EM_SETSEL) return false;
    // A dialog sends 0 and -1 to select everything; -1 becomes 0xFFFFFFFF, which setSelection
    // limits to the length of the text.
    setSelection(wParam, unsigned(lParam));
    return true;
}

bool TextEdit::onKeyDown(int key, int flags) {
    const Reference<IWindow> kept = this;
    keyListeners.tell(createMsgEvent(this, key, flags));
    // A listener may have moved the focus or closed the window, and the key must then not act
    // here.
    if (!hasFocus()) return true;
    // With Ctrl held, keys are the owner's and don't move the caret. Copy, paste and cut still
    // work, since they arrive as characters in onChar.
    if (isHeld(VK_CONTROL)) {
        if (owner) owner->onKeyDown(key, flags);
        return true;
    }
    const unsigned caret = selection.end;
    switch (key) {
    case VK_HOME:
        return moveCaret(0);
    case VK_END:
        return moveCaret(text.size());
    case VK_LEFT:
        // Positions are unsigned, so subtracting at most the caret itself keeps 0 from wrapping
        // around.
        return moveCaret(caret - std::min(caret, 1u));
    case VK_RIGHT:
        return moveCaret(std::min(caret + 1, text.size()));
    case VK_DELETE:
        // The platform sends no character for Delete. It is made here, so the character listeners
        // hear it like a typed one.
        return onChar(deleteKey, flags);
    }
    return owner && owner->onKeyDown(key, flags);
}

bool TextEdit::onChar(char c, int flags) {
    const Reference<IWindow> kept = this;
    charListeners.tell(createMsgEvent(this, c, flags));
    if (!hasFocus()) return true;
    switch (c) {
    case copyKey:
        copy();
        return true;
    case pasteKey:
        paste();
        return true;
    case cutKey:
        cut();
        return true;
    }
    // Copying also works in a field that can't be edited. The commands above check that for
    // themselves, but type relies on this test.
    if (editable) type(c);
    return true;
}

// The mouse

bool TextEdit::onLButtonDown(int, const Point& point) {
    const unsigned position = findPosition(point);
    dragging = true;
    // Has to come before requestFocus: it sets hasCaret, without which onFocus would select the
    // whole text instead of placing the caret at the click.
    setSelection(position, position);
    captureCursor();
    if (hasTabStop()) requestFocus();
    return true;
}

bool TextEdit::onMouseMove(int, const Point& point) {
    const unsigned position = findPosition(point);
    // Moves within the same character change nothing, so they cause no repaint.
    if (dragging && position != selection.end) setSelection(selection.anchor, position);
    return true;
}

bool TextEdit::onLButtonUp(int, const Point&) {
    dragging = false;
    releaseCursor();
    return true;
}

bool TextEdit::onLButtonDblClick(int, const Point&) {
    // A double click comes in place of the second press, so no drag is running and later moves
    // leave the selection alone.
    setSelection(0, everything);
    return true;
}

// The field is about to get the focus for its menu. The caret comes where a paste goes, so that the text
// isn't selected, and replaced.
bool TextEdit::onRButtonDown(int, const Point& point) {
    // Ends a running drag, so that the mouse is no longer captured when the menu opens.
    if (dragging) onLButtonUp(0, point);
    if (!hasCaret && hasTabStop()) setSelection(text.size(), text.size());
    return false;
}

bool TextEdit::onRButtonUp(int, const Point& point) {
    enum { none, cutItem, copyItem, pasteItem, deleteItem, line, selectAllItem };
    const Reference<IMenu> menu = createPopupMenu();
    menu->addItem(cutItem, "Cut", false);
    menu->addItem(copyItem, "Copy", false);
    menu->addItem(pasteItem, "Paste", false);
    menu->addItem(deleteItem, "Delete", false);
    menu->addSeparator(line);
    menu->addItem(selectAllItem, "Select All", false);
    // These act on the selection only, so they are greyed without one. Paste stays enabled,
    // because it needs just a position.
    for (unsigned item : {cutItem, copyItem, deleteItem}) menu->enableItem(item, !selection.empty());
    const unsigned chosen = menu->track(this, toScreen(point));
    if (!isRealized()) return true; // the field was destroyed while the menu was open
    switch (chosen) {
    case cutItem:
        cut();
        break;
    case copyItem:
        copy();
        break;
    case pasteItem:
        paste();
        break;
    case deleteItem:
        clear();
        break;
    case selectAllItem:
        setSelection(0, everything);
        break;
    }
    return true;
}
