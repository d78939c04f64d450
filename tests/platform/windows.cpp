/*
 * Checks how windows are made, destroyed, focused, moved and painted, and what they hear of mouse
 * and keys. The static procedure passes messages on to the fixture, which notes the listed ones in
 * told as the window's name and a word, keeps the latest whole in last, calls the test's hook and
 * fills windows that have a colour. A test makes windows, mostly calls show to settle and clear
 * told, acts, and compares told or the picture. The client area of main begins at 100, 100 on the
 * screen, its caption adding no frame, so screen points are 100 greater than its own.
 */
#include <gtest/gtest.h>

#include <functional>
#include <map>
#include <random>

#include "platform/desktop.h"
#include "platform/drawing.h"
#include "platform/handles.h"
#include "platform/loop.h"
#include "platform/testing.h"
#include "tests/platform/windowclass.h"

namespace {

constexpr std::uint32_t red = 0xFF0000, green = 0x00FF00, blue = 0x0000FF;

// Windows that write down what they are told, and fill themselves with a colour.
class Windows : public testing::Test {
protected:
    Windows() {
        testdesk::start();
        // The procedure is static and finds the fixture through this. It has to be set before the
        // first window is made, as messages come during the making.
        only = this;
        for (auto [name, style] : {std::pair{"plain", 0u}, {"clicks", CS_DBLCLKS}, {"stretch", CS_HREDRAW}}) {
            registerClass(name, handle, style);
        }
        main = make("main", WS_CAPTION | WS_SYSMENU | WS_CLIPCHILDREN, {100, 100, 400, 300}, 0);
    }
    ~Windows() override {
        // The hook refers to variables of the test, which are gone by now, while DestroyWindow
        // still sends messages.
        onMessage = nullptr;
        DestroyWindow(main);
    }

    HWND make(const std::string& name, DWORD style, RECT place, HWND parent, DWORD exStyle = 0,
              const char* kind = "plain") {
        // The place is given by its edges, but the call wants a size: 100, 100, 400, 300 is 300
        // wide and 200 high.
        const HWND window =
            CreateWindowExA(exStyle, kind, name.c_str(), style, place.left, place.top,
                            place.right - place.left, place.bottom - place.top, parent, 0, nullptr, nullptr);
        // Messages sent during the making come before the name is known. The ones for creation
        // aren't listed, so no entry without a name arises from them.
        names[window] = name;
        return window;
    }
    HWND show(HWND window) {
        ShowWindow(window, SW_SHOWNA);
        testdesk::settle();
        // What showing itself brought is dropped, so that a test's expectation begins with its own
        // first deed.
        told.clear();
        return window;
    }

    static LRESULT handle(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
        return only->answer(window, message, wParam, lParam);
    }
    LRESULT answer(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
        static const std::map<UINT, std::string> listed{{WM_DESTROY, "destroy"},
                                                        {WM_NCDESTROY, "gone"},
                                                        {WM_SETFOCUS, "focus"},
                                                        {WM_KILLFOCUS, "focus lost"},
                                                        {WM_WINDOWPOSCHANGED, "placed"},
                                                        {WM_PAINT, "paint"},
                                                        {WM_LBUTTONDOWN, "press"},
                                                        {WM_LBUTTONUP, "release"},
                                                        {WM_LBUTTONDBLCLK, "double"},
                                                        {WM_MOUSEMOVE, "move"},
                                                        {WM_KEYDOWN, "key"},
                                                        {WM_KEYUP, "key up"},
                                                        {WM_CHAR, "character"},
                                                        {WM_SYSKEYDOWN, "alt key"},
                                                        {WM_CLOSE, "close"},
                                                        {WM_MOUSEWHEEL, "wheel"}};
        auto text = listed.find(message);
        if (text != listed.end()) told.push_back(names[window] + " " + text->second);
        if (message == WM_ACTIVATE) told.push_back(names[window] + (wParam ? " active" : " inactive"));
        last = {window, message, wParam, lParam, 0, {}};
        // The hook comes after last is filled, so it can read wParam there, and before the default
        // handling. It may destroy windows in the middle of a message.
        if (onMessage) onMessage(window, message);
        if (message == WM_PAINT && fills.contains(window)) {
            PAINTSTRUCT paint;
            const HDC context = BeginPaint(window, &paint);
            // Keeps what was invalid, in client coordinates. The fill covers the whole client
            // area, but drawing is clipped to the invalid part, so the picture shows whether the
            // right part was painted.
            painted = paint.rcPaint;
            const HBRUSH brush = CreateSolidBrush(fills[window]);
            RECT area;
            GetClientRect(window, &area);
            FillRect(context, &area, brush);
            DeleteObject(brush);
            EndPaint(window, &paint);
            return 0;
        }
        return DefWindowProcA(window, message, wParam, lParam);
    }

