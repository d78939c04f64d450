#pragma once

#include "ui/table/columnrecord.h"
#include "wtk/drawing/geometry.h"

class TableView;

// The left mouse button on a table's header: a click on a cell sorts, and dragging its edge resizes the
// column.
class HeaderMouse {
public:
    explicit HeaderMouse(TableView& view) : view(view) {} // its owner

    void press(const Point& point);
    void drag(const Point& point);
    void release(const Point& point);
    void doubleClick(const Point& point);
    void cancel() { pressed = resized = noColumn; }
    void callOff(); // and gives a column that is being resized its old width back

    int getPressedColumn() const { return pressed; }
    bool isAtEdge(const Point& point) const;

private:
    void sortBy(int column);

    TableView& view;
    int pressed = noColumn, resized = noColumn;
    int lastX = 0; // the mouse's x at the last change of width
    int oldWidth = 0;
};
