/*
 * Carries out what the interpreter has read: writing, scrolling, erasing, resizing and moving the
 * cursor. It works on `current`, which is either the main or the alternate buffer, while cursor,
 * modes and scrolling region are shared by both. Changed cells are marked with `touch` for the
 * caller of `feed`, and `movedUp` adds up how far the indexes of lines have shifted. After the
 * last column is written the cursor stays on it, and `wrapPending` postpones the new line until
 * another character comes.
 */
#include "ui/terminal/screen.h"

#include <algorithm>

#include "base/listeners.h"

const TerminalLine& TerminalScreen::getLine(int index) const {
    static const TerminalLine empty;
    // Rows that have not been written yet are asked for too, and read as empty.
    return index >= 0 && unsigned(index) < getLineCount() ? (*current)[index] : empty;
}

void TerminalScreen::send(const string& bytes) { tell(outputListener, new TerminalDataEvent(bytes)); }

// Size

void TerminalScreen::setRows(int count) {
    count = std::max(count, 1);
    if (count == rows) return;
    // Both buffers follow the height, but only the current one moves the real cursor and shifts
    // the indexes that are in use.
    for (ScreenBuffer* buffer : {&main, &alternate}) {
        int none = 0;
        const int moved = buffer->resize(rows, count, buffer == current ? cursor.y : none);
        if (buffer == current) movedUp += moved;
    }
    // An empty buffer leaves the cursor alone when resized, so it may still lie below the new last
    // row.
    cursor.y = std::clamp(cursor.y, 0, count - 1);
    rows = count;
    scrollTop = 0;
    scrollBottom = rows - 1;
}

// A wrapped line that loses its end still goes on in the next.
static void cut(TerminalLine& line, unsigned length) {
    if (line.size() <= length) return;
    // Read before the cut, which removes the cell that holds it. The length must be at least 1, so
    // that there is a last cell to take it over.
    const bool wrapped = line.back().attributes.wrapped;
    line.resize(length);
    line.back().attributes.wrapped = wrapped;
}

void TerminalScreen::setColumns(int count) {
    count = std::max(count, 1);
    if (count == columns) return;
    // Lines in the history keep their full length.
    for (unsigned row = 0; row < current->screenLines(); ++row) cut(current->screenLine(row), count);
    cursor.x = std::min(cursor.x, count - 1);
    columns = count;
}

// Writing

char16_t TerminalScreen::glyph(unsigned char byte) const {
    static const char16_t graphics[] =
        u"\u2666\u2592HFCL\u00B0\u00B1NV\u2518\u2510\u250C\u2514\u253C\u00AF"
        u"\u00AF\u2500__\u251C\u2524\u2534\u252C\u2502\u2264\u2265\u00B6\u2260\u00A3\u2219 ";
    if (byte >= 0x80) return u' ';
    // The table begins at 0x60: q, 0x71, is entry 17, a horizontal line.
    return byte >= 0x60 && cursor.graphics[characterSet] ? graphics[byte - 0x60] : byte;
}

void TerminalScreen::print(const unsigned char* from, const unsigned char* to) {
    while (from < to) {
        if (wrapPending) wrap();
        if (insertMode) {
            insertCells(1, {glyph(*from++), cursor.attributes});
            ++cursor.x;
        } else {
            // With 80 columns and the cursor in column 75, 12 characters are written as 5, then a
            // wrap, then 7.
            const int count = std::min<long>(to - from, columns - cursor.x);
            TerminalLine& line = current->ensure(cursor.y, cursor.x + count);
            touch(cursor.x, cursor.y, cursor.x + count, cursor.y + 1);
            for (TerminalCell* cell = line.begin() + cursor.x; cell < line.begin() + cursor.x + count; ++cell)
                *cell = {glyph(*from++), cursor.attributes};
            cursor.x += count;
        }
        if (cursor.x == columns) {
            // Without automatic wrapping, further characters overwrite the last column.
            wrapPending = autoWrap;
            cursor.x = columns - 1;
        }
    }
}

void TerminalScreen::wrap() {
    // Below the scrolling region, the last row is written over instead.
    const bool moves = cursor.y == scrollBottom || cursor.y < rows - 1;
    cursor.x = 0;
    wrapPending = false;
    index();
    // Comes after `index`, since scrolling inserts a row and thereby clears this mark, and since
    // the cursor must already be in the new row.
    if (moves) current->setWrapped(cursor.y, true);
}

void TerminalScreen::insertCells(int count, TerminalCell cell) {
    touch(cursor.x, cursor.y, columns, cursor.y + 1);
    TerminalLine& line = current->ensure(cursor.y, cursor.x);
    line.insert(line.begin() + cursor.x, std::min(count, columns - cursor.x), cell);
    // Cells pushed over the right edge are lost.
    cut(line, columns);
}

// Scrolling

void TerminalScreen::index() {
    if (cursor.y != scrollBottom) {
        cursor.y = std::min(cursor.y + 1, rows - 1);
        return;
    }
    if (scrollTop == 0) {
        touchAll();
        movedUp += current->scrollUp(rows);
        // Scrolling has also moved up the rows below the region, and the new row pushes them back.
        // If the region ends at row 19, row 20 goes to 19 and returns to 20.
        current->insertRow(scrollBottom);
    } else {
        deleteLines(scrollTop, 1);
    }
    changed = true;
}

