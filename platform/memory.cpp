#include "platform/memory.h"

#include "platform/handles.h"

HWND MemoryDisplay::newWindowNumber() { return newHandle(); }

std::unique_ptr<Surface> MemoryDisplay::createSurface(int width, int height) {
    return std::make_unique<Surface>(width, height);
}

std::vector<Display::Monitor> MemoryDisplay::monitors() { return {{{0, 0, 1024, 768}, {0, 0, 1024, 768}}}; }

void MemoryDisplay::dispatch(DisplayListener& listener) {
    while (!events.empty()) {
        Event event = std::move(events.front());
        events.pop_front();
        event(listener);
    }
}
