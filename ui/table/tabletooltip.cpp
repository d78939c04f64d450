#include "ui/table/tabletooltip.h"

#include "ui/table/rowpainter.h"
#include "ui/table/tableview.h"
#include "wtk/widget/tooltip.h"

static IWindow* explainTitle(TableView& view, IDC& dc, int index) {
    if (index == numberColumn)
        return createTooltip(view.rows.isStrict() ? "press to active sorting mode"
                                                  : "press to active strict ordering mode");
    if (index < firstDeclaredColumn) return nullptr;
    const ColumnRecord& column = view.columns[index];
    int room = column.width - titleMargins;
    if (room > titleMarginsWithMark && view.columns.findMarkedKey(index))
        room = column.width - titleMarginsWithMark;
    return createTooltipIfCut(dc, column.name, {0, 0, room, headerHeight});
}

static IWindow* explainCell(TableView& view, IDC& dc, int index, const Point& point) {
    const int rowIndex = view.viewport.getRowAt(point);
    if (rowIndex == noRow) return nullptr;
    const Row& row = view.rows[rowIndex];
    const ColumnRecord& column = view.columns[index];
    IObject* object = RowCells(view.sources, row).get(column);
    if (!object) return nullptr;

    const Rect line = view.viewport.getRowRect(rowIndex);
    Rect cell = getCellRect(view.viewport.getColumnLeft(index), line.top, column.width);
    cell.bottom = line.bottom - 1;
    if (index == firstDeclaredColumn) {
        RowLook look;
        view.getSource()->describeRow(row.item, look);
        cell.left += row.depth * treeIndent + (look.icon ? rowIconSize : 0);
    }
    return column.renderer->createCellTooltip(&view, dc, object, point, cell);
}

IWindow* createTableTooltip(TableView& view, const Point& point) {
    const int index = view.viewport.getColumnAt(point.x);
    if (index == noColumn || !view.viewport.getContentRect().includes(point)) return nullptr;
    const Reference<IDC> dc = createWindowDC(&view);
    if (!dc) return nullptr;
    dc->selectFont(getDefaultGUIFont());
    return view.viewport.isInHeader(point) ? explainTitle(view, *dc, index)
                                           : explainCell(view, *dc, index, point);
}
