#include <optional>

#include "api/container/latestsave.h"
#include "api/container/mapevent.h"
#include "api/container/pathregistry.h"
#include "api/container/policies.h"
#include "api/object/iobject.h"
#include "api/owners/iobjectholder.h"
#include "api/routing/handler.h"
#include "api/routing/showerror.h"
#include "wtk/window/events.h"
#include "wtk/window/timer.h"
#include "wtk/winmgr/provider.h"

static PathRegistry<IObjectHolder>& registry() {
    static auto& holders = *new PathRegistry<IObjectHolder>;
    return holders;
}

IObjectHolder* getObjectHolder(const unsigned* path) { return registry().find(path); }

namespace {

class ObjectHolder : public IObjectHolder, public IObjectProvider, private IHandlerHooks {
public:
    ObjectHolder(IObject* object, const unsigned* path);
    ~ObjectHolder() override { ObjectHolder::close(); }
    void* cast(unsigned id) override { return id == castId ? static_cast<IObjectHolder*>(this) : nullptr; }
    void close() override;

    void addListener(IObject* about, EventListener* listener) override;
    void removeListener(IObject* about, EventListener* listener) override;
    void save(IObject* about, EventListener* done) override {
        if (about == object) store(done);
    }
    void refresh(IObject* about, unsigned details) override {
        if (about == object) fetch(details);
    }
    bool hasPolicies() override { return policies->isLoaded(); }
    bool isSetPermitted() override { return setCommand.permitted; }
    string getObjectType() override { return (path + HandlerPath::holder).getTypeKey(); }
    void changed(IObject* about) override {
        const Reference<ObjectHolder> self = this; // a listener may release the holder
        if (about == object) listeners.tell(createMapEvent(nullptr, IEnumEvent::Changed, noID, false));
    }

    void setKey(unsigned field, unsigned value) override {
        keyField = field;
        key = value;
    }
    unsigned getKey() override { return key; }
    void setRefresh(unsigned milliseconds, unsigned details) override;
    IObject* getObject() override { return object; }
    void setGetCommand(unsigned command, bool allowed) override { getCommand.set(command, allowed); }
    void setSetCommand(unsigned command, bool allowed) override { setCommand.set(command, allowed); }
    void addPolicyListener(EventListener* listener) override { policies->listeners.add(listener); }
    void removePolicyListener(EventListener* listener) override { policies->listeners.remove(listener); }
    bool canGet() override { return getCommand.allowed; }
    bool canSet() override { return setCommand.allowed; }

    bool subscribe() override;
    bool unsubscribe() override;
    void fetch(unsigned details) override;
    void store(EventListener* done) override;
    void setOrder(bool newOrder) override { order = newOrder; }
    bool isOrder() override { return order; }
    bool isAwaited(EventListener* answered) override {
        const bool awaited = isStale || (isFetching && lacksSettings());
        if (awaited) waiting.push_back(answered);
        return awaited;
    }
    void storeFields(nv::message& fields, EventListener* onReply) override {
        hasStoredFields = true;
        send(CMD_SET, fields, onReply);
    }

    void provide(const string&, unsigned, IObjectConsumer* consumer) override {
        subscribe();
        consumer->consume(object);
    }

private:
    void onMessage(const nv::message&) override {}
    // This must be the reply to the subscription: all other requests of the holder have a listener.
    void onUnexpectedReply(unsigned, const nv::message& reply) override {
        isSubscriptionRefused = isError(reply);
    }

    bool lacksSettings() const { return !order && !isTold && refusal; }
    bool mayHaveMissedChanges() const { return !order && (refusal || isSubscriptionRefused); }
    bool addKey(nv::message& request);
    void catchUp();
    void onFetched(const nv::message& reply, LatestSave::Moment askedAt);
    void read(const nv::message& state, LatestSave::Moment askedAt);
    void send(unsigned command, nv::message& save, EventListener* onReply);
    void refuseStore(EventListener* done);
    void onStored(const nv::message& reply, IObject* stored, EventListener* done);
    void onNotified(const nv::message& notification);
    void schedule();
    void onTimer(IEvent*);

