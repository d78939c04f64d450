#include "api/container/handlerpath.h"
#include "api/container/mapevent.h"
#include "api/container/policies.h"
#include "api/object/iobject.h"
#include "api/owners/iobjectaction.h"
#include "api/owners/runs.h"
#include "api/routing/handler.h"
#include "api/routing/showerror.h"
#include "api/routing/silence.h"
#include "wtk/window/timer.h"

namespace {

class ObjectAction : public IObjectAction {
public:
    ObjectAction(IObject* arguments, IObject* result, const unsigned* path);
    ~ObjectAction() override { cancel(); }
    void* cast(unsigned id) override { return id == castId ? static_cast<IObjectAction*>(this) : nullptr; }

    void addListener(IObject* about, EventListener* listener) override {
        if (about == result) addListener(listener);
    }
    void removeListener(IObject* about, EventListener* listener) override {
        if (about == result) removeListener(listener);
    }
    void save(IObject* about, EventListener* done) override {
        if (about == arguments) start(done);
    }
    void refresh(IObject*, unsigned) override {}
    string getObjectType() override { return (path + HandlerPath::action).getTypeKey(); }
    void changed(IObject* about) override {
        const Reference<ObjectAction> self = this; // a listener may release the action
        if (about == result) listeners.tell(createMapEvent(nullptr, IEnumEvent::Changed, noID, false));
    }

    void fetchPolicies() override { policies->load(path); }
    void setPollPeriod(unsigned milliseconds) override { pollPeriod = milliseconds; }
    void setStateListener(EventListener* listener) override { stateListener = listener; }
    void clearStateListener() override { stateListener = nullptr; }
    IObject* getArguments() override { return arguments; }
    IObject* getObject() override { return result; }
    void setStartCommand(unsigned command, bool allowed) override { startCommand.set(command, allowed); }
    void setPollCommand(unsigned command, bool allowed) override { pollCommand.set(command, allowed); }
    void setCancelCommand(unsigned command, bool allowed) override { cancelCommand.set(command, allowed); }
    void setObjectID(unsigned id) override { objectID = id; }
    void start(EventListener* done) override;
    void stop(EventListener* done) override;
    void addListener(EventListener* listener) override { listeners.add(listener); }
    void removeListener(EventListener* listener) override { listeners.remove(listener); }
    void close() override;

private:
    bool isRunning(unsigned run) const { return running && run == runs.getLast(); }
    void setRunning(bool isNowRunning);
    void onStarted(const nv::message& reply, unsigned run, unsigned about, EventListener* done);
    void poll();
    void onPolled(const nv::message& reply);
    void cancel();
    void sendCancel(unsigned cancelledID);
    nv::message aboutRun(unsigned runID);

    Reference<IObject> arguments, result;
    const HandlerPath path;
    Reference<CommandPolicies> policies = new CommandPolicies;
    CommandPolicies::Command& startCommand = policies->commands[0];
    CommandPolicies::Command& pollCommand = policies->commands[1];
    CommandPolicies::Command& cancelCommand = policies->commands[2];
    unsigned pollPeriod = 1000;
    unsigned objectID = noID;
    // Of the run at the router. Until the start is answered, it is the id of what the run is about. A start
    // that is about no object sends the last run's id.
    unsigned id = noID;
    bool isStarted = false; // the start is answered
    Listeners listeners;
    Reference<EventListener> stateListener;
    // These two may hold a bare `this`: `cancel` withdraws both, at the latest in the destructor.
    Reference<EventListener> pollListener = bindReply([this](const nv::message& reply) { onPolled(reply); });
    Reference<EventListener> timerListener = bindFunction([this](IEvent*) { poll(); });
    bool running = false, closed = false;
    Runs runs{[this] { running ? stop(nullptr) : void(); }};
};

} // namespace

