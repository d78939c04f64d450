#pragma once

#include <optional>

#include "ui/table/row.h"
#include "wtk/drawing/drawingobjects.h"
#include "wtk/window/timer.h"

class IEvent;
class TableView;

// The left button on a table's rows: a press selects, and a drag takes the rows out of the table when it has
// copy hooks, or else to a new place in a strict order.
class RowMouse {
public:
    explicit RowMouse(TableView& view) : view(view) {} // its owner, which cancels before it goes

    void press(int keys, const Point& point);
    void drag(const Point& point);
    void release(const Point& point);
    void cancel();

    int getGap() const;                           // the row that the dragged ones would go before, or noRow
    ICursor* getCursor() const { return cursor; } // null while nothing is dragged

private:
    void dragOut(const Point& point);
    void aim();
    void onScrollTimer(IEvent*);

    TableView& view;
    unsigned pressedKey = noID; // noID: there is nothing to drag
    bool selectsAlone = false;  // unless it is dragged
    Point pressedAt, mouse;

    std::optional<unsigned> targetKey; // while dragging; noID for the end
    Reference<ICursor> cursor;
    unsigned scrollTimer = noTimer;
};
