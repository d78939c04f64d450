// A user, driven by a seed, works on one menu over a slow link, while the router refuses now and then:
// - a save carries what he meant by it, and for the other fields nothing older than what the router has;
// - no edit is taken away from him, and a form shows nothing older than what the router has accepted;
// - when all is quiet, form, table and router agree.
//
// KESTRUN_SEEDS=1000-1999 tries those seeds in place of the usual ones; start test-menus itself for that,
// with --gtest_filter='Seeds.*'. A seed that fails prints its story; with KESTRUN_TRACE=1 every seed does, as
// it goes.
#include <sys/wait.h>
#include <unistd.h>

#include "api/routing/looper.h"
#include "platform/loop.h"
#include "tests/fuzz/session/dice.h"
#include "tests/menus/menutest.h"
#include "tests/menus/seeds/expectations.h"
#include "tests/menus/seeds/farlink.h"
#include "tests/menus/seeds/things.h"
#include "ui/table/tableview.h"

namespace {

using things::editable, things::isOn, things::switchOf, things::Text, things::Thing, things::Values;

constexpr unsigned longestDelay = 2000;        // milliseconds, each way
constexpr int fewestDeeds = 8, mostDeeds = 50; // of a seed

Text print(const Values& values) {
    Text text;
    for (const auto& [field, value] : values) text += " " + field + "=" + value + ";";
    return text;
}

class Seeds : public MenuTest {
protected:
    void SetUp() override;
    bool survives(unsigned seed);

private:
    // What the user has just asked for. The save that it causes is judged by it.
    struct Wish {
        Values attributes = {};
        bool inForm = true, commits = true;
    };

    void play(unsigned seed);
    void act();
    void pass(unsigned milliseconds);
    void comeToRest();

    void openTable();
    void openForm(Thing& thing);
    void workInForm(Thing& thing);
    void edit(Thing& thing);
    void apply(Thing& thing, const Text& button);
    void leave(Thing& thing, const Text& button);
    void switchInForm(Thing& thing);
    void workInTable(Thing& thing);
    int rowOf(const Thing& thing); // or -1
    bool selectRow(Thing& thing);
    void writeComment(Thing& thing);
    void saveComment(Thing& thing);
    void answerBox();
    void expectSave(Thing& thing, const Wish& wanted, const std::function<void()>& deed);
    void waitForAdd(Thing& thing, const Wish& wanted);

    void onSent(unsigned number, const nv::message& request);
    void onArriving(unsigned number, const nv::message& request);
    void onAnswering(unsigned number, const nv::message& reply);
    Values commitEdits(Thing& thing, unsigned save, const Values& carried);

    bool isOffered(const Text& field) {
        return field == "Port" ? isEditable(field) : field == "Extra" || hasField(field);
    }
    Text read(const Text& field) {
        return field != "Extra" ? textOf(field) : hasField("Weight") ? "yes" : "no";
    }
    void lookAtForm(Thing& thing);
    void noticeClosedForms();
    void expectAgreement();

    Thing* findSaved(const nv::message& request);
    bool isFetch(const nv::message& request);
    void bringToFront(IWindow* frame);
    Text newNumber() { return std::to_string(++lastNumber); }
    void note(const Text& line);
    void note(const Thing& thing, const Text& line) {
        note((thing.id == noID ? "new " : "#" + std::to_string(thing.id) + " ") + line);
    }
    void fail(const Thing& thing, const Text& what);

    const Reference<FarLink> link = new FarLink(router);
    Dice dice;
    const things::Menu* menu = nullptr;
    unsigned savesRefused = 0, fetchesRefused = 0; // one in so many; 0: none
    unsigned longestPause = 0;                     // between two deeds
    Texts favourites;                              // he edits few fields, so that his edits meet
    unsigned lastNumber = 100;                     // what he types is never the same twice

    std::vector<Thing> objects;
    Reference<IWindow> tableWindow;
    Wish wish;                   // an item's save may leave later than its deed, and then it commits
    Thing* questioned = nullptr; // whose form asks whether to commit
    Values questionedAttributes;
    std::map<unsigned, unsigned> fetches; // their commands, by their numbers
    bool isTold = false;                  // the router has answered a fetch
    bool isListRefused = false;           // the last time
    bool isSubscriptionRefused = false;

