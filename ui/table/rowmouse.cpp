/*
 * Follows a press on a row until it proves to be a click, a move within the table or a drag out of
 * it. press selects and notes the keys to carry, drag waits for enough movement and then aims at a
 * gap or starts drag and drop, and release asks for the move or finishes the click. A set
 * targetKey means that a move is under way. Rows are kept as keys, so they can be found again
 * after the rows have changed.
 */
#include "ui/table/rowmouse.h"

#include "api/container/igenericmap.h"
#include "ui/table/tableview.h"
#include "wtk/exchange/dragging.h"

static constexpr int dragRowsCursor = 100;
static constexpr unsigned scrollPeriod = 200;

void RowMouse::press(int keys, const Point& point) {
    view.catchUp();
    const int row = view.viewport.getRowAt(point);
    // What the selection leaves open is kept for release, which finishes it only if no move took
    // place.
    click = view.selection.press(row, {bool(keys & MK_SHIFT), bool(keys & MK_CONTROL)});
    pressedKey = view.rows.keyAt(row);
    view.getSelection(carried);
    // The pressed row is carried even if the press has left it unselected.
    if (!view.selection.has(pressedKey)) carried.push_back(pressedKey);
    pressedAt = point;
    view.selectionChanged();
}

// The router would refuse each move of a user who lacks the right.
bool RowMouse::mayMove() const {
    // Only a map that has policies and denies the right stands in the way; for other sources
    // strict order is enough.
    auto* const map = castTo<IGenericMap>(view.getSource());
    return view.rows.isStrict() && !(map && map->canMove() && map->hasPolicies() && !map->isMovePermitted());
}

void RowMouse::drag(const Point& point) {
    const Reference<TableView> kept = &view;
    if (pressedKey == noID || !(mayMove() || view.owner.copyHooks)) return;
    if (!targetKey) {
        const Point way = point - pressedAt;
        // Up to the system's drag distance in both directions it is still a click: with a distance
        // of 4, the fifth pixel starts the drag.
        if (std::abs(way.x) <= GetSystemMetrics(SM_CXDRAG) && std::abs(way.y) <= GetSystemMetrics(SM_CYDRAG))
            return;
        if (!view.rows.has(pressedKey)) return cancel();
        // Keys may have changed the selection since the press.
        if (view.selection.selectShown(carried)) view.selectionChanged();
        if (pressedKey == noID) return; // the owner has closed the table
        if (view.owner.copyHooks) return dragOut(point);
        cursor = loadCursor(getModule(), dragRowsCursor);
    } else if (point == mouse) {
        return;
    }
    mouse = point;
    aim();
}

void RowMouse::dragOut(const Point& point) {
    // Ends the press first, as doDragging takes over the mouse. The two references keep the view
    // and the hooks alive meanwhile.
    cancel();
    view.releaseCursor();
    doDragging(Reference(&view), Reference(view.owner.copyHooks), point);
}

// Puts the drop marker at the mouse and scrolls it into view. A timer repeats this while the mouse rests at
// the edge of the view.
void RowMouse::aim() {
    view.catchUp();
    const int gap = view.viewport.getGapAt(mouse);
    // An empty targetKey equals no key, not even noID, so the first call goes on. Later, an
    // unchanged gap ends the timer's repetition, since no new timer is started.
    if (targetKey == view.rows.keyAt(gap)) return;
    targetKey = view.rows.keyAt(gap);
    // The gap behind the last row has no row of its own, so the last row is scrolled into view.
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
    // If the marked row has gone, the gap at the mouse takes its place.
    return view.rows.has(*targetKey) ? view.rows.indexOf(*targetKey) : view.viewport.getGapAt(mouse);
}

void RowMouse::release(const Point& point) {
    const Reference<TableView> kept = &view;
    view.catchUp();
    const unsigned key = pressedKey;
    const int gap = getGap();
    const Selection::Click unfinished = click;
    // cancel clears the key, the gap and the timer, so what is still needed was copied before.
    cancel();
    if (!view.rows.has(key)) return;
    if (gap != noRow) {
        // The selection may have changed since the drag began, so the carried rows are selected
        // again before the move is asked for.
        const bool changes = view.selection.selectShown(carried);
        view.selection.setFocusRow(view.rows.indexOf(key));
        view.askToMove(key, point, gap);
        if (changes) view.selectionChanged();
    } else if (unfinished != Selection::Click::isDone) {
        view.selection.finishClick(unfinished, key);
        view.selectionChanged();
    }
}

void RowMouse::cancel() {
    if (targetKey) view.invalidate(false);
    removeTimerByID(std::exchange(scrollTimer, noTimer));
    pressedKey = noID;
    targetKey.reset();
    cursor = nullptr;
}
