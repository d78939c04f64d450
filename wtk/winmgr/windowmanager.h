#pragma once

#include "wtk/window/iwindow.h"
#include "wtk/winmgr/iwindowproducer.h"

class IMessage;

// Manages the windows on the main window's desktop: places new windows, remembers where each kind of window
// was closed, and reopens in the next run the windows that were left open. For that their producers are
// looked up again, which may take the router some seconds; until all have answered, or the wait is over, no
// saved window opens. A window that could not be restored stays saved, for the run after, unless its producer
// has gone.
// wtk/winmgr/iwindowproducer.h has the operations that open windows.

// What the window manager needs of the main window. Add-ons know it, so the operations keep their order.
class IWindowManagerHooks : public virtual IBase {
public:
    virtual Rect getDesktopArea() = 0;
    virtual IWindow* getDesktop() = 0;
    virtual void activateWindow(IWindow* window) = 0;
    virtual void windowsRestored() = 0; // called once, just before the saved windows open
};

// `state` is the main window's settings record: initWindowManager reads it after the login, and
// stopWindowManager writes it at the end, without the windows that nothing can reopen.
void initWindowManager(IWindowManagerHooks* hooks, IMessage* state);
void stopWindowManager(IMessage* state);
void saveOpenWindows(IMessage* state); // writes `state` with all open windows, and the session goes on
void haltWindowManager();              // the router went away: nothing more is remembered

// Closes an open window and has its producer make it again, at the same position and the same depth among the
// other windows. Nothing happens to a window without a producer.
void renewWindow(IWindow* window);