    std::uint64_t began = 0;
    Text story;
};

void Seeds::SetUp() {
    MenuTest::SetUp();
    if (IsSkipped()) return;
    things::declare(router);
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
        if (HasFailure()) std::fputs(story.c_str(), stdout);
        std::fflush(stdout);
        _exit(HasFailure());
    }
    int status = -1;
    waitpid(copy, &status, 0);
    return status == 0;
}

void Seeds::note(const Text& line) {
    static const bool isTracing = std::getenv("KESTRUN_TRACE");
    const Text timed = std::to_string(monotonicMilliseconds() - began) + "\t" + line + "\n";
    if (isTracing)
        std::fputs(timed.c_str(), stderr);
    else
        story += timed;
}

void Seeds::fail(const Thing& thing, const Text& what) {
    if (HasFailure()) return; // the rest follows from the first
    note(thing, "WRONG: " + what);
    ADD_FAILURE() << what;
}

// The course of a seed

void Seeds::play(unsigned seed) {
    dice = Dice(seed);
    began = monotonicMilliseconds();
    menu = &things::menus()[seed % things::menus().size()];
    objects = menu->isList ? std::vector<Thing>{{1}, {2}} : std::vector<Thing>{{itemID}};
    for (Thing& thing : objects) thing.accepted = things::stored(router, *menu, thing.id);
    // He mostly works on the first object, which may be a new one.
    if (menu->isList && dice.oneIn(3)) objects.insert(objects.begin(), {noID});

    const unsigned slowest = dice.pick({50u, 300u, 1000u, longestDelay, longestDelay});
    link->delay = [this, slowest] { return dice.oneIn(4) ? 0 : dice.below(slowest + 1); };
    link->notifiesFirst = dice.oneIn(3);
    link->onSent = std::bind_front(&Seeds::onSent, this);
    link->onArriving = std::bind_front(&Seeds::onArriving, this);
    link->onAnswering = std::bind_front(&Seeds::onAnswering, this);
    router.pageSize = dice.pick({noID, noID, 1u});
    savesRefused = dice.pick({0, 2, 4, 8});
    fetchesRefused = dice.pick({0, 0, 2, 8});
    longestPause = slowest * dice.pick({1, 2, 4}) / 2;
    for (int left = dice.pick({2, 4, 12}); left > 0; --left) {
        const Text field = dice.pick(editable);
        favourites.push_back(field);
        if (switchOf.contains(field)) favourites.push_back(switchOf.at(field).first);
    }
    note("seed " + std::to_string(seed) + ": " + menu->name + ", up to " + std::to_string(slowest) + " ms");

    link->pass(0); // the router is far from now on
    if (menu->isList) openTable();
    for (int left = dice.between(fewestDeeds, mostDeeds); left > 0 && !HasFailure(); --left) {
        act();
        pass(dice.oneIn(2) ? 0 : dice.below(longestPause));
    }
    if (!HasFailure()) comeToRest();
}

void Seeds::act() {
    Thing& thing = objects[dice.oneIn(5) ? objects.size() - 1 : 0];
    if (dice.oneIn(8) && thing.id != noID && !thing.isRemoved) {
        note(thing, "the router counts a hit");
        things::countHit(router, *menu, thing.id);
    }
    if (findMessageBox()) return answerBox();
    if (thing.isRemoved) return;
    if (thing.commentEditor && dice.oneIn(2)) return saveComment(thing);
    if (menu->isList && dice.oneIn(4)) return workInTable(thing);
    thing.form ? workInForm(thing) : openForm(thing);
}

void Seeds::pass(unsigned milliseconds) {
    link->pass(milliseconds);
    noticeClosedForms();
    Thing& thing = objects[0];
    if (!std::exchange(thing.isJustAdded, false) || thing.isRemoved) return;
    for (const auto& [field, value] : std::exchange(thing.meantAfterAdd, {}))
        if (thing.lastSent[field] != value)
            fail(thing, "what he saved during the add was not sent: " + field);
}

