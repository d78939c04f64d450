#pragma once

#include <deque>

#include "platform/display.h"

// A display that nobody sees: for tests, and for runs without a screen. What it was told to present stays in
// it, and the events put into it arrive as a user's.
class MemoryDisplay : public Display {
public:
    using Event = std::function<void(DisplayListener&)>;
    void add(Event event) { events.push_back(std::move(event)); }
    bool hasEvents() const { return !events.empty(); }

    POINT mouse{};
    UINT keys = 0;

    HWND newWindowNumber() override;
    void create(const TopWindow&) override {}
    void change(const TopWindow&) override {}
    void setIcon(HWND, HICON) override {}
    void show(HWND, int) override {}
    void raise(HWND) override {}
    void activate(HWND) override {}
    void destroy(HWND) override {}

    std::unique_ptr<Surface> createSurface(int width, int height) override;
    void present(HWND, Surface& surface, const Region&) override { surface.damage.clear(); }

    POINT mousePosition() override { return mouse; }
    UINT keyState() override { return keys; }
    void setCursor(HCURSOR) override {}
    void grabMouse(HWND) override {}

    std::vector<Monitor> monitors() override;
    void beep() override {}

    int descriptor() override { return -1; }
    void dispatch(DisplayListener& listener) override;
    void flush() override {}

private:
    std::deque<Event> events;
};
