// Two administrators work on the same objects: one with the client, over a slow link whose router refuses now
// and then, or never answers; the other from somewhere else. Both are driven by a seed. The books (books.h)
// tell what the client may send, show and say meanwhile. When all is quiet, forms, table and router agree.
//
// After ./test, this tries other seeds in place of the kept ones:
// KESTRUN_SEEDS=100000-100999 build/test/tests/test-menus --gtest_filter='Seeds.*'
// A seed that fails prints its story; with KESTRUN_TRACE=1 every seed does, as it goes.
#include <sys/wait.h>
#include <unistd.h>

#include "api/routing/looper.h"
#include "tests/menus/seeds/administrator.h"
#include "tests/menus/seeds/user.h"
#include "ui/table/tableview.h"

namespace {

using namespace things;

constexpr unsigned longestDelay = 2000;        // milliseconds, each way
constexpr int fewestDeeds = 8, mostDeeds = 50; // of a seed
constexpr unsigned longestWait = 60000;        // for an answer
// From this seed on he also runs errands, and polls may be answered late. Those before keep their course.
constexpr unsigned firstHasty = 100000;

struct Range {
    unsigned first, last;

    friend void PrintTo(const Range& range, std::ostream* out) { // also names the test
        *out << range.first;
        if (range.last != range.first) *out << "to" << range.last;
    }
};

class Seeds : public User, public testing::WithParamInterface<Range> {
protected:
    void SetUp() override;
    bool survives(unsigned seed);

private:
    void play(unsigned seed);
    void interfere() { other.act(dice, favourite ? favourite->id : noID); }
    FarLink::Fate decideFate(unsigned number, const nv::message& request);
    void pass(unsigned milliseconds);
    void rest();
    void comeToRest();
    void expectAgreement();
    void expectForm(Thing& thing);
    void expectTable();

