/*
 * Answers questions about screen size, work areas and monitors from the display's list, which is
 * read anew on each call and must not be empty. The first monitor serves as the primary one.
 * MonitorFromRect picks a handle, which workAreaAt and GetMonitorInfoA turn back into an index.
 */
#include <algorithm>
#include <limits>

#include "platform/windows/window.h"

// The desktop's measures and monitors. A monitor's handle is its index in the display's list + 1.

int GetSystemMetrics(int index) {
    switch (index) {
    case SM_CXSCREEN:
    case SM_CYSCREEN: {
        const RECT screen = display().monitors().front().whole;
        return index == SM_CXSCREEN ? screen.right - screen.left : screen.bottom - screen.top;
    }
    case SM_CXVSCROLL:
    case SM_CYHSCROLL:
        return 17;
    case SM_CYCAPTION:
        return 19;
    case SM_CXDRAG:
    case SM_CYDRAG:
        return 4;
    default:
        return 0;
    }
}

BOOL SystemParametersInfoA(UINT action, UINT, void* value, UINT) {
    if (action != SPI_GETWORKAREA) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return false;
    }
    *static_cast<RECT*>(value) = display().monitors().front().work;
    return true;
}

// How far the middle of the rectangle lies outside the monitor.
static long distance(const RECT& place, const RECT& monitor) {
    const long x = (long(place.left) + place.right) / 2, y = (long(place.top) + place.bottom) / 2;
    // At most one of the two differences is positive on each axis. With a monitor from 0 to 1920,
    // a middle at x = 2000 gives 80, and one at 500 gives 0.
    return std::max({monitor.left - x, x - monitor.right, 0L}) +
           std::max({monitor.top - y, y - monitor.bottom, 0L});
}

// The flags are ignored: a rectangle outside all monitors still gets the nearest one. On a tie the
// earlier monitor wins.
HMONITOR MonitorFromRect(const RECT* screen, DWORD) {
    const auto monitors = display().monitors();
    auto nearest = std::min_element(monitors.begin(), monitors.end(), [&](const auto& a, const auto& b) {
        return distance(*screen, a.whole) < distance(*screen, b.whole);
    });
    // Adding 1 keeps 0 free to mean no monitor, which GetMonitorInfoA rejects.
    return static_cast<HMONITOR>(nearest - monitors.begin()) + 1;
}

RECT workAreaAt(const RECT& place) {
    return display().monitors()[MonitorFromRect(&place, MONITOR_DEFAULTTONEAREST) - 1].work;
}

BOOL GetMonitorInfoA(HMONITOR monitor, MONITORINFO* info) {
    const auto monitors = display().monitors();
    if (!monitor || monitor > monitors.size()) {
        SetLastError(ERROR_INVALID_HANDLE);
        return false;
    }
    info->rcMonitor = monitors[monitor - 1].whole;
    info->rcWork = monitors[monitor - 1].work;
    // Gives 1, the value of MONITORINFOF_PRIMARY, for the first monitor and 0 for the others.
    info->dwFlags = monitor == 1;
    return true;
}