// First as he has left it, then with his last edits applied.
void Seeds::comeToRest() {
    const auto rest = [this] {
        constexpr unsigned enough = 8 * longestDelay; // for a save, then a poll with its pause and two pages
        do {
            while (findMessageBox() && !HasFailure()) answerBox();
            pass(enough);
        } while (findMessageBox() && !HasFailure());
    };
    pass(dice.below(4 * longestDelay));
    note("the router refuses no more");
    savesRefused = fetchesRefused = 0;
    rest();
    // Without a poll, the client gets over these refusals only when the window is opened again.
    if (!menu->isPolled && (isListRefused || isSubscriptionRefused || !isTold)) {
        if (objects[0].form && !menu->isList) {
            bringToFront(objects[0].form);
            lookAtForm(objects[0]);
            leave(objects[0], "Cancel");
        }
        menu->isList ? openTable() : openForm(objects[0]);
        rest();
    }
    expectAgreement();
    for (Thing& thing : objects) {
        if (!thing.form || HasFailure()) continue;
        bringToFront(thing.form);
        apply(thing, "Apply");
    }
    rest();
    for (Thing& thing : objects) thing.edits.clear(); // none is left to explain a difference
    expectAgreement();
}

// The user

void Seeds::bringToFront(IWindow* frame) {
    if (front() != frame) frame->requestFocus();
    talk(); // a list that has just got rows lays itself out
}

void Seeds::openTable() {
    note("opens the table");
    if (tableWindow) {
        bringToFront(tableWindow);
        close();
    }
    open(things::group, menu->name);
    tableWindow = front();
}

void Seeds::openForm(Thing& thing) {
    if (thing.isBeingAdded() || (menu->isList && thing.id != noID && !selectRow(thing))) return;
    note(thing, "opens the form");
    if (thing.id == noID) {
        bringToFront(tableWindow);
        if (!find("Add")->isEnabled()) return; // the router has yet to say what he may do
        add();
        thing.accepted = things::defaults();
    } else {
        menu->isList ? openRow(rowOf(thing)) : open(things::group, menu->name);
    }
    thing.form = front();
    thing.edits.clear();
    thing.pressedOK = thing.awaitsSave = false;
    lookAtForm(thing);
}

void Seeds::workInForm(Thing& thing) {
    bringToFront(thing.form);
    lookAtForm(thing);
    const unsigned deed = dice.below(menu->isList ? 24 : 19); // an item lacks the last buttons
    if (deed < 11) return edit(thing);
    if (deed < 17) return apply(thing, "Apply");
    if (deed < 18) return apply(thing, "OK");
    if (deed < 19) return leave(thing, thing.isBeingAdded() && dice.oneIn(2) ? "Remove" : "Cancel");
    if (deed < 23) return switchInForm(thing);
    writeComment(thing);
}

void Seeds::leave(Thing& thing, const Text& button) {
    note(thing, button);
    press(button);
    thing.form = nullptr;
    thing.awaitsSave = false;
    thing.isRemoved = button == "Remove";
}

void Seeds::edit(Thing& thing) {
    const Text field = dice.pick(favourites);
    if (!isOffered(field)) return;
    const Text before = read(field);
    if (field == "Limited") {
        press(field);
    } else if (field == "Extra") {
        toggleSection(field);
    } else if (field == "Mode" && before != "auto" && dice.oneIn(2)) {
        choose(field, "auto");
    } else if (field == "Peer") {
        const Text start = dice.pick({"10.0.0.", "2001:db8::"});
        enter(field, start + newNumber());
    } else if (field == "Action") {
        const Text other = dice.pick({"jump", "limit"});
        choose(field, other == before ? "drop" : other);
    } else if (field == "Port" || field == "Timeout" || field == "Servers") {
        const int editor = field == "Servers" ? dice.below(split(before).size() + 1) : 0;
        !before.empty() && dice.oneIn(3) ? unset(field) : enter(field, newNumber(), editor);
    } else {
        enter(field, newNumber());
    }
    thing.edits[field] = {read(field)};
    note(thing, "edits " + field + ": " + thing.edits[field].value);
}

void Seeds::apply(Thing& thing, const Text& button) {
    note(thing, button);
    for (const auto& [field, edit] : thing.edits)
        thing.awaitsSave |= !edit.mayGo && edit.value != thing.latest(field) && isOffered(field);
    thing.pressedOK |= button == "OK";
    if (!isTold) thing.giveUpSwitchedOffEdits();
    if (thing.isBeingAdded()) waitForAdd(thing, {});
    press(button);
}

