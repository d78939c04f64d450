#include "api/container/objectmap.h"
#include "api/routing/showerror.h"

static constexpr unsigned provideTimeout = 5000;
static constexpr unsigned longestHold = 5000; // milliseconds

nv::message ObjectMap::makeRequest(unsigned details) {
    nv::message request;
    if (selector) selector->apply(request);
    request.setU32(STD_DETAILS, details ? details : defaultDetails);
    return request;
}

// A closed map may have given up its handler, but open windows may still save their objects through it.
void ObjectMap::sendRequest(Request request, nv::message& message, EventListener* onReply, unsigned timeout) {
    if (!handler) handler = createHandler(this);
    handler->request(command(request), target, message, onReply, timeout);
}

// Reports the refusal, and fetches all objects so that the table shows again what the router has.
void ObjectMap::onFailed(const char* whatFailed, const nv::message& reply, IObject* object,
                         EventListener* done) {
    refreshAll(0);
    const unsigned id = object->getID(); // which it may have lost meanwhile
    object->setID(answeredID);
    const string name = getToldName(object);
    object->setID(id);
    showError(whatFailed + name, reply);
    tell(done, createObjectEvent(object, true));
}

// `kept`, here and below, frees `done` if no request is sent: `done` may be a new listener that nobody else
// holds, and it may keep a window alive.
void ObjectMap::save(IObject* object, EventListener* done) {
    const Reference<EventListener> kept = done;
    if (!getAttribute(object, dynamicAttribute, false)) saveObject(object, done);
}

void ObjectMap::saveObject(IObject* object, EventListener* done) {
    const Reference<EventListener> kept = done;
    if (const auto add = pendingAdds.find(object); add != pendingAdds.end())
        return saveChange(object, Reference<IRecordCopy>(add->value), done); // waits for the answer
    nv::message message = makeRequest();
    writeObject(message, object);
    if (object->hasID()) {
        if (command(change) == noID) {
            tell(done, createObjectEvent(object, false));
            return;
        }
        const unsigned id = object->getID();
        message.setU32(STD_ID, id);
        send(change, message, object, done, &ObjectMap::onSaved, id, saves[id].sent());
    } else if (command(addNew) != noID) {
        if (pendingAdds.empty()) heldBack.isOver = false;
        pendingAdds[object] = copyFields(object);
        send(addNew, message, object, done, &ObjectMap::onAdded, recounts);
    }
}

void ObjectMap::onAdded(const nv::message& reply, IObject* object, EventListener* done,
                        unsigned recountsBefore) {
    const bool isLate = heldBack.isOver || !pendingAdds.count(object);
    pendingAdds.erase(object);
    const bool isUnwanted = pendingRemovals.count(object);
    const PendingRemoval removal = pendingRemovals[object];
    pendingRemovals.erase(object);

    const unsigned id = isError(reply) ? noID : reply.getU32(STD_ID, noID);
    if (isError(reply)) {
        onFailed("Couldn't add ", reply, object, done);
    } else {
        if (id == noID) refreshAll(0); // the object itself can't be in the map, nor be saved again
        // After a late answer the user may have the row in a new form, and this object in none.
        const bool isLeft = isLate && !isUnwanted && find(id) && !isOpen(object);
        if (isLeft) tell(std::exchange(done, nullptr), createObjectEvent(object, false)); // ends this save
        const bool hasRow = isLeft && !isBeingSaved(object);
        if (id != noID && !object->hasID() && !hasRow) adopt(id, object, recountsBefore, isLate);
        tell(done, createObjectEvent(object, false));
        if (object->hasID()) announce(Added, object);
        if (id != noID && refetchAfterSave) refresh(object, 0);
    }
    applyHeldBack();
    const bool isOver = isUnwanted || !object->hasID(); // a save would add the object again
    tellWaiting(object, isOver ? makeError(ERROR_UNKNOWNID) : nv::message());
    if (isUnwanted) removal.turn->passOn([&] { remove(object, removal.done); });
}

// Gives the added object its id and its row. If the answer comes so late that nothing was held back for it,
// the object has missed what the router has told since: it may have another row, or have gone.
void ObjectMap::adopt(unsigned id, IObject* object, unsigned recountsBefore, bool isLate) {
    const auto isAbout = [=](const nv::message& message) { return message.getU32(STD_ID) == id; };
    const bool isCounted = recounts != recountsBefore || std::ranges::any_of(heldBack.messages, isAbout);
    unsigned nextID = noID;
    if (IObject* copy = find(id)) {
        nextID = getNextID(copy);
        drop(copy);
    } else if (total != noID && !isCounted && !isLate) {
        total++;
    }
    object->setID(id);
    if (closed) return;
    insert(id, object);
    place(object, nextID);
    if (isLate || isOutdated) saves[id].outdate();
    fetchPassedOver(id);
}

