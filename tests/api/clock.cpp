#include "tests/api/clock.h"

#include "base/eventlistener.h"
#include "base/map.h"
#include "wtk/events.h"
#include "wtk/timer.h"

namespace {
struct Timer {
    unsigned due, period;
    Reference<EventListener> listener;
    void* data;
    bool repeat;
};
} // namespace

static unsigned now, lastID;
static map<unsigned, Timer> timers;

unsigned addTimer(unsigned milliseconds, EventListener* listener, void* data, bool repeat) {
    timers.insertUnique({lastID, {now + milliseconds, milliseconds, listener, data, repeat}});
    return lastID++;
}

void removeTimerByID(unsigned id) { timers.erase(id); }

static unsigned find(EventListener* listener, void* data) {
    for (auto& [id, timer] : timers)
        if (timer.listener == listener && timer.data == data) return id;
    return noTimer;
}

void removeTimer(EventListener* listener, void* data) {
    for (unsigned id; (id = find(listener, data)) != noTimer;) timers.erase(id);
}

bool hasTimer(EventListener* listener, void* data) { return find(listener, data) != noTimer; }

unsigned countTimers() { return timers.size(); }

void passTime(unsigned milliseconds) {
    const unsigned end = now + milliseconds;
    for (;;) {
        auto next = timers.end();
        for (auto timer = timers.begin(); timer != timers.end(); ++timer)
            if (timer->value.due <= end && (next == timers.end() || timer->value.due < next->value.due))
                next = timer;
        if (next == timers.end()) break;
        const Timer fired = next->value;
        now = fired.due;
        if (fired.repeat)
            next->value.due += fired.period;
        else
            timers.erase(next);
        const Reference<TimerEvent> event = new TimerEvent(fired.data);
        fired.listener->onEvent(event);
    }
    now = end;
}
