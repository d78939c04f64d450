#pragma once

#include <deque>
#include <functional>
#include <map>
#include <vector>

#include "platform/display.h"

// A display that nobody sees: for tests, and for runs without a screen. It keeps what was presented, so a
// picture of it shows what a user would see, and events given to `add` arrive like a user's input. It also
// plays the window manager: it maximizes windows, and gives every window the size that it asks for.
class MemoryDisplay : public Display {
public:
    using Event = std::function<void(DisplayListener&)>;
    void add(Event event) { events.push_back(std::move(event)); }

    struct Shown {
        TopWindow top;
        int how = SW_HIDE;
        int width = 0, height = 0;
        std::vector<std::uint32_t> pixels;
        std::optional<Region> seen; // the visible part of an overlay; none: the whole window
    };
    const Shown* find(HWND top) const;
    const std::vector<HWND>& lowestFirst() const { return order; }

    POINT mouse{};
    UINT keys = 0;
    static constexpr RECT area{0, 0, 1024, 768};

    HWND newWindowNumber() override;
    void create(const TopWindow& top) override;
    void change(const TopWindow& top) override;
    void setIcon(HWND, HICON) override {}
    void makeOverlay(HWND top, const Region& seen) override { tops[top].seen = seen; }
    void show(HWND top, int how) override;
    void raise(HWND top) override;
    void activate(HWND top) override { raise(top); }
    void destroy(HWND top) override;

    std::unique_ptr<Surface> createSurface(int width, int height) override;
    void present(HWND top, const Surface& surface, const Region& damage) override;

    POINT mousePosition() override { return mouse; }
    UINT keyState() override { return keys; }
    void setCursor(HCURSOR) override {}
    void grabMouse(HWND) override {}

    std::vector<Monitor> monitors() override { return {{area, area}}; }
    bool canBlend() override { return true; }
    void beep() override {}

    int descriptor() override { return -1; }
    void dispatch(DisplayListener& listener) override;
    void flush() override {}

private:
    std::deque<Event> events;
    std::map<HWND, Shown> tops;
    std::vector<HWND> order;
};
