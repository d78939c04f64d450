/*
 * Turns the mouse, the context menu and the keyboard into a selection, clipboard text and bytes
 * for the router. Mouse positions become cells in findCell; anchor and mouse keep them in the
 * order they were made, and select sorts them into start and end, which copying and painting use.
 * A key press goes through onKeyDown, which scrolls, pastes or sends an escape sequence, while
 * characters are sent from onChar. Since the selection is stored as line numbers, followText must
 * run whenever lines may have been renumbered.
 */
#include <algorithm>
#include <climits>

#include "platform/exchange.h"
#include "ui/terminal/view.h"
#include "wtk/exchange/clipboardtext.h"
#include "wtk/widget/imenu.h"

// Selecting

// A point above the first line gives the start of the text; a point below the last line gives its end.
Point TerminalView::findCell(const Point& point) {
    const Point offset = point - getTextArea().corner();
    // Integer division rounds towards zero, so offsets above the area are shifted first. With
    // cells 16 high, -1 becomes -16 and gives line -1; plain -1 / 16 would give 0, the first line
    // shown.
    const int line = scrollBar->getValue() + (offset.y < 0 ? offset.y - cell.y + 1 : offset.y) / cell.y;
    const int behind = getEnd() + getRows();
    if (line < 0) return {0, 0};
    if (line >= behind) return {0, behind};
    // The column isn't limited to the line's length: copy uses a column behind the text to tell
    // that the line end was selected too.
    return {std::max(int(offset.x), 0) / cell.x, line};
}

void TerminalView::select(const Point& from, const Point& to) {
    const bool forward = from.y != to.y ? from.y < to.y : from.x < to.x;
    start = forward ? from : to;
    end = forward ? to : from;
}

// Takes the two lines in either order and includes both; the parts that are scrolled out of sight
// are cut off by the intersection.
void TerminalView::invalidateLines(int from, int to) {
    const Rect area = getTextArea();
    const int first = std::min(from, to) - scrollBar->getValue();
    const int last = std::max(from, to) - scrollBar->getValue();
    const Rect lines(area.left, area.top + first * cell.y, area.right, area.top + (last + 1) * cell.y);
    invalidate(lines.intersect(area), false);
}

// Shifts the selection so that it stays on its text. Answers how many lines the text has moved up since the
// last call.
int TerminalView::followText() {
    // The unsigned difference stays right even if the counter has wrapped around between two
    // calls.
    const int moved = int(screen->getMovedUp() - std::exchange(movedUp, screen->getMovedUp()));
    for (Point* point : {&start, &end, &anchor, &mouse}) {
        point->y -= moved;
        // The point's line has been discarded. A selection that is partly gone now begins at the
        // oldest text, and one that is wholly gone becomes empty, as both its ends land here.
        if (point->y < 0) *point = {0, 0};
    }
    return moved;
}

bool TerminalView::onLButtonDown(int, const Point& point) {
    selecting = true;
    captureCursor();
    // Must come before the points are overwritten: anchor and mouse still span the old selection,
    // which has to be painted away.
    if (!(start == end)) invalidateLines(anchor.y, mouse.y);
    start = end = anchor = mouse = findCell(point);
    requestFocus(); // last: the window that loses the focus may close the terminal
    return true;
}

bool TerminalView::onMouseMove(int keys, const Point& point) {
    if (!selecting || !(keys & MK_LBUTTON)) return false;
    const Point reached = findCell(point);
    if (reached == mouse) return true;
    // Only the lines between the old and the new position can change their look; the rest of the
    // selection stays as it was.
    invalidateLines(mouse.y, reached.y);
    mouse = reached;
    select(anchor, mouse);
    return true;
}

bool TerminalView::onLButtonUp(int, const Point&) {
    selecting = false;
    releaseCursor();
    return true;
}

// The clipboard

bool TerminalView::onRButtonUp(int, const Point& point) {
    const Rect area = getBounds();
    if (!area.includes(point)) return false;
    // The ids begin at 1, and a result that matches none of the cases below does nothing.
    enum : unsigned { copyItem = 1, copyScreenItem, copyAllItem, separator, pasteItem };
    const Reference<IMenu> menu = createPopupMenu();
    menu->addItem(copyItem, "Copy", false);
    menu->addItem(copyScreenItem, "Copy Screen", false);
    menu->addItem(copyAllItem, "Copy All", false);
    menu->addSeparator(separator);
    menu->addItem(pasteItem, "Paste", false);
    menu->enableItem(pasteItem, IsClipboardFormatAvailable(CF_TEXT));

    const Reference<IWindow> kept = this; // the router may close the terminal meanwhile
    const unsigned chosen = menu->track(this, toScreen(point));
    if (!isRealized()) return true;
    switch (chosen) {
    case copyItem:
        copy(start, end);
        break;
    case copyScreenItem:
        // Taking one cell off the lower right corner keeps the end on the last line shown. With 24
        // rows of 16 pixels, 368 / 16 is row 23, where 384 would already be the row below.
        copy(findCell(area.corner()), findCell(Point(area.right, area.bottom) - cell));
        break;
    case copyAllItem:
        // The end is exclusive, so column 0 behind the last line takes in all of the last line.
        copy({0, 0}, {0, getEnd() + getRows()});
        break;
    case pasteItem:
        paste();
        break;
    }
    return true;
}

// The line-drawing characters and signs of the special character set become similar plain characters.
static char toByte(char16_t character) {
    switch (character) {
    case u'─':
        return '-';
    case u'│':
        return '|';
    case u'≤':
        return '<';
    case u'≥':
        return '>';
    }
    // This range holds the corners, the tees and the crossing; the two straight lines lie before
    // it and were handled above.
    if (character >= u'┌' && character <= u'┼') return '+';
    return character < 0x100 ? char(character) : '*';
}

