#pragma once

#include "base/ieventsource.h"
#include "base/reference.h"
#include "ui/columns/icolumn.h"
#include "values/filters/ifilter.h"

// One column of a table: what it was declared as, and what the user has made of it.
struct ColumnRecord {
    unsigned sourceIndex = 0;
    Reference<IColumn> renderer; // null: it has no cells
    string name;                 // a name that begins with "_" isn't shown in the header
    string qualifier;
    int defaultWidth = 0, width = 0;
    bool defaultVisible = false, visible = false;
    Reference<IFilter> filter; // null: not offered by the filter bar

    Reference<IEventSource> changeSource; // fetched from the renderer when a cell is first painted
    bool changeSourceFetched = false;
};

// Every table has these columns first, then the declared ones, and "Comment" last.
enum BuiltInColumn : int { numberColumn, flagsColumn, nameColumn, valueColumn, firstDeclaredColumn };
constexpr int noColumn = -1;
