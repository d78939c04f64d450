#pragma once

class EventListener;

// Timers fire from the message loop, never inside another handler, and tell their listener with a TimerEvent
// that brings `data` back. A timer keeps its listener alive until the timer is removed or, when it doesn't
// repeat, has fired. Removing a timer that isn't running does nothing.

constexpr unsigned noTimer = 0xFFFFFFFF; // not 0: the first timer of a process has id 0

unsigned addTimer(unsigned milliseconds, EventListener* listener, void* data, bool repeat);
void removeTimerByID(unsigned id);
void removeTimer(EventListener* listener, void* data); // every timer with this listener and this data
bool hasTimer(EventListener* listener, void* data);
