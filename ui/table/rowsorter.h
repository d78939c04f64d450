#pragma once

#include "ui/table/columnlayout.h"
#include "ui/table/rowsources.h"

// The order that the sort keys give. By each key, rows without an object in its column's source come first,
// whatever its direction; rows that are equal by all keys stand in the order of their own keys.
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
