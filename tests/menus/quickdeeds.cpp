// Somebody works quickly in several menus, far from the router: he waits for no answer, takes changes back,
// and makes them again. All that he asks for arrives in his order, each change by itself, and leaves the
// router as if he had waited.
//
// After ./test, this tries other seeds in place of the kept ones:
// KESTRUN_SEEDS=1000-1999 build/test/tests/test-menus --gtest_filter='QuickDeeds.*'
#include <sys/wait.h>
#include <unistd.h>

#include "api/routing/inturn.h"
#include "api/routing/looper.h"
#include "app/mainwindow.h"
#include "tests/fuzz/session/dice.h"
#include "tests/menus/menutest.h"
#include "tests/menus/seeds/farlink.h"
#include "tests/menus/seeds/things.h"
#include "wtk/bars/toolbarbutton.h"

namespace {

using things::menus;

// Keeps a model beside the real client. Every deed first updates `meant` and `expected`, then
// works the windows. At the end the arrived requests must equal `expected`, and the router's
// records must equal `meant`.
class QuickDeeds : public MenuTest {
protected:
    void SetUp() override {
        MenuTest::SetUp();
        // A skip in the base class returns only from its own SetUp, so this one has to stop by
        // itself.
        if (IsSkipped()) return;
        things::declare(router);
        // Has to come before logIn(), so that the login already passes through the slow link.
        getLooper()->setProxy(link);
        logIn();
        LockWindowUpdate(getMainWindow()->getHandle()); // painting would take most of the time
    }
    bool survives(unsigned seed);

private:
    struct Change {
        unsigned menu, id; // of `menus()`, and of one of its things
        Text field, before, after;
    };

    void work(unsigned seed);
    void act();
    void makeChange(unsigned menu, unsigned id);
    void pressInToolbar(const Text& button);
    void expect(const Text& deed, const Path& path, unsigned command, unsigned id);
    static Text describe(const Path& path, unsigned command, unsigned id) {
        return testing::PrintToString(path) + " command " + std::to_string(command) + " #" +
               std::to_string(id);
    }

