#pragma once

#include <gtest/gtest.h>

#include "platform/desktop.h"
#include "platform/testing.h"
#include "wtk/window/idc.h"
#include "wtk/window/iwindow.h"
#include "wtk/winmgr/iapphooks.h"
#include "wtk/winmgr/mainloop.h"

// A test of windows: a fresh desktop in memory, on which the toolkit's own main loop handles every message.
class WindowTest : public testing::Test {
protected:
    WindowTest() {
        testdesk::start();
        testdesk::setStep([this] { processMessage(&hooks); });
    }
    ~WindowTest() override { testdesk::setStep(nullptr); }

    struct Hooks : IAppHooks {
        IWindow* start() override { return nullptr; }
    } hooks;
};

// A window on the desktop, without a border, that holds the windows under test.
class HostWindow : public IWindow {
public:
    explicit HostWindow(const Rect& place = {0, 0, 400, 300}) {
        setBounds(nullptr, place, 0);
        create(nullptr);
    }
    void realize(IWindow* parent) override { createLightCanvas(parent, WS_POPUP | WS_CLIPCHILDREN, 0); }
    bool isTopWindow() override { return true; }
    void paint(IDC* dc) override {
        dc->fillRect(getClientAreaBounds(), createSolidBrush(SysColor(COLOR_BTNFACE)));
    }
};

// One that the keyboard navigation works in.
class FrameWindow : public HostWindow {
public:
    void* cast(unsigned id) override { return id == 104 ? this : HostWindow::cast(id); }
};

// A lightweight window of a fixed size that shows its colour.
class Box : public IWindow {
public:
    explicit Box(const Point& size = {10, 10}, const Color& color = Color(255, 0, 0))
        : size(size), color(color) {}
    void realize(IWindow* parent) override { createLightweight(parent); }
    Point computeSize(int, int) override { return size; }
    void paint(IDC* dc) override { dc->fillRect(getBounds(), createSolidBrush(color)); }

    Point size;
    Color color;
};

inline void PrintTo(const Point& point, std::ostream* out) {
    *out << '(' << point.x << ", " << point.y << ')';
}

inline void PrintTo(const Rect& rect, std::ostream* out) {
    *out << '(' << rect.left << ", " << rect.top << ", " << rect.right << ", " << rect.bottom << ')';
}
