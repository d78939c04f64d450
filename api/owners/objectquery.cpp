#include "api/container/mapevent.h"
#include "api/container/objectmap.h"
#include "api/owners/iobjectquery.h"
#include "api/owners/runs.h"
#include "api/routing/showerror.h"

namespace {

class ObjectQuery : public IObjectQuery {
public:
    ObjectQuery(IObject* arguments, IObjectMap* results, IObject* subject, const unsigned* path,
                unsigned maxRows);
    ~ObjectQuery() override;
    void* cast(unsigned id) override { return id == castId ? static_cast<IObjectQuery*>(this) : nullptr; }

    void addListener(IObject* object, EventListener* listener) override {
        if (Listeners* listeners = listenersOf(object)) listeners->add(listener);
    }
    void removeListener(IObject* object, EventListener* listener) override {
        if (Listeners* listeners = listenersOf(object)) listeners->remove(listener);
    }
    void save(IObject*, EventListener*) override {}
    void refresh(IObject* object, unsigned details) override { results->refresh(object, details); }
    string getObjectType() override { return (path + HandlerPath::query).getTypeKey(); }
    void changed(IObject* object) override {
        const Reference<ObjectQuery> self = this; // a listener may release the query
        if (Listeners* listeners = listenersOf(object))
            listeners->tell(createMapEvent(nullptr, IEnumEvent::Changed, noID, false));
    }

    void setRefresh(unsigned milliseconds, unsigned newDetails) override {
        period = milliseconds;
        details = newDetails;
    }
    void setStateListener(EventListener* listener) override { stateListener = listener; }
    void clearStateListener() override { stateListener = nullptr; }
    bool isRunning() override { return running; }
    IObject* getArguments() override { return arguments; }
    IObjectMap* getResultMap() override { return results; }
    IObject* getSubject() override { return subject; }
    void setStartCommand(unsigned command, bool) override { startCommand = command; }
    void setCancelCommand(unsigned command, bool) override { cancelCommand = command; }
    void start(EventListener* done) override;
    void stop() override;
    void addResultListener(EventListener* listener) override { results->addMapListener(listener); }
    void removeResultListener(EventListener* listener) override { results->removeMapListener(listener); }
    void close() override;
    void forgetResults() override;

private:
    Listeners* listenersOf(IObject* object) {
        if (!object) return nullptr;
        return object == subject ? &subjectListeners : object == arguments ? &argumentListeners : nullptr;
    }
    bool isRunning(unsigned run) const { return running && run == runs.getLast(); }
    void setRunning(bool isNowRunning);
    void fetchResults();
    void onStarted(const nv::message& reply, unsigned run, unsigned about, EventListener* done);
    void onRows(const nv::message& reply);
    void dropOldRows();
    void cancel(unsigned cancelledID);

    Reference<IObject> arguments, subject;
    Reference<ObjectMap> results;
    const HandlerPath path;
    const unsigned maxRows;
    unsigned startCommand = noID, cancelCommand = noID;
    unsigned period = 1000, details = 0;
    Listeners subjectListeners, argumentListeners;
    Reference<EventListener> stateListener;
    bool running = false, closed = false;
    unsigned id = noID; // of the current run at the router; until its start is answered, noID
    Runs runs{[this] { stop(); }};
};

} // namespace

ObjectQuery::ObjectQuery(IObject* arguments, IObjectMap* results, IObject* subject, const unsigned* path,
                         unsigned maxRows)
    : arguments(arguments), subject(subject), results(static_cast<ObjectMap*>(results)), path(path),
      maxRows(maxRows) {
    results->setMarked(true);
    this->results->setReplyObserver(bindReply([this](const nv::message& reply) { onRows(reply); }));
    arguments->setOwner(this);
    if (subject) subject->setOwner(this);
}

ObjectQuery::~ObjectQuery() {
    results->setReplyObserver(nullptr);
    results->close();
}

