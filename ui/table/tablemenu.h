#pragma once

#include "wtk/window/iwindow.h"

class TableView;

// A table's menu: its modes, its columns, finding, and the owner's commands for the row with that key (noID:
// none). Returns when the menu has closed and the choice is carried out.
void showTableMenu(TableView& view, unsigned key, const Point& at);

IWindow* createTableCorner(TableView& view); // the view's child at the header's end that opens the menu
