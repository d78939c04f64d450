#pragma once

#include "base/ibase.h"

class IMessage;
class IWindow;

// Loads and saves a window's state. Add-ons implement it, so the operations keep their order.
class IPersistent : public virtual IBase {
public:
    virtual void load(IMessage* record) = 0;
    virtual void save(IMessage* record, unsigned level) = 0; // sub-records get level + 1
};

// Code that restores or saves a window finds the window's IPersistent here. The registry holds no references:
// the owner (a window, or an object that casts to a window) registers in its constructor and unregisters in
// its destructor.
void registerPersistent(IBase* owner, IPersistent* persistent);
void unregisterPersistent(IBase* owner, IPersistent* persistent);
IPersistent* getPersistent(IWindow* window); // or null
