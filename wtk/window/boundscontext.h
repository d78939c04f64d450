#pragma once

#include "base/ibase.h"
#include "wtk/drawing/geometry.h"

// Collects the moves of one layout pass. The windows move together when the context's last reference is
// dropped.
class IBoundsContext : public virtual IBase {
public:
    virtual HDWP getHandle() const = 0; // 0: move the windows one by one
    virtual void setHandle(HDWP batch) = 0;
    virtual void flush() = 0; // moves the windows collected so far
};

IBoundsContext* createBoundsContext();

Rect getWorkArea(const Rect& near); // the part of the nearest monitor that the desktop's panels leave free

// Moves the rectangle into the area and cuts it to the area's size, but never below the smallest size.
void fitWindowInTheRect(Rect& window, const Point& smallest, const Rect& area);
void fitWindowInMonitor(Rect& window, const Point& smallest); // into the work area of its monitor
