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
            if (reader.add(chunk.channelByte, chunk.data, chunk.length)) link.said.push_back(reader.take());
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
        router.receive(*session, request);
        nv::message reply = said.back();
        said.pop_back();
        return getLooper()->fromRemote(reply);
    }
    enqueue(requests, ++lastNumber, request);
    if (onSent) onSent(lastNumber, request);
    if (isFar) return;
    const auto deliverAll = [this](IEvent*) {
        while (deliverNext(monotonicMilliseconds())) {
        }
    };
    addTimer(0, bindFunction(deliverAll), nullptr, false);
}

void FarLink::enqueue(Queue& queue, unsigned number, const nv::message& message) {
    const std::uint64_t due = monotonicMilliseconds() + delay();
    queue.push_back({queue.empty() ? due : std::max(due, queue.back().due), number, message});
}

void FarLink::takeRoutersWords(unsigned number) {
    if (notifiesFirst) std::ranges::stable_sort(said, {}, isReply);
    for (const nv::message& message : std::exchange(said, {}))
        enqueue(answers, isReply(message) ? number : 0, message);
}

bool FarLink::deliverNext(std::uint64_t latest) {
    const bool isAnswerNext = !answers.empty() && (requests.empty() || answers[0].due < requests[0].due);
    Queue& queue = isAnswerNext ? answers : requests;
    if (queue.empty() || queue[0].due > latest) return false;
    Travelling next = queue[0];
    queue.pop_front();
    if (isAnswerNext) {
        if (onAnswering) onAnswering(next.number, next.message);
        getLooper()->fromRemote(next.message);
    } else {
        if (onArriving) onArriving(next.number, next.message);
        router.receive(*session, next.message);
        takeRoutersWords(next.number);
    }
    return true;
}

// The clock stops at each timer and at each arrival, since either may send what is due before the other.
void FarLink::pass(unsigned milliseconds) {
    isFar = true;
    takeRoutersWords(0);
    const std::uint64_t end = monotonicMilliseconds() + milliseconds;
    for (;;) {
        const std::uint64_t now = monotonicMilliseconds();
        while (deliverNext(now)) testdesk::settle();
        if (now == end) return;
        std::uint64_t next = std::min(end, nextTimerTime().value_or(end));
        for (const Queue* queue : {&requests, &answers})
            if (!queue->empty()) next = std::min(next, queue->front().due);
        testdesk::advance(int(std::max(next, now) - now));
        takeRoutersWords(0); // late answers
    }
}
