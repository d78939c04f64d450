#pragma once

#include <optional>

#include "platform/desktop.h"

// Timers wait here until the message queue has nothing else to hand out. One that is late fires once.

struct DueTimer {
    HWND window;
    UINT id;
    void (*callback)(); // of the layer's own timers, which have no window
};

std::optional<DueTimer> takeDueTimer();
std::optional<std::uint64_t> nextTimerTime(); // when the next one is due

// The layer's own: no message, a call from the queue.
void startCallbackTimer(void (*callback)(), UINT milliseconds);
void stopCallbackTimer(void (*callback)());
