#pragma once

#include "ui/table/roworder.h"
#include "wtk/widget/scrollbar.h"

// Which part of a table is in view: its scroll bars, and the conversion between window coordinates and rows
// or columns. From the top, the window has the filter bar, the header and the rows. The viewport needs
// settled rows, and repaints nothing: the operations that scroll answer whether the view has moved.
class Viewport {
public:
    Viewport(RowOrder& rows, ColumnLayout& columns); // both outlive it

    const Reference<ScrollBar> vertical = createScrollBar(true), horizontal = createScrollBar(false);

    void setSize(const Point& newSize, int newFilterHeight);
    void setAutoScroll(bool on) { autoScroll = on; }
    // Call after any change of size, rows or columns. Updates the scroll bars, their ranges, and the number
    // of pairs per line in detail mode.
    void arrange();

    // Areas
    Point getSize() const { return size; }
    int getFilterHeight() const { return filterHeight; }
    int getHeaderBottom() const { return filterHeight + headerHeight; }
    bool isInHeader(const Point& point) const {
        return point.y >= filterHeight && point.y < getHeaderBottom();
    }
    Rect getContentRect() const; // header and rows, within the frame and the bars
    Rect getCornerRect() const;
    int getPageHeight() const; // rounded down to whole lines

    // Rows. A row is painted one pixel lower than its rectangle, below the grid line of the row before.
    int getScrollTop() const { return vertical->getValue(); }
    int getTopRow() const { return rows.findAt(getScrollTop()); }
    int getRowAt(const Point& point) const; // noRow above or below the rows, and on a band
    int getGapAt(const Point& point) const; // the row after the nearest boundary, even out of view
    Rect getRowRect(int row) const;         // without its band; empty when it is out of view
    bool isInView(int row) const { return getRowRect(row).height() > 0; }
    Rect getFocusRect(int row) const;
    Rect getGapRect(int gap) const; // of the marker that shows where rows will go

    // Columns. The operations that answer a column may answer noColumn.
    int getScrollLeft() const { return horizontal->getValue(); }
    int getScrollRange() const { return horizontal->getMaximum() + 1; } // 0 when the columns fit
    int getColumnLeft(int column) const { return columns.getLeft(column) - getScrollLeft(); }
    int getColumnAt(int x) const { return columns.findAt(x + getScrollLeft()); }
    int getHeaderColumnAt(const Point& point) const;
    int getResizeColumnAt(const Point& point) const;

    // Scrolling. `code` and `thumb` are the code and the value of a ScrollEvent.
    int getLastScrollTop() const { return std::max(0, rows.getTotalHeight() - getPageHeight()); }
    bool scrollTo(int top);
    bool scrollBy(int distance) { return scrollTo(getScrollTop() + distance); }
    bool scrollVertically(int code, int thumb);
    bool scrollHorizontally(int code, int thumb);
    bool turnWheel(int delta);
    bool ensureRowVisible(int row);

private:
    bool fitsWithoutBars() const;
    bool setRanges();
    void placeBars();
    bool isEndInView() const;
    int findColumnStop(int direction, int least, int most) const;

    RowOrder& rows;
    ColumnLayout& columns;
    Point size;
    int filterHeight = 18; // until the first layout
    int wheelRemainder = 0;
    bool autoScroll = false, wasAtEnd = true;
};
