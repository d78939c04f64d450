#pragma once

#include <optional>

#include "ui/table/row.h"

class TableView;
struct IDataObject;

// Handles data that is dragged over a table and dropped on it. The owner's paste hooks accept or refuse the
// data; without such hooks, a table in strict order accepts its own rows, to move them. RowDrop also marks
// where a drop would go, and scrolls while the mouse rests near the top or the bottom.
class RowDrop {
public:
    explicit RowDrop(TableView& view) : view(view) {} // its owner

    unsigned over(IDataObject* data, const Point& point); // answers the drop effect
    bool drop(IDataObject* data, const Point& point);
    void leave(IDataObject* data);

    // Indexes of settled rows, or noRow
    int getTargetRow() const; // the row that a drop would go into
    int getGap() const;       // the row that a drop would go before

private:
    unsigned judge(IDataObject* data, const Point& point);
    bool movesOwnRows(IDataObject* data) const;
    void setMarks(unsigned newIntoKey, std::optional<unsigned> newBeforeKey);
    void end();
    void scrollWhileResting(const Point& point);

    TableView& view;
    unsigned intoKey = noID;
    std::optional<unsigned> beforeKey; // noID for the end

    std::optional<Point> lastPoint;
    std::optional<DWORD> lastStepTime; // empty: the mouse isn't resting at an edge yet
    unsigned steps = 0;
};