void Seeds::switchInForm(Thing& thing) {
    const Text button = find("Disable") ? "Disable" : "Enable";
    note(thing, button + " in the form");
    questionedAttributes = {{"Disabled", button == "Disable" ? "yes" : "no"}};
    expectSave(thing, {.attributes = questionedAttributes, .commits = false}, [&] { press(button); });
    questioned = &thing;
}

int Seeds::rowOf(const Thing& thing) {
    int row = rowCount() - 1;
    while (row >= 0 && table()->rows.keyAt(row) != thing.id) --row;
    return row;
}

bool Seeds::selectRow(Thing& thing) {
    bringToFront(tableWindow);
    if (rowOf(thing) < 0) return false; // not added or fetched yet, or refused
    select(rowOf(thing));
    return true;
}

void Seeds::workInTable(Thing& thing) {
    const unsigned deed = dice.below(10);
    if (deed == 0) return openTable();
    const bool hasRows = selectRow(thing);
    if (!hasRows && !isListRefused) return;
    if (!hasRows || deed == 1) {
        note("F5");
        table()->requestFocus();
        return testdesk::stroke(VK_F5);
    }
    if (deed < 4) return writeComment(thing);
    const Text button = dice.pick({"Enable", "Disable"});
    note(thing, button + " in the table");
    const Values attributes{{"Disabled", button == "Disable" ? "yes" : "no"}};
    expectSave(thing, {.attributes = attributes, .inForm = false, .commits = false}, [&] { press(button); });
}

void Seeds::writeComment(Thing& thing) {
    if (thing.commentEditor || (thing.id == noID && !thing.isBeingAdded())) return;
    thing.comment = newNumber();
    note(thing, "writes the comment " + thing.comment);
    press("Comment");
    thing.commentEditor = front();
    typeOver(thing.comment);
}

void Seeds::saveComment(Thing& thing) {
    note(thing, "OK for the comment");
    bringToFront(std::exchange(thing.commentEditor, nullptr));
    if (thing.id == noID && !thing.isBeingAdded()) return close(); // its add was refused
    expectSave(thing, {.attributes = {{"Comment", thing.comment}}, .inForm = false, .commits = false},
               [&] { press("OK"); });
}

void Seeds::answerBox() {
    const Text shown = box();
    if (!shown.starts_with("Request for commit|")) {
        note("reads: " + shown);
        if (!shown.ends_with("busy (12)") && !shown.ends_with("not added object"))
            fail(objects[0], "a box that no refusal explains: " + shown);
        if (!isTold) objects[0].awaitsSave = false;
        return answer("OK");
    }
    Thing& thing = *questioned;
    const bool commits = dice.oneIn(2);
    note(thing, commits ? "answers Yes" : "answers No");
    expectSave(thing, {.attributes = questionedAttributes, .commits = commits},
               [&] { answer(commits ? "Yes" : "No"); });
    if (commits || thing.id == noID) return;
    for (auto& [field, edit] : thing.edits) {
        edit.mayGo = true;
        edit.dropper = thing.lastFormSave;
    }
}

void Seeds::expectSave(Thing& thing, const Wish& wanted, const std::function<void()>& deed) {
    const std::size_t before = thing.unanswered.size();
    wish = wanted;
    deed();
    wish = {};
    const bool isStopped = box().starts_with("Request for commit|") || box().ends_with("not added object");
    if (thing.unanswered.size() > before || isStopped) return;
    thing.isBeingAdded() ? waitForAdd(thing, wanted) : fail(thing, "nothing was sent");
}

void Seeds::waitForAdd(Thing& thing, const Wish& wanted) {
    Values meant = wanted.attributes;
    if (wanted.commits) meant.merge(commitEdits(thing, Thing::afterAdd, thing.shown()));
    meant.merge(thing.meantAfterAdd);
    thing.meantAfterAdd = meant;
}

// The link

Thing* Seeds::findSaved(const nv::message& request) {
    const unsigned command = request.getU32(SYS_CMD);
    if (command == CMD_ADDOBJ) return &objects[0];
    if (command != CMD_SET && command != CMD_SETOBJ) return nullptr;
    return &*std::ranges::find(objects, request.getU32(STD_ID, itemID), &Thing::id);
}

