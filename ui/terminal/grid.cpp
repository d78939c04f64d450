/*
 * Keeps the lines of a terminal in one array: discarded ones, then the history, then the screen. A
 * row scrolls into the history by a change of the counters, without being copied. Rows that were
 * never written don't exist, so `ensure` has to come before `screenLine` for a row that may be
 * missing.
 */
#include "ui/terminal/grid.h"

#include <algorithm>

static constexpr unsigned mostErased = 1000;

// Colours count as well: a space on a coloured background is not blank, but a line without cells
// is.
bool isBlank(const TerminalLine& line) {
    return std::ranges::all_of(line, [](const TerminalCell& cell) { return cell == TerminalCell(); });
}

TerminalLine& ScreenBuffer::ensure(unsigned row, unsigned cells) {
    if (row >= screenLines()) lines.resize(erased + history + row + 1);
    TerminalLine& line = screenLine(row);
    if (line.size() < cells) {
        line.reserve(std::max(cells, 80u));
        line.resize(cells);
    }
    return line;
}

unsigned ScreenBuffer::drop(unsigned count, unsigned rows) {
    // The limit includes the height of the screen. With a limit of 100, 24 rows and 75 lines of
    // history there is room for 1, so dropping 3 rows keeps 1 and discards the 2 oldest lines.
    const unsigned room = limit > history + rows ? limit - history - rows : 0;
    const unsigned kept = std::min(count, room);
    history += kept;
    const unsigned gone = std::min(count - kept, screenLines());
    if (gone == 0) return 0;
    spare.swap(lines[erased]);
    erased += gone;
    if (erased > mostErased) lines.erase(lines.begin(), lines.begin() + std::exchange(erased, 0));
    return gone;
}

unsigned ScreenBuffer::scrollUp(unsigned rows) {
    padding = 0;
    return drop(std::min(1u, screenLines()), rows);
}

void ScreenBuffer::setWrapped(unsigned row, bool wrapped) {
    // `row` may be one past the last row, as only the line above it is changed. For row 0 that is
    // the newest line of the history.
    if (history + row == 0 || row > screenLines()) return;
    if (TerminalLine& above = *(at(row) - 1); !above.empty()) above.back().attributes.wrapped = wrapped;
}

void ScreenBuffer::insertRow(unsigned row) {
    if (row > screenLines()) return;
    setWrapped(row, false);
    lines.insert(at(row), 1, TerminalLine());
    // Emptied before the swap, or the old text would appear in the new row.
    spare.clear();
    spare.swap(screenLine(row));
}

void ScreenBuffer::removeRow(unsigned row) {
    if (row >= screenLines()) return;
    setWrapped(row, false);
    spare.swap(screenLine(row));
    lines.erase(at(row));
}

// The height

int ScreenBuffer::resize(unsigned oldRows, unsigned newRows, int& cursor) {
    if (size() == 0) return 0;
    return newRows < oldRows ? lower(oldRows - newRows, newRows, cursor) : raise(newRows - oldRows, cursor);
}

int ScreenBuffer::raise(unsigned count, int& cursor) {
    // With a padding of -3 and one line of history, 5 more rows are 3 below, 1 from the history
    // and 1 added: the cursor moves down by 2 and the padding becomes 1.
    const unsigned below = std::min(count, unsigned(std::max(-padding, 0)));
    const unsigned back = std::min(history, count - below), added = count - below - back;
    history -= back;
    lines.insert(at(0), added, TerminalLine());
    padding += int(below + added);
    cursor += int(back + added);
    return -int(added);
}

// Down to the last text or the cursor, whichever is lower.
unsigned ScreenBuffer::countUsedRows(int cursor) {
    unsigned used = screenLines();
    while (used > 0 && isBlank(screenLine(used - 1))) --used;
    return std::max(used, unsigned(cursor) + 1);
}

// Takes away what `raise` has added above the text, then the empty rows at the bottom, and then the top rows.
int ScreenBuffer::lower(unsigned count, unsigned rows, int& cursor) {
    const int most = std::min({int(count), padding, cursor, int(screenLines())});
    int above = 0;
    while (above < most && isBlank(screenLine(above))) ++above;
    lines.erase(at(0), at(above));
    cursor -= above;
    count -= above;

    // From 24 to 20 rows with the cursor in row 21 and no padding, 22 rows are used: 2 go at the
    // bottom and 2 at the top.
    const unsigned used = countUsedRows(cursor), below = std::min(count, rows + count - used);
    count -= below;
    if (screenLines() > rows + count) removeRowsFrom(rows + count);
    padding -= above + int(below);

    cursor -= int(count);
    return above + int(drop(std::min(count, screenLines()), rows));
}

void ScreenBuffer::clear() {
    lines.clear();
    history = erased = 0;
    padding = 0;
}