void ObjectQuery::close() {
    const Reference<ObjectQuery> self = this;
    closed = true;
    stateListener = nullptr;
    subjectListeners.clear();
    argumentListeners.clear();
    stop();
    results->close();
    disown(arguments);
    disown(subject);
}

void ObjectQuery::setRunning(bool isNowRunning) {
    if (std::exchange(running, isNowRunning) != isNowRunning)
        tell(stateListener, createRunningEvent(running));
}

void ObjectQuery::start(EventListener* done) {
    const Reference<ObjectQuery> self = this;
    stop();
    const unsigned run = runs.begin();
    forgetResults();
    if (closed) return;
    setRunning(true);
    if (!isRunning(run)) return; // the listener has stopped the query
    nv::message request;
    arguments->pack(request);
    const unsigned about = request.getU32(STD_ID, noID);
    if (startCommand == noID) {
        id = about;
        fetchResults();
        return;
    }
    auto onReply = [self, run, about, done = Reference<EventListener>(done)](const nv::message& reply) {
        self->onStarted(reply, run, about, done);
    };
    const auto isWanted = [self, run] { return self->isRunning(run); };
    runs.sendStart(startCommand, path, request, isWanted, bindReply(onReply));
}

void ObjectQuery::forgetResults() {
    const Reference<ObjectQuery> self = this;
    results->removeAll();
    if (!subject) return;
    subject->setToDefaults();
    changed(subject);
}

void ObjectQuery::fetchResults() {
    results->setParent(STD_ID, id);
    results->setRefresh(period, details);
}

void ObjectQuery::onStarted(const nv::message& reply, unsigned run, unsigned about, EventListener* done) {
    const bool failed = isError(reply);
    if (!isRunning(run)) {
        const unsigned forgotten = reply.getU32(STD_ID, running ? noID : about);
        if (!failed && runs.isForgotten(run, forgotten, id)) cancel(forgotten);
        return;
    }
    if (!failed) id = reply.getU32(STD_ID, about);
    tell(done, createObjectEvent(arguments, failed));
    if (!isRunning(run)) return; // the listener has stopped the query
    if (failed) {
        setRunning(false);
        showError("Couldn't start", reply);
    } else {
        fetchResults();
    }
}

void ObjectQuery::onRows(const nv::message& reply) {
    const Reference<ObjectQuery> self = this;
    const unsigned run = runs.getLast();
    if (isError(reply)) {
        stop();
        return;
    }
    const vector<nv::bytes>& rows = *reply.findMessageArray(STD_OBJS);
    if (subject && !rows.empty()) {
        subject->unpack(nv::message(rows.back()));
        changed(subject);
    }
    if (reply.getBool(STD_FINISHED) && isRunning(run)) stop();
    if (maxRows) dropOldRows();
}

void ObjectQuery::dropOldRows() {
    vector<unsigned> old;
    const unsigned count = results->getRowCount();
    const Reference<IObjectIterator> objects = results->iterate();
    while (old.size() + maxRows < count) {
        IObject* object = objects->next();
        if (!object) break;
        old.push_back(object->getID());
    }
    if (!old.empty()) results->takeOut(old);
}

void ObjectQuery::stop() {
    if (!running) return;
    const Reference<ObjectQuery> self = this;
    const unsigned stoppedID = std::exchange(id, noID);
    results->setRefresh(0, 0);
    results->cancelFetch();
    if (stoppedID != noID) cancel(stoppedID);
    setRunning(false);
}

void ObjectQuery::cancel(unsigned cancelledID) {
    if (cancelCommand == noID) return;
    nv::message request;
    request.setU32(STD_ID, cancelledID);
    getGlobalHandler()->send(cancelCommand, path, request);
    runs.cancelled(cancelledID);
}

IObjectQuery* createObjectQuery(IObject* arguments, IObjectFactory* factory, IObject* subject,
                                const unsigned* path, bool ordered, unsigned maxRows) {
    IObjectMap* results =
        ordered ? createOrderedObjectMap(factory, path, false, false) : createObjectMap(factory, path, false);
    return new ObjectQuery(arguments, results, subject, path, maxRows);
}
