#include <optional>

#include "api/container/latestsave.h"
#include "api/container/mapevent.h"
#include "api/container/pathregistry.h"
#include "api/container/policies.h"
#include "api/object/iobject.h"
#include "api/owners/iobjectholder.h"
#include "api/routing/handler.h"
#include "api/routing/inturn.h"
#include "api/routing/showerror.h"
#include "api/routing/silence.h"
#include "wtk/window/events.h"
#include "wtk/window/timer.h"
#include "wtk/winmgr/provider.h"

static PathRegistry<IObjectHolder>& registry() {
    static auto& holders = *new PathRegistry<IObjectHolder>;
    return holders;
}

IObjectHolder* getObjectHolder(const unsigned* path) { return registry().find(path); }

namespace {

class ObjectHolder : public IObjectHolder,
                     public IObjectProvider,
                     public IFetchingOwner,
                     public ITellingOwner,
                     private IHandlerHooks {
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
    bool isAwaited(EventListener* answered) override { return isAwaited(object, answered); }
    void storeFields(nv::message& fields, EventListener* onReply) override;
    bool isCommand() override { return order || hasNothingToTell; }
    bool isFirstAwaited() override {
        return canFetch() && !isCommand() && !hasSettings && !isRefusedForGood();
    }

    bool isTold() override { return hasSettings || (!fetches && !refusal); }
    bool isNew(IObject*) override { return false; }
    bool isAwaited(IObject* about, EventListener* answered) override;
    void giveUpSave(IObject*) override {
        latestSave.giveUp();
        catchUp();
    }

    void provide(const string&, unsigned, IObjectConsumer* consumer) override {
        subscribe();
        consumer->consume(object);
    }

private:
    void onMessage(const nv::message&) override {}
    void onUnexpectedReply(unsigned requestID, const nv::message& reply) override {
        if (handler->isSubscription(requestID)) isSubscriptionRefused = isError(reply);
    }

    bool isRefusedForGood() const { // only "busy" and "timeout" may pass
        unsigned code = ERROR_OK;
        return refusal && isError(*refusal, &code) && code != ERROR_BUSY && code != ERROR_TIMEOUT;
    }
    bool lacksSettings() const { return !order && !hasSettings && refusal; }
    bool isFetching() const { return fetches && GetTickCount() - fetchedAt < longestSilence; }
    bool canFetch() const { return object && getCommand != noID && (keyField == noID || key != noID); }
    bool addKey(nv::message& request);
    void catchUp(); // fetches what the item has missed while it was not followed
    void onFetched(const nv::message& reply, LatestSave::Moment askedAt);
    bool read(const nv::message& state, LatestSave::Moment askedAt);
    bool mustWait() const { return latestSave.isOutdated() || (isFetching() && lacksSettings()); }
    void send(unsigned command, nv::message& save, EventListener* onReply);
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
    bool order = false;
    bool fetches = false;                     // the last fetch is unanswered
    unsigned fetchedAt = 0;                   // when it was sent
    bool isLeft = false;                      // the last listener has gone
    vector<Reference<EventListener>> waiting; // listeners given to isAwaited; told when a fetch is answered
    bool hasSettings = false;           // the object holds what the router has told, and not just defaults
    std::optional<nv::message> refusal; // the error reply, if the last fetch was refused
    bool hasNothingToTell = false;      // says the router
    bool isSubscriptionRefused = false;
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
    for (auto& listener : std::exchange(waiting, {}))
        tell(listener, createMessageEvent(makeError(ERROR_FAILED)));
}

void ObjectHolder::addListener(IObject* about, EventListener* listener) {
    if (about != object) return;
    const bool isFirst = listeners.empty();
    listeners.add(listener);
    if (isFirst) schedule();
    const bool wasPaused = isFirst && period; // the item isn't polled while nobody listens
    const bool isBack = // from a time in which nothing told of changes; a fetch from before tells too little
        std::exchange(isLeft, false) && (period || isSubscriptionRefused);
    if (!subscription || (isFetching() && !isBack)) return;
    if (std::exchange(isSubscriptionRefused, false) && handler->unsubscribe(subscription, path))
        handler->subscribe(subscription, path);
    else if (!wasPaused && (order || !refusal) && !fetches)
        return;
    catchUp();
}

void ObjectHolder::removeListener(IObject* about, EventListener* listener) {
    if (about != object) return;
    listeners.remove(listener);
    if (!listeners.empty()) return;
    removeTimerByID(timer);
    isLeft = true;
}

void ObjectHolder::setRefresh(unsigned milliseconds, unsigned details) {
    period = milliseconds;
    periodDetails = details;
    schedule();
}

// When the router has refused to tell its settings, their form waits for them, so they are soon asked for
// again. An item that is not polled also asks again when the router has refused to tell what the item may
// have missed: nothing else would bring that change, and the next save would take it back.
void ObjectHolder::schedule() {
    constexpr unsigned pauseAfterRefusal = 1000;
    removeTimerByID(timer);
    const bool asksAgain = refusal && (isFirstAwaited() || (!period && mustWait()));
    const unsigned pause = asksAgain ? pauseAfterRefusal : period;
    if (object && pause && !listeners.empty()) timer = addTimer(pause, timerListener, nullptr, false);
}

void ObjectHolder::onTimer(IEvent*) {
    schedule();
    if (!isFetching()) fetch(periodDetails ? periodDetails | standardDetails : 0);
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
    if (!canFetch()) return;
    nv::message request;
    addKey(request);
    fetches = true;
    fetchedAt = GetTickCount();
    if (details) request.setU32(STD_DETAILS, details);
    auto onReply = [this, askedAt = LatestSave::now()](const nv::message& reply) {
        onFetched(reply, askedAt);
    };
    latestSave.takeDueFetch(); // this fetch also serves as the make-up fetch, if that is due
    handler->request(getCommand, path, request, bindReply(onReply), 0);
}

void ObjectHolder::catchUp() {
    latestSave.loseSight();
    fetch(0);
}

void ObjectHolder::onFetched(const nv::message& reply, LatestSave::Moment askedAt) {
    const Reference<ObjectHolder> self = this; // a listener may release the holder
    fetches = false;
    unsigned code;
    const bool failed = isError(reply, &code);
    // ERROR_NOTIMP counts as no refusal: such an item can never be fetched, but may still be saved.
    hasNothingToTell = failed && code == ERROR_NOTIMP;
    const bool isRefused = failed && !hasNothingToTell;
    if (isRefused && hasSettings)
        latestSave.fetchFailed();
    else if (failed)
        latestSave.settle(askedAt); // there is nothing yet that could be outdated
    if (failed || (object && read(reply, askedAt))) refusal = isRefused ? std::optional(reply) : std::nullopt;
    if (failed && !hasSettings && object) changed(object); // its form may be editable now
    if (!period || isFirstAwaited()) schedule();
    if (!isRefused && mustWait()) return; // the reply was passed over, and another fetch is on its way
    const vector<Reference<EventListener>> told = std::exchange(waiting, {});
    for (auto& listener : told) tell(listener, createMessageEvent(isRefused ? reply : nv::message()));
    if (isRefused && !told.empty()) catchUp(); // so that the form shows the settings before the next try
}

// False if the values were passed over.
bool ObjectHolder::read(const nv::message& state, LatestSave::Moment askedAt) {
    const bool isTaken = latestSave.takeNews(object, state, askedAt);
    if (isTaken) {
        hasSettings = true;
        changed(object);
    }
    if (latestSave.takeDueFetch()) fetch(0);
    return isTaken;
}

bool ObjectHolder::isAwaited(IObject* about, EventListener* answered) {
    if (about != object || order || !canFetch()) return false;
    latestSave.followHistory();
    if (!isFetching()) latestSave.fetchFailed();
    if (latestSave.takeDueFetch()) fetch(0);
    if (mustWait()) waiting.push_back(answered);
    return mustWait();
}

void ObjectHolder::onNotified(const nv::message& notification) {
    for (auto& flat : *notification.findMessageArray(STD_OBJS)) {
        const nv::message state(flat);
        if (state.getU32(STD_ID, noID) != noID) continue;
        read(state, LatestSave::now());
        return;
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
    const auto onReply = [self = Reference<ObjectHolder>(this), stored = object,
                          done = Reference<EventListener>(done)](const nv::message& reply) {
        self->onStored(reply, stored, done);
    };
    const Reference<EventListener> answered = bindReply(onReply);
    // A save carries all fields, and the object holds only their defaults, which would overwrite the router's
    // settings. So it fails as the fetch has.
    if (lacksSettings()) return tell(answered, createMessageEvent(*refusal));
    object->pack(request);
    send(setCommand, request, answered);
}

void ObjectHolder::send(unsigned command, nv::message& save, EventListener* onReply) {
    if (!object) return;
    auto answered = [self = Reference<ObjectHolder>(this), onReply = Reference<EventListener>(onReply),
                     sentAt = latestSave.sent()](IEvent* reply) {
        self->latestSave.answered(sentAt);
        tell(onReply, reply);
        if (self->latestSave.takeDueFetch()) self->fetch(0);
    };
    handler->request(command, path, save, bindFunction(answered), 0);
}

void ObjectHolder::storeFields(nv::message& fields, EventListener* onReply) {
    const auto sendNow = [self = Reference<ObjectHolder>(this), fields](EventListener* answered) {
        nv::message sent = fields;
        self->send(CMD_SET, sent, answered);
    };
    sendInTurn(Deed::change, sendNow, onReply);
}

void ObjectHolder::onStored(const nv::message& reply, IObject* stored, EventListener* done) {
    const bool failed = isError(reply);
    if (failed) {
        fetch(0); // it brings the router's values back
        showError("Couldn't change " + getToldName(stored), reply);
    }
    tell(done, createObjectEvent(stored, failed));
    if (!failed) changed(stored);
}

IObjectHolder* createObjectHolder(IObject* object, const unsigned* path) {
    return new ObjectHolder(object, path);
}
