#include "api/object/savechange.h"

#include <algorithm>
#include <optional>
#include <string>

#include "api/message/message.h"
#include "api/object/iobject.h"
#include "api/routing/handler.h"
#include "api/routing/inturn.h"
#include "api/routing/refusals.h"
#include "api/routing/showerror.h"
#include "api/routing/silence.h"
#include "base/contains.h"
#include "base/listeners.h"
#include "base/map.h"
#include "wtk/window/timer.h"

namespace {

constexpr unsigned lookPeriod = 5000; // milliseconds between two looks at what is unanswered
constexpr unsigned longestWait = longestSilence / lookPeriod; // in looks

// The noted changes of one object. Only what has yet to be sent, and the listeners of the answers, keep this
// alive. So it also ends when the owner drops these untold.
class Changes : public IBase {
public:
    explicit Changes(IObject* object) : object(object) {}
    ~Changes() override;

    void note(IRecordCopy* before, const void* form, IRecordCopy* opposite = nullptr);
    void save(EventListener* done);
    EventListener* addSent(IRecordCopy* before);
    void end();
    bool unpackNews(const nv::message& news);
    string getToldName();
    void onGone(const nv::message& reason) {
        if (!unsent.empty()) isError(reason) ? refuseUnsent(reason) : send();
    }
    bool isAdding() const {
        return std::ranges::any_of(unsent, &Save::isAdd) || std::ranges::any_of(unanswered, &Save::isAdd);
    }
    // Call this every few seconds. When something has waited for too long, gives up everything, and answers
    // the object's name.
    std::optional<string> countWait();

private:
    struct Change {
        unsigned number;
        const void* form; // whose edits it holds, or null; only compared
        Reference<IRecordCopy> before, after;
        vector<unsigned> fields; // their numbers in the copies
    };
    struct Save : IBase {
        unsigned firstChange = 0, lastChange = 0; // it carries these and all between them
        vector<unsigned> asked;                   // the fields for which he has asked since the last command
        unsigned waited = 0;                      // in looks
        bool isAdd = false;
        Reference<IRecordCopy> ended; // what it sends if the object has started over since; or null
        vector<Reference<EventListener>> done;
        Reference<Turn> turn; // null: its sender sees to that

        bool carries(const Change& change) const {
            return change.number >= firstChange && change.number <= lastChange;
        }

        void tellAll(IEvent* event) {
            const Reference<IEvent> kept = event;
            for (auto& listener : done) tell(listener, event);
        }
    };
    struct Wait : EventListener { // given to the owner
        Reference<EventListener> next;
        void onEvent(IEvent* event) override { tell(next, event); }
    };

    void lift();
    void lay(unsigned last = ~0u);
    void accept(const Save& save);
    void forgetSame(unsigned field);
    bool isUnanswered(const Change& change) const {
        return std::ranges::any_of(unanswered, [&](const auto& save) { return save->carries(change); });
    }
    void send();
    void sendNext();
    void putAll(IRecordCopy* copy);
    EventListener* expectAnswer(Save* save);
    bool mustWait();
    void onAwaited(const nv::message& reply, bool wasNew);
    void refuseUnsent(const nv::message& reason = {});
    void endTurns();
    void undo(const Save* refused = nullptr);
    void onAnswer(Save* save, IEvent* outcome);
    void leaveIfDone();

    IFetchingOwner* fetchingOwner() { return dynamic_cast<IFetchingOwner*>(object->getOwner()); }
    bool isNew() { return fetchingOwner() && fetchingOwner()->isNew(object); }

