// A user arranges the client's windows, leaves, and comes back. The programs are the real ones, on a desktop
// of their own. What is expected is waited for, as long as a busy machine may take.
#include <gtest/gtest.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <optional>
#include <thread>

#include "platform/drawing.h"
#include "tests/platform/print.h"
#include "tests/platform/x11/server.h"
#include "tests/program.h"

namespace {

using testdesk::Picture;

// Text as the client shows it: on its buttons and menus, or with COLOR_WINDOW in its tables and fields
Picture draw(const std::string& text, int background) {
    const HDC context = CreateCompatibleDC(0);
    SelectObject(context, GetStockObject(DEFAULT_GUI_FONT));
    const int length = static_cast<int>(text.size());
    SIZE size;
    GetTextExtentPoint32A(context, text.data(), length, &size);
    const HBITMAP bitmap = CreateCompatibleBitmap(context, size.cx, size.cy);
    SelectObject(context, bitmap);
    const RECT all{0, 0, size.cx, size.cy};
    // FillRect accepts a system colour in place of a brush if it is given as the index plus one.
    FillRect(context, &all, background + 1);
    SetBkMode(context, TRANSPARENT);
    TextOutA(context, 0, 0, text.data(), length);

    Picture picture{size.cx, size.cy, {}};
    for (int y = 0; y < size.cy; ++y)
        for (int x = 0; x < size.cx; ++x) {
            const COLORREF color = GetPixel(context, x, y);
            // GetPixel gives 0x00BBGGRR and a picture holds 0xRRGGBB, so red and blue change
            // places: 0x0000FF becomes 0xFF0000.
            picture.pixels.push_back((color & 0xFF) << 16 | (color & 0xFF00) | color >> 16);
        }
    // The context goes first, since a bitmap cannot be deleted while it is selected into one.
    DeleteDC(context);
    DeleteObject(bitmap);
    return picture;
}

bool isAt(const Picture& part, const Picture& whole, int left, int top) {
    for (int y = 0; y < part.height; ++y)
        for (int x = 0; x < part.width; ++x)
            if (part.at(x, y) != whole.at(left + x, top + y)) return false;
    return true;
}

// With and without a window manager
class Layout : public testing::TestWithParam<bool> {
protected:
    Layout() {
        if (GetParam()) manager.emplace();
    }

