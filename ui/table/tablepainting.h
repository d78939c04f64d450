#pragma once

#include "wtk/window/iwindow.h"

class TableView;

// Paints a table. Its rows must be settled.

// The temporary marks in the picture. Columns and rows are indexes, -1 for none.
struct TableMarks {
    string status; // why there are no rows
    int pressedColumn;
    int dropRow, dropGap; // where what is dragged over the table would go
    int moveGap;          // where the table's own rows, being dragged, would go
};

// Answers the source's reason for having no rows, if that is to be painted. When the reason is that there are
// too many rows, also shows the link and places it under the text.
string placeStatus(TableView& view, IWindow& link);
void paintTable(IDC& dc, TableView& view, const TableMarks& marks);
bool paintDragImage(IDragContext& context, TableView& view, const Point& mouse); // the selected rows in view
