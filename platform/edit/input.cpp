/*
 * Turns keys, characters, mouse and wheel into caret moves, edits and scrolling. Keys that move
 * the caret arrive in pressKey, while text and Ctrl shortcuts arrive as characters in type. A
 * mouse press begins either a selection or a use of the scroll bar, noted in selecting and
 * bar.pressed, and releaseMouse ends both along with the capture and the timer. The last mouse
 * point is stored so that the timer can repeat an action while the mouse rests.
 */
#include <algorithm>

#include "platform/edit/edit.h"

namespace {

constexpr UINT repeatTimer = 1;
// In milliseconds: a held scroll bar part waits 200 before its first repeat and 50 between later
// ones.
constexpr UINT repeatDelay = 200, repeatTime = 50;
constexpr int linesANotch = 3;

} // namespace

bool Edit::pressKey(int key) {
    const bool shift = isHeld(VK_SHIFT), control = isHeld(VK_CONTROL);
    const auto line = layout.line(caretLine());
    const int length = static_cast<int>(text().size());
    switch (key) {
    // Without Shift or Ctrl, a selection collapses to its near end instead of moving the caret a
    // step: with 3 to 7 selected, Left goes to 3 and Right to 7.
    case VK_LEFT:
        moveCaret(control                     ? wordBefore(caret)
                  : !shift && anchor != caret ? selectionStart()
                                              : before(caret),
                  shift);
        return true;
    case VK_RIGHT:
        moveCaret(control                     ? wordAfter(caret)
                  : !shift && anchor != caret ? selectionEnd()
                                              : after(caret),
                  shift);
        return true;
    case VK_UP:
        moveByLines(-1, shift);
        return true;
    case VK_DOWN:
        moveByLines(1, shift);
        return true;
    case VK_PRIOR:
        // A page is one line less than the visible rows, so that one line stays in view: 10 rows
        // move by 9. A control with a single row still moves by 1.
        moveByLines(-std::max(1, rows() - 1), shift);
        return true;
    case VK_NEXT:
        moveByLines(std::max(1, rows() - 1), shift);
        return true;
    case VK_HOME:
        moveCaret(control ? 0 : line.start, shift);
        return true;
    case VK_END:
        // The end of a wrapped line is the same position as the start of the next one. The flag
        // keeps the caret on the upper line; Ctrl+End goes to the end of the text and does not
        // need it.
        moveCaret(control ? length : line.end, shift, !control && line.wrapped);
        return true;
    case VK_INSERT:
        if (control)
            copy();
        else if (shift)
            paste();
        return true;
    case VK_DELETE:
        if (anchor == caret)
            erase(caret, control ? wordAfter(caret) : after(caret));
        else {
            // Shift+Delete cuts, so the copy must come before the text is gone.
            if (shift) copy();
            erase(selectionStart(), selectionEnd());
        }
        return true;
    default:
        return false;
    }
}

void Edit::type(char character) {
    // Ctrl with a letter arrives as the letter's number in the alphabet: A is 1, V is 22 (0x16), Z
    // is 26 (0x1A). Ctrl+Backspace arrives as 0x7F.
    constexpr char selectAll = 1, copied = 3, pasted = 0x16, cut = 0x18, undone = 0x1A, erasedWord = 0x7F;
    switch (character) {
    case selectAll:
        return select(0, static_cast<int>(text().size()));
    case copied:
        return copy();
    case pasted:
        return paste();
    case cut:
        copy();
        return erase(selectionStart(), selectionEnd());
    case undone:
        return undo();
    case VK_BACK:
    case erasedWord:
        if (anchor != caret) return erase(selectionStart(), selectionEnd());
        return erase(character == VK_BACK ? before(caret) : wordBefore(caret), caret);
    case '\r':
    case '\n': // Ctrl+Enter
        // Plain Enter needs ES_WANTRETURN, while Ctrl+Enter breaks the line in any multi-line
        // control.
        if (!isMultiLine() || (character == '\r' && !(style() & ES_WANTRETURN))) return;
        // Not passed as typed, so a line break is an undo step of its own and ends the run of
        // typed characters.
        return replaceSelection("\r\n");
    default:
        break;
    }
    // Compared as an unsigned byte, because with a signed char the characters from 0x80 up would
    // be negative and be dropped as control characters.
    if (static_cast<BYTE>(character) < ' ' && !(character == '\t' && isMultiLine())) return;
    replaceSelection({character}, true);
}

void Edit::pressMouse(POINT at, bool twice) {
    // Copied, since the member cannot be read once the object is destroyed.
    const HWND self = window;
    SetFocus(self);
    if (!IsWindow(self)) return; // the window that lost the focus may have destroyed this control
    mouse = at;
    bar.pressed = bar.partAt(at);
    SetCapture(window);
    if (bar.pressed != EditScrollBar::none) {
        // Dragging subtracts this from the mouse's y, so the thumb does not jump: grabbed at 35
        // with its top at 30, it gets the top 45 when the mouse is at 50.
        grabbed = at.y - bar.thumbPlace().top;
        InvalidateRect(window, &bar.place, false);
        // The first step happens at once, and the timer adds the repeats.
        useScrollBar();
        SetTimer(window, repeatTimer, repeatDelay, nullptr);
        return;
    }
    bool atLineEnd = false;
    const int position = positionAt(at, atLineEnd);
    if (twice) {
        // Goes one step past the position first, because a search backwards from the first
        // character of a word would find the word before it.
        const int start = wordBefore(after(position));
        select(start, wordAfter(start));
        return;
    }
    selecting = true;
    moveCaret(position, isHeld(VK_SHIFT), atLineEnd);
}

