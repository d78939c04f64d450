#pragma once

#include "ui/table/roworder.h"

// Looks for a text in the cells of a table, ignoring case. It remembers the row that it found for each text,
// so that typing another letter searches on from that row, and deleting a letter returns to the earlier
// match.
class Finder {
public:
    Finder(const RowSources& sources, const ColumnLayout& columns, const RowOrder& rows) // all outlive it
        : sources(sources), columns(columns), rows(rows) {}

    const string& getText() const { return text; } // in lower case

    // Both search all settled rows, wrapping round at the end, and answer the row or noRow. Without an
    // earlier match they begin at the focus row. If there is no focus row, or the earlier match's row has
    // gone, they begin at the top row.
    int find(const string& newText, int focusRow, int topRow);
    int findNext(int focusRow, int topRow);

private:
    struct Match {
        string text;
        unsigned key;
    };

    int searchFrom(int start);
    bool contains(const Row& row) const;

    const RowSources& sources;
    const ColumnLayout& columns;
    const RowOrder& rows;
    string text;
    vector<Match> history;
};
