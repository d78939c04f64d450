#include <algorithm>

#include "base/log.h"
#include "wtk/window/boundscontext.h"
#include "wtk/window/iwindow.h"
#include "wtk/window/panes.h"

using panes::largest;

// Where windows are. A lightweight window's client area is its bounds.

Rect IWindow::getBounds() {
    if (!isHeavy()) return bounds;
    Rect place;
    GetWindowRect(handle, &place);
    if (!(getStyle() & WS_CHILD)) return place;
    Point corner = place.corner();
    ScreenToClient(GetParent(handle), &corner);
    return {corner, place.size()};
}

Rect IWindow::getClientAreaBounds() {
    if (!isHeavy()) return bounds;
    Rect area;
    GetClientRect(handle, &area);
    return area;
}

Point IWindow::toScreen(const Point& point) {
    Point result = point;
    ClientToScreen(handle, &result);
    return result;
}

Point IWindow::fromScreen(const Point& point) {
    Point result = point;
    ScreenToClient(handle, &result);
    return result;
}

Point IWindow::clientAreaToFrame(const Point& size) {
    if (!isHeavy()) return size;
    Rect frame(0, 0, std::clamp(size.x, 0, largest), std::clamp(size.y, 0, largest));
    const DWORD style = getStyle();
    AdjustWindowRectEx(&frame, style, GetClassLongA(handle, GCL_MENUNAME) != 0, getExStyle());
    if (style & WS_VSCROLL) frame.right += GetSystemMetrics(SM_CXVSCROLL);
    if (style & WS_HSCROLL) frame.bottom += GetSystemMetrics(SM_CYHSCROLL);
    return {std::min(frame.width(), largest), std::min(frame.height(), largest)};
}

Point IWindow::frameToClientArea(const Point& size) {
    if (lightweight) return size;
    const Point frame = clientAreaToFrame({0, 0});
    return {std::max(0, size.x - frame.x), std::max(0, size.y - frame.y)};
}

// Moving. A heavy window whose size changes lays itself out later, at WM_WINDOWPOSCHANGED.

bool IWindow::setBounds(IBoundsContext* batch, const Rect& place, int flags) {
    if (!isHeavy()) {
        if (!(place == bounds)) {
            invalidate(false);
            bounds = place;
            invalidate(false);
        }
        layout();
        return true;
    }
    flags = (flags & ~(SWP_SHOWWINDOW | SWP_HIDEWINDOW)) | SWP_NOZORDER;
    if (place.size() == getBounds().size()) layout();
    if (!batch || !batch->getHandle())
        return SetWindowPos(handle, 0, place.left, place.top, place.width(), place.height(),
                            flags | SWP_NOACTIVATE);
    const HDWP next = DeferWindowPos(batch->getHandle(), handle, 0, place.left, place.top, place.width(),
                                     place.height(), flags);
    if (!next) cout << "ERROR: DeferWindowPos failed" << endl;
    batch->setHandle(next);
    return next;
}

void IWindow::doRelayout() {
    const Rect now = getBounds();
    setBounds(nullptr, {now.corner(), panes::withinLimits(this, now.size())}, 0);
    invalidate(false);
}

void IWindow::relayout() {
    IWindow* outermost = this;
    while (outermost->parent && !outermost->isTopWindow()) outermost = outermost->parent;
    outermost->doRelayout();
}

bool IWindow::getWindowPlacement(WINDOWPLACEMENT* placement) {
    return isHeavy() && GetWindowPlacement(handle, placement);
}

bool IWindow::setWindowPlacement(const WINDOWPLACEMENT* placement) {
    if (!isHeavy()) return false;
    const bool show = placement->showCmd != unsigned(SW_HIDE);
    if (show != shown) {
        visible = shown = show;
        for (Reference<IWindow> child = getChild(nullptr); child; child = getChild(child))
            child->parentVisibilityChanged(show);
        if (placement->showCmd == unsigned(SW_SHOWNORMAL))
            setBounds(nullptr, Rect(placement->rcNormalPosition), 0);
    }
    return SetWindowPlacement(handle, placement);
}

// Invalidating and scrolling

bool IWindow::invalidate(const Rect& area, bool erase) {
    reach = {};
    return !handle || !shown || InvalidateRect(handle, &area, erase);
}

bool IWindow::invalidate(bool erase) {
    reach = {};
    if (!handle || !shown) return true;
    return InvalidateRect(handle, lightweight ? &bounds : nullptr, erase);
}

bool IWindow::update() { return handle && UpdateWindow(handle); }

bool IWindow::lockUpdate() { return LockWindowUpdate(handle); }

bool IWindow::unlockUpdate() { return LockWindowUpdate(0); }

// Scrolls only inside the area. With SW_INVALIDATE or SW_ERASE the uncovered strip is painted at once.
bool IWindow::vScroll(int dy, const Rect& area, int flags) {
    constexpr int invalidating = SW_INVALIDATE | SW_ERASE;
    ScrollWindowEx(handle, 0, dy, &area, &area, 0, nullptr, flags & ~invalidating);
    if (flags & invalidating) {
        Rect uncovered = area;
        if (dy < 0)
            uncovered.top = area.bottom + dy;
        else
            uncovered.bottom = area.top + dy;
        invalidate(uncovered, flags & SW_ERASE);
        update();
    }
    return true;
}

bool IWindow::hScroll(int dx, const Rect& area, int flags) {
    return ScrollWindowEx(handle, dx, 0, &area, nullptr, 0, nullptr, flags);
}
