#pragma once

#include "base/ibase.h"
#include "platform/desktop.h"

class IWindow;

// What an application gives the main loop.
class IAppHooks : public virtual IBase {
public:
    virtual IWindow* start() = 0; // makes the main window
    virtual void beforeStart() {}
    virtual void afterStart() {}
    virtual bool filterMessage(const MSG&) { return false; } // true: handled, and not to be dispatched
};
