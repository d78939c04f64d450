#include "api/container/handlerpath.h"
#include "api/object/iobject.h"
#include "api/owners/isingleowner.h"
#include "api/routing/handler.h"
#include "api/routing/inturn.h"
#include "api/routing/showerror.h"
#include "base/listeners.h"

namespace {

// What DoitOwner and TerminalOwner have in common.
class SingleOwner : public ISingleOwner {
public:
    explicit SingleOwner(IObject* object) : object(object) { object->setOwner(this); }
    void* cast(unsigned id) override { return id == castId ? static_cast<ISingleOwner*>(this) : nullptr; }

    void addListener(IObject*, EventListener*) override {}
    void removeListener(IObject*, EventListener*) override {}
    void save(IObject* about, EventListener* done) override {
        if (about == object) run(done);
    }
    void refresh(IObject*, unsigned) override {}
    void changed(IObject*) override {}
    IObject* getObject() override { return object; }
    void close() override { disown(object); }

protected:
    Reference<IObject> object;
};

class DoitOwner : public SingleOwner {
public:
    DoitOwner(IObject* object, const unsigned* path, unsigned command)
        : SingleOwner(object), path(path), command(command) {}

    string getObjectType() override { return (path + HandlerPath::command).getTypeKey(); }
    void run(EventListener* done) override;
    void cancel(EventListener* done) override;
    void setTitle(const string& newTitle) override { title = newTitle; }
    void setLabel(const string& question) override { label = question; }
    string getLabel() override { return label; }

private:
    // The listener that waits for one request. `cancel` only clears `done`: the Run stays until its reply
    // comes.
    struct Run : IBase {
        explicit Run(EventListener* done) : done(done) {}
        Reference<EventListener> done;
    };

    void onReply(const nv::message& reply, Run* run);

    const HandlerPath path;
    const unsigned command;
    string title, label;
    vector<Reference<Run>> runs;
};

class TerminalOwner : public SingleOwner {
public:
    TerminalOwner(IObject* object, void (*open)(const nv::message&)) : SingleOwner(object), open(open) {}

    string getObjectType() override { return "term"; }
    void run(EventListener* done) override {
        nv::message parameters;
        object->pack(parameters);
        open(parameters);
        tell(done, createObjectEvent(object, false));
    }
    void cancel(EventListener*) override {}
    void setTitle(const string&) override {}
    void setLabel(const string&) override {}
    string getLabel() override { return {}; }

private:
    void (*open)(const nv::message&);
};

} // namespace

void DoitOwner::run(EventListener* done) {
    const Reference<Run> run = new Run(done);
    runs.push_back(run);
    nv::message request;
    object->pack(request);
    auto onAnswer = [run, self = Reference<DoitOwner>(this)](const nv::message& reply) {
        self->onReply(reply, run);
    };
    requestInTurn(command, path, request, bindReply(onAnswer));
}

void DoitOwner::onReply(const nv::message& reply, Run* run) {
    runs.erase(std::find(runs.begin(), runs.end(), run));
    showError(title.empty() ? "Couldn't perform action" : title, reply);
    tell(run->done, createObjectEvent(object, isError(reply)));
}

void DoitOwner::cancel(EventListener* done) {
    auto run = std::find_if(runs.begin(), runs.end(), [=](auto& other) { return other->done == done; });
    if (run != runs.end()) (*run)->done = nullptr;
}

ISingleOwner* createDoitOwner(IObject* object, const unsigned* path, unsigned command) {
    return new DoitOwner(object, path, command);
}

ISingleOwner* createTerminalOwner(IObject* object, void (*open)(const nv::message&)) {
    return new TerminalOwner(object, open);
}
