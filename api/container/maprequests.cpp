#include "api/container/objectmap.h"
#include "api/routing/showerror.h"

static constexpr unsigned provideTimeout = 5000;

nv::message ObjectMap::makeRequest(unsigned details) {
    nv::message request;
    if (selector) selector->apply(request);
    request.setU32(STD_DETAILS, details ? details : defaultDetails);
    return request;
}

// A closed map listens no more, but windows may still save what they show.
void ObjectMap::sendRequest(Request request, nv::message& message, EventListener* onReply, unsigned timeout) {
    if (!handler) handler = createHandler(nullptr);
    handler->request(command(request), target, message, onReply, timeout);
}

// The table shows again what the router has.
void ObjectMap::onFailed(const char* whatFailed, const nv::message& reply, IObject* object,
                         EventListener* done) {
    refreshAll(0);
    showError(whatFailed + object->getName(), reply);
    tell(done, createObjectEvent(object, true));
}

void ObjectMap::save(IObject* object, EventListener* done) {
    if (!getAttribute(object, dynamicAttribute, false)) saveObject(object, done);
}

void ObjectMap::saveObject(IObject* object, EventListener* done) {
    nv::message message = makeRequest();
    writeObject(message, object);
    if (object->hasID()) {
        if (command(change) == noID) {
            tell(done, createObjectEvent(object, false));
            return;
        }
        message.setU32(STD_ID, object->getID());
        send(change, message, object, done, &ObjectMap::onSaved);
        return;
    }
    if (command(addNew) == noID) return;
    auto [add, isFirst] = pendingAdds.insertUnique({object, {}});
    if (isFirst)
        send(addNew, message, object, done, &ObjectMap::onAdded);
    else
        add->value.push_back(done);
}

// What the router has told about the object before its id was known. The last answer ends the waiting.
vector<nv::message> ObjectMap::takeDeferred(unsigned id) {
    vector<nv::message> taken;
    for (auto notification = deferred.begin(); notification != deferred.end();)
        if (notification->id == id) {
            taken.push_back(notification->message);
            notification = deferred.erase(notification);
        } else {
            ++notification;
        }
    if (pendingAdds.empty()) deferred.clear();
    return taken;
}

void ObjectMap::onAdded(const nv::message& reply, IObject* object, EventListener* done) {
    vector<Reference<EventListener>> waiting;
    pendingAdds[object].swap(waiting);
    pendingAdds.erase(object);
    const bool failed = isError(reply);
    const unsigned id = failed || closed ? noID : reply.getU32(STD_ID, noID);
    const vector<nv::message> notifications = takeDeferred(id);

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
    if (IObject* notified = find(id)) drop(notified);
    if (!object->hasID()) {
        if (total != noID) total++;
        insertNew(id, object);
    }
    tell(done, createObjectEvent(object, false));
    announce(Added, object);
    if (refetchAfterSave) refresh(object, 0);
    for (auto& notification : notifications) apply(notification);
    for (auto& listener : waiting) saveObject(object, listener);
}

void ObjectMap::onSaved(const nv::message& reply, IObject* object, EventListener* done) {
    if (isError(reply)) {
        onFailed("Couldn't change ", reply, object, done);
        return;
    }
    tell(done, createObjectEvent(object, false));
    announce(Changed, object);
    if (refetchAfterSave) refresh(object, 0);
}

void ObjectMap::remove(IObject* object, EventListener* done) {
    if (!object->hasID() || command(removeOne) == noID) return;
    nv::message message = makeRequest();
    message.setU32(STD_ID, object->getID());
    send(removeOne, message, object, done, &ObjectMap::onRemoved);
}

void ObjectMap::onRemoved(const nv::message& reply, IObject* object, EventListener* done) {
    unsigned code;
    if (isError(reply, &code)) {
        if (code != ERROR_UNKNOWNID) onFailed("Couldn't remove ", reply, object, done);
        return;
    }
    if (object->hasID()) {
        if (total && total != noID) total--;
        erase(object->getID(), object);
    }
    tell(done, createObjectEvent(object, false));
    if (object->hasID()) announce(Removed, object);
    object->setID(noID);
}

void ObjectMap::refresh(IObject* object, unsigned details) {
    const bool isOwn = object->getOwner() == static_cast<IObjectOwner*>(this);
    if (!isOwn || !object->hasID() || command(fetchOne) == noID) return;
    if (auto entry = watched.find(object); entry != watched.end()) entry->value.isAsked = true;
    nv::message message = makeRequest(details);
    message.setU32(STD_ID, object->getID());
    send(fetchOne, message, object, nullptr, &ObjectMap::onRefreshed);
}

void ObjectMap::onRefreshed(const nv::message& reply, IObject* object, EventListener*) {
    if (auto entry = watched.find(object); entry != watched.end()) entry->value.isAsked = false;
    unsigned code;
    if (!isError(reply, &code)) {
        object->unpack(reply);
        announce(Changed, object);
    } else if (code == ERROR_UNKNOWNID && object->hasID()) {
        drop(object);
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
    auto onReply = [this, id, consumer = Reference<IObjectConsumer>(consumer)](const nv::message& reply) {
        const Reference<ObjectMap> self = this;
        onProvided(reply, id, consumer);
    };
    sendRequest(fetchOne, message, bindReply(onReply), provideTimeout);
}

void ObjectMap::onProvided(const nv::message& reply, unsigned requestedID, IObjectConsumer* consumer) {
    if (isError(reply)) {
        consumer->consume(nullptr);
        return;
    }
    unsigned id = reply.getU32(STD_ID, noID);
    if (id == noID) id = requestedID;
    const bool isNew = !find(id);
    const Reference<IObject> object = read(reply, id);
    if (object && isNew && !closed) insert(id, object);
    consumer->consume(object);
    activate();
}
