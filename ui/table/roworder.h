#pragma once

#include <unordered_map>

#include "ui/table/rowfilter.h"
#include "ui/table/rowsorter.h"

// A table's rows from top to bottom, with their heights and category bands.
//
// Changes are only noted when they are told, which costs next to nothing; `settle` works them all in at once.
// Until then everything that speaks of indexes and pixels answers as after the last settling, and rows that
// have gone are still there with their objects.
class RowOrder {
public:
    RowOrder(const RowSources& sources, const ColumnLayout& columns) // both outlive it
        : sources(sources), columns(columns), sorter(sources, columns) {}

    RowFilter filter; // `load` after a change

    // Strict is the source's own order, without sorting or tree. So is a table without a sort key.
    bool isStrict() const { return strict; }
    void setStrict(bool on) { setMode(strict, on); }
    void setHierarchical(bool on) { setMode(hierarchical, on); }
    bool isShowCategories() const { return showCategories; } // those of the first sort key
    void setShowCategories(bool on) { setMode(showCategories, on); }

    // Changes
    void load();
    void update(unsigned key); // the object is new, or has changed or moved
    void remove(unsigned key);
    void sortAgain() { needsSort = true; }         // the keys have changed, or how their columns compare
    void measureAgain() { needsMeasuring = true; } // the modes of the columns have
    void clear();                                  // at once

    // With all changes so far
    unsigned getCount() const { return count; }
    bool has(unsigned key) const;

    bool isSettled() const { return changed.empty() && !needsSort && !needsMeasuring; }
    void settle();
    // For rows whose objects may have changed without a word. Answers whether a height was wrong.
    bool measureBetween(int top, int bottom);

    // As last settled
    int size() const { return order.size(); }
    bool empty() const { return order.empty(); }
    const Row& operator[](int index) const { return *order[index]; }
    unsigned keyAt(int index) const { return index >= 0 && index < size() ? order[index]->key : noID; }
    int indexOf(unsigned key) const; // or noRow
    int findAt(int offset) const;    // the row or band there; 0 above the rows and `size` below them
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

    std::unordered_map<unsigned, Row> rows; // by key; a row stays where it is
    vector<Row*> order;
    vector<Row*> changed; // also the new and the gone ones, each once
    unsigned count = 0;
    bool needsSort = false, needsMeasuring = false;
};
