/*
 * Keeps account of what the user has asked for and checks what the client sends, hears and shows
 * against it. A change waits in its thing, moves to unanswered when onSent finds it in a save, and
 * ends when onHearing meets the answer; a command goes from asked to requests. Refusals and
 * overdue answers are kept until explains matches a box to them, and expectNothingOpen fails for
 * what he still had to be told or sent. A request has to pass onSent before onArriving, onHandled
 * and onHearing, which find it by its number. Where the outcome is uncertain, entries are
 * loosened: they may still happen, but needn't.
 */
#include "tests/menus/seeds/books.h"

#include <algorithm>

#include "api/routing/showerror.h"

namespace things {

static constexpr unsigned shortestMinute =
    55000; // milliseconds; then the user may be told that no answer comes

bool isAmong(unsigned command, std::initializer_list<unsigned> commands) {
    return std::ranges::count(commands, command);
}
bool isFetch(unsigned command) { return isAmong(command, {CMD_GET, CMD_GETOBJ, CMD_GETALL}); }

static Text print(const Values& values) {
    Text text;
    for (const auto& [field, value] : values) text += " " + field + "=" + value + ";";
    return text;
}

static Text print(unsigned id) { return id == noID ? "the end" : "#" + std::to_string(id); }

// Counts from the moment of asking, the limit included: what was asked at 10000 is overdue from
// 65000 on. The order checks no longer hold an overdue entry against the client.
template<class Asked> static bool isOverdue(const Asked& asked) {
    return asked.askedAt + shortestMinute <= monotonicMilliseconds();
}

static bool isGivenUp(const Thing& thing) {
    return std::ranges::any_of(thing.waiting, isOverdue<Change>) ||
           std::ranges::any_of(thing.unanswered, isOverdue<Thing::Save>);
}

// Plain requests carry a null errand and so don't count here, however old they are.
static constexpr auto isMissedErrand = [](const auto& request) {
    return request.second.errand && isOverdue(request.second);
};

// A move or a removal. What counts on it is dropped then.
static constexpr auto isMissedChange = [](const auto& request) {
    return isAmong(request.second.command, {CMD_MOVEOBJ, CMD_REMOVEOBJ}) && isOverdue(request.second);
};

// Changes

void Change::add(const Change& later) {
    // Runs before the values are overwritten below, because it compares with the old ones. A field
    // that is open in the later change stays certain only if this change already sets it to the
    // value that the later one means: Name=a stays certain with a later open Name=a, but is opened
    // here with Name=b.
    for (const Text& field : later.open) {
        const auto same = later.meant.find(field);
        if (!sets(field) || same == later.meant.end() || same->second != meant[field]) open.insert(field);
    }
    for (const auto& [field, value] : later.meant) {
        meant[field] = value;
        if (later.sets(field)) open.erase(field);
    }
    lastEdit = std::max(lastEdit, later.lastEdit);
    turn = std::max(turn, later.turn);
    askedAt = std::max(askedAt, later.askedAt);
    isNeeded |= later.isNeeded;
}

// The values stay in meant, but with their fields open mayMean and fits accept whatever is sent
// for them. As the change isn't needed any more, a save that doesn't come is no failure either.
void Change::giveUp() {
    for (const auto& [field, value] : meant) open.insert(field);
    isNeeded = false;
}

// A field that the change doesn't mention gives false here, whereas fits passes over it.
bool Change::mayMean(const Text& field, const Text& value) const {
    const auto found = meant.find(field);
    return open.contains(field) || (found != meant.end() && found->second == value);
}

// Looks at the fields in meant alone, so further carried fields don't matter and a change that
// means nothing fits everything. An open field passes even if it isn't carried at all.
bool Change::fits(const Values& carried) const {
    return std::ranges::all_of(meant, [&](const auto& entry) {
        const auto found = carried.find(entry.first);
        return open.contains(entry.first) || (found != carried.end() && found->second == entry.second);
    });
}

void Books::begin(const Menu& newMenu) {
    menu = &newMenu;
    for (const unsigned id : chronicle.ids()) find(id);
}

// An unknown id gets a new entry instead of an error, so news of an object that somebody else has
// added needs no step before it.
Thing& Books::find(unsigned id) {
    const auto known = std::ranges::find(things, id, &Thing::id);
    return known != things.end() ? *known : things.emplace_back(id);
}

// What he asks for twice, before it is answered, goes out once, unless something has come between: a command,
// news of the object, or another change. If so, this is the change that brings it.
Change* Books::findSame(Thing& thing, const Change& change) {
    if (change.deed || change.isSentAtOnce || change.meant.empty() || thing.repeats || isGivenUp(thing))
        return nullptr;
    if (thing.waiting.empty() && thing.unanswered.empty()) return nullptr;
    // The last change may already be in a save on its way; a repetition is then met by that save,
    // and no second one is expected. The check above makes sure that the list used here has a last
    // element.
    Change& last = thing.waiting.empty() ? thing.unanswered.back().change : thing.waiting.back();
    const auto isMeant = [&](const auto& entry) {
        return last.sets(entry.first) && last.meant[entry.first] == entry.second;
    };
    const auto isLater = [&](const Asked& each) {
        return each.errand->countsOnChanges && each.turn > last.turn;
    };
    const bool isSame =
        std::ranges::all_of(change.meant, isMeant) &&
        std::ranges::all_of(change.open, [&](const Text& field) { return change.meant.contains(field); });
    // A change that was given up can't stand for the new one, because it may not go out at all.
    // News in the same millisecond as the asking already counts as coming between.
    const bool isCertain = last.isNeeded && !last.isSentAtOnce && !last.deed && thing.newsAt < last.askedAt;
    return isSame && isCertain && std::ranges::none_of(asked, isLater) ? &last : nullptr;
}

void Books::change(Thing& thing, const Change& change) {
    if (Change* const same = findSame(thing, change)) {
        // The later edit must count as saved with the first change, since onSaveAnswered clears
        // edits up to lastEdit. Otherwise it would remain after the answer.
        same->lastEdit = std::max(same->lastEdit, change.lastEdit);
        return;
    }
    thing.waiting.push_back(change);
    thing.waiting.back().askedAt = monotonicMilliseconds();
    thing.waiting.back().turn = turn;
    // What he changes in an object that he no longer wants may be sent or not.
    if (!change.isNeeded || thing.isUnwanted) thing.waiting.back().giveUp();
    if (fetchError)
        refuseWaiting(thing); // without what the fetch was to bring, the client may refuse it at once
}

void Books::ask(const Errand& errand, unsigned id, const Text& key) {
    // Done before the new entry is added, which would otherwise be marked too.
    for (Asked& each : asked) each.mayBeDropped |= !key.empty() && each.id == id; // a newer key replaces it
    const bool mayHaveGone = id != noID && (chronicle.wasRemoved(id, 1) || isAnsweredLate(id));
    // While a refusal may still come, the client may drop a command instead of sending it, so this
    // one isn't demanded from the start.
    const bool mayCountOnARefusal =
        std::ranges::any_of(refusals, &Refusal::waiting) ||
        std::ranges::any_of(things, [this](const Thing& thing) { return losesMove(thing); });
    asked.push_back({&errand, id, key, turn, mayHaveGone || mayCountOnARefusal, monotonicMilliseconds()});
}

void Books::askAbout(const Errand& errand, const Thing& thing) {
    ask(errand, menu->isList ? thing.id : noID);
    // A new thing has no id from the router yet, so the entry remembers the thing, and
    // onSaveAnswered fills in the id when the add is answered.
    if (thing.isNew()) asked.back().added = &thing;
}

bool Books::mayShow(const Thing& thing, const Text& field, const Text& value) {
    const auto means = [&](const Change& change) { return change.mayMean(field, value); };
    // Changes that wait or are unanswered come first, since the client may show them before the
    // router has them. For a new thing its initial values decide instead of the chronicle, and a
    // field missing there may show anything.
    if (std::ranges::any_of(thing.waiting, means)) return true;
    for (const Thing::Save& save : thing.unanswered)
        if (means(save.change) || std::ranges::any_of(save.earlier, means)) return true;
    if (thing.isNew()) return !thing.initial.contains(field) || thing.initial.at(field) == value;
    // Who brings an object back may bring old values.
    return chronicle.wasRemoved(thing.id, 1) ||
           chronicle.isLatest(thing.id, field, value, chronicle.shownOf(thing.id));
}

bool Books::mustSave(const Thing& thing, const Text& field, const Text& value) {
    // An Undo that is still to go out may alter the value after it was shown. So even a value that
    // may be there already has to be saved, unless the last waiting change was asked for in the
    // same turn as the Undo or later.
    const auto mayChangeIt = [&](const Asked& each) {
        return each.errand->command == errandOf("Undo").command && !each.mayBeDropped &&
               (thing.waiting.empty() || thing.waiting.back().turn < each.turn);
    };
    return !mayShow(thing, field, value) || std::ranges::any_of(asked, mayChangeIt);
}

// What the client sends

// How many of the waiting changes a save with these values contains, and these joined. It contains as many as
// it can, but none behind a command that he has asked for.
std::pair<unsigned, Change> Books::findCarried(const Thing& thing, const Values& carried) {
    std::pair<unsigned, Change> found;
    Change joined;
    // With repeats a save may stem from a change that has already left waiting, so commands from
    // turn 1 on count as lying between.
    const unsigned first = thing.repeats || thing.waiting.empty() ? 0 : thing.waiting[0].turn;
    for (unsigned i = 0; i < thing.waiting.size(); ++i) {
        const Change& change = thing.waiting[i];
        const auto isBetween = [&](const Asked& each) {
            return each.errand->countsOnChanges && !each.mayBeDropped && !isOverdue(each) &&
                   each.turn > first && each.turn < change.turn;
        };
        // A needed choice that is sent by itself ends the search, as a form save must not overtake
        // it. One that was given up is passed over, but is still counted if a later change fits.
        if (std::ranges::any_of(asked, isBetween) || (change.isSentAtOnce && change.isNeeded)) break;
        if (change.isSentAtOnce) continue;
        joined.add(change);
        // A misfit doesn't end the loop, because a later change may overwrite the value. With
        // Name=a, Name=b and Comment=c waiting, a save that carries Name=b and the old comment
        // fails at the first, fits at the second and fails at the third, so it contains 2.
        if (joined.fits(carried)) found = {i + 1, joined};
    }
    return found;
}

Thing* Books::findSaved(const nv::message& request) {
    const unsigned command = request.getU32(SYS_CMD);
    // A request without an id is about the single object, for which itemID stands.
    if (isAmong(command, {CMD_SET, CMD_SETOBJ})) return &find(request.getU32(STD_ID, itemID));
    // Null lets onSent go on and treat the request as something other than a save.
    if (command != CMD_ADDOBJ) return nullptr;
    if (adding) return adding;
    const Values carried = read(request);
    const auto brings = [&](const Thing& thing) {
        const auto end = thing.waiting.begin() + findCarried(thing, carried).first;
        return std::any_of(thing.waiting.begin(), end, std::mem_fn(&Change::isNeeded));
    };
    // The one for which he has asked first, but rather none whose last add has no answer
    const auto rank = [](const Thing& thing) {
        // False sorts before true, so a thing without an unanswered add wins even if it was asked
        // for later: turn 9 with none beats turn 3 with one. waiting[0] exists, because brings has
        // found a needed change there first.
        return std::pair(!thing.unanswered.empty(), thing.waiting[0].turn);
    };
    Thing* found = nullptr;
    for (Thing& thing : things)
        if (thing.isNew() && brings(thing) && (!found || rank(thing) < rank(*found))) found = &thing;
    if (!found) story.fail("an object is added that nobody has asked for:" + print(carried));
    return found;
}

std::pair<Thing*, Thing::Save*> Books::findSave(unsigned number) {
    for (Thing& thing : things)
        for (Thing::Save& save : thing.unanswered)
            if (save.number == number) return {&thing, &save};
    return {};
}

// What he has asked for before it has gone out before it.
void Books::expectTurn(const Text& sent, unsigned turn, bool countsOnChanges) {
    // Equal turns don't overtake, so what he asks for in one turn may go out in either order.
    const auto overtakes = [&](const auto& earlier) { return earlier.turn < turn && !isOverdue(earlier); };
    for (const Thing& thing : things) {
        if (isGivenUp(thing)) continue;
        const auto isAbout = [&](const Refusal& refusal) { return refusal.waiting == &thing; };
        const bool mayBeRefused = std::ranges::any_of(refusals, isAbout) || chronicle.wasRemoved(thing.id, 1);
        for (const Change& change : thing.waiting)
            if (change.isNeeded && !mayBeRefused && overtakes(change))
                fail(thing, sent + " goes out before the change to" + print(change.meant));
        if (thing.removedIn && thing.removedIn < turn && thing.isBeingAdded())
            fail(thing, sent + " goes out before its removal");
        // A command that counts on changes has to wait for the answers to the saves, since one of
        // these might still be refused. Once overdue, an answer isn't waited for any longer.
        for (const Thing::Save& save : thing.unanswered)
            if (countsOnChanges && !isOverdue(save))
                fail(thing, sent + " doesn't wait for the answer to " + std::to_string(save.number));
    }
    for (const Asked& each : asked) // what is about an object that has gone doesn't go out
        if (!each.mayBeDropped && !chronicle.wasRemoved(each.id, 1) && overtakes(each))
            story.fail(sent + " goes out before " + each.errand->name);
}

void Books::onErrandSent(const Errand& errand, unsigned number, const nv::message& request) {
    const unsigned id = request.getU32(STD_ID, noID);
    const Text key = keyIn(request), name = errand.name + (id == noID ? Text() : " of " + print(id));
    story.note("\t-> " + std::to_string(number) + " " + name + " " + key);
    const auto isMeant = [&](const Asked& each) {
        return each.errand == &errand && each.id == id && each.key == key;
    };
    const auto found = std::ranges::find_if(asked, isMeant);
    if (found == asked.end()) return story.fail(name + " " + key + " goes out, which he doesn't want");
    expectTurn(name, found->turn, errand.countsOnChanges);
    if (found->mayBeDropped) // then this one may be a later one like it
        for (Asked& each : asked) each.mayBeDropped |= isMeant(each);
    asked.erase(found);
    requests[number] = {errand.command, id, number, &errand, monotonicMilliseconds()};
}

void Books::dropCommands() {
    // Commands that count on changes aren't sent after a refusal. One that was still demanded
    // becomes a refusal with ERROR_FAILED, of which he must be told. One that may be dropped stays
    // in the list, because it may go out or be refused.
    std::erase_if(asked, [&](Asked& each) {
        each.mayBeDropped |= chronicle.wasRemoved(each.id, 1); // the box that tells so may be open already
        if (!each.errand->countsOnChanges || each.mayBeDropped) return false;
        refusals.push_back({each.errand->refusal, ERROR_FAILED, noID});
        return true;
    });
}

void Books::loosen() {
    // The entry stays in the list, so onErrandSent still accepts it if it does go out. What he
    // asks for afterwards can be demanded again.
    for (Asked& each : asked) each.mayBeDropped = true;
}

void Books::onSent(unsigned number, const nv::message& request) {
    // After an overdue answer the client may have dropped commands, and this must be known before
    // the request is judged.
    if (std::ranges::any_of(things, isGivenUp) || std::ranges::any_of(requests, isMissedErrand) ||
        std::ranges::any_of(requests, isMissedChange))
        loosen();
    if (const Errand* errand = findErrand(*menu, request)) return onErrandSent(*errand, number, request);
    if (request.getU32Array(SYS_TO) != menu->path) return;
    if (Thing* const thing = findSaved(request)) return onSaveSent(*thing, number, request);
    const unsigned command = request.getU32(SYS_CMD), id = request.getU32(STD_ID, noID);
    const unsigned page = request.getU32(STD_GETALLID, noID);
    const Text line = "\t-> " + std::to_string(number) + " ";
    // Later pages keep the number of the request that began the listing. If the first page is
    // request 10, a save is 11 and the second page is 12, that page counts as begun by 10, so
    // onFetched doesn't take it as later than the save.
    if (command == CMD_GETALL && page == noID) firstPage = number;
    requests[number] = {command, id, command == CMD_GETALL ? firstPage : number, nullptr,
                        monotonicMilliseconds()};
    switch (command) {
    case CMD_GETALL:
        story.note(line + "list" + (page == noID ? Text() : " from " + print(page)));
        listFetches += page == noID;
        return;
    case CMD_GET:
    case CMD_GETOBJ:
        return story.note(line + "fetch" + (id == noID ? Text() : " " + print(id)));
    case CMD_SUBSCRIBE:
        // onNotified compares the receiver with this address and ignores news for others.
        subscriber = request.getU32Array(SYS_FROM);
        return story.note(line + "subscribe");
    case CMD_MOVEOBJ:
        find(id).isDragged = false;
        return story.note(line + "move " + print(id) + " before " + print(request.getU32(STD_NEXTID, noID)));
    case CMD_REMOVEOBJ:
        story.note(line + "remove " + print(id));
        find(id).isUnwanted = true;
        // After the removal has gone out, his changes to the object no longer need a save.
        for (Change& change : find(id).waiting) change.giveUp();
    }
}

// Something that he has chosen, and that is sent by itself
void Books::takeChoice(Thing& thing, Thing::Save& save) {
    auto found = std::ranges::find_if(
        thing.waiting, [&](const Change& change) { return change.isNeeded && change.meant == save.carried; });
    if (found == thing.waiting.end()) // or one that may have been dropped
        found = std::ranges::find_if(
            thing.waiting, [](const Change& change) { return change.isSentAtOnce && !change.isNeeded; });
    if (found == thing.waiting.end()) return fail(thing, "a choice goes out that he has not made");
    save.change = *found;
    thing.waiting.erase(found);
    if (save.change.isNeeded) expectTurn("a choice", save.change.turn, false);
}

void Books::takeChanges(Thing& thing, Thing::Save& save) {
    const auto [count, joined] = findCarried(thing, save.carried);
    save.change = joined;
    if (thing.repeats) save.change.add(thing.repeated);
    if (count) {
        // Several changes may go out joined in one save or in one save each. So if 2 are found in
        // this save, 1 further save is allowed. That one finds nothing waiting and takes repeats
        // back to 0, and a third fails. What such a repetition carries is left open through
        // repeated.
        thing.repeats += count - 1;
        if (count > 1) thing.repeated.add(save.change);
        thing.repeated.giveUp();
    } else if (thing.repeats) {
        --thing.repeats;
    } else if (std::ranges::any_of(thing.waiting, &Change::isNeeded))
        fail(thing, "the save doesn't carry what he meant:" + print(thing.waiting[0].meant));
    else
        fail(thing, "a save that he has not asked for");
    // Needs the list as it was, since the loop below may take the first change out.
    if (count && thing.waiting[0].isNeeded) expectTurn("a save", thing.waiting[0].turn, false);
    // What he needn't save may be in this one, or have one of its own.
    std::deque<Change> left;
    for (unsigned i = 0; i < thing.waiting.size(); ++i) {
        const Change& change = thing.waiting[i];
        // Unless it is sent at once, the first contained change goes even if it wasn't needed, or
        // one that was given up could cover saves without end. With 3 contained changes of which
        // the second isn't needed, left keeps the second alone.
        if (i >= count || change.isSentAtOnce || (i && !change.isNeeded)) left.push_back(change);
    }
    thing.waiting = left;
}

void Books::onSaveSent(Thing& thing, unsigned number, const nv::message& request) {
    Thing::Save save{.number = number, .carried = read(request), .askedAt = monotonicMilliseconds()};
    story.note(thing.name() + "\t-> " + std::to_string(number) + (thing.isNew() ? " add" : " save") +
               print(save.carried));
    // One carried field marks a choice that is sent by itself; a form save carries more.
    save.carried.size() == 1 ? takeChoice(thing, save) : takeChanges(thing, save);
    if (thing.isNew())
        expectPlace(thing, request.getU32(STD_NEXTID, noID));
    else
        save.known = chronicle.knownOf(thing.id);
    for (const Thing::Save& earlier : thing.unanswered) {
        // Copies, because an earlier save is erased from unanswered when its answer comes, while
        // mayShow and onArriving still need what it meant. Its own earlier list is taken over too,
        // so that changes answered before aren't lost. As this happens before push_back, a save
        // doesn't list itself.
        save.earlier.push_back(earlier.change);
        save.earlier.insert(save.earlier.end(), earlier.earlier.begin(), earlier.earlier.end());
    }
    thing.unanswered.push_back(save);
    thing.lastSave = number;
}

// A copy goes right behind its original, or to the end if that has gone.
void Books::expectPlace(const Thing& added, unsigned next) {
    // While rows are being added, moved or removed, the client's order may differ from the
    // chronicle's, so the place isn't judged.
    const bool isChanging = std::ranges::any_of(things, &Thing::isBeingAdded) ||
                            std::ranges::any_of(requests, [](const auto& entry) {
                                return isAmong(entry.second.command, {CMD_MOVEOBJ, CMD_REMOVEOBJ});
                            });
    if (!menu->isOrdered || !chronicle.isOrderKnown() || isChanging) return;
    const std::vector<unsigned>& order = chronicle.ids();
    // With the order 3, 5, 8 a copy of 5 is wanted before 8 and a copy of 8 at the end. A thing
    // that is no copy is looked up as noID and so belongs at the end as well.
    const auto original = std::ranges::find(order, added.copyOf.value_or(noID));
    const bool isLast = original == order.end() || original + 1 == order.end();
    const unsigned wanted = isLast ? noID : original[1];
    // The client isn't blamed for a neighbour that the chronicle doesn't count as shown yet.
    if (next == wanted || (wanted != noID && !chronicle.shownOf(wanted))) return;
    Text all;
    for (const unsigned id : order) all += " " + print(id);
    fail(added, "it is added before " + print(next) + ", not before " + print(wanted) + ", in" + all);
}

// Has to run before the router carries out the save, because the carried values are compared with
// what it held until then. An add has no such state, nor has an object that is gone.
void Books::onArriving(unsigned number) {
    const auto [thing, save] = findSave(number);
    if (!thing || thing->isNew() || !chronicle.has(thing->id)) return;
    for (const auto& [field, value] : save->carried) {
        const auto means = [&](const Change& change) {
            return change.meant.contains(field) || change.open.contains(field);
        };
        const auto mayMean = [&](const Change& change) { return change.mayMean(field, value); };
        // This save's own change excuses a field with whatever value, but an earlier one only with
        // a value that it may have meant.
        if (means(save->change) || std::ranges::any_of(save->earlier, mayMean)) continue;
        // An untouched password is a fault whatever its value, so it isn't compared with the held
        // one.
        if (field == "Key") {
            fail(*thing, "an untouched password goes out with " + std::to_string(number));
        } else if (const Text& held = chronicle.held(thing->id).at(field);
                   value != held &&
                   !chronicle.isLatest(thing->id, field, value, std::max(save->known, takenBackAt))) {
            story.note("\t   it had" + chronicle.printPast(thing->id, field) +
                       "; the client knew all up to @" + std::to_string(save->known));
            fail(*thing, "a save takes back " + field + ": " + std::to_string(number) + " carries " + value +
                             ", the router has " + held);
        }
    }
}

void Books::onHandled(unsigned number, const nv::message& request) {
    // Fetches change nothing, so there is nothing to observe.
    if (isFetch(request.getU32(SYS_CMD))) return;
    if (request.getU32Array(SYS_TO) == historyPath) takenBackAt = chronicle.now();
    const auto [thing, save] = findSave(number);
    // The function is true for what he changed himself: with an add for whatever field, with a
    // save for those that it sets, and otherwise for none.
    chronicle.observe([&, save = save, isAdd = thing && thing->isNew()](const Text& field) {
        return save && (isAdd || save->change.sets(field));
    });
}

// What it hears

void Books::onHearing(unsigned number, const nv::message& word, Moment saidAt) {
    const auto hasGone = [&](const Thing& thing) { // it may be back again
        return !thing.isNew() && chronicle.wasRemoved(thing.id, std::max(1u, chronicle.knownOf(thing.id))) &&
               (!thing.waiting.empty() || thing.repeats || thing.isDragged);
    };
    if (std::ranges::any_of(things, hasGone)) loosen();
    // Number 0 marks a notification, which answers no request.
    if (!number) return onNotified(word, saidAt);
    const Text line = "\t<- " + std::to_string(number) + (isError(word) ? " refused" : "");
    if (const auto [thing, found] = findSave(number); thing) {
        story.note(thing->name() + line);
        // A copy, because erase_if destroys the entry to which found points, and onSaveAnswered
        // still needs it.
        const Thing::Save save = *found;
        std::erase_if(thing->unanswered, [=](const Thing::Save& each) { return each.number == number; });
        return onSaveAnswered(*thing, save, word);
    }
    const auto found = requests.find(number);
    if (found == requests.end()) return;
    story.note(line);
    const Request request = found->second;
    requests.erase(found);
    if (request.errand) {
        // noID stands for no particular object, so explainsMissingAnswer lets it account for a box
        // about whatever object.
        if (isOverdue(request)) answeredLate.push_back(noID);
        if (unsigned code; isError(word, &code)) {
            refusals.push_back({request.errand->refusal, code, noID});
            if (!request.errand->countsOnChanges && !isOverdue(request)) dropCommands();
        }
        return;
    }
    if (request.command == CMD_SUBSCRIBE) {
        isSubscriptionRefused = isError(word);
        return;
    }
    // If a new listing has begun as request 15, an answer to page 12 leaves isTold and the
    // chronicle alone.
    if (request.command == CMD_GETALL && number < firstPage) return; // the client has begun anew meanwhile
    if (isFetch(request.command)) return onFetched(request, word, saidAt, number == firstPage);
    // That something has gone already is no refusal of its removal.
    unsigned code;
    // The code is read only after isError has found an error, hence the order of the tests.
    if (!isError(word, &code) || (request.command == CMD_REMOVEOBJ && code == ERROR_UNKNOWNID)) return;
    if (!isOverdue(request)) dropCommands();
    refusals.push_back(
        {request.command == CMD_MOVEOBJ ? "Couldn't move " : "Couldn't remove ", code, request.id});
}

void Books::onNotified(const nv::message& notification, Moment saidAt) {
    if (notification.getU32Array(SYS_TO) != subscriber) return;
    Text about;
    for (const nv::bytes& flat : *notification.findMessageArray(STD_OBJS)) {
        const nv::message object(flat);
        const unsigned id = object.getU32(STD_ID, itemID);
        about += " " + print(id) + (object.getU32(STD_DEAD) ? " has gone" : "");
        chronicle.tell(id, saidAt, true);
        find(id).newsAt = monotonicMilliseconds();
    }
    isTold |= !menu->isList;
    if (isTold && !isListRefused) chronicle.tellOrder(saidAt);
    story.note("\t<- news of" + about);
}

void Books::onFetched(const Request& request, const nv::message& reply, Moment saidAt, bool isFirstPage) {
    // Reset first, because change refuses what he changes at once as long as an error is kept
    // here.
    fetchError = ERROR_OK;
    const bool isRefused = isError(reply, &fetchError);
    if (request.command == CMD_GETALL) isListRefused = isRefused;
    if (isRefused) {
        for (Thing& thing : things) refuseWaiting(thing);
        return;
    }
    // For a single object a fetch counts only if it began after the last save: fetch 10 with save
    // 11 leaves isTold as it was.
    isTold |= menu->isList ? request.command == CMD_GETALL : request.begunBy > find(itemID).lastSave;
    const auto tell = [&](unsigned id) {
        chronicle.tell(id, saidAt, request.begunBy > find(id).lastSave);
        find(id).newsAt = monotonicMilliseconds();
    };
    if (request.command != CMD_GETALL) return tell(request.id == noID ? itemID : request.id);
    for (const nv::bytes& flat : *reply.findMessageArray(STD_OBJS))
        tell(nv::message(flat).getU32(STD_ID, noID));
    // The order counts as told only when the whole list came in one reply, without a STD_GETALLID
    // for a next page.
    if (isFirstPage && reply.getU32(STD_GETALLID, noID) == noID) chronicle.tellOrder(saidAt);
}

void Books::onSaveAnswered(Thing& thing, const Thing::Save& save, const nv::message& reply) {
    if (isOverdue(save)) answeredLate.push_back(thing.id);
    if (unsigned code; isError(reply, &code)) {
        // A refusal of this one field is kept with noID, so tellsOf doesn't ask that the box name
        // the object.
        const bool isOfField = save.carried.size() == 1 && save.carried.contains(sentAtOnce);
        refusals.push_back({isOfField       ? "Couldn't change Band "
                            : thing.isNew() ? "Couldn't add "
                                            : "Couldn't change ",
                            code, isOfField ? noID : thing.id});
        if (!isOverdue(save)) dropCommands();
        // A refused save leaves the edits of an existing object as they are. A refused add also
        // takes along the changes that waited behind it.
        if (!thing.isNew()) return;
        // What was to follow the add is not sent. The object keeps only its comment.
        for (const Change& change : std::exchange(thing.waiting, {}))
            if (change.meant.contains("Comment")) thing.comment = change.meant.at("Comment");
        return;
    }
    if (thing.isNew()) {
        thing.id = reply.getU32(STD_ID, noID);
        if (isOverdue(save)) {
            // The id was entered above as it was before this answer, so the one that the router
            // has given is entered too.
            answeredLate.push_back(thing.id);
            for (Thing& row : things) // which makes way for what was added
                if (row.id == thing.id && &row != &thing)
                    for (auto& [field, edit] : row.edits) edit.mayGo = true;
        }
        // Commands asked for while the thing was new get its id now. Without it onErrandSent
        // wouldn't match them with the id in the request.
        for (Asked& each : asked)
            if (each.added == &thing) each.id = thing.id;
    }
    // Edits made after the change stay: with lastEdit 5, edit 4 of a saved field goes and edit 6
    // remains.
    std::erase_if(thing.edits, [&](const auto& entry) {
        return entry.second.number <= save.change.lastEdit && save.change.sets(entry.first);
    });
    // For an open field it isn't certain what was saved, so the form may keep the edit or let it
    // go.
    for (auto& [field, edit] : thing.edits) edit.mayGo |= save.change.open.contains(field);
}

bool Books::awaitsFetch() const {
    return std::ranges::any_of(requests, [](const auto& entry) { return isFetch(entry.second.command); });
}

// What it says

void Books::refuseWaiting(Thing& thing) {
    const unsigned count = thing.waiting.size() + thing.repeats;
    if (count) loosen();
    // One refusal for each save that might still have come: 2 waiting changes and 1 repeat give 3.
    // They carry the thing, which makes them optional for expectNothingOpen, since one box may
    // speak for several.
    for (unsigned i = 0; !thing.isNew() && i < count; ++i)
        refusals.push_back({"Couldn't change ", fetchError, thing.id, &thing});
}

bool Books::explains(const Text& box) {
    if (box.ends_with("an earlier change was not answered (6)")) return hasLostAnswers;
    return box.starts_with("No answer|") ? explainsMissingAnswer(box) : explainsRefusal(box);
}

bool Books::explainsRefusal(const Text& box) {
    const auto tellsOf = [&](const Text& failure, unsigned code, unsigned id) {
        // The box is expected to show the low 12 bits of the code alone: 0x1003 is looked for as
        // (3).
        return box.find(failure) != Text::npos && box.ends_with(" (" + std::to_string(code & 0xfff) + ")") &&
               (id == noID || chronicle.isNamedIn(id, box));
    };
    const auto tells = [&](const Refusal& refusal) {
        return tellsOf(refusal.failure, refusal.code, refusal.id);
    };
    // A command about what has gone meanwhile doesn't go out. One box may speak for all rows, and for what
    // was refused while it was open.
    const auto isPointless = [&](const Asked& each) {
        return chronicle.wasRemoved(each.id, 1) && tellsOf(each.errand->refusal, ERROR_UNKNOWNID, noID);
    };
    // Refusals without a waiting thing are tried first, because he must be told of these, while
    // the others may stay. The one that is found is used up, so a second box like it needs another
    // cause.
    auto found =
        std::ranges::find_if(refusals, [&](const Refusal& each) { return !each.waiting && tells(each); });
    if (found == refusals.end()) found = std::ranges::find_if(refusals, tells);
    if (found != refusals.end()) {
        for (const Refusal& each : refusals) // one box may speak for all that waits, or for a namesake
            if (found->waiting && each.waiting && tells(each))
                for (Change& change : each.waiting->waiting) change.giveUp();
        for (Asked& each : asked) each.mayBeDropped |= isPointless(each);
        // Erased last, as the loop above still reads found.
        refusals.erase(found);
        return true;
    }
    const auto isDropped = [&](const Asked& each) {
        return each.mayBeDropped && each.errand->countsOnChanges &&
               tellsOf(each.errand->refusal, ERROR_FAILED, noID);
    };
    if (const auto first = std::ranges::find_if(asked, isDropped); first != asked.end()) {
        asked.erase(first);
        return true;
    }
    if (const auto first = std::ranges::find_if(asked, isPointless); first != asked.end()) {
        // Marks the commands of the same turn before erase, while first is still valid.
        for (Asked& each : asked) each.mayBeDropped |= each.turn == first->turn && isPointless(each);
        asked.erase(first);
        return true;
    }
    // What waits for a fetch may learn from it that the object has gone.
    const auto hasGone = std::ranges::find_if(things, [&](const Thing& thing) {
        // It may be back again. After a late answer to an add, its row makes way for what was added.
        if (thing.isNew() || !(chronicle.wasRemoved(thing.id, 1) || isAnsweredLate(thing.id))) return false;
        return tellsOf("Couldn't move ", ERROR_UNKNOWNID, thing.id) ||
               ((!thing.waiting.empty() || thing.repeats) &&
                tellsOf("Couldn't change ", ERROR_UNKNOWNID, thing.id)) ||
               ((thing.isUnwanted || isAnsweredLate(thing.id)) && chronicle.isNamedIn(thing.id, box));
    });
    if (hasGone == things.end()) return false;
    loosen();
    // A box about a move says nothing of his changes, so they go on waiting. Otherwise it has told
    // him that they are lost.
    if (!tellsOf("Couldn't move ", ERROR_UNKNOWNID, noID)) hasGone->waiting.clear();
    return true;
}

bool Books::explainsMissingAnswer(const Text& box) {
    loosen();
    const bool tellsOfMany = box.find(" objects") != Text::npos;
    bool explains = false;
    const auto tellOf = [&](Thing& thing) {
        const bool wasNew = thing.isNew() || isAnsweredLate(thing.id);
        // A copy that he keeps of what has gone is given up with the unanswered saves of that.
        if (!tellsOfMany && ((explains && !(thing.isNew() && thing.unanswered.empty())) ||
                             !(wasNew || chronicle.isNamedIn(thing.id, box))))
            return;
        // The router may have done it. So the form may keep the edits, or show them as done.
        for (auto& [field, edit] : thing.edits) edit.mayGo = true;
        for (Change& change : thing.waiting) change.giveUp();
        // Marked instead of erased, because the answer may still come and is then found by its
        // number. The mark keeps the save from explaining a second box and tells expectNothingOpen
        // that he knows.
        for (Thing::Save& save : thing.unanswered) save.isMissed = true;
        explains = true;
    };
    const auto isNewlyMissed = [](const Thing::Save& save) { return !save.isMissed && isOverdue(save); };
    // Overdue saves have the first claim on the box. Once one is found, a further thing is reached
    // only if the box tells of many, or if the thing is new and has no unanswered save.
    for (Thing& thing : things)
        if (std::ranges::any_of(thing.unanswered, isNewlyMissed)) tellOf(thing);
    for (Thing& thing : things) // or else a namesake for which a change waits
        if (std::ranges::any_of(thing.waiting, isOverdue<Change>)) tellOf(thing);
    explains |= std::ranges::any_of(requests, isMissedErrand);
    // These weaker grounds come last. They mark nothing, so they can account for more than one
    // box.
    const auto mayBe = [&](unsigned id) { return tellsOfMany || id == noID || chronicle.isNamedIn(id, box); };
    return explains || std::ranges::any_of(answeredLate, mayBe) ||
           std::ranges::any_of(things,
                               [&](const Thing& thing) { return thing.isUnwanted && mayBe(thing.id); });
}

void Books::expectNothingOpen() {
    for (const Refusal& refusal : refusals)
        if (!refusal.waiting) story.fail("he was not told of a refusal: " + refusal.failure);
    for (const Asked& each : asked)
        if (!each.mayBeDropped && !isOverdue(each)) story.fail(Text(each.errand->name) + " was never sent");
    for (const Thing& thing : things) {
        // For an object that has gone, unanswered saves need no word to him, but a needed change
        // still does.
        const bool isGone = !thing.isNew() && !chronicle.has(thing.id);
        for (const Change& change : thing.waiting)
            if (change.isNeeded)
                fail(thing, (isGone ? "he was not told that it has gone, before he could save"
                                    : "what he applied was never sent:") +
                                print(change.meant));
        for (const Thing::Save& save : thing.unanswered)
            if (!isGone && !save.isMissed)
                fail(thing, "he was not told that no answer comes to " + std::to_string(save.number));
    }
}

} // namespace things
