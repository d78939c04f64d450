#pragma once

#include "base/ibase.h"

struct IDataObject;

// Supplies the data that is copied or dragged from a window.
class ICopyHooks : public virtual IBase {
public:
    virtual bool fill(IBase* source, IDataObject* data) = 0; // false: there is nothing to copy
    // Called before the data is given away: at a copy, or when the mouse is released over a target. Data that
    // takes long to fetch can wait until this call. False: the data could not be fetched.
    virtual bool complete(IDataObject* data) = 0;
    virtual void dataReleased(IDataObject* data) = 0; // the data is no longer readable: clean up
};