    Reference<IObject> object; // null once the holder is closed
    const HandlerPath path;
    Reference<IHandler> handler = createHandler(this);
    Reference<CommandPolicies> policies = new CommandPolicies;
    CommandPolicies::Command& getCommand = policies->commands[1];
    CommandPolicies::Command& setCommand = policies->commands[2];
    Listeners listeners;
    Reference<EventListener> subscription;

    unsigned keyField = noID, key = noID;
    unsigned period = 0, periodDetails = 0;
    unsigned timer = noTimer;
    Reference<EventListener> timerListener = bindMember(this, &ObjectHolder::onTimer);
    bool isFetching = false, order = false;
    bool isStale = false;                     // a save has to wait for the fetch that is on its way
    vector<Reference<EventListener>> waiting; // listeners given to isAwaited; told when a fetch is answered
    bool isTold = false;                // the object holds what the router has told, and not just defaults
    std::optional<nv::message> refusal; // the error reply, if the last fetch was refused
    bool isSubscriptionRefused = false;
    bool hasStoredFields = false; // storeFields has been used
    LatestSave latestSave; // while a save is unanswered, even a closed holder and its handler stay alive
};

} // namespace

ObjectHolder::ObjectHolder(IObject* object, const unsigned* path) : object(object), path(path) {
    getCommand.set(CMD_GET, true);
    setCommand.set(CMD_SET, true);
    object->setOwner(this);
    object->setID(noID);
    registerProvider(getObjectType(), this);
    registry().add(this, this->path);
}

void ObjectHolder::close() {
    if (!object) return;
    const Reference<IHandler> closing = handler; // kept to the end: its open requests die with it
    const Reference<IObject> released = object;
    removeTimerByID(timer);
    unsubscribe();
    if (!latestSave.isUnanswered()) std::exchange(handler, nullptr)->close();
    object = nullptr;
    unregisterProvider(getObjectType(), this);
    registry().remove(this, path);
    disown(released);
    waiting.clear();
}

void ObjectHolder::addListener(IObject* about, EventListener* listener) {
    if (about != object) return;
    const bool isFirst = listeners.empty();
    listeners.add(listener);
    if (isFirst) schedule();
    const bool wasPaused = isFirst && period; // the item isn't polled while nobody listens
    if (subscription && !isFetching && (wasPaused || mayHaveMissedChanges())) catchUp();
}

void ObjectHolder::removeListener(IObject* about, EventListener* listener) {
    if (about != object) return;
    listeners.remove(listener);
    if (listeners.empty()) removeTimerByID(timer);
}

void ObjectHolder::setRefresh(unsigned milliseconds, unsigned details) {
    period = milliseconds;
    periodDetails = details;
    schedule();
}

// An item that is not polled asks again when the router has refused what was to make up for a notification:
// nothing else would bring that change, and the next save would take it back.
void ObjectHolder::schedule() {
    constexpr unsigned pauseAfterRefusal = 1000;
    removeTimerByID(timer);
    const unsigned pause = period ? period : refusal && latestSave.awaitsFetch() ? pauseAfterRefusal : 0;
    if (object && pause && !listeners.empty()) timer = addTimer(pause, timerListener, nullptr, false);
}

void ObjectHolder::onTimer(IEvent*) {
    schedule();
    if (!isFetching) fetch(periodDetails ? periodDetails | standardDetails : 0);
}

bool ObjectHolder::subscribe() {
    if (!object || subscription) return false;
    subscription = bindReply([this](const nv::message& notification) { onNotified(notification); });
    if (!period && !handler->subscribe(subscription, path)) return false;
    policies->load(path);
    catchUp();
    return true;
}

bool ObjectHolder::unsubscribe() {
    if (!subscription) return false;
    const Reference<EventListener> ended = std::exchange(subscription, nullptr);
    return handler->unsubscribe(ended, path) || period;
}

bool ObjectHolder::addKey(nv::message& request) {
    if (keyField != noID) request.setU32(keyField, key);
    return keyField == noID || key != noID;
}

