#include "api/container/mapevent.h"
#include "api/container/objectmap.h"
#include "api/routing/showerror.h"
#include "api/routing/silence.h"
#include "platform/types.h"

// A fetch brings all objects, in pages. An object that it doesn't bring is gone from the router, and leaves
// the map when the fetch ends.

static constexpr unsigned pauseBetweenFetches = 1000; // milliseconds

void ObjectMap::refreshAll(unsigned details) {
    if (closed || command(fetchAll) == noID) return;
    if (std::exchange(isFetchDue, false) || isRefused || !details) details |= defaultDetails;
    if (fetch.listener) {
        handler->cancel(fetch.listener);
        details |= fetch.details;
    }
    fetch = {.listener = bindReply([this](const nv::message& reply) { onPage(reply); }),
             .details = details,
             .askedAt = LatestSave::now(),
             .isOutdated = !isFollowed()};
    for (auto& [id, object] : objects) fetch.unread[id] = false;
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
    if (fetch.listener) handler->cancel(fetch.listener);
    fetch.listener = nullptr;
    isFetchDue = false;
    removeTimerByID(std::exchange(pauseTimer, noTimer));
}

void ObjectMap::fetchSoon() {
    isFetchDue = true;
    if (!isFetching() && pauseTimer == noTimer) refreshAll(0);
}

void ObjectMap::startPause() {
    removeTimerByID(pauseTimer);
    pauseTimer = addTimer(pauseBetweenFetches, pauseListener, nullptr, false);
}

void ObjectMap::onPauseEnd(IEvent*) {
    pauseTimer = noTimer;
    if (std::exchange(fetch.isPageDue, false)) {
        nv::message request = fetch.page;
        return fetchPage(request);
    }
    if (isFetchDue) fetchSoon();
}

// Fetches again after a refusal, or when an answer doesn't come. A map that doesn't poll has no other
// occasion to do so by itself.
void ObjectMap::retry() {
    if ((isRefused || fetch.listener) && isConnected() && !isPolling && !isFetching()) fetchSoon();
}

bool ObjectMap::isFetching() const {
    return fetch.listener && GetTickCount() - fetch.pageAskedAt < longestSilence;
}

void ObjectMap::fetchPage(nv::message& request) {
    fetch.pageAskedAt = GetTickCount();
    request.merge(makeRequest(fetch.details));
    if (!filterMessages.empty()) request.setMessageArray(STD_FILTERS, filterMessages);
    sendRequest(fetchAll, request, fetch.listener);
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
            fetch.isPageDue = reply.findMessageArray(STD_OBJS)->empty() && request.includes(fetch.page) &&
                              fetch.page.includes(request);
            fetch.page = request;
            fetch.isPageDue ? startPause() : fetchPage(request);
        }
    }
    if (replyObserver) tell(replyObserver, createMessageEvent(reply)); // the query may have gone meanwhile
}

// False when a listener has started another fetch or closed the map.
bool ObjectMap::readPage(const nv::message& reply) {
    const Reference<EventListener> underWay = fetch.listener;
    isRefused = false;
    fetch.pages++;
    status.clear();
    total = reply.getU32(STD_TOTAL, noID);
    if (isOrdered() && fetch.previousID != noID) findEndOfPages();
    isWhole &= !fetch.isCrossed || fetch.pages == 1; // until the last page, rows may stand in a wrong place
    const vector<nv::bytes>& page = *reply.findMessageArray(STD_OBJS);
    if (page.empty() && objects.empty()) announce(Settled, nullptr); // the table may show an error
    for (auto& flat : page) {
        const bool more = &flat != page.end() - 1;
        const nv::message message(flat);
        const unsigned id = message.getU32(STD_ID, noID);
        const bool isNew = !find(id);
        const bool isHeldBack = holdBack(message);
        heldBack.isOvertaken |= isHeldBack; // a row doesn't tell its place
        bool isTaken = false;
        const Reference<IObject> object =
            id == noID || isHeldBack ? nullptr
                                     : read(message, id, fetch.askedAt, isComplete(fetch.details), &isTaken);
        if (!object) {
            if (!more) announce(Settled, nullptr);
            continue;
        }
        if (isNew) insert(id, object);
        const bool hasMoved = placeAfter(object, fetch.previousID);
        fetch.previousID = id;
        fetch.unread.erase(id);
        if (isNew || hasMoved || isTaken)
            announce(isNew ? Added : Changed, object, more);
        else if (!more)
            announce(Settled, nullptr);
        if (fetch.listener != underWay) return false;
    }
    tellWaiting();
    return fetch.listener == underWay;
}

