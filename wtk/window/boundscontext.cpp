/*
 * Batches window moves and fits rectangles into the free part of a monitor. A context opens a
 * batch when it is created, and its destructor carries the batch out. Whoever adds a move must
 * store the handle that the platform returns, through setHandle, because it can differ from the
 * old one.
 */
#include "wtk/window/boundscontext.h"

#include <algorithm>

#include "base/log.h"
#include "platform/desktop.h"

namespace {

// A first guess: the platform enlarges the batch when more windows are added.
constexpr int expectedWindows = 10;

class BoundsContext : public IBoundsContext {
public:
    BoundsContext() : batch(BeginDeferWindowPos(expectedWindows)) {
        if (!batch) cout << "ERROR: BeginDeferWindowPos failed err=" << GetLastError() << endl;
    }
    ~BoundsContext() override {
        if (batch && !EndDeferWindowPos(batch))
            cout << "ERROR: EndDeferWindowPos failed err=" << GetLastError() << endl;
    }

    HDWP getHandle() const override { return batch; }
    void setHandle(HDWP next) override { batch = next; }
    void flush() override {
        EndDeferWindowPos(batch);
        // Ending a batch uses up its handle, so later moves need a new one.
        batch = BeginDeferWindowPos(expectedWindows);
    }

private:
    HDWP batch;
};

// Fits one axis of a window, `low` to `high`, into the range `areaLow` to `areaHigh`.
void fit(LONG& low, LONG& high, int smallest, int areaLow, int areaHigh) {
    const int moved = std::max(0, areaLow - low);
    low += moved;
    high = low + std::max(smallest, high + moved - low);
    const int overhang = high - areaHigh;
    if (overhang <= 0) return;
    // In an area of 0 to 100, a window from 80 to 130 moves back by 30, to 50 to 100.
    if (overhang <= low - areaLow) {
        low -= overhang;
        high -= overhang;
    } else {
        // A window from 20 to 150 cannot move back by 50, so it becomes 0 to 100.
        low = areaLow;
        high = low + std::max(smallest, areaHigh - areaLow);
    }
}

} // namespace

Rect getWorkArea(const Rect& near) {
    MONITORINFO info{};
    info.cbSize = sizeof info;
    if (GetMonitorInfoA(MonitorFromRect(&near, MONITOR_DEFAULTTONEAREST), &info)) return info.rcWork;
    Rect area;
    SystemParametersInfoA(SPI_GETWORKAREA, 0, &area, 0);
    return area;
}

IBoundsContext* createBoundsContext() { return new BoundsContext; }

void fitWindowInTheRect(Rect& window, const Point& smallest, const Rect& area) {
    fit(window.left, window.right, smallest.x, area.left, area.right);
    fit(window.top, window.bottom, smallest.y, area.top, area.bottom);
}

void fitWindowInMonitor(Rect& window, const Point& smallest) {
    fitWindowInTheRect(window, smallest, getWorkArea(window));
}
