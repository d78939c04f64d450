/*
 * Keeps the objects of one router path by id, tells registered listeners of changes, and decides
 * when the list must be fetched again. The map connects once it has been activated and has a
 * listener; then it subscribes, or leaves the work to a poll timer. Changes go first into
 * `objects` or `setAside` and then through deliver(), which picks the audience. Listeners may
 * change the map while they are told, so objects that are taken out are held by local references
 * until then.
 */
#include "api/container/objectmap.h"

#include "api/container/fieldselector.h"
#include "api/container/functionfactory.h"
#include "api/container/mapevent.h"
#include "api/container/pathregistry.h"
#include "api/container/snapshotiterator.h"
#include "api/routing/silence.h"
#include "base/check.h"
#include "base/contains.h"

static constexpr unsigned watchPeriod = 1000;

static PathRegistry<IObjectMap>& registry() {
    // Never deleted, so that a map destroyed while the program ends can still take itself out in
    // close().
    static auto& maps = *new PathRegistry<IObjectMap>;
    return maps;
}

IObjectMap* getObjectMap(const unsigned* path) { return registry().find(path); }

ObjectMap::ObjectMap(IObjectFactory* factory, const unsigned* path, bool editable)
    : path(path), factory(factory) {
    command(fetchAll).set(CMD_GETALL, true);
    command(fetchOne).set(CMD_GETOBJ, true);
    command(change).set(CMD_SETOBJ, true);
    command(addNew).set(CMD_ADDOBJ, editable);
    command(removeOne).set(CMD_REMOVEOBJ, editable);
    const string type = this->path.getTypeKey();
    if (type.empty()) return;
    registerProvider(type, this);
    registry().add(this, this->path);
}

ObjectMap::~ObjectMap() { ObjectMap::close(); }

void ObjectMap::close() {
    // Set first, because listeners run further down: connect(), startPolling() and onWatch() do
    // nothing on a closed map.
    closed = true;
    // Releasing the last object may destroy the map, and the handler's open requests hold objects. So these
    // locals keep the handler and the objects until the function ends.
    const Reference<IHandler> closing = handler;
    const vector<Reference<IObject>> dropped = takeAll();
    map<IObject*, Watched> unwatched;
    unwatched.swap(watched);
    stopPolling();
    removeTimerByID(watchTimer);
    heldBack.messages.clear();
    removeTimerByID(std::exchange(heldBack.timer, noTimer));
    // The loop runs over a copy, since a listener told here may change `waiting`.
    for (auto& [object, listener] : map(waiting)) // the answer to an add still comes, but no fetch's
        if (!pendingAdds.count(object)) tellWaiting(object, makeError(ERROR_FAILED));
    if (subscription) handler->unsubscribe(subscription, target);
    subscription = nullptr;
    cancelFetch();
    fetch.unread.clear();
    // While a change is unanswered the handler stays open, so that a refusal still reaches the user.
    if (handler && !unanswered) std::exchange(handler, nullptr)->close();
    unregisterProvider(path.getTypeKey(), this);
    registry().remove(this, path);
}

void* ObjectMap::cast(unsigned id) {
    switch (id) {
    case IGenericMap::castId:
        // The caller gets a void pointer, so each case must first convert to the very base that
        // was asked for: the bases lie at different addresses within the object.
        return static_cast<IGenericMap*>(this);
    case IEnum::castId:
        return static_cast<IEnum*>(this);
    case IEventSource::castId:
        return static_cast<IEventSource*>(this);
    case IRowSource::castId:
        return static_cast<IRowSource*>(this);
    default:
        return nullptr;
    }
}

// Content

IObject* ObjectMap::create(const nv::message& message, unsigned id) {
    IObject* object = factory->create(message);
    if (!object) return nullptr;
    object->setOwner(this);
    object->setID(id);
    return object;
}

void ObjectMap::collectIDs(vector<unsigned>& ids) {
    ids.reserve(ids.size() + objects.size());
    for (auto& [id, object] : objects) ids.push_back(id);
}

IObject* ObjectMap::find(unsigned id) {
    auto found = objects.find(id);
    return found == objects.end() ? nullptr : found->value.get();
}

IObject* ObjectMap::findKnown(unsigned id) {
    auto found = setAside.find(id);
    return found == setAside.end() ? find(id) : found->value.get();
}

IObject* ObjectMap::obtain(unsigned id) {
    if (IObject* known = find(id)) return known;
    const Reference<IObject> object = create(nv::message(), id);
    if (!object) return nullptr;
    insert(id, object);
    place(object, noID);
    announce(Added, object);
    // Looked up again, since a listener may have removed the object while it was told; the result
    // is then null.
    return find(id);
}

