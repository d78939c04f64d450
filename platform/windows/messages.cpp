#include <algorithm>
#include <climits>
#include <deque>

#include "platform/loop.h"
#include "platform/testing.h"
#include "platform/windows/timers.h"
#include "platform/windows/window.h"

// The queue. It hands out posted messages and what the user did first, then paints, then timers.

namespace {

struct Queue {
    std::deque<MSG> posted;
    std::optional<int> exitCode; // comes out after all that was posted
};

Queue& queue() {
    static auto& queue = *new Queue;
    return queue;
}

MSG newMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    return {window, message, wParam, lParam, GetTickCount(), display().mousePosition()};
}

bool takePosted(MSG& message) {
    if (!queue().posted.empty()) {
        message = queue().posted.front();
        queue().posted.pop_front();
        return true;
    }
    if (!queue().exitCode) return false;
    message = newMessage(0, WM_QUIT, static_cast<WPARAM>(*queue().exitCode), 0);
    queue().exitCode.reset();
    return true;
}

bool takeTimer(MSG& message) {
    auto timer = takeDueTimer();
    if (timer) message = newMessage(timer->window, WM_TIMER, timer->id, 0);
    return timer.has_value();
}

int millisecondsToNextTimer() {
    auto next = nextTimerTime();
    if (!next || isClockHeld()) return -1;
    const std::uint64_t now = monotonicMilliseconds();
    return *next <= now ? 0 : static_cast<int>(std::min<std::uint64_t>(*next - now, INT_MAX));
}

} // namespace

BOOL GetMessageA(MSG* message, HWND, UINT, UINT) {
    while (!takePosted(*message)) {
        waitForCallbacks(0);
        if (takePosted(*message)) break;
        if (takeTimer(*message)) break;
        waitForCallbacks(millisecondsToNextTimer());
    }
    return message->message != WM_QUIT;
}

bool isMessageWaiting() {
    waitForCallbacks(0);
    auto timer = nextTimerTime();
    return !queue().posted.empty() || queue().exitCode || (timer && *timer <= monotonicMilliseconds());
}

LRESULT SendMessageA(HWND handle, UINT message, WPARAM wParam, LPARAM lParam) {
    Window* window = findWindow(handle);
    return window ? window->procedure(handle, message, wParam, lParam) : 0;
}

BOOL TranslateMessage(const MSG*) { return false; }

LRESULT DispatchMessageA(const MSG* message) {
    return SendMessageA(message->hwnd, message->message, message->wParam, message->lParam);
}

BOOL PostMessageA(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (window && !findWindow(window)) return false;
    queue().posted.push_back(newMessage(window, message, wParam, lParam));
    return true;
}

void PostQuitMessage(int exitCode) { queue().exitCode = exitCode; }

void removePosted(HWND window, UINT message, WPARAM wParam) {
    std::erase_if(queue().posted, [&](const MSG& posted) {
        return posted.hwnd == window && posted.message == message && posted.wParam == wParam;
    });
}

void dropMessagesOf(HWND window) {
    std::erase_if(queue().posted, [&](const MSG& posted) { return posted.hwnd == window; });
}

LRESULT CallWindowProcA(WNDPROC procedure, HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    return procedure(window, message, wParam, lParam);
}

LRESULT DefWindowProcA(HWND handle, UINT message, WPARAM, LPARAM lParam) {
    Window* window = findWindow(handle);
    if (!window) return 0;
    switch (message) {
    case WM_NCCREATE:
        window->text = reinterpret_cast<const CREATESTRUCTA*>(lParam)->lpszName;
        return 1;
    case WM_CLOSE:
        DestroyWindow(handle);
        return 0;
    default:
        return 0;
    }
}
