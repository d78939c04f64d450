/*
 * Plays a user's mouse and keyboard against real windows on an X server and checks the focus,
 * text, menu choices and positions that result. A test hands run a list of steps; a timer of the
 * window carries out one per tick, while the message loop handles what the server sends back in
 * between. When the steps are used up, the next tick ends the loop and the test looks at the
 * outcome. The window procedure is a plain function and finds the running test through a static
 * pointer.
 */
#include "platform/desktop.h"

#include "platform/drawing.h"
#include "platform/loop.h"
#include "platform/x11/connection.h"
#include "tests/platform/windowclass.h"
#include "tests/platform/x11/server.h"

namespace {

// A user who does one thing after the other, while the client runs as it always does.
class DesktopOnX11 : public testing::Test {
protected:
    DesktopOnX11() {
        only = this;
        setDisplay(openX11Display());
        holdClock({}); // this user takes real time
        setIdleHandler(nullptr);
        registerClass("window", handle, 0, COLOR_BTNFACE + 1);
        window = CreateWindowExA(0, "window", "Title", WS_CAPTION | WS_SYSMENU | WS_CLIPCHILDREN, 50, 50, 300,
                                 200, 0, 0, nullptr, nullptr);
        edit = CreateWindowExA(WS_EX_CLIENTEDGE, "EDIT", "", WS_CHILD | ES_MULTILINE | WS_VSCROLL, 10, 10,
                               200, 59, window, 0, nullptr, nullptr);
        ShowWindow(edit, SW_SHOWNA);
        ShowWindow(window, SW_SHOWNORMAL);
        SetTimer(window, 1, 60, nullptr);
    }
    ~DesktopOnX11() override {
        // The window goes first, while there is still a display to destroy it on.
        DestroyWindow(window);
        setDisplay(nullptr);
    }

    static LRESULT handle(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
        if (message == WM_TIMER) only->doNext();
        // dropDown returns only when the menu is closed. Until then the menu's own loop must go on
        // delivering WM_TIMER, or the steps that use the menu would never run.
        if (message == WM_LBUTTONDOWN) only->dropDown();
        return DefWindowProcA(window, message, wParam, lParam);
    }
    void dropDown() { // below the mouse, as a button does while it is held
        const HMENU menu = CreatePopupMenu();
        MENUITEMINFOA item{};
        item.fMask = MIIM_ID | MIIM_TYPE;
        item.wID = 7;
        item.dwTypeData = "Item";
        item.cch = 4;
        InsertMenuItemA(menu, 0, true, &item);
        // With TPM_RETURNCMD the result is the entry's number, or 0 if the menu was left without a
        // choice. The initial -1 thus means that no menu has opened.
        chosen = TrackPopupMenuEx(menu, TPM_RETURNCMD, 100, 220, window, nullptr);
        DestroyMenu(menu);
    }
    void doNext() {
        // Quitting takes a tick of its own, so what the last step caused has one interval to
        // arrive. Tests that need longer add an empty step.
        if (next == steps.size()) return PostQuitMessage(0);
        steps[next++]();
    }
    void run(std::vector<std::function<void()>> what) {
        steps = std::move(what);
        next = 0;
        MSG message;
        while (GetMessageA(&message, 0, 0, 0)) {
            // Makes characters out of key presses; without it, typing would bring no text into the
            // edit.
            TranslateMessage(&message);
            DispatchMessageA(&message);
        }
    }
    std::string text() const {
        char buffer[100];
        GetWindowTextA(edit, buffer, sizeof buffer);
        return buffer;
    }

