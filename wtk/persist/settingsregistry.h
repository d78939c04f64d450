#pragma once

#include "base/ibase.h"

class IMessage;
class IWindow;

// A window's side of the settings. Add-ons implement it, so the operations keep their order.
class IPersistent : public virtual IBase {
public:
    virtual void load(IMessage* record) = 0;
    virtual void save(IMessage* record, unsigned level) = 0; // records below its own get level + 1
};

// Who restores or saves a window finds its persistent object here. Nothing is held: the owner (a window, or
// what casts to one) registers in its constructor and takes itself out in its destructor.
void registerPersistent(IBase* owner, IPersistent* persistent);
void unregisterPersistent(IBase* owner, IPersistent* persistent);
IPersistent* getPersistent(IWindow* window); // or null