    void fill(HWND window, std::uint32_t pixel) { // swaps red and blue
        // Pixels have red in the high byte, a COLORREF has it in the low one: 0xFF0000 becomes
        // 0x0000FF, and green stays as it is.
        fills[window] = (pixel & 0xFF) << 16 | (pixel & 0xFF00) | pixel >> 16;
        InvalidateRect(window, nullptr, false);
    }

    using Told = std::vector<std::string>;
    static inline Windows* only = nullptr;
    std::map<HWND, std::string> names;
    std::map<HWND, COLORREF> fills;
    std::function<void(HWND, UINT)> onMessage;
    Told told;
    MSG last{};
    RECT painted{};
    HWND main;
};

TEST_F(Windows, AreMadeHiddenAndPaintWhenTheyAreShown) {
    std::vector<UINT> heard;
    onMessage = [&](HWND, UINT message) { heard.push_back(message); };
    const HWND pane = make("pane", WS_CHILD, {0, 0, 100, 100}, main);
    const HWND popup = make("popup", WS_POPUP | WS_VISIBLE, {10, 10, 20, 20}, pane);
    // Each window hears just these two, the popup no more than the pane, although it asks for
    // WS_VISIBLE. It stays hidden until ShowWindow.
    EXPECT_EQ(heard, (std::vector{WM_NCCREATE, WM_CREATE, WM_NCCREATE, WM_CREATE}));
    EXPECT_FALSE(IsWindowVisible(popup));
    EXPECT_EQ(GetParent(popup), pane); // its owner

    heard.clear();
    ShowWindow(popup, SW_SHOWNA);
    EXPECT_EQ(heard, std::vector{WM_WINDOWPOSCHANGED});
    testdesk::settle();
    // Painting waits for the loop, and the erasing is part of handling the paint message.
    EXPECT_EQ(heard, (std::vector{WM_WINDOWPOSCHANGED, WM_PAINT, WM_ERASEBKGND}));
    EXPECT_EQ(GetActiveWindow(), 0u);
}

TEST_F(Windows, PaintAfterOtherMessagesButNotTooLate) {
    show(main);
    auto nextMessage = [&] {
        MSG message;
        GetMessageA(&message, 0, 0, 0);
        // The paint has to be dispatched, since the window stays invalid until it is painted and
        // WM_PAINT would come again.
        DispatchMessageA(&message);
        return message.message;
    };
    testdesk::advance(30);
    InvalidateRect(main, nullptr, false);
    PostMessageA(main, WM_APP, 0, 0);
    EXPECT_EQ(nextMessage(), WM_APP);
    EXPECT_EQ(nextMessage(), WM_PAINT);

    InvalidateRect(main, nullptr, false);
    int others = 0;
    // There is always another message in the queue, which would hold back the paint for good if it
    // merely came last. The clock goes on by 5 milliseconds a turn; the paint must come through
    // within 100 turns, but after at least two other messages.
    for (PostMessageA(main, WM_APP, 0, 0); nextMessage() != WM_PAINT; ++others) {
        ASSERT_LT(others, 100);
        PostMessageA(main, WM_APP, 0, 0);
        holdClock(monotonicMilliseconds() + 5);
    }
    EXPECT_GT(others, 1);
}

TEST_F(Windows, AreToldOfTheirEndFromTheTopDownAndGoFromTheBottomUp) {
    const HWND pane = make("pane", WS_CHILD, {0, 0, 100, 100}, main);
    make("high", WS_CHILD, {0, 0, 10, 10}, pane);
    make("low", WS_CHILD, {0, 0, 10, 10}, pane);
    make("popup", WS_POPUP, {0, 0, 10, 10}, pane);
    told.clear();
    EXPECT_TRUE(DestroyWindow(main));
    // The popup is owned by the pane, not its child, and has gone completely before main hears of
    // its own end.
    EXPECT_EQ(told, (Told{"popup destroy", "popup gone", "main destroy", "pane destroy", "high destroy",
                          "low destroy", "high gone", "low gone", "pane gone", "main gone"}));
    EXPECT_FALSE(DestroyWindow(main));
    EXPECT_EQ(GetLastError(), ERROR_INVALID_WINDOW_HANDLE);
}

TEST_F(Windows, MayDestroyOthersWhileTheyAreToldOfTheirEnd) {
    const HWND pane = make("pane", WS_CHILD, {0, 0, 100, 100}, main);
    const HWND other = make("other", WS_CHILD, {0, 0, 10, 10}, main);
    // This takes a sibling out of main's children while main's end is still going through them.
    onMessage = [&](HWND window, UINT message) {
        if (window == pane && message == WM_DESTROY) DestroyWindow(other);
    };
    DestroyWindow(main);
    EXPECT_FALSE(IsWindow(pane));
    EXPECT_FALSE(IsWindow(other));
}

TEST_F(Windows, MayDestroyTheirOwnerWhileTheyEnd) {
    const HWND box = make("box", WS_POPUP | WS_CAPTION, {0, 0, 10, 10}, main);
    // The end of main reaches the box again, whose own end is still under way.
    onMessage = [&](HWND window, UINT message) {
        if (window == box && message == WM_DESTROY) DestroyWindow(main);
    };
    DestroyWindow(box);
    EXPECT_FALSE(IsWindow(box));
    EXPECT_FALSE(IsWindow(main));
}

TEST_F(Windows, ThatAreMadeInOneThatEndsGoWithIt) {
    std::vector<HWND> late;
    onMessage = [&](HWND window, UINT message) {
        // Both messages of main's end are used, and at each a child and a popup are tried, which
        // makes four.
        if (window != main || (message != WM_DESTROY && message != WM_NCDESTROY)) return;
        for (DWORD style : {WS_CHILD, WS_POPUP}) {
            late.push_back(make("late", style, {0, 0, 10, 10}, main));
            ShowWindow(late.back(), SW_SHOWNA);
        }
    };
    DestroyWindow(main);
    // This counts the attempts, whatever handle came back. The loop just asks that the handles can
    // be used and that no window remains afterwards.
    ASSERT_EQ(late.size(), 4u);
    for (HWND window : late) {
        SetWindowTextA(window, "still there");
        DestroyWindow(window);
        EXPECT_FALSE(IsWindow(window));
    }
}

TEST_F(Windows, ThatCouldNotBeMadeHearNothingMore) {
    EXPECT_EQ(make("none", WS_CHILD, {0, 0, 1, 1}, main, 0, "unknown"), 0u);
    EXPECT_EQ(GetLastError(), ERROR_CANNOT_FIND_WND_CLASS);
    // Makes the next creation fail although its class is known. No message of an end may then be
    // told.
    testdesk::failNext("CreateWindowExA");
    told.clear();
    EXPECT_EQ(make("failed", WS_CHILD, {0, 0, 1, 1}, main), 0u);
    EXPECT_EQ(told, Told{});
}

// In some weeks a client makes more objects than a handle has numbers.
TEST_F(Windows, StayWhenTheNumbersOfHandlesBeginAnew) {
    const HBRUSH brush = CreateSolidBrush(GetSysColor(COLOR_WINDOW));
    fill(main, red);
    show(main);
    // Handles are taken until one is no greater than the one before, which is where the numbers
    // begin anew.
    for (HANDLE last = 0, next; (next = newHandle()) > last;) last = next;
    for (int i = 0; i < 20; ++i) {
        // These windows and brushes get numbers from the start again and have to pass over the
        // ones main and the old brush still hold.
        const HWND child = make("new", WS_CHILD, {0, 0, 10, 10}, main);
        ASSERT_EQ(GetParent(child), main);
        ASSERT_GT(CreateSolidBrush(blue), 0xFFFFu); // no system colour
    }
    // Four is the length of "main", so the handle still leads to the same window.
    EXPECT_EQ(GetWindowTextLengthA(main), 4);
    const HDC context = GetDC(main);
    const RECT area{0, 0, 10, 10};
    FillRect(context, &area, brush);
    ReleaseDC(main, context);
    testdesk::settle();
    EXPECT_EQ(testdesk::window(main).at(5, 5), GetSysColor(COLOR_WINDOW));
}

TEST_F(Windows, FocusMovesBeforeTheCallReturns) {
    const HWND a = make("a", WS_CHILD, {0, 0, 10, 10}, main), b = make("b", WS_CHILD, {0, 0, 10, 10}, main);
    show(main);
    EXPECT_EQ(SetFocus(a), 0u);
    // Focus for a child first activates its top window. That window takes the focus itself before
    // the child gets it.
    EXPECT_EQ(told, (Told{"main active", "main focus", "main focus lost", "a focus"}));
    told.clear();
    EXPECT_EQ(SetFocus(a), a);
    EXPECT_EQ(told, Told{});
    EXPECT_EQ(SetFocus(b), a);
    EXPECT_EQ(told, (Told{"a focus lost", "b focus"}));
    told.clear();
    EXPECT_EQ(SetFocus(0), b);
    EXPECT_EQ(told, Told{"b focus lost"});
    EXPECT_EQ(GetFocus(), 0u);
}

TEST_F(Windows, TellOfInactivityBeforeTheFocusGoes) {
    const HWND field = make("field", WS_CHILD, {0, 0, 10, 10}, main);
    show(main);
    SetFocus(field);
    told.clear();
    testdesk::switchTo(0);
    EXPECT_EQ(told, (Told{"main inactive", "field focus lost"}));
    EXPECT_EQ(GetActiveWindow(), 0u);
    told.clear();
    testdesk::switchTo(main);
    // The focus comes back to main, not to the field that had it.
    EXPECT_EQ(told, (Told{"main active", "main focus"}));
}

TEST_F(Windows, BehindAMessageBoxTakeNoInputUntilItIsClosed) {
    show(main);
    SetFocus(main);
    const HWND box = make("box", WS_POPUP | WS_CAPTION, {150, 150, 200, 200}, main);
    show(box);
    EnableWindow(main, false);
    testdesk::stroke('A');
    testdesk::click(110, 110);
    // Neither the key nor the click at main is told as such. What is told is that activity and
    // focus pass from main to its box.
    EXPECT_EQ(told, (Told{"main inactive", "box active", "main focus lost", "box focus"}));
    testdesk::closeWindow(box); // without a system menu it has no close button
    EXPECT_TRUE(IsWindow(box));
    onMessage = [&](HWND window, UINT message) {
        if (window != box || message != WM_DESTROY) return;
        // This runs while the box still exists, so main can be active again by the time the box is
        // gone.
        EnableWindow(main, true);
        SetActiveWindow(main);
    };
    DestroyWindow(box);
    EXPECT_EQ(GetFocus(), main);
}

TEST_F(Windows, LieBelowThePopupsOfTheirChildren) {
    const HWND pane = make("pane", WS_CHILD, {0, 0, 100, 100}, main);
    // Its owner is a child, but it has to stay above main even when a click brings main to the
    // front.
    const HWND list = make("list", WS_POPUP, {110, 110, 150, 150}, pane);
    ShowWindow(list, SW_SHOWNA);
    show(main);
    testdesk::click(300, 200); // makes the window active; the popup never is
    EXPECT_EQ(GetActiveWindow(), main);
    EXPECT_EQ(WindowFromPoint({120, 120}), list);
    testdesk::click(120, 120);
    EXPECT_EQ(GetActiveWindow(), main);
}

TEST_F(Windows, GetTheMouseWhereItIs) {
    const HWND pane = make("pane", WS_CHILD, {10, 10, 100, 100}, main);
    // It covers the pane's upper left part, but a disabled child lets the mouse through to its
    // parent.
    const HWND off = make("off", WS_CHILD | WS_DISABLED, {0, 0, 50, 50}, pane);
    ShowWindow(off, SW_SHOWNA);
    ShowWindow(pane, SW_SHOWNA);
    show(main);
    testdesk::moveMouse(115, 120);
    EXPECT_EQ(told, Told{"pane move"});
    // The pane's corner is at 110, 110 on the screen, so 115, 120 is 5, 10 within it, with y in
    // the upper half.
    EXPECT_EQ(last.lParam, 10 << 16 | 5);
    EXPECT_EQ(WindowFromPoint({115, 120}), pane);
    EXPECT_EQ(WindowFromPoint({99, 120}), 0u);
    told.clear();
    testdesk::turnWheel(-120); // unanswered, it goes on to the parent
    EXPECT_EQ(told, (Told{"pane wheel", "main wheel"}));
    EXPECT_EQ(static_cast<short>(HIWORD(last.wParam)), -120);
    // Unlike a move, the wheel tells the place in screen coordinates.
    EXPECT_EQ(last.lParam, 120 << 16 | 115);
}

TEST_F(Windows, ThatCaptureTheMouseGetItFromEverywhere) {
    const HWND pane = make("pane", WS_CHILD, {10, 10, 100, 100}, main);
    ShowWindow(pane, SW_SHOWNA);
    show(main);
    EXPECT_EQ(SetCapture(pane), 0u);
    testdesk::moveMouse(20, 30);
    EXPECT_EQ(told, Told{"pane move"});
    // Left of and above the pane the coordinates are negative: 20 and 30 less 110 are -90 and -80.
    // Without the cast to short they would read as large positive numbers.
    EXPECT_EQ(static_cast<short>(LOWORD(last.lParam)), -90);
    EXPECT_EQ(static_cast<short>(HIWORD(last.lParam)), -80);
    EXPECT_EQ(SetCapture(main), pane);
    ReleaseCapture();
    told.clear();
    testdesk::moveMouse(20, 31);
    EXPECT_EQ(told, Told{});
}

TEST_F(Windows, HearWhenTheMouseHasLeftThem) {
    ShowWindow(make("pane", WS_CHILD, {10, 10, 100, 100}, main), SW_SHOWNA);
    show(main);
    std::string left;
    onMessage = [&](HWND window, UINT message) {
        // This message isn't among the listed ones, so the hook collects the names.
        if (message == WM_MOUSELEAVE) left += names[window];
    };
    // The last way leaves main disabled, after which the mouse no longer enters the pane; it has
    // to stay last.
    const struct {
        const char* where;
        std::function<void()> go;
        const char* left;
    } ways[] = {{"within", [] { testdesk::moveMouse(116, 121); }, ""},
                {"away", [] { testdesk::moveMouse(20, 30); }, "pane"},
                {"to another program with the keys", [] { testdesk::switchTo(0); }, "pane"},
                {"behind a box",
                 [this] {
                     EnableWindow(main, false);
                     testdesk::moveMouse(116, 121);
                     testdesk::moveMouse(117, 121);
                 },
                 "pane"}};
    for (const auto& [where, go, expected] : ways) {
        testdesk::moveMouse(115, 120);
        go();
        // The exchange empties the string for the next way and also shows that the leaving was
        // told once, not twice.
        EXPECT_EQ(std::exchange(left, ""), expected) << where;
    }
}

TEST_F(Windows, MayGoWhenAnotherProgramGivesThemTheFocus) {
    const HWND list = show(make("list", WS_POPUP, {110, 110, 150, 150}, main));
    onMessage = [&](HWND window, UINT message) {
        // The list goes in the middle of being activated, before it could be given the focus.
        if (window == list && message == WM_ACTIVATE) DestroyWindow(list);
    };
    testdesk::switchTo(list);
    EXPECT_FALSE(IsWindow(list));
}

TEST_F(Windows, OnlySomeKnowDoubleClicks) {
    const HWND plain = make("plain", WS_CHILD, {0, 0, 50, 50}, main);
    const HWND clicks = make("clicks", WS_CHILD, {50, 0, 100, 50}, main, 0, "clicks");
    ShowWindow(plain, SW_SHOWNA);
    ShowWindow(clicks, SW_SHOWNA);
    show(main);
    SetActiveWindow(main);
    auto pressesAt = [&](int x, int pause) {
        testdesk::moveMouse(x, 110);
        // A long pause keeps the first press from pairing with the last one of the previous call.
        testdesk::advance(1000);
        told.clear();
        for (int i = 0; i < 3; ++i) {
            testdesk::press();
            testdesk::release();
            testdesk::advance(pause);
        }
        std::string all;
        // Cuts off the window's name, so that "clicks press" becomes "press".
        for (auto& entry : told) all += entry.substr(entry.find(' ') + 1) + " ";
        return all;
    };
    EXPECT_EQ(pressesAt(110, 100), "press release press release press release ");
    // A double click uses up both presses, and the third starts afresh instead of making another
    // double.
    EXPECT_EQ(pressesAt(160, 100), "press release double release press release ");
    // 501 milliseconds between the presses is too slow for a double click.
    EXPECT_EQ(pressesAt(160, 501), "press release press release press release ");
}

TEST_F(Windows, GetKeysWithTheirCharacters) {
    show(main);
    SetFocus(main);
    told.clear();
    testdesk::keyDown('A');
    testdesk::keyDown('A');
    EXPECT_EQ(told, (Told{"main key", "main character", "main key", "main character"}));
    EXPECT_EQ(last.wParam, UINT('a'));
    // Bit 30 says that the key was down already, so this character comes from a repeat.
    EXPECT_TRUE(last.lParam & 1 << 30);
    testdesk::keyUp('A');
    EXPECT_EQ(told.back(), "main key up");

    const struct {
        int key;
        bool shift, control;
        WPARAM character;
    } cases[] = {{'C', false, true, 3},
                 {VK_BACK, false, true, 0x7F},
                 {'1', true, false, '!'},
                 {VK_BACK, false, false, 8}};
    for (auto [key, shift, control, character] : cases) {
        WPARAM got = 0;
        short shiftState = 0;
        onMessage = [&](HWND, UINT message) {
            // The Shift state is read while the message is handled, because the stroke is over by
            // the time the test looks. A negative value means that the key is held.
            if (message == WM_CHAR) got = last.wParam, shiftState = GetKeyState(VK_SHIFT);
        };
        testdesk::stroke(key, shift, control);
        EXPECT_EQ(got, character);
        EXPECT_EQ(shiftState < 0, shift);
    }
    onMessage = nullptr;
    told.clear();
    testdesk::stroke(VK_DELETE);
    // Delete has no character, unlike Backspace above.
    EXPECT_EQ(told, (Told{"main key", "main key up"}));
    testdesk::stroke(VK_F4, false, false, true);
    EXPECT_FALSE(IsWindow(main)); // Alt+F4 closes
}

TEST_F(Windows, PaintAroundTheirChildrenAndHigherSiblings) {
    fill(main, red);
    const HWND high = make("high", WS_CHILD | WS_BORDER, {40, 40, 90, 90}, main);
    const HWND low = make("low", WS_CHILD, {10, 10, 60, 60}, main);
    fill(low, green);
    fill(high, blue);
    ShowWindow(low, SW_SHOWNA);
    ShowWindow(high, SW_SHOWNA);
    show(main);
    auto colors = [&] {
        const auto picture = testdesk::window(main);
        // In turn these points lie on main alone, on low alone, where both overlap, and on the
        // border of high.
        return std::vector{picture.at(5, 5), picture.at(20, 20), picture.at(50, 50), picture.at(40, 40)};
    };
    // The sibling made first lies above the later one. Its border is drawn in black, outside its
    // client area.
    EXPECT_EQ(colors(), (std::vector{red, green, blue, 0u}));

    SetWindowPos(low, HWND_TOP, 0, 0, 0, 0, SWP_NOSIZE | SWP_NOMOVE);
    testdesk::settle();
    EXPECT_EQ(colors(), (std::vector{red, green, green, green}));
    EXPECT_EQ(told, (Told{"low placed", "low paint"}));
    // The overlap is 40 to 60 in main, which is 30 to 50 counted from low's corner at 10, 10.
    EXPECT_EQ(painted, (RECT{30, 30, 50, 50})); // only what was hidden

    told.clear();
    ShowWindow(low, SW_HIDE);
    testdesk::settle();
    EXPECT_EQ(colors(), (std::vector{red, red, blue, 0u}));
    EXPECT_EQ(testdesk::screen().at(105, 105), red);
}

TEST_F(Windows, KeepTheirPixelsWhenTheyMove) {
    fill(main, red);
    const HWND pane = make("pane", WS_CHILD, {10, 10, 60, 60}, main);
    fill(pane, green);
    ShowWindow(pane, SW_SHOWNA);
    show(main);
    SetWindowPos(pane, 0, 30, 20, 0, 0, SWP_NOSIZE | SWP_NOZORDER);
    testdesk::settle();
    // The pane isn't asked to paint, as its pixels move along. Main paints what the pane left
    // behind.
    EXPECT_EQ(told, (Told{"pane placed", "main paint"}));
    const auto picture = testdesk::window(main);
    // Moved to 30, 20 with its size of 50, the pane covers 30 to 79 across and 20 to 69 down. The
    // points lie just inside and just outside its corners.
    for (auto [x, y, color] :
         {std::tuple{29, 20, red}, {30, 19, red}, {30, 20, green}, {79, 69, green}, {80, 69, red}})
        EXPECT_EQ(picture.at(x, y), color) << x << "," << y;
}

// The colour of the uppermost window at a point of its parent's client area.
std::uint32_t colorAt(const std::map<HWND, COLORREF>& fills, HWND window, POINT point) {
    // Goes from the top of the order down. The first visible child that holds the point decides,
    // and looks through its own children in the same way.
    for (HWND child = GetTopWindow(window); child; child = GetWindow(child, GW_HWNDNEXT)) {
        RECT area;
        POINT corner{0, 0};
        GetClientRect(child, &area);
        ClientToScreen(child, &corner);
        // The child's client corner goes to the screen and back into the parent's coordinates,
        // which gives the offset to subtract from the point.
        ScreenToClient(window, &corner);
        const POINT inside{point.x - corner.x, point.y - corner.y};
        if (IsWindowVisible(child) && inside.x >= 0 && inside.y >= 0 && inside.x < area.right &&
            inside.y < area.bottom)
            return colorAt(fills, child, inside);
    }
    // No visible child is there, so the window's own colour shows. A window without one would make
    // at throw, so the caller has to fill them all.
    return fills.at(window);
}

TEST_F(Windows, ShowTheRightPictureAfterAnyChanges) {
    // The fixed seed gives the same 200 steps in every run, so a failure can be repeated. The
    // modulo below keeps this true with any library, as the standard distributions may differ.
    std::mt19937 random(7);
    auto any = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    std::vector<HWND> windows{main};
    SetWindowPos(main, 0, 100, 100, 50, 50, SWP_NOZORDER);
    fill(main, 0x101010);
    for (int i = 1; i < 12; ++i) {
        const char* kind = i % 3 ? "plain" : "stretch";
        // A parent is drawn from the windows made so far, which makes a random tree without
        // circles.
        const HWND parent = windows[std::size_t(any(i))];
        windows.push_back(make("any", WS_CHILD | WS_CLIPCHILDREN, {0, 0, 30, 30}, parent, 0, kind));
        // These are greys, which read the same with red and blue swapped. That is why colorAt can
        // return values from fills for comparison with pixels. The greatest, 11 times 0x14, is 220
        // and fits a byte.
        fill(windows.back(), static_cast<std::uint32_t>(i) * 0x141414);
    }
    ShowWindow(main, SW_SHOWNA);
    for (int step = 0; step < 200; ++step) {
        // Gives 1 to 11, so main itself is never changed.
        const HWND window = windows[std::size_t(1 + any(11))];
        switch (any(5)) {
        case 0:
            ShowWindow(window, SW_HIDE);
            break;
        case 1:
            SetWindowPos(window, HWND_TOP, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
            break;
        case 2:
            SetWindowPos(window, 0, 0, 0, any(60), any(60), SWP_NOMOVE | SWP_NOZORDER);
            break;
        case 3:
            // The offsets run from -10 to 59, so children also stick out of their parents or lie
            // wholly outside the 50 pixels of main.
            SetWindowPos(window, 0, any(70) - 10, any(70) - 10, 0, 0, SWP_NOSIZE | SWP_NOZORDER);
            break;
        default:
            ShowWindow(window, SW_SHOWNA);
        }
        // Two draws in three go on without a look.
        if (any(3)) continue; // several changes for one paint
        testdesk::settle();
        const auto picture = testdesk::window(main);
        for (int y = 0; y < 50; ++y)
            for (int x = 0; x < 50; ++x)
                ASSERT_EQ(picture.at(x, y), colorAt(fills, main, {x, y})) << step << ": " << x << "," << y;
    }
}

TEST_F(Windows, JoinWhatIsInvalidIntoOnePaint) {
    fill(main, red);
    show(main);
    for (RECT area : {RECT{10, 10, 20, 20}, RECT{30, 40, 50, 60}}) InvalidateRect(main, &area, false);
    testdesk::settle();
    EXPECT_EQ(told, Told{"main paint"});
    // One rectangle around both: the least left and top, the greatest right and bottom.
    EXPECT_EQ(painted, (RECT{10, 10, 50, 60}));

    const RECT area{1, 1, 5, 5};
    told.clear();
    InvalidateRect(main, &area, false);
    UpdateWindow(main);
    EXPECT_EQ(told, Told{"main paint"});
    testdesk::settle();
    // UpdateWindow has painted at once and left nothing invalid, so the loop adds no second paint.
    EXPECT_EQ(told, Told{"main paint"});

    LockWindowUpdate(main);
    fill(main, green);
    testdesk::settle();
    // While updates are locked the new colour isn't drawn; it appears after the unlocking.
    EXPECT_EQ(testdesk::window(main).at(0, 0), red);
    LockWindowUpdate(0);
    testdesk::settle();
    EXPECT_EQ(testdesk::window(main).at(0, 0), green);
}

TEST_F(Windows, ScrollTheirPixelsAndPaintTheRest) {
    fill(main, red);
    show(main);
    // Changes the colour without invalidating anything. From here on, what gets painted turns
    // green and what was merely moved keeps its colour.
    fills[main] = green;
    RECT line{0, 50, 300, 60};
    InvalidateRect(main, &line, false);
    testdesk::settle();

    const RECT area{0, 20, 300, 100};
    line = {0, 90, 300, 95};
    InvalidateRect(main, &line, false); // moves along
    ScrollWindowEx(main, 0, -10, &area, &area, 0, nullptr, SW_INVALIDATE);
    UpdateWindow(main);
    EXPECT_EQ(painted, (RECT{0, 80, 300, 100}));
    testdesk::settle();
    const auto picture = testdesk::window(main);
    for (auto [y, color] : {std::pair{39, red},
                            {40, green},
                            {49, green},
                            {50, red},
                            {80, green},
                            {84, green},
                            {85, red},
                            {90, green},
                            {99, green},
                            {100, red}})
        EXPECT_EQ(picture.at(5, y), color) << y;
}

TEST_F(Windows, MoveTogetherAtTheEndOfABatch) {
    const HWND a = make("a", WS_CHILD, {0, 0, 10, 10}, main), b = make("b", WS_CHILD, {0, 0, 10, 10}, main);
    told.clear();
    RECT placeOfB{};
    onMessage = [&](HWND window, UINT message) {
        // The first window told looks where the second one is, which shows that both had moved
        // before either heard of it.
        if (window == a && message == WM_WINDOWPOSCHANGED) GetWindowRect(b, &placeOfB);
    };
    HDWP batch = BeginDeferWindowPos(1);
    // A negative height counts as zero, as the client area below shows.
    batch = DeferWindowPos(batch, a, 0, 5, 5, 20, -3, SWP_NOZORDER);
    batch = DeferWindowPos(batch, b, 0, 7, 7, 20, 20, SWP_NOZORDER);
    EXPECT_EQ(told, Told{});
    EXPECT_TRUE(EndDeferWindowPos(batch));
    EXPECT_EQ(told, (Told{"a placed", "b placed"}));
    // The place 7, 7 within main is 107, 107 on the screen, and the size is 20.
    EXPECT_EQ(placeOfB, (RECT{107, 107, 127, 127}));
    RECT client;
    GetClientRect(a, &client);
    EXPECT_EQ(client, (RECT{0, 0, 20, 0}));
    // Ending a batch uses it up, so the same handle fails the second time, while an empty batch is
    // fine.
    EXPECT_FALSE(EndDeferWindowPos(batch));
    EXPECT_TRUE(EndDeferWindowPos(BeginDeferWindowPos(1)));
}

TEST_F(Windows, HaveFramesAsWideAsTheirStylesSay) {
    for (auto [style, exStyle, border] : {std::tuple{WS_CHILD, 0u, 0},
                                          {WS_CHILD | WS_BORDER, 0u, 1},
                                          {WS_CHILD | WS_BORDER, WS_EX_CLIENTEDGE, 3},
                                          {WS_POPUP | WS_CAPTION, 0u, 0}}) {
        const HWND window = make("framed", style, {20, 20, 120, 70}, main, exStyle);
        RECT frame{}, whole, client;
        AdjustWindowRectEx(&frame, style, false, exStyle);
        // Starting from an empty rectangle, the result is the frame alone: a border adds 1, the
        // client edge 2 more, and a caption nothing.
        EXPECT_EQ(frame, (RECT{-border, -border, border, border}));
        GetWindowRect(window, &whole);
        GetClientRect(window, &client);
        // The outer size is 100 by 50 and loses the border on both sides, which leaves 94 by 44
        // with a border of 3.
        EXPECT_EQ(client, (RECT{0, 0, 100 - 2 * border, 50 - 2 * border}));
        POINT corner{0, 0};
        ClientToScreen(window, &corner);
        EXPECT_EQ(corner.x, whole.left + border);
        DestroyWindow(window);
    }
}

TEST_F(Windows, RememberTheirPlaceWhileMaximized) {
    WINDOWPLACEMENT placement{sizeof placement, 0, SW_SHOWMAXIMIZED, {}, {}, {50, 60, 350, 260}};
    EXPECT_TRUE(SetWindowPlacement(main, &placement));
    testdesk::settle();
    RECT place;
    GetWindowRect(main, &place);
    // The size of the test's screen.
    EXPECT_EQ(place, (RECT{0, 0, 1024, 768}));
    EXPECT_EQ(GetActiveWindow(), main);
    GetWindowPlacement(main, &placement);
    EXPECT_EQ(placement.showCmd, 3u);
    // The place for the normal state was given along with the maximized one and must not be
    // replaced by the full screen.
    EXPECT_EQ(placement.rcNormalPosition, (RECT{50, 60, 350, 260}));
    ShowWindow(main, SW_SHOWNORMAL);
    GetWindowRect(main, &place);
    EXPECT_EQ(place, (RECT{50, 60, 350, 260}));
    testdesk::resizeWindow(main, {10, 10, 210, 110});
    EXPECT_EQ(told.back(), "main placed");
    GetWindowPlacement(main, &placement);
    // Resizing in the normal state changes the remembered place too.
    EXPECT_EQ(placement.rcNormalPosition, (RECT{10, 10, 210, 110}));
}

TEST_F(Windows, ShowACaretThatBlinksAndLeavesNoTrace) {
    fill(main, red);
    show(main);
    CreateCaret(main, 0, 1, 10);
    SetCaretPos(20, 20);
    auto caretAt = [&](int x, int y) {
        testdesk::settle();
        // The caret inverts what lies under it, so on red it reads 0x00FFFF.
        return testdesk::window(main).at(x, y) == (red ^ 0xFFFFFF);
    };
    EXPECT_FALSE(caretAt(20, 20));
    ShowCaret(main);
    // One pixel wide and ten high, it covers rows 20 to 29 of column 20 and nothing beside or
    // below.
    EXPECT_TRUE(caretAt(20, 20) && caretAt(20, 29) && !caretAt(20, 30) && !caretAt(21, 20));
    InvalidateRect(main, nullptr, false);
    // Painting over the caret must neither wipe it out nor invert it a second time.
    EXPECT_TRUE(caretAt(20, 20));
    ScrollWindowEx(main, 0, 5, nullptr, nullptr, 0, nullptr, 0);
    // Moved along with the pixels, the inverted rows would lie at 25 to 34. Row 32 shows that none
    // were carried off, while the caret stays where it was.
    EXPECT_TRUE(caretAt(20, 20) && !caretAt(20, 32));
    // Each 600 milliseconds take the caret from one phase of its blinking into the other.
    testdesk::advance(600);
    EXPECT_FALSE(caretAt(20, 20));
    testdesk::advance(600);
    EXPECT_TRUE(caretAt(20, 20));
    DestroyCaret();
    EXPECT_FALSE(caretAt(20, 20));
}

} // namespace