    const Reference<IObject> object;
    vector<Change> changes; // the oldest first
    unsigned laid = 0;      // so many of them are in the object
    unsigned lastNumber = 0;
    unsigned lastNews = 0;  // a save whose last change is older lacks something that the object has
    vector<unsigned> asked; // the fields that have been noted since the last save
    vector<Reference<Save>> unsent, unanswered; // the oldest first
    const Wait* wait = nullptr; // what keeps the unsent ones, or null; the owner holds it, and it holds this
    Reference<Changes> keptByUnsent; // this, while there are any
    string name;                     // of an object that the router had when it was last changed
};

// The objects with noted changes. Each Changes enters itself with the first and leaves after the last.
map<IObject*, Changes*>& underWay() {
    static auto& all = *new map<IObject*, Changes*>;
    return all;
}

Changes* find(IObject* object) {
    const auto found = underWay().find(object);
    return found == underWay().end() ? nullptr : found->value;
}

// Looks

unsigned lookTimer = noTimer;

void look(IEvent*) {
    vector<Reference<Changes>> all;
    for (auto& [object, changes] : underWay()) all.push_back(changes);
    vector<string> silent;
    for (auto& changes : all)
        if (const auto name = changes->countWait()) silent.push_back(*name);
    if (silent.empty()) return;
    const string about =
        silent.size() == 1 ? silent[0] : string(std::to_string(silent.size()).c_str()) + " objects";
    showError("No answer", "The router has not answered about " + about +
                               " for a minute. It may have taken the change or not.");
}

void enter(IObject* object, Changes* changes) {
    underWay()[object] = changes;
    if (lookTimer == noTimer) lookTimer = addTimer(lookPeriod, bindFunction(look), nullptr, true);
}

void leave(IObject* object, Changes* changes) {
    if (find(object) != changes) return;
    underWay().erase(object);
    if (underWay().empty()) removeTimerByID(std::exchange(lookTimer, noTimer));
}

// Noting

Changes::~Changes() {
    leave(object, this);
    endTurns();
    lift();
}

void Changes::endTurns() {
    for (const auto* saves : {&unanswered, &unsent})
        for (auto& save : *saves)
            if (save->turn) save->turn->end(false);
}

// What stands edited in a form goes out with each of its saves, also what the router may yet refuse. So the
// fields of the form's earlier changes count as changed again.
void Changes::note(IRecordCopy* before, const void* form, IRecordCopy* opposite) {
    enter(object, this);
    Change change{++lastNumber, form, before, copyFields(object), {}};
    const auto isEdited = [&](unsigned field) {
        return std::ranges::any_of(changes, [&](const Change& earlier) {
            return form && earlier.form == form && contains(earlier.fields, field);
        });
    };
    for (unsigned field = 0; field < before->getFieldCount(); ++field) {
        const bool differs = before->differs(field, object);
        if (differs) lastNews = lastNumber;
        const bool isAsked = opposite && opposite->differs(field, object);
        if (differs || isAsked || isEdited(field)) change.fields.push_back(field);
    }
    if (change.fields.empty()) return;
    asked.insert(asked.end(), change.fields.begin(), change.fields.end());
    changes.push_back(change);
    laid = changes.size();
}

// What the user asks for twice, before it is answered, goes out once, if no command comes between, such as
// Undo. A second save would take back what the router itself has set because of the first. All other changes
// have a save each, since Undo takes back a whole one.
void Changes::save(EventListener* done) {
    const Reference<Changes> self = this;
    enter(object, this);
    const auto& saves = unsent.empty() ? unanswered : unsent;
    Reference<Save> save = saves.empty() ? nullptr : saves.back();
    if (save && (!save->turn || save->turn->precedesCommand())) save = nullptr;
    const auto isNews = [&](unsigned field) { return !contains(save->asked, field); };
    if (!save || save->lastChange < lastNews || save->isAdd != isNew() ||
        std::ranges::any_of(asked, isNews)) {
        if (save) asked.insert(asked.end(), save->asked.begin(), save->asked.end());
        save = new Save;
        save->asked = asked;
        save->isAdd = isNew();
        save->turn = new Turn(Deed::save, [this](Turn*) { send(); });
        unsent.push_back(save);
        keptByUnsent = this;
    }
    asked.clear();
    save->turn->isForgotten = false; // he may wait for its answer anew
    save->lastChange = lastNumber;
    save->done.push_back(done);
    send();
}

EventListener* Changes::addSent(IRecordCopy* before) {
    Save* const save = new Save;
    save->firstChange = lastNumber + 1;
    note(before, nullptr);
    asked.clear();
    save->lastChange = lastNumber;
    return expectAnswer(save);
}

void Changes::end() {
    const Reference<Changes> self = this;
    lift();
    for (auto& save : unsent) {
        if (save->ended) continue;
        lay(save->lastChange);
        save->ended = copyFields(object);
    }
    lastNews = ++lastNumber;
    changes.clear();
    laid = 0;
    wait = nullptr;
    send();
}

// These two take the changes out of the object, and put them back in, up to that number.
void Changes::lift() {
    for (unsigned i = std::exchange(laid, 0); i-- > 0;)
        for (unsigned field : changes[i].fields) changes[i].before->putBack(field, object);
}

void Changes::lay(unsigned last) {
    for (; laid < changes.size() && changes[laid].number <= last; ++laid) {
        Change& change = changes[laid];
        for (unsigned field : change.fields) {
            change.before->take(field, object);
            change.after->putBack(field, object);
        }
    }
}

bool Changes::unpackNews(const nv::message& news) {
    const Reference<IRecordCopy> earlier = copyFields(object);
    lift();
    object->unpack(news);
    bool isTouched = false;
    vector<unsigned> seen;
    for (const Change& change : changes) {
        if (!isUnanswered(change)) continue;
        for (unsigned field : change.fields) {
            if (contains(seen, field)) continue;
            seen.push_back(field);
            isTouched |= change.before->differs(field, object) && change.after->differs(field, object);
        }
    }
    lay();
    for (unsigned field = 0; earlier && unsent.empty() && field < earlier->getFieldCount(); ++field)
        if (earlier->differs(field, object)) lastNews = ++lastNumber;
    if (earlier) earlier->announceSections(object);
    return isTouched;
}

string Changes::getToldName() {
    if (isNew() && !name.empty()) return name; // it has gone meanwhile
    lift();
    const string told = object->getName();
    lay();
    return told;
}

void Changes::accept(const Save& save) {
    lift();
    vector<unsigned> accepted;
    for (unsigned i = 0; i < changes.size();) {
        const Change& change = changes[i];
        if (!save.carries(change)) {
            ++i;
            continue;
        }
        for (unsigned field : change.fields) {
            change.after->putBack(field, object);
            change.after->accept(field, object);
            accepted.push_back(field);
        }
        changes.erase(&changes[i]);
    }
    for (unsigned field : accepted) forgetSame(field);
    lay();
}

// The router has accepted a field's value, so later saves of a form need not bring that value again. What the
// user has asked for by itself still counts, as an Undo may come between.
void Changes::forgetSame(unsigned field) {
    for (Change& change : changes) {
        if (!change.form) continue;
        const auto found = std::ranges::find(change.fields, field);
        if (found == change.fields.end()) continue;
        if (change.after->differs(field, object)) return;
        change.fields.erase(found);
    }
}

// Undoes what the refused save has carried, or all if none waits to be sent, but nothing that an unanswered
// one may still bring. No view holds the comment of an object that the router doesn't have yet. So the object
// itself keeps it for its next add.
void Changes::undo(const Save* refused) {
    const auto isUndone = [=, this](const Change& change) {
        return !isUnanswered(change) && (unsent.empty() || refused->carries(change));
    };
    if (std::ranges::none_of(changes, isUndone)) return;
    const bool keepsComment = isNew();
    const string comment = getAttribute(object, commentAttribute, string());
    lift();
    for (unsigned i = changes.size(); i-- > 0;)
        if (isUndone(changes[i])) changes.erase(&changes[i]);
    lay();
    Reference(copyFields(object))->announceSections(object);
    if (keepsComment) object->getPacker()->set(commentAttribute, object, &comment);
    if (IObjectOwner* owner = object->getOwner()) owner->changed(object);
}

void Changes::leaveIfDone() {
    if (unanswered.empty() && unsent.empty()) leave(object, this);
}

// Sending

bool Changes::mustWait() {
    if (!fetchingOwner()) return false;
    const Reference<Wait> asked = new Wait;
    if (!fetchingOwner()->isAwaited(object, asked)) return false;
    wait = asked.get();
    unsent[0]->waited = 0;
    const auto onReply = [self = Reference<Changes>(this), asked = wait, wasNew = isNew()](IEvent* event) {
        if (self->wait != asked) return;
        self->wait = nullptr;
        self->onAwaited(binding::expect<IMessageEvent>(event)->getMessage(), wasNew);
    };
    asked->next = CommandOnRows::join(bindFunction(onReply));
    return true;
}

void Changes::send() {
    if (wait || unsent.empty()) return;
    const Reference<Changes> self = this;
    const Reference<Save> next = unsent[0];
    // It has gone, and must not be added again. If the user has taken his own removal back, the router will
    // tell it as another object.
    if (isNew() && !next->isAdd)
        return refuseUnsent(next->turn->followsHistory() ? makeError(ERROR_UNKNOWNID) : nv::message());
    if (!isNew()) {
        name = getToldName();
        next->isAdd = false; // it has followed an add
    }
    if (!next->ended && mustWait()) return;
    if (!next->turn->hasCome()) return;
    if (!next->isAdd && getAttribute(object, dynamicAttribute, false)) // its owner would send nothing
        return refuseUnsent(makeError(ERROR_NOTALLOWED, "the router manages it by itself now"));
    sendNext();
}

void Changes::putAll(IRecordCopy* copy) {
    for (unsigned field = 0; field < copy->getFieldCount(); ++field) copy->putBack(field, object);
}

void Changes::sendNext() {
    const Reference<Save> next = unsent[0];
    unsent.erase(&unsent[0]);
    if (unsent.empty()) keptByUnsent = nullptr;
    next->turn->sent();
    const Reference<EventListener> answered = expectAnswer(next);
    const Reference<IRecordCopy> current = next->ended ? copyFields(object) : nullptr;
    if (current) {
        putAll(next->ended);
    } else { // what is to be saved later stays behind
        lift();
        lay(next->lastChange);
    }
    if (IObjectOwner* owner = object->getOwner()) owner->save(object, answered);
    current ? putAll(current) : lay();
}

EventListener* Changes::expectAnswer(Save* sent) {
    const Reference<Save> save = sent;
    save->waited = 0;
    unanswered.push_back(save);
    return bindFunction(
        [self = Reference<Changes>(this), save](IEvent* outcome) { self->onAnswer(save, outcome); });
}

void Changes::onAwaited(const nv::message& reply, bool wasNew) {
    if (!isError(reply)) return send();
    refuseUnsent(wasNew ? nv::message() : reply); // the refused add has had its own box
}

// What was noted for these saves goes with them. But the commands that wait behind them still go out if there
// is no error: the user has removed the object himself.
void Changes::refuseUnsent(const nv::message& reason) {
    const Reference<Changes> self = std::exchange(keptByUnsent, nullptr);
    const string name = getToldName();
    const vector<Reference<Save>> refused = std::exchange(unsent, {});
    for (auto& save : refused) save->turn->end(!isError(reason));
    undo();
    leaveIfDone();
    for (auto& save : refused) save->tellAll(createObjectEvent(object, true));
    showError("Couldn't change " + name, reason);
}

// After a minute the save is no longer among the unanswered; a late answer then only tells the listeners.
void Changes::onAnswer(Save* save, IEvent* outcome) {
    const auto found = std::ranges::find(unanswered, save, &Reference<Save>::get);
    const bool isExpected = found != unanswered.end();
    if (isExpected) unanswered.erase(found);
    const bool isAccepted = !binding::expect<IObjectEvent>(outcome)->isFailed();
    if (save->turn) save->turn->end(isAccepted);
    if (isAccepted) accept(*save);
    if (isExpected && save->isAdd && !isAccepted)
        refuseUnsent(); // what follows it would add the object again
    undo(save);
    leaveIfDone();
    save->tellAll(outcome);
}

std::optional<string> Changes::countWait() {
    bool isOver = wait && ++unsent[0]->waited >= longestWait;
    for (auto& save : unanswered) isOver |= ++save->waited >= longestWait;
    if (!isOver) return {};
    const string name = getToldName();
    endTurns();
    unanswered.clear();
    wait = nullptr;
    refuseUnsent();
    if (fetchingOwner()) fetchingOwner()->giveUpSave(object);
    return name;
}

} // namespace

