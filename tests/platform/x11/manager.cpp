#include <unistd.h>

#include "platform/desktop.h"
#include "platform/x11/connection.h"
#include "server.h"

namespace {

// The display together with a real window manager
class Managed : public testing::Test {
protected:
    HWND open(const RECT& place, DWORD style) {
        TopWindow top;
        top.window = display->newWindowNumber();
        top.place = place;
        top.style = style;
        display->create(top);
        display->show(top.window, SW_SHOWNORMAL);
        return top.window;
    }

    bool runUntil(const std::function<bool()>& condition, int milliseconds = 5000) {
        return ::runUntil(*display, record, condition, milliseconds);
    }
    long count(const std::string& event) const {
        return std::count(record.events.begin(), record.events.end(), event);
    }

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
    EXPECT_GT(record.place.right - record.place.left, 780);
    display->show(window, SW_SHOWNORMAL);
    EXPECT_TRUE(runUntil([&] { return record.place == RECT{100, 100, 400, 300}; }));
}

TEST_F(Managed, MakesRoomForTheTitle) {
    open({0, 0, 800, 600}, mainStyle);
    ASSERT_TRUE(runUntil([&] { return count("moved"); }));
    EXPECT_GT(record.place.top, 10);
    EXPECT_LE(record.place.bottom, 600);
}

TEST_F(Managed, ClosesOnlyWindowsWithASystemMenu) {
    HWND box = open({100, 100, 300, 200}, WS_POPUP | WS_CAPTION),
         window = open({100, 300, 300, 400}, mainStyle);
    ASSERT_TRUE(runUntil([&] { return count("focus " + std::to_string(window & 0xFF)); }));
    for (HWND each : {box, window}) another.askManager(each, "_NET_CLOSE_WINDOW", {});
    xcb_flush(another.xcb);
    EXPECT_TRUE(runUntil([&] { return count("close"); }));
    runUntil([] { return false; }, 100);
    EXPECT_EQ(count("close"), 1);
}

} // namespace
