#include "api/container/mapevent.h"
#include "api/container/objectmap.h"
#include "api/routing/showerror.h"

// A fetch brings all objects in pages. What it doesn't bring is gone from the router, and leaves the map at
// the end.

void ObjectMap::refreshAll(unsigned details) {
    if (closed || command(fetchAll) == noID) return;
    if (!details) details = defaultDetails;
    for (auto& [id, object] : objects) unconfirmed.insertUnique(id);
    if (fetchListener) {
        handler->cancel(fetchListener);
        details |= fetchDetails;
    }
    fetchDetails = details;
    previousID = noID;
    fetchListener = bindReply([this](const nv::message& reply) { onPage(reply); });
    nv::message request;
    if (limit) request.setU32(STD_LIMIT, limit);
    fetchPage(request);
}

void ObjectMap::reload() {
    const unsigned usualLimit = std::exchange(limit, 0);
    status.clear();
    refreshAll(0);
    limit = usualLimit;
}

void ObjectMap::cancelFetch() {
    if (fetchListener) handler->cancel(fetchListener);
    fetchListener = nullptr;
}

void ObjectMap::fetchPage(nv::message& request) {
    request.merge(makeRequest(fetchDetails));
    if (!filterMessages.empty()) request.setMessageArray(STD_FILTERS, filterMessages);
    sendRequest(fetchAll, request, fetchListener);
}

void ObjectMap::onPage(const nv::message& reply) {
    const Reference<ObjectMap> self = this;
    unsigned code;
    string text;
    if (isError(reply, &code, &text)) {
        failFetch(code, text);
    } else if (readPage(reply)) {
        const unsigned page = reply.getU32(STD_GETALLID, noID);
        const bool hasNextPage = reply.hasField(STD_NEXTPAGE);
        if (page == noID && !hasNextPage) {
            finishFetch();
        } else {
            nv::message request;
            if (page != noID) request.setU32(STD_GETALLID, page);
            if (hasNextPage) request.setMessageBytes(STD_NEXTPAGE, reply.getMessageBytes(STD_NEXTPAGE));
            fetchPage(request);
        }
    }
    if (replyObserver) tell(replyObserver, createMessageEvent(reply)); // its owner may have gone meanwhile
}

// False when a listener has started another fetch or closed the map.
bool ObjectMap::readPage(const nv::message& reply) {
    const Reference<EventListener> fetch = fetchListener;
    isRestarted = false;
    status.clear();
    total = reply.getU32(STD_TOTAL, noID);
    const vector<nv::bytes>& page = *reply.findMessageArray(STD_OBJS);
    for (auto& flat : page) {
        const bool more = &flat != page.end() - 1;
        const nv::message message(flat);
        const unsigned id = message.getU32(STD_ID, noID);
        const bool isNew = !find(id);
        const Reference<IObject> object = id == noID ? nullptr : read(message, id);
        if (!object) {
            if (!more) announce(Settled, nullptr);
            continue;
        }
        if (isNew) insert(id, object);
        placeAfter(object, previousID);
        previousID = id;
        unconfirmed.erase(id);
        announce(isNew ? Added : Changed, object, more);
        if (fetchListener != fetch) return false;
    }
    return fetchListener == fetch;
}

void ObjectMap::finishFetch() {
    fetchListener = nullptr;
    vector<Reference<IObject>> gone;
    for (unsigned id : unconfirmed)
        if (IObject* object = find(id)) gone.push_back(object);
    unconfirmed.clear();
    for (auto& object : gone)
        if (object->hasID()) drop(object, &object != gone.end() - 1);
    if (isPolling && (fetchDetails & pollDetails) == pollDetails) schedulePoll();
}

void ObjectMap::failFetch(unsigned code, const string& text) {
    fetchListener = nullptr;
    // The router has forgotten where it was. When it refuses the first page as well, asking again wouldn't
    // help.
    if (code == ERROR_UNKNOWNID && !isRestarted) {
        isRestarted = true;
        refreshAll(fetchDetails);
        return;
    }
    isRestarted = false;
    vector<Reference<IObject>> gone;
    for (unsigned id : unconfirmed)
        if (IObject* object = find(id)) {
            gone.push_back(object);
            erase(id, object);
            object->setID(noID);
        }
    unconfirmed.clear();
    status = code == ERROR_TOOMANY ? limitText : "ERROR: " + getErrorDescription(code, text);
    failureListeners.tell(createMapEvent(this, Failed, code, false));
    announce(Settled, nullptr);
}

// The object with that id, new or known, with the fields of the message. A new one isn't in the map yet.
Reference<IObject> ObjectMap::read(const nv::message& message, unsigned id) {
    IObject* object = find(id);
    if (!object) object = create(message, id);
    if (object) object->unpack(message);
    return object;
}

void ObjectMap::onNotified(const nv::message& notification) {
    const Reference<ObjectMap> self = this;
    const bool isAdding = !pendingAdds.empty();
    total = notification.getU32(STD_TOTAL, noID);
    if (!status.empty()) return;
    if (!notification.hasArray(STD_OBJS)) {
        refreshAll(0);
        return;
    }
    for (auto& flat : *notification.findMessageArray(STD_OBJS)) {
        if (closed) return; // by a listener
        const nv::message message(flat);
        const bool isDead = message.getU32(STD_DEAD);
        if (!isDead && selector && !selector->matches(message)) continue; // of another parent
        const unsigned id = message.getU32(STD_ID, noID);
        if (!apply(message) && isAdding && id != noID) deferred.push_back({id, message});
    }
}

bool ObjectMap::apply(const nv::message& message) {
    if (!message.getU32(STD_DEAD)) return applyNotified(message);
    const unsigned id = message.getU32(STD_ID, noID);
    if (IObject* object = find(id)) drop(object);
    return id != noID;
}

bool ObjectMap::applyNotified(const nv::message& message) {
    const unsigned id = message.getU32(STD_ID, noID);
    if (id == noID) return true;
    const bool isNew = !find(id);
    const Reference<IObject> object = read(message, id);
    if (!object) return false;
    if (passes(object)) {
        if (isNew) {
            insert(id, object);
            if (message.hasU32(STD_NEXTID)) place(object, message.getU32(STD_NEXTID));
        }
        announce(isNew ? Added : Changed, object);
    } else if (!isNew) {
        drop(object);
    }
    return true;
}

bool ObjectMap::passes(IObject* object) {
    return std::all_of(filters.begin(), filters.end(), [=](auto& filter) { return filter->test(object); });
}

void ObjectMap::setFilters(const vector<IBase*>& newFilters) {
    const bool hadFilters = !filters.empty();
    filters.clear();
    filterMessages.clear();
    for (IBase* candidate : newFilters)
        if (auto* filter = static_cast<IRouterPredicate*>(candidate->cast(IRouterPredicate::castId))) {
            filters.push_back(filter);
            filterMessages.push_back({});
            filter->message().flatten(filterMessages.back());
        }
    if (hadFilters || !filters.empty()) refreshAll(0);
}