ObjectAction::ObjectAction(IObject* arguments, IObject* result, const unsigned* path)
    : arguments(arguments), result(result), path(path) {
    startCommand.set(CMD_START, true);
    pollCommand.set(CMD_POLL, true);
    cancelCommand.set(CMD_CANCEL, true);
    arguments->setOwner(this);
    result->setOwner(this);
}

void ObjectAction::close() {
    const Reference<ObjectAction> self = this;
    closed = true;
    stateListener = nullptr;
    listeners.clear();
    stop(nullptr);
    disown(arguments);
    disown(result);
}

void ObjectAction::setRunning(bool isNowRunning) {
    if (std::exchange(running, isNowRunning) != isNowRunning)
        tell(stateListener, createRunningEvent(running));
    changed(result);
}

nv::message ObjectAction::aboutRun(unsigned runID) {
    nv::message message;
    if (runID != noID) message.setU32(STD_ID, runID);
    return message;
}

void ObjectAction::start(EventListener* done) {
    const Reference<ObjectAction> self = this;
    stop(nullptr);
    if (closed) return;
    const unsigned run = runs.begin();
    setRunning(true);
    if (!isRunning(run)) return; // a listener has stopped the action
    nv::message request;
    arguments->pack(request);
    id = objectID != noID ? objectID : request.getU32(STD_ID, id);
    if (id != noID) request.setU32(STD_ID, id);
    isStarted = false;
    auto onReply = [self, run, about = id, done = Reference<EventListener>(done)](const nv::message& reply) {
        self->onStarted(reply, run, about, done);
    };
    const auto isWanted = [self, run] { return self->isRunning(run); };
    runs.sendStart(startCommand, path, request, isWanted, bindReply(onReply));
}

void ObjectAction::onStarted(const nv::message& reply, unsigned run, unsigned about, EventListener* done) {
    const bool failed = isError(reply);
    if (!isRunning(run)) {
        const unsigned forgotten = reply.getU32(STD_ID, running ? noID : about);
        if (!failed && runs.isForgotten(run, forgotten, running && isStarted ? id : noID))
            sendCancel(forgotten);
        return;
    }
    isStarted = !failed;
    if (!failed) id = reply.getU32(STD_ID, id);
    tell(done, createObjectEvent(arguments, failed));
    if (failed) showError("Couldn't start", reply);
    if (!isRunning(run)) return; // stopped meanwhile
    if (failed)
        setRunning(false);
    else
        poll();
}

void ObjectAction::poll() {
    nv::message request = aboutRun(id);
    getGlobalHandler()->request(pollCommand, path, request, pollListener, longestSilence);
}

void ObjectAction::onPolled(const nv::message& reply) {
    if (isLost(reply)) return poll();
    const Reference<ObjectAction> self = this;
    const unsigned run = runs.getLast();
    const bool failed = isError(reply);
    if (failed) {
        showError("Couldn't continue", reply);
    } else {
        result->unpack(reply);
        changed(result);
    }
    if (!isRunning(run)) return; // stopped meanwhile
    if (failed || reply.getBool(STD_FINISHED))
        stop(nullptr);
    else
        addTimer(pollPeriod, timerListener, nullptr, false);
}

void ObjectAction::stop(EventListener* done) {
    const Reference<ObjectAction> self = this;
    cancel();
    setRunning(false);
    tell(done, createObjectEvent(arguments, false));
}

// A run whose start is unanswered is cancelled when the answer has brought its id.
void ObjectAction::cancel() {
    if (!running) return;
    if (isStarted || id == noID) sendCancel(id);
    getGlobalHandler()->cancel(pollListener);
    removeTimer(timerListener, nullptr);
}

void ObjectAction::sendCancel(unsigned cancelledID) {
    nv::message request = aboutRun(cancelledID);
    getGlobalHandler()->send(cancelCommand, path, request);
    runs.cancelled(cancelledID);
}

IObjectAction* createObjectAction(IObject* arguments, IObject* result, const unsigned* path) {
    return new ObjectAction(arguments, result, path);
}
