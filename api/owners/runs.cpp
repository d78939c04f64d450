#include "api/owners/runs.h"

#include <algorithm>
#include <memory>
#include <vector>

#include "api/routing/handler.h"
#include "api/routing/inturn.h"
#include "api/routing/silence.h"
#include "base/listeners.h"
#include "wtk/window/timer.h"

static std::vector<Runs*>& allRuns() {
    static auto& all = *new std::vector<Runs*>;
    return all;
}

Runs::Runs(std::function<void()> stop) : stop(std::move(stop)) { allRuns().push_back(this); }

Runs::~Runs() { std::erase(allRuns(), this); }

void Runs::sendStart(unsigned command, const HandlerPath& path, const nv::message& request,
                     const std::function<bool()>& isWanted, EventListener* onReply) {
    const auto timer = std::make_shared<unsigned>(noTimer);
    const auto tellReply = [=, this, next = Reference<EventListener>(onReply)](IEvent* reply) {
        removeTimerByID(*timer);
        --unanswered;
        tell(next, reply);
    };
    const auto giveUp = [=, next = Reference<EventListener>(onReply)](IEvent*) {
        *timer = noTimer;
        tell(next, createMessageEvent(makeError(ERROR_TIMEOUT)));
    };
    const auto sendNow = [=](EventListener* answered) {
        if (!isWanted()) return tell(answered, createMessageEvent(makeError(ERROR_FAILED)));
        *timer = addTimer(longestSilence, bindFunction(giveUp), nullptr, false);
        nv::message sent = request;
        getGlobalHandler()->request(command, path, sent, answered, 0);
    };
    ++unanswered;
    sendInTurn(Deed::tool, sendNow, bindFunction(tellReply));
}

// Cancelled ids are remembered only while a start is unanswered: only its late reply needs them.
void Runs::cancelled(unsigned id) {
    if (unanswered)
        cancelledIn[id] = last;
    else
        cancelledIn.clear();
}

// Stopping one run tells listeners, which may destroy other Runs: so each is checked before it is stopped.
void Runs::stopAll() {
    for (Runs* each : std::vector(allRuns()))
        if (std::ranges::count(allRuns(), each)) each->stop();
}
