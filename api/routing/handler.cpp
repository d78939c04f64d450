/*
 * Sends messages through the looper, numbers the requests among them and brings replies to the
 * listeners that wait for them. A request with a listener is entered in `pending` under the number
 * it is about to get. `answer` takes it out again, either for a reply that came in through
 * handleMessage or for the error that onTimeout makes. Replies that nobody waits for go to the
 * hooks, and so do incoming requests. While a waiting listener is told, `questionTime` holds the
 * time of its request, which getQuestionTime returns.
 */
#include "api/routing/handler.h"

#include <memory>
#include <optional>
#include <utility>

#include "api/routing/looper.h"
#include "api/routing/route.h"
#include "base/listeners.h"
#include "base/map.h"
#include "platform/loop.h"
#include "wtk/window/events.h"
#include "wtk/window/timer.h"

namespace {

// Holds while listeners are told. Empty: nobody has asked.
std::optional<std::uint64_t> questionTime;

// Sets the question time for a block and puts the outer one back at the end, so that scopes can
// nest. It touches no member of a handler, so it may end after the handler has been destroyed.
class QuestionScope {
public:
    explicit QuestionScope(std::optional<std::uint64_t> askedAt)
        : outer(std::exchange(questionTime, askedAt)) {}
    ~QuestionScope() { questionTime = outer; }
    QuestionScope(const QuestionScope&) = delete;
    QuestionScope& operator=(const QuestionScope&) = delete;

private:
    const std::optional<std::uint64_t> outer; // of the message whose listener runs a message loop of its own
};

class MessageEvent : public IMessageEvent {
public:
    explicit MessageEvent(const nv::message& message) : message(message) {}
    nv::message getMessage() const override { return message; }

private:
    nv::message message;
};

class Handler : public IHandler {
public:
    explicit Handler(IHandlerHooks* hooks) : hooks(hooks) {}
    ~Handler() override;

    void close() override { detach(); }
    unsigned getID() override { return number; }
    void setID(unsigned id) override { number = id; }
    void attach() override { getLooper()->registerHandler(this); }
    void detach() override { getLooper()->unregisterHandler(this); }

    bool subscribe(EventListener* listener, const unsigned* path) override;
    bool unsubscribe(EventListener* listener, const unsigned* path) override;
    bool isSubscribed() override { return subscriber; }
    bool isSubscription(unsigned requestID) override { return requestID == subscription; }

    void send(unsigned destination, nv::message& message) override;
    void send(const unsigned* path, nv::message& message) override;
    void send(unsigned command, unsigned destination, nv::message& message) override {
        send(destination, withCommand(command, message));
    }
    void send(unsigned command, const unsigned* path, nv::message& message) override {
        send(path, withCommand(command, message));
    }

    unsigned request(unsigned destination, nv::message& message) override {
        return sendRequest(destination, message);
    }
    unsigned request(const unsigned* path, nv::message& message) override {
        return sendRequest(path, message);
    }
    unsigned request(unsigned command, unsigned destination, nv::message& message) override {
        return sendRequest(destination, withCommand(command, message));
    }
    unsigned request(unsigned command, const unsigned* path, nv::message& message) override {
        return sendRequest(path, withCommand(command, message));
    }

    void reply(const nv::message& request, nv::message& reply) override;
    void replyError(const nv::message& request, unsigned code, const string& text) override;

    void request(unsigned destination, nv::message& message, EventListener* listener,
                 unsigned timeout) override {
        // No other request may come between these two calls: expectReply files the listener under
        // lastRequest + 1, and sendRequest then takes that number.
        expectReply(listener, timeout);
        sendRequest(destination, message);
    }
    void request(const unsigned* path, nv::message& message, EventListener* listener,
                 unsigned timeout) override {
        expectReply(listener, timeout);
        sendRequest(path, message);
    }
    void request(unsigned command, unsigned destination, nv::message& message, EventListener* listener,
                 unsigned timeout) override {
        request(destination, withCommand(command, message), listener, timeout);
    }
    void request(unsigned command, const unsigned* path, nv::message& message, EventListener* listener,
                 unsigned timeout) override {
        request(path, withCommand(command, message), listener, timeout);
    }
    void cancel(EventListener* listener) override;

