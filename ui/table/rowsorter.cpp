/*
 * Orders rows in two ways that must agree: the call operator compares two rows, and `sort` handles
 * a whole list key by key. `RowOrder::mergeChanged` sorts the moving rows with one and searches
 * their places with the other, so a rule changed in one has to change in the other.
 */
#include "ui/table/rowsorter.h"

#include "base/sort.h"

// The cell and prefix belong to the sort key in hand; each deeper level of `sortFrom` overwrites
// them.
struct RowSorter::Entry {
    IObject* cell; // in the column that is being sorted by
    SortPrefix prefix;
    Row* row;

    const void* getCompared() const { return prefix.isKnown() ? static_cast<const void*>(this) : cell; }
};

bool RowSorter::operator()(const Row* a, const Row* b) const {
    for (const SortKey& key : columns.getSortKeys()) {
        const ColumnRecord& column = columns[key.column];
        IObject *cellOfA = sources.getCell(column, *a), *cellOfB = sources.getCell(column, *b);
        // Decided before the direction is looked at, so a missing object comes first in descending
        // order too.
        if (!cellOfA != !cellOfB) return !cellOfA;
        if (!cellOfA) continue;
        if (column.renderer->less(cellOfA, cellOfB)) return key.ascending;
        if (column.renderer->less(cellOfB, cellOfA)) return !key.ascending;
    }
    // Distinct row keys leave no ties, so a search has exactly one right place for a row.
    return a->key < b->key;
}

void RowSorter::sort(vector<Row*>& rows) const {
    vector<Entry> entries(rows.size());
    for (unsigned i = 0; i < rows.size(); ++i) entries[i].row = rows[i];
    sortFrom(columns.getSortKeys().begin(), entries.begin(), entries.end());
    for (unsigned i = 0; i < rows.size(); ++i) rows[i] = entries[i].row;
}

// Sorts by one key, and then sorts each run of equal rows by the following keys. This way a comparison calls
// at most one renderer once, and a further source is asked only once for each row.
void RowSorter::sortFrom(const SortKey* key, Entry* begin, Entry* end) const {
    if (end - begin < 2) return;
    if (key == columns.getSortKeys().end()) {
        std::sort(begin, end, [](const Entry& a, const Entry& b) { return a.row->key < b.row->key; });
        return;
    }

    const ColumnRecord& column = columns[key->column];
    for (Entry* entry = begin; entry != end; ++entry) entry->cell = sources.getCell(column, *entry->row);
    // Rows without an object are equal by this key and go straight on to the next one. They must
    // be split off before prefixes are asked for, which needs an object.
    Entry* run = std::partition(begin, end, [](const Entry& entry) { return !entry.cell; });
    sortFrom(key + 1, begin, run);
    for (Entry* entry = run; entry != end; ++entry) {
        announceRow(entry, end);
        entry->prefix = column.renderer->getSortPrefix(entry->cell);
    }

    const auto less = [renderer = column.renderer.get()](const Entry& a, const Entry& b) {
        return a.prefix.decidesAgainst(b.prefix) ? a.prefix < b.prefix : renderer->less(a.cell, b.cell);
    };
    // Descending order swaps the arguments. Negating the result would put equal entries before
    // each other, which `std::sort` and its like don't allow.
    const auto before = [less, ascending = key->ascending](const Entry& a, const Entry& b) {
        return ascending ? less(a, b) : less(b, a);
    };
    sortRows(run, end, before);
    while (run != end) {
        Entry* next = run + 1;
        // In sorted entries, not being before the next one means being equal: 3, 3, 5 gives the
        // runs 3, 3 and 5.
        for (; next != end && !before(next[-1], *next); ++next) {
        }
        announceRow(next, end);
        // Overwrites cells and prefixes of this run only, after its end has been found; the next
        // run is still intact.
        sortFrom(key + 1, run, next);
        run = next;
    }
}