void ObjectMap::insert(unsigned id, IObject* object) {
    objects[id] = object;
    setAside.erase(id);
}

void ObjectMap::erase(unsigned id, IObject*) { objects.erase(id); }

void ObjectMap::insertNew(unsigned id, IObject* object) {
    object->setID(id);
    insert(id, object);
    place(object, noID);
}

// The id is cleared last, because the event and the steps before need it. A set-aside object has
// no row, and the rows' listeners heard of its removal in hide(), so only its own listeners are
// told now.
void ObjectMap::drop(IObject* object, bool more) {
    const Reference<IObject> kept = object;
    const bool hasRow = isListed(object);
    if (hasRow) erase(object->getID(), object);
    deliver(Removed, object, more, hasRow ? everybody : listenersOfObject);
    tellWaiting(object, makeError(ERROR_UNKNOWNID));
    refuseUnsentSaves(object, makeError(ERROR_UNKNOWNID));
    endID(object);
}

void ObjectMap::hide(IObject* object) {
    // An object that nobody uses needs no id any longer, so it is dropped for good. Otherwise it
    // keeps its id, and only the rows' listeners hear Removed: a table loses the row while an open
    // form goes on.
    if (!isInUse(object)) return drop(object);
    const Reference<IObject> kept = object;
    const bool hadRow = isListed(object);
    if (hadRow) erase(object->getID(), object);
    setAside[object->getID()] = object;
    if (hadRow) deliver(Removed, object, false, listenersOfRows);
}

void ObjectMap::endID(IObject* object) {
    const unsigned id = object->getID();
    object->setID(noID);
    // If another object is known under this id, it stays set aside. The save record goes in any
    // case, so that a later object with the same id doesn't inherit it.
    if (findKnown(id) == object) setAside.erase(id);
    saves.erase(id);
}

void ObjectMap::added(unsigned id, IObject* object) {
    if (!object->hasID()) insertNew(id, object);
    announce(Added, object);
}

void ObjectMap::takeOut(const vector<unsigned>& ids) {
    vector<Reference<IObject>> kept;
    for (unsigned id : ids)
        if (IObject* object = find(id)) {
            kept.push_back(object);
            erase(id, object);
        }
    announce(Settled, nullptr);
}

vector<Reference<IObject>> ObjectMap::takeAll() {
    vector<Reference<IObject>> taken;
    taken.reserve(objects.size());
    // Goes through the virtual erase() one by one, rather than clearing `objects`, so that a
    // derived map can keep its own records in step.
    while (!objects.empty()) {
        taken.push_back(objects.begin()->value);
        erase(objects.begin()->key, taken.back());
    }
    for (auto& [id, object] : setAside) taken.push_back(object);
    setAside.clear();
    return taken;
}

void ObjectMap::setAll(const vector<Item>& items) {
    // The old objects live until the listeners have heard the one Settled event, which stands for
    // the whole exchange.
    const vector<Reference<IObject>> kept = takeAll();
    for (auto& [id, object] : items)
        if (!object->hasID()) insertNew(id, object);
    announce(Settled, nullptr);
}

// Finds the lowest free number from 1 up. With the prefix "Group " and the names "Group 1", "Group
// 3" and "Group x", `taken` is {0, 1, 3}, as text without digits reads as 0, so the result is
// "Group 2".
string ObjectMap::makeUniqueName(const string& prefix) {
    set<unsigned> taken;
    const auto take = [&](IObject* object) {
        const string name = object->toString();
        if (name.find(prefix) == 0 || prefix.empty())
            taken.insertUnique(strtoul(name.c_str() + prefix.size(), nullptr, 10));
    };
    for (auto& [id, object] : objects) take(object);
    for (auto& [object, fields] : pendingAdds) take(object);
    for (const Registration& each : registrations) // a new one may wait for its turn, or for the user
        if (each.object) take(each.object);
    unsigned free = 1;
    while (taken.count(free)) free++;
    char number[12];
    snprintf(number, sizeof number, "%u", free);
    return prefix + number;
}

namespace {

// Unlike a derived map's iterator, this one takes a new snapshot when it starts again.
class MapIterator : public IObjectIterator {
public:
    explicit MapIterator(ObjectMap* map) : map(map) { MapIterator::reset(); }