bool ObjectMap::holdBack(const nv::message& message) {
    if (pendingAdds.empty() || heldBack.isOver) return false;
    heldBack.isOvertaken |= !heldBack.messages.empty();
    const unsigned id = message.getU32(STD_ID, noID);
    if (id == noID || findKnown(id)) return false;
    heldBack.messages.push_back(message);
    if (heldBack.timer == noTimer) heldBack.timer = addTimer(longestHold, holdListener, nullptr, false);
    return true;
}

void ObjectMap::applyHeldBack() {
    for (auto& message : std::exchange(heldBack.messages, {}))
        if (!closed && !holdBack(message)) follow(message);
    if (!heldBack.messages.empty()) return;
    removeTimerByID(std::exchange(heldBack.timer, noTimer));
    if (std::exchange(heldBack.isOvertaken, false) && isOrdered()) fetchSoon();
}

void ObjectMap::onHeldTooLong(IEvent*) {
    const Reference<ObjectMap> self = this;
    heldBack.timer = noTimer;
    heldBack.isOver = true;
    applyHeldBack();
}

// `id` is the id under which the object was saved; the object may have lost it since.
void ObjectMap::onSaved(const nv::message& reply, IObject* object, EventListener* done, unsigned id,
                        LatestSave::Moment sentAt) {
    if (LatestSave* save = findSave(id)) save->answered(sentAt);
    // The router may have brought the object back under its id. Then the map has another one for it, which
    // doesn't know of this save.
    if (object->getID() != id && findKnown(id)) saves[id].outdate();
    if (isError(reply)) {
        onFailed("Couldn't change ", reply, object, done);
        fetchPassedOver(id); // onFailed's fetch of all objects may exceed the limit
        return;
    }
    tell(done, createObjectEvent(object, false));
    announce(Changed, object);
    if (!fetchPassedOver(id) && refetchAfterSave) refresh(object, 0);
}

void ObjectMap::giveUpSave(IObject* object) {
    tellWaiting(object, {}); // who has given up doesn't listen any more
    if (LatestSave* save = findSave(object->getID())) {
        save->giveUp();
        fetchPassedOver(object->getID());
    } else if (pendingAdds.count(object)) {
        pendingAdds.erase(object);
        applyHeldBack();
        refreshAll(0);
    } else if (const auto removal = pendingRemovals.find(object); removal != pendingRemovals.end()) {
        removal->value.turn->end(true); // the add has never gone out
        pendingRemovals.erase(object);
    }
}

// Outdated objects

LatestSave* ObjectMap::findSave(unsigned id) {
    auto found = saves.find(id);
    return found == saves.end() ? nullptr : &found->value;
}

bool ObjectMap::takeNews(IObject* object, const nv::message& news, LatestSave::Moment askedAt,
                         bool isComplete) {
    const unsigned id = object->getID();
    LatestSave* save = findSave(id);
    if (!save) unpackNews(object, news);
    if (!save || save->takeNews(object, news, askedAt, isComplete)) return true;
    fetchPassedOver(id);
    return false;
}

bool ObjectMap::fetchPassedOver(unsigned id) {
    IObject* object = findKnown(id);
    LatestSave* save = findSave(id);
    if (!object || !save || !save->takeDueFetch()) return false;
    if (command(fetchOne) == noID)
        fetchSoon();
    else
        fetchObject(object, 0, true);
    return true;
}

bool ObjectMap::mustWait(IObject* object) {
    const LatestSave* save = findSave(object->getID());
    return pendingAdds.count(object) || (object->hasID() && save && save->isOutdated()) || lacksPlace(object);
}

bool ObjectMap::lacksPlace(IObject* object) {
    return isOrdered() && !isWhole && !closed && !object->hasID() && object->getOriginal() != noID;
}

bool ObjectMap::isAwaited(IObject* object, EventListener* answered) {
    const unsigned id = object->getID();
    const bool isJustRead = fetch.listener && !fetch.isOutdated && find(id) && !fetch.unread.count(id);
    if (!closed && findKnown(id) == object) {
        if (isOutdated && !isJustRead && object != fresh) saves[id].outdate();
        saves[id].followHistory(toldAt);
    }
    fetchPassedOver(id);
    if (lacksPlace(object) && !isFetching()) fetchSoon();
    const bool isWaiting = mustWait(object);
    if (isWaiting) waiting[object] = answered;
    return isWaiting;
}

void ObjectMap::tellWaiting() {
    vector<Reference<IObject>> all;
    for (auto& [object, listener] : waiting) all.push_back(object);
    for (auto& object : all) tellIfReady(object);
}

void ObjectMap::tellWaiting(IObject* object, const nv::message& reply) {
    const auto found = waiting.find(object);
    if (found == waiting.end()) return;
    const Reference<EventListener> listener = found->value;
    waiting.erase(found);
    const IObject* const outer = std::exchange(fresh, object);
    tell(listener, createMessageEvent(reply));
    fresh = outer;
}

