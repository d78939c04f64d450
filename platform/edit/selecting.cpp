/*
 * Changes the selection, which runs between anchor and caret, and finds the positions to which the
 * caret can step. The moves all end in select, which repaints the affected lines and resets the
 * line-end flag and the wanted column. So a caller that needs either of these must set it after
 * the call, as moveCaret and moveByLines do. The functions that step by character or word only
 * compute a position.
 */
#include <algorithm>
#include <cctype>

#include "platform/edit/edit.h"

void Edit::select(int newAnchor, int newCaret) {
    const bool sameAnchor = anchor == newAnchor; // then only the text between old and new caret changes
    // With a new anchor the range spans both selections: replacing 2 to 5 by 8 to 9 repaints 2 to
    // 9.
    const auto [from, to] =
        std::minmax({caret, newCaret, sameAnchor ? caret : anchor, sameAnchor ? caret : newAnchor});
    // While both the old and the new selection are empty, no highlighted text changes.
    if (anchor != caret || newAnchor != newCaret) invalidateLines(layout.lineOf(from), layout.lineOf(to));
    anchor = newAnchor;
    caret = newCaret;
    caretAtLineEnd = false;
    wantedX = -1;
    typing = false;
    placeCaret();
}

void Edit::moveCaret(int position, bool extend, bool atLineEnd) {
    select(extend ? anchor : position, position);
    caretAtLineEnd = atLineEnd;
    showCaret();
}

int Edit::caretLine() const {
    const int line = layout.lineOf(caret);
    // Where a line wraps, one position is both the end of a line and the start of the next. The
    // flag chooses the earlier line.
    return caretAtLineEnd && line > 0 && layout.line(line).start == caret ? line - 1 : line;
}

void Edit::moveByLines(int lines, bool extend) {
    const int x = wantedX >= 0 ? wantedX : xOf(caretLine(), caret);
    const int line = std::clamp(caretLine() + lines, 0, layout.count() - 1);
    const RECT area = textArea();
    bool atLineEnd = false;
    const int position = positionAt({area.left + x, area.top + (line - first) * lineHeight}, atLineEnd);
    moveCaret(position, extend, atLineEnd);
    // select has just reset this. Keeping the column lets the caret return to it after passing a
    // shorter line.
    wantedX = x;
}

int Edit::before(int position) const {
    if (position <= 0) return 0;
    const int line = layout.lineOf(position);
    const bool atBreak = line > 0 && layout.line(line).start == position;
    // A hard break is crossed as a whole: if a line ends at 3 and the next starts at 5, this gives
    // 3 for 5. A wrapped line has no break to skip.
    return atBreak && !layout.line(line - 1).wrapped ? layout.line(line - 1).end : position - 1;
}

int Edit::after(int position) const {
    const int length = static_cast<int>(text().size()), line = layout.lineOf(position);
    if (position >= length) return length;
    const bool atBreak = position == layout.line(line).end && !layout.line(line).wrapped;
    return atBreak ? layout.line(line + 1).start : position + 1;
}

// Without the cast, a negative char would be undefined behaviour in isspace.
static bool isSpace(char character) { return std::isspace(static_cast<BYTE>(character)); }

// The start of the word before the position. Only white space separates words.
int Edit::wordBefore(int position) const {
    const std::string& all = text();
    while (position > 0 && isSpace(all[std::size_t(position - 1)])) --position;
    while (position > 0 && !isSpace(all[std::size_t(position - 1)])) --position;
    return position;
}

// The start of the next word.
int Edit::wordAfter(int position) const {
    // In "ab cd", position 0 gives 3: first the rest of the word is skipped, then the space.
    const std::string& all = text();
    const int length = static_cast<int>(all.size());
    while (position < length && !isSpace(all[std::size_t(position)])) ++position;
    while (position < length && isSpace(all[std::size_t(position)])) ++position;
    return position;
}