void Edit::moveMouse(POINT at) {
    mouse = at;
    const bool overBar = bar.partAt(at) != EditScrollBar::none || bar.pressed != EditScrollBar::none;
    SetCursor(LoadCursorA(nullptr, overBar && !selecting ? IDC_ARROW : IDC_IBEAM));
    if (bar.pressed == EditScrollBar::thumb) useScrollBar();
    if (!selecting) return;
    bool atLineEnd = false;
    const int position = positionAt(at, atLineEnd);
    if (position != caret) moveCaret(position, true, atLineEnd);
    const RECT area = textArea();
    // A mouse that rests outside the area sends no messages, so the timer calls moveMouse again
    // with the stored point.
    if (at.y < area.top || at.y >= area.bottom) SetTimer(window, repeatTimer, repeatTime, nullptr);
}

void Edit::releaseMouse() {
    KillTimer(window, repeatTimer);
    // This also runs when nothing was pressed, as from openMenu, and must not take the capture
    // from another window.
    if (GetCapture() == window) ReleaseCapture();
    selecting = false;
    if (bar.pressed != EditScrollBar::none) InvalidateRect(window, &bar.place, false);
    bar.pressed = EditScrollBar::none;
}

void Edit::repeat() {
    if (selecting) return moveMouse(mouse);
    // The thumb follows the mouse moves and needs no repeats.
    if (bar.pressed == EditScrollBar::none || bar.pressed == EditScrollBar::thumb) {
        KillTimer(window, repeatTimer);
        return;
    }
    // Setting the same timer again replaces the longer first delay.
    SetTimer(window, repeatTimer, repeatTime, nullptr);
    // Repeats pause while the mouse is off the pressed part. Paging thereby stops when the thumb
    // arrives under the mouse.
    if (bar.partAt(mouse) == bar.pressed) useScrollBar();
}

void Edit::useScrollBar() {
    switch (bar.pressed) {
    case EditScrollBar::lineUp:
        return scrollTo(first - 1);
    case EditScrollBar::lineDown:
        return scrollTo(first + 1);
    case EditScrollBar::pageUp:
        return scrollTo(first - rows());
    case EditScrollBar::pageDown:
        return scrollTo(first + rows());
    case EditScrollBar::thumb:
        return scrollTo(bar.firstAt(mouse.y - grabbed));
    case EditScrollBar::none:
        return;
    }
}

void Edit::turnWheel(WPARAM wParam, LPARAM lParam) {
    if (layout.count() <= rows()) {
        DefWindowProcA(window, WM_MOUSEWHEEL, wParam, lParam); // nothing to scroll: the parent gets it
        return;
    }
    // Fine wheel steps add up: a movement of 50 gives 150, which is one line of 120 with 30 kept;
    // the next 50 gives 180, one line with 60 kept. Forward movement is positive and scrolls up,
    // hence the subtraction below.
    wheelRest += static_cast<short>(HIWORD(wParam)) * linesANotch;
    const int lines = wheelRest / WHEEL_DELTA;
    wheelRest -= lines * WHEEL_DELTA;
    scrollTo(first - lines);
}

void Edit::openMenu(POINT at) {
    const HWND self = window; // this object may be destroyed while other windows handle messages
    releaseMouse();           // it may be selecting
    SetFocus(self);
    if (!IsWindow(self)) return;
    const bool selected = anchor != caret, hidden = measures.mask;
    // Cut and Copy are greyed for masked text because copy refuses it, while Delete stays usable.
    const struct {
        UINT command; // the message that the item sends to the control; 0: a separator
        const char* text;
        bool usable;
    } items[] = {{WM_UNDO, "Undo", !readOnly && !changes.empty()},
                 {0, nullptr, false},
                 {WM_CUT, "Cut", selected && !hidden && !readOnly},
                 {WM_COPY, "Copy", selected && !hidden},
                 {WM_PASTE, "Paste", !readOnly},
                 {WM_CLEAR, "Delete", selected && !readOnly},
                 {0, nullptr, false},
                 {EM_SETSEL, "Select All", !text().empty()}};
    const HMENU menu = CreatePopupMenu();
    for (const auto& item : items) {
        MENUITEMINFOA info{};
        info.fMask = MIIM_STATE | MIIM_ID | MIIM_TYPE;
        info.fType = item.command ? MFT_STRING : MFT_SEPARATOR;
        info.fState = item.usable ? MF_ENABLED : MF_GRAYED;
        info.wID = item.command;
        info.dwTypeData = item.text;
        info.cch = item.text ? static_cast<UINT>(std::string(item.text).size()) : 0;
        InsertMenuItemA(menu, static_cast<UINT>(GetMenuItemCount(menu)), true, &info);
    }
    ClientToScreen(self, &at);
    // Returns the chosen item's id, which is the message to send, or 0 when the menu is dismissed.
    const auto command = static_cast<UINT>(TrackPopupMenuEx(menu, TPM_RETURNCMD, at.x, at.y, self, nullptr));
    DestroyMenu(menu);
    // Sent to the handle rather than called on this object, which may be gone after the menu was
    // open. The pair 0 and -1 selects the whole text.
    if (command) SendMessageA(self, command, 0, command == EM_SETSEL ? -1 : 0);
}
