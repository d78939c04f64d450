/*
 * Paints the table, the status text of a table without rows, and the image that follows the mouse
 * during a drag. `paintTable` makes a `TablePainter` for one paint, which works out the scrolled
 * positions once and then draws layer over layer. `placeStatus` measures with the same rectangle
 * and format that `paintStatus` draws with, so that the link can be put right below the text. Rows
 * on screen and in the drag image both go through `RowPainter`.
 */
#include "ui/table/tablepainting.h"

#include "ui/table/rowpainter.h"
#include "ui/table/tableview.h"
#include "wtk/exchange/dragging.h"
#include "wtk/widget/widgets.h"
#include "wtk/window/fittingfont.h"

namespace {

constexpr int checkerboard = 305;
constexpr int sortMarks[2][2] = {{300, 301}, {302, 303}}; // [first or second key][descending or ascending]
constexpr unsigned statusFormat = DT_CENTER | DT_WORDBREAK | DT_NOPREFIX;

Color getSelectedColor() { return Color(157, 192, 234); }
Color getDraggedColor() { return getSelectedColor().brightness(80); }

Rect getStatusRect(const Viewport& viewport) {
    Rect area = viewport.getContentRect();
    area.top += area.height() / 3;
    return area;
}

// Paints from back to front: the scrolling rows first, then the header, filter bar and frame, which cover
// whatever of the rows sticks out.
class TablePainter {
public:
    TablePainter(IDC& dc, TableView& view, const TableMarks& marks) : dc(dc), view(view), marks(marks) {}

    void paint() {
        paintRows();
        paintStatus();
        // The find field passes its unused keys on to the rows, so the frame must show where they
        // lead while the field has the focus.
        if (view.hasFocus() || view.isFindFieldFocused())
            dc.frameRect(viewport.getFocusRect(view.selection.getFocusRow()),
                         createPatternBrush(getModule(), checkerboard));
        // This mark lies under the header, which covers the part that sticks out, whereas the mark
        // for `moveGap` is drawn last and over everything.
        paintGap(marks.dropGap);
        paintFilterArea();
        paintHeader();
        view.paintAll(&dc);
        paintFrame();
        paintGap(marks.moveGap);
    }

private:
    void usePen(int sysColor) { dc.selectPen(createPen(SysColor(sysColor))); }

    void paintRows();
    void paintStatus();
    void paintGap(int gap);
    void paintFilterArea();
    void paintHeader();
    void paintHeaderCell(int index, const Rect& cell);
    void paintTitle(int index, const Rect& cell);
    void paintFrame();

