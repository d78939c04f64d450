#pragma once

#include <deque>
#include <functional>

#include "api/routing/proxy.h"
#include "base/eventlistener.h"
#include "demo/router.h"
#include "wtk/window/timer.h"

// The way between the client and a demo router that is far away, in memory. Each message takes its own time,
// but none overtakes another in its direction, unless it is late. Messages arrive only in `pass`, so that
// nothing changes under the user's hands in the middle of a deed; until the first call they arrive by
// themselves.
class FarLink : public IProxy {
public:
    static constexpr unsigned never = noID;

    explicit FarLink(DemoRouter& router);

    void send(nv::message& request) override;
    void pass(unsigned milliseconds);

    std::function<unsigned()> delay = [] { return 0; }; // of the next message, in milliseconds
    bool notifiesFirst = false;                         // a change is told before its request is answered

    // What becomes of a request. An answer that is late, by so many milliseconds, holds up no other message.
    struct Fate {
        bool isLost = false;
        unsigned answerIsLate = 0;
    };

    // The router's clock: whoever does something there moves it on first. Each word of the router carries the
    // moment at which it was said.
    unsigned moment = 0;

    // Each may be empty. A request has a number, which its answer has too; that of a notification is 0.
    std::function<void(unsigned number, const nv::message& request)> onSent;
    std::function<Fate(unsigned number, const nv::message& request)> onArriving;
    std::function<void(unsigned number, const nv::message& request)> onHandled;
    std::function<void(unsigned number, const nv::message& word, unsigned saidAt)> onHearing;

private:
    struct Travelling {
        std::uint64_t due;
        unsigned number;
        nv::message message;
        unsigned saidAt = 0;      // by the router's clock
        std::uint64_t sentAt = 0; // by the client's
    };
    using Queue = std::deque<Travelling>;
    class RoutersEnd;

    void enqueue(Queue& queue, Travelling message);
    void sortFetches();
    void takeRoutersWords(unsigned number, unsigned answerIsLate);
    bool deliverNext(std::uint64_t latest); // false: no message is due by then
    void expectArrival();
    void onArrival(IEvent*);
    std::optional<std::uint64_t> nextArrival() const;
    void hand(const Travelling& request);
    void hear(const Travelling& word);

    DemoRouter& router;
    std::deque<Travelling> said; // by the router, and not yet on the way
    const Reference<Session> session;
    Queue requests, words, late; // `late` has the earliest first
    unsigned lastNumber = 0;
    bool needsPass = false;
    unsigned timer = noTimer; // for the next arrival, until `pass` is called
    const Reference<EventListener> arrivalListener = bindMember(this, &FarLink::onArrival);
};