    Administrator other{router, *link, chronicle, story};
    // Each happens once in so many times; 0: never
    unsigned savesRefused = 0, fetchesRefused = 0, fetchesLate = 0, answersMissing = 0, otherActs = 0;
    std::uint64_t fetchesHeldUntil = 0; // the answers to fetches that are late don't overtake each other
    bool losesPlaces = false;           // of lists that the router sends in pages
};

void Seeds::SetUp() {
    MenuTest::SetUp();
    if (IsSkipped()) return;
    declare(router);
    getLooper()->setProxy(link);
    logIn();
    LockWindowUpdate(getMainWindow()->getHandle()); // painting would take most of the time
}

// Each seed has a copy of the process, so that it goes the same way alone as among others.
bool Seeds::survives(unsigned seed) {
    std::fflush(stdout);
    const pid_t copy = fork();
    if (copy == 0) {
        play(seed);
        if (HasFailure()) story.print();
        std::fflush(stdout);
        _exit(HasFailure());
    }
    int status = -1;
    waitpid(copy, &status, 0);
    return status == 0;
}

void Seeds::play(unsigned seed) {
    dice = Dice(seed);
    menu = &menus()[seed % menus().size()];
    for (int left = dice.pick({1, 2, 4, 12}); left > 0; --left) fields.push_back(dice.pick(editable));
    if (dice.oneIn(2)) fields.insert(fields.end(), {"Limited", "Port"});
    changesRows = dice.oneIn(2);
    usesFilter = menu->isList && dice.oneIn(4);
    leaves = dice.oneIn(2);

    const unsigned slowest = dice.pick({50u, 300u, 1000u, longestDelay, longestDelay});
    const unsigned longestPause = slowest * dice.pick({1, 2, 4}) / 2; // between two deeds
    link->delay = [this, slowest] { return dice.oneIn(4) ? 0 : dice.below(slowest + 1); };
    link->notifiesFirst = dice.oneIn(3);
    router.pageSize = dice.pick({noID, noID, 1u, 2u, 3u});
    savesRefused = dice.pick({0, 2, 4, 8});
    fetchesRefused = dice.pick({0, 0, 2, 8});
    answersMissing = dice.pick({0, 0, 0, 20});
    losesPlaces = dice.oneIn(12);
    otherActs = dice.pick({0, 2, 5, 15});
    if (seed >= firstHasty) {
        errandsRun = dice.pick({0, 3, 8, 30});
        if (!menu->isNotified) fetchesLate = dice.pick({0, 0, 2, 8});
    }

    story.begin();
    story.note("seed " + std::to_string(seed) + ": " + menu->name + ", up to " + std::to_string(slowest) +
               " ms");
    chronicle.begin(*menu);
    books.begin(*menu);
    other.begin(*menu, fields, changesRows);
    if (!menu->isList || !dice.oneIn(4)) favourite = &books.find(menu->isList ? dice.between(1, 3) : itemID);
    link->onSent = std::bind_front(&Books::onSent, &books);
    link->onArriving = std::bind_front(&Seeds::decideFate, this);
    link->onHandled = std::bind_front(&Books::onHandled, &books);
    link->onHearing = std::bind_front(&Books::onHearing, &books);

    link->pass(0); // the router is far from now on
    if (menu->isList) openTable();
    for (int left = dice.between(fewestDeeds, mostDeeds); left > 0 && !HasFailure(); --left) {
        act();
        if (dice.oneIn(otherActs)) interfere();
        pass(dice.oneIn(2) ? 0 : dice.below(longestPause));
    }
    if (!HasFailure()) comeToRest();
}

void Seeds::pass(unsigned milliseconds) {
    link->pass(milliseconds);
    seeWindows();
}

FarLink::Fate Seeds::decideFate(unsigned number, const nv::message& request) {
    const unsigned command = request.getU32(SYS_CMD);
    const bool subscribes = command == CMD_SUBSCRIBE, fetches = isFetch(command);
    const bool changes = isAmong(command, {CMD_SET, CMD_SETOBJ, CMD_ADDOBJ, CMD_REMOVEOBJ, CMD_MOVEOBJ}) ||
                         (errandsRun && findErrand(*menu, request));
    if (!changes && (request.getU32Array(SYS_TO) != menu->path || !(subscribes || fetches))) return {};
    if (dice.oneIn(otherActs)) interfere();
    books.onArriving(number);
    const bool isMissing = !subscribes && dice.oneIn(answersMissing);
    books.hasLostAnswers |= isMissing;
    if (isMissing && (fetches || dice.oneIn(2))) {
        story.note("\t   " + std::to_string(number) + " is lost");
        return {.isLost = true};
    }
    if (losesPlaces && request.getU32(STD_GETALLID, noID) != noID)
        router.refuseNext(command, ERROR_UNKNOWNID);
    else if (dice.oneIn(changes ? savesRefused : fetchesRefused))
        router.refuseNext(command, ERROR_BUSY);
    if (!isMissing) {
        const std::uint64_t now = monotonicMilliseconds();
        if (fetches && dice.oneIn(fetchesLate))
            fetchesHeldUntil = std::max(fetchesHeldUntil, now + longestDelay + dice.below(longestDelay));
        return {.answerIsLate = fetches ? unsigned(std::max(fetchesHeldUntil, now) - now) : 0};
    }
    story.note("\t   " + std::to_string(number) + " is answered late or never");
    return {.answerIsLate = dice.oneIn(2) ? FarLink::never : longestWait + dice.below(longestWait)};
}

// When all is quiet

void Seeds::rest() {
    constexpr unsigned enough = 10 * longestDelay; // for a save, then a poll with its pause and three pages
    do {
        while (findMessageBox() && !HasFailure()) answerBox();
        const unsigned before = books.listFetches;
        pass(enough);
        if (books.listFetches - before > enough / 500)
            story.fail("the client floods the router with fetches");
    } while (findMessageBox() && !HasFailure());
}

// First as the user has left it, then with his last edits applied.
void Seeds::comeToRest() {
    pass(dice.below(4 * longestDelay));
    story.note("both are tired, and the router is well again");
    savesRefused = fetchesRefused = fetchesLate = otherActs = 0;
    if (std::exchange(answersMissing, 0)) pass(2 * longestWait + longestDelay);
    rest();
    if (std::exchange(losesPlaces, false)) rest(); // an add may have waited for the whole list
    rest();
    // Without a poll, the client gets over a refusal only when a window opens again.
    const bool isStale =
        books.isListRefused || books.isSubscriptionRefused || books.awaitsFetch() || !books.isTold;
    if (!menu->isPolled && isStale) {
        if (!menu->isList) closeAll();
        menu->isList ? openTable() : openForm(books.find(itemID));
        rest();
    }
    expectAgreement();
    for (Thing& thing : books.things) {
        if (!thing.form || HasFailure()) continue;
        bringToFront(thing.form);
        lookAtForm(thing);
        apply(thing, "Apply");
    }
    rest();
    for (Thing& thing : books.things) thing.edits.clear(); // none is left to explain a difference
    expectAgreement();
}

void Seeds::expectAgreement() {
    if (menu->isList && !tableWindow) {
        openTable();
        rest();
    }
    books.expectNothingOpen();
    for (Thing& thing : books.things)
        if (thing.form && !thing.isNew() && !HasFailure()) expectForm(thing);
    if (menu->isList && !HasFailure()) expectTable();
}

void Seeds::expectForm(Thing& thing) {
    if (!chronicle.has(thing.id)) return books.fail(thing, "at rest it has a form, though it was removed");
    bringToFront(thing.form);
    lookAtForm(thing);
    const Values& held = chronicle.held(thing.id);
    std::vector<Text> shown(std::begin(editable), std::end(editable));
    shown.insert(shown.end(), std::begin(routersOwn), std::end(routersOwn));
    for (const Text& field : shown)
        if (field != "Key" && !thing.edits.contains(field) && isOffered(field) && !isKeptOpen(thing, field) &&
            read(field) != held.at(field))
            books.fail(thing, "at rest the form differs: " + field + " shows " + read(field) + ", not " +
                                  held.at(field));
    if (menu->hasMarks && bool(find("Enable")) != (held.at("Disabled") == "yes"))
        books.fail(thing, "at rest the form shows the wrong one of Enable and Disable");
}

void Seeds::expectTable() {
    const auto print = [](const std::vector<unsigned>& ids) {
        Text text;
        for (const unsigned id : ids) text += " #" + std::to_string(id);
        return text;
    };
    bringToFront(tableWindow);
    const std::vector<unsigned>& all = chronicle.ids();
    std::vector<unsigned> shown = listRows(), wanted;
    std::ranges::copy_if(all, std::back_inserter(wanted), [this](unsigned id) { return passesFilter(id); });
    if (!menu->isOrdered) std::ranges::sort(shown);
    if (shown != wanted)
        return story.fail("at rest the table has" + print(shown) + ", the router" + print(wanted));
    for (const unsigned id : shown) {
        const Values& held = chronicle.held(id);
        for (const Text field : {"Name", "Access", "Size", "Hits", "Comment"})
            if (const Text text = cell(rowOf(id), field); text != held.at(field))
                story.fail("at rest the table differs: #" + std::to_string(id) + " " + field + " shows " +
                           text + ", not " + held.at(field));
        if ((flags(rowOf(id)) == "disabled") != (held.at("Disabled") == "yes"))
            story.fail("at rest the table differs: #" + std::to_string(id) + " has a wrong flag");
    }
    Text count = std::to_string(wanted.size()) + (wanted.size() == 1 ? " item" : " items");
    if (wanted.size() != all.size()) count += " out of " + std::to_string(all.size());
    if (const Text counted = status(); !(counted + " (").starts_with(count + " (")) // it may have a selection
        story.fail("at rest the table has " + counted + ", the router " + count);
}

std::vector<Range> chooseSeeds() {
    if (const char* const wanted = std::getenv("KESTRUN_SEEDS")) {
        Range range{};
        if (std::sscanf(wanted, "%u-%u", &range.first, &range.last) == 1) range.last = range.first;
        return {range};
    }
    static constexpr unsigned chosen[] = {
        0, 1, 2, 3, 4, 5, 6, 7, // one for each menu
        1773, 6338,             // a polled list that is opened again
        667, 7463,              // news while a save is on its way
        1297, 1382,             // a save is accepted, and the next refused
        5656, 6785,             // an item is changed before the router has told it
        2088, 2802,             // passwords that nobody has touched
        7696, 6023, 5336, 1147, // answers that never come: to a save, an add, an item's fetch and a
                                // list's
        6886, 56849,            // a refused subscription
        4950, 1389,             // a filter
        7819, 422,              // a new row before the answer to its add
        1446, 3389, 41870,      // copies
        4437, 3941, 40758,      // changes while a list comes in pages
        950655,                 // a copy of what was added meanwhile
        2780,                   // a list whose place the router keeps losing
        5087,                   // a refused rename
        51884, 85586,           // objects that go while changes wait, and may come back
        100010, 100009,         // an Undo before the next save, and a command behind one
        100519, 100017,         // a new key and a choice, which wait for their turn
        100221, 100224,         // polls that are answered late
        102305,                 // an edit back to what somebody else has just set
    };
    std::vector<Range> kept;
    for (const unsigned seed : chosen) kept.push_back({seed, seed});
    return kept;
}

TEST_P(Seeds, NothingIsLostOrTakenBack) {
    Text failed;
    for (unsigned seed = GetParam().first; seed <= GetParam().last; ++seed)
        if (!survives(seed)) failed += " " + std::to_string(seed);
    EXPECT_EQ(failed, "") << "are the seeds that failed";
}

INSTANTIATE_TEST_SUITE_P(, Seeds, testing::ValuesIn(chooseSeeds()), testing::PrintToStringParamName());

} // namespace
