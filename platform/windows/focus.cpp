#include <algorithm>

#include "platform/windows/window.h"

// Who gets the keys, and which top window is active. The state changes before the messages that tell about
// it; a window procedure may change the state again meanwhile, and then that later change holds.

namespace {

struct Focus {
    HWND focused = 0;  // gets the keys
    HWND active = 0;   // the active top window
    HWND capture = 0;  // gets the mouse
    bool away = false; // the user works with another program
};

Focus& state() {
    static auto& state = *new Focus;
    return state;
}

void moveFocus(HWND window) {
    const HWND before = std::exchange(state().focused, window);
    if (before == window) return;
    if (before) SendMessageA(before, WM_KILLFOCUS, window, 0);
    if (window && state().focused == window) SendMessageA(window, WM_SETFOCUS, before, 0);
}

// Asks the display for the keyboard, but not for a popup: there the keyboard stays with the popup's framed
// owner.
void askForKeyboard(Window& top) {
    if (!isDecorated(top.style) || !top.isVisible()) return;
    raise(top);
    if (!state().away) display().activate(top.handle);
}

} // namespace

static void activateTop(HWND top) {
    const HWND before = std::exchange(state().active, top);
    if (before == top) return;
    if (before) SendMessageA(before, WM_ACTIVATE, WA_INACTIVE, static_cast<LPARAM>(top));
    if (state().active != top) return;
    if (top) SendMessageA(top, WM_ACTIVATE, WA_ACTIVE, static_cast<LPARAM>(before));
    if (state().active == top && !isWithin(state().focused, top)) moveFocus(top);
}

void userWentTo(HWND top) {
    state().away = !top;
    activateTop(top);
}

void activateAfter(HWND top) {
    if (state().active != top) return;
    const Window* window = findWindow(top);
    auto mayWork = [&](const Window* next) {
        return next && next->handle != top && !next->isEnding && next->isVisible() && next->isEnabled() &&
               isDecorated(next->style);
    };
    Window* next = window && window->owner ? findWindow(window->owner) : nullptr;
    if (next) next = &topOf(*next);
    if (!mayWork(next)) {
        auto& tops = desktopRoot().children;
        auto found = std::find_if(tops.begin(), tops.end(), mayWork);
        next = found == tops.end() ? nullptr : *found;
    }
    if (next)
        SetActiveWindow(next->handle);
    else
        activateTop(0);
}

void forgetFocusOf(HWND window) {
    dropCaretOf(window);
    if (state().focused == window) state().focused = 0;
    if (state().active == window) state().active = 0;
    if (state().capture == window) state().capture = 0;
}

HWND SetFocus(HWND handle) {
    const HWND before = state().focused;
    if (handle == before) return before;
    if (handle) {
        Window* window = findWindow(handle);
        if (!window || !acceptsInput(*window)) return 0;
        Window& top = topOf(*window);
        if (top.handle != state().active) SetActiveWindow(top.handle);
        if (!IsWindow(handle)) return before;
    }
    moveFocus(handle);
    return before;
}

HWND GetFocus() { return state().focused; }

HWND SetActiveWindow(HWND top) {
    Window* window = findWindow(top);
    if (!window || !window->isTop()) return 0;
    const HWND before = state().active;
    askForKeyboard(*window);
    activateTop(top);
    return before;
}

HWND GetActiveWindow() { return state().active; }

HWND SetCapture(HWND window) {
    if (!findWindow(window)) return 0;
    return std::exchange(state().capture, window);
}

BOOL ReleaseCapture() {
    state().capture = 0;
    return true;
}

HWND GetCapture() { return state().capture; }
