#pragma once

#include "api/object/iobject.h"
#include "ui/table/metrics.h"

constexpr int noRow = -1;

// One row of a table. Distances are pixels from the top of the first row.
struct Row {
    Reference<IObject> item;
    unsigned key = noID;

    int index = noRow;
    int top = 0;    // including its band
    int band = 0;   // the height of the category title above it; 0 unless it begins a category
    int height = 0; // of its lines
    int category = 0;
    int depth = 0; // how many ancestors it has in a tree

    bool isChanged = false, isGone = false; // since the rows were last settled

    int bottom() const { return top + band + height; }
};