void TerminalView::copy(const Point& from, const Point& to) {
    string text;
    for (int number = from.y; number <= to.y; ++number) {
        const TerminalLine& line = screen->getLine(number);
        const int length = int(line.size());
        const int first = number == from.y ? from.x : 0;
        const int last = number == to.y ? std::min(to.x, length) : length;
        for (int column = first; column < last; ++column) text += toByte(line[column].character);
        // The flag on the last cell says that the text runs on in the next row, so the row break
        // isn't copied as a line end. The length is tested first because an empty line has no last
        // cell.
        const bool wrapped = length && line.back().attributes.wrapped;
        // A line end belongs to the copy only if the selection passes over it. For a last line of
        // 5 characters, an end at column 5 adds none and one at column 6 does; a selection that
        // starts at column 7 of that line leaves its line end out. An empty selection gives an
        // empty text.
        if (!wrapped && first <= length && (number != to.y || to.x > length)) text += "\r\n";
    }
    copyText(this, text);
}

// Each line end is sent as a single carriage return, which is Enter. The line feed of a CR LF would count as
// a second Enter, and answer the router's next question.
void TerminalView::paste() {
    string text;
    if (!pasteText(this, text)) return;
    // Rewrites the text in place: at most one byte is written for each byte read, so next never
    // overtakes the reading. "a\r\nb\n" becomes "a\rb\r".
    char* next = text.begin();
    char previous = 0;
    for (const char character : text) {
        if (character != '\n' || previous != '\r') *next++ = character == '\n' ? '\r' : character;
        previous = character;
    }
    text.resize(next - text.begin());
    screen->send(text);
}

// Keys

void TerminalView::resumeFollowing() {
    paused = false;
    showEnd();
}

bool TerminalView::scrollWithKey(int key) {
    const struct {
        int key, lines;
    } ways[] = {{VK_UP, -1},          {VK_DOWN, 1},         {VK_PRIOR, -getRows()},
                {VK_NEXT, getRows()}, {VK_HOME, -getEnd()}, {VK_END, getEnd()}};
    for (const auto& way : ways) {
        if (way.key != key) continue;
        paused = true;
        scrollBy(way.lines);
        return true;
    }
    return false;
}

// Answers null for a key without a sequence. Cursor key mode changes only the arrow keys, as the
// other entries have no second form. The function key table is indexed by distance from VK_F1, so
// it needs one entry, in order, for each key up to F10.
static const char* getSequence(int key, bool cursorKeyMode) {
    static constexpr struct {
        int key;
        const char *usual, *inCursorKeyMode;
    } keys[] = {
        {VK_UP, "\033[A", "\033OA"},   {VK_DOWN, "\033[B", "\033OB"},  {VK_RIGHT, "\033[C", "\033OC"},
        {VK_LEFT, "\033[D", "\033OD"}, {VK_HOME, "\033[1~", nullptr},  {VK_DELETE, "\033[3~", nullptr},
        {VK_END, "\033[4~", nullptr},  {VK_PRIOR, "\033[5~", nullptr}, {VK_NEXT, "\033[6~", nullptr}};
    static constexpr const char* functionKeys[] = {"\033OP",   "\033OQ", "\033OR", "\033OS", "\033Ot",
                                                   "\033[17~", "\033Ov", "\033Ol", "\033Ow", "\033Ox"};
    if (key >= VK_F1 && key <= VK_F10) return functionKeys[key - VK_F1];
    for (const auto& known : keys)
        if (known.key == key)
            return cursorKeyMode && known.inCursorKeyMode ? known.inCursorKeyMode : known.usual;
    return nullptr;
}

bool TerminalView::onKeyDown(int key, int) {
    // Modifier keys alone leave the view where the user has scrolled it.
    if (isModifier(key)) return false;
    if (isHeld(VK_MENU)) return false; // keys with Alt belong to the window
    // Must be tried before resumeFollowing, which would jump back to the end and undo the
    // scrolling.
    if (isHeld(VK_SHIFT) && scrollWithKey(key)) return true;
    if (isHeld(VK_SHIFT) && key == VK_INSERT) {
        paste();
        return true;
    }
    resumeFollowing();
    const char* sequence = getSequence(key, screen->hasCursorKeyMode());
    if (sequence) screen->send(sequence);
    // False for a key without a sequence leaves it to the usual handling, through which letters
    // arrive at onChar.
    return sequence;
}

bool TerminalView::onChar(char character, int flags) {
    resumeFollowing();
    if (flags >= 0) screen->send(string(1, character)); // negative flags: the key was released
    return true;
}

// Without DLGC_WANTALLKEYS, dialog handling would use Enter and Escape for its buttons and Tab to
// move the focus. Only a key press is examined; a null or other message gets the usual answer.
int TerminalView::getDialogCode(const MSG* message) {
    constexpr int usual = DLGC_WANTARROWS | DLGC_WANTCHARS;
    if (!message || message->message != WM_KEYDOWN) return usual;
    switch (message->wParam) {
    case VK_ESCAPE:
    case VK_RETURN:
        return usual | DLGC_WANTALLKEYS;
    case VK_TAB:
    case VK_F4:
    case VK_F6:
        return isHeld(VK_CONTROL) ? usual : usual | DLGC_WANTALLKEYS; // with Ctrl: desktop shortcuts
    }
    return usual;
}

bool isForTerminal(const MSG& message) {
    // The cast gives null when the focus is nowhere or in another kind of window, and then the key
    // isn't claimed.
    auto* terminal = dynamic_cast<TerminalView*>(IWindow::getFocusWindow());
    return terminal && terminal->getDialogCode(&message) & DLGC_WANTALLKEYS;
}
