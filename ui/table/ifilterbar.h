#pragma once

#include "ui/table/columnrecord.h"
#include "wtk/window/iwindow.h"

// A test that every row of a table must pass, on the object that the given source has for the row.
struct FilterCondition {
    Reference<IFilterPredicate> predicate;
    unsigned sourceIndex = 0;
};

// What the filter bar knows of its table.
class FilterBarOwner {
public:
    virtual const vector<ColumnRecord>& getColumns() const = 0;
    // In place of the present ones. The table hands them on to its source and loads its rows again, unless
    // there are none and were none.
    virtual void applyFilter(const vector<FilterCondition>& conditions) = 0;
    virtual void filterBarResized() = 0; // a row has come or gone

protected:
    ~FilterBarOwner() = default;
};

// The conditions above a table's header, with their "Filter" button: a lightweight child, which the table
// shows, hides, and places at the size that it computes for the table's width.
class IFilterBar : public IWindow {
public:
    virtual void appendRow() = 0;
    virtual void clearRows() = 0;
    virtual void focusFirstRow() = 0;
    virtual void setSourceFiltersOnly(bool only) = 0; // told with every change of the rows
};

IFilterBar* createFilterBar(FilterBarOwner& owner); // the owner is its parent, and outlives it