    void handleMessage(const nv::message& message) override;

private:
    struct Pending {
        Reference<EventListener> listener;
        unsigned timer = noTimer;
        std::uint64_t askedAt = 0;
    };

    // Writes into the caller's own message, which still holds the command after the sending.
    static nv::message& withCommand(unsigned command, nv::message& message) {
        message.setU32(SYS_CMD, command);
        return message;
    }
    template<class Address> unsigned sendRequest(Address address, nv::message& message);
    void expectReply(EventListener* listener, unsigned timeout);
    bool answer(unsigned requestID, const nv::message& message);
    void onTimeout(TimerEvent* event);

    unsigned number = noID;
    unsigned lastRequest = 0;
    Reference<EventListener> subscriber;
    unsigned subscription = noID; // the number of its request
    IHandlerHooks* hooks;         // outlives the handler
    map<unsigned, Pending> pending;
    Reference<EventListener> timeoutListener = bindMember(this, &Handler::onTimeout);
    // Weak pointers to it expire when the handler dies.
    const std::shared_ptr<const bool> life = std::make_shared<bool>();
};

} // namespace

Handler::~Handler() {
    detach();
    // A timer left running would call onTimeout on a dead handler. Listeners that still wait are
    // dropped without being told.
    for (auto& [id, request] : pending) removeTimerByID(request.timer);
}

bool Handler::subscribe(EventListener* listener, const unsigned* path) {
    if (subscriber) return false;
    subscriber = listener;
    nv::message message;
    subscription = lastRequest + 1; // set first, since the reply may come before `request` returns
    // No listener is registered for this request, so its reply goes to onUnexpectedReply, where
    // isSubscription can recognise the number.
    request(CMD_SUBSCRIBE, path, message);
    return true;
}

bool Handler::unsubscribe(EventListener* listener, const unsigned* path) {
    if (!subscriber || subscriber != listener) return false;
    nv::message message;
    send(CMD_UNSUBSCRIBE, path, message);
    subscriber = nullptr;
    return true;
}

void Handler::send(unsigned destination, nv::message& message) {
    insertFront(message, SYS_FROM, number);
    getLooper()->send(destination, message);
}

void Handler::send(const unsigned* path, nv::message& message) {
    const unsigned* end = path;
    while (*end != noID) end++;
    // For the path 5, 8, 9, noID the message goes to 5, and 8, 9 go into SYS_TO. A path of noID
    // alone has no tail: path + 1 would lie beyond `end`.
    if (end != path) insertFront(message, SYS_TO, {path + 1, end});
    send(path[0], message);
}

template<class Address> unsigned Handler::sendRequest(Address address, nv::message& message) {
    // Kept in a local variable, because a listener that runs during the sending may make further
    // requests and move lastRequest on.
    unsigned id = ++lastRequest;
    message.setBool(SYS_REPLYEXP, true);
    message.setU32(SYS_REQID, id);
    send(address, message);
    return id;
}

// Registers the listener for the request that is sent next. This must come before the sending, since the
// reply may be back before the sending returns.
void Handler::expectReply(EventListener* listener, unsigned timeout) {
    unsigned id = lastRequest + 1;
    // The number travels as the timer's data and is cast back in onTimeout. With a timeout of 0
    // there is no timer, and the request waits until it is answered or cancelled or the handler
    // dies.
    void* data = reinterpret_cast<void*>(uintptr_t(id));
    pending[id] = {listener, timeout ? addTimer(timeout, timeoutListener, data, false) : noTimer,
                   sleeplessMilliseconds()};
}