    IDC& dc;
    TableView& view;
    const TableMarks& marks;
    // The members from here on are initialised from those above them, so their order matters:
    // `columnsLeft` needs `content`, which needs `viewport`.
    const Viewport& viewport = view.viewport;
    const Rect content = viewport.getContentRect();
    const Point size = viewport.getSize();
    const int columnsLeft = content.left - viewport.getScrollLeft();
};

// The rows also fill the line of pixels just above the horizontal scroll bar.
void TablePainter::paintRows() {
    const RowOrder& rows = view.rows;
    const int columnsRight =
        viewport.getScrollRange() ? columnsLeft + viewport.getScrollRange() : content.right;
    RowPainter painter(dc, view.sources, view.columns, rows, view.finder.getText(),
                       {columnsLeft, columnsRight, content.right});
    const Color window = SysColor(COLOR_WINDOW);
    // The y of a row whose top is 0. With the content at 0, a header of 20 and a scroll of 100
    // this is -80, so a row with top 110 is painted at 30.
    const int origin = content.top + headerHeight - viewport.getScrollTop();
    for (int index = viewport.getTopRow(); index < rows.size(); ++index) {
        const Row& row = rows[index];
        // Once a row starts below the content, there is no free space under the rows, so this also
        // skips the fill after the loop.
        if (origin + row.top > content.bottom) return;
        // A row's icon reaches two pixels into the row above.
        if (!dc.rectVisible({0, origin + row.top - 2, size.x, origin + row.bottom()})) continue;
        const Color background = index == marks.dropRow        ? getDraggedColor()
                                 : view.selection.has(row.key) ? getSelectedColor()
                                                               : window;
        painter.paint(row, origin + row.top, background);
    }
    dc.fillRect({content.left, origin + rows.getTotalHeight(), content.right, content.bottom + 1},
                createSolidBrush(window));
}

void TablePainter::paintStatus() {
    if (marks.status.empty()) return;
    Rect area = getStatusRect(viewport);
    widgets::startText(&dc, Color(255, 0, 0));
    DrawTextA(dc.getHandle(), marks.status.c_str(), marks.status.size(), &area, statusFormat);
}

// A thick line with a stroke at each end, drawn with XOR so that it shows on any colour.
void TablePainter::paintGap(int gap) {
    const Rect marker = gap == noRow ? Rect() : viewport.getGapRect(gap);
    if (marker.height() == 0) return;
    usePen(COLOR_BTNSHADOW);
    dc.setROP2(R2_XORPEN);
    for (int y = marker.top + 1; y <= marker.top + 3; ++y) dc.drawLine(marker.left, y, marker.right, y);
    for (int x : {marker.left, marker.right - 1}) dc.drawLine(x, marker.top, x, marker.bottom);
    // The next layers need the normal mode again, or their lines would be drawn with XOR as well.
    dc.setROP2(R2_COPYPEN);
}

void TablePainter::paintFilterArea() {
    if (viewport.getFilterHeight() == 0) return;
    widgets::fillFace(&dc, {0, 0, size.x, viewport.getFilterHeight()});
    usePen(COLOR_BTNSHADOW);
    dc.drawLine(1, 0, size.x - 1, 0);
    usePen(COLOR_3DLIGHT);
    dc.drawLine(1, 1, size.x - 1, 1);
}

void TablePainter::paintHeader() {
    const Rect header(columnsLeft, content.top, content.right, content.top + headerHeight);
    if (!dc.rectVisible(header)) return;
    widgets::fillFace(&dc, header);
    usePen(COLOR_BTNSHADOW);
    dc.drawLine(header.left, header.bottom - 1, header.right, header.bottom - 1);
    widgets::startText(&dc, SysColor(COLOR_BTNTEXT));

    // The cell starts without width and each shown column moves it on: from a left edge of 0,
    // rooms of 30, 0 and 80 give cells from 0 to 30 and from 30 to 110.
    Rect cell(header.left, header.top, header.left, header.bottom - 1);
    for (int index = 0; index < view.columns.size() && cell.right < header.right; ++index) {
        if (view.columns.getRoom(index) == 0) continue;
        cell.left = cell.right;
        cell.right += view.columns.getRoom(index);
        paintHeaderCell(index, cell);
        paintTitle(index, cell);
    }
    // The rest of the header becomes a button without a column. Its extra pixel puts the right
    // edge at `header.right`, just outside the content, where `paintFrame` continues the line if
    // there is no vertical scroll bar.
    if (cell.right < header.right)
        paintHeaderCell(noColumn, {cell.right, cell.top, header.right + 1, cell.bottom});
}

// A raised button; "#" stays down in strict order.
void TablePainter::paintHeaderCell(int index, const Rect& cell) {
    const int edge = cell.right - 1;
    usePen(COLOR_BTNSHADOW);
    dc.drawLine(edge, cell.top, edge, cell.bottom);
    // Without the first test the rest of the header would look pressed whenever `pressedColumn` is
    // noColumn.
    if (index != noColumn && index == marks.pressedColumn) {
        dc.fillRect({cell.left, cell.top, edge, cell.bottom},
                    createSolidBrush(SysColor(COLOR_BTNFACE).brightness(87)));
        return;
    }
    const bool isDown = index == numberColumn && view.rows.isStrict();
    // The highlight runs along the top and left of a raised button but along the bottom and right
    // of a lowered one: in a cell from 0 to 50, the lowered one has it at x 48, beside the shadow
    // at 49.
    const Point light = isDown ? Point(edge - 1, cell.bottom - 1) : cell.corner();
    usePen(COLOR_BTNHIGHLIGHT);
    dc.drawLine(cell.left, light.y, edge, light.y);
    dc.drawLine(light.x, cell.top, light.x, cell.bottom);
}

void TablePainter::paintTitle(int index, const Rect& cell) {
    constexpr int narrowestMarked = 13;
    const ColumnRecord& column = view.columns[index];
    int x = cell.left + cellLeftMargin, room = column.width - titleMargins;
    const SortKey* key = view.columns.findMarkedKey(index);
    if (key && !view.rows.isStrict() && column.width >= narrowestMarked) {
        room = column.width - titleMarginsWithMark;
        // The key's position in the list picks the row of marks, so a marked key must be the first
        // or second. The second key, ascending, gives mark 303.
        const int mark = sortMarks[key - view.columns.getSortKeys().begin()][key->ascending];
        dc.drawIcon(x + room - 1, cell.top + 2, getBitmapIcon(mark), 0);
    }
    if (column.name.empty() || column.name[0] == '_' || room <= 0) return;

    const string title = column.qualifier.empty() ? column.name : column.name + " (" + column.qualifier + ")";
    selectFontToFit(dc, getDefaultGUIFont(), title, room);
    if (index == numberColumn) x += std::max<int>(0, room - dc.getTextExtent(title).x) / 2;
    dc.drawText(x, cell.top + (headerHeight - dc.getTextExtent("W").y) / 2, title, room, true);
}

// The frame around the table. A visible scroll bar draws its own stretch of the frame.
void TablePainter::paintFrame() {
    const bool hasVertical = viewport.vertical->isVisible(), hasHorizontal = viewport.horizontal->isVisible();
    usePen(COLOR_BTNSHADOW);
    dc.drawTopLeftLines({0, viewport.getFilterHeight(), size.x + 1, size.y});
    dc.drawLine(0, size.y - 1, size.x, size.y - 1);
    if (!hasVertical)
        dc.drawLine(content.right, content.top + headerHeight, content.right, content.bottom + 1);
    // Only two visible scroll bars leave a square between their ends, which is filled here.
    if (!hasVertical || !hasHorizontal) return;

    Rect square(viewport.horizontal->getBounds().right, viewport.vertical->getBounds().bottom, size.x,
                size.y);
    widgets::fillFace(&dc, square);
    dc.drawBottomRightLines(square.extend({1, 0, 0, 0}));
}

} // namespace

