#pragma once

#include "app/launcher/launcherwindow.h"
#include "base/client.h"
#include "tests/ui/screen.h"
#include "wtk/winmgr/mdidesktop.h"
#include "wtk/winmgr/mdipane.h"

// Where a user finds things in the main window.

inline LauncherList* findLauncher() { return shownBelow<LauncherWindow>(getMainWindow()).at(0); }

inline Point placeOfEntry(LauncherList* list, int index) { // on the screen
    const int rowHeight = list->computeSize(0, 0).y / list->getGroup()->count();
    return list->toScreen({list->getBounds().width() - 10, index * rowHeight + rowHeight / 2});
}

inline LauncherList* findListBeside(const Point& entry) { // or null
    return dynamic_cast<LauncherList*>(IWindow::findWindowAt(entry + Point(40, 0)));
}

inline MDIDesktop* findDesktop() { return shownBelow<MDIDesktop>(getMainWindow()).at(0); }

inline std::vector<IWindow*> listFrames() { // from the front to the back
    std::vector<IWindow*> found;
    for (MDIDesktop* desktop : shownBelow<MDIDesktop>(getMainWindow()))
        for (HWND top = GetTopWindow(desktop->getHandle()); top; top = GetWindow(top, GW_HWNDNEXT))
            if (auto* frame = castTo<MDIPane>(IWindow::findWindow(top))) found.push_back(frame);
    return found;
}