bool Seeds::isFetch(const nv::message& request) {
    const unsigned command = request.getU32(SYS_CMD);
    return request.getU32Array(SYS_TO) == menu->path &&
           (command == CMD_GET || (command == CMD_SUBSCRIBE && !menu->isList) || command == CMD_GETALL ||
            command == CMD_GETOBJ);
}

// Answers what the save is to carry for the edits of the form.
Values Seeds::commitEdits(Thing& thing, unsigned save, const Values& carried) {
    Values meant;
    if (carried.at("Limited") == "no") meant["Port"] = "";
    for (auto& [field, edit] : thing.edits) {
        const bool isOff = !isOn(field, carried);
        edit.mayGo |= isOff;
        edit.dropper = 0;
        if (isOff || (edit.mayGo && carried.at(field) != edit.value)) continue;
        edit.save = save;
        meant[field] = edit.value;
    }
    thing.awaitsSave = false;
    return meant;
}

void Seeds::onSent(unsigned number, const nv::message& request) {
    if (isFetch(request)) {
        fetches[number] = request.getU32(SYS_CMD);
        note("\t-> " + std::to_string(number) + (request.hasU32(STD_ID) ? " fetch one" : " fetch"));
    }
    Thing* const thing = findSaved(request);
    if (!thing) return;
    Thing::Save save{number, things::read(request), wish.attributes, {}};
    note(*thing, "\t-> " + std::to_string(number) + " save" + print(save.carried));
    if (!thing->unanswered.empty()) save.before = thing->unanswered.back().carried;
    if (thing->isJustAdded) {
        save.meant = thing->meantAfterAdd;
        for (auto& [field, edit] : thing->edits)
            if (edit.save == Thing::afterAdd) edit.save = number;
    } else if (wish.commits) {
        save.meant.merge(commitEdits(*thing, number, save.carried));
    }
    if (wish.inForm) thing->lastFormSave = number;
    for (const auto& [field, value] : save.meant)
        if (!save.carried.contains(field) || save.carried[field] != value)
            fail(*thing, "the save doesn't carry what he meant: " + field + "=" + value);
    thing->unanswered.push_back(save);
    thing->lastSent = save.carried;
}

// A field that the user did not mean to change goes out as the router has it. Only while the save before is
// unanswered may it go out as in that save, which the router may have refused meanwhile.
void Seeds::onArriving(unsigned number, const nv::message& request) {
    Thing* const thing = findSaved(request);
    if (dice.oneIn(thing ? savesRefused : isFetch(request) ? fetchesRefused : 0))
        router.refuseNext(request.getU32(SYS_CMD), ERROR_BUSY);
    if (!thing || thing->id == noID) return;
    Thing::Save& save = *std::ranges::find(thing->unanswered, number, &Thing::Save::number);
    Values held = things::stored(router, *menu, thing->id);
    for (const auto& [field, value] : save.carried) {
        if (save.meant.contains(field) || value == held[field]) continue;
        if (save.before.contains(field) && value == save.before[field]) continue;
        fail(*thing, "a save takes back " + field + ": " + std::to_string(number) + " carries " + value +
                         ", the router has " + held[field]);
    }
}

void Seeds::onAnswering(unsigned number, const nv::message& reply) {
    const bool refused = isError(reply);
    const Text heard = "\t<- " + std::to_string(number) + (refused ? " refused" : "");
    if (!number) note("\t<- notification");
    if (fetches.contains(number)) {
        note(heard);
        if (!isTold && findMessageBox()) objects[0].awaitsSave = false; // the box says why nothing was sent
        if (!isTold && refused) objects[0].giveUpSwitchedOffEdits();
        isTold |= !refused && fetches[number] != CMD_SUBSCRIBE;
        if (fetches[number] == CMD_GETALL) isListRefused = refused;
        if (fetches[number] == CMD_SUBSCRIBE) isSubscriptionRefused = refused;
    }
    for (Thing& thing : objects) {
        if (thing.unanswered.empty() || thing.unanswered[0].number != number) continue;
        note(thing, heard);
        const Thing::Save save = thing.unanswered[0];
        thing.unanswered.pop_front();
        if (thing.id == noID) {
            thing.id = reply.getU32(STD_ID, noID);
            thing.isJustAdded = !refused;
            if (refused) thing.meantAfterAdd.clear();
        }
        if (refused) continue;
        for (const auto& [field, value] : save.carried) thing.accepted[field] = value;
        std::erase_if(thing.edits, [&](const auto& entry) {
            const Thing::Edit& edit = entry.second;
            return edit.save == number || (edit.dropper == number && thing.lastFormSave == number);
        });
    }
}

