#pragma once

#include "api/container/handlerpath.h"
#include "api/container/ifilterpredicate.h"
#include "api/container/iobjectmap.h"
#include "api/container/irowsource.h"
#include "api/container/latestsave.h"
#include "api/container/policies.h"
#include "api/object/iobject.h"
#include "api/routing/handler.h"
#include "api/routing/inturn.h"
#include "api/routing/refusals.h"
#include "base/ienum.h"
#include "base/map.h"
#include "wtk/window/timer.h"
#include "wtk/winmgr/provider.h"

// The live map of one path (iobjectmap.h), which is also a table's rows, a field's choices, and the provider
// of its objects. objectmap.cpp has its content, its listeners and its polling; mapfetch.cpp how it fetches
// and follows notifications; maprequests.cpp its requests for single objects.
//
// A refused fetch empties the list, but doesn't mean that the objects are gone. So they are "set aside" with
// their ids, and their windows go on working, until a later fetch brings the objects back or shows that they
// are gone.
//
// What the router tells of an object goes into it by the rule of latestsave.h, and a save waits while its
// object lacks news, or has an unanswered add. In an ordered list, a copy is added right behind its original,
// so that waits until all rows have come.
//
// The router tells everybody of a new object before it answers the client that has added it. So while an add
// is unanswered, objects with unknown ids are held back, for a few seconds at most.
//
// Listeners, message boxes and replies can do anything while the map works, even release the map. So a
// function that calls them first takes a reference to the map, and afterwards relies on nothing that it had
// looked up before.
class ObjectMap : public IObjectMap,
                  public IRowSource,
                  public IEnum,
                  public IEventSource,
                  public IObjectProvider,
                  public IFetchingOwner,
                  private IHandlerHooks {
public:
    ObjectMap(IObjectFactory* factory, const unsigned* path, bool editable);
    ~ObjectMap() override;
    void* cast(unsigned id) override;
    void close() override;

    // IObjectOwner
    void addListener(IObject* object, EventListener* listener) override { enter(listener, object, true); }
    void removeListener(IObject* object, EventListener* listener) override { leave(listener, object); }
    void save(IObject* object, EventListener* done) override;
    void refresh(IObject* object, unsigned details) override { fetchObject(object, details, false); }
    bool hasPolicies() override { return policies->isLoaded(); }
    bool isSetPermitted() override { return command(change).permitted; }
    string getObjectType() override { return path.getTypeKey(); }
    void changed(IObject* object) override { announce(Changed, object); }

    // IFetchingOwner
    bool isNew(IObject* object) override { return !object->hasID(); }
    bool isAwaited(IObject* object, EventListener* answered) override;
    void giveUpSave(IObject* object) override;

    // IGenericMap
    bool canGetAll() override { return command(fetchAll).allowed; }
    bool canGetObject() override { return command(fetchOne).allowed; }
    bool canSet() override { return command(change).allowed; }
    bool canAdd() override { return command(addNew).allowed; }
    bool canRemove() override { return command(removeOne).allowed; }
    bool canMove() override { return false; }
    bool isAddPermitted() override { return command(addNew).permitted; }
    bool isRemovePermitted() override { return command(removeOne).permitted; }
    bool isGetAllPermitted() override { return command(fetchAll).permitted; }
    bool isMovePermitted() override { return false; }
    unsigned getParentID() override { return parentID; }
    bool isMarked() override { return marked; }
    bool isOrdered() override { return false; }
    IObjectFactory* getFactory() override { return factory; }
    IPacker* getPacker() override { return factory->getPacker(); }
    IObject* create(const nv::message& message, unsigned id) override;
    void collectIDs(vector<unsigned>& ids) override;
    IObject* find(unsigned id) override;
    IObject* obtain(unsigned id) override;
    void reload() override;
    void refreshAll(unsigned details) override;
    void watch(IObject* object) override;
    void unwatch(IObject* object) override;
    void saveObject(IObject* object, EventListener* done) override;
    void remove(IObject* object, EventListener* done) override;
    void move(IObject*, unsigned, EventListener*) override {}
    void addPolicyListener(EventListener* listener) override { policies->listeners.add(listener); }
    void removePolicyListener(EventListener* listener) override { policies->listeners.remove(listener); }
    void addFailureListener(EventListener* listener) override { failureListeners.add(listener); }
    void removeFailureListener(EventListener* listener) override { check(failureListeners.remove(listener)); }

    // IObjectMap
    void setParent(unsigned field, unsigned newParentID) override;
    void setSelector(IMapSelector* newSelector) override { selector = newSelector; }
    void setFetchArgument(unsigned newLimit, const string& textWhenExceeded) override;
    void setRefetchAfterSave(bool refetch) override { refetchAfterSave = refetch; }
    void setRefreshFlags(unsigned details) override { defaultDetails = details; }
    void setRefresh(unsigned milliseconds, unsigned details) override;
    void activate() override;
    bool suspend() override;
    bool isConnected() override { return subscription && handler->isSubscribed(); }
    void setGetAllCommand(unsigned code, bool supported) override { command(fetchAll).set(code, supported); }
    void setGetObjectCommand(unsigned code, bool supported) override {
        command(fetchOne).set(code, supported);
    }
    void setSetCommand(unsigned code, bool supported) override { command(change).set(code, supported); }
    void setAddCommand(unsigned code, bool supported) override { command(addNew).set(code, supported); }
    void setRemoveCommand(unsigned code, bool supported) override { command(removeOne).set(code, supported); }
    void setMoveCommand(unsigned, bool) override {}
    void setMarked(bool newMarked) override { marked = newMarked; }
    IObjectIterator* iterate() override;
    IEnum* getEnum() override { return this; }
    IEnum* createEnum(Predicate* predicate) override;
    void addMapListener(EventListener* listener) override { enter(listener, nullptr, true); }
    void removeMapListener(EventListener* listener) override { leave(listener, nullptr); }
    void insert(unsigned id, IObject* object) override;
    void erase(unsigned id, IObject* object) override;
    bool place(IObject*, unsigned) override { return false; }
    bool placeAfter(IObject*, unsigned) override { return false; }
    void added(unsigned id, IObject* object) override;
    void setAll(const vector<Item>& items) override;
    void removeAll() override { setAll({}); }
    string makeUniqueName(const string& prefix) override;

    // IRowSource
    unsigned getID(IObject* object) override { return object->getID(); }
    unsigned getNextID(IObject* object) override;
    unsigned getParentID(IObject* object) override { return object->getParentID(); }
    int getLevel(IObject*) override { return -1; }
    unsigned getRowCount() override { return total != noID ? total : objects.size(); }
    string getStatus(bool* isOverLimit) override;
    void describeRow(IObject* object, RowLook& look) override;
    string getComment(IObject* object) override { return getAttribute(object, commentAttribute, string()); }
    void getAbout(IObject* object, void* texts) override;
    void addRowListener(EventListener* listener) override { addMapListener(listener); }
    void removeRowListener(EventListener* listener) override { removeMapListener(listener); }
    void setFilters(const vector<IBase*>& newFilters) override;

    // IEnum, IEventSource: their listeners only show names, so they don't make the map poll for details
    void values(vector<unsigned>& ids) override { collectIDs(ids); }
    bool name(unsigned id, string* out) override;
    bool offers(unsigned id) override { return find(id); }
    string tooltip(unsigned id) override;
    unsigned attrs(unsigned id) override;
    IEventSource* getEventSource() override { return this; }
    void addListener(EventListener* listener) override { enter(listener, nullptr, false); }
    void removeListener(EventListener* listener) override { leave(listener, nullptr); }

    void provide(const string& subtype, unsigned id, IObjectConsumer* consumer) override;

    // For the query that owns the map. The observer is told every reply to a fetch, after the map has read
    // it.
    void setReplyObserver(EventListener* listener) { replyObserver = listener; }
    void cancelFetch();
    void takeOut(const vector<unsigned>& ids); // drops these rows from the list only; nothing is sent

protected:
    // The kinds of request; each is an index into policies->commands.
    enum Request { fetchAll, fetchOne, change, addNew, removeOne, moveOne };
    CommandPolicies::Command& command(Request request) { return policies->commands[request]; }

    // Whether an object comes with all its fields when the router is asked for these details.
    bool isComplete(unsigned details) const { return (details & defaultDetails) == defaultDetails; }

    static constexpr auto Added = IEnumEvent::Added, Changed = IEnumEvent::Changed,
                          Removed = IEnumEvent::Removed, Moved = IEnumEvent::Moved,
                          Settled = IEnumEvent::Settled, Failed = IEnumEvent::Failed;

    // Tells the listeners of the object and the listeners of the whole map. Moved and Settled go only to the
    // map's listeners. Changed goes only to the object's listeners if the object has an id but no row.
    void announce(IEnumEvent::EventType type, IObject* object, bool more = false);

    nv::message makeRequest(unsigned details = 0); // a message with the fields that all requests have
    // Sends a request about one object. When the reply comes, `step` is called with the reply, `object`,
    // `done` and `more`.
    template<class Map, class... More>
    void send(Request request, nv::message& message, IObject* object, EventListener* done,
              void (Map::*step)(const nv::message&, IObject*, EventListener*, More...),
              std::type_identity_t<More>... more) {
        const bool changes = request != fetchOne, reorders = changes && request != change;
        unanswered += changes;
        const unsigned id = object->getID();
        const LatestSave::Moment askedAt = LatestSave::now();
        auto onReply = [=, self = Reference<ObjectMap>(this), object = Reference<IObject>(object),
                        done = Reference<EventListener>(done)](const nv::message& reply) {
            self->answeredID = id;
            self->unanswered -= changes;
            self->fetch.isCrossed |= reorders;
            if (self->isConnected() && !self->isSubscriptionRefused) // notifications have come before this
                self->toldAt = std::max(self->toldAt, askedAt);
            (static_cast<Map*>(self.get())->*step)(reply, object, done, more...);
        };
        EventListener* const listener = bindReply(onReply);
        if (request != removeOne && request != moveOne)
            return sendRequest(request, message, changes ? CommandOnRows::join(listener) : listener);
        const auto sendNow = [=, self = Reference<ObjectMap>(this),
                              object = Reference<IObject>(object)](EventListener* answered) {
            // It has gone meanwhile, and the router may have given its id to another object.
            if (object->getID() != id) return tell(answered, createMessageEvent(makeError(ERROR_UNKNOWNID)));
            nv::message sent = message;
            self->sendRequest(request, sent, answered);
        };
        // What has gone already need not be removed.
        sendInTurn(Deed::change, sendNow, CommandOnRows::join(listener),
                   request == removeOne ? ERROR_UNKNOWNID : ERROR_OK, object);
    }
    // The id under which the object of the last reply was asked about. If it has another one now, it has gone
    // meanwhile, and may have been added anew.
    unsigned answeredID = noID;
    void onFailed(const char* whatFailed, const nv::message& reply, IObject* object, EventListener* done);

    virtual void writeObject(nv::message& message, IObject* object) { object->pack(message); }
    // False when no object could be made of the message.
    virtual bool applyNotified(const nv::message& message);
    // At the router. A page of the fetch under way may miss the object. `isTold`: the router has told its
    // fields too.
    void noteMoved(IObject* object, bool isTold);

private:
    // IHandlerHooks. All other requests than the subscription have a listener, until they are cancelled.
    void onMessage(const nv::message&) override {}
    void onUnexpectedReply(unsigned, const nv::message& reply) override;

    struct Registration {
        Reference<EventListener> listener;
        Reference<IObject> object; // null: the whole map
        bool polls, watches;       // whether it counts among `pollers`; whether it has called watch(object)

        bool operator==(const Registration& other) const {
            return listener == other.listener && object == other.object;
        }
    };
    struct Watched {
        Reference<IObject> object;
        unsigned watchers = 0;
        bool isAsked = false;     // the router has yet to answer
        unsigned missedTurns = 0; // how often it was not asked for that reason
    };

    // Content
    bool isListed(IObject* object) { return find(object->getID()) == object; }
    IObject* findKnown(unsigned id); // in the list, or set aside
    // Clears the id of an object that is gone, and forgets what was kept under that id.
    void endID(IObject* object);
    void drop(IObject* object, bool more = false); // removes it, tells the listeners, then clears its id
    void hide(IObject* object);                    // takes it out of the rows; its forms don't hear of it
    bool isOpen(IObject* object);                  // in a form or a comment
    bool isInUse(IObject* object);                 // the same, or a save or a waiting deed needs its id
    void insertNew(unsigned id, IObject* object);
    vector<Reference<IObject>> takeAll(); // empties the map without telling the listeners

    // Listening and polling
    enum Audience { everybody, listenersOfRows, listenersOfObject };
    void deliver(IEnumEvent::EventType type, IObject* object, bool more, Audience audience);
    // A strong listener always makes the map poll; other listeners do so only if no pollDetails are set.
    void enter(EventListener* listener, IObject* object, bool isStrong);
    void leave(EventListener* listener, IObject* object);
    void connect();
    bool isFollowed() const { // by notifications or polls
        return !isSubscriptionRefused && (!pollPeriod || pollDetails || isPolling);
    }
    void subscribeAgain();
    void startPolling();
    void stopPolling();
    void schedulePoll();
    void onPoll(IEvent*);
    void onWatch(IEvent* = nullptr);

    // Fetching
    void fetchSoon(); // fetches as soon as no fetch is under way and the pause after a refusal is over
    void startPause();
    void onPauseEnd(IEvent*);
    void retry();
    bool isFetching() const; // false also when the router has not answered for a minute
    void fetchPage(nv::message& request);
    void onPage(const nv::message& reply);
    bool readPage(const nv::message& reply);
    void findEndOfPages();
    void finishFetch();
    void failFetch(unsigned code, const string& text);
    Reference<IObject> read(const nv::message& message, unsigned id, LatestSave::Moment askedAt,
                            bool isComplete = true, bool* isTaken = nullptr);
    void onNotified(const nv::message& notification);
    void follow(const nv::message& message); // what a notification tells of one object
    void applyToKnown(const nv::message& message);
    bool passes(IObject* object);

    // Requests for one object
    void sendRequest(Request request, nv::message& message, EventListener* onReply, unsigned timeout = 0);
    void onAdded(const nv::message& reply, IObject* object, EventListener* done, unsigned recountsBefore);
    void adopt(unsigned id, IObject* object, unsigned recountsBefore, bool isLate);
    bool holdBack(const nv::message& message); // false: the message may be applied now
    void applyHeldBack();
    void onHeldTooLong(IEvent*);
    void onSaved(const nv::message& reply, IObject* object, EventListener* done, unsigned id,
                 LatestSave::Moment sentAt);
    void onRemoved(const nv::message& reply, IObject* object, EventListener* done, unsigned recountsBefore);
    // `makesUp`: the fetch is for values that were passed over (latestsave.h).
    void fetchObject(IObject* object, unsigned details, bool makesUp);
    void onRefreshed(const nv::message& reply, IObject* object, EventListener* done,
                     LatestSave::Moment askedAt, bool isComplete, bool makesUp);
    void onProvided(const nv::message& reply, unsigned id, IObjectConsumer* consumer,
                    LatestSave::Moment askedAt);

    // Keeping outdated values away from saved objects, and saves away from outdated objects (latestsave.h)
    LatestSave* findSave(unsigned id); // null: the object was never saved
    // Unpacks what the router tells of an object that the map has. False if it was passed over.
    bool takeNews(IObject* object, const nv::message& news, LatestSave::Moment askedAt = LatestSave::now(),
                  bool isComplete = true);
    bool fetchPassedOver(unsigned id); // sends the make-up fetch; false if none is due
    bool mustWait(IObject* object);
    bool lacksPlace(IObject* object); // a copy, while nobody knows what stands behind its original
    void tellWaiting();               // the saves that need not wait any longer
    void tellIfReady(IObject* object) { mustWait(object) ? void() : tellWaiting(object, {}); }
    void tellWaiting(IObject* object, const nv::message& reply);

    const HandlerPath path;
    HandlerPath target = path; // where requests go: `path`, perhaps with the parent's id appended
    // Null once the map is closed, unless a change was still unanswered then, or a window has sent a request
    // since.
    Reference<IHandler> handler = createHandler(this);
    Reference<CommandPolicies> policies = new CommandPolicies;
    Reference<IObjectFactory> factory;
    map<unsigned, Reference<IObject>> objects, setAside;

    unsigned parentID = noID;
    Reference<IMapSelector> selector;
    unsigned limit = 0;
    string limitText;
    bool marked = false;
    bool refetchAfterSave = false;
    unsigned defaultDetails = standardDetails;

    vector<Registration> registrations;
    Listeners failureListeners;
    bool started = false, closed = false;
    Reference<EventListener> subscription; // null until the map is connected
    bool isSubscriptionRefused = false;
    bool isOutdated = false; // the list is or was not followed, and no fetch has been completed since

    unsigned pollPeriod = 0, pollDetails = 0;
    unsigned pollers = 0; // how many registrations make it poll
    bool isPolling = false;
    unsigned pollTimer = noTimer, watchTimer = noTimer;
    Reference<EventListener> pollListener = bindMember(this, &ObjectMap::onPoll);
    Reference<EventListener> watchListener = bindMember(this, &ObjectMap::onWatch);
    map<IObject*, Watched> watched;

    // One fetch of all objects. It begins with an assignment, which forgets the one before.
    struct Fetch {
        Reference<EventListener> listener; // null: none is under way
        unsigned details = 0;
        LatestSave::Moment askedAt = 0;
        bool isOutdated = false;    // the list was not followed after the fetch had begun
        bool isCrossed = false;     // something was added, removed or moved meanwhile
        unsigned pageAskedAt = 0;   // tick count
        unsigned pages = 0;         // how many it has brought
        unsigned previousID = noID; // the last object that it has brought
        // The objects that it has not brought yet, and whether a notification has told of each meanwhile.
        map<unsigned, bool> unread{};
        nv::message page{};     // as it was last asked for, from the second page on
        bool isPageDue = false; // after the pause: that page brought nothing, and named itself as the next
    };
    Fetch fetch; // the last one
    Reference<EventListener> replyObserver;
    set<unsigned> doubted;     // objects that the last fetch lacked, but it was crossed
    bool isRestarted = false;  // the fetch was started again because the router had lost its place
    unsigned total = noID;     // how many objects the router has; noID: it didn't say
    unsigned recounts = 0;     // how many notifications have told the total without telling what has changed
    string status;             // why the last fetch failed
    bool isWhole = false;      // a fetch has brought all objects, and none was refused since
    bool isUndisturbed = true; // the list didn't change during the last fetch
    bool isRefused = false;    // the last fetch failed, and not because of the limit
    bool isFetchDue = false;
    unsigned pauseTimer = noTimer; // runs between some fetches; meanwhile fetchSoon waits
    Reference<EventListener> pauseListener = bindMember(this, &ObjectMap::onPauseEnd);
    vector<Reference<IRouterPredicate>> filters;
    vector<nv::bytes> filterMessages;

    // How many adds, saves, moves and removals await their reply; each keeps the map alive.
    unsigned unanswered = 0;
    map<unsigned, LatestSave> saves;                 // by id
    LatestSave::Moment toldAt = 0;                   // the map knows of all changes of before
    map<IObject*, Reference<EventListener>> waiting; // given to isAwaited
    const IObject* fresh = nullptr; // the object whose waiting saves are being told; only compared

    // Objects whose add is unanswered, each with the fields that the add has carried.
    map<IObject*, Reference<IRecordCopy>> pendingAdds;
    struct PendingRemoval {
        Reference<EventListener> done;
        Reference<Turn> turn; // keeps the removal's place
    };
    map<IObject*, PendingRemoval> pendingRemovals; // of objects whose add has yet to be answered
    // What the router has told of unknown ids while adds are unanswered
    struct HeldBack {
        vector<nv::message> messages;
        bool isOvertaken = false; // the list has changed since, so they don't tell where their objects stand
        bool isOver = false;      // the adds have been unanswered for too long, so nothing more is held back
        unsigned timer = noTimer;
    };
    HeldBack heldBack;
    Reference<EventListener> holdListener = bindMember(this, &ObjectMap::onHeldTooLong);
};
