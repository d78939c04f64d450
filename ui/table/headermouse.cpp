/*
 * Turns the mouse's actions on a header into sorting or resizing. press picks one of the two: a
 * column edge begins resizing, a cell is only remembered. drag then changes the width, and release
 * sorts if the mouse is still on the remembered cell.
 */
#include "ui/table/headermouse.h"

#include "ui/table/tableview.h"

void HeaderMouse::press(const Point& point) {
    resized = view.viewport.getResizeColumnAt(point);
    lastX = point.x;
    if (resized != noColumn) {
        oldWidth = view.columns[resized].width;
        return;
    }
    const int column = view.viewport.getHeaderColumnAt(point);
    if (column == numberColumn || column >= firstDeclaredColumn) pressed = column;
    view.repaintNow();
}

void HeaderMouse::drag(const Point& point) {
    constexpr int narrowest = 6, reachableEdge = 4; // reachableEdge: least gap to the view's right end
    if (resized == noColumn) return;
    int& width = view.columns[resized].width;
    const int room = view.viewport.getContentRect().width() - view.viewport.getColumnLeft(resized);
    // From a width of 100, moving 30 pixels right gives 130, but with a room of 120 the limit is
    // 116. The minimum of 6 is applied last, so it wins when there is hardly any room.
    const int wanted = std::max(narrowest, std::min<int>(width + point.x - lastX, room - reachableEdge));
    if (wanted == width) return;
    width = wanted;
    lastX = point.x;
    view.rearrange();
    view.update();
}

void HeaderMouse::release(const Point& point) {
    // Copied because cancel clears it. After resizing it is noColumn, so letting go of an edge
    // doesn't sort.
    const int column = pressed;
    cancel();
    if (column == noColumn) return;
    if (view.viewport.getHeaderColumnAt(point) == column) sortBy(column);
    view.repaintNow();
}

void HeaderMouse::callOff() {
    if (resized != noColumn) {
        view.columns[resized].width = oldWidth;
        view.rearrange();
    }
    cancel();
}

// The first click of the double click has made the column the first sort key; the second reverses it.
void HeaderMouse::doubleClick(const Point& point) {
    const int column = view.viewport.getHeaderColumnAt(point);
    const vector<SortKey>& keys = view.columns.getSortKeys();
    if (keys.empty() || keys[0].column != column || view.rows.isStrict()) return;
    sortBy(column);
    view.repaintNow();
}

void HeaderMouse::sortBy(int column) {
    // The number column toggles strict order; another column first switches it off, then sorts.
    if (column == numberColumn) return view.rows.setStrict(!view.rows.isStrict());
    view.rows.setStrict(false);
    view.columns.sortBy(column);
    view.rows.sortAgain();
}

bool HeaderMouse::isAtEdge(const Point& point) const {
    // While resizing, the answer stays true even if the mouse strays from the edge.
    if (resized != noColumn) return true;
    return !view.hasCapturedCursor() && view.viewport.getResizeColumnAt(point) != noColumn;
}
