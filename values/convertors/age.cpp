/*
 * Shows an uptime stamp as an age or a countdown and tells listeners each second that the text has
 * changed. The convertor is its own event source: the first listener starts a timer, each tick
 * starts the next one, and the timer stops when the last listener leaves. The two measuring
 * functions are the only difference between both kinds of convertor.
 */
#include "values/convertors/age.h"

#include "base/client.h"
#include "base/listeners.h"
#include "values/convertors/intervals.h"
#include "values/convertors/numbers.h"
#include "values/kit/valueconvertor.h"
#include "wtk/window/timer.h"

namespace {

class AgeConvertor : public ShownConvertor<unsigned>, public IEventSource {
public:
    using Measure = unsigned (*)(unsigned stamp, unsigned divisor);
    AgeConvertor(unsigned divisor, Measure measure)
        : divisor(divisor), measure(measure), tick(bindMember(this, &AgeConvertor::onTick)) {}
    // A timer left running would call onTick on a destroyed object.
    ~AgeConvertor() override { removeTimer(tick, nullptr); }

    bool isSet(const void* value) override { return valueAt<unsigned>(value) != neverHappened; }
    string describe() override { return "age"; }
    IEventSource* getEventSource() override { return this; }

    void addListener(EventListener* listener) override {
        listeners.add(listener);
        waitForTick();
    }
    void removeListener(EventListener* listener) override {
        listeners.remove(listener);
        if (listeners.empty()) removeTimer(tick, nullptr);
    }

protected:
    string print(const unsigned& value) override {
        return value == neverHappened ? string() : interval2string(measure(value, divisor), 1);
    }

private:
    void onTick(IEvent* event) {
        // A listener may drop the last outside reference to this convertor while it is told, and
        // `listeners` is still needed afterwards.
        const Reference<IEventSource> self = this;
        listeners.tell(event);
        if (!listeners.empty()) waitForTick();
    }
    // The timer may be running already: adding a listener starts it, even in the middle of a tick.
    void waitForTick() {
        if (!hasTimer(tick, nullptr)) addTimer(1000, tick, nullptr, false);
    }

    const unsigned divisor;
    const Measure measure;
    const Reference<EventListener> tick;
    Listeners listeners;
};

} // namespace

IConvertor* ageConvertor(unsigned divisor) { return new AgeConvertor(divisor, ageOf); }
IConvertor* countdownConvertor(unsigned divisor) { return new AgeConvertor(divisor, remainingUntil); }

unsigned ageOf(unsigned stamp, unsigned divisor) {
    // With a divisor of 100, a stamp of 500 is second 5, so at uptime 65 the age is 60. Comparing
    // first keeps the unsigned difference from wrapping.
    const unsigned then = stamp / partsOfOne(divisor), now = getUptime();
    return now < then ? then - now : now - then;
}

unsigned remainingUntil(unsigned stamp, unsigned divisor) {
    const unsigned then = stamp / partsOfOne(divisor), now = getUptime();
    return now < then ? then - now : 0;
}
