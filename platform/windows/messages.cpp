/*
 * Feeds a program's message loop from one shared queue. GetMessageA takes what was posted, then
 * asks the input, paint and timer code in turn, and builds WM_PAINT, WM_TIMER and WM_QUIT only
 * when they are handed out. When nothing is left, it presents the windows, asks the idle handler
 * and sleeps until an event or the next timer. SendMessageA bypasses the queue and calls the
 * window's procedure directly.
 */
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
    // When the queue began to hand out messages after the last paints were done.
    std::optional<std::uint64_t> busySince;
    std::function<bool()> whenIdle;
};

Queue& queue() {
    // Never destroyed, so code that runs during static destruction can still use the queue.
    static auto& queue = *new Queue;
    return queue;
}

MSG newMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    return {window, message, wParam, lParam, GetTickCount(), lastMousePosition()};
}

bool takePosted(MSG& message) {
    if (!queue().posted.empty()) {
        message = queue().posted.front();
        queue().posted.pop_front();
        return true;
    }
    if (!queue().exitCode) return false;
    message = newMessage(0, WM_QUIT, static_cast<WPARAM>(*queue().exitCode), 0);
    // One call of PostQuitMessage yields one WM_QUIT.
    queue().exitCode.reset();
    return true;
}

bool takePaint(MSG& message) {
    // The `::` is needed, since the overload in this namespace hides the global function. Nothing
    // is marked as painted here: the window is found again until its invalid region is emptied, as
    // BeginPaint does.
    const HWND window = ::takePaint();
    if (window) message = newMessage(window, WM_PAINT, 0, 0);
    return window;
}

// Timers with a callback run right here and give no message, so the loop goes on to the next due
// timer.
bool takeTimer(MSG& message) {
    while (auto timer = takeDueTimer()) {
        if (timer->callback) {
            timer->callback();
            continue;
        }
        message = newMessage(timer->window, WM_TIMER, timer->id, 0);
        return true;
    }
    return false;
}

// Collects events from the display and the watched descriptors. Waits up to `milliseconds` for them, unless
// there is work to do already.
void gatherEvents(int milliseconds) {
    display().dispatch(inputQueue());
    // Checked after the first dispatch, so that input which has just arrived prevents the wait.
    const bool isBusy = !queue().posted.empty() || queue().exitCode || isInputWaiting() || isPictureWaiting();
    waitForCallbacks(isBusy ? 0 : milliseconds, display().descriptor());
    display().dispatch(inputQueue());
}

// A flood of messages would hold back paints and timers for ever. So after `patience` milliseconds of
// messages, paints go first for up to `turn` milliseconds, and then a due timer.
bool takeLatePaint(MSG& message) {
    // For example, with busySince at 1000, a call at 1010 returns false and one at 1025 may take a
    // paint. At 1045, or as soon as no paint is left, the windows are presented and the count
    // starts afresh.
    constexpr std::uint64_t patience = 20, turn = 20;
    const std::uint64_t now = monotonicMilliseconds();
    const std::uint64_t late = now - queue().busySince.value_or(now);
    if (!queue().busySince) queue().busySince = now;
    if (late < patience) return false;
    if (late < patience + turn && takePaint(message)) return true;
    presentWindows();
    queue().busySince.reset();
    return takeTimer(message);
}

int millisecondsToNextTimer() {
    auto next = nextTimerTime();
    if (!next || isClockHeld()) return -1;
    const std::uint64_t now = monotonicMilliseconds();
    // An overdue timer gives 0, as the unsigned difference would wrap around.
    return *next <= now ? 0 : static_cast<int>(std::min<std::uint64_t>(*next - now, INT_MAX));
}

} // namespace

BOOL GetMessageA(MSG* message, HWND, UINT, UINT) {
    while (!takeLatePaint(*message) && !takePosted(*message)) {
        gatherEvents(0);
        // Asks for posted messages again, because some may have been added while events were
        // gathered.
        if (takeInput(*message) || takePosted(*message) || takePaint(*message)) break;
        // Finished drawing must reach the screen before the loop can go to sleep.
        presentWindows();
        queue().busySince.reset();
        if (takeTimer(*message)) break;
        // True from the handler ends the wait with a WM_NULL, so the caller's loop gets a turn.
        if (queue().whenIdle && queue().whenIdle()) {
            *message = newMessage(0, WM_NULL, 0, 0);
            break;
        }
        gatherEvents(millisecondsToNextTimer());
    }
    return message->message != WM_QUIT;
}

void setIdleHandler(std::function<bool()> handler) { queue().whenIdle = std::move(handler); }

bool isMessageWaiting() {
    gatherEvents(0);
    auto timer = nextTimerTime();
    const bool waiting = !queue().posted.empty() || queue().exitCode || isInputWaiting() || takePaint() ||
                         (timer && *timer <= monotonicMilliseconds());
    // Nothing waits, so a program that polls here does not build up lateness as if it were
    // flooded.
    if (!waiting) queue().busySince.reset();
    return waiting;
}

LRESULT SendMessageA(HWND handle, UINT message, WPARAM wParam, LPARAM lParam) {
    Window* window = findWindow(handle);
    return window ? window->procedure(handle, message, wParam, lParam) : 0;
}

LRESULT DispatchMessageA(const MSG* message) {
    return SendMessageA(message->hwnd, message->message, message->wParam, message->lParam);
}

BOOL PostMessageA(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    // Window 0 is accepted: such a message belongs to no window.
    if (window && !findWindow(window)) return false;
    queue().posted.push_back(newMessage(window, message, wParam, lParam));
    return true;
}

// A second call before WM_QUIT is taken replaces the first exit code.
void PostQuitMessage(int exitCode) { queue().exitCode = exitCode; }

// lParam is not compared, so messages that differ only in it count as the same.
static auto isMessage(HWND window, UINT message, WPARAM wParam) {
    return [=](const MSG& posted) {
        return posted.hwnd == window && posted.message == message && posted.wParam == wParam;
    };
}

void removePosted(HWND window, UINT message, WPARAM wParam) {
    std::erase_if(queue().posted, isMessage(window, message, wParam));
}

bool isPosted(HWND window, UINT message, WPARAM wParam) {
    const auto& posted = queue().posted;
    return std::any_of(posted.begin(), posted.end(), isMessage(window, message, wParam));
}

// A pending exit code survives, as it is not kept among the posted messages.
void dropMessagesOf(HWND window) {
    std::erase_if(queue().posted, [&](const MSG& posted) { return posted.hwnd == window; });
}

LRESULT CallWindowProcA(WNDPROC procedure, HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    return procedure(window, message, wParam, lParam);
}