// Corrects previousID, behind which the next page is placed: since the previous page, that page's last object
// may have moved or gone, and notifications may have put new objects behind it.
void ObjectMap::findEndOfPages() {
    IObject* last = find(fetch.previousID);
    IObject* next = last ? find(getNextID(last)) : Reference<IObjectIterator>(iterate())->next();
    for (; next && !fetch.unread.count(next->getID()); next = find(getNextID(next))) last = next;
    fetch.previousID = last ? last->getID() : noID;
}

void ObjectMap::noteMoved(IObject* object, bool isTold) {
    fetch.isCrossed = true;
    const unsigned id = object->getID();
    if (fetch.unread.erase(id) && isOutdated && !isTold) saves[id].outdate();
}

// An object that the fetch has not brought has gone, unless the fetch proves nothing: a filter may hide the
// object, or a change between two pages may have moved it from the later to the earlier one.
void ObjectMap::finishFetch() {
    fetch.listener = nullptr;
    isRestarted = false;
    const bool wasOutdated = std::exchange(isOutdated, fetch.isOutdated || !isFollowed()),
               hasPages = fetch.pages > 1;
    const set<unsigned> doubtedBefore = std::exchange(doubted, {});
    vector<Reference<IObject>> missing;
    for (auto& [id, object] : setAside) missing.push_back(object);
    for (auto& [id, isTold] : std::exchange(fetch.unread, {}))
        if (IObject* object = isTold ? nullptr : find(id)) missing.push_back(object);
    for (auto& object : missing) {
        const unsigned id = object->getID();
        if (id == noID) continue; // a listener has removed it
        if (hasPages && fetch.isCrossed && !doubtedBefore.count(id)) {
            doubted.insertUnique(id);
        } else if ((hasPages || !filters.empty()) && isInUse(object)) {
            hide(object);
            if (wasOutdated) saves[id].outdate();
            fetchObject(object, 0, false); // tells whether it has gone
        } else {
            drop(object, &object != missing.end() - 1);
        }
    }
    isFetchDue |= !doubted.empty();
    // Pages of a list that has changed between them may also put a row into a wrong place.
    const bool isMisplaced = hasPages && fetch.isCrossed && isOrdered();
    // Where rows come and go all the time, the second fetch must do. What is held back will be fetched again.
    const bool wasUndisturbed = std::exchange(isUndisturbed, !isFetchDue && !isMisplaced);
    isWhole |= !heldBack.isOvertaken && (isUndisturbed || !wasUndisturbed);
    if (isComplete(fetch.details)) toldAt = std::max(toldAt, fetch.askedAt);
    tellWaiting();
    if (isPolling && (fetch.details & pollDetails) == pollDetails) schedulePoll();
    if (isFetchDue) return fetchSoon();
    isFetchDue = isMisplaced;
    if (isMisplaced) startPause();
}

bool ObjectMap::isOpen(IObject* object) {
    return std::ranges::any_of(registrations,
                               [=](const Registration& each) { return each.object == object; });
}

bool ObjectMap::isInUse(IObject* object) {
    const LatestSave* save = findSave(object->getID());
    return isOpen(object) || isBeingSaved(object) || (save && save->isUnanswered()) ||
           hasWaitingDeeds(object);
}

