/*
 * Sets up a client that is logged in to the demo router, with a desktop, window manager and
 * comment manager, and takes it down again. A step given to the test desk passes on the router's
 * messages while tests play with mouse, keys and time. serve() ties a list in the router to a map
 * in the client, and talk() waits until both are quiet.
 */
#include "tests/ui/tablepane/desktest.h"

#include "api/container/functionfactory.h"
#include "ui/comments/comments.h"
#include "ui/tablepane/panesettings.h"
#include "wtk/bars/toolbarbutton.h"
#include "wtk/persist/settings.h"

static IMessage* getRootSettings() { return getSettings(0, nullptr, 0); }

HostDeskTest::HostDeskTest() {
    testdesk::setStep([this] { processMessage(&hooks); });
    connect();
    logIn();
    loadSettings(vector<vector<unsigned char>>());
    startDesktop();
}

HostDeskTest::~HostDeskTest() {
    // The windows go before the maps they show are closed. The step goes last, as it refers to
    // this fixture.
    main->window->destroy();
    hosts::Host::lastOpened = nullptr;
    for (IObjectMap* served : maps) served->close();
    testdesk::setStep(nullptr);
}

void HostDeskTest::startDesktop() {
    const Rect place(0, 0, 900, 650);
    main = new DesktopHost;
    main->window->setBounds(nullptr, place, 0);
    main->desktop->setBounds(nullptr, place, 0);
    initCommentManager();
    initWindowManager(main, getRootSettings());
}

void HostDeskTest::restart() {
    // The window manager has to write its layout into the settings before they are saved, and both
    // must happen while the windows still exist.
    stopWindowManager(getRootSettings());
    removeUnusedPaneSettings();
    vector<vector<unsigned char>> blobs;
    saveSettings(blobs);
    main->window->destroy();
    loadSettings(blobs);
    startDesktop();
    talk();
}

IObjectMap* HostDeskTest::serve(Samples samples, SectionPlan plan, IObjectFactory* factory) {
    // noID ends the path for the map. The middle number grows with each map, from 1, so no two
    // calls share a path.
    const unsigned path[] = {200, maps.size() + 1, noID};
    plan.path = {path[0], path[1]};
    plan.name = "host";
    list = &router.add(plan, samples);
    if (!factory) factory = createFunctionFactory(hosts::Host::make);
    map = plan.kind == Section::ordered ? createOrderedObjectMap(factory, path, true, true)
                                        : createObjectMap(factory, path, true);
    maps.push_back(map);
    map->activate();
    return map;
}

void HostDeskTest::talk() {
    unsigned before;
    do {
        before = router.asked.size();
        ask(CMD_GETPOLICIES, {199});
        ask(CMD_GETPOLICIES, {199});
    } while (router.asked.size() != before + 2);
    // A round that adds only its own two requests shows that no answer has caused another: from 10
    // asked to 12 is quiet, 13 means one more round.
    testdesk::advance(20);
}

IWindow* HostDeskTest::findFrame(const string& title) {
    // Goes from the topmost window down, so of two with the same title the upper one is found.
    for (HWND top = GetTopWindow(main->desktop->getHandle()); top; top = GetWindow(top, GW_HWNDNEXT))
        if (IWindow* frame = IWindow::findWindow(top); frame && frame->getText() == title) return frame;
    return nullptr;
}

void HostDeskTest::click(IWindow* window) {
    ASSERT_TRUE(window);
    const Rect area = window->getClientAreaBounds();
    const Point middle = window->toScreen({(area.left + area.right) / 2, (area.top + area.bottom) / 2});
    testdesk::click(middle.x, middle.y);
}

string HostDeskTest::labelOf(IWindow* button) {
    const Reference<IWindow> tooltip = button->getTooltipWindow({});
    // A tooltip comes before the button's own text, which counts only where there is none.
    return tooltip ? tooltip->getText() : button->getText();
}

IWindow* HostDeskTest::findButton(IWindow* below, const string& label) {
    for (ToolbarButton* button : findAll<ToolbarButton>(below))
        if (labelOf(button) == label) return button;
    return nullptr;
}
