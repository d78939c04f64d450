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

template<class Asked> static bool isOverdue(const Asked& asked) {
    return asked.askedAt + shortestMinute <= monotonicMilliseconds();
}

// Changes

void Change::add(const Change& later) {
    for (const auto& [field, value] : later.meant) {
        meant[field] = value;
        open.erase(field);
    }
    open.insert(later.open.begin(), later.open.end());
    lastEdit = std::max(lastEdit, later.lastEdit);
    isNeeded |= later.isNeeded;
}

void Change::giveUp() {
    for (const auto& [field, value] : std::exchange(meant, {})) open.insert(field);
    isNeeded = false;
}

bool Change::mayMean(const Text& field, const Text& value) const {
    const auto found = meant.find(field);
    return open.contains(field) || (found != meant.end() && found->second == value);
}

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

Thing& Books::find(unsigned id) {
    const auto known = std::ranges::find(things, id, &Thing::id);
    return known != things.end() ? *known : things.emplace_back(id);
}

void Books::change(Thing& thing, const Change& change) {
    thing.waiting.push_back(change);
    thing.waiting.back().askedAt = monotonicMilliseconds();
    if (!change.isNeeded || thing.isUnwanted) thing.waiting.back().giveUp();
    if (fetchError)
        refuseWaiting(thing); // without what the fetch was to bring, the client may refuse it at once
}

bool Books::mayShow(const Thing& thing, const Text& field, const Text& value) {
    const auto means = [&](const Change& change) { return change.mayMean(field, value); };
    if (std::ranges::any_of(thing.waiting, means)) return true;
    for (const Thing::Save& save : thing.unanswered)
        if (means(save.change) || std::ranges::any_of(save.earlier, means)) return true;
    if (thing.isNew()) return !thing.initial.contains(field) || thing.initial.at(field) == value;
    // Who brings an object back may bring old values.
    return chronicle.wasRemoved(thing.id, 1) ||
           chronicle.isLatest(thing.id, field, value, chronicle.shownOf(thing.id));
}

// What the client sends

Thing* Books::findSaved(const nv::message& request) {
    const unsigned command = request.getU32(SYS_CMD);
    if (isAmong(command, {CMD_SET, CMD_SETOBJ})) return &find(request.getU32(STD_ID, itemID));
    if (command != CMD_ADDOBJ) return nullptr;
    if (adding) return adding;
    const Values carried = read(request);
    for (Thing& thing : things)
        if (thing.isNew() && !thing.waiting.empty() && thing.waiting[0].fits(carried)) return &thing;
    story.fail("an object is added that nobody has asked for:" + print(carried));
    return nullptr;
}

std::pair<Thing*, Thing::Save*> Books::findSave(unsigned number) {
    for (Thing& thing : things)
        for (Thing::Save& save : thing.unanswered)
            if (save.number == number) return {&thing, &save};
    return {};
}

void Books::onSent(unsigned number, const nv::message& request) {
    if (request.getU32Array(SYS_TO) != menu->path) return;
    if (Thing* const thing = findSaved(request)) return onSaveSent(*thing, number, request);
    const unsigned command = request.getU32(SYS_CMD), id = request.getU32(STD_ID, noID);
    const unsigned page = request.getU32(STD_GETALLID, noID);
    const Text line = "\t-> " + std::to_string(number) + " ";
    if (command == CMD_GETALL && page == noID) firstPage = number;
    requests[number] = {command, id, command == CMD_GETALL ? firstPage : number};
    switch (command) {
    case CMD_GETALL:
        story.note(line + "list" + (page == noID ? Text() : " from " + print(page)));
        listFetches += page == noID;
        return;
    case CMD_GET:
    case CMD_GETOBJ:
        return story.note(line + "fetch" + (id == noID ? Text() : " " + print(id)));
    case CMD_SUBSCRIBE:
        subscriber = request.getU32Array(SYS_FROM);
        return story.note(line + "subscribe");
    case CMD_MOVEOBJ:
        return story.note(line + "move " + print(id) + " before " + print(request.getU32(STD_NEXTID, noID)));
    case CMD_REMOVEOBJ:
        story.note(line + "remove " + print(id));
        find(id).isUnwanted = true;
        for (Change& change : find(id).waiting) change.giveUp();
    }
}

