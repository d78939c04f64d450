/*
 * Carries messages both ways between the client and the demo router, each with a due time. send
 * queues a request; once due, hand gives it to the router, whose output RoutersEnd gathers in
 * `said`. takeRoutersWords puts those words on their way, and hear brings them to the client. A
 * timer drives this until pass is first called. Each queue stays sorted by due time, so its front
 * is all that need be looked at.
 */
#include "tests/menus/seeds/farlink.h"

#include "api/routing/looper.h"
#include "base/eventlistener.h"
#include "platform/loop.h"
#include "platform/testing.h"
#include "platform/windows/timers.h"

class FarLink::RoutersEnd : public Session {
public:
    explicit RoutersEnd(FarLink& link) : Session(link.router), link(link) {}
    void close() override {}

private:
    void flush() override {
        const nv::bytes written = std::exchange(output, {});
        chunks.add(written.begin(), written.size());
        for (Chunk chunk; chunks.take(chunk);)
            if (reader.add(chunk.channelByte, chunk.data, chunk.length))
                link.said.push_back({0, 0, reader.take(), link.moment});
        link.expectArrival();
    }

    FarLink& link;
    ChunkReader chunks;
    MessageReader reader;
};

static bool isReply(const nv::message& message) { return message.getU32(SYS_TYPE) == TYPE_REPLY; }

FarLink::FarLink(DemoRouter& router) : router(router), session(new RoutersEnd(*this)) {}

void FarLink::send(nv::message& request) {
    // MenuTest ends each deed with idle requests, and would wait for their answers.
    if (request.getU32(SYS_CMD) == CMD_NOOP) {
        // Handled on the spot, without moving the clock. The reply is taken off `said` again, or
        // it would travel as well.
        router.receive(*session, request);
        nv::message reply = said.back().message;
        said.pop_back();
        return getLooper()->fromRemote(reply);
    }
    enqueue(requests, {0, ++lastNumber, request});
    sortFetches();
    if (onSent) onSent(lastNumber, request);
    expectArrival();
}

void FarLink::expectArrival() {
    removeTimerByID(std::exchange(timer, noTimer));
    const std::uint64_t now = monotonicMilliseconds();
    // What is in `said` has no due time yet, so the timer is set for now and onArrival queues it.
    const std::optional<std::uint64_t> next = said.empty() ? nextArrival() : now;
    if (next && !needsPass)
        timer = addTimer(unsigned(std::max(*next, now) - now), arrivalListener, nullptr, false);
}

void FarLink::onArrival(IEvent*) {
    timer = noTimer;
    takeRoutersWords(0, 0);
    deliverNext(monotonicMilliseconds());
    expectArrival();
}

std::optional<std::uint64_t> FarLink::nextArrival() const {
    std::optional<std::uint64_t> next;
    for (const Queue* queue : {&requests, &words, &late})
        if (!queue->empty()) next = std::min(next.value_or(queue->front().due), queue->front().due);
    return next;
}

// The client asks for several objects at once in the order of their addresses in memory. So the ids decide,
// to have the same course in every run.
void FarLink::sortFetches() {
    for (std::size_t last = requests.size() - 1; last > 0; --last) {
        Travelling &one = requests[last - 1], &other = requests[last];
        const auto isFetch = [&](const Travelling& each) {
            return each.message.getU32(SYS_CMD) == CMD_GETOBJ && each.sentAt == monotonicMilliseconds();
        };
        if (!isFetch(one) || !isFetch(other) || one.message.getU32(STD_ID) < other.message.getU32(STD_ID))
            return;
        // Number and message move together, while the due time stays with the place, so the queue
        // remains sorted. Fetches 10 for id 7 and 11 for id 3, sent in the same millisecond, leave
        // as 11, then 10.
        std::swap(one.number, other.number);
        std::swap(one.message, other.message);
    }
}

void FarLink::enqueue(Queue& queue, Travelling message) {
    message.sentAt = monotonicMilliseconds();
    message.due = message.sentAt + delay();
    // After a message due at 400, one sent at 150 with a delay of 50 waits until 400 instead of
    // 200.
    if (!queue.empty()) message.due = std::max(message.due, queue.back().due);
    queue.push_back(message);
}

void FarLink::takeRoutersWords(unsigned number, unsigned answerIsLate) {
    if (notifiesFirst)
        std::ranges::stable_sort(said, {}, [](const Travelling& word) { return isReply(word.message); });
    for (Travelling& word : std::exchange(said, {})) {
        if (isReply(word.message)) word.number = number;
        // With number 0, as from pass, even a reply goes with the other words. One that is `never`
        // to come fits neither branch and is dropped.
        if (!word.number || !answerIsLate) {
            enqueue(words, word);
        } else if (answerIsLate != never) {
            word.due = monotonicMilliseconds() + answerIsLate;
            if (!words.empty()) word.due = std::max(word.due, words.back().due + 1); // those were said before
            late.insert(std::ranges::upper_bound(late, word.due, {}, &Travelling::due), word);
        }
    }
}

bool FarLink::deliverNext(std::uint64_t latest) {
    Queue* next = nullptr;
    for (Queue* queue : {&requests, &late, &words}) // a late answer is older than any other of that moment
        if (!queue->empty() && (!next || queue->front().due < next->front().due)) next = queue;
    if (!next || next->front().due > latest) return false;
    // Taken out first, since the receiver may send and so change the queues.
    const Travelling message = next->front();
    next->pop_front();
    next == &requests ? hand(message) : hear(message);
    return true;
}

void FarLink::hand(const Travelling& request) {
    const Fate fate = onArriving ? onArriving(request.number, request.message) : Fate{};
    if (!fate.isLost) {
        // Moved on first, so that what the router says to this request carries the new moment.
        ++moment;
        router.receive(*session, request.message);
        if (onHandled) onHandled(request.number, request.message);
    }
    // Also after a loss, since onArriving may have made the router speak.
    takeRoutersWords(request.number, fate.answerIsLate);
}

void FarLink::hear(const Travelling& word) {
    if (onHearing) onHearing(word.number, word.message, word.saidAt);
    nv::message message = word.message;
    getLooper()->fromRemote(message);
}

// The clock stops at each timer and at each arrival, since either may send what is due before the other.
void FarLink::pass(unsigned milliseconds) {
    needsPass = true;
    takeRoutersWords(0, 0);
    const std::uint64_t end = monotonicMilliseconds() + milliseconds;
    for (;;) {
        const std::uint64_t now = monotonicMilliseconds();
        while (deliverNext(now)) testdesk::settle();
        // Checked after the deliveries, so pass(0) still brings what is due now. `end` limits each
        // step: from 1000, pass(500) with an arrival at 1200 stops there, then at 1500.
        if (now == end) return;
        const std::uint64_t next =
            std::min({end, nextTimerTime().value_or(end), nextArrival().value_or(end)});
        testdesk::advance(int(std::max(next, now) - now));
        takeRoutersWords(0, 0); // answers that the router has held back
    }
}
