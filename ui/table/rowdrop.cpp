/*
 * Judges dragged data by the owner's paste hooks or, without them, by the table's own rule for
 * moving rows. During a drag, over scrolls if needed, gets the verdict and stores the marks as
 * keys, which getTargetRow and getGap turn into indexes of the present rows. drop and leave first
 * clear the marks and the scrolling state through end.
 */
#include "ui/table/rowdrop.h"

#include "ui/table/tableview.h"
#include "wtk/exchange/dataobject.h"

unsigned RowDrop::over(IDataObject* data, const Point& point) {
    constexpr unsigned effectBits = 7;
    view.catchUp();
    scrollWhileResting(point);
    const unsigned answer = judge(data, point);
    // judge may have called the owner's hooks, so the view catches up again before the point is
    // turned into a row.
    view.catchUp();
    if (answer & ITable::dropsIntoRow)
        setMarks(view.rows.keyAt(view.viewport.getRowAt(point)), {});
    else if (answer & ITable::dropsBetweenRows)
        setMarks(noID, view.rows.keyAt(view.viewport.getGapAt(point)));
    else
        setMarks(noID, {});
    view.update();
    // The marking bits are for the table alone: an answer of 0x82 marks a gap and returns 2.
    return answer & effectBits;
}

unsigned RowDrop::judge(IDataObject* data, const Point& point) {
    if (point.y < view.viewport.getHeaderBottom()) return 0;
    if (const Reference<IPasteHooks> hooks = view.owner.pasteHooks)
        return hooks->canPaste(&view, data, point);
    if (!movesOwnRows(data) || view.selection.has(view.rows.keyAt(view.viewport.getGapAt(point)))) return 0;
    return IPasteHooks::moves | ITable::dropsBetweenRows;
}

bool RowDrop::movesOwnRows(IDataObject* data) const { return view.rows.isStrict() && isLocalCopy(data); }

bool RowDrop::drop(IDataObject* data, const Point& point) {
    // Keeps the view, and this object with it, alive if the owner's code lets go of the table
    // during the drop.
    const Reference<TableView> kept = &view;
    end();
    view.catchUp();
    view.selection.setFocusRow(view.viewport.getRowAt(point));
    view.invalidate(false);
    if (const Reference<IPasteHooks> hooks = view.owner.pasteHooks) return hooks->paste(&view, data, point);
    if (!movesOwnRows(data)) return false;
    view.askToMove(view.selection.getAnchorKey(), point, view.viewport.getGapAt(point));
    return true;
}

void RowDrop::leave(IDataObject* data) {
    end();
    if (const Reference<IPasteHooks> hooks = view.owner.pasteHooks) hooks->leave(&view, data);
}

void RowDrop::end() {
    lastPoint.reset();
    setMarks(noID, {});
    view.update();
}

void RowDrop::setMarks(unsigned newIntoKey, std::optional<unsigned> newBeforeKey) {
    // Compares before the new keys are stored, so that a resting mouse causes no repainting.
    if (newIntoKey != intoKey || newBeforeKey != beforeKey) view.invalidate(false);
    intoKey = newIntoKey;
    beforeKey = newBeforeKey;
}

int RowDrop::getTargetRow() const { return view.rows.indexOf(intoKey); }

// An empty beforeKey means no gap, while noID means the gap behind the last row: index 5 in a
// table of 5 rows.
int RowDrop::getGap() const {
    if (!beforeKey) return noRow;
    return beforeKey == noID ? view.rows.size() : view.rows.indexOf(*beforeKey);
}

// Called again and again while the mouse rests. The scroll steps are small at first, and grow.
void RowDrop::scrollWhileResting(const Point& point) {
    constexpr int zone = 30;
    constexpr DWORD period = 300;
    Viewport& viewport = view.viewport;
    const int y = point.y - viewport.getFilterHeight();
    const bool isAtTop = y >= headerHeight && y < headerHeight + zone;
    const bool isAtBottom = y >= viewport.getContentRect().height() - zone;
    // The new point is stored in any case. A moved mouse, or one outside both zones, clears the
    // time, so that the next rest starts again with small steps.
    if (std::exchange(lastPoint, point) != point || !(isAtTop || isAtBottom)) return lastStepTime.reset();
    if (viewport.getScrollTop() == (isAtTop ? 0 : viewport.getLastScrollTop())) return;

    // The first call at rest only starts the clock. The unsigned difference stays right when the
    // tick count wraps: from 0xFFFFFF00 to 100 it is 356.
    const DWORD now = GetTickCount();
    if (!lastStepTime) {
        lastStepTime = now;
        steps = 0;
    } else if (now - *lastStepTime >= period) {
        lastStepTime = now;
        // Two steps of 1 pixel, two of 2 and four of 4 make 22 pixels; from then on each step is
        // 8.
        const int pixels = steps < 2 ? 1 : steps < 4 ? 2 : steps < 8 ? 4 : 8;
        ++steps;
        if (viewport.scrollBy(isAtTop ? -pixels : pixels)) view.invalidate(false);
    }
}