Reference<IRecordCopy> copyFields(IObject* object) {
    IPacker* packer = object->getPacker();
    return packer ? packer->copyFields(object) : nullptr;
}

static Reference<Changes> changesOf(IObject* object) {
    Changes* const known = find(object);
    return known ? known : new Changes(object);
}

void saveChange(IObject* object, IRecordCopy* before, EventListener* done, const void* form,
                IRecordCopy* opposite) {
    const Reference<EventListener> kept = done;
    const Reference<Changes> changes = changesOf(object);
    if (before) changes->note(before, form, opposite);
    changes->save(done);
}

Reference<IBase> noteChange(IObject* object, IRecordCopy* before, const void* form) {
    const Reference<Changes> changes = changesOf(object);
    if (before) changes->note(before, form);
    return changes.get();
}

EventListener* noteSentChange(IObject* object, IRecordCopy* before) {
    return changesOf(object)->addSent(before);
}

void endChanges(IObject* object) {
    if (Changes* const changes = find(object)) changes->end();
}

bool isBeingSaved(IObject* object) { return find(object); }

bool isBeingAdded(IObject* object) {
    const Changes* const changes = find(object);
    return changes && changes->isAdding();
}

bool unpackNews(IObject* object, const nv::message& news) {
    const Reference<Changes> changes = underWay().empty() ? nullptr : find(object);
    if (changes) return changes->unpackNews(news);
    object->unpack(news);
    return false;
}

void refuseUnsentSaves(IObject* object, const nv::message& reason) {
    if (const Reference<Changes> changes = find(object)) changes->onGone(reason);
}

string getToldName(IObject* object) {
    const Reference<Changes> changes = find(object);
    return changes ? changes->getToldName() : object->getName();
}
