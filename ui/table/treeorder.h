#pragma once

#include "ui/table/rowsorter.h"

// Puts each row before its descendants, and siblings in the sorter's order; and sets the rows' depths. An
// ancestor without a row still counts for order and depth, as long as the source has it. If parents form a
// circle, the object with the lowest key in it is treated as having no parent.
void sortAsTree(vector<Row*>& rows, IRowSource& source, const RowSorter& sorter);
