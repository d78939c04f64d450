/*
 * Keeps deeds in one queue, shared by all functions here, and sends each when nothing ahead holds
 * it up. sendInTurn() makes a Turn and tries it at once; if it can't go yet, sendNext() tries it
 * again from a timer, which sent() and end() set to fire soon. The request goes out with an
 * Answer, which ends the turn when the reply comes, then passes the reply on. A change that ends
 * unaccepted marks the commands behind it, and these get an error instead of being sent.
 */
#include "api/routing/inturn.h"

#include <algorithm>
#include <deque>

#include "api/routing/handler.h"
#include "api/routing/silence.h"
#include "base/listeners.h"
#include "wtk/window/events.h"
#include "wtk/window/timer.h"

namespace {

constexpr unsigned lookPeriod = 5000; // milliseconds between two looks at what has no answer
constexpr unsigned longestWait = longestSilence + 2 * lookPeriod; // a save gives up first, and tells the user

struct Queue {
    // The oldest first: those that await their answers, then all others. Only the end of a run may await its
    // answer among these.
    std::deque<Reference<Turn>> turns;
    unsigned historyCount = 0, historySeen = 0;
    unsigned timer = noTimer;
    const Turn* place = nullptr; // not null: the next new one goes before this

    auto find(const Turn* turn) { return std::ranges::find(turns, turn, &Reference<Turn>::get); }
    auto findNext() { return std::ranges::find(turns, true, &Turn::isWaiting); }
    void giveUpSilent();
    void sendSoon(unsigned milliseconds = 0);
    void sendNext();
};

Queue& queue() {
    static auto& only = *new Queue;
    return only;
}

bool changes(Deed deed) { return deed < Deed::tool; }
bool isCommand(Deed deed) { return deed >= Deed::command; }

void Queue::giveUpSilent() {
    // end() takes the front turn out, so the loop moves on. The unsigned difference stays right
    // when the tick count wraps.
    while (!turns.empty() && !turns[0]->isWaiting && GetTickCount() - turns[0]->sentAt >= longestWait) {
        historyCount += turns[0]->deed == Deed::history;
        turns[0]->end(false);
    }
}

void Queue::sendSoon(unsigned milliseconds) {
    removeTimerByID(std::exchange(timer, noTimer));
    if (findNext() == turns.end()) return;
    timer = addTimer(milliseconds, bindFunction([](IEvent*) { queue().sendNext(); }), nullptr, false);
}

void Queue::sendNext() {
    giveUpSilent();
    for (auto next = findNext(); next != turns.end(); next = findNext()) {
        // The reference keeps the turn alive while onTurn may take it out of the queue. If it
        // still waits afterwards, it holds up those behind it.
        const Reference<Turn> turn = *next;
        turn->onTurn(turn);
        if (turn->isWaiting) break;
    }
    // After an Undo each save needs its object anew. All are fetched at once, and not one by one.
    const bool isUndone = std::exchange(historySeen, historyCount) != historyCount;
    // Goes through a copy, as onTurn may add or remove turns. Ends of runs are tried here because
    // the loop above stops at the first turn that is held up.
    for (const Reference<Turn>& turn : std::deque(turns))
        if (turn->isWaiting && (isUndone || turn->deed == Deed::endOfRun)) turn->onTurn(turn);
    sendSoon(lookPeriod);
}

} // namespace

// Turns

Turn::Turn(Deed deed, const std::function<void(Turn*)>& onTurn, const void* about)
    : deed(deed), onTurn(onTurn), about(about) {
    // Must come before the insertion: a change given up here marks only the commands already in
    // the queue, not this new one.
    queue().giveUpSilent();
    const Turn* const place = std::exchange(queue().place, nullptr);
    isForgotten = place && place->isForgotten;
    queue().turns.insert(queue().find(place), this);
    if (queue().timer == noTimer) queue().sendSoon(lookPeriod);
}

