#pragma once

#include "ui/table/roworder.h"
#include "wtk/window/idc.h"

// The rectangle for a cell's content, given its column's left edge and width and its line's top.
inline Rect getCellRect(int left, int top, int width) {
    return {left + cellLeftMargin, top, left + width - cellRightMargin, top + lineHeight - 1};
}

// Draws rows, each as high as the row order has measured it: its category's band, its comment and notes, and
// its cells or pairs. It lives for one paint.
class RowPainter {
public:
    // The left and right ends of the columns, which may be out of view, and the right end of the view.
    struct Span {
        int left, right, viewRight;
    };

    RowPainter(IDC& dc, const RowSources& sources, const ColumnLayout& columns, const RowOrder& rows,
               const string& find, Span span)
        : dc(dc), sources(sources), columns(columns), rows(rows), find(find), span(span) {}

    void paint(const Row& row, int top, const Color& newBackground);

private:
    void paintBand(const Row& row, int top);
    int paintTextLines(const Row& row, int left, int top);
    void paintCells(const Row& row, int top);
    void paintPairs(const Row& row, int left, int top);
    void paintCell(const ColumnRecord& column, IObject* object, const Rect& cell, bool leftAligned);
    void paintIcon(int left, int top);
    void paintGrid(int top, int bottom, int columnCount);

    IDC& dc;
    const RowSources& sources;
    const ColumnLayout& columns;
    const RowOrder& rows;
    const string& find;
    const Span span;
    const Reference<IPen> gridPen = createPen(SysColor(COLOR_3DLIGHT));

    // Of the row that is being painted
    RowLook look;
    Color background;
};
