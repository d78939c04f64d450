/*
 * Sends mouse and key input through the X server to a main window with MDI panes, and runs the
 * client's message loop until the expected state shows. Input takes its way through the server, so
 * its effect can't be checked right after a stroke; the tests wait for it with waitUntil before
 * they build on it. The server, the user's connection, the client and the optional window manager
 * all belong to the fixture, so a test begins with fresh ones.
 */
#include <chrono>
#include <optional>

#include "base/eventlistener.h"
#include "tests/client.h"
#include "tests/platform/x11/server.h"
#include "tests/wtk/windowtest.h"
#include "wtk/bars/toolbar.h"
#include "wtk/window/timer.h"
#include "wtk/winmgr/mdidesktop.h"
#include "wtk/winmgr/mdipane.h"
#include "wtk/winmgr/messagebox.h"

// Frames on a real X server, worked as users do, with and without a window manager.

namespace {

namespace keyboard { // places on an American one
constexpr int escape = 9, tab = 23, enter = 36, control = 37, f4 = 70, f6 = 72;
constexpr int alt = 64, super = 133;
} // namespace keyboard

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
        // The manager has to be there before the client shows its window, so that it can take
        // charge of it from the start.
        if (GetParam()) manager.emplace();
        setDisplay(openX11Display());
        main = new MainWindow(desktop);
        setMainWindow(main);
        desktop->requestFocus();
    }
    ~FramesOnX11() override {
        setMainWindow(nullptr);
        main->destroy();
    }

    // The main loop, until the condition holds: for some seconds at most.
    bool waitUntil(const std::function<bool()>& condition) {
        const Reference<EventListener> tick = bindFunction([](IEvent*) {}); // so that the loop goes on
        // Without the repeating timer, processMessage could block when no event comes, and neither
        // the condition nor the deadline would be looked at again.
        addTimer(10, tick, nullptr, true);
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
        while (!condition() && std::chrono::steady_clock::now() < end) processMessage(&application);
        removeTimer(tick, nullptr);
        // Asked once more, because the last message before the deadline may have fulfilled it.
        return condition();
    }

    Reference<MDIPane> open(const string& title, const Rect& place) {
        const Reference<MDIPane> pane = createMDIPane(title, nullptr, 0, 0);
        Toolbar* buttons = createToolbar(true, 16);
        // Pane "A" gets the buttons "A1" and "A2", the texts that reaches looks for. The first one
        // asks the question.
        for (int id : {1, 2}) buttons->addButton(id, title + char('0' + id), nullptr, nullptr, "");
        buttons->setButtonListener(1, bindFunction([this](IEvent*) { ask(); }));
        pane->setRight(buttons);
        desktop->add(pane);
        pane->setBounds(nullptr, place, 0);
        pane->setVisible(true);
        pane->requestFocus();
        // Both are awaited: until the X focus is on the main window, the user's strokes would go
        // elsewhere.
        EXPECT_TRUE(waitUntil([&] { return isAt(pane, place) && user.getFocus() == main->getHandle(); }));
        return pane;
    }
    static bool isAt(MDIPane* pane, const Rect& place) { return pane->getBounds() == place; }

    // Both in the desktop
    void drag(const Point& from, const Point& to) {
        // The server counts from the corner of the screen, so the points are converted. With equal
        // points the drag is a plain click.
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

    void ask() {
        showQuestionBox("Title", "Text", bindFunction([this](IEvent* event) {
                            // Appended rather than assigned, so that a question answered twice
                            // gives "YesNo" and fails the comparison.
                            answers += dynamic_cast<IAnswerEvent*>(event)->getAnswer() ? "Yes" : "No";
                        }));
        question = GetActiveWindow();
    }
    bool seesRepeats() {
        // While a key is held, the server repeats it. Three more presses prove that the repeats
        // have reached the client, so a check that they did nothing means something.
        application.presses = 0;
        return waitUntil([&] { return application.presses >= 3; });
    }
    // The client handles what the server has told so far.
    void catchUp() {
        constexpr DWORD quietTime = 100;
        display().mousePosition(); // the events come ahead of the answer
        const DWORD since = GetTickCount();
        // Being idle at once is not enough: more than 100 ms must pass too, which leaves time for
        // events that are still under way.
        waitUntil([=] { return GetTickCount() - since > quietTime && testdesk::isIdle(); });
        display().mousePosition(); // and the server has done what the client asked for meanwhile
    }
    // 0 stands for another program.
    bool giveKeyboardTo(HWND top) {
        catchUp(); // or a late word of the focus would have the client take the keyboard back
        if (!top) {
            top = xcb_generate_id(user.xcb);
            // With override-redirect a window manager leaves the window alone, so it is mapped at
            // once. X refuses the focus to a window that isn't viewable.
            const std::uint32_t unmanaged = true;
            xcb_create_window(user.xcb, 0, top, user.root, 0, 0, 1, 1, 0, XCB_WINDOW_CLASS_INPUT_OUTPUT, 0,
                              XCB_CW_OVERRIDE_REDIRECT, &unmanaged);
            xcb_map_window(user.xcb, top);
        }
        xcb_set_input_focus(user.xcb, XCB_INPUT_FOCUS_PARENT, top, XCB_CURRENT_TIME);
        user.getFocus(); // it has happened
        catchUp();
        // Asked after the client has caught up, so that false also reports a focus that was taken
        // back.
        return user.getFocus() == top;
    }

    HWND question = 0;
    std::string answers;

    struct Application : IAppHooks {
        IWindow* start() override { return nullptr; }
        bool filterMessage(const MSG& message) override {
            presses += message.message == WM_KEYDOWN;
            return processMDIKey(message);
        }
        int presses = 0; // that navigation has let through
    } application;

    // Declared first and so destroyed last: the connections and the manager below need it until
    // their own end.
    Server server;
    User user;
    std::optional<WindowManager> manager;
    MDIDesktop* const desktop = createMDIDesktop();
    Reference<IWindow> main;
};

