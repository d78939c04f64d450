#pragma once

#include <functional>
#include <optional>

#include "platform/types.h"

// The one place where the process waits: GetMessageA sleeps in poll() on the display and on the watched
// descriptors until the next timer is due. Callbacks run on the main thread inside GetMessageA, also when a
// menu or a drag calls it; they must do no more than post messages.

// Watches a descriptor until removed. `events` and the callback's argument are poll()'s bits.
// Level-triggered: the callback runs again as long as the descriptor stays ready, so change the bits when
// nothing more is wanted. Watching the same descriptor again replaces its bits and its callback.
void watchDescriptor(int descriptor, short events, std::function<void(short ready)> callback);
void unwatchDescriptor(int descriptor);

// Runs a callback in the loop soon. The only call that other threads may make.
void runInLoop(std::function<void()> callback);

// Removes posted messages that nobody has taken yet (a cancelled look-up leaves none behind).
void removePosted(HWND window, UINT message, WPARAM wParam);
bool isPosted(HWND window, UINT message, WPARAM wParam); // and nobody has taken it yet

// Waits until a callback has run or the other descriptor can be read, for at most `milliseconds` (0: doesn't
// wait, -1: no limit). Only the message queue and the test desktop call this.
void waitForCallbacks(int milliseconds, int otherDescriptor = -1);

// Held by a menu or a drag while it runs a message loop of its own inside the handling of a message.
class InnerLoop {
public:
    InnerLoop() { ++depth; }
    ~InnerLoop() { --depth; }
    InnerLoop(const InnerLoop&) = delete;
    InnerLoop& operator=(const InnerLoop&) = delete;

    static inline int depth = 0;
};

// For tests: GetMessageA calls the handler before it waits. If the handler returns true, GetMessageA returns
// WM_NULL instead of waiting.
void setIdleHandler(std::function<bool()> handler);

// Milliseconds since some start; GetTickCount() is its low half. In tests the clock stands still until the
// test moves it.
std::uint64_t monotonicMilliseconds();
// The same, but this clock runs on while the machine sleeps, as the router does: ages and rates follow it.
// Timers and the patience with a link follow the other, or each awakening would end the link.
std::uint64_t sleeplessMilliseconds();
void holdClock(std::optional<std::uint64_t> milliseconds); // stops the clock there; nullopt: real time again
bool isClockHeld();
void addSleep(std::uint64_t milliseconds); // a test's machine has slept so long
