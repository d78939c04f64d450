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
    static auto& window = *new Reference<IWindow>; // the process ends with live windows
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

// The placement that a record holds, or false. Whatever was saved, the window comes back to be seen.
static bool readPlacement(const string* value, WINDOWPLACEMENT& placement) {
    if (!value || value->size() != sizeof placement) return false;
    std::memcpy(&placement, value->begin(), sizeof placement);
    if (placement.showCmd != SW_SHOWMAXIMIZED) placement.showCmd = SW_SHOWNORMAL;
    const RECT& place = placement.rcNormalPosition;
    for (const LONG edge : {place.left, place.top, place.right, place.bottom})
        if (edge != static_cast<std::int16_t>(edge)) return false; // no screen is that large
    return placement.length == sizeof placement;
}

// Where the screen has room, the first window is larger than it asks for, so that the large forms fit in.
// But no more: every pixel costs time at the start.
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