TEST_P(FramesOnX11, AreMovedSizedMaximizedAndClosedWithTheMouse) {
    const Reference<MDIPane> pane = open("A", {100, 100, 300, 200});
    // Takes the title bar 12 below the top edge and moves the pane by (100, 50). The next drag
    // starts at the last pixel inside the lower right corner and sizes it by (50, 50).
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
    // Escape closes the lower pane, and the focus must pass to the first button of the one that is
    // left.
    user.stroke(keyboard::escape);
    ASSERT_TRUE(reaches("B1"));
    EXPECT_FALSE(lower->isRealized());
    user.keyDown(keyboard::control);
    user.stroke(keyboard::f4);
    user.keyUp(keyboard::control);
    ASSERT_TRUE(waitUntil([&] { return !upper->isRealized(); }));
}

TEST_P(FramesOnX11, TheKeyThatBringsAQuestionDoesNotAnswerIt) {
    open("A", {10, 10, 200, 150});
    ASSERT_TRUE(reaches("A1"));
    // The press works the button "A1", which brings the question while the key is still down. The
    // repeats then go to the question and must not count as its answer.
    user.keyDown(keyboard::enter);
    ASSERT_TRUE(waitUntil([&] { return question && user.getFocus() == question; }));
    ASSERT_TRUE(seesRepeats());
    user.keyUp(keyboard::enter);
    ASSERT_EQ(answers, "");
    // Enter alone would answer Yes; Tab moves on to No.
    user.stroke(keyboard::tab);
    user.stroke(keyboard::enter);
    EXPECT_TRUE(waitUntil([&] { return answers == "No"; }));
}

TEST_P(FramesOnX11, KeysArePressedAndReleasedInOtherProgramsToo) {
    open("A", {10, 10, 200, 150});
    ask();
    ASSERT_TRUE(waitUntil([&] { return user.getFocus() == question; }));
    ASSERT_TRUE(giveKeyboardTo(0));
    user.keyDown(keyboard::enter);
    ASSERT_TRUE(giveKeyboardTo(question));
    ASSERT_TRUE(seesRepeats());
    ASSERT_EQ(answers, "");

    // The release goes to the other program, so the client never sees it. The next stroke must
    // still count as a new press, not as a repeat.
    ASSERT_TRUE(giveKeyboardTo(0));
    user.keyUp(keyboard::enter);
    ASSERT_TRUE(giveKeyboardTo(question));
    user.stroke(keyboard::enter);
    EXPECT_TRUE(waitUntil([&] { return answers == "Yes"; }));
}

TEST_P(FramesOnX11, KnowTheModifiersThatAreHeldWhenTheKeyboardComes) {
    open("A", {10, 10, 200, 150});
    for (auto [code, key] :
         {std::pair{keyboard::control, VK_CONTROL}, {keyboard::alt, VK_MENU}, {keyboard::super, VK_LWIN}}) {
        // The modifier goes down while another program has the keyboard, so no key event tells the
        // client; it has to learn the state when the focus comes.
        ASSERT_TRUE(giveKeyboardTo(0));
        user.keyDown(code);
        ASSERT_TRUE(giveKeyboardTo(main->getHandle()));
        // The copy is needed because a lambda can't capture a structured binding directly before
        // C++20.
        EXPECT_TRUE(waitUntil([key = key] { return isHeld(key); })) << key;
        user.keyUp(code);
        EXPECT_TRUE(waitUntil([key = key] { return !isHeld(key); })) << key;
    }
}

INSTANTIATE_TEST_SUITE_P(, FramesOnX11, testing::Bool(),
                         [](const auto& info) { return info.param ? "Managed" : "Alone"; });

} // namespace