// Looks at the turns ahead of this one. Behind a save that is sent but unanswered, a tool may go,
// while a script waits until the save has left the queue. A dropped command waits for no answers,
// only for those ahead to go out. The result is false, too, once the turn itself has left the
// queue.
bool Turn::hasCome() const {
    for (const Reference<Turn>& earlier : queue().turns) {
        if (earlier == this) return true;
        if (deed == Deed::endOfRun && earlier->about != about) continue;
        const bool countsOnIt = deed == Deed::save ? earlier->deed == Deed::history
                                                   : isCommand(deed) && !whyDropped && changes(earlier->deed);
        if (earlier->isWaiting || countsOnIt) return false;
    }
    return false;
}

bool Turn::precedesCommand() const {
    return std::any_of(queue().find(this), queue().turns.end(),
                       [](auto& turn) { return isCommand(turn->deed); });
}

bool Turn::followsHistory() const {
    return std::any_of(queue().turns.begin(), queue().find(this),
                       [](auto& turn) { return turn->deed == Deed::history; });
}

void Turn::sent() {
    isWaiting = false;
    sentAt = GetTickCount();
    queue().sendSoon();
}

void Turn::end(bool isAccepted) {
    const Reference<Turn> kept = this;
    auto behind = queue().find(this);
    if (behind == queue().turns.end()) return; // it was given up
    const bool isLost = !isWaiting && GetTickCount() - sentAt >= longestSilence - lookPeriod;
    isWaiting = false;
    behind = queue().turns.erase(behind);
    // If a save is refused with a tool and a script behind it, only the script is marked. A reason
    // set earlier stays.
    for (; !isAccepted && changes(deed) && behind != queue().turns.end(); ++behind)
        if (isCommand((*behind)->deed) && !(*behind)->whyDropped)
            (*behind)->whyDropped =
                isLost ? "an earlier change was not answered" : "an earlier change was refused";
    queue().sendSoon();
}

void Turn::passOn(const std::function<void()>& ask) {
    // The first turn made by ask goes in before this one, which therefore can't hold it up.
    queue().place = this;
    ask();
    queue().place = nullptr;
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
        // The turn ends before the listener hears, so whatever the listener asks next finds this
        // deed gone from the queue.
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
                unsigned harmless, const void* about) {
    // Gets the turn as an argument and holds no reference to it: the turn keeps this function, so
    // the two would keep each other alive.
    const auto onTurn = [send, done = Reference<EventListener>(onReply), harmless](Turn* turn) {
        if (!turn->hasCome()) return;
        if (turn->whyDropped) {
            turn->end(true);
            return tell(done, createMessageEvent(makeError(ERROR_FAILED, turn->whyDropped)));
        }
        turn->sent();
        send(Reference<EventListener>(new Answer(turn, done, harmless)));
    };
    const Reference<Turn> turn = new Turn(deed, onTurn, about);
    onTurn(turn);
}

void requestInTurn(unsigned command, const unsigned* path, const nv::message& request, EventListener* onReply,
                   Deed deed) {
    // The request may go out after the caller's array is gone, so the path is copied, with its end
    // mark: {3, 7, noID} gives three numbers.
    vector<unsigned> way;
    do way.push_back(*path);
    while (*path++ != noID);
    const auto send = [=](EventListener* answered) {
        nv::message sent = request;
        getGlobalHandler()->request(command, way.begin(), sent, answered, 0);
    };
    sendInTurn(deed, send, onReply);
}

bool hasWaitingDeeds(const void* object) {
    return std::ranges::any_of(queue().turns,
                               [=](auto& turn) { return turn->isWaiting && turn->about == object; });
}

bool hasUnfinishedDeeds() {
    queue().giveUpSilent();
    return !queue().turns.empty();
}

bool hasUnforgottenDeeds() {
    queue().giveUpSilent();
    return !std::ranges::all_of(queue().turns, &Turn::isForgotten);
}

void forgetDeeds() {
    // The deeds stay in the queue and still take their turns; only hasUnforgottenDeeds() passes
    // over them.
    for (const Reference<Turn>& turn : queue().turns) turn->isForgotten = true;
}

unsigned getHistoryCount() { return queue().historyCount; }
