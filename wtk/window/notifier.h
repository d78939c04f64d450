#pragma once

#include "base/ibase.h"

class EventListener;
class IEvent;
class IWindow;

// Tells listeners, by window, what platform controls send (WM_COMMAND, WM_NOTIFY) and that the window is
// destroyed (WM_DESTROY). A message or value of 0 stands for any. While they are told, listeners may add and
// remove listeners and destroy windows: one that is removed still hears of the running event, one whose
// window is destroyed doesn't.
class WindowNotifier : public virtual IBase {
public:
    virtual void addListener(IWindow* window, EventListener* listener, unsigned message, unsigned value) = 0;
    virtual void removeListener(IWindow* window, EventListener* listener, unsigned message,
                                unsigned value) = 0;
    virtual void removeListeners(IWindow* window) = 0;
    virtual void notify(IWindow* window, unsigned message, unsigned value, IEvent* event) = 0;
};

WindowNotifier* getWindowNotifier();
