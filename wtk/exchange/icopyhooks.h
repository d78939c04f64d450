#pragma once

#include "base/ibase.h"

struct IDataObject;

// What a window that data is copied or dragged from knows of it.
class ICopyHooks : public virtual IBase {
public:
    virtual bool fill(IBase* source, IDataObject* data) = 0; // false: there is nothing to copy
    // Before the data is given away: by a copy, or by a release of the mouse over a target. What takes long
    // to fetch can wait until now. False: it could not be had.
    virtual bool complete(IDataObject* data) = 0;
    virtual void dataReleased(IDataObject* data) = 0; // nobody can read it any more: clean up after it
};
