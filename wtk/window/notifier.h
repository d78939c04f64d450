#pragma once

#include "base/ibase.h"

class EventListener;
class IEvent;
class IWindow;

// Keeps listeners for each window, and tells them what platform controls send (WM_COMMAND, WM_NOTIFY) and
// that the window is destroyed (WM_DESTROY). Registering for a message or value of 0 means any. While an
// event is being delivered, listeners may add and remove listeners and destroy windows: a removed listener
// still gets that event, but a listener whose window is destroyed doesn't.
class WindowNotifier : public virtual IBase {
public:
    virtual void addListener(IWindow* window, EventListener* listener, unsigned message, unsigned value) = 0;
    virtual void removeListener(IWindow* window, EventListener* listener, unsigned message,
                                unsigned value) = 0;
    virtual void removeListeners(IWindow* window) = 0;
    virtual void notify(IWindow* window, unsigned message, unsigned value, IEvent* event) = 0;
};

WindowNotifier* getWindowNotifier();
