#include "api/container/mapevent.h"
#include "api/container/objectmap.h"
#include "api/routing/showerror.h"

// A fetch brings all objects in pages. What it doesn't bring is gone from the router, and leaves the map at
// the end.

static constexpr unsigned pauseAfterRefusal = 1000;

void ObjectMap::refreshAll(unsigned details) {
    if (closed || command(fetchAll) == noID) return;
    if (std::exchange(isFetchDue, false) || isRefused || !details) details |= defaultDetails;
    for (auto& [id, object] : objects) unconfirmed.insertUnique(id);
    if (fetchListener) {
        handler->cancel(fetchListener);
        details |= fetchDetails;
    }
    fetchDetails = details;
    fetchAskedAt = LatestSave::now();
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
    isFetchDue = false;
    removeTimerByID(std::exchange(pauseTimer, noTimer));
}

void ObjectMap::fetchSoon() {
    isFetchDue = true;
    if (!fetchListener && pauseTimer == noTimer) refreshAll(0);
}

void ObjectMap::onPauseEnd(IEvent*) {
    pauseTimer = noTimer;
    if (isFetchDue) fetchSoon();
}

// A list that follows the router's notifications has no other occasion to get over a refusal.
void ObjectMap::retry() {
    if (isRefused && isConnected() && !isPolling && !fetchListener) fetchSoon();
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
    isRestarted = isRefused = false;
    status.clear();
    total = reply.getU32(STD_TOTAL, noID);
    if (isOrdered() && previousID != noID) findEndOfPages();
    const vector<nv::bytes>& page = *reply.findMessageArray(STD_OBJS);
    for (auto& flat : page) {
        const bool more = &flat != page.end() - 1;
        const nv::message message(flat);
        const unsigned id = message.getU32(STD_ID, noID);
        const bool isNew = !find(id);
        noteForAdds(message);
        const bool isCurrent = admits(id, fetchAskedAt);
        const Reference<IObject> object = id == noID ? nullptr : read(message, id, isCurrent);
        if (!object) {
            if (!more) announce(Settled, nullptr);
            continue;
        }
        if (isNew) insert(id, object);
        const bool hasMoved = placeAfter(object, previousID);
        previousID = id;
        unconfirmed.erase(id);
        if (isNew || hasMoved || isCurrent)
            announce(isNew ? Added : Changed, object, more);
        else if (!more)
            announce(Settled, nullptr);
        if (fetchListener != fetch) return false;
    }
    return fetchListener == fetch;
}

// Since the last page its last object may have moved or gone, and new ones may have come behind it.
void ObjectMap::findEndOfPages() {
    IObject* last = find(previousID);
    IObject* next = last ? find(getNextID(last)) : Reference<IObjectIterator>(iterate())->next();
    for (; next && !unconfirmed.count(next->getID()); next = find(getNextID(next))) last = next;
    previousID = last ? last->getID() : noID;
}

void ObjectMap::finishFetch() {
    fetchListener = nullptr;
    vector<Reference<IObject>> gone;
    for (auto& [id, object] : setAside) gone.push_back(object);
    for (unsigned id : unconfirmed)
        if (IObject* object = find(id)) gone.push_back(object);
    unconfirmed.clear();
    for (auto& object : gone)
        if (object->hasID()) drop(object, &object != gone.end() - 1);
    if (isPolling && (fetchDetails & pollDetails) == pollDetails) schedulePoll();
    if (isFetchDue) fetchSoon();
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
    for (unsigned id : unconfirmed)
        if (IObject* object = find(id)) {
            setAside[id] = object;
            erase(id, object);
        }
    unconfirmed.clear();
    isRefused = code != ERROR_TOOMANY;
    status = isRefused ? "ERROR: " + getErrorDescription(code, text) : limitText;
    if (isRefused) {
        removeTimerByID(pauseTimer);
        pauseTimer = addTimer(pauseAfterRefusal, pauseListener, nullptr, false);
        if (isPolling) schedulePoll();
    } else {
        isFetchDue = false;
    }
    failureListeners.tell(createMapEvent(this, Failed, code, false));
    announce(Settled, nullptr);
}

// The object with that id, new or known, with the fields of the message if that is current. It may not be in
// the list yet.
Reference<IObject> ObjectMap::read(const nv::message& message, unsigned id, bool isCurrent) {
    IObject* object = findKnown(id);
    if (!object) object = create(message, id);
    if (object && isCurrent) object->unpack(message);
    return object;
}

void ObjectMap::onNotified(const nv::message& notification) {
    const Reference<ObjectMap> self = this;
    total = notification.getU32(STD_TOTAL, noID);
    retry();
    if (!notification.hasArray(STD_OBJS)) {
        recounts++;
        if (status.empty()) fetchSoon();
        return;
    }
    for (auto& flat : *notification.findMessageArray(STD_OBJS)) {
        if (closed) return; // by a listener
        const nv::message message(flat);
        const bool isDead = message.getU32(STD_DEAD);
        if (!isDead && selector && !selector->matches(message)) continue; // of another parent
        noteForAdds(message);
        unconfirmed.erase(message.getU32(STD_ID, noID)); // it may have moved to where the pages have been
        if (status.empty())
            apply(message);
        else
            applyToKnown(message);
    }
}

// A list that could not be fetched takes no new rows.
void ObjectMap::applyToKnown(const nv::message& message) {
    const Reference<IObject> object = findKnown(message.getU32(STD_ID, noID));
    if (!object) return;
    if (message.getU32(STD_DEAD)) return drop(object);
    if (!admits(object->getID())) return;
    object->unpack(message);
    announce(Changed, object);
}

void ObjectMap::apply(const nv::message& message) {
    if (message.getU32(STD_DEAD))
        applyToKnown(message);
    else
        applyNotified(message);
}

bool ObjectMap::applyNotified(const nv::message& message) {
    const unsigned id = message.getU32(STD_ID, noID);
    if (id == noID) return true;
    const bool isNew = !find(id), isCurrent = admits(id);
    if (!isNew && !isCurrent) return true;
    const Reference<IObject> object = read(message, id, isCurrent);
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
