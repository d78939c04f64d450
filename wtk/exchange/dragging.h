#pragma once

#include "base/ibase.h"
#include "wtk/drawing/geometry.h"

class ICopyHooks;
class IDC;
class IPasteHooks;

// Dragging data from window to window. The source's hooks fill the data, the target's hooks judge and take
// it. Other programs take part with texts and lists of files.

// Starts a drag at a point of the source, with the mouse button down. Returns only when the drag is over, but
// messages and timers are handled meanwhile. True: it ended in a drop, not with Escape, the right button or a
// refusal.
bool doDragging(IBase* source, ICopyHooks* hooks, const Point& point);

bool registerDropTarget(IBase* target, IPasteHooks* hooks); // once for each window, after it is realized
void unregisterDropTarget(IBase* target);                   // before the window is destroyed

// Given to a window's createDragImage, for drawing the picture that follows the mouse.
class IDragContext : public virtual IBase {
public:
    // A context for painting `area`, in the window's coordinates. `mouse` is the mouse's place in the
    // picture.
    virtual IDC* createDC(const Rect& area, const Point& mouse, const Color& transparent) = 0;
};
