#include "api/container/handlerpath.h"
#include "api/object/iobject.h"
#include "api/owners/isetupmanager.h"
#include "api/routing/handler.h"
#include "api/routing/inturn.h"
#include "base/listeners.h"
#include "wtk/winmgr/provider.h"

namespace {

class SetupStepEvent : public ISetupStepEvent {
public:
    SetupStepEvent(bool close, const string& text) : close(close), text(text) {}
    bool isClose() const override { return close; }
    string getText() const override { return text; }

private:
    bool close;
    string text;
};

class SetupManager : public ISetupManager, public IObjectProvider {
public:
    SetupManager(IObject* object, const unsigned* path);
    ~SetupManager() override { unregisterProvider(getObjectType(), this); }
    void* cast(unsigned id) override { return id == castId ? static_cast<ISetupManager*>(this) : nullptr; }

    void addListener(IObject*, EventListener*) override {} // a setup has nothing to tell them
    void removeListener(IObject*, EventListener*) override {}
    void save(IObject*, EventListener*) override { next(false); }
    void refresh(IObject*, unsigned) override {}
    string getObjectType() override { return (path + HandlerPath::setup).getTypeKey(); }
    void changed(IObject*) override {}

    void addListener(EventListener*) override {}
    void removeListener(EventListener*) override {}
    IObject* getObject() override { return object; }
    unsigned getStep() override { return steps[current].number; }
    string getStepTitle() override { return steps[current].title; }
    bool isFirstStep() override { return current == 0; }
    void restart() override;
    void next(bool unchanged) override;
    void back() override { show(current ? current - 1 : 0); }
    void setStateListener(EventListener* listener) override { stateListener = listener; }
    void clearStateListener(EventListener* listener) override {
        if (stateListener == listener) stateListener = nullptr;
    }
    void close() override;

    void provide(const string&, unsigned, IObjectConsumer* consumer) override { consumer->consume(object); }

private:
    struct Step {
        unsigned number;
        string title;
    };

    void show(unsigned step);
    void report(bool close, const string& text) { tell(stateListener, new SetupStepEvent(close, text)); }
    void onReply(const nv::message& reply);

    Reference<IObject> object;
    const HandlerPath path;
    Reference<EventListener> stateListener;
    vector<Step> steps = {{1, ""}}; // the steps reached so far, in order
    unsigned current = 0;
    unsigned run = 0;   // counts the restarts; replies to requests from before a restart are ignored
    nv::message values; // the values of all steps, as the router has returned them
};

} // namespace

SetupManager::SetupManager(IObject* object, const unsigned* path) : object(object), path(path) {
    object->setOwner(this);
    registerProvider(getObjectType(), this);
}

void SetupManager::close() {
    const Reference<SetupManager> self = this;
    stateListener = nullptr;
    restart();
    unregisterProvider(getObjectType(), this);
    disown(object);
}

void SetupManager::restart() {
    run++;
    values = nv::message();
    steps = {{1, ""}};
    current = 0;
    report(false, "");
}

void SetupManager::show(unsigned step) {
    if (step == current) return;
    current = step;
    report(false, "");
}

void SetupManager::next(bool unchanged) {
    if (unchanged && current + 1 < steps.size()) {
        show(current + 1);
        return;
    }
    nv::message edited = values, request;
    object->pack(edited);
    nv::bytes flat;
    if (!edited.flatten(flat)) {
        report(false, "too long to be sent");
        return;
    }
    request.setMessageBytes(STD_VALUES, flat);
    request.setU32(STD_STEP, getStep());
    auto onAnswer = [self = Reference<SetupManager>(this), asked = run](const nv::message& reply) {
        if (asked == self->run) self->onReply(reply);
    };
    requestInTurn(CMD_SETUP, path, request, bindReply(onAnswer));
}

void SetupManager::onReply(const nv::message& reply) {
    unsigned code;
    string text;
    if (isError(reply, &code, &text)) {
        const bool canGoOn = code == ERROR_WRONGSTEP || isLost(reply);
        report(!canGoOn, text.empty() ? "failed" : text);
        return;
    }
    text = reply.getString(STD_DESCR);
    if (reply.getBool(STD_FINISHED)) {
        restart();
        report(true, text);
        return;
    }
    if (reply.hasField(STD_VALUES)) values.parse(reply.getMessageBytes(STD_VALUES));
    object->unpack(values);
    steps.resize(current + 1);
    steps.push_back({reply.getU32(STD_STEP), text});
    show(current + 1);
}

ISetupManager* createSetupManager(ObjectMaker maker, const unsigned* path) {
    return createSetupManagerFor(static_cast<IObject*>(maker(nv::message())), path);
}

ISetupManager* createSetupManagerFor(IObject* object, const unsigned* path) {
    return new SetupManager(object, path);
}
