#pragma once

#include "ui/table/columnlayout.h"
#include "ui/table/rowsources.h"

// The order that the sort keys give. For each sort key, rows that have no object in that column's source come
// first, whatever the direction. Rows that are equal by all sort keys are ordered by their row keys (the
// ids).
class RowSorter {
public:
    RowSorter(const RowSources& sources, const ColumnLayout& columns) : sources(sources), columns(columns) {}

    bool operator()(const Row* a, const Row* b) const; // whether a comes before b
    void sort(vector<Row*>& rows) const;

private:
    struct Entry;
    void sortFrom(const SortKey* key, Entry* begin, Entry* end) const;

    const RowSources& sources;
    const ColumnLayout& columns;
};