void ObjectMap::remove(IObject* object, EventListener* done) {
    const Reference<EventListener> kept = done;
    if (!object->hasID()) {
        if (!pendingAdds.count(object) && !isBeingAdded(object)) return;
        // It keeps its turn until the add's reply brings the id. The object is only compared.
        const auto onTurn = [object](Turn* turn) {
            if (turn->hasCome() && !isBeingAdded(object)) turn->end(true); // the reply may yet come
        };
        pendingRemovals[object] = {done, new Turn(Deed::change, onTurn, object)};
        return;
    }
    if (command(removeOne) == noID) return;
    nv::message message = makeRequest();
    message.setU32(STD_ID, object->getID());
    send(removeOne, message, object, done, &ObjectMap::onRemoved, recounts);
}

void ObjectMap::onRemoved(const nv::message& reply, IObject* object, EventListener* done,
                          unsigned recountsBefore) {
    unsigned code;
    if (isError(reply, &code)) {
        if (code != ERROR_UNKNOWNID) onFailed("Couldn't remove ", reply, object, done);
        return;
    }
    if (object->getID() != answeredID) return tell(done, createObjectEvent(object, false));
    if (total && total != noID && recounts == recountsBefore) total--;
    const bool hasRow = isListed(object);
    if (hasRow) erase(object->getID(), object);
    tell(done, createObjectEvent(object, false));
    if (object->hasID()) deliver(Removed, object, false, hasRow ? everybody : listenersOfObject);
    if (!hasRow && !filters.empty()) announce(Settled, nullptr); // the count of all objects is shown too
    endID(object);
    tellWaiting(object, {}); // what was to be saved goes with it
    refuseUnsentSaves(object, {});
}

void ObjectMap::fetchObject(IObject* object, unsigned details, bool makesUp) {
    const bool isOwn = object->getOwner() == static_cast<IObjectOwner*>(this);
    if (!isOwn || !object->hasID() || command(fetchOne) == noID) return;
    if (auto entry = watched.find(object); entry != watched.end()) entry->value.isAsked = true;
    nv::message message = makeRequest(details);
    message.setU32(STD_ID, object->getID());
    send(fetchOne, message, object, nullptr, &ObjectMap::onRefreshed, LatestSave::now(),
         isComplete(message.getU32(STD_DETAILS)), makesUp);
}

void ObjectMap::onRefreshed(const nv::message& reply, IObject* object, EventListener*,
                            LatestSave::Moment askedAt, bool isComplete, bool makesUp) {
    if (auto entry = watched.find(object); entry != watched.end()) entry->value.isAsked = false;
    const unsigned id = object->getID();
    if (id != answeredID) return tellIfReady(object);
    unsigned code;
    if (!isError(reply, &code)) {
        if (takeNews(object, reply, askedAt, isComplete)) announce(Changed, object);
    } else if (code == ERROR_UNKNOWNID && object->hasID()) {
        drop(object);
    } else if (makesUp && code == ERROR_NOTIMP) {
        // No refusal: this router tells no single objects. The list brings what the object lacks, but a save
        // waits for that only if the list is followed.
        if (LatestSave* save = findSave(id); save && !isFollowed()) save->settle(askedAt);
        tellIfReady(object);
        fetchSoon();
    } else if (makesUp) {
        if (LatestSave* save = findSave(id)) save->fetchFailed();
        tellWaiting(object, reply);
        // Neither a notification nor a poll for some details repeats what the object lacks.
        if ((!isPolling || pollDetails) && status.empty()) fetchSoon();
    }
    tellIfReady(object);
}

void ObjectMap::provide(const string&, unsigned id, IObjectConsumer* consumer) {
    IObject* object = find(id);
    if (object || command(fetchOne) == noID) {
        consumer->consume(object);
        return;
    }
    nv::message message = makeRequest();
    message.setU32(STD_ID, id);
    auto onReply = [this, id, askedAt = LatestSave::now(),
                    consumer = Reference<IObjectConsumer>(consumer)](const nv::message& reply) {
        const Reference<ObjectMap> self = this;
        onProvided(reply, id, consumer, askedAt);
    };
    sendRequest(fetchOne, message, bindReply(onReply), provideTimeout);
}

void ObjectMap::onProvided(const nv::message& reply, unsigned requestedID, IObjectConsumer* consumer,
                           LatestSave::Moment askedAt) {
    if (unsigned error; isError(reply, &error))
        return error == ERROR_UNKNOWNID ? consumer->consume(nullptr) : consumer->lookupFailed();
    unsigned id = reply.getU32(STD_ID, noID);
    if (id == noID) id = requestedID;
    const bool isNew = !find(id);
    const Reference<IObject> object = read(reply, id, askedAt);
    if (object && isNew && !closed) insert(id, object);
    consumer->consume(object);
    activate();
}
