#pragma once

#include "base/ibase.h"
#include "wtk/drawing/geometry.h"

// Collects the moves of one layout pass, so that the windows move together, when the last reference goes.
class IBoundsContext : public virtual IBase {
public:
    virtual HDWP getHandle() const = 0; // 0: move the windows one by one
    virtual void setHandle(HDWP batch) = 0;
    virtual void flush() = 0; // moves those collected so far
};

IBoundsContext* createBoundsContext();

Rect getWorkArea(const Rect& near); // of the monitor there: the part that panels leave free

// Moves the rectangle into the area and cuts it to the area's size, but never below the smallest size.
void fitWindowInTheRect(Rect& window, const Point& smallest, const Rect& area);
void fitWindowInMonitor(Rect& window, const Point& smallest); // into its work area