// Finds out which of the waiting changes the save contains: as many as it can.
void Books::onSaveSent(Thing& thing, unsigned number, const nv::message& request) {
    Thing::Save save{.number = number, .carried = read(request), .askedAt = monotonicMilliseconds()};
    story.note(thing.name() + "\t-> " + std::to_string(number) + (thing.isNew() ? " add" : " save") +
               print(save.carried));
    unsigned count = 0;
    Change joined;
    for (unsigned i = 0; i < thing.waiting.size(); ++i) {
        joined.add(thing.waiting[i]);
        if (!joined.fits(save.carried)) continue;
        save.change = joined;
        count = i + 1;
    }
    if (thing.repeats) save.change.add(thing.repeated);
    if (count) {
        thing.repeats += count - 1;
        if (count > 1) thing.repeated.add(save.change);
        thing.repeated.giveUp();
    } else if (thing.repeats) {
        --thing.repeats;
    } else if (std::ranges::any_of(thing.waiting, &Change::isNeeded))
        fail(thing, "the save doesn't carry what he meant:" + print(thing.waiting[0].meant));
    else
        fail(thing, "a save that he has not asked for");
    thing.waiting.erase(thing.waiting.begin(), thing.waiting.begin() + count);

    if (thing.isNew())
        expectPlace(thing, request.getU32(STD_NEXTID, noID));
    else
        save.known = chronicle.knownOf(thing.id);
    for (const Thing::Save& earlier : thing.unanswered) {
        save.earlier.push_back(earlier.change);
        save.earlier.insert(save.earlier.end(), earlier.earlier.begin(), earlier.earlier.end());
    }
    thing.unanswered.push_back(save);
    thing.lastSave = number;
}

// A copy goes right behind its original, or to the end if that has gone.
void Books::expectPlace(const Thing& added, unsigned next) {
    const bool isChanging = std::ranges::any_of(things, &Thing::isBeingAdded) ||
                            std::ranges::any_of(requests, [](const auto& entry) {
                                return isAmong(entry.second.command, {CMD_MOVEOBJ, CMD_REMOVEOBJ});
                            });
    if (!menu->isOrdered || !chronicle.isOrderKnown() || isChanging) return;
    const std::vector<unsigned>& order = chronicle.ids();
    const auto original = std::ranges::find(order, added.copyOf.value_or(noID));
    const bool isLast = original == order.end() || original + 1 == order.end();
    const unsigned wanted = isLast ? noID : original[1];
    if (next == wanted || (wanted != noID && !chronicle.shownOf(wanted))) return;
    Text all;
    for (const unsigned id : order) all += " " + print(id);
    fail(added, "it is added before " + print(next) + ", not before " + print(wanted) + ", in" + all);
}

void Books::onArriving(unsigned number) {
    const auto [thing, save] = findSave(number);
    if (!thing || thing->isNew() || !chronicle.has(thing->id)) return;
    for (const auto& [field, value] : save->carried) {
        const auto means = [&](const Change& change) {
            return change.meant.contains(field) || change.open.contains(field);
        };
        const auto mayMean = [&](const Change& change) { return change.mayMean(field, value); };
        if (means(save->change) || std::ranges::any_of(save->earlier, mayMean)) continue;
        if (field == "Key") {
            fail(*thing, "an untouched password goes out with " + std::to_string(number));
        } else if (const Text& held = chronicle.held(thing->id).at(field);
                   value != held && !chronicle.isLatest(thing->id, field, value, save->known)) {
            story.note("\t   it had" + chronicle.printPast(thing->id, field) +
                       "; the client knew all up to @" + std::to_string(save->known));
            fail(*thing, "a save takes back " + field + ": " + std::to_string(number) + " carries " + value +
                             ", the router has " + held);
        }
    }
}

