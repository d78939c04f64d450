#pragma once

#include "base/ibase.h"
#include "base/string.h"

// A row of the launcher: one that does something when it is picked, or a group of others. Add-ons bring their
// own, so the operations keep their order.
class IMenuEntry : public virtual IBase {
public:
    virtual string getName() = 0;
    virtual unsigned getNumber() = 0; // for the entry's own use: the launcher doesn't ask for it
    virtual unsigned count() { return 0; }
    virtual IMenuEntry* child(unsigned) { return nullptr; }             // null behind the last
    virtual bool add(IMenuEntry*, unsigned /*order*/) { return false; } // whether it took the child
    virtual void activate() {}
};
