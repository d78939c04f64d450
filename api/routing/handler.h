#pragma once

#include "api/message/message.h"
#include "api/message/protocol.h"
#include "base/eventlistener.h"

// What the listeners of requests and subscriptions are told.
class IMessageEvent : public IEvent {
public:
    virtual nv::message getMessage() const = 0;
};

IMessageEvent* createMessageEvent(const nv::message& message);

// Whether the listener of a request hears this in place of an answer, which hasn't come in time. The router's
// own answers may tell of a timeout too.
bool isLost(const nv::message& reply);

// A listener that hands the message to a function.
template<class Function> EventListener* bindReply(Function function) {
    return bindFunction(
        [=](IEvent* event) mutable { function(binding::expect<IMessageEvent>(event)->getMessage()); });
}

// Gets the messages that no request's listener waits for. The hooks belong to the handler's owner and outlive
// the handler.
class IHandlerHooks : public virtual IBase {
public:
    virtual void onMessage(const nv::message& message) = 0; // everything but replies
    virtual void onUnexpectedReply(unsigned requestID, const nv::message& message) = 0;
};

// When the client asked for what it is being told now, by sleeplessMilliseconds; the present, while it is
// told what it hasn't asked for. An answer that comes late shows the router as it was at the question.
std::uint64_t getQuestionTime();

// A numbered endpoint of the client. It sends messages along paths (arrays of numbers that end with noID),
// and brings each reply to the listener of its request. Sending writes the path and the request's number into
// the message, so a message can't be sent twice: build it anew.
class IHandler : public virtual IBase {
public:
    virtual void close() = 0;            // the same as detach
    virtual unsigned getID() = 0;        // noID while it isn't registered with the looper
    virtual void setID(unsigned id) = 0; // for the looper only
    virtual void attach() = 0;           // registers the handler with the looper
    virtual void detach() = 0;

    // One subscription at a time. The listener gets every notification for the path.
    virtual bool subscribe(EventListener* listener, const unsigned* path) = 0;
    virtual bool unsubscribe(EventListener* listener, const unsigned* path) = 0;
    virtual bool isSubscribed() = 0;

    virtual void send(unsigned destination, nv::message& message) = 0;
    virtual void send(const unsigned* path, nv::message& message) = 0;
    virtual void send(unsigned command, unsigned destination, nv::message& message) = 0;
    virtual void send(unsigned command, const unsigned* path, nv::message& message) = 0;

    // Requests whose reply goes to the hooks; each function returns the request's number.
    virtual unsigned request(unsigned destination, nv::message& message) = 0;
    virtual unsigned request(const unsigned* path, nv::message& message) = 0;
    virtual unsigned request(unsigned command, unsigned destination, nv::message& message) = 0;
    virtual unsigned request(unsigned command, const unsigned* path, nv::message& message) = 0;

    virtual void reply(const nv::message& request, nv::message& reply) = 0;
    virtual void replyError(const nv::message& request, unsigned code, const string& text) = 0;

    // Requests whose reply goes to the listener, once: an IMessageEvent with the reply, or with ERROR_TIMEOUT
    // when no reply has come in `timeout` milliseconds (0: wait for ever). The reply may come before the call
    // returns.
    virtual void request(unsigned destination, nv::message& message, EventListener* listener,
                         unsigned timeout) = 0;
    virtual void request(const unsigned* path, nv::message& message, EventListener* listener,
                         unsigned timeout) = 0;
    virtual void request(unsigned command, unsigned destination, nv::message& message,
                         EventListener* listener, unsigned timeout) = 0;
    virtual void request(unsigned command, const unsigned* path, nv::message& message,
                         EventListener* listener, unsigned timeout) = 0;
    virtual void cancel(EventListener* listener) = 0; // forgets the listener's oldest unanswered request

    virtual void handleMessage(const nv::message& message) = 0; // from the looper

    // Whether the last subscription was made with that request. A late reply to a cancelled request goes to
    // the hooks too.
    virtual bool isSubscription(unsigned requestID) = 0;
};

IHandler* createHandler(IHandlerHooks* hooks); // registered at once; the hooks may be null
IHandler* getGlobalHandler();                  // for the requests of code that has no handler of its own
