#pragma once

#include <optional>

#include "ui/table/selection.h"
#include "wtk/drawing/drawingobjects.h"
#include "wtk/window/timer.h"

class IEvent;
class TableView;

// The left mouse button on a table's rows. A press selects, and settles what a drag takes along: the pressed
// row, and all rows that are selected then. A drag starts drag and drop if the table has copy hooks;
// otherwise, in strict order, it moves the rows to a new place.
class RowMouse {
public:
    explicit RowMouse(TableView& view) : view(view) {} // its owner, which calls cancel before it dies

    void press(int keys, const Point& point);
    void drag(const Point& point);
    void onScrolled() { // the rows have moved below the mouse
        if (targetKey) aim();
    }
    void release(const Point& point);
    void cancel(); // nothing moves, and the next drag needs another press

    bool isMovingRows() const { return targetKey.has_value(); }
    int getGap() const;                           // the row that dragged rows would go before, or noRow
    ICursor* getCursor() const { return cursor; } // null while nothing is dragged

private:
    bool mayMove() const;
    void dragOut(const Point& point);
    void aim();
    void onScrollTimer(IEvent*);

    TableView& view;
    unsigned pressedKey = noID; // noID: there is nothing to drag
    vector<unsigned> carried;   // the keys of the rows that a drag takes along
    Selection::Click click = Selection::Click::isDone;
    Point pressedAt, mouse;

    std::optional<unsigned> targetKey; // set while rows are moved: the row to go before; noID for the end
    Reference<ICursor> cursor;
    unsigned scrollTimer = noTimer;
};