string placeStatus(TableView& view, IWindow& link) {
    bool isOverLimit = false;
    const string status = view.getSource() ? view.getSource()->getStatus(&isOverLimit) : string();
    link.setVisible(!status.empty() && isOverLimit);
    const Reference<IDC> dc = status.empty() || !view.rows.empty() ? nullptr : createWindowDC(&view);
    if (!dc) return {};

    const Rect area = getStatusRect(view.viewport);
    // DT_CALCRECT overwrites the rectangle it is given, while `area` is still needed to place the
    // link.
    Rect measured = area;
    dc->selectFont(getDefaultGUIFont());
    const int height =
        DrawTextA(dc->getHandle(), status.c_str(), status.size(), &measured, statusFormat | DT_CALCRECT);
    const Point size = link.computeSize(0, 0);
    link.setBounds(nullptr,
                   {{area.left + (area.width() - size.x) / 2, area.top + height}, size + Point(0, 1)}, 0);
    return status;
}

void paintTable(IDC& dc, TableView& view, const TableMarks& marks) { TablePainter(dc, view, marks).paint(); }

bool paintDragImage(IDragContext& context, TableView& view, const Point& mouse) {
    constexpr int topMargin = 7, reach = 200;
    const RowOrder& rows = view.rows;
    const Viewport& viewport = view.viewport;
    vector<const Row*> dragged;
    for (int index = viewport.getTopRow(); viewport.isInView(index); ++index)
        if (view.selection.has(rows[index].key)) dragged.push_back(&rows[index]);
    if (dragged.empty()) return false;

    // The width ends at most 200 pixels right of the mouse. The height spans the first to the last
    // dragged row, which can be more than is painted, since the rows are closed up: rows 20 high
    // at 0, 20 and 60 get 87 pixels and are painted at 7, 27 and 47.
    const Rect image(0, 0, std::min<int>(mouse.x + reach, viewport.getContentRect().width()),
                     dragged.back()->bottom() - dragged[0]->top + topMargin);
    // The top of the image in the view's coordinates. A first row at 100, scrolled by 60 below a
    // header ending at 20, gives 53, so a mouse at y 70 holds the image at 17.
    const int imageTop = dragged[0]->top - viewport.getScrollTop() + viewport.getHeaderBottom() - topMargin;
    const Color transparent = SysColor(COLOR_WINDOW);
    const Reference<IDC> dc = context.createDC(image, mouse - Point(0, imageTop), transparent);
    if (!dc) return false;
    // Whatever the rows leave uncovered keeps the colour that was passed to `createDC` as the
    // transparent one.
    dc->fillRect(image, createSolidBrush(transparent));

    RowPainter painter(*dc, view.sources, view.columns, rows, view.finder.getText(),
                       {0, image.right, image.right});
    int top = topMargin;
    for (const Row* row : dragged) {
        painter.paint(*row, top, getDraggedColor());
        top += row->band + row->height;
    }
    return true;
}
