/*
 * Keeps a list of changes to rows that can be walked back and forth, and shows it to clients as
 * the section at path 17. `done` divides the list into changes in effect and changes undone, and
 * the change at an index has the row index + 1. Each change stores one state of its row while the
 * section holds the other; `exchange` swaps the two, so the same step serves undo and redo. Safe
 * mode remembers `done`, and goes back to it if its session closes.
 */
#include "demo/history.h"

#include "demo/router.h"

static const Path historyPath{17};
enum : unsigned { undoCommand = 0x80001, redoCommand, takeSafeMode, leaveSafeMode = 0x80005 };

void History::record(Section& section, unsigned id, const ObjectState& before, const string& user) {
    // A new change makes the undone ones unreachable, so they go, last first. With 5 changes and 3
    // done, rows 5 and 4 are removed.
    while (changes.size() > done) {
        router.change(*router.objects.find(historyPath, false), changes.size(), {});
        changes.erase(changes.end() - 1);
    }
    changes.push_back({&section, id, before, user});
    // `show` compares the section with the state before, so `record` must be called after the
    // change was made. `done` is already raised when `show` runs, so the new entry counts as in
    // effect.
    router.log(show(done++) + " by " + user);
}

void History::forget() {
    changes.clear();
    done = safeSince = 0;
}

// Writes a change into the router's history list, and answers its description, such as "route added".
string History::show(unsigned index) {
    const Change& change = changes[index];
    const bool isUndone = index >= done;
    ObjectState entry{true};
    // Undoing swaps which side holds the earlier state, so the two sources swap as well. An added
    // row thus still reads "added" after it was undone, when the section no longer has it.
    const bool existed = isUndone ? change.section->has(change.id) : change.other.exists;
    const bool exists = isUndone ? change.other.exists : change.section->has(change.id);
    entry.fields.setString(3, change.section->name + (!existed ? " added"
                                                      : exists ? " changed"
                                                               : " removed"));
    entry.fields.setU32(4, isUndone);
    entry.fields.setU32(5, 0x80); // write
    entry.fields.setString(6, change.user);
    router.change(*router.objects.find(historyPath, false), index + 1, entry);
    return entry.fields.getString(3);
}

// A client keeps the old value of a field that a message leaves out. So if the state that leaves says whether
// it is disabled, or what its comment is, the state that comes must say so too.
static void spellOutMarks(nv::message& coming, const nv::message& leaving) {
    using sample::comment, sample::disabled;
    if (leaving.hasBool(disabled.number)) disabled.set(coming, disabled.of(coming));
    if (leaving.hasField(nv::stringType | comment.number)) comment.set(coming, comment.of(coming));
}

void History::exchange(unsigned index) {
    Change& change = changes[index];
    spellOutMarks(change.other.fields, change.section->get(change.id).fields);
    // router.change answers the state it replaced, which is what the next exchange needs.
    change.other = router.change(*change.section, change.id, change.other);
    show(index);
}

bool History::undo() {
    if (done == 0) return false;
    // `done` moves before `exchange` runs, here and in `redo`, so that `show` marks the entry
    // correctly.
    exchange(--done);
    return true;
}

bool History::redo() {
    if (done == changes.size()) return false;
    exchange(done++);
    return true;
}

bool History::answer(const Request& request, Answer& answer) {
    if (!(request.path == historyPath)) return false;
    const bool changes =
        request.command == undoCommand || request.command == redoCommand || request.command == takeSafeMode;
    if (changes && !router.may(request.session, DemoRouter::writePolicy)) {
        answer = {ERROR_NOTALLOWED};
        return true;
    }
    switch (request.command) {
    case undoCommand:
        if (!undo()) answer = {ERROR_FAILED, "nothing to undo"};
        return true;
    case redoCommand:
        if (!redo()) answer = {ERROR_FAILED, "nothing to redo"};
        return true;
    case takeSafeMode:
        // Taking safe mode twice is refused even for the session that holds it.
        if (safeSession) {
            answer = {ERROR_BUSY, "safe mode is held by another user"};
            return true;
        }
        safeSession = &request.session;
        safeSince = done;
        answer.fields.setU32(STD_ID, ++safeID);
        return true;
    case leaveSafeMode:
        // Leaving keeps the changes. A wrong session or an old id is ignored without an error.
        if (safeSession == &request.session && request.id() == safeID) safeSession = nullptr;
        return true;
    }
    return false;
}

void History::sessionClosed(Session& session) {
    if (safeSession != &session) return;
    // With safeSince at 2 and `done` at 5, three changes are undone. If undo has already gone
    // below safeSince, nothing happens.
    safeSession = nullptr;
    while (done > safeSince) undo();
}
