#pragma once

#include "ui/table/rowsorter.h"

// Puts each row before its descendants, and siblings in the sorter's order; and sets their depths. An
// ancestor that is not among the rows counts all the same, as long as the source has it. Of parents in a
// circle, the one with the lowest key is taken to have none.
void sortAsTree(vector<Row*>& rows, IRowSource& source, const RowSorter& sorter);