    IObject* next() override { return walk->next(); }
    void reset() override {
        vector<unsigned> ids;
        map->values(ids); // in the map's order
        walk = createSnapshotIterator(map, ids);
    }

private:
    const Reference<ObjectMap> map;
    Reference<IObjectIterator> walk;
};

} // namespace

IObjectIterator* ObjectMap::iterate() { return new MapIterator(this); }

// Without a field, the parent's id becomes part of the request path. It is appended to `path`, not
// to `target`, so a second call replaces the first parent. With a field, the new selector replaces
// one from setSelector().
void ObjectMap::setParent(unsigned field, unsigned newParentID) {
    parentID = newParentID;
    if (field == noID)
        target = path + newParentID;
    else
        selector = createFieldSelector(field, newParentID);
}

void ObjectMap::setFetchArgument(unsigned newLimit, const string& textWhenExceeded) {
    limit = newLimit;
    limitText = textWhenExceeded;
}

// Rows and names

unsigned ObjectMap::getNextID(IObject* object) {
    // With the ids 3, 7 and 9, object 7 gives 9, while object 9 and an object without a row give
    // noID.
    auto found = objects.find(object->getID());
    return found == objects.end() || ++found == objects.end() ? noID : found->key;
}

string ObjectMap::getStatus(bool* isOverLimit) {
    if (isOverLimit) *isOverLimit = status == limitText;
    return status;
}

void ObjectMap::describeRow(IObject* object, RowLook& look) {
    ::getFlags(object, look.flags);
    look.icon = object->getIcon();
    look.color = object->getColor();
    look.enabled = getAttribute(object, enabledAttribute, look.enabled);
}

void ObjectMap::getAbout(IObject* object, void* texts) {
    if (IPacker* packer = object->getPacker()) packer->get(aboutAttribute, object, texts);
}

bool ObjectMap::name(unsigned id, string* out) {
    IObject* object = find(id);
    if (object && out) *out = object->toString();
    return object;
}

string ObjectMap::tooltip(unsigned id) {
    IObject* object = find(id);
    return object ? object->getAlias() : string();
}

unsigned ObjectMap::attrs(unsigned id) {
    IObject* object = find(id);
    return object ? object->getAttrs() : 0;
}

// Listeners

void ObjectMap::announce(IEnumEvent::EventType type, IObject* object, bool more) {
    // A set-aside object has no row that could change, so the rows' listeners are spared. An
    // object that has no id yet still goes to everybody.
    const bool hasRow = type != Changed || !object || !object->hasID() || isListed(object);
    deliver(type, object, more, hasRow ? everybody : listenersOfObject);
}

void ObjectMap::deliver(IEnumEvent::EventType type, IObject* object, bool more, Audience audience) {
    if (registrations.empty()) return;
    const bool concernsObject = type == Added || type == Changed || type == Removed;
    const Reference<IMapEvent> event = createMapEvent(this, type, object ? object->getID() : noID, more);
    // Listeners may enter or leave while they are told. The copy keeps the loop valid and its
    // objects alive; the test against `registrations` skips those that have left, and those that
    // enter now miss this event.
    const vector<Registration> told = registrations;
    for (auto& registration : told) {
        const bool isMeant = registration.object ? audience != listenersOfRows && concernsObject &&
                                                       registration.object == object
                                                 : audience != listenersOfObject;
        if (isMeant && contains(registrations, registration)) registration.listener->onEvent(event);
    }
}

void ObjectMap::enter(EventListener* listener, IObject* object, bool isStrong) {
    if (registrations.empty()) connect();
    if (isSubscriptionRefused) subscribeAgain();
    // Both flags are stored with the registration, so that leave() undoes just what was done here,
    // even if setRefresh() has changed the settings since.
    const bool polls = isStrong || !pollDetails, watches = object && pollPeriod;
    registrations.push_back({listener, object, polls, watches});
    if (polls && pollers++ == 0) startPolling();
    if (watches) watch(object);
    retry();
}

void ObjectMap::leave(EventListener* listener, IObject* object) {
    // Registrations are equal by listener and object alone, so the two flags here don't matter.
    // One call ends one registration, even if the same pair was entered twice.
    auto found =
        std::find(registrations.begin(), registrations.end(), Registration{listener, object, false, false});
    check(found != registrations.end());
    const Registration removed = *found;
    registrations.erase(found);
    if (removed.watches) unwatch(object);
    if (removed.polls && --pollers == 0) stopPolling();
}

// Following the router: by its notifications, or by polling

void ObjectMap::activate() {
    started = true;
    if (!registrations.empty()) connect();
}