void ObjectMap::failFetch(unsigned code, const string& text) {
    fetch.listener = nullptr;
    // The router has forgotten how far the fetch had got, so the fetch starts again; from the second time on,
    // after a pause. If a new fetch's first page is refused as well, asking once more wouldn't help.
    if (code == ERROR_UNKNOWNID && (!isRestarted || fetch.pages)) {
        if (!std::exchange(isRestarted, true)) return refreshAll(fetch.details);
        isFetchDue = true;
        return startPause();
    }
    isRestarted = false;
    for (auto& [id, isTold] : std::exchange(fetch.unread, {}))
        if (IObject* object = isTold ? nullptr : find(id)) {
            setAside[id] = object;
            erase(id, object);
        }
    isRefused = code != ERROR_TOOMANY;
    isWhole = !isRefused;
    status = isRefused ? "ERROR: " + getErrorDescription(code, text) : limitText;
    if (isRefused) {
        startPause();
        isFetchDue |= std::ranges::any_of(waiting, [this](auto& each) { return lacksPlace(each.key); });
        if (isPolling) schedulePoll();
    } else {
        isFetchDue = false;
        removeTimerByID(std::exchange(pollTimer, noTimer));
        tellWaiting();
    }
    failureListeners.tell(createMapEvent(this, Failed, code, false));
    announce(Settled, nullptr);
}

// The known object with that id, or else a new object, which isn't put into the list here. `isTaken` may be
// null, and tells whether the message's fields went into the object.
Reference<IObject> ObjectMap::read(const nv::message& message, unsigned id, LatestSave::Moment askedAt,
                                   bool isComplete, bool* isTaken) {
    Reference<IObject> object = findKnown(id);
    bool takes = true;
    if (object)
        takes = takeNews(object, message, askedAt, isComplete);
    else if ((object = create(message, id)))
        object->unpack(message);
    if (isTaken) *isTaken = takes;
    return object;
}

void ObjectMap::onNotified(const nv::message& notification) {
    const Reference<ObjectMap> self = this;
    const unsigned totalBefore = std::exchange(total, notification.getU32(STD_TOTAL, noID));
    // A filtered list may hide what has come or gone, and a reply may have removed it already. Then no row
    // tells of the new count.
    if (total != totalBefore && (!filters.empty() || total == objects.size())) announce(Settled, nullptr);
    retry();
    if (!notification.hasArray(STD_OBJS)) {
        recounts++;
        fetch.isCrossed = true;
        if (status.empty()) fetchSoon();
        return;
    }
    for (auto& flat : *notification.findMessageArray(STD_OBJS)) {
        if (closed) return; // a listener has closed the map
        const nv::message message(flat);
        const bool isDead = message.getU32(STD_DEAD);
        if (!isDead && selector && !selector->matches(message)) continue; // another parent's object
        // The object exists, though the fetch under way may miss it: it may have moved into a page that has
        // come already.
        if (const auto entry = fetch.unread.find(message.getU32(STD_ID, noID)); entry != fetch.unread.end())
            entry->value = fetch.isCrossed = true;
        if (!holdBack(message)) follow(message);
    }
}

// A list whose fetch has failed takes no new rows.
void ObjectMap::follow(const nv::message& message) {
    fetch.isCrossed |= message.getU32(STD_DEAD) || !find(message.getU32(STD_ID, noID));
    if (status.empty() && !message.getU32(STD_DEAD))
        applyNotified(message);
    else
        applyToKnown(message);
}

// Changes or removes a known object, but never adds an object.
void ObjectMap::applyToKnown(const nv::message& message) {
    const Reference<IObject> object = findKnown(message.getU32(STD_ID, noID));
    if (!object) return;
    if (message.getU32(STD_DEAD)) return drop(object);
    if (takeNews(object, message)) announce(Changed, object);
}

bool ObjectMap::applyNotified(const nv::message& message) {
    const unsigned id = message.getU32(STD_ID, noID);
    if (id == noID) return true;
    const bool isNew = !find(id);
    bool isTaken = true;
    const Reference<IObject> object = read(message, id, LatestSave::now(), true, &isTaken);
    if (!object) return false;
    if (!isNew && !isTaken) return true;
    if (passes(object)) {
        if (isNew) {
            insert(id, object);
            const unsigned nextID = message.getU32(STD_NEXTID, noID);
            place(object, nextID);
            if (nextID != noID)
                noteMoved(object, true);
            else if (fetch.listener)
                fetch.unread[id] = true; // it stands at the end, behind the pages that have yet to come
        }
        announce(isNew ? Added : Changed, object);
    } else {
        if (!isNew) hide(object);
        if (object->hasID()) announce(Changed, object); // to a form that has the object open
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
