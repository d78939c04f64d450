#include "api/routing/inturn.h"

#include <algorithm>
#include <deque>
#include <map>

#include "api/routing/handler.h"
#include "api/routing/silence.h"
#include "base/listeners.h"
#include "wtk/window/events.h"
#include "wtk/window/timer.h"

namespace {

constexpr unsigned lookPeriod = 5000; // milliseconds between two looks at what has no answer
constexpr unsigned longestWait = longestSilence + 2 * lookPeriod; // a save gives up first, and tells the user

struct Queue {
    std::deque<Reference<Turn>> waiting; // the oldest first
    // The unanswered deeds of each kind by their numbers, and when they were sent
    std::map<unsigned, unsigned> unanswered[unsigned(Deed::history) + 1];
    unsigned lastNumber = 0;
    unsigned historyCount = 0, historySeen = 0;
    unsigned timer = noTimer;

    std::map<unsigned, unsigned>& sentAs(Deed deed) { return unanswered[unsigned(deed)]; }
    void drop(Deed refused, unsigned firstPlace, unsigned error);
    void giveUpSilent();
    void sendSoon(unsigned milliseconds = 0);
    void sendNext();
    void letSavesFetch();
};

Queue& queue() {
    static auto& only = *new Queue;
    return only;
}

// What is dropped leaves the queue when it has come to the front. Nothing counts on a command.
void Queue::drop(Deed refused, unsigned firstPlace, unsigned error) {
    if (refused >= Deed::command) return;
    for (unsigned i = firstPlace; i < waiting.size(); ++i)
        if (waiting[i]->deed > refused && !waiting[i]->error) waiting[i]->error = error;
}

void Queue::giveUpSilent() {
    for (const Deed deed : {Deed::save, Deed::change, Deed::command, Deed::history})
        for (auto& sent = sentAs(deed);
             !sent.empty() && GetTickCount() - sent.begin()->second >= longestWait;) {
            sent.erase(sent.begin());
            historyCount += deed == Deed::history;
            drop(deed, 0, ERROR_TIMEOUT);
        }
}

void Queue::sendSoon(unsigned milliseconds) {
    removeTimerByID(std::exchange(timer, noTimer));
    if (waiting.empty()) return;
    timer = addTimer(milliseconds, bindFunction([](IEvent*) { queue().sendNext(); }), nullptr, false);
}

// After an Undo each save needs its object anew. All are fetched at once, and not one by one.
void Queue::letSavesFetch() {
    for (const Reference<Turn>& turn : std::deque(waiting))
        if (turn->deed == Deed::save && std::ranges::count(waiting, turn)) turn->onTurn(turn);
}

void Queue::sendNext() {
    giveUpSilent();
    if (std::exchange(historySeen, historyCount) != historyCount) letSavesFetch();
    while (!waiting.empty() && waiting.front()->hasCome()) {
        const Reference<Turn> first = waiting.front();
        first->onTurn(first);
        if (!waiting.empty() && waiting.front() == first) break; // a save whose object has to be fetched
    }
    sendSoon(lookPeriod);
}

} // namespace

// Turns

Turn::Turn(Deed deed, const std::function<void(Turn*)>& onTurn)
    : deed(deed), onTurn(onTurn), number(++queue().lastNumber) {
    queue().giveUpSilent();
    queue().waiting.push_back(this);
    if (queue().timer == noTimer) queue().sendSoon(lookPeriod);
}

bool Turn::isLast() const { return number == queue().lastNumber; }

bool Turn::hasCome() const {
    if (queue().waiting.empty() || queue().waiting.front() != this) return false;
    const auto areAnswered = [](Deed kind) { return queue().sentAs(kind).empty(); };
    if (error || deed == Deed::change) return true;
    return deed == Deed::save ? areAnswered(Deed::history)
                              : areAnswered(Deed::save) && areAnswered(Deed::change);
}

void Turn::sent() {
    const Reference<Turn> kept = this;
    queue().waiting.erase(std::ranges::find(queue().waiting, this, &Reference<Turn>::get));
    queue().sentAs(deed)[number] = GetTickCount();
    queue().sendSoon();
}

void Turn::end(bool isAccepted) {
    const Reference<Turn> kept = this;
    auto& waiting = queue().waiting;
    const auto place = std::ranges::find(waiting, this, &Reference<Turn>::get);
    const bool isWaiting = place != waiting.end();
    if (!queue().sentAs(deed).erase(number) && !isWaiting) return; // it was given up
    if (!isAccepted) queue().drop(deed, isWaiting ? place - waiting.begin() : 0, droppedError);
    if (isWaiting) waiting.erase(place);
    queue().sendSoon();
}

void Turn::passOn(const std::function<void()>& ask) {
    auto& waiting = queue().waiting;
    const auto earlier = waiting.size();
    ask();
    const auto place = std::ranges::find(waiting, this, &Reference<Turn>::get);
    if (place == waiting.end()) return;
    std::rotate(place, waiting.begin() + earlier, waiting.end());
    end(true);
    queue().sendNext();
}

// Requests

namespace {

// The listener of one request. If it dies unheard, nothing was sent.
class Answer : public EventListener {
public:
    Answer(Turn* turn, EventListener* onReply, unsigned harmless)
        : turn(turn), onReply(onReply), harmless(harmless) {}
    ~Answer() override { turn->end(false); }

    void onEvent(IEvent* reply) override {
        const Reference<Answer> kept = this;
        queue().historyCount += turn->deed == Deed::history; // also when it had been given up
        unsigned code;
        turn->end(!isError(binding::expect<IMessageEvent>(reply)->getMessage(), &code) || code == harmless);
        tell(onReply, reply);
    }

private:
    const Reference<Turn> turn;
    const Reference<EventListener> onReply;
    const unsigned harmless;
};

} // namespace

void sendInTurn(Deed deed, const std::function<void(EventListener* answered)>& send, EventListener* onReply,
                unsigned harmless) {
    const auto onTurn = [send, done = Reference<EventListener>(onReply), harmless](Turn* turn) {
        if (!turn->hasCome()) return;
        if (turn->error) {
            turn->end(true);
            return tell(done, createMessageEvent(makeError(turn->error)));
        }
        turn->sent();
        send(Reference<EventListener>(new Answer(turn, done, harmless)));
    };
    const Reference<Turn> turn = new Turn(deed, onTurn);
    onTurn(turn);
}

void requestInTurn(unsigned command, const unsigned* path, const nv::message& request, EventListener* onReply,
                   Deed deed) {
    vector<unsigned> way;
    do way.push_back(*path);
    while (*path++ != noID);
    const auto send = [=](EventListener* answered) {
        nv::message sent = request;
        getGlobalHandler()->request(command, way.begin(), sent, answered, 0);
    };
    sendInTurn(deed, send, onReply);
}

bool hasUnfinishedDeeds() {
    queue().giveUpSilent();
    return !queue().waiting.empty() ||
           std::ranges::any_of(queue().unanswered, [](const auto& sent) { return !sent.empty(); });
}

unsigned getHistoryCount() { return queue().historyCount; }
