#pragma once

#include <optional>

#include "ui/table/row.h"

class TableView;
struct IDataObject;

// What is dragged over a table and dropped on it. The owner's paste hooks judge and take it; without them a
// table in strict order takes its own rows, to move them. It shows where a drop would go, and scrolls while
// the mouse rests near the top or the bottom.
class RowDrop {
public:
    explicit RowDrop(TableView& view) : view(view) {} // its owner

    unsigned over(IDataObject* data, const Point& point); // answers the effect
    bool drop(IDataObject* data, const Point& point);
    void leave(IDataObject* data);

    // Of the settled rows, or noRow
    int getTargetRow() const; // a drop would go into it
    int getGap() const;       // or before this one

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
    std::optional<DWORD> lastStepTime; // none: it doesn't rest at an edge yet
    unsigned steps = 0;
};