void TerminalScreen::reverseIndex() {
    if (cursor.y != scrollTop) {
        cursor.y = std::max(cursor.y - 1, 0);
        return;
    }
    insertLines(scrollTop, 1);
}

void TerminalScreen::insertLines(int row, int count) {
    touchRows(row, scrollBottom);
    for (count = std::min(count, scrollBottom + 1 - row); count > 0; --count) {
        // Removing a row before inserting one keeps the rows below the region in place. In a
        // region from 2 to 5, inserting 9 lines at row 3 is cut to 3 rounds.
        current->removeRow(scrollBottom);
        current->insertRow(row);
    }
}

void TerminalScreen::deleteLines(int row, int count) {
    touchRows(row, scrollBottom);
    for (count = std::min(count, scrollBottom + 1 - row); count > 0; --count) {
        current->removeRow(row);
        current->insertRow(scrollBottom);
    }
}

void TerminalScreen::setRegion(int top, int bottom) {
    if (bottom < 0) bottom = rows - 1;
    bottom = std::min(bottom, rows - 1);
    // A region whose top lies below its bottom is ignored, and the old one stays.
    if (top > bottom) return;
    scrollTop = top;
    scrollBottom = bottom;
    goTo(0, 0);
}

// Erasing

void TerminalScreen::eraseDisplay(int mode) {
    // The cell under the cursor must exist, because the modes below cut the line there or fill up
    // to it.
    TerminalLine& line = current->ensure(cursor.y, cursor.x + 1);
    if (mode == 0) {
        touchRows(cursor.y, rows - 1);
        // Unlike an erased line, which pagers and shells write anew, this ends a wrapped text.
        if (cursor.x == 0) current->setWrapped(cursor.y, false);
        line.resize(cursor.x);
        current->removeRowsFrom(cursor.y + 1);
    } else if (mode == 1) {
        touchRows(0, cursor.y);
        // Emptied and not removed, as the rows below would move up.
        for (int row = 0; row < cursor.y; ++row) current->screenLine(row).clear();
        std::fill_n(line.begin(), cursor.x + 1, TerminalCell());
    } else if (mode == 2) {
        touchAll();
        current->setWrapped(0, false);
        current->removeRowsFrom(0);
    }
    wrapPending = false;
}

void TerminalScreen::eraseLine(int mode) {
    TerminalLine& line = current->ensure(cursor.y, cursor.x + 1);
    if (mode == 0) {
        touch(cursor.x, cursor.y, columns, cursor.y + 1);
        line.resize(cursor.x);
    } else if (mode == 1) {
        touch(0, cursor.y, cursor.x + 1, cursor.y + 1);
        std::fill_n(line.begin(), cursor.x + 1, TerminalCell());
    } else if (mode == 2) {
        touchRows(cursor.y, cursor.y);
        line.clear();
    }
    wrapPending = false;
}

void TerminalScreen::deleteCharacters(int count) {
    touch(cursor.x, cursor.y, columns, cursor.y + 1);
    TerminalLine& line = current->ensure(cursor.y, cursor.x + 1);
    const unsigned rest = line.size() - cursor.x;
    const unsigned removed = std::min(unsigned(count), rest);
    // Cleared before blanks are appended, since they copy the attributes of this cell.
    line.back().attributes.wrapped = 0; // the last column becomes blank
    // What follows the last cell is blank, in that cell's colours.
    if (removed == rest) line.insert(line.end(), removed, {u' ', line.back().attributes});
    // With 10 cells, the cursor in column 7 and a count of 5, 3 blanks have been appended and 3
    // cells go, so the length stays 10. A count of 2 shortens the line to 8.
    line.erase(line.begin() + cursor.x, line.begin() + cursor.x + removed);
    wrapPending = false;
}

void TerminalScreen::alignmentTest() {
    touchAll();
    current->removeRowsFrom(0);
    // The lines are new and empty here, so lengthening them fills every column.
    for (int row = 0; row < rows; ++row) current->ensure(row, 0).resize(columns, {u'E', {}});
}

void TerminalScreen::reset() {
    cursor = {};
    main.clear();
    alternate.clear();
    touchAll();
    changed = true;
}

void TerminalScreen::switchTo(ScreenBuffer& buffer) {
    current = &buffer;
    touchAll();
    changed = true;
}

// The cursor

void TerminalScreen::moveTo(int x, int y) {
    cursor.x = std::clamp(x, 0, columns - 1);
    cursor.y = std::clamp(y, 0, rows - 1);
}

void TerminalScreen::goTo(int x, int y) {
    // In a region from 5 to 9, row 7 is limited to 4 and becomes row 9 of the screen.
    moveTo(x, cursor.inRegion ? std::clamp(y, 0, scrollBottom - scrollTop) + scrollTop : y);
    wrapPending = false;
}

bool TerminalScreen::isTabStop(int column) const {
    return unsigned(column) < tabStops.size() ? tabStops[column] : column % 8 == 0;
}

void TerminalScreen::setTabStop(bool set) {
    // The defaults up to the cursor are written down first, so they survive. With no list and the
    // cursor in column 10, columns 0 and 8 stay stops and 10 is changed.
    for (int column = int(tabStops.size()); column <= cursor.x; ++column)
        tabStops.push_back(isTabStop(column));
    tabStops[cursor.x] = set;
}

void TerminalScreen::restoreCursor() {
    cursor = saved;
    // The screen may have become smaller since the position was saved.
    moveTo(cursor.x, cursor.y);
    wrapPending = false;
}
