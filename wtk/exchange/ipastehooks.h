#pragma once

#include "base/ibase.h"
#include "wtk/drawing/geometry.h"

struct IDataObject;

// Takes the data that is pasted into a window or dropped on it. `position` is in the window's coordinates;
// for a paste it is (-1, -1).
class IPasteHooks : public virtual IBase {
public:
    static constexpr unsigned copies = 1, moves = 2;

    // Asked again and again while data is dragged over the window. 0 refuses the data. Otherwise the lowest
    // three bits are `copies` or `moves`, and the hooks may use the other bits as they like.
    virtual unsigned canPaste(IBase* target, IDataObject* data, const Point& position) = 0;
    virtual bool paste(IBase* target, IDataObject* data, const Point& position) = 0; // false: not taken
    virtual void leave(IBase* target, IDataObject* data) = 0; // the drag left the window without a drop
};
