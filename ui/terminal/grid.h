#pragma once

#include "base/vector.h"

// The characters of a terminal. Lines are as long as what was written on them: what is missing reads as
// blank.

struct CellAttr {
    enum Style { normal, bold, underline };
    static constexpr unsigned defaultBackground = 15;

    unsigned short style : 2 = normal;
    unsigned short bright : 1 = 0;
    unsigned short reverse : 1 = 0;
    unsigned short foreground : 4 = 0; // 0 to 7; 0 is also the default
    unsigned short background : 4 = defaultBackground;

    bool operator==(const CellAttr&) const = default;
};

struct TerminalCell {
    char16_t character = u' ';
    CellAttr attributes;

    bool operator==(const TerminalCell&) const = default;
};

using TerminalLine = vector<TerminalCell>;

// The lines that have scrolled away, then those of the screen.
class ScreenBuffer {
public:
    explicit ScreenBuffer(unsigned limit) : limit(limit) {}

    unsigned size() const { return lines.size() - erased; }
    const TerminalLine& operator[](unsigned index) const { return lines[erased + index]; }
    unsigned screenLines() const { return size() - history; }
    TerminalLine& screenLine(unsigned row) { return *at(row); }

    // The row, made when it isn't there yet, with at least so many cells.
    TerminalLine& ensure(unsigned row, unsigned cells);

    // All rows move up by one; the topmost goes to the history or, where that is full, makes the oldest line
    // go. Answers how many went.
    unsigned scrollUp(unsigned rows);
    void insertRow(unsigned row); // nothing when the screen doesn't reach that far down
    void removeRow(unsigned row);
    void removeRowsFrom(unsigned row) { lines.erase(at(row), lines.end()); }

    // Keeps the last rows where they are, as seen from the bottom. Answers by how many lines their indexes
    // have become smaller: less than 0 when rows came in at the top. Before the first line there is nothing
    // to keep: a new terminal begins at the top, whatever size it gets.
    int resize(unsigned oldRows, unsigned newRows);
    void clear();

    unsigned history = 0;
    const unsigned limit; // of lines with a history; 0 keeps none

private:
    TerminalLine* at(unsigned row) { return lines.begin() + erased + history + row; }
    // The topmost rows go to the history as far as there is room for it. Answers how many lines went for
    // good.
    unsigned drop(unsigned count, unsigned rows);

    vector<TerminalLine> lines;
    unsigned erased = 0; // lines at the front that are gone: moving all others up for each would take long
    TerminalLine spare;  // the memory of the line that went last, for the next one
};