void Handler::cancel(EventListener* listener) {
    // Drops the first request found for this listener; others that it has made stay pending. A
    // reply that comes later is passed to the hooks as unexpected.
    for (auto request = pending.begin(); request != pending.end(); ++request)
        if (request->value.listener == listener) {
            removeTimerByID(request->value.timer);
            pending.erase(request);
            return;
        }
}

// The listener may destroy the handler, so no member is touched after the listener is told.
bool Handler::answer(unsigned requestID, const nv::message& message) {
    auto request = pending.find(requestID);
    if (request == pending.end()) return false;
    // A copy, which keeps the listener referenced after the entry is erased. The entry has to go
    // first, since the listener may make or cancel requests while it is told.
    auto [listener, timer, askedAt] = request->value;
    removeTimerByID(timer);
    pending.erase(request);
    const QuestionScope scope(askedAt);
    tell(listener, createMessageEvent(message));
    return true;
}

void Handler::onTimeout(TimerEvent* event) {
    answer(reinterpret_cast<uintptr_t>(event->getData()), makeError(ERROR_TIMEOUT));
}

void Handler::handleMessage(const nv::message& message) {
    // Starts without a question time, even if the message arrives while another listener runs a
    // loop of its own.
    const QuestionScope scope({});
    if (message.getU32(SYS_TYPE, TYPE_REQUEST) == TYPE_REPLY) {
        const unsigned* id = message.findU32(SYS_REQID);
        // `hooks` is read only when `answer` returns false, so when no listener has run that could
        // have destroyed the handler. A reply without a number is dropped.
        if (id && !answer(*id, message) && hooks) hooks->onUnexpectedReply(*id, message);
        return;
    }
    // The subscriber may destroy the handler, and the hooks with it.
    const std::weak_ptr<const bool> alive = life;
    if (message.getU32(SYS_CMD, noID) == CMD_NOTIFY) tell(subscriber, createMessageEvent(message));
    // Notifications come here too, after the subscriber. `alive` is tested first because `hooks`
    // is itself a member of the handler.
    if (!alive.expired() && hooks) hooks->onMessage(message);
}

// Sends the reply back the way the request came: if SYS_FROM is 7, 3, the reply goes to 7 with 3
// in SYS_TO. A reply is never answered, so two handlers can't go on answering each other.
void Handler::reply(const nv::message& request, nv::message& reply) {
    vector<unsigned> way = request.getU32Array(SYS_FROM);
    if (!request.hasArray(SYS_FROM)) return;
    unsigned first = way.empty() ? noID : way[0];
    if (!way.empty()) way.erase(way.begin());
    reply.setU32Array(SYS_TO, way);
    // A handler without a number puts noID into SYS_FROM, so there is no address to send to.
    bool isUnregistered = first == noID || (first == 0 && !way.empty() && way[0] == noID);
    if (isUnregistered || request.getU32(SYS_TYPE) == TYPE_REPLY || !request.getBool(SYS_REPLYEXP)) return;
    reply.setU32(SYS_REQID, request.getU32(SYS_REQID));
    reply.setU32(SYS_TYPE, TYPE_REPLY);
    send(first, reply);
}

void Handler::replyError(const nv::message& request, unsigned code, const string& text) {
    nv::message error = makeError(code, text);
    reply(request, error);
}

std::uint64_t getQuestionTime() { return questionTime.value_or(sleeplessMilliseconds()); }

IMessageEvent* createMessageEvent(const nv::message& message) { return new MessageEvent(message); }

// A reply that came through handleMessage has this number, since its listener was found by it.
bool isLost(const nv::message& reply) { return !reply.hasU32(SYS_REQID); }

IHandler* createHandler(IHandlerHooks* hooks) {
    auto* handler = new Handler(hooks);
    handler->attach();
    return handler;
}

IHandler* getGlobalHandler() {
    // Made at the first call and never freed, so the handler isn't destroyed at exit. It has no
    // hooks, so messages that nobody waits for are dropped.
    static auto& handler = *new Reference<IHandler>(createHandler(nullptr));
    return handler;
}
