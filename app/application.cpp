#include "app/application.h"

#include <cstdlib>
#include <cstring>

#include "base/client.h"
#include "base/log.h"
#include "wtk/drawing/drawingobjects.h"
#include "wtk/persist/settings.h"
#include "wtk/persist/settingsregistry.h"
#include "wtk/window/boundscontext.h"
#include "wtk/window/iwindow.h"
#include "wtk/window/panes.h"
#include "wtk/winmgr/mainloop.h"

static constexpr unsigned rootSettings = 0;

static Reference<IWindow>& mainWindow() {
    static auto& window = *new Reference<IWindow>; // never freed: the process ends while windows still exist
    return window;
}

IWindow* getMainWindow() { return mainWindow(); }

void prepareApp(IAppHooks* hooks) {
    std::srand(GetTickCount());
    hooks->beforeStart();
    mainWindow() = hooks->start();
    hooks->afterStart();
}

void startApp(HMODULE module, IAppHooks* hooks, const string&) {
    setModule(module);
    prepareApp(hooks);
    while (true) processMessage(hooks);
}

void stopApp(IAppHooks*) { PostQuitMessage(0); }

// Reads a saved placement; false if it is missing or damaged. A window that was saved minimized or hidden
// comes back at its normal size.
static bool readPlacement(const string* value, WINDOWPLACEMENT& placement) {
    if (!value || value->size() != sizeof placement) return false;
    std::memcpy(&placement, value->begin(), sizeof placement);
    if (placement.showCmd != SW_SHOWMAXIMIZED) placement.showCmd = SW_SHOWNORMAL;
    const RECT& place = placement.rcNormalPosition;
    for (const LONG edge : {place.left, place.top, place.right, place.bottom})
        if (edge != static_cast<std::int16_t>(edge)) return false; // no screen is that large
    return placement.length == sizeof placement;
}

// Without a saved placement the main window starts larger than it asks for, where the screen has room, so
// that the large forms fit in. It doesn't fill the screen, because every pixel slows the start down.
static Point chooseFirstSize(IWindow* window, const Rect& work) {
    const Point ample(820, 660), mostOfScreen(work.width() * 4 / 5, work.height() * 4 / 5);
    return panes::larger(window->computeSize(IWindow::preferredSize, IWindow::preferredSize),
                         panes::smaller(ample, mostOfScreen));
}

static void centre(IWindow* window) {
    RECT work{};
    SystemParametersInfoA(SPI_GETWORKAREA, 0, &work, 0);
    const Point size = chooseFirstSize(window, work);
    Rect place(Point((work.right - work.left - size.x) / 2, (work.bottom - work.top - size.y) / 2), size);
    fitWindowInMonitor(place, window->computeSize(0, 0));
    window->setBounds(nullptr, place, 0);
    window->setVisible(true);
}

void loadAllSettings() {
    IWindow* window = getMainWindow();
    const Reference<IMessage> record = getSettings(rootSettings, nullptr, restoredLevel);
    WINDOWPLACEMENT placement;
    if (readPlacement(record->get("winsize"), placement)) {
        Rect place = placement.rcNormalPosition;
        fitWindowInMonitor(place, window->computeSize(0, 0));
        placement.rcNormalPosition = place;
        window->setWindowPlacement(&placement);
    } else {
        centre(window);
    }
    if (IPersistent* persistent = getPersistent(window)) persistent->load(record);
}

void saveAllSettings() {
    cout << "App::saveAllSettings" << endl;
    IWindow* window = getMainWindow();
    const Reference<IMessage> record = getSettings(rootSettings, nullptr, 0);
    if (IPersistent* persistent = getPersistent(window)) persistent->save(record, 0);
    WINDOWPLACEMENT placement{};
    placement.length = sizeof placement;
    if (window->getWindowPlacement(&placement))
        record->set("winsize", string(reinterpret_cast<const char*>(&placement), sizeof placement));
    cout << "App::saveAllSettings done" << endl;
}
