/*
 * Keeps the client's requests and the demo router's answers in queues, which move on in talk.
 * There a request goes to the demo router, Link turns the output back into messages, and pass
 * learns from each answer before it may withhold, spoil or repeat it. What send has noted about
 * the askers tells which path an answer belongs to, and so which vocabulary fits. Notifications
 * are invented from the same vocabularies and go straight to deliver.
 */
#include "tests/fuzz/session/lyingrouter.h"

#include "api/routing/handler.h"
#include "api/routing/looper.h"
#include "base/log.h"
#include "platform/testing.h"
#include "tests/fuzz/session/ownprocess.h"
#include "tests/fuzz/session/spoiler.h"

// The demo router's end: what it writes comes back as messages.
class LyingRouter::Link : public Session {
public:
    // LyingRouter constructs link before answers, so this may bind the reference but not use the
    // queue yet.
    Link(DemoRouter& router, std::deque<nv::message>& answers) : Session(router), answers(answers) {}
    void close() override {}

private:
    // chunks and reader outlive the call, so a message may be spread over several writes, and one
    // write may bring several messages.
    void flush() override {
        chunks.add(output.begin(), output.size());
        output.clear();
        for (Chunk chunk; chunks.take(chunk);)
            if (reader.add(chunk.channelByte, chunk.data, chunk.length)) answers.push_back(reader.take());
    }

    std::deque<nv::message>& answers;
    ChunkReader chunks;
    MessageReader reader;
};

static unsigned handlerOf(const vector<unsigned>& address) { return address.size() > 1 ? address[1] : noID; }

LyingRouter::LyingRouter(DemoRouter& honest, Dictionary& dictionary)
    : honest(honest), dictionary(dictionary), link(new Link(honest, answers)) {}

void LyingRouter::send(nv::message& request) {
    const Listener sender{request.getU32Array(SYS_FROM), request.getU32Array(SYS_TO)};
    // An asker moves to the end when it asks again. So each pair of address and path is there
    // once, and pickListener can count back from the latest.
    std::erase_if(listeners,
                  [&](auto& one) { return one.address == sender.address && one.path == sender.path; });
    listeners.push_back(sender);
    if (request.hasU32(SYS_REQID))
        askedPaths[{handlerOf(sender.address), request.getU32(SYS_REQID)}] = sender.path;
    if (request.hasU32(STD_ID)) dictionary.at(sender.path).learn(request);
    requests.push_back(request);
}

Vocabulary& LyingRouter::wordsFor(const nv::message& answer) {
    const vector<unsigned> address = answer.getU32Array(SYS_TO);
    // extract also forgets the request. A second answer with the same number, or one without a
    // number, goes by the latest path that its address has asked for.
    if (const auto asked = askedPaths.extract({handlerOf(address), answer.getU32(SYS_REQID, noID)}))
        return dictionary.at(asked.mapped());
    const auto last = std::ranges::find(listeners.rbegin(), listeners.rend(), address, &Listener::address);
    return dictionary.at(last == listeners.rend() ? Path() : last->path);
}

// Only what fits on the wire, and as it would come from there.
void LyingRouter::deliver(const nv::message& message) {
    nv::bytes framed;
    // This also stops notify and flood after a hangUp. The frame's first two bytes are not part of
    // the message.
    if (!link->isOpen || !frameMessage(message, framed)) return;
    nv::message received(framed.begin() + 2, framed.size() - 2);
    if (isTracing()) received.dump(cout, "router: ", 0);
    getLooper()->fromRemote(received);
}

void LyingRouter::pass(nv::message message, Dice& dice) {
    Vocabulary& words = wordsFor(message);
    // Learns before it spoils, so that the vocabulary holds what was really said and not the lies.
    words.learn(message);
    if (dice.oneIn(mood.withholds)) return withheld.push_back(message);
    if (dice.oneIn(mood.spoils)) Spoiler(dice, words).spoil(message);
    deliver(message);
    if (dice.oneIn(mood.repeats)) deliver(message);
}

