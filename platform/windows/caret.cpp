#include "platform/windows/timers.h"
#include "platform/windows/window.h"

// The caret inverts pixels of its window's surface: drawn twice, it is gone. Whoever draws or moves pixels
// there holds a CaretPause meanwhile.

namespace {

constexpr UINT blinkTime = 530;

struct Caret {
    HWND window = 0;
    POINT place{};
    int width = 0, height = 0;
    bool wanted = false; // ShowCaret was called; the caret still blinks
    bool bright = false; // in the visible half of the blink
    int pauses = 0;

    std::weak_ptr<Surface> surface; // where it is drawn now
    Region drawn;
};

Caret& caret() {
    static auto& caret = *new Caret;
    return caret;
}

void invert(Surface& surface, const Region& area) {
    for (const auto& box : area.rectangles())
        for (int y = box.y1; y < box.y2; ++y)
            for (int x = box.x1; x < box.x2; ++x) surface.row(y)[x] ^= 0xFFFFFF;
    surface.damage.add(area);
}

void erase() {
    if (auto surface = caret().surface.lock()) invert(*surface, caret().drawn);
    caret().surface.reset();
    caret().drawn.clear();
}

void draw() {
    Window* window = caret().window ? findWindow(caret().window) : nullptr;
    if (!window || !caret().wanted || !caret().bright || caret().pauses || !caret().drawn.isEmpty()) return;
    auto surface = topOf(*window).surface;
    if (!surface) return;
    const POINT origin = clientCorner(*window);
    const POINT at{origin.x + caret().place.x, origin.y + caret().place.y};
    Region area = visibleArea(*window);
    area.intersect(clientOnSurface(*window));
    area.intersect(RECT{at.x, at.y, at.x + caret().width, at.y + caret().height});
    if (area.isEmpty()) return;
    invert(*surface, area);
    caret().surface = surface;
    caret().drawn = area;
}

void blink() {
    caret().bright = !caret().bright;
    erase();
    draw();
}

// After any change the caret shows at once, and its blinking starts anew.
void restart() {
    erase();
    caret().bright = true;
    stopCallbackTimer(blink);
    if (!caret().window || !caret().wanted) return;
    startCallbackTimer(blink, blinkTime);
    draw();
}

} // namespace

CaretPause::CaretPause(const Surface* surface) {
    if (caret().surface.lock().get() == surface) erase();
    ++caret().pauses;
}

CaretPause::~CaretPause() {
    --caret().pauses;
    draw();
}

void dropCaretOf(HWND window) {
    if (caret().window == window) DestroyCaret();
}

BOOL CreateCaret(HWND window, HBITMAP, int width, int height) {
    if (!findWindow(window)) return false;
    DestroyCaret();
    caret().window = window;
    caret().place = {};
    caret().width = width ? width : 1;
    caret().height = height;
    return true;
}

BOOL SetCaretPos(int x, int y) {
    caret().place = {x, y};
    restart();
    return caret().window != 0;
}

BOOL ShowCaret(HWND window) {
    if (!caret().window || window != caret().window) return false;
    caret().wanted = true;
    restart();
    return true;
}

BOOL DestroyCaret() {
    const bool was = caret().window;
    caret().wanted = false;
    restart();
    caret().window = 0;
    return was;
}
