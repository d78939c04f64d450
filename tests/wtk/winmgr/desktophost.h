/*
 * Stands in for the main window with a real desktop of 500 x 400 in a host window, and answers the
 * window manager's hooks from it.
 */
#pragma once

#include "tests/wtk/windowtest.h"
#include "wtk/winmgr/mdidesktop.h"
#include "wtk/winmgr/windowmanager.h"

// As much of the main window as the window manager needs.
class DesktopHost : public IWindowManagerHooks {
public:
    DesktopHost() {
        window->add(desktop);
        desktop->setBounds(nullptr, {0, 0, 500, 400}, 0);
    }
    Rect getDesktopArea() override { return desktop->getClientAreaBounds(); }
    IWindow* getDesktop() override { return desktop; }
    void activateWindow(IWindow* pane) override { desktop->activatePane(pane); }
    // Counted, so that a test sees how often the manager has called it.
    void windowsRestored() override { ++restored; }

    const Reference<IWindow> window = new HostWindow({0, 0, 500, 400});
    const Reference<MDIDesktop> desktop = createMDIDesktop();
    int restored = 0;
};
