#include "ui/terminal/grid.h"

#include <algorithm>

static constexpr unsigned mostErased = 1000;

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

unsigned ScreenBuffer::scrollUp(unsigned rows) { return drop(std::min(1u, screenLines()), rows); }

void ScreenBuffer::insertRow(unsigned row) {
    if (row > screenLines()) return;
    lines.insert(at(row), 1, TerminalLine());
    spare.clear();
    spare.swap(screenLine(row));
}

void ScreenBuffer::removeRow(unsigned row) {
    if (row >= screenLines()) return;
    spare.swap(screenLine(row));
    lines.erase(at(row));
}

int ScreenBuffer::resize(unsigned oldRows, unsigned newRows) {
    if (newRows < oldRows) return int(drop(std::min(oldRows - newRows, screenLines()), newRows));
    if (size() == 0) return 0;
    const unsigned added = newRows - oldRows;
    const unsigned back = std::min(history, added);
    history -= back;
    lines.insert(at(0), added - back, TerminalLine());
    return int(back) - int(added);
}

void ScreenBuffer::clear() {
    lines.clear();
    history = erased = 0;
}
