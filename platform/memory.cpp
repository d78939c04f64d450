/*
 * Plays the screen in memory. `tops` keeps the state and the presented pixels of each window, and
 * `order` the stacking from the lowest to the highest; `create`, `raise` and `destroy` keep the
 * two in step. Events wait in a queue until `dispatch` passes them to the listener.
 */
#include "platform/memory.h"

#include <algorithm>

#include "platform/handles.h"

// The pointer is good until the window is destroyed; other windows may come and go.
const MemoryDisplay::Shown* MemoryDisplay::find(HWND top) const {
    auto found = tops.find(top);
    return found == tops.end() ? nullptr : &found->second;
}

HWND MemoryDisplay::newWindowNumber() { return newHandle(); }

void MemoryDisplay::create(const TopWindow& top) {
    tops[top.window].top = top;
    raise(top.window);
}

void MemoryDisplay::change(const TopWindow& top) { tops[top.window].top = top; }

void MemoryDisplay::show(HWND top, int how) {
    tops[top].how = how;
    // The new place is queued, not reported at once, so the listener hears of it in `dispatch`.
    if (how == SW_SHOWMAXIMIZED)
        add([top](DisplayListener& listener) { listener.placeChanged(top, area, true); });
}

void MemoryDisplay::raise(HWND top) {
    std::erase(order, top);
    const bool above = tops[top].top.exStyle & WS_EX_TOPMOST;
    // A topmost window goes to the end, another just below the first topmost one. With T topmost,
    // raising A in A B T gives B A T.
    order.insert(above ? order.end()
                       : std::find_if(order.begin(), order.end(),
                                      [&](HWND other) { return tops[other].top.exStyle & WS_EX_TOPMOST; }),
                 top);
    // Owned windows follow their owner up. The loop needs a copy, because each inner call changes
    // `order`.
    const auto others = order;
    for (HWND other : others)
        if (other != top && tops[other].top.owner == top) raise(other);
}

void MemoryDisplay::destroy(HWND top) {
    tops.erase(top);
    std::erase(order, top);
}

std::unique_ptr<Surface> MemoryDisplay::createSurface(int width, int height) {
    return std::make_unique<Surface>(width, height);
}

void MemoryDisplay::present(HWND top, const Surface& surface, const Region& damage) {
    Shown& shown = tops[top];
    if (shown.width != surface.width || shown.height != surface.height) {
        shown.width = surface.width;
        shown.height = surface.height;
        // A new size clears the picture, so pixels outside `damage` stay 0 until they are
        // presented.
        shown.pixels.assign(std::size_t(surface.width) * surface.height, 0);
    }
    for (const auto& box : damage.rectangles()) {
        // Clips the box to the surface: from x -5 to 20 leaves 20 pixels from 0 on. A box wholly
        // outside gives a count of 0 or less and copies nothing.
        const int left = std::max(0, box.x1), count = std::min(box.x2, surface.width) - left;
        for (int y = std::max(0, box.y1); count > 0 && y < std::min(box.y2, surface.height); ++y)
            std::copy_n(surface.row(y) + left, count, &shown.pixels[std::size_t(y) * surface.width + left]);
    }
}

void MemoryDisplay::dispatch(DisplayListener& listener) {
    while (!events.empty()) {
        // Taken out of the queue before it runs, since an event may add others; those still run in
        // this call.
        const Event event = std::move(events.front());
        events.pop_front();
        event(listener);
    }
}
