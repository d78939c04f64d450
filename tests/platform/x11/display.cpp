/*
 * Runs the X11 display against a real X server that has no window manager. The fixture starts the
 * server, injects input as a user would, and lets the display report events into a Record, whose
 * text the tests compare. What is on the screen is read back from the server over the user's own
 * connection. Several connections are at work, so tests make a round trip, often through
 * mousePosition(), before they look at what another connection has caused.
 */
#include <sys/shm.h>
#include <sys/syscall.h>
#include <unistd.h>
#include <xcb/sync.h>

#include "platform/codepage.h"
#include "platform/desktop.h"
#include "platform/x11/connection.h"
#include "tests/heap.h"
#include "tests/platform/x11/server.h"

// In a container the server may know another program's memory under the number of ours.
static bool isContainer = false;
// Stands in for the C library's shmat in this program. While isContainer is set, the caller gets a
// new segment of the same size instead of the one it named, so what it writes there never reaches
// the server.
extern "C" void* shmat(int number, const void* address, int flags) noexcept {
    shmid_ds wanted{};
    shmctl(number, IPC_STAT, &wanted);
    const int ours = isContainer ? shmget(IPC_PRIVATE, wanted.shm_segsz, IPC_CREAT | 0600) : number;
    // The bare system call, since calling shmat here would call this function again. On failure it
    // gives -1, which becomes the same (void*)-1 that callers of shmat expect.
    const long memory = syscall(SYS_shmat, ours, address, flags);
    // Must come after attaching: a segment marked for removal lives on until its last user
    // detaches, but one without users vanishes at once.
    if (isContainer) shmctl(ours, IPC_RMID, nullptr);
    return reinterpret_cast<void*>(memory);
}

namespace {

constexpr DWORD mainStyle = WS_CAPTION | WS_SYSMENU | WS_THICKFRAME | WS_MINIMIZEBOX | WS_MAXIMIZEBOX;

// Windows straight on the display, without a window manager
class X11 : public testing::Test {
protected:
    // The number it returns is also the X window's number, so tests hand it straight to
    // user.place() or manager.numbers(). Windows without the whole caption style are shown without
    // being activated.
    HWND open(const RECT& place, DWORD style = mainStyle, HWND owner = 0) {
        TopWindow top;
        top.window = display->newWindowNumber();
        top.owner = owner;
        top.place = place;
        top.style = style;
        display->create(top);
        display->show(top.window, style & WS_CAPTION ? SW_SHOWNORMAL : SW_SHOWNA);
        return top.window;
    }

    // Only the size of place matters, as the region counts from the window's own corner. The flush
    // sends the picture but doesn't wait for it, so a test that reads pixels afterwards needs a
    // round trip first.
    void paint(HWND window, const RECT& place, std::uint32_t color) {
        auto surface = display->createSurface(place.right - place.left, place.bottom - place.top);
        std::fill_n(surface->pixels, surface->width * surface->height, color);
        display->present(window, *surface, Region(RECT{0, 0, surface->width, surface->height}));
        display->flush();
    }

    // Waits for at least count events, then returns and clears all that have come, joined by "; ".
    // An unexpected extra event therefore shows up in the comparison, and after a timeout the text
    // is just shorter.
    std::string next(std::size_t count) { return take(*display, record, count); }