void Books::onHandled(unsigned number, const nv::message& request) {
    if (isFetch(request.getU32(SYS_CMD))) return;
    const auto [thing, save] = findSave(number);
    chronicle.observe([&, save = save, isAdd = thing && thing->isNew()](const Text& field) {
        return save && (isAdd || save->change.meant.contains(field));
    });
}

// What it hears

void Books::onHearing(unsigned number, const nv::message& word, Moment saidAt) {
    heardAt = std::max(heardAt, saidAt);
    if (!number) return onNotified(word, saidAt);
    const Text line = "\t<- " + std::to_string(number) + (isError(word) ? " refused" : "");
    if (const auto [thing, found] = findSave(number); thing) {
        story.note(thing->name() + line);
        const Thing::Save save = *found;
        std::erase_if(thing->unanswered, [=](const Thing::Save& each) { return each.number == number; });
        return onSaveAnswered(*thing, save, word);
    }
    const auto found = requests.find(number);
    if (found == requests.end()) return;
    story.note(line);
    const Request request = found->second;
    requests.erase(found);
    if (request.command == CMD_SUBSCRIBE) {
        isSubscriptionRefused = isError(word);
        return;
    }
    if (request.command == CMD_GETALL && number < firstPage) return; // the client has begun anew meanwhile
    if (isFetch(request.command)) return onFetched(request, word, saidAt, number == firstPage);
    // A removal of what has gone already goes without a box.
    if (unsigned code; isError(word, &code) && !(request.command == CMD_REMOVEOBJ && code == ERROR_UNKNOWNID))
        refusals.push_back({request.command == CMD_MOVEOBJ ? "move" : "remove", code, request.id});
}

void Books::onNotified(const nv::message& notification, Moment saidAt) {
    if (notification.getU32Array(SYS_TO) != subscriber) return;
    Text about;
    for (const nv::bytes& flat : *notification.findMessageArray(STD_OBJS)) {
        const nv::message object(flat);
        const unsigned id = object.getU32(STD_ID, itemID);
        about += " " + print(id) + (object.getU32(STD_DEAD) ? " has gone" : "");
        chronicle.tell(id, saidAt, true);
    }
    isTold |= !menu->isList;
    if (isTold && !isListRefused) chronicle.tellOrder(saidAt);
    story.note("\t<- news of" + about);
}

void Books::onFetched(const Request& request, const nv::message& reply, Moment saidAt, bool isFirstPage) {
    fetchError = ERROR_OK;
    const bool isRefused = isError(reply, &fetchError);
    if (request.command == CMD_GETALL) isListRefused = isRefused;
    if (isRefused) {
        for (Thing& thing : things) refuseWaiting(thing);
        return;
    }
    isTold |= request.command != CMD_GETOBJ;
    const auto tell = [&](unsigned id) { chronicle.tell(id, saidAt, request.begunBy > find(id).lastSave); };
    if (request.command != CMD_GETALL) return tell(request.id == noID ? itemID : request.id);
    for (const nv::bytes& flat : *reply.findMessageArray(STD_OBJS))
        tell(nv::message(flat).getU32(STD_ID, noID));
    if (isFirstPage && reply.getU32(STD_GETALLID, noID) == noID) chronicle.tellOrder(saidAt);
}

void Books::onSaveAnswered(Thing& thing, const Thing::Save& save, const nv::message& reply) {
    if (isOverdue(save)) answeredLate.push_back(thing.id);
    if (unsigned code; isError(reply, &code)) {
        refusals.push_back({thing.isNew() ? "add" : "change", code, thing.id});
        if (!thing.isNew()) return;
        // What was to follow the add is not sent. The object keeps only its comment.
        for (const Change& change : std::exchange(thing.waiting, {}))
            if (change.meant.contains("Comment")) thing.comment = change.meant.at("Comment");
        return;
    }
    if (thing.isNew()) {
        thing.id = reply.getU32(STD_ID, noID);
        if (isOverdue(save)) answeredLate.push_back(thing.id);
    }
    std::erase_if(thing.edits, [&](const auto& entry) {
        return entry.second.number <= save.change.lastEdit && save.change.meant.contains(entry.first);
    });
    for (auto& [field, edit] : thing.edits) edit.mayGo |= save.change.open.contains(field);
}