void ObjectMap::connect() {
    if (!started || closed || subscription) return;
    subscription = bindReply([this](const nv::message& notification) { onNotified(notification); });
    if (!isGetAllPermitted()) policies->load(target);
    // Here polling alone keeps the list current. `subscription` is set all the same, so that a
    // second call returns at once.
    if (pollPeriod && !pollDetails) return;
    if (handler->subscribe(subscription, target)) refreshAll(0);
}

void ObjectMap::onUnexpectedReply(unsigned requestID, const nv::message& reply) {
    if (!isError(reply) || !handler->isSubscription(requestID)) return;
    isSubscriptionRefused = isOutdated = true; // the router won't tell of changes
}

void ObjectMap::subscribeAgain() {
    isSubscriptionRefused = false;
    if (!subscription || !handler->unsubscribe(subscription, target)) return;
    handler->subscribe(subscription, target);
    refreshAll(0);
}

bool ObjectMap::suspend() {
    if (!pollPeriod) return false;
    // Not connected: this takes back activate(), so a new listener won't connect the map until
    // that is called again.
    if (!subscription) {
        started = false;
        return false;
    }
    const Reference<EventListener> ended = std::exchange(subscription, nullptr);
    isOutdated = true;
    return handler->unsubscribe(ended, target);
}

void ObjectMap::setRefresh(unsigned milliseconds, unsigned details) {
    // Comes before the new values, since stopPolling() judges by the old `pollDetails` whether the
    // list becomes outdated.
    stopPolling();
    defaultDetails |= details;
    pollPeriod = milliseconds;
    pollDetails = details;
    if (pollers) startPolling();
}

// The timer also runs during a fetch, in case its answer never comes.
void ObjectMap::startPolling() {
    if (!pollPeriod || closed) return;
    const bool isResumed = !std::exchange(isPolling, true);
    schedulePoll();
    // A fetch under way is left to finish, unless polling has just resumed and the list went
    // unfollowed during that fetch.
    if (isFetching() && !(isResumed && fetch.isOutdated)) return;
    if (pauseTimer != noTimer)
        fetchSoon();
    else
        refreshAll(pollDetails);
}

void ObjectMap::stopPolling() {
    if (isPolling && !pollDetails) isOutdated = fetch.isOutdated = true; // nothing else tells of changes
    isPolling = false;
    removeTimerByID(pollTimer);
    pollTimer = noTimer;
}

void ObjectMap::schedulePoll() {
    removeTimerByID(pollTimer);
    pollTimer = addTimer(pollPeriod, pollListener, nullptr, false);
}

void ObjectMap::onPoll(IEvent*) {
    pollTimer = noTimer;
    startPolling();
}

void ObjectMap::watch(IObject* object) {
    const bool isFirst = watched.empty();
    Watched& entry = watched[object];
    entry.object = object;
    entry.watchers++;
    // Only the first watched object starts the timer and is asked for at once; later ones wait for
    // the next turn, up to a second.
    if (isFirst) onWatch();
}

void ObjectMap::unwatch(IObject* object) {
    auto found = watched.find(object);
    if (found == watched.end() || --found->value.watchers) return;
    watched.erase(found);
    if (!watched.empty()) return;
    removeTimerByID(watchTimer);
    watchTimer = noTimer;
}

void ObjectMap::onWatch(IEvent*) {
    if (closed) return;
    watchTimer = addTimer(watchPeriod, watchListener, nullptr, false);
    vector<Reference<IObject>> asked;
    // While an answer is pending, turns are only counted: if longestSilence were 5000, 5000 / 1000
    // = 5, so each fifth turn asks again. longestSilence must not be less than watchPeriod, or
    // this divides by zero.
    for (auto& [object, entry] : watched)
        if (!entry.isAsked || ++entry.missedTurns % (longestSilence / watchPeriod) == 0)
            asked.push_back(object);
    for (auto& object : asked) refresh(object, pollDetails);
}

IObjectMap* createObjectMap(IObjectFactory* factory, const unsigned* path, bool editable) {
    // The constructor has registered the map, so getObjectMap() finds it by its path at once, if
    // the path has a type key.
    return new ObjectMap(factory, path, editable);
}
IObjectMap* createObjectMap(ObjectMaker maker, const unsigned* path, bool editable) {
    return new ObjectMap(createFunctionFactory(maker), path, editable);
}
IObjectMap* createObjectMap(ObjectMaker maker, nv::u32_id kind, const unsigned* path, bool editable) {
    return new ObjectMap(createFunctionFactory(maker, kind.number), path, editable);
}
