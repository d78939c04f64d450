/*
 * Changes the text for the user or the program, keeps the undo history and exchanges text with the
 * clipboard. An edit by the user runs through replaceSelection, which records it, then replace,
 * which alters the text, lays it out and repaints, and last tellChange. undo uses the same replace
 * but records nothing, while setText bypasses all three and starts with an empty history.
 */
#include <algorithm>

#include "platform/edit/edit.h"
#include "platform/exchange.h"

void Edit::tellChange() {
    const UINT id = findWindow(window)->id;
    // The low word carries the id and the high word the notification, so a longer id is cut to
    // keep it out of the code.
    SendMessageA(GetParent(window), WM_COMMAND, (id & 0xFFFF) | UINT(EN_CHANGE) << 16,
                 static_cast<LPARAM>(window));
}

void Edit::setText(const char* newText) {
    text() = newText ? newText : "";
    // The entries hold positions in the old text and would not fit the new one.
    changes.clear();
    anchor = caret = first = scrolledX = 0;
    caretAtLineEnd = typing = false;
    arrange();
}

// Paints again only the lines that look different now.
void Edit::replace(int from, int to, const std::string& with) {
    // A copy, because arranging rebuilds the vector and both versions are compared below.
    const std::vector<EditLayout::Line> old = layout.lines();
    const int shift = static_cast<int>(with.size()) - (to - from);
    text().replace(std::size_t(from), std::size_t(to - from), with);
    // textArea keeps its right side at 3 or more and its left at 2, so a multi-line width is at
    // least 1 and cannot become the 0 that turns wrapping off.
    layout.arrange(text(), measures, isMultiLine() ? textArea().right - textArea().left : 0);

    const int count = layout.count(), oldCount = static_cast<int>(old.size());
    // Equal bounds are not enough to skip a line: replacing "a" by "b" keeps them. The line must
    // also end before the change.
    int firstChanged = 0;
    while (firstChanged < std::min(count, oldCount) &&
           layout.line(firstChanged) == old[std::size_t(firstChanged)] &&
           layout.line(firstChanged).end < from)
        ++firstChanged;
    // Takes the larger count, so that rows which lost their text are cleared too.
    int lastChanged = std::max(count, oldCount) - 1;
    // Behind the change a line looks the same if both ends moved by shift: with 2 bytes replaced
    // by 5, old 10 to 13 must now be 13 to 16. This helps only while the count is equal, as
    // otherwise the lines below move to other rows.
    auto isSame = [&](int line) {
        const auto& before = old[std::size_t(line)];
        return before.start > to && layout.line(line) == EditLayout::Line{before.start + shift,
                                                                          before.end + shift, before.wrapped};
    };
    while (count == oldCount && lastChanged > firstChanged && isSame(lastChanged)) --lastChanged;
    invalidateLines(firstChanged, lastChanged);
    if (count != oldCount) InvalidateRect(window, &bar.place, false);

    anchor = caret = from + static_cast<int>(with.size());
    caretAtLineEnd = false;
    wantedX = -1;
    scrollTo(first); // the text may end earlier now
    showCaret();
}

void Edit::replaceSelection(const std::string& with, bool typed) {
    const int from = selectionStart(), to = selectionEnd();
    if (readOnly || (from == to && with.empty())) return;
    Change change{from, text().substr(std::size_t(from), std::size_t(to - from)), with};
    Change* last = changes.empty() ? nullptr : &changes.back();
    // A character joins when it directly follows the last insertion: "abc" inserted at 4 is
    // continued at 7. Typing over a selection starts a new entry.
    const bool joins = typed && typing && last && change.removed.empty() &&
                       from == last->at + static_cast<int>(last->inserted.size());
    if (joins)
        last->inserted += with;
    else
        changes.push_back(std::move(change));

    typing = typed;
    constexpr std::size_t kept = 200;
    if (changes.size() > kept) changes.erase(changes.begin());
    replace(from, to, with);
    tellChange();
}

void Edit::erase(int from, int to) {
    if (readOnly || from == to) return;
    select(from, to);
    replaceSelection("");
}

void Edit::undo() {
    if (readOnly || changes.empty()) return;
    const Change change = std::move(changes.back());
    changes.pop_back();
    select(change.at, change.at); // drops the old selection, so that its lines are repainted
    // If "ab" at 4 was replaced by "xyz", this puts "ab" back over 4 to 7 and leaves the caret at
    // 6, so the next line selects the restored 4 to 6.
    replace(change.at, change.at + static_cast<int>(change.inserted.size()), change.removed);
    select(change.at, caret);
    tellChange();
}

void Edit::copy() const {
    if (measures.mask || anchor == caret || !OpenClipboard(window)) return;
    const std::string selected =
        text().substr(std::size_t(selectionStart()), std::size_t(selectionEnd() - selectionStart()));
    const HGLOBAL block = GlobalAlloc(GMEM_MOVEABLE | GMEM_DDESHARE, selected.size() + 1);
    if (block && EmptyClipboard()) {
        selected.copy(static_cast<char*>(GlobalLock(block)), selected.size());
        GlobalUnlock(block);
        SetClipboardData(CF_TEXT, block);
    }
    CloseClipboard();
}

void Edit::paste() {
    if (readOnly || !OpenClipboard(window)) return;
    std::string pasted;
    if (const HGLOBAL block = GetClipboardData(CF_TEXT)) {
        const auto* bytes = static_cast<const char*>(GlobalLock(block));
        // The block can be larger than its text, so the text stops at the first null, or at the
        // block's end if there is none.
        pasted.assign(bytes, std::find(bytes, bytes + GlobalSize(block), '\0'));
        GlobalUnlock(block);
    }
    CloseClipboard();
    // A single line keeps what precedes the first line break: "one\r\ntwo" gives "one". Without a
    // break the search yields npos, and min leaves the size as it is.
    if (!isMultiLine()) pasted.resize(std::min(pasted.find_first_of("\r\n"), pasted.size()));
    if (!pasted.empty()) replaceSelection(pasted);
}
