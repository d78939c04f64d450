#pragma once

#include "api/container/handlerpath.h"
#include "api/container/ifilterpredicate.h"
#include "api/container/iobjectmap.h"
#include "api/container/irowsource.h"
#include "api/container/latestsave.h"
#include "api/container/policies.h"
#include "api/object/iobject.h"
#include "api/routing/handler.h"
#include "api/routing/refusals.h"
#include "base/ienum.h"
#include "base/map.h"
#include "wtk/window/timer.h"
#include "wtk/winmgr/provider.h"

// The live map of one path (iobjectmap.h), which is also a table's rows, a field's choices, and the provider
// of its objects. Its parts: objectmap.cpp its content, its listeners and when it fetches; mapfetch.cpp how
// it fetches and follows notifications; maprequests.cpp what it asks of the router for one object.
//
// A refused fetch empties the list, but says nothing about its objects: they are set aside with their ids, so
// that their windows go on working, until a fetch brings them back or shows that they are gone.
//
// What the router tells of an object reaches it only through `admits`, which keeps the rule of latestsave.h.
//
// Listeners, message boxes and replies can do anything while the map works, even drop it: whatever calls one
// of them holds the map first, and trusts nothing that it had found before.
class ObjectMap : public IObjectMap,
                  public IRowSource,
                  public IEnum,
                  public IEventSource,
                  public IObjectProvider {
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

    // IEnum, IEventSource: whoever only shows names doesn't make the map poll
    void values(vector<unsigned>& ids) override { collectIDs(ids); }
    bool name(unsigned id, string* out) override;
    bool offers(unsigned id) override { return find(id); }
    string tooltip(unsigned id) override;
    unsigned attrs(unsigned id) override;
    IEventSource* getEventSource() override { return this; }
    void addListener(EventListener* listener) override { enter(listener, nullptr, false); }
    void removeListener(EventListener* listener) override { leave(listener, nullptr); }

    void provide(const string& subtype, unsigned id, IObjectConsumer* consumer) override;

    // For the query that owns the map: it hears every reply to a fetch after the map has read it.
    void setReplyObserver(EventListener* listener) { replyObserver = listener; }
    void cancelFetch();
    void takeOut(const vector<unsigned>& ids);

protected:
    // What the router is asked for, in the order of the policies.
    enum Request { fetchAll, fetchOne, change, addNew, removeOne, moveOne };
    CommandPolicies::Command& command(Request request) { return policies->commands[request]; }

    static constexpr auto Added = IEnumEvent::Added, Changed = IEnumEvent::Changed,
                          Removed = IEnumEvent::Removed, Moved = IEnumEvent::Moved,
                          Settled = IEnumEvent::Settled, Failed = IEnumEvent::Failed;

    // To everybody who listens to the object or to the whole map; Moved and Settled only to the latter,
    // and the change of an object that has an id but no row only to the former.
    void announce(IEnumEvent::EventType type, IObject* object, bool more = false);

    nv::message makeRequest(unsigned details = 0); // with what every request begins with
    // The step gets the reply, the object, who waits for it, and whatever else it is to know.
    template<class Map, class... More>
    void send(Request request, nv::message& message, IObject* object, EventListener* done,
              void (Map::*step)(const nv::message&, IObject*, EventListener*, More...),
              std::type_identity_t<More>... more) {
        const bool changes = request != fetchOne;
        unanswered += changes;
        auto onReply = [=, self = Reference<ObjectMap>(this), object = Reference<IObject>(object),
                        done = Reference<EventListener>(done)](const nv::message& reply) {
            self->unanswered -= changes;
            (static_cast<Map*>(self.get())->*step)(reply, object, done, more...);
        };
        EventListener* const listener = bindReply(onReply);
        sendRequest(request, message, changes ? CommandOnRows::join(listener) : listener);
    }
    void onFailed(const char* whatFailed, const nv::message& reply, IObject* object, EventListener* done);

    virtual void writeObject(nv::message& message, IObject* object) { object->pack(message); }
    virtual bool applyNotified(const nv::message& message); // false when it makes no object

private:
    struct Registration {
        Reference<EventListener> listener;
        Reference<IObject> object; // null: the whole map
        bool polls, watches;

        bool operator==(const Registration& other) const {
            return listener == other.listener && object == other.object;
        }
    };
    struct Watched {
        Reference<IObject> object;
        unsigned watchers = 0;
        bool isAsked = false; // the router has yet to answer
    };

    // Content
    bool isListed(IObject* object) { return find(object->getID()) == object; }
    IObject* findKnown(unsigned id); // in the list, or set aside
    void endID(IObject* object);
    void drop(IObject* object, bool more = false); // out of the map; the listeners are told, and its id ends
    void insertNew(unsigned id, IObject* object);
    vector<Reference<IObject>> takeAll(); // and nobody is told

    // Listening and polling
    void deliver(IEnumEvent::EventType type, IObject* object, bool more, bool toWholeMap);
    void enter(EventListener* listener, IObject* object, bool isStrong);
    void leave(EventListener* listener, IObject* object);
    void connect();
    void startPolling();
    void stopPolling();
    void schedulePoll();
    void onPoll(IEvent*);
    void onWatch(IEvent* = nullptr);

    // Fetching
    void fetchSoon(); // as soon as no fetch is under way and the pause is over
    void onPauseEnd(IEvent*);
    void retry();
    void fetchPage(nv::message& request);
    void onPage(const nv::message& reply);
    bool readPage(const nv::message& reply);
    void findEndOfPages();
    void finishFetch();
    void failFetch(unsigned code, const string& text);
    Reference<IObject> read(const nv::message& message, unsigned id, bool isCurrent);
    void onNotified(const nv::message& notification);
    void apply(const nv::message& message);
    void applyToKnown(const nv::message& message);
    bool passes(IObject* object);

    // Requests for one object
    void sendRequest(Request request, nv::message& message, EventListener* onReply, unsigned timeout = 0);
    void noteForAdds(const nv::message& message);
    vector<nv::message> takeNotes(unsigned id);
    void onAdded(const nv::message& reply, IObject* object, EventListener* done, unsigned recountsBefore);
    void adopt(unsigned id, IObject* object, vector<nv::message>& notes);
    void onSaved(const nv::message& reply, IObject* object, EventListener* done, unsigned id);
    void onRemoved(const nv::message& reply, IObject* object, EventListener* done, unsigned recountsBefore);
    void fetchObject(IObject* object, unsigned details, bool makesUp); // for what was passed over
    void onRefreshed(const nv::message& reply, IObject* object, EventListener* done,
                     LatestSave::Moment askedAt, bool makesUp);
    void onProvided(const nv::message& reply, unsigned id, IObjectConsumer* consumer,
                    LatestSave::Moment askedAt);

    // The router's word and the user's saves
    LatestSave* findSave(unsigned id); // null: the object was never saved
    bool admits(unsigned id, LatestSave::Moment askedAt = LatestSave::now());
    bool fetchPassedOver(unsigned id); // false: no fetch is due

    const HandlerPath path;
    HandlerPath target = path; // with the parent's number, where that belongs to the path
    // Null once the map is closed, unless windows save what they still show
    Reference<IHandler> handler = createHandler(nullptr);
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

    unsigned pollPeriod = 0, pollDetails = 0;
    unsigned pollers = 0; // how many registrations make it poll
    bool isPolling = false;
    unsigned pollTimer = noTimer, watchTimer = noTimer;
    Reference<EventListener> pollListener = bindMember(this, &ObjectMap::onPoll);
    Reference<EventListener> watchListener = bindMember(this, &ObjectMap::onWatch);
    map<IObject*, Watched> watched;

    Reference<EventListener> fetchListener; // of the fetch that is under way
    Reference<EventListener> replyObserver;
    unsigned fetchDetails = 0;
    LatestSave::Moment fetchAskedAt = 0;
    bool isRestarted = false;   // the router had forgotten the fetch before this one
    set<unsigned> unconfirmed;  // objects that the fetch has not brought yet
    unsigned previousID = noID; // the last object that it has brought
    unsigned total = noID;      // how many objects the router has; noID: it didn't say
    unsigned recounts = 0;      // how many notifications have told the total without telling what has changed
    string status;              // why the last fetch failed
    bool isRefused = false;     // for another reason than the limit
    bool isFetchDue = false;
    unsigned pauseTimer = noTimer; // after a refusal the map fetches nothing of its own accord
    Reference<EventListener> pauseListener = bindMember(this, &ObjectMap::onPauseEnd);
    vector<Reference<IRouterPredicate>> filters;
    vector<nv::bytes> filterMessages;

    unsigned unanswered = 0; // requests that change something; each holds the map until its answer
    map<unsigned, LatestSave> saves;                             // by id
    map<IObject*, vector<Reference<EventListener>>> pendingAdds; // and who asked to save the object meanwhile
    map<IObject*, Reference<EventListener>> pendingRemovals; // of such objects, and who is to hear of them
    // What the router has told about new ids while adds wait for their answers: one of them may be theirs
    map<unsigned, vector<nv::message>> notesForAdds;
};