    static inline DesktopOnX11* only = nullptr;
    // Declared before user, so that the server runs before the user connects and until after the
    // user is gone.
    Server server;
    User user;
    HWND window, edit;
    int chosen = -1;
    std::vector<std::function<void()>> steps;
    std::size_t next = 0;
};

TEST_F(DesktopOnX11, TakesWhatTheUserTypesAndShowsIt) {
    constexpr int keyA = 38, keyB = 56, shift = 50;
    // The click gives the edit the focus. Shift is held over a step of its own, so the first key
    // gives "a" and the second "B".
    run({[&] { user.click(80, 75); }, [&] { user.stroke(keyA); }, [&] { user.keyDown(shift); },
         [&] { user.stroke(keyB); }, [&] { user.keyUp(shift); }});
    EXPECT_EQ(text(), "aB");
    EXPECT_EQ(GetFocus(), edit);
}

TEST_F(DesktopOnX11, OpensAndLeavesMenus) {
    SetWindowTextA(edit, "some text");
    // Adds up to 195: the menu opens at 75, its entries start 3 below, then come one entry of 19,
    // a separator of 7, four entries, another separator, and 8 more to land inside the last entry.
    constexpr int selectAll = 75 + 3 + 19 + 7 + 4 * 19 + 7 + 8;
    run({[&] { user.click(80, 75, 3); }, [&] { user.click(150, selectAll); }, [&] { user.click(80, 75, 3); },
         [&] { user.click(600, 500); }}); // the last one outside of all windows
    LONG ends[2];
    SendMessageA(edit, EM_GETSEL, 0, reinterpret_cast<LPARAM>(ends));
    EXPECT_EQ(ends[1] - ends[0], 9);
}

TEST_F(DesktopOnX11, PicksFromAMenuWithTheButtonHeld) {
    // (110, 210) lies below the edit, so the window itself gets the press and opens its menu at
    // (100, 220). (130, 230) is on the entry.
    run({[&] { user.moveTo(110, 210); }, [&] { user.press(); }, [&] { user.moveTo(130, 230); },
         [&] { user.release(); }});
    EXPECT_EQ(chosen, 7);
    // Otherwise the second check could pass on the first run's choice.
    chosen = -1;
    run({[&] { user.moveTo(110, 210); }, [&] { user.press(); }, [&] { user.release(); }, // stays open
         [&] { user.click(130, 230); }});
    EXPECT_EQ(chosen, 7);
}

// The window manager tells the client nothing when it moves the frame.
TEST_F(DesktopOnX11, HitsWhatTheUserClicksOnInAFrameThatHasMoved) {
    run({});
    const xcb_window_t frame = xcb_generate_id(user.xcb);
    // Keeps any window manager away from the frame, since the test plays that part itself.
    const std::uint32_t unmanaged = 1;
    xcb_create_window(user.xcb, 0, frame, user.root, 0, 0, 300, 220, 0, XCB_WINDOW_CLASS_INPUT_OUTPUT, 0,
                      XCB_CW_OVERRIDE_REDIRECT, &unmanaged);
    xcb_reparent_window(user.xcb, window, frame, 0, 20);
    xcb_map_window(user.xcb, frame);
    user.place(frame, {0, 0, 300, 220});
    const auto clickOnEdit = [&] {
        // Asks the server for the true place, so the click lands on the edit even if the client
        // still believes in the old one.
        const RECT place = user.getPlace(window);
        user.click(place.left + 30, place.top + 25);
    };
    const auto moveFrame = [&](LONG x, LONG y) {
        // Copies x and y, because the step runs after moveFrame has returned.
        return [=, this] { user.place(frame, {x, y, x + 300, y + 220}); };
    };
    // Without this the edit would still have the focus from the first click, and the check would
    // prove nothing.
    const auto leaveEdit = [&] { SetFocus(window); };
    run({clickOnEdit, leaveEdit, moveFrame(200, 300), clickOnEdit, [] {}});
    EXPECT_EQ(GetFocus(), edit);
    RECT place;
    GetWindowRect(window, &place);
    // The window sits 20 below the top of its frame: 300 + 20 gives 320, and its height of 200
    // gives 520.
    EXPECT_EQ(place, (RECT{200, 320, 500, 520}));

    Connection drag; // another program's, which says where on the screen the mouse is
    const auto dragIn = [&] {
        // The top byte of the second value is the version of the drag protocol, here 5.
        drag.send(window, window, "XdndEnter", {user.root, 5u << 24, 0, 0, 0});
        xcb_flush(drag.xcb);
    };
    // The mouse first goes where neither the old nor the new place of the window is, so that the
    // drag and not a mouse event brings the news.
    run({[&] { user.moveTo(700, 50); }, moveFrame(0, 0), dragIn, [] {}});
    GetWindowRect(window, &place);
    EXPECT_EQ(place, (RECT{0, 20, 300, 220}));
}

// The server has only two million numbers for us, and doesn't know of the windows within windows.
TEST_F(DesktopOnX11, KeepsItsWindowsWhenTheServersNumbersBeginAnew) {
    run({});
    const auto addChild = [this] {
        return CreateWindowExA(0, "EDIT", "text", WS_CHILD, 0, 0, 9, 9, window, 0, nullptr, nullptr);
    };
    std::vector<HWND> children;
    while (children.size() < 5) children.push_back(addChild());
    // Uses up numbers until one is not above the last, which means that counting has begun anew.
    // The 15 children made next must pass over the numbers of the windows that still exist.
    for (HWND last = 0, next; (next = display().newWindowNumber()) > last;) last = next;
    while (children.size() < 20) children.push_back(addChild());
    // If two children had been given the same number, destroying the second would fail.
    for (const HWND child : children) EXPECT_TRUE(DestroyWindow(child));
}

} // namespace
