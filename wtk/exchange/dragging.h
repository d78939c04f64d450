#pragma once

#include "base/ibase.h"
#include "wtk/drawing/geometry.h"

class ICopyHooks;
class IDC;
class IPasteHooks;

// Dragging data from window to window. The source's hooks fill the data, the target's hooks judge and take
// it. Other programs take part with texts and lists of files.

// Begins at a point of the source, with the button down. Returns when the drag is over; everything else runs
// on meanwhile. Answers whether it ended in a drop rather than with Escape, the right button or a refusal.
bool doDragging(IBase* source, ICopyHooks* hooks, const Point& point);

bool registerDropTarget(IBase* target, IPasteHooks* hooks); // a realized window, once
void unregisterDropTarget(IBase* target);                   // before it is destroyed

// What a window's createDragImage makes its picture with.
class IDragContext : public virtual IBase {
public:
    // To paint the area on, in the window's coordinates. `mouse` is the mouse's place in the picture.
    virtual IDC* createDC(const Rect& area, const Point& mouse, const Color& transparent) = 0;
};
