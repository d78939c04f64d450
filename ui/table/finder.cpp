/*
 * Searches the rows for a text and keeps a history of matches, each with the text that led to it.
 * find goes back in that history to choose where to start, findNext starts behind the newest
 * match, and both leave the search itself to searchFrom, which adds what it finds.
 */
#include "ui/table/finder.h"

#include "base/characters.h"

static int orElse(int row, int other) { return row != noRow ? row : other; }

int Finder::find(const string& newText, int focusRow, int topRow) {
    text = toLowerCase(newText);
    for (Match* match = history.end(); match != history.begin();) {
        --match;
        // The newest match whose text begins the new one is the start. After "a" and "ab",
        // deleting the "b" drops the match for "ab" and searches from the row found for "a".
        if (!std::string_view(text).starts_with(match->text)) continue;
        history.erase(match + 1, history.end());
        return searchFrom(orElse(rows.indexOf(match->key), topRow));
    }
    return searchFrom(orElse(focusRow, topRow));
}

int Finder::findNext(int focusRow, int topRow) {
    if (history.empty()) return searchFrom(orElse(focusRow, topRow));
    const int last = rows.indexOf(history.back().key);
    return searchFrom(last != noRow ? last + 1 : topRow);
}

int Finder::searchFrom(int start) {
    if (rows.empty() || text.empty()) {
        history.clear();
        return noRow;
    }
    for (int step = 0; step < rows.size(); ++step) {
        // The start row is tested first. It may be one past the end: with 5 rows, start 5 looks at
        // rows 0 to 4.
        const Row& row = rows[(start + step) % rows.size()];
        if (!contains(row)) continue;
        history.push_back({text, row.key});
        return row.index;
    }
    return noRow;
}

// Searches only what the user can see: the visible columns (all columns in detail mode), and the comment,
// which is shown either in its column or on a line of its own.
bool Finder::contains(const Row& row) const {
    RowCells cells(sources, row);
    for (int index = 0; index < columns.size(); ++index) {
        const ColumnRecord& column = columns[index];
        if (!column.visible && !columns.isDetailMode() && index != columns.getCommentColumn()) continue;
        IObject* cell = cells.get(column);
        if (cell && toLowerCase(column.renderer->getText(cell)).find(text) != string::npos) return true;
    }
    return false;
}