// Looking

void Seeds::lookAtForm(Thing& thing) {
    for (const Text field : editable) {
        if (!isOffered(field)) continue;
        const Text shown = read(field);
        if (const auto edit = thing.edits.find(field); edit != thing.edits.end()) {
            if (shown == edit->second.value) continue;
            if (!edit->second.mayGo)
                fail(thing,
                     "an edit is taken away: " + field + " shows " + shown + ", not " + edit->second.value);
            thing.edits.erase(edit);
        }
        if (isTold && !thing.isCurrent(field, shown))
            fail(thing, "the form falls back: " + field + " shows " + shown + ", not " + thing.latest(field));
    }
}

void Seeds::noticeClosedForms() {
    for (Thing& thing : objects) {
        if (!thing.form || thing.form->isRealized()) continue;
        note(thing, "the form has closed");
        thing.form = nullptr;
        if (!thing.pressedOK) fail(thing, "the form has closed by itself");
        if (thing.awaitsSave) fail(thing, "the form has closed without its save");
        for (const auto& [field, edit] : thing.edits)
            if (!edit.mayGo && !edit.save && !thing.isCurrent(field, edit.value) &&
                isOn(field, thing.shown()))
                fail(thing, "an edit has gone with the form: " + field + "=" + edit.value);
    }
}

void Seeds::expectAgreement() {
    for (Thing& thing : objects) {
        if (HasFailure() || thing.id == noID) continue;
        Values held = things::stored(router, *menu, thing.id);
        if (thing.isRemoved) {
            if (held.contains("Name")) fail(thing, "what he removed is still on the router");
            continue;
        }
        const auto expectShown = [&](const Text& where, const Text& field, const Text& shown) {
            if (shown != held[field])
                fail(thing, "at rest the " + where + " differs: " + field + " shows " + shown + ", not " +
                                held[field]);
        };
        if (thing.awaitsSave) fail(thing, "what he applied was never sent");
        if (thing.form) {
            bringToFront(thing.form);
            lookAtForm(thing);
            for (const Text field : editable)
                if (isOffered(field) && !thing.edits.contains(field)) expectShown("form", field, read(field));
            expectShown("form", "Hits", textOf("Hits"));
            if (menu->isList) expectShown("form", "Disabled", find("Enable") ? "yes" : "no");
        }
        if (!menu->isList) continue;
        if (!selectRow(thing)) return fail(thing, "at rest the table lacks rows");
        for (const Text field : {"Name", "Size", "Hits", "Comment"})
            expectShown("table", field, cell(rowOf(thing), field));
        expectShown("table", "Disabled", flags(rowOf(thing)) == "disabled" ? "yes" : "no");
    }
}

std::vector<unsigned> chooseSeeds() {
    const char* const wanted = std::getenv("KESTRUN_SEEDS");
    // Two for each menu, and some that meet a rare order of events. Any change to the user's dice makes other
    // stories of them.
    if (!wanted) return {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 13, 42, 164, 191, 1393, 1412, 6345};
    unsigned first = 0, last = 0;
    const int numbers = std::sscanf(wanted, "%u-%u", &first, &last);
    if (numbers == 1) last = first;
    EXPECT_TRUE(numbers > 0 && first <= last) << wanted << " is no range of seeds";
    std::vector<unsigned> seeds;
    for (unsigned seed = first; seed <= last && !testing::Test::HasFailure(); ++seed) seeds.push_back(seed);
    return seeds;
}

TEST_F(Seeds, NothingReachesTheRouterThatTheUserDidNotMean) {
    Text failed;
    for (unsigned seed : chooseSeeds())
        if (!survives(seed)) failed += " " + std::to_string(seed);
    EXPECT_EQ(failed, "") << "are the seeds that failed";
}

} // namespace