bool LyingRouter::talk(Dice& dice) {
    constexpr int mostRounds = 12;
    // An uptime of 3 after one of 500 means a restart, which ends the connection.
    if (std::exchange(uptime, honest.getUptime()) > honest.getUptime()) hangUp(); // it has restarted
    if (!link->isOpen) return true;
    std::deque<nv::message> late;
    for (int round = 0; round < mostRounds && !(requests.empty() && answers.empty()); ++round) {
        // Takes the whole queue out first: requests that come in meanwhile go into the new one and
        // wait for the next round.
        for (const nv::message& request : std::exchange(requests, {})) {
            if (isTracing()) request.dump(cout, "client: ", 0);
            honest.receive(*link, request);
        }
        // Late answers return to the queue after the last round. If they went back at once, this
        // same call would take them again.
        for (const nv::message& answer : std::exchange(answers, {}))
            dice.oneIn(mood.delays) ? late.push_back(answer) : pass(answer, dice);
        testdesk::advance(1); // frames lay themselves out a moment later
    }
    answers.insert(answers.end(), late.begin(), late.end());
    return requests.empty() && answers.empty();
}

void LyingRouter::becomeHonest() {
    mood = {};
    // They go before the newer answers, and wait there for the next talk.
    answers.insert(answers.begin(), withheld.begin(), withheld.end());
    withheld.clear();
}

void LyingRouter::changeMood(Dice& dice) {
    // Values that are listed twice are twice as likely. Here 0 spoils nothing, 1 spoils each
    // answer and 10 about every tenth.
    mood.spoils = dice.pick({0, 1, 2, 2, 4, 4, 10});
    mood.delays = dice.pick({0, 0, 0, 0, 1, 2, 4});
    mood.repeats = dice.pick({0, 0, 10});
    mood.withholds = dice.pick({0, 0, 0, 0, 10});
    honest.pageSize = dice.pick({noID, noID, noID, 3u, 20u});
}

// Mostly to one who has asked lately: that one's window is open.
LyingRouter::Listener LyingRouter::pickListener(Dice& dice) const {
    // Needs at least one listener. With 30 of them and a pick of 4, age is 0 to 3: one of the
    // latest four.
    const unsigned age = dice.below(std::min<unsigned>(listeners.size(), dice.pick({2, 4, 10, 1000})));
    return listeners.rbegin()[age];
}

nv::message LyingRouter::inventNotification(const Listener& listener, Dice& dice) {
    nv::message message = Spoiler(dice, dictionary.at(listener.path)).inventNotification();
    message.setU32Array(SYS_TO, listener.address);
    if (dice.oneIn(20)) message.setU32Array(SYS_FROM, listener.path), message.setBool(SYS_REPLYEXP, true);
    return message;
}

void LyingRouter::notify(Dice& dice) {
    do deliver(inventNotification(pickListener(dice), dice));
    while (!dice.oneIn(3));
}

// A terminal may grow until it is full. The log is as long as the router says: each notification is a new
// entry.
void LyingRouter::flood(Dice& dice) {
    constexpr int batch = 50, mostBatches = 200, smallestBlock = 4;
    const Listener listener = pickListener(dice);
    if (listener.path == Path{3, 4}) return;
    const nv::message message = inventNotification(listener, dice);
    // Answers to the flood come unspoiled, so that growth has one cause less.
    const Mood before = std::exchange(mood, {});
    for (int batches = 1;; ++batches) {
        const std::size_t used = heapInUse();
        for (int left = batch; left > 0; --left) deliver(message);
        talk(dice);
        // Growth below 50 * 4 = 200 bytes means that not every notification has left a block.
        // Caches may fill up first, so it takes 200 batches, or 10000 notifications, to count as a
        // finding.
        if (heapInUse() < used + batch * smallestBlock) break;
        if (batches == mostBatches) reportFinding("the client grows with each notification");
    }
    mood = before;
}
