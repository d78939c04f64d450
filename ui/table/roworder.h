#pragma once

#include <unordered_map>

#include "ui/table/rowfilter.h"
#include "ui/table/rowsorter.h"

// A table's rows from top to bottom, with their heights and category bands.
//
// A reported change is only noted, which costs next to nothing; `settle` applies all noted changes at once.
// Until then, every operation on indexes and pixels answers as it did after the last `settle`, and removed
// rows are still there with their objects.
class RowOrder {
public:
    RowOrder(const RowSources& sources, const ColumnLayout& columns) // both outlive it
        : sources(sources), columns(columns), sorter(sources, columns) {}

    RowFilter filter; // call `load` after changing it

    // In strict mode the rows have the source's own order, without sorting or tree. A table without a sort
    // key has that order too.
    bool isStrict() const { return strict; }
    void setStrict(bool on) { setMode(strict, on); }
    void setHierarchical(bool on) { setMode(hierarchical, on); }
    bool isShowCategories() const { return showCategories; } // by the column of the first sort key
    void setShowCategories(bool on) { setMode(showCategories, on); }

    // Changes
    void load();
    void update(unsigned key); // the object is new, or has changed or moved
    void remove(unsigned key);
    void sortAgain() { needsSort = true; }         // the sort keys or their columns' order changed
    void measureAgain() { needsMeasuring = true; } // detail mode or inline comments changed
    void clear();                                  // takes effect at once, without `settle`

    // These two include the changes that are not yet settled.
    unsigned getCount() const { return count; }
    bool has(unsigned key) const;

    bool isSettled() const { return changed.empty() && !needsSort && !needsMeasuring; }
    void settle();
    // Measures the rows between these offsets again, since their objects may have changed without an event.
    // Answers whether any height has changed.
    bool measureBetween(int top, int bottom);

    // As last settled
    int size() const { return order.size(); }
    bool empty() const { return order.empty(); }
    const Row& operator[](int index) const { return *order[index]; }
    unsigned keyAt(int index) const { return index >= 0 && index < size() ? order[index]->key : noID; }
    int indexOf(unsigned key) const; // or noRow
    int findAt(int offset) const;    // the row or band there; 0 above the rows, size() below them
    int getTotalHeight() const { return empty() ? 0 : order.back()->bottom(); }
    const ColumnRecord* getCategoryColumn() const; // null while no categories are shown

private:
    void setMode(bool& mode, bool on) { needsSort |= std::exchange(mode, on) != on; }
    void put(IObject* item, unsigned key);
    void note(Row& row);

    void examine();
    int measure(const Row& row) const;
    int getCategory(const Row& row) const;

    void place();
    void dropGoneAndAppendNew();
    bool isInSourceOrder();
    void sortAsSource();
    bool mergeChanged();
    void stack();

    const RowSources& sources;
    const ColumnLayout& columns;
    const RowSorter sorter;
    bool strict = false, hierarchical = false, showCategories = false;

    std::unordered_map<unsigned, Row> rows; // by key; a Row's address never changes
    vector<Row*> order;
    vector<Row*> changed; // changed, new and removed rows, each once
    unsigned count = 0;
    bool needsSort = false, needsMeasuring = false;
};
