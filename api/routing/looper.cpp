#include "api/routing/looper.h"

#include <set>

#include "api/routing/handler.h"
#include "api/routing/inturn.h"
#include "api/routing/route.h"
#include "base/log.h"
#include "base/vector.h"
#include "platform/waitingkeys.h"
#include "wtk/window/events.h"
#include "wtk/window/nullwindow.h"
#include "wtk/window/timer.h"

static constexpr unsigned restTime = 10000; // milliseconds

namespace {

// Those to the requests that were sent while the user's input was handled, and to his deeds. What the answers
// ask in turn doesn't count, or the pages of a long list would hold up his keys.
class UsersAnswers : public MissingAnswers {
public:
    void requestSent(unsigned from, unsigned request) {
        if (!isHandlingNews()) missing.insert({from, request});
    }
    void replyCame(unsigned to, unsigned request) { missing.erase({to, request}); }

    bool isAnyMissing() override { return !missing.empty() || hasUnforgottenDeeds(); }
    void forget() override {
        missing.clear();
        forgetDeeds();
    }

private:
    std::set<std::pair<unsigned, unsigned>> missing; // by the handler's number and the request's
};

class Looper : public ILooper {
public:
    Looper() { setMissingAnswers(&answers); }

    void* cast(unsigned id) override { return id == 1001 || id == 1002 ? this : nullptr; } // for add-ons

    IProxy* getProxy() override {
        if (!proxy) proxy = createProxy(this);
        return proxy;
    }
    void setProxy(IProxy* newProxy) override { proxy = newProxy; }

    void registerHandler(IHandler* handler) override;
    void unregisterHandler(IHandler* handler) override;
    void send(unsigned destination, nv::message& message) override;
    void fromRemote(nv::message& message) override;

private:
    struct Number {
        bool isFree() const { return !handler && !unanswered && !isResting; }

        IHandler* handler = nullptr; // the handler unregisters before it is destroyed
        unsigned unanswered = 0;     // how many requests to the router await their reply
        bool isKnown = false;        // a message to the router has carried this number
        bool isResting = false;      // the handler went less than restTime ago
    };

    void deliver(unsigned number, const nv::message& message);
    void onRested(TimerEvent* event);
    void dropFreeNumbers();

    vector<Number> numbers;
    UsersAnswers answers;
    Reference<IProxy> proxy;
    Reference<EventListener> restListener = bindMember(this, &Looper::onRested);
};

} // namespace

void Looper::registerHandler(IHandler* handler) {
    if (handler->getID() != noID) return;
    unsigned free = 0;
    while (free < numbers.size() && !numbers[free].isFree()) free++;
    if (free == numbers.size()) numbers.push_back(Number());
    numbers[free] = {handler};
    handler->setID(free);
}

void Looper::unregisterHandler(IHandler* handler) {
    unsigned id = handler->getID();
    if (id >= numbers.size()) return;
    handler->setID(noID);
    Number& number = numbers[id];
    number.handler = nullptr;
    if (number.isKnown) {
        number.isResting = true;
        addTimer(restTime, restListener, reinterpret_cast<void*>(uintptr_t(id)), false);
    }
    dropFreeNumbers();
}

void Looper::onRested(TimerEvent* event) {
    numbers[reinterpret_cast<uintptr_t>(event->getData())].isResting = false;
    dropFreeNumbers();
}

void Looper::dropFreeNumbers() {
    while (!numbers.empty() && numbers.back().isFree()) numbers.erase(numbers.end() - 1);
}

// Wherever the message goes, a 0 (the client) is put in front of SYS_FROM, so that the reply comes back here.
void Looper::send(unsigned destination, nv::message& message) {
    if (destination != 0) {
        const vector<unsigned>& from = *message.findU32Array(SYS_FROM);
        if (!from.empty() && from[0] < numbers.size()) {
            numbers[from[0]].isKnown = true;
            numbers[from[0]].unanswered += message.getBool(SYS_REPLYEXP);
            if (message.getBool(SYS_REPLYEXP)) answers.requestSent(from[0], message.getU32(SYS_REQID));
        }
        insertFront(message, SYS_TO, destination);
        insertFront(message, SYS_FROM, 0);
        getProxy()->send(message);
        return;
    }
    vector<unsigned>& to = *message.u32ArrayRef(SYS_TO);
    if (to.empty()) return;
    const unsigned number = to[0];
    to.erase(to.begin());
    insertFront(message, SYS_FROM, 0);
    deliver(number, message);
}

void Looper::fromRemote(nv::message& message) {
    const News news;
    vector<unsigned>& to = *message.u32ArrayRef(SYS_TO);
    if (to.empty()) return;
    if (to[0] != 0 || to.size() < 2) {
        cout << "WARNING: routing back message:" << endl;
        logMessage(message);
        return;
    }
    const unsigned number = to[1];
    to.erase(to.begin(), to.begin() + 2);
    const bool isReply = message.getU32(SYS_TYPE) == TYPE_REPLY && message.hasU32(SYS_REQID);
    if (isReply && number < numbers.size() && numbers[number].unanswered) numbers[number].unanswered--;
    if (isReply) answers.replyCame(number, message.getU32(SYS_REQID));
    deliver(number, message);
}

void Looper::deliver(unsigned number, const nv::message& message) {
    if (number < numbers.size() && numbers[number].handler) {
        numbers[number].handler->handleMessage(message);
        return;
    }
    cout << "ERROR: no where to route message to=" << number << ", size=" << numbers.size() << endl;
    logMessage(message);
    dropFreeNumbers();
}

ILooper* getLooper() {
    static auto& looper = *new Reference<ILooper>(new Looper);
    return looper;
}
