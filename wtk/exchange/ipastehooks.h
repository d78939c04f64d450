#pragma once

#include "base/ibase.h"
#include "wtk/drawing/geometry.h"

struct IDataObject;

// What a window that data is pasted or dropped on does with it. The position lies in the window; a paste has
// (-1, -1).
class IPasteHooks : public virtual IBase {
public:
    static constexpr unsigned copies = 1, moves = 2;

    // Asked again and again while data is dragged over the window. 0: can't take it. The lowest three bits
    // are `copies` or `moves`; the others are the hooks' own.
    virtual unsigned canPaste(IBase* target, IDataObject* data, const Point& position) = 0;
    virtual bool paste(IBase* target, IDataObject* data, const Point& position) = 0; // false: not taken
    virtual void leave(IBase* target, IDataObject* data) = 0; // dragged on without a drop
};
