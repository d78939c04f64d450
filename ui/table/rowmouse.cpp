#include "ui/table/rowmouse.h"

#include "ui/table/tableview.h"
#include "wtk/exchange/dragging.h"

static constexpr int dragRowsCursor = 100;
static constexpr unsigned scrollPeriod = 200;

void RowMouse::press(int keys, const Point& point) {
    view.catchUp();
    const int row = view.viewport.getRowAt(point);
    selectsAlone = view.selection.press(row, {bool(keys & MK_SHIFT), bool(keys & MK_CONTROL)});
    pressedKey = view.rows.keyAt(row);
    pressedAt = point;
    view.selectionChanged();
}

void RowMouse::drag(const Point& point) {
    if (pressedKey == noID || !(view.rows.isStrict() || view.owner.copyHooks)) return;
    if (!targetKey) {
        const Point way = point - pressedAt;
        if (std::abs(way.x) <= GetSystemMetrics(SM_CXDRAG) && std::abs(way.y) <= GetSystemMetrics(SM_CYDRAG))
            return;
        if (view.owner.copyHooks) return dragOut(point);
        cursor = loadCursor(getModule(), dragRowsCursor);
    } else if (point == mouse) {
        return;
    }
    mouse = point;
    aim();
}

void RowMouse::dragOut(const Point& point) {
    cancel();
    view.releaseCursor();
    doDragging(Reference(&view), Reference(view.owner.copyHooks), point);
}

// Puts the drop marker at the mouse and scrolls it into view. A timer repeats this while the mouse rests at
// the edge of the view.
void RowMouse::aim() {
    view.catchUp();
    const int gap = view.viewport.getGapAt(mouse);
    if (targetKey == view.rows.keyAt(gap)) return;
    targetKey = view.rows.keyAt(gap);
    if (view.viewport.ensureRowVisible(std::min(gap, view.rows.size() - 1)) && scrollTimer == noTimer)
        scrollTimer = addTimer(scrollPeriod, bindMember(this, &RowMouse::onScrollTimer), nullptr, false);
    view.repaintNow();
}

void RowMouse::onScrollTimer(IEvent*) {
    scrollTimer = noTimer;
    aim();
}

int RowMouse::getGap() const {
    if (!targetKey) return noRow;
    if (targetKey == noID) return view.rows.size();
    return view.rows.has(*targetKey) ? view.rows.indexOf(*targetKey) : view.viewport.getGapAt(mouse);
}

void RowMouse::release(const Point& point) {
    view.catchUp();
    const unsigned key = pressedKey;
    const int gap = getGap();
    const bool wasClick = selectsAlone;
    cancel();
    if (!view.rows.has(key)) return;
    if (gap != noRow) {
        view.selection.setFocusRow(view.rows.indexOf(key));
        view.askToMove(key, point, gap);
    } else if (wasClick) {
        view.selection.selectOnly(key);
        view.selectionChanged();
    }
}

void RowMouse::cancel() {
    if (targetKey) view.invalidate(false);
    removeTimerByID(std::exchange(scrollTimer, noTimer));
    pressedKey = noID;
    selectsAlone = false;
    targetKey.reset();
    cursor = nullptr;
}