    const Reference<FarLink> link = new FarLink(router);
    Dice dice;
    std::vector<unsigned> favourites; // the menus in which he works
    std::map<std::pair<unsigned, unsigned>, things::Values> meant;
    std::vector<Change> changes; // the first `done` of them are in force
    unsigned done = 0;
    Texts expected, arrived;
    Text story;
};

// Call this before the click that causes the request. The arrival hook records only lines it finds
// in `expected`, so a request that came sooner would go uncounted.
void QuickDeeds::expect(const Text& deed, const Path& path, unsigned command, unsigned id) {
    story += std::to_string(GetTickCount()) + "\t" + deed + "\n";
    expected.push_back(describe(path, command, id));
}

void QuickDeeds::pressInToolbar(const Text& button) {
    expect(button, things::historyPath, things::errandOf(button).command, 0);
    // Clicks the first visible button with that label. If there is none, the expected line stays
    // without an arrival and the comparison in work() fails.
    for (ToolbarButton* each : shownBelow<ToolbarButton>(getMainWindow()))
        if (labelOf(each) == button) return click(each);
}

void QuickDeeds::makeChange(unsigned menu, unsigned id) {
    const bool isList = menus()[menu].isList;
    const Text field = isList ? dice.pick({"Size", "Comment", "Disabled", "Disabled"}) : "Size";
    Text& value = meant[{menu, id}].at(field);
    const Text after = field != "Disabled" ? std::to_string(things::newNumber())
                       : value == "yes"    ? "no"
                                           : "yes";
    // A new change discards whatever could still be redone. With five changes of which two are
    // undone, `done` is 3: the list is cut to three, the new one becomes the fourth, and `done` is
    // 4.
    changes.resize(done++);
    // The exchange puts the new value into `meant` and hands back the old one, which Undo will
    // need.
    changes.push_back({menu, id, field, std::exchange(value, after), after});
    expect(Text(menus()[menu].name) + " #" + std::to_string(id) + " " + field + "=" + after,
           menus()[menu].path, isList ? CMD_SETOBJ : CMD_SET, isList ? id : 0);
    if (field == "Disabled") return press(after == "yes" ? "Disable" : "Enable");
    if (field == "Comment") {
        press("Comment");
        typeOver(after);
        return press("OK");
    }
    // Ids count from 1 and rows from 0, so this relies on the list showing its things in the order
    // of their ids.
    if (isList) openRow(int(id) - 1);
    enter(field, after);
    press(isList ? "OK" : "Apply");
}

void QuickDeeds::act() {
    if (done && dice.oneIn(5)) {
        // The change stays in the list behind `done`, where Redo finds it until a new change cuts
        // it off.
        const Change& last = changes[--done];
        meant[{last.menu, last.id}][last.field] = last.before;
        return pressInToolbar("Undo");
    }
    if (done < changes.size() && dice.oneIn(3)) {
        const Change& next = changes[done++];
        meant[{next.menu, next.id}][next.field] = next.after;
        return pressInToolbar("Redo");
    }
    const unsigned menu = dice.pick(favourites), id = dice.pick({1, 1, 2, 3});
    raise(menus()[menu].name);
    if (!menus()[menu].isList) return makeChange(menu, itemID);
    select(int(id) - 1);
    // One time in six he runs the thing instead of changing it. A run enters neither `changes` nor
    // `meant`, so a later Undo must pass over it.
    if (!dice.oneIn(6)) return makeChange(menu, id);
    const unsigned run = things::errandOf("Run").command;
    expect("Run of #" + std::to_string(id), menus()[menu].path, run, id);
    press("Run");
}

void QuickDeeds::work(unsigned seed) {
    // All choices come from these dice, so adding, removing or reordering a draw gives every kept
    // seed another story.
    dice = Dice(seed);
    for (int left = dice.pick({1, 1, 2, 3}); left > 0; --left)
        favourites.push_back(dice.below(menus().size()));
    // Takes the router's values before any deed. The model starts from them, and makeChange()
    // looks fields up with at(), which throws for one that is absent.
    for (unsigned menu : favourites) {
        open(things::group, menus()[menu].name);
        for (unsigned id : things::listObjects(router, menus()[menu]))
            meant[{menu, id}] = things::stored(router, menus()[menu], id);
    }
    link->onArriving = [this](unsigned, const nv::message& request) {
        const unsigned command = request.getU32(SYS_CMD);
        const Text line = describe(request.getU32Array(SYS_TO), command, request.getU32(STD_ID, 0));
        // Lets polls and other reads by, since they are no deeds of his. All requests get the
        // default fate; only the delay below disturbs them.
        if (std::ranges::count(expected, line)) arrived.push_back(line);
        return FarLink::Fate();
    };
    const unsigned slowest = dice.pick({100, 500, 1000, 2000}),
                   longestPause = dice.pick({1, 200, 1000, 3000});
    // A quarter of the messages pass without delay and the others take up to `slowest`
    // milliseconds, so quick ones have the chance to overtake slow ones.
    link->delay = [=, this] { return dice.oneIn(4) ? 0 : dice.below(slowest + 1); };
    link->notifiesFirst = dice.oneIn(2);
    for (int left = dice.between(3, 30); left > 0; --left) {
        link->pass(dice.oneIn(2) ? 0 : dice.below(longestPause));
        act();
    }
    // Passes time at least once, even if nothing seems open, and goes on until no deed is
    // unfinished. With a slowest delay of 500 each step is 5 seconds.
    do link->pass(10 * slowest);
    while (hasUnfinishedDeeds());
    EXPECT_EQ(box(), "");
    EXPECT_EQ(arrived, expected);
    for (const auto& [thing, values] : meant)
        EXPECT_EQ(things::stored(router, menus()[thing.first], thing.second), values);
}

// Each seed has a copy of the process.
bool QuickDeeds::survives(unsigned seed) {
    // Text still in the buffer would be copied by fork() and then printed twice.
    std::fflush(stdout);
    const pid_t copy = fork();
    if (copy == 0) {
        work(seed);
        if (HasFailure()) std::printf("seed %u:\n%s", seed, story.c_str());
        std::fflush(stdout);
        // Leaves without destructors or exit handlers, so the copy does not go on with the
        // remaining tests.
        _exit(HasFailure());
    }
    // The -1 stays if waitpid() fails, and a crash also gives a status other than 0, so both count
    // as a failed seed.
    int status = -1;
    waitpid(copy, &status, 0);
    return status == 0;
}

TEST_F(QuickDeeds, ArriveInTheirOrderAndEachByItself) {
    std::vector<unsigned> seeds{8, 17, 54};
    unsigned first = 0, last = 0;
    if (const char* const wanted = std::getenv("KESTRUN_SEEDS")) {
        // A single number is a range of one: "1000" runs only seed 1000.
        if (std::sscanf(wanted, "%u-%u", &first, &last) == 1) last = first;
        seeds.clear();
        for (; first <= last; ++first) seeds.push_back(first);
    }
    Text failed;
    for (const unsigned seed : seeds)
        if (!survives(seed)) failed += " " + std::to_string(seed);
    EXPECT_EQ(failed, "") << "are the seeds that failed";
}

} // namespace
