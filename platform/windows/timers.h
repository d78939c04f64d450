#pragma once

#include <optional>

#include "platform/desktop.h"

// Timers wait here until the message queue has nothing else to hand out. A timer that is late fires once,
// however many periods it has missed.

struct DueTimer {
    HWND window;
    UINT id;
    void (*callback)(); // set only for a callback timer, which has no window
};

std::optional<DueTimer> takeDueTimer();
std::optional<std::uint64_t> nextTimerTime(); // when the next timer is due

// Callback timers, for the platform's own use: the queue calls the function instead of making a WM_TIMER.
void startCallbackTimer(void (*callback)(), UINT milliseconds);
void stopCallbackTimer(void (*callback)());
