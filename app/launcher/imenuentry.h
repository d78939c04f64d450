#pragma once

#include "base/ibase.h"
#include "base/string.h"

// A row of the launcher: either an entry that does something when it is picked, or a group of entries.
// Add-ons implement this interface, so the order of the virtual operations must not change.
class IMenuEntry : public virtual IBase {
public:
    virtual string getName() = 0;
    virtual unsigned getNumber() = 0; // for the entry's own use: the launcher doesn't ask for it
    virtual unsigned count() { return 0; }
    virtual IMenuEntry* child(unsigned) { return nullptr; }             // null past the last child
    virtual bool add(IMenuEntry*, unsigned /*order*/) { return false; } // whether it took the child
    virtual void activate() {}
};
