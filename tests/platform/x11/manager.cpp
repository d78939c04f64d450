/*
 * Runs the display under a real window manager, which decides about frames, sizes and the keyboard
 * and answers in its own time. Tests therefore wait for a condition, and where something must not
 * happen they watch for a fixed while. In the later ones a Terminal is the program the user came
 * from, and a new window may take the keyboard from it only if the user hasn't typed there since
 * the client started.
 */
#include <unistd.h>

#include "platform/desktop.h"
#include "platform/loop.h"
#include "platform/x11/connection.h"
#include "tests/platform/windowclass.h"
#include "tests/platform/x11/server.h"

namespace {

// The display together with a real window manager
class Managed : public testing::Test {
protected:
    HWND open(const RECT& place, DWORD style, int how = SW_SHOWNORMAL) {
        TopWindow top;
        top.window = display->newWindowNumber();
        top.place = place;
        top.style = style;
        display->create(top);
        display->show(top.window, how);
        return top.window;
    }

    bool runUntil(const std::function<bool()>& condition, int milliseconds = 5000) {
        return ::runUntil(*display, record, condition, milliseconds);
    }
    long count(const std::string& event) const {
        return std::count(record.events.begin(), record.events.end(), event);
    }

    // The order matters: the server sets DISPLAY for all that follow, and the manager is at work
    // before the display connects.
    Server server;
    WindowManager manager;
    std::unique_ptr<Display> display = openX11Display();
    Connection another; // as another program has it
    Record record;
};

constexpr DWORD mainStyle = WS_CAPTION | WS_SYSMENU | WS_THICKFRAME | WS_MINIMIZEBOX | WS_MAXIMIZEBOX;

TEST_F(Managed, KeepsItsPlaceThroughMaximizing) {
    HWND window = open({100, 100, 400, 300}, mainStyle);
    ASSERT_TRUE(runUntil([&] { return count("focus " + std::to_string(window & 0xFF)); }));
    EXPECT_EQ(count("moved"), 0); // the frame lies around the place that was asked for

    display->show(window, SW_SHOWMAXIMIZED);
    ASSERT_TRUE(runUntil([&] { return count("maximized"); }));
    // Nearly the 800 of the screen. The difference leaves room for the frame.
    EXPECT_GT(record.place.right - record.place.left, 780);
    display->show(window, SW_SHOWNORMAL);
    EXPECT_TRUE(runUntil([&] { return record.place == RECT{100, 100, 400, 300}; }));
}

// The manager's word and the new size come one after the other, so that it takes several tries to go wrong.
TEST_F(Managed, ReturnsToItsPlaceWhenItWasMaximizedFromTheStart) {
    const RECT place{100, 100, 400, 300};
    // Each round needs a fresh window, since only one that starts maximized has never had its
    // normal place on the screen.
    for (int i = 0; i < 12; ++i) {
        record.events.clear();
        const HWND window = open(place, mainStyle, SW_SHOWMAXIMIZED);
        ASSERT_TRUE(
            runUntil([&] { return count("maximized") && count("focus " + std::to_string(window & 0xFF)); }));
        // Asks as a taskbar would: 0 removes the two states, and 2 says that the request comes
        // from the user's own action.
        another.askManager(window, "_NET_WM_STATE",
                           {0, another.atom("_NET_WM_STATE_MAXIMIZED_VERT"),
                            another.atom("_NET_WM_STATE_MAXIMIZED_HORZ"), 2});
        xcb_flush(another.xcb);
        ASSERT_TRUE(runUntil([&] { return record.place == place; })) << i;
        // The right place may be followed by a late event with a wrong one, so it is checked again
        // after some more dispatching.
        runUntil([] { return false; }, 20);
        ASSERT_EQ(record.place, place) << i;
        display->destroy(window);
    }
}

TEST_F(Managed, MakesRoomForTheTitle) {
    // The place asked for fills the screen, so the title fits only if the manager moves the
    // window's inside down and makes it less high.
    open({0, 0, 800, 600}, mainStyle);
    ASSERT_TRUE(runUntil([&] { return count("moved"); }));
    EXPECT_GT(record.place.top, 10);
    EXPECT_LE(record.place.bottom, 600);
}

TEST_F(Managed, ClosesOnlyWindowsWithASystemMenu) {
    // The box has a caption but no WS_SYSMENU, so a request to close it must come to nothing.
    HWND box = open({100, 100, 300, 200}, WS_POPUP | WS_CAPTION),
         window = open({100, 300, 300, 400}, mainStyle);
    ASSERT_TRUE(runUntil([&] { return count("focus " + std::to_string(window & 0xFF)); }));
    for (HWND each : {box, window}) another.askManager(each, "_NET_CLOSE_WINDOW", {});
    xcb_flush(another.xcb);
    EXPECT_TRUE(runUntil([&] { return count("close"); }));
    // The box was asked first, but its event might come late. Without this wait the count could be
    // 1 too early.
    runUntil([] { return false; }, 100);
    EXPECT_EQ(count("close"), 1);
}

TEST_F(Managed, TakesTheKeyboardFromNobodyWhoHasGoneOn) {
    for (const auto telling : {Terminal::inItsWindow, Terminal::inAnotherWindow, Terminal::nowhere})
        for (const bool goesOn : {false, true}) {
            Terminal terminal(telling);
            terminal.type(); // starts the client
            usleep(10'000);  // as long as people need at least
            display = openX11Display();
            usleep(telling == Terminal::nowhere ? 250'000 : 10'000); // or that key may be yet to be released
            // This key comes after the display was opened, so it says that the user has gone on,
            // while the one above only started the client.
            if (goesOn) terminal.type();
            const HWND window = open({100, 100, 400, 300}, mainStyle);
            display->activate(window);
            // True means that the terminal has lost the keyboard. When it should keep it, 300 ms
            // of waiting have to do, otherwise there are up to 5 seconds.
            EXPECT_EQ(runUntil([&] { return !terminal.hasFocus(); }, goesOn ? 300 : 5000), !goesOn);
        }
}

// He selects text, and has held Shift since before the start.
TEST_F(Managed, TakesTheKeyboardFromNobodyWhoHoldsOneKeyAndPressesAnother) {
    constexpr int shift = 50, right = 114;
    User user;
    for (const auto telling :
         {Terminal::inItsWindow, Terminal::inAnotherWindow, Terminal::notWhereItSays, Terminal::nowhere}) {
        Terminal terminal(telling);
        user.keyDown(shift);
        display = openX11Display();
        usleep(10'000);
        // This terminal tells no time of its last key, so the key stays down to be noticed. The
        // others tell it, and there a full stroke is enough.
        telling == Terminal::nowhere ? user.keyDown(right) : terminal.type(right);
        const HWND window = open({100, 100, 400, 300}, mainStyle);
        display->activate(window);
        EXPECT_FALSE(runUntil([&] { return !terminal.hasFocus(); }, 300)) << telling;
        // Both keys must be up before the next terminal starts, as the server keeps their state
        // between rounds.
        for (const int key : {right, shift}) user.keyUp(key);
    }
}

// He holds Enter for a while.
TEST_F(Managed, ComesToWhoIsSlowToLetGoOfTheKeyThatHasStartedItUnlessHeTypesOn) {
    constexpr int enter = 36;
    User user;
    holdClock({});
    setIdleHandler(nullptr);
    registerClass("window", DefWindowProcA);
    // Lets the client's message loop run for a while. It takes messages without dispatching them,
    // and the timer both wakes it and ends it.
    const auto run = [](UINT milliseconds) {
        SetTimer(0, 1, milliseconds, nullptr);
        for (MSG message{}; message.message != WM_TIMER;) GetMessageA(&message, 0, 0, 0);
        KillTimer(0, 1);
    };
    // The window should get the keyboard while Enter is still held and after it was let go, but
    // not once another key has followed.
    const struct { bool letsGo, goesOn; } cases[] = {{false, false}, {true, false}, {true, true}};
    for (const auto& [letsGo, goesOn] : cases) {
        Terminal terminal(Terminal::nowhere);
        user.keyDown(enter);
        setDisplay(openX11Display());
        // Enter is still down long after the display has opened. That alone must not count as
        // typing on.
        run(300);
        if (letsGo) user.keyUp(enter);
        run(100);
        if (goesOn) terminal.type();
        const HWND window =
            CreateWindowExA(0, "window", "", WS_CAPTION, 100, 100, 300, 200, 0, 0, nullptr, nullptr);
        ShowWindow(window, SW_SHOWNORMAL);
        // Stops as soon as the terminal loses the keyboard: after 5 seconds at most if it should,
        // after 300 ms if it shouldn't.
        for (int i = 0; i < (goesOn ? 3 : 50) && terminal.hasFocus(); ++i) run(100);
        EXPECT_EQ(terminal.hasFocus(), goesOn) << letsGo;
        user.keyUp(enter);
        DestroyWindow(window);
        setDisplay(nullptr);
    }
}

// The main window has gone at "Exit", and a refusal comes later.
TEST_F(Managed, ALateBoxTakesTheKeyboardFromNobodyWhoHasGoneOn) {
    for (const bool goesOn : {false, true}) {
        Terminal terminal;
        const HWND main = open({100, 100, 400, 300}, mainStyle);
        ASSERT_TRUE(runUntil([&] { return !terminal.hasFocus(); }));
        display->show(main, SW_HIDE);
        // Hiding the main window makes the manager give the keyboard back, and only then can the
        // user type in the terminal again.
        ASSERT_TRUE(runUntil([&] { return terminal.hasFocus(); }));
        if (goesOn) terminal.type();
        // The condition is true at once, so this dispatches exactly one time.
        runUntil([] { return true; }); // the client hears that it has lost the keyboard
        const HWND box = open({100, 100, 300, 200}, WS_POPUP | WS_CAPTION);
        display->activate(box);
        EXPECT_EQ(runUntil([&] { return !terminal.hasFocus(); }, goesOn ? 300 : 5000), !goesOn);
        for (HWND window : {main, box}) display->destroy(window);
    }
}

} // namespace
