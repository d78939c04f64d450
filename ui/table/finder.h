#pragma once

#include "ui/table/roworder.h"

// Looks for a text in the cells of a table, whatever the case. It remembers what it found for each text, so
// that a further letter goes on from there, and taking one back returns.
class Finder {
public:
    Finder(const RowSources& sources, const ColumnLayout& columns, const RowOrder& rows) // all outlive it
        : sources(sources), columns(columns), rows(rows) {}

    const string& getText() const { return text; } // in lower case

    // Both search the settled rows once around, and answer the row or noRow. Without an earlier match they
    // begin at the focus row; when there is none, or the match has gone, at the top row.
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
