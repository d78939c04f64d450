#include <chrono>
#include <optional>

#include "base/eventlistener.h"
#include "tests/platform/x11/server.h"
#include "tests/wtk/windowtest.h"
#include "wtk/bars/toolbar.h"
#include "wtk/window/timer.h"
#include "wtk/winmgr/mdidesktop.h"
#include "wtk/winmgr/mdipane.h"

// Frames on a real X server, worked as users do, with and without a window manager.

namespace {

namespace keyboard { // places on an American one
constexpr int escape = 9, tab = 23, enter = 36, control = 37, f4 = 70, f6 = 72;
}

class MainWindow : public IWindow {
public:
    explicit MainWindow(MDIDesktop* desktop) : desktop(desktop) {
        add(desktop);
        setBounds(nullptr, {50, 50, 650, 500}, 0);
        create(nullptr);
    }
    void realize(IWindow* parent) override {
        createLightCanvas(parent, WS_CAPTION | WS_SYSMENU | WS_THICKFRAME | WS_CLIPCHILDREN, 0);
    }
    bool isTopWindow() override { return true; }
    void onFocus() override { desktop->requestFocus(); }
    void layout() override { desktop->setBounds(nullptr, getClientAreaBounds(), 0); }

private:
    MDIDesktop* const desktop; // a child
};

class FramesOnX11 : public testing::TestWithParam<bool> {
protected:
    FramesOnX11() {
        if (GetParam()) manager.emplace();
        setDisplay(openX11Display());
        main = new MainWindow(desktop);
        desktop->requestFocus();
    }
    ~FramesOnX11() override { main->destroy(); }

    // The main loop, until the condition holds: for some seconds at most.
    bool waitUntil(const std::function<bool()>& condition) {
        const Reference<EventListener> tick = bindFunction([](IEvent*) {}); // so that the loop goes on
        addTimer(10, tick, nullptr, true);
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
        while (!condition() && std::chrono::steady_clock::now() < end) processMessage(&application);
        removeTimer(tick, nullptr);
        return condition();
    }

    Reference<MDIPane> open(const string& title, const Rect& place) {
        const Reference<MDIPane> pane = createMDIPane(title, nullptr, 0, 0);
        Toolbar* buttons = createToolbar(true, 16);
        for (int id : {1, 2}) buttons->addButton(id, title + char('0' + id), nullptr, nullptr, "");
        pane->setRight(buttons);
        desktop->add(pane);
        pane->setBounds(nullptr, place, 0);
        pane->setVisible(true);
        pane->requestFocus();
        EXPECT_TRUE(waitUntil([&] { return isAt(pane, place) && user.getFocus() == main->getHandle(); }));
        return pane;
    }
    static bool isAt(MDIPane* pane, const Rect& place) { return pane->getBounds() == place; }

    // Both in the desktop
    void drag(const Point& from, const Point& to) {
        const Point start = desktop->toScreen(from), end = desktop->toScreen(to);
        user.moveTo(start.x, start.y);
        user.press();
        user.moveTo(end.x, end.y);
        user.release();
    }
    bool reaches(const string& button) {
        return waitUntil([&] {
            IWindow* focused = IWindow::getFocusWindow();
            return focused && focused->getText() == button;
        });
    }

    struct Application : IAppHooks {
        IWindow* start() override { return nullptr; }
        bool filterMessage(const MSG& message) override { return processMDIKey(message); }
    } application;

    Server server;
    User user;
    std::optional<WindowManager> manager;
    MDIDesktop* const desktop = createMDIDesktop();
    Reference<IWindow> main;
};

TEST_P(FramesOnX11, AreMovedSizedMaximizedAndClosedWithTheMouse) {
    const Reference<MDIPane> pane = open("A", {100, 100, 300, 200});
    drag({150, 112}, {250, 162});
    ASSERT_TRUE(waitUntil([&] { return isAt(pane, {200, 150, 400, 250}); }));
    drag({399, 249}, {449, 299});
    ASSERT_TRUE(waitUntil([&] { return isAt(pane, {200, 150, 450, 300}); }));
    drag({420, 160}, {420, 160}); // the button
    ASSERT_TRUE(waitUntil([&] { return pane->isMaximized(); }));
    const int right = desktop->getBounds().width();
    drag({right - 10, 10}, {right - 10, 10});
    ASSERT_TRUE(waitUntil([&] { return !pane->isRealized(); }));
}

TEST_P(FramesOnX11, AreReachedTabbedThroughAndClosedWithTheKeys) {
    const Reference<MDIPane> lower = open("A", {10, 10, 200, 150}), upper = open("B", {60, 60, 300, 300});
    user.stroke(keyboard::f6);
    ASSERT_TRUE(reaches("A1"));
    user.stroke(keyboard::tab);
    ASSERT_TRUE(reaches("A2"));
    user.stroke(keyboard::escape);
    ASSERT_TRUE(reaches("B1"));
    EXPECT_FALSE(lower->isRealized());
    user.keyDown(keyboard::control);
    user.stroke(keyboard::f4);
    user.keyUp(keyboard::control);
    ASSERT_TRUE(waitUntil([&] { return !upper->isRealized(); }));
}

INSTANTIATE_TEST_SUITE_P(, FramesOnX11, testing::Bool(),
                         [](const auto& info) { return info.param ? "Managed" : "Alone"; });

} // namespace
