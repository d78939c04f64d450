/*
 * Packs the columns' widths, visibility and sort keys into a string of four-byte entries, and
 * applies such a string to a layout. Columns at their defaults are left out, and the others are
 * recognised by a hash of their name. Both directions walk the columns in the same order, which
 * restoring relies on.
 */
#include "ui/table/savedlayout.h"

#include <cstdint>

#include "base/log.h"
#include "ui/table/columnlayout.h"

namespace {

constexpr unsigned entrySize = 4, savedKeys = 4;
// Values that mean "not saved". They lie outside what is stored otherwise: visibility 0 or 1, rank
// 0 to 3, width up to 1022.
constexpr unsigned sameVisibility = 2, noRank = 7, sameWidth = 1023;

// One column. Its bits, from the lowest of the first byte: hash 16, visibility 2, rank 3, ascending 1,
// width 10.
struct Entry {
    unsigned hash = 0, visibility = sameVisibility, rank = noRank;
    bool ascending = false;
    unsigned width = sameWidth;

    bool saysNothing() const { return visibility == sameVisibility && rank == noRank && width == sameWidth; }

    void write(string& out) const {
        // Hash 0x1234, visible, rank 0, ascending and width 100 give 0x19211234, written as the
        // bytes 34 12 21 19.
        const std::uint32_t bits = hash | visibility << 16 | rank << 18 | ascending << 21 | width << 22;
        for (unsigned i = 0; i < entrySize; ++i) out += char(bits >> 8 * i);
    }
    static Entry read(const char* bytes) {
        std::uint32_t bits = 0;
        // Without the unsigned byte, a negative char would set all the higher bits.
        for (unsigned i = 0; i < entrySize; ++i) bits |= std::uint32_t(std::uint8_t(bytes[i])) << 8 * i;
        return {bits & 0xFFFF, bits >> 16 & 3, bits >> 18 & 7, bool(bits >> 21 & 1), bits >> 22};
    }
};

// Saved strings contain these hashes, so a different calculation would no longer find their
// columns. "ab" gives 97 * 2 ^ 98 = 160.
unsigned hashName(const string& name) {
    std::uint32_t hash = 0;
    for (unsigned char byte : name) hash = hash << 1 ^ byte;
    return (hash & 0xFFFF) ^ hash >> 16;
}

Entry describe(const ColumnLayout& columns, int index) {
    const ColumnRecord& column = columns[index];
    Entry entry{hashName(column.name)};
    // Stops at 1022, because 1023 stands for the default width.
    if (column.width != column.defaultWidth) entry.width = std::clamp<int>(column.width, 0, sameWidth - 1);
    if (index < firstDeclaredColumn) return entry;

    if (column.visible != column.defaultVisible) entry.visibility = column.visible;
    const vector<SortKey>& keys = columns.getSortKeys();
    for (unsigned rank = 0; rank < std::min(keys.size(), savedKeys); ++rank)
        if (keys[rank].column == index) {
            entry.rank = rank;
            entry.ascending = keys[rank].ascending;
        }
    return entry;
}

int findColumn(const ColumnLayout& columns, int from, unsigned hash) {
    for (int index = from; index < columns.size(); ++index)
        if (hashName(columns[index].name) == hash) return index;
    return noColumn;
}

} // namespace

// Columns that share a hash are all written, and told apart by their order.
string saveLayout(const ColumnLayout& columns) {
    string saved;
    for (int index = 0; index < columns.size(); ++index) {
        const Entry entry = describe(columns, index);
        const int first = findColumn(columns, 0, entry.hash);
        if (first != index)
            cout << "WARNING: column " << columns[index].name << " collides with " << columns[first].name
                 << endl;
        // If two columns share a hash and only the second has changed, a lone entry would be
        // applied to the first. So both are written.
        const bool collides = first != index || findColumn(columns, index + 1, entry.hash) != noColumn;
        if (collides || !entry.saysNothing()) entry.write(saved);
    }
    return saved;
}

void restoreLayout(ColumnLayout& columns, const string& saved) {
    vector<SortKey> keys(savedKeys, {noColumn, true});
    int next = 0;
    // An incomplete entry at the end is ignored: of 10 bytes, 8 are read.
    for (unsigned at = 0; at + entrySize <= saved.size(); at += entrySize) {
        const Entry entry = Entry::read(saved.begin() + at);
        const int index = findColumn(columns, next, entry.hash);
        // The column no longer exists. `next` stays, so later entries are still found.
        if (index == noColumn) continue;
        // Lets a second entry with the same hash find the second such column.
        next = index + 1;

        ColumnRecord& column = columns[index];
        if (entry.width != sameWidth) column.width = entry.width;
        // Also keeps the index within `keys`, as three bits can hold ranks up to 7.
        if (entry.rank < savedKeys && index >= firstDeclaredColumn)
            keys[entry.rank] = {index, entry.ascending};
        // The visibility of a built-in column isn't restored: the table's modes decide it.
        if (entry.visibility != sameVisibility && columns.isDeclared(index) && column.renderer)
            column.visible = entry.visibility != 0;
    }
    columns.setSortKeys(keys);
}
