#pragma once

#include "ui/view/iview.h"

class FieldPane;

// How panes, grids, decks and sections lay their views out.

FieldPane* createPage(int margin);

// Builds the view's widgets and appends them. The page may be null for a view that has none.
void addRow(FieldPane* page, IView* view, const string& unit);
void addSeparatorRow(FieldPane* page);

// The nesting of show and hide for a view that is one window.
class ShowCount {
public:
    void show(IWindow* window);
    void hide(IWindow* window);

private:
    int count = 1;
};