    // Tries the condition about every 20 milliseconds until it is true; false means that the time
    // has run out. The condition may run many times, so whatever it does besides looking must bear
    // repetition.
    static bool waitUntil(const std::function<bool()>& condition, int seconds = 40) {
        using Clock = std::chrono::steady_clock;
        for (const auto end = Clock::now() + std::chrono::seconds(seconds); Clock::now() < end;
             usleep(20'000))
            if (condition()) return true;
        return false;
    }

    // What the user sees

    std::optional<POINT> find(const std::string& text, int background = COLOR_BTNFACE) {
        // Looks for the exact pixels of the text, so it misses text on another background, in
        // another colour or partly covered. The loops keep the part within the screen, as isAt
        // does not check that itself.
        const Picture part = draw(text, background), screen = user.photograph();
        for (int y = 0; y + part.height <= screen.height; ++y)
            for (int x = 0; x + part.width <= screen.width; ++x)
                if (isAt(part, screen, x, y)) return POINT{x, y};
        return {};
    }

    // Takes whichever window has the focus, so the answer is about the client once the client has
    // it.
    RECT getMainWindow() { return user.getPlace(user.getFocus()); }

    // The frames that nothing covers: they have a black outline.
    std::vector<RECT> findFrames() {
        const RECT window = getMainWindow();
        const Picture screen = user.photograph();
        const auto isBlack = [&](int x, int y) {
            return x >= window.left && x < window.right && y >= window.top && y < window.bottom &&
                   screen.at(x, y) == 0;
        };
        std::vector<RECT> frames;
        for (int top = window.top; top < window.bottom; ++top)
            for (int left = window.left; left < window.right; ++left) {
                // A frame starts at a black pixel with no black to its left or above it. From
                // there its top and left edges are followed to their ends.
                if (!isBlack(left, top) || isBlack(left - 1, top) || isBlack(left, top - 1)) continue;
                int right = left, bottom = top;
                while (isBlack(right + 1, top)) ++right;
                while (isBlack(left, bottom + 1)) ++bottom;
                // Shapes of up to 50 pixels either way are passed over. The bottom and right edges
                // must be black throughout, so a window lying across one of them rules the frame
                // out. One is added at the end because a RECT excludes its right and bottom.
                bool closed = right > left + 50 && bottom > top + 50;
                for (int x = left; closed && x <= right; ++x) closed = isBlack(x, bottom);
                for (int y = top; closed && y <= bottom; ++y) closed = isBlack(right, y);
                if (closed) frames.push_back({left, top, right + 1, bottom + 1});
            }
        return frames;
    }
    bool showsFrame(const RECT& place) {
        const std::vector<RECT> frames = findFrames();
        return std::find(frames.begin(), frames.end(), place) != frames.end();
    }

    // The tick is any black pixel in the 15 columns that lie 5 to 19 pixels left of the label,
    // over 13 rows.
    bool isHidingPasswords() {
        const std::optional<POINT> text = find("Hide Passwords");
        EXPECT_TRUE(text);
        const Picture screen = user.photograph();
        for (int y = 0; text && y < 13; ++y)
            for (int x = 5; x < 20; ++x)
                if (screen.at(text->x - x, text->y + y) == 0) return true; // the tick
        return false;
    }

    // What the user does

    void startClient() {
        client.emplace(GRADEK, std::vector<std::string>{"127.0.0.1:" + router.waitForLine()});
        ASSERT_TRUE(comesToShow("Exit")) << client->getOutput();
    }
    bool comesToShow(const std::string& text, int background = COLOR_BTNFACE) {
        return waitUntil([&] { return find(text, background).has_value(); });
    }
    void click(const std::string& text) {
        std::optional<POINT> place;
        ASSERT_TRUE(waitUntil([&] { return (place = find(text)).has_value(); })) << text;
        user.click(place->x + 5, place->y + 6);
    }
    // A window manager that looks at each press first may swallow one that follows at once, and a busy
    // machine may part the two clicks: then the user tries again.
    void openRow(const std::string& cell, const std::string& labelOfForm) {
        ASSERT_TRUE(comesToShow(cell, COLOR_WINDOW)) << cell;
        const POINT place = *find(cell, COLOR_WINDOW);
        for (int tries = 0; tries < 3; ++tries) {
            user.click(place.x + 5, place.y + 6);
            usleep(100'000);
            user.click(place.x + 5, place.y + 6);
            if (waitUntil([&] { return find(labelOfForm).has_value(); }, 10)) return;
        }
        FAIL() << "no form opens for " << cell;
    }
    void drag(const POINT& from, int dx, int dy) {
        user.moveTo(from.x, from.y);
        user.press();
        user.moveTo(from.x + dx, from.y + dy);
        user.release();
    }
    void openTerminal(const RECT& wanted) {
        click("New Terminal");
        RECT place;
        ASSERT_TRUE(waitUntil([&] {
            // The frames asked for below are 220, 330 and 350 wide, so a width above 400 cannot be
            // that of a terminal already arranged.
            for (const RECT& frame : findFrames()) // the new one is the largest
                if (frame.right - frame.left > 400) return place = frame, true;
            return false;
        })) << client->getOutput();
        const LONG width = wanted.right - wanted.left, height = wanted.bottom - wanted.top;
        // Pulling the lower right corner leaves left and top alone, so the size is settled first
        // and the window is then moved by its title. The wait in between matters, as the second
        // drag starts from where the frame is by then.
        drag({place.right - 2, place.bottom - 2}, place.left + width - place.right,
             place.top + height - place.bottom);
        place = {place.left, place.top, place.left + width, place.top + height};
        ASSERT_TRUE(waitUntil([&] { return showsFrame(place); }));
        drag({place.left + 50, place.top + 12}, wanted.left - place.left, wanted.top - place.top);
        ASSERT_TRUE(waitUntil([&] { return showsFrame(wanted); }));
    }

    // Declared first and therefore destroyed last: the user, the window manager and the programs
    // all work on its desktop.
    Server server;
    User user;
    std::optional<WindowManager> manager;
    Program router{DEMO_ROUTER};
    std::optional<Program> client;
};

TEST_P(Layout, ComesBackWithTheNextStart) {
    const RECT window{20, 40, 770, 580};
    // They do not overlap, since findFrames leaves out what is covered, and they are listed as it
    // finds them, by top and then by left: 90 and 180, 90 and 420, 300 and 250.
    std::vector<RECT> frames{{180, 90, 400, 290}, {420, 90, 750, 250}, {250, 300, 600, 560}};

    startClient();
    ASSERT_TRUE(isHidingPasswords());
    click("Hide Passwords");
    ASSERT_TRUE(waitUntil([&] { return !isHidingPasswords(); }));
    ASSERT_TRUE(waitUntil([&] {
        user.place(user.getFocus(), window); // it may get the focus late
        return getMainWindow() == window;
    }));
    for (const RECT& frame : frames) ASSERT_NO_FATAL_FAILURE(openTerminal(frame));
    click("Exit");
    ASSERT_EQ(client->waitForEnd(), 0) << client->getOutput();
    EXPECT_EQ(client->getOutput().find("WARNING"), std::string::npos) << client->getOutput();

    startClient();
    // The result is ignored, so that the comparison below can print both lists if they differ.
    waitUntil([&] { return findFrames() == frames; });
    EXPECT_EQ(findFrames(), frames);
    EXPECT_EQ(getMainWindow(), window);
    EXPECT_FALSE(isHidingPasswords());
}

TEST_P(Layout, AChangedAddressComesBackInItsTableAndItsForm) {
    enum Key { end = 115, backspace = 22, five = 14 };
    startClient();
    click("IP");
    click("Addresses");
    ASSERT_TRUE(comesToShow("192.0.2.1/24", COLOR_WINDOW));
    // The place of the table alone, to compare with at the end, when Cancel has closed the form
    // that came back with it.
    const std::vector<RECT> table = findFrames();
    ASSERT_NO_FATAL_FAILURE(openRow("192.0.2.1/24", "Network:"));
    for (Key key : {end, backspace, five}) user.stroke(key);
    click("Apply");
    ASSERT_TRUE(waitUntil([&] { return find("Address:").has_value(); })) << "it is blue until it is saved";
    const std::vector<RECT> withForm = findFrames();
    click("Exit");
    ASSERT_EQ(client->waitForEnd(), 0) << client->getOutput();

    startClient();
    ASSERT_TRUE(comesToShow("Network:")) << client->getOutput();
    EXPECT_EQ(findFrames(), withForm);
    click("Cancel");
    EXPECT_TRUE(comesToShow("192.0.2.1/25", COLOR_WINDOW));
    waitUntil([&] { return findFrames() == table; });
    EXPECT_EQ(findFrames(), table);
}

// The sanitizer's search for leaks has its say in the exit code.
TEST_P(Layout, ARouterThatGoesUnderAnEditedFormIsTold) {
    enum Key { end = 115, backspace = 22, enter = 36 };
    startClient();
    click("IP");
    click("Addresses");
    ASSERT_NO_FATAL_FAILURE(openRow("192.0.2.1/24", "Network:"));
    // Leaves the form with a change that has not been applied when the router ends.
    for (Key key : {end, backspace}) user.stroke(key);
    router.askToEnd();
    ASSERT_TRUE(comesToShow("Router has been disconnected!")) << client->getOutput();
    EXPECT_TRUE(waitUntil([&] {
        // The box hears no key before the keyboard has rested, and may get the focus late.
        std::this_thread::sleep_for(std::chrono::milliseconds(700));
        user.stroke(enter);
        return !find("Router has been disconnected!");
    }));
    ASSERT_EQ(client->waitForEnd(), 0) << client->getOutput();
    EXPECT_EQ(client->getOutput().find("WARNING"), std::string::npos) << client->getOutput();
}

INSTANTIATE_TEST_SUITE_P(Desktops, Layout, testing::Bool(), [](const auto& desktop) {
    return desktop.param ? "WithAWindowManager" : "WithoutAWindowManager";
});

// A suite of its own, so that it can run with a window manager alone, while the tests of Layout
// run both ways.
class TakenKeyboard : public Layout {};

TEST_P(TakenKeyboard, StaysWithWhoHasGoneOnInAnotherProgram) {
    enum Key { enter = 36, r = 27 };
    Terminal terminal;
    // The user types before the client starts and then rests, so the client is expected to take
    // the focus when it appears.
    terminal.type(enter);
    startClient();
    EXPECT_TRUE(waitUntil([&] { return !terminal.hasFocus(); })) << "he has waited for it";
    click("Exit");
    ASSERT_EQ(client->waitForEnd(), 0) << client->getOutput();

    ASSERT_TRUE(waitUntil([&] { return terminal.hasFocus(); }));
    terminal.type(enter);
    // startClient would look at the screen without typing in between. Here the keys must go on
    // from the start, so the program is started directly.
    client.emplace(GRADEK, std::vector<std::string>{"127.0.0.1:" + router.waitForLine()});
    for (int i = 0; i < 200; ++i) { // a look at the screen takes as long as a quick start
        terminal.type(r);
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    ASSERT_TRUE(waitUntil([&] { return terminal.type(r), find("Exit").has_value(); }));
    // Watches for one more second, in case the client takes the focus only after its window has
    // appeared.
    EXPECT_FALSE(waitUntil([&] { return !terminal.hasFocus(); }, 1));
}

INSTANTIATE_TEST_SUITE_P(Desktops, TakenKeyboard, testing::Values(true));

} // namespace