bool Books::awaitsFetch() const {
    return std::ranges::any_of(requests, [](const auto& entry) { return isFetch(entry.second.command); });
}

// What it says

void Books::refuseWaiting(Thing& thing) {
    for (unsigned i = 0; !thing.isNew() && i < thing.waiting.size(); ++i)
        refusals.push_back({"change", fetchError, thing.id, &thing});
}

bool Books::explains(const Text& box) {
    const bool tellsOfRefusal = box.ends_with("busy (12)") || box.find("doesn't exist") != Text::npos;
    return (tellsOfRefusal ? explainsRefusal(box) : explainsMissingAnswer(box)) ||
           box.ends_with("Could not Undo - nothing to undo (6)");
}

bool Books::explainsRefusal(const Text& box) {
    const auto tellsOf = [&](const Text& verb, unsigned code, unsigned id) {
        return box.find("Couldn't " + verb + " ") != Text::npos &&
               box.ends_with(" (" + std::to_string(code & 0xfff) + ")") &&
               (id == noID || chronicle.isNamedIn(id, box));
    };
    const auto tells = [&](const Refusal& refusal) {
        return tellsOf(refusal.verb, refusal.code, refusal.id);
    };
    auto found =
        std::ranges::find_if(refusals, [&](const Refusal& each) { return !each.waiting && tells(each); });
    if (found == refusals.end()) found = std::ranges::find_if(refusals, tells);
    if (found != refusals.end()) {
        for (const Refusal& each : refusals) // one box may speak for all that waits, or for a namesake
            if (found->waiting && each.waiting && tells(each))
                for (Change& change : each.waiting->waiting) change.giveUp();
        refusals.erase(found);
        return true;
    }
    // What waits for a fetch may learn from it that the object has gone.
    const auto hasGone = std::ranges::find_if(things, [&](const Thing& thing) {
        // It may be back again. After a late answer to an add, its row makes way for what was added.
        if (thing.isNew() || !(chronicle.wasRemoved(thing.id, 1) || isAnsweredLate(thing.id))) return false;
        return (!thing.waiting.empty() && tellsOf("change", ERROR_UNKNOWNID, thing.id)) ||
               ((thing.isUnwanted || isAnsweredLate(thing.id)) && chronicle.isNamedIn(thing.id, box));
    });
    if (hasGone == things.end()) return false;
    hasGone->waiting.clear();
    return true;
}

bool Books::explainsMissingAnswer(const Text& box) {
    const bool tellsOfMany = box.find(" objects") != Text::npos;
    bool explains = false;
    for (Thing& thing : things) {
        const auto isNewlyMissed = [](const Thing::Save& save) { return !save.isMissed && isOverdue(save); };
        if (!std::ranges::any_of(thing.waiting, isOverdue<Change>) &&
            !std::ranges::any_of(thing.unanswered, isNewlyMissed))
            continue;
        const bool wasNew = thing.isNew() || isAnsweredLate(thing.id);
        if (!tellsOfMany && (explains || !(wasNew || chronicle.isNamedIn(thing.id, box)))) continue;
        // The router may have done it. So the form may keep the edits, or show them as done.
        for (auto& [field, edit] : thing.edits) edit.mayGo = true;
        for (Change& change : thing.waiting) change.giveUp();
        for (Thing::Save& save : thing.unanswered) save.isMissed = true;
        explains = true;
    }
    const auto mayBe = [&](unsigned id) { return tellsOfMany || id == noID || chronicle.isNamedIn(id, box); };
    return explains || std::ranges::any_of(answeredLate, mayBe) ||
           std::ranges::any_of(things,
                               [&](const Thing& thing) { return thing.isUnwanted && mayBe(thing.id); });
}

void Books::expectNothingOpen() {
    for (const Refusal& refusal : refusals)
        if (!refusal.waiting) story.fail("he was not told that the router refuses to " + refusal.verb);
    for (const Thing& thing : things) {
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
