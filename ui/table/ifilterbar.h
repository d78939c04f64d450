#pragma once

#include "ui/table/columnrecord.h"
#include "wtk/window/iwindow.h"

// A test that every row of a table must pass, on the object that the given source has for the row.
struct FilterCondition {
    Reference<IFilterPredicate> predicate;
    unsigned sourceIndex = 0;
    Reference<IColumn> column = {}; // whose cells are tested; null: it has none
    bool passesAbsent = false;      // whether a row passes that shows an empty cell, as it has no value there
};

// What the filter bar knows of its table.
class FilterBarOwner {
public:
    virtual const vector<ColumnRecord>& getColumns() const = 0;
    // Replaces the present conditions. The table passes the new conditions on to its source, and reloads its
    // rows unless both the old and the new list are empty.
    virtual void applyFilter(const vector<FilterCondition>& conditions) = 0;
    virtual void filterBarResized() = 0; // a filter row was added or removed

protected:
    ~FilterBarOwner() = default;
};

// The conditions above a table's header, with their "Filter" button. The bar is a lightweight child of the
// table, which shows and hides it, and gives it the size that computeSize answers for the table's width.
class IFilterBar : public IWindow {
public:
    virtual void appendRow() = 0;
    virtual void clearRows() = 0;
    virtual void focusFirstRow() = 0;
    // Offers only columns that the router can filter by. The table calls this whenever its rows change.
    virtual void setSourceFiltersOnly(bool only) = 0;
};

IFilterBar* createFilterBar(FilterBarOwner& owner); // the owner is its parent, and outlives it
