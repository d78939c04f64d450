#pragma once

#include <deque>
#include <functional>

#include "api/routing/proxy.h"
#include "demo/router.h"

// The way between the client and a demo router that is far away, in memory. Each message takes its own time,
// but none overtakes another in its direction. Messages arrive only in `pass`, so that nothing changes under
// the user's hands in the middle of a deed; until the first call they take no time at all.
class FarLink : public IProxy {
public:
    explicit FarLink(DemoRouter& router);

    void send(nv::message& request) override;
    void pass(unsigned milliseconds);
    bool isEmpty() const { return requests.empty() && answers.empty(); }

    std::function<unsigned()> delay = [] { return 0; }; // of the next message, in milliseconds
    bool notifiesFirst = false;                         // a change is told before its request is answered

    // Each may be empty. The answer to a request is known by the number that the link gave the request.
    std::function<void(unsigned number, const nv::message&request)> onSent, onArriving;
    std::function<void(unsigned number, const nv::message& reply)> onAnswering; // 0: a notification

private:
    struct Travelling {
        std::uint64_t due;
        unsigned number;
        nv::message message;
    };
    using Queue = std::deque<Travelling>;
    class RoutersEnd;

    void enqueue(Queue& queue, unsigned number, const nv::message& message);
    void takeRoutersWords(unsigned number);
    bool deliverNext(std::uint64_t latest); // false: no message is due by then

    DemoRouter& router;
    std::deque<nv::message> said; // by the router, and not yet on the way
    const Reference<Session> session;
    Queue requests, answers;
    unsigned lastNumber = 0;
    bool isFar = false;
};
