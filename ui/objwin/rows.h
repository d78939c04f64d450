#pragma once

#include "ui/view/iview.h"

class FieldPane;

// How panes, grids, decks and sections lay their views out.

FieldPane* createPage(int margin);

// Builds the view's widgets and appends them to the page, which may be null for a view without widgets.
void addRow(FieldPane* page, IView* view, const string& unit);
void addSeparatorRow(FieldPane* page);

// Counts nested show and hide calls for a view that consists of one window.
class ShowCount {
public:
    void show(IWindow* window);
    void hide(IWindow* window);

private:
    int count = 1;
};
