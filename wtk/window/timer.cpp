#include "wtk/window/timer.h"

#include <cstdlib>

#include "base/listeners.h"
#include "base/log.h"
#include "base/map.h"
#include "wtk/window/events.h"
#include "wtk/window/nullwindow.h"

namespace {

// The platform's timer ids begin at 1; the ids that callers see are one less, and begin at 0.
class TimerManager {
public:
    TimerManager() : window(createNullWindow(WM_TIMER, bindMember(this, &TimerManager::onTimer))) {
        if (window->isRealized()) return;
        cout << "ERROR: TimerManager could not create null window" << endl;
        std::abort();
    }

    unsigned add(unsigned milliseconds, EventListener* listener, void* data, bool repeat) {
        if (++lastId == 0) ++lastId;
        SetTimer(window->getHandle(), lastId, milliseconds, nullptr);
        timers[lastId] = {listener, data, repeat};
        return lastId - 1;
    }

    void remove(unsigned platformId) {
        const auto found = timers.find(platformId);
        if (found != timers.end()) remove(found);
    }

    void remove(EventListener* listener, void* data) {
        const Reference<EventListener> kept = listener;
        for (auto at = timers.begin(); at != timers.end();)
            at = at->value.is(listener, data) ? remove(at) : ++at;
    }

    bool has(EventListener* listener, void* data) const {
        for (const auto& [id, timer] : timers)
            if (timer.is(listener, data)) return true;
        return false;
    }

private:
    struct Timer {
        Reference<EventListener> listener;
        void* data = nullptr;
        bool repeat = false;

        bool is(EventListener* otherListener, void* otherData) const {
            return listener.get() == otherListener && data == otherData;
        }
    };
    using Timers = map<unsigned, Timer>;

    void onTimer(MsgEvent* event) {
        const unsigned id = event->getCode();
        const auto found = timers.find(id);
        if (found == timers.end()) {
            KillTimer(window->getHandle(), id);
            return;
        }
        const Timer timer = found->value;
        if (!timer.repeat) remove(found);
        tell(timer.listener, new TimerEvent(timer.data));
    }

    Timers::iterator remove(Timers::iterator timer) {
        KillTimer(window->getHandle(), timer->key);
        const Reference<EventListener> leaving = timer->value.listener;
        return timers.erase(timer);
    }

    const Reference<IWindow> window;
    unsigned lastId = 0;
    Timers timers;
};

// Never destroyed: timers are removed until the very end of the process.
TimerManager& getTimerManager() {
    static auto& manager = *new TimerManager;
    return manager;
}

} // namespace

unsigned addTimer(unsigned milliseconds, EventListener* listener, void* data, bool repeat) {
    return getTimerManager().add(milliseconds, listener, data, repeat);
}

void removeTimerByID(unsigned id) { getTimerManager().remove(id + 1); }

void removeTimer(EventListener* listener, void* data) { getTimerManager().remove(listener, data); }

bool hasTimer(EventListener* listener, void* data) { return getTimerManager().has(listener, data); }
