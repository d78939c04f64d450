#pragma once

#include "wtk/window/iwindow.h"

class TableView;

// For the header cell or the cell at a point of a table whose rows are settled. Null: nothing to explain.
IWindow* createTableTooltip(TableView& view, const Point& point);
