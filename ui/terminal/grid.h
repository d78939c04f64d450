#pragma once

#include "base/vector.h"

// The characters of a terminal. A line is only as long as the text written on it: cells beyond its end read
// as blank.

struct CellAttr {
    enum Style { normal, bold, underline };
    static constexpr unsigned defaultBackground = 15;

    unsigned short style : 2 = normal;
    unsigned short bright : 1 = 0;
    unsigned short reverse : 1 = 0;
    unsigned short foreground : 4 = 0; // 0 to 7; 0 is also the default colour
    unsigned short background : 4 = defaultBackground;
    // In the last cell of a line: its text was wrapped, and goes on in the next line.
    unsigned short wrapped : 1 = 0;

    bool operator==(const CellAttr&) const = default;
};

struct TerminalCell {
    char16_t character = u' ';
    CellAttr attributes;

    bool operator==(const TerminalCell&) const = default;
};

using TerminalLine = vector<TerminalCell>;

bool isBlank(const TerminalLine& line);

// The history (the lines that have scrolled off the top), followed by the lines of the screen.
class ScreenBuffer {
public:
    explicit ScreenBuffer(unsigned limit) : limit(limit) {}

    unsigned size() const { return lines.size() - erased; }
    const TerminalLine& operator[](unsigned index) const { return lines[erased + index]; }
    unsigned screenLines() const { return size() - history; }
    TerminalLine& screenLine(unsigned row) { return *at(row); }

    // Answers that row of the screen, after creating or lengthening it so that it has at least `cells` cells.
    TerminalLine& ensure(unsigned row, unsigned cells);

    // Moves all rows up by one. The topmost row joins the history; if the history is full, its oldest line is
    // discarded. Answers how many lines were discarded.
    unsigned scrollUp(unsigned rows);
    void insertRow(unsigned row); // does nothing if the rows above it don't exist yet
    void removeRow(unsigned row);
    // Notes whether the text of the line above that row goes on in it. A row that comes or goes ends that.
    void setWrapped(unsigned row, bool wrapped);
    void removeRowsFrom(unsigned row) { lines.erase(at(row), lines.end()); }

    // Changes the height of the screen, and moves the cursor's row along with the text. Rows come and go at
    // the top, so that the last rows keep their distance from the bottom; but a lower screen first loses the
    // empty rows below the cursor. The next resizing the other way brings back what this one has changed.
    // Answers by how much the indexes of the lines have decreased: a negative number when empty rows were
    // added at the top. An empty buffer gets no rows, so that a new terminal begins at the top whatever its
    // size.
    int resize(unsigned oldRows, unsigned newRows, int& cursor);
    void clear();

    unsigned history = 0; // how many lines lie above the screen
    const unsigned limit; // the most lines of history and screen together; 0: no history

private:
    TerminalLine* at(unsigned row) { return lines.begin() + erased + history + row; }
    // Moves the topmost `count` rows into the history, and discards the oldest lines if they don't all fit.
    // Answers how many lines were discarded.
    unsigned drop(unsigned count, unsigned rows);
    int raise(unsigned count, int& cursor);
    int lower(unsigned count, unsigned rows, int& cursor);
    unsigned countUsedRows(int cursor);

    vector<TerminalLine> lines;
    // Discarded lines that still lie at the front of `lines`: to erase each at once would be slow.
    unsigned erased = 0;
    // The empty rows that resizing has added above the text; if negative, those taken away below it.
    int padding = 0;
    TerminalLine spare; // the memory of the line last removed, reused for the next new line
};
