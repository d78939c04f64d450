#include "gen/slots/commands/whentold.h"

#include "api/object/iobject.h"
#include "api/object/savechange.h"
#include "api/routing/handler.h"
#include "api/routing/showerror.h"
#include "api/routing/silence.h"
#include "wtk/window/timer.h"

namespace {

// Listens to the settings as their form will: their owner follows only what somebody listens to. What it
// waits for keeps it alive.
class Wait : public IBase {
public:
    Wait(IObject* settings, const std::function<void()>& next) : settings(settings), next(next) {}

    void begin();
    void proceed();

private:
    bool isAwaited(EventListener* answered) const;
    void end(const nv::message& reply);

    const Reference<IObject> settings;
    const Reference<IObjectOwner> owner = settings->getOwner();
    const Reference<EventListener> follower = bindFunction([](IEvent*) {});
    std::function<void()> next; // empty once the wait is over
    unsigned timer = noTimer;
};

void Wait::begin() {
    const auto giveUp = [self = Reference<Wait>(this)](IEvent*) { self->end(makeError(ERROR_TIMEOUT)); };
    owner->addListener(settings, follower);
    timer = addTimer(longestSilence, bindFunction(giveUp), nullptr, false);
    proceed();
}

void Wait::proceed() {
    const auto onReply = [self = Reference<Wait>(this)](const nv::message& reply) {
        if (self->next) isError(reply) ? self->end(reply) : self->proceed();
    };
    if (!isAwaited(Reference(bindReply(onReply)))) end({});
}

bool Wait::isAwaited(EventListener* answered) const {
    auto* const fetching = dynamic_cast<IFetchingOwner*>(owner.get());
    auto* const telling = dynamic_cast<ITellingOwner*>(owner.get());
    if (!fetching || !telling) return false;
    if (fetching->isAwaited(settings, answered)) return true;
    if (telling->isTold()) return false;
    owner->refresh(settings, 0); // the router has refused the last fetch
    return fetching->isAwaited(settings, answered);
}

void Wait::end(const nv::message& reply) {
    const Reference<Wait> self = this;
    removeTimerByID(timer);
    const auto proceed = std::exchange(next, nullptr);
    isError(reply) ? showError("Couldn't change " + getToldName(settings), reply) : proceed();
    owner->removeListener(settings, follower);
}

} // namespace

void whenTold(IObject* settings, const std::function<void()>& next) {
    const Reference<Wait> wait = new Wait(settings, next);
    wait->begin();
}
