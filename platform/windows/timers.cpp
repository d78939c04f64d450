/*
 * Keeps window timers and callback timers in one unsorted list and hands out the one that is due
 * first. takeDueTimer moves a timer on to its next time before returning it, so timers repeat
 * until they are killed or stopped.
 */
#include "platform/windows/timers.h"

#include <algorithm>
#include <vector>

#include "platform/loop.h"
#include "platform/windows/window.h"

namespace {

struct Timer {
    HWND window;
    UINT id;
    UINT period;
    std::uint64_t due;
    void (*callback)();
};

std::vector<Timer>& timers() {
    static auto& timers = *new std::vector<Timer>;
    return timers;
}

// The pointer goes into the vector, so it holds only until a timer is added or removed.
Timer* nextTimer() {
    auto next = std::min_element(timers().begin(), timers().end(),
                                 [](const Timer& a, const Timer& b) { return a.due < b.due; });
    return next == timers().end() ? nullptr : &*next;
}

} // namespace

UINT SetTimer(HWND window, UINT id, UINT milliseconds, void*) {
    if (window && !findWindow(window)) return 0;
    KillTimer(window, id);
    timers().push_back(
        {window, id, std::max(milliseconds, 1u), monotonicMilliseconds() + milliseconds, nullptr});
    return id ? id : 1;
}

BOOL KillTimer(HWND window, UINT id) {
    return std::erase_if(timers(), [&](const Timer& timer) {
               // Callback timers also have window 0 and id 0; without this test KillTimer(0, 0)
               // would remove them.
               return timer.window == window && timer.id == id && !timer.callback;
           }) > 0;
}

void killTimersOf(HWND window) {
    std::erase_if(timers(), [&](const Timer& timer) { return timer.window == window; });
}

std::optional<std::uint64_t> nextTimerTime() {
    Timer* timer = nextTimer();
    return timer ? std::optional(timer->due) : std::nullopt;
}

std::optional<DueTimer> takeDueTimer() {
    const std::uint64_t now = monotonicMilliseconds();
    Timer* timer = nextTimer();
    if (!timer || timer->due > now) return std::nullopt;
    timer->due += timer->period;
    // Due at 100 with a period of 30 and taken at 175, it is next due at 205, not 130.
    if (timer->due <= now) timer->due = now + timer->period; // missed periods are skipped
    return DueTimer{timer->window, timer->id, timer->callback};
}

void startCallbackTimer(void (*callback)(), UINT milliseconds) {
    stopCallbackTimer(callback);
    timers().push_back({0, 0, milliseconds, monotonicMilliseconds() + milliseconds, callback});
}

void stopCallbackTimer(void (*callback)()) {
    std::erase_if(timers(), [&](const Timer& timer) { return timer.callback == callback; });
}
