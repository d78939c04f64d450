#pragma once

#include <functional>
#include <optional>

#include "platform/types.h"

// The one place where the process waits: GetMessageA sleeps in poll() on the display and on these descriptors
// until the next timer is due. Callbacks run on the one thread, from GetMessageA, menus and drags alike; they
// post messages and do no more.

// Watches a descriptor until removed. `events` and the callback's argument are poll()'s bits.
// Level-triggered: the callback runs again as long as the descriptor stays ready, so change the bits when
// nothing more is wanted. Watching again replaces bits and callback.
void watchDescriptor(int descriptor, short events, std::function<void(short ready)> callback);
void unwatchDescriptor(int descriptor);

// Runs a callback in the loop soon. The only call that other threads may make.
void runInLoop(std::function<void()> callback);

// Removes posted messages that nobody has taken yet (a cancelled look-up leaves none behind).
void removePosted(HWND window, UINT message, WPARAM wParam);

// Waits until a callback ran or the other descriptor can be read, at most so long (0: only looks, -1: for
// ever). For the message queue alone.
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

// For tests: GetMessageA asks this before it waits. True: it hands out an empty message instead.
void setIdleHandler(std::function<bool()> handler);

// Milliseconds since some start; GetTickCount() is its low half. In tests the clock stands still until they
// move it.
std::uint64_t monotonicMilliseconds();
void holdClock(std::optional<std::uint64_t> milliseconds); // nothing: it goes on
bool isClockHeld();
