#include "api/container/objectmap.h"
#include "api/routing/showerror.h"

static constexpr unsigned provideTimeout = 5000;

nv::message ObjectMap::makeRequest(unsigned details) {
    nv::message request;
    if (selector) selector->apply(request);
    request.setU32(STD_DETAILS, details ? details : defaultDetails);
    return request;
}

// A closed map may have given up its handler, but open windows may still save their objects through it.
void ObjectMap::sendRequest(Request request, nv::message& message, EventListener* onReply, unsigned timeout) {
    if (!handler) handler = createHandler(nullptr);
    handler->request(command(request), target, message, onReply, timeout);
}

// Reports the refusal, and fetches all objects so that the table shows again what the router has.
void ObjectMap::onFailed(const char* whatFailed, const nv::message& reply, IObject* object,
                         EventListener* done) {
    refreshAll(0);
    showError(whatFailed + object->getName(), reply);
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
    nv::message message = makeRequest();
    writeObject(message, object);
    if (object->hasID()) {
        if (command(change) == noID) {
            tell(done, createObjectEvent(object, false));
            return;
        }
        message.setU32(STD_ID, object->getID());
        saves[object->getID()].sent();
        send(change, message, object, done, &ObjectMap::onSaved, object->getID());
        return;
    }
    if (command(addNew) == noID) return;
    auto [add, isFirst] = pendingAdds.insertUnique({object, {}});
    if (isFirst)
        send(addNew, message, object, done, &ObjectMap::onAdded, recounts);
    else
        add->value.push_back(done);
}

void ObjectMap::noteForAdds(const nv::message& message) {
    const unsigned id = message.getU32(STD_ID, noID);
    if (pendingAdds.empty() || id == noID) return;
    if (!findKnown(id) || notesForAdds.count(id)) notesForAdds[id].push_back(message);
}

// Takes out what the router has told about an added object before the add's reply gave the object's id. When
// no add is pending any more, the notes on all other ids are dropped.
vector<nv::message> ObjectMap::takeNotes(unsigned id) {
    vector<nv::message> taken;
    notesForAdds[id].swap(taken);
    notesForAdds.erase(id);
    if (pendingAdds.empty()) notesForAdds.clear();
    return taken;
}

void ObjectMap::onAdded(const nv::message& reply, IObject* object, EventListener* done,
                        unsigned recountsBefore) {
    vector<Reference<EventListener>> waiting;
    pendingAdds[object].swap(waiting);
    pendingAdds.erase(object);
    const bool isUnwanted = pendingRemovals.count(object);
    const Reference<EventListener> remover = pendingRemovals[object];
    pendingRemovals.erase(object);
    const bool failed = isError(reply);
    const unsigned id = failed ? noID : reply.getU32(STD_ID, noID);
    vector<nv::message> notes = takeNotes(id);

    if (failed) {
        onFailed("Couldn't add ", reply, object, done);
        return;
    }
    if (id == noID) { // without an id the object can't be in the map, nor be saved again
        tell(done, createObjectEvent(object, false));
        refreshAll(0);
        for (auto& listener : waiting) tell(listener, createObjectEvent(object, true));
        return;
    }
    nv::message edits; // the values of the waiting saves, which are newer than all the router has told
    if (!waiting.empty()) object->pack(edits);
    if (!object->hasID()) {
        const bool isCounted = !notes.empty() || recounts != recountsBefore;
        if (total != noID && !isCounted) total++;
        adopt(id, object, notes);
    }
    tell(done, createObjectEvent(object, false));
    announce(Added, object);
    if (refetchAfterSave) refresh(object, 0);
    for (auto& note : notes)
        if (!closed) apply(note);
    if (isUnwanted) remove(object, remover);
    if (waiting.empty()) return;
    object->unpack(edits);
    // Each waiting save would carry the changes of all, so they go as one and share its answer.
    const Reference<EventListener> tellAll = bindFunction([waiting](IEvent* outcome) {
        for (auto& listener : waiting) tell(listener, outcome);
    });
    if (object->hasID() && !isUnwanted)
        saveObject(object, tellAll);
    else // the object was removed, and a save would add it again
        tell(tellAll, createObjectEvent(object, true));
}

// Gives the added object its id and its row. If a notification or a fetch has already made a second object
// with that id, the added object takes over that copy's place, and the values in the notes.
void ObjectMap::adopt(unsigned id, IObject* object, vector<nv::message>& notes) {
    unsigned nextID = noID;
    if (IObject* copy = find(id)) {
        nextID = getNextID(copy);
        for (auto& note : notes) object->unpack(note);
        notes.clear();
        drop(copy);
    }
    object->setID(id);
    if (closed) return;
    insert(id, object);
    place(object, nextID);
}

// `id` is the id under which the object was saved; the object may have lost it since.
void ObjectMap::onSaved(const nv::message& reply, IObject* object, EventListener* done, unsigned id) {
    saves[id].answered();
    if (isError(reply)) {
        onFailed("Couldn't change ", reply, object, done);
        fetchPassedOver(id); // onFailed's fetch of all objects may exceed the limit
        return;
    }
    tell(done, createObjectEvent(object, false));
    announce(Changed, object);
    if (!fetchPassedOver(id) && refetchAfterSave) refresh(object, 0);
}

LatestSave* ObjectMap::findSave(unsigned id) {
    auto found = saves.find(id);
    return found == saves.end() ? nullptr : &found->value;
}

bool ObjectMap::admits(unsigned id, LatestSave::Moment askedAt) {
    LatestSave* save = findSave(id);
    if (!save || !findKnown(id) || save->admits(askedAt)) return true;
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

void ObjectMap::remove(IObject* object, EventListener* done) {
    const Reference<EventListener> kept = done;
    if (pendingAdds.count(object)) pendingRemovals[object] = done; // waits for the add's reply with the id
    if (!object->hasID() || command(removeOne) == noID) return;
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
    const bool isCounted = !object->hasID() || recounts != recountsBefore;
    if (total && total != noID && !isCounted) total--;
    const bool hasRow = isListed(object);
    if (hasRow) erase(object->getID(), object);
    tell(done, createObjectEvent(object, false));
    if (object->hasID()) deliver(Removed, object, false, hasRow);
    endID(object);
}

void ObjectMap::fetchObject(IObject* object, unsigned details, bool makesUp) {
    const bool isOwn = object->getOwner() == static_cast<IObjectOwner*>(this);
    if (!isOwn || !object->hasID() || command(fetchOne) == noID) return;
    if (auto entry = watched.find(object); entry != watched.end()) entry->value.isAsked = true;
    nv::message message = makeRequest(details);
    message.setU32(STD_ID, object->getID());
    send(fetchOne, message, object, nullptr, &ObjectMap::onRefreshed, LatestSave::now(), makesUp);
}

void ObjectMap::onRefreshed(const nv::message& reply, IObject* object, EventListener*,
                            LatestSave::Moment askedAt, bool makesUp) {
    if (auto entry = watched.find(object); entry != watched.end()) entry->value.isAsked = false;
    unsigned code;
    if (!isError(reply, &code)) {
        if (!admits(object->getID(), askedAt)) return;
        object->unpack(reply);
        announce(Changed, object);
    } else if (code == ERROR_UNKNOWNID && object->hasID()) {
        drop(object);
    } else if (makesUp && (!isPolling || pollDetails) && status.empty()) {
        fetchSoon(); // neither a notification nor a poll for some details repeats the passed-over values
    }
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
    const Reference<IObject> object = read(reply, id, admits(id, askedAt));
    if (object && isNew && !closed) insert(id, object);
    consumer->consume(object);
    activate();
}