void ObjectHolder::fetch(unsigned details) {
    nv::message request;
    if (!object || getCommand == noID || !addKey(request)) return;
    isFetching = true;
    if (details) request.setU32(STD_DETAILS, details);
    auto onReply = [this, askedAt = LatestSave::now()](const nv::message& reply) {
        onFetched(reply, askedAt);
    };
    latestSave.takeDueFetch(); // this fetch also serves as the make-up fetch, if that is due
    handler->request(getCommand, path, request, bindReply(onReply), 0);
}

void ObjectHolder::catchUp() {
    fetch(0);
    isStale = isFetching;
}

void ObjectHolder::onFetched(const nv::message& reply, LatestSave::Moment askedAt) {
    const Reference<ObjectHolder> self = this; // a listener may release the holder
    isFetching = false;
    unsigned code;
    const bool failed = isError(reply, &code);
    if (failed || latestSave.admits(askedAt)) { // a reply that is passed over brings no settings
        isStale = false;
        // ERROR_NOTIMP counts as no refusal: such an item can never be fetched, but may still be saved.
        refusal = failed && code != ERROR_NOTIMP ? std::optional(reply) : std::nullopt;
    }
    if (object && !failed) read(reply, askedAt);
    if (!period) schedule();
    for (EventListener* listener : std::exchange(waiting, {})) tell(listener, createEvent());
}

void ObjectHolder::read(const nv::message& state, LatestSave::Moment askedAt) {
    if (latestSave.admits(askedAt)) {
        isTold = true;
        object->unpack(state);
        changed(object);
    } else if (latestSave.takeDueFetch()) {
        fetch(0);
    }
}

void ObjectHolder::onNotified(const nv::message& notification) {
    for (auto& flat : *notification.findMessageArray(STD_OBJS)) {
        const nv::message state(flat);
        if (state.getU32(STD_ID, noID) == noID) return read(state, LatestSave::now());
    }
    fetch(0);
}

void ObjectHolder::store(EventListener* done) {
    if (!object) return;
    if (!canSet()) { // an item that can't be set reports success without sending
        tell(done, createObjectEvent(object, false));
        return;
    }
    nv::message request;
    if (!addKey(request)) {
        tell(done, createObjectEvent(object, true));
        return;
    }
    if (lacksSettings()) return refuseStore(done);
    object->pack(request);
    auto onReply = [this, stored = object, done = Reference<EventListener>(done)](const nv::message& reply) {
        onStored(reply, stored, done);
    };
    send(setCommand, request, bindReply(onReply));
}

// Fails a save with the error of the refused fetch. A save carries all fields, and the object holds only
// their defaults, which would overwrite the router's settings.
void ObjectHolder::refuseStore(EventListener* done) {
    const Reference<ObjectHolder> self = this; // the error box or `done` may release the holder
    onStored(nv::message(*refusal), Reference<IObject>(object), Reference<EventListener>(done));
}

void ObjectHolder::send(unsigned command, nv::message& save, EventListener* onReply) {
    auto answered = [self = Reference<ObjectHolder>(this),
                     onReply = Reference<EventListener>(onReply)](IEvent* reply) {
        self->latestSave.answered();
        tell(onReply, reply);
        if (self->latestSave.takeDueFetch()) self->fetch(0);
    };
    if (!object) return;
    latestSave.sent();
    handler->request(command, path, save, bindFunction(answered), 0);
}

void ObjectHolder::onStored(const nv::message& reply, IObject* stored, EventListener* done) {
    const bool failed = isError(reply);
    if (failed) {
        // The fetch brings the router's values back. Undoing the save also undoes what storeFields has set
        // meanwhile, so after storeFields the next save must wait for this fetch.
        hasStoredFields ? catchUp() : fetch(0);
        showError("Couldn't change " + stored->getName(), reply);
    }
    tell(done, createObjectEvent(stored, failed));
    if (!failed) changed(stored);
}

IObjectHolder* createObjectHolder(IObject* object, const unsigned* path) {
    return new ObjectHolder(object, path);
}
