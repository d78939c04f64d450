#pragma once

#include "wtk/window/iwindow.h"

class TableView;

// The picture of a table whose rows are settled.

// What is only there for a while. Columns and rows are indexes, -1 for none.
struct TableMarks {
    string status; // why there are no rows
    int pressedColumn;
    int dropRow, dropGap; // where what is dragged over the table would go
    int moveGap;          // where its own rows would
};

// Shows the link under the source's reason for having no rows when the source offers more, and answers that
// reason when it is to be painted.
string placeStatus(TableView& view, IWindow& link);
void paintTable(IDC& dc, TableView& view, const TableMarks& marks);
bool paintDragImage(IDragContext& context, TableView& view, const Point& mouse); // the selected rows in view
