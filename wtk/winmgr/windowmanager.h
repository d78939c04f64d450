#pragma once

#include "wtk/window/iwindow.h"
#include "wtk/winmgr/iwindowproducer.h"

class IMessage;

// Keeps the windows on the main window's desktop: places new ones, remembers where each kind was closed, and
// carries the open ones over to the next run. Their producers are then looked up again, which may take the
// router some seconds; until they are there, or the wait is over, the saved windows stay as they are.
// wtk/winmgr/iwindowproducer.h has the operations that open windows.

// The main window's side. Add-ons know it, so the operations keep their order.
class IWindowManagerHooks : public virtual IBase {
public:
    virtual Rect getDesktopArea() = 0;
    virtual IWindow* getDesktop() = 0;
    virtual void activateWindow(IWindow* window) = 0;
    virtual void windowsRestored() = 0; // told once, just before the saved windows open
};

// The state is the record that the main window keeps. Both after login and at the end.
void initWindowManager(IWindowManagerHooks* hooks, IMessage* state);
void stopWindowManager(IMessage* state);
void saveOpenWindows(IMessage* state); // as the end does, in a session that may go on
void haltWindowManager(); // the router went away: nothing more is remembered

// Closes an open window and has its producer make it again, in its place and as deep among the others.
// Nothing happens to a window without a producer.
void renewWindow(IWindow* window);