    // Has to stay the first member: it sets DISPLAY, which the user and the display read when they
    // connect. Members go in reverse order, so both have disconnected before the server stops.
    Server server;
    User user;
    std::unique_ptr<Display> display = openX11Display();
    Record record;
};

TEST_F(X11, KeepsNothingOfItsQuestionsForTheMonitors) {
    // The first call may set up things that stay, so the count starts after it.
    display->monitors();
    const std::size_t before = bytesOnHeap();
    for (int i = 0; i < 10; ++i) display->monitors();
    EXPECT_EQ(bytesOnHeap(), before);
}

TEST_F(X11, ShowsThePixelsOfAWindow) {
    const RECT place{100, 50, 400, 250};
    HWND window = open(place);
    ASSERT_TRUE(runUntil(*display, record, [&] { return !record.uncovered.isEmpty(); }));
    // The uncovered area counts from the window's corner: 400 - 100 = 300.
    EXPECT_EQ(record.uncovered.bounds().right, 300);

    auto surface = display->createSurface(300, 200);
    std::fill_n(surface->pixels, 300 * 200, 0x204060);
    // Row 7, column 5 of a window at 100,50 is the screen's pixel 105,57.
    surface->row(7)[5] = 0xFF8000;
    display->present(window, *surface, Region(RECT{0, 0, 300, 200}));
    display->mousePosition(); // by its answer the server has the picture
    // Changed only now, or the first picture might already carry it. The second one covers rows 0
    // to 7, so this pixel, 105,58 on the screen, has to keep its old color there.
    surface->row(8)[5] = 0xFF8000;
    display->present(window, *surface, Region(RECT{5, 0, 6, 8}));
    display->mousePosition();
    EXPECT_EQ(user.pixel(105, 57), 0xFF8000u);
    EXPECT_EQ(user.pixel(105, 58), 0x204060u);
    EXPECT_EQ(user.pixel(399, 249), 0x204060u);
    // The right edge is exclusive: 399 is the last column of the window, and 400 is the bare root.
    EXPECT_EQ(user.pixel(400, 249), 0u);
}

TEST_F(X11, ShowsItsOwnPixelsInAContainer) {
    // The fixture has opened its display by now, so the swap concerns memory that is attached from
    // here on. A picture left only in such memory would not show up in the pixel read below.
    isContainer = true;
    const RECT place{100, 50, 400, 250};
    const HWND window = open(place);
    ASSERT_TRUE(runUntil(*display, record, [&] { return !record.uncovered.isEmpty(); }));
    paint(window, place, 0x204060);
    display->mousePosition();
    EXPECT_EQ(user.pixel(105, 57), 0x204060u);
}

TEST_F(X11, TellsTheWindowManagerWhenANewSizeIsPainted) {
    HWND window = open({100, 50, 400, 250});
    ASSERT_TRUE(runUntil(*display, record, [&] { return !record.uncovered.isEmpty(); }));
    Connection manager;
    const std::uint32_t counter = manager.numbers(window, "_NET_WM_SYNC_REQUEST_COUNTER").at(0);
    // The lower half of the counter as the server has it, or 0 if there is no answer.
    const auto told = [&] {
        const auto reply =
            manager.answer(xcb_sync_query_counter_reply, xcb_sync_query_counter(manager.xcb, counter));
        return reply ? reply->counter_value.lo : 0;
    };
    // The values are the protocol, a time, and the number to report in two halves, low one first:
    // 7 and 0.
    manager.send(window, window, "WM_PROTOCOLS", {manager.atom("_NET_WM_SYNC_REQUEST"), 0, 7, 0, 0});
    // Events that the server has already sent come ahead of this answer, so dispatch finds them.
    display->mousePosition();
    display->dispatch(record);
    display->flush();
    EXPECT_EQ(told(), 0u) << "the size comes behind the number";

    user.place(window, {100, 50, 500, 350});
    // Leaves only what follows the new size, so that next(1) can't return an older event.
    record.events.clear();
    EXPECT_EQ(next(1), "moved");
    // Hearing of the new size isn't enough. The counter may reach 7 only when a picture of 400 by
    // 300 has been presented.
    EXPECT_EQ(told(), 0u);
    paint(window, {100, 50, 500, 350}, 0x204060);
    EXPECT_EQ(told(), 7u);
}

// A manager that tiles gives it to a window that the user lets float.
TEST_F(X11, NamesThePlaceOfAWindow) {
    const HWND window = open({100, 50, 400, 250});
    display->mousePosition(); // by its answer the server has the window
    Connection manager;
    const auto hints = manager.numbers(window, "WM_NORMAL_HINTS");
    ASSERT_EQ(hints.size(), 18u);
    // Word 0 holds the flags, words 1 to 4 the place and size: 100, 50, 400 - 100 = 300 and 250 -
    // 50 = 200.
    EXPECT_EQ(std::vector(&hints[1], &hints[5]), (std::vector<std::uint32_t>{100, 50, 300, 200}));
}

TEST_F(X11, GivesTheKeyboardToTheClickedWindow) {
    HWND first = open({0, 0, 200, 200}), second = open({300, 0, 500, 200});
    HWND popup = open({0, 300, 100, 400}, WS_POPUP, first);
    // Record writes the low byte of the window's number, so the expected text must cut it the same
    // way.
    auto focus = [](HWND window) { return "focus " + std::to_string(window & 0xFF); };
    display->activate(first);
    EXPECT_EQ(next(1), focus(first));
    user.click(310, 10);
    EXPECT_EQ(next(3), focus(second) + "; press 1 at 310,10; release 1 at 310,10");
    // X counts the right button as 3, the display reports it as 2. A focus event for the popup
    // would stand in the text too, so this also shows that clicking it leaves the keyboard where
    // it was.
    user.click(10, 310, 3);
    EXPECT_EQ(next(2), "press 2 at 10,310; release 2 at 10,310");
    user.stroke(38);
    EXPECT_EQ(next(2), "down 65 a; up 65");
    (void)popup;
}

TEST_F(X11, NamesKeysAndTheirCharacters) {
    display->activate(open({0, 0, 200, 200}));
    // Takes the focus event out of the way, so that the following texts hold keys alone.
    next(1);
    // These are the server's key codes, which name places on the keyboard. The numbers in the
    // expected texts are Windows key codes instead: 24 is the place of Q and arrives as 81.
    constexpr int shift = 50, control = 37, q = 24, c = 54, tab = 23, enter = 36, left = 113, del = 119,
                  back = 22, equals = 21, bracket = 35, backtick = 49;
    user.keyDown(shift);
    user.stroke(q);
    user.stroke(equals);
    user.stroke(tab);
    user.keyUp(shift);
    // Shift changes the text but not the key: "=" stays 187 and types "+". Tab keeps its tab
    // character, though X has a symbol of its own for Shift+Tab.
    EXPECT_EQ(next(8), "down 16; down 81 Q; up 81; down 187 +; up 187; down 9 \t; up 9; up 16");
    user.keyDown(control);
    user.stroke(c);
    user.stroke(back);
    user.keyUp(control);
    // Control turns C into character 3 and Backspace into 0x7F.
    EXPECT_EQ(next(6), "down 17; down 67 \x03; up 67; down 8 \x7F; up 8; up 17");
    user.keyDown(control);
    user.stroke(bracket);
    user.stroke(backtick);
    user.keyUp(control);
    // Control+] has a control character, 0x1D, while Control+` types nothing, so its event has no
    // text.
    EXPECT_EQ(next(6), "down 17; down 221 \x1D; up 221; down 192; up 192; up 17");
    for (int code : {enter, left, del}) user.stroke(code);
    EXPECT_EQ(next(6), "down 13 \r; up 13; down 37; up 37; down 46; up 46");
}

TEST_F(X11, FollowsTheUsersLayout) {
    display->activate(open({0, 0, 200, 200}));
    next(1);
    constexpr int control = 37, e = 26, c = 54, z = 52, one = 10, accent = 21, altGr = 108;
    // The layout is changed by another client, so the display hears of it only through events. The
    // condition that is never true keeps it dispatching for a while.
    auto choose = [&](const std::string& layout) {
        ASSERT_EQ(std::system(("setxkbmap " + layout).c_str()), 0);
        runUntil(
            *display, record, [] { return false; }, 100);
    };
    choose("de");
    user.stroke(accent);
    user.stroke(e);
    user.stroke(z);
    // The accent key makes no event by itself but joins the next letter to \xE9. The key at the
    // place of Z is Y here, and its number follows the layout: 89.
    EXPECT_EQ(next(4), "down 69 \xE9; up 69; down 89 y; up 89");
    user.keyDown(altGr);
    user.stroke(e);
    user.keyUp(altGr);
    EXPECT_EQ(next(4), "down 165; down 69 \x80; up 69; up 165"); // the euro sign

    choose("fr");
    user.stroke(one);
    // Unshifted, this key types "&" in French but is still reported as 49, the digit 1.
    EXPECT_EQ(next(2), "down 49 &; up 49");

    choose("ru");
    user.stroke(c); // a letter that the client can't write
    user.keyDown(control);
    user.stroke(c);
    user.keyUp(control);
    // A Cyrillic letter leaves the key at 67, its Latin number, so Control+C works in this layout
    // too.
    EXPECT_EQ(next(6),
              std::string("down 67 ") + missingLetterKey + "; up 67; down 17; down 67 \x03; up 67; up 17");
}

// Keyboards on the screen, and programs that type a password, give a spare key each letter in turn.
TEST_F(X11, FollowsAKeyThatIsGivenAnotherLetter) {
    display->activate(open({0, 0, 200, 200}));
    next(1);
    constexpr int a = 38;
    constexpr xcb_keysym_t uWithDots = 0xFC, lWithStroke = 0x1B3;
    // Types the plain letter first, so that a mapping the display may remember is there to go out
    // of date.
    user.stroke(a);
    next(2);
    for (auto [symbol, typed] : {std::pair{uWithDots, '\xFC'}, std::pair{lWithStroke, missingLetterKey}}) {
        // Goes over the same connection as the stroke, and the server takes one connection's
        // requests in order, so the new letter is in place before the key goes down.
        xcb_change_keyboard_mapping(user.xcb, 1, a, 1, &symbol);
        user.stroke(a);
        EXPECT_EQ(next(2), std::string("down 65 ") + typed + "; up 65");
    }
}

TEST_F(X11, RepeatsAHeldKey) {
    display->activate(open({0, 0, 200, 200}));
    next(1);
    user.keyDown(38);
    EXPECT_EQ(next(3).substr(0, 32), "down 65 a; down 65 a; down 65 a");
    user.keyUp(38);
    // Waits for the real release, which must be the last event. X may report each repeat as a
    // release and a press, and the count of 1 below shows that no such release gets through.
    runUntil(*display, record, [&] { return !record.events.empty() && record.events.back() == "up 65"; });
    EXPECT_EQ(std::count(record.events.begin(), record.events.end(), "up 65"), 1);
}

TEST_F(X11, TellsWhenAKeyWasPressed) {
    struct : Record {
        void keyChanged(int, bool, const std::string&, DWORD time) override { times.push_back(time); }
        std::vector<DWORD> times;
    } keys;
    display->activate(open({0, 0, 200, 200}));
    next(1);
    // With 500 the events lie unread for half a second. Their time must still be that of the
    // press, not that of reading them.
    for (const DWORD busy : {0, 500}) { // the client, until it hears of the key
        keys.times.clear();
        const DWORD before = GetTickCount();
        user.stroke(38);
        usleep(busy * 1000);
        ASSERT_TRUE(runUntil(*display, keys, [&] { return keys.times.size() == 2; }));
        // The 5 allows for clocks that differ slightly: a key stamped 2 ms before the start gives
        // 3, where the unsigned difference alone would wrap to a huge number. A time taken on
        // reading would give about 505 and fail.
        EXPECT_LT(keys.times[0] + 5 - before, 250u) << busy;
    }
}

// A shortcut of the desktop may take the keyboard away while keys are down.
TEST_F(X11, ForgetsKeysThatAreReleasedElsewhere) {
    HWND window = open({0, 0, 200, 200});
    display->activate(window);
    next(1);
    user.keyDown(50);
    EXPECT_EQ(next(1), "down 16");
    xcb_set_input_focus(user.xcb, XCB_INPUT_FOCUS_PARENT, user.root, XCB_CURRENT_TIME);
    xcb_flush(user.xcb);
    // The real release will go to another window, so the display has to report one itself when it
    // loses the focus. It comes here while the key is still down.
    EXPECT_EQ(next(2), "focus 0; up 16");
    user.keyUp(50);
}

TEST_F(X11, TellsWhenTheMouseGoesToAnotherProgramsWindow) {
    open({0, 0, 200, 200});
    open({200, 0, 400, 200});
    const OtherProgram other([] {
        User program;
        const xcb_window_t window = xcb_generate_id(program.xcb);
        xcb_create_window(program.xcb, 0, window, program.root, 50, 50, 100, 100, 0,
                          XCB_WINDOW_CLASS_INPUT_OUTPUT, 0, 0, nullptr);
        xcb_map_window(program.xcb, window);
        program.getFocus(); // it is there
        OtherProgram::isReady();
        // The window lives only as long as the connection, so the process must stay.
        pause();
    });
    record.mouse = true;
    // Returns the last event of one movement and drops the others. It needs at least one event, as
    // back() has no answer for an empty list.
    const auto lastAt = [&](int x, int y) {
        user.moveTo(x, y);
        display->mousePosition(); // the events come ahead of the answer
        display->dispatch(record);
        return std::exchange(record.events, {}).back();
    };
    EXPECT_EQ(lastAt(10, 10), "mouse 10,10");
    // 60,60 lies within our first window too, but the other program's window, from 50 to 150, is
    // on top there.
    EXPECT_EQ(lastAt(60, 60), "left");
    EXPECT_EQ(lastAt(20, 20), "mouse 20,20");
    EXPECT_EQ(lastAt(220, 20), "mouse 220,20");
    EXPECT_EQ(lastAt(500, 20), "left");
}

// The second window is opened after the popup, over the same place, and then activated. The popup
// belongs to the first window and must still be above both.
TEST_F(X11, KeepsPopupsAbove) {
    const RECT place{0, 0, 300, 300}, small{50, 50, 100, 100};
    HWND first = open(place), popup = open(small, WS_POPUP, first), second = open(place);
    paint(first, place, 0x111111);
    paint(second, place, 0x222222);
    paint(popup, small, 0x333333);
    display->activate(second);
    EXPECT_EQ(next(1), "focus " + std::to_string(second & 0xFF));
    // Painted again, since activating may have uncovered parts whose pixels the server has not
    // kept.
    paint(second, place, 0x222222);
    paint(popup, small, 0x333333);
    display->mousePosition();
    EXPECT_EQ(user.pixel(60, 60), 0x333333u);
    EXPECT_EQ(user.pixel(10, 10), 0x222222u);
}

TEST_F(X11, EndsTheProcessWhenTheServerGoesAway) {
    // The statement runs in a child process, so the exit doesn't end the test run. The child's
    // stop() clears its own copy of the process number, so the parent's server object still waits
    // for the server at its end.
    EXPECT_EXIT(
        {
            server.stop();
            runUntil(*display, record, [] { return false; });
        },
        testing::ExitedWithCode(1), "^The connection to the display has ended\n$");
}

// Does without the fixture, which would point DISPLAY to a running server.
TEST(X11Start, SaysWhyItCannotShowAWindow) {
    for (auto [name, reason] :
         {std::pair{"", "DISPLAY names no X server"}, {":4711", "\":4711\" can't be reached"}}) {
        setenv("DISPLAY", name, 1);
        EXPECT_EXIT(openX11Display(), testing::ExitedWithCode(1),
                    "^No display: .*" + std::string(reason) + "\n$");
    }
}

TEST_F(X11, MaximizesWithoutAWindowManager) {
    HWND window = open({100, 100, 300, 300});
    display->show(window, SW_SHOWMAXIMIZED);
    EXPECT_EQ(next(1), "maximized");
    // Nobody else sizes windows here, so the display itself must fill the screen, which is 800
    // wide.
    EXPECT_EQ(record.place.right, 800);
    display->show(window, SW_SHOWNORMAL);
    EXPECT_EQ(next(1), "moved");
    EXPECT_EQ(record.place.left, 100);
    EXPECT_EQ(record.place.right, 300);
}

} // namespace
