#include "api/container/igenericmap.h"
#include "api/container/mapevent.h"
#include "api/object/iobject.h"

namespace {

class ObjectEvent : public IObjectEvent {
public:
    ObjectEvent(IObject* object, bool failed) : object(object), failed(failed) {}
    IObject* getObject() const override { return object; }
    bool isFailed() const override { return failed; }

private:
    Reference<IObject> object;
    bool failed;
};

class RunningEvent : public IRunningEvent {
public:
    explicit RunningEvent(bool running) : running(running) {}
    bool isRunning() const override { return running; }

private:
    bool running;
};

class MapEvent : public IMapEvent {
public:
    MapEvent(IGenericMap* source, EventType type, unsigned value, bool more)
        : source(source), type(type), value(value), more(more) {}
    EventType getType() const override { return type; }
    unsigned getValue() const override { return value; }
    bool isMore() const override { return more; }
    IGenericMap* getSource() const override { return source; }

private:
    Reference<IGenericMap> source;
    EventType type;
    unsigned value;
    bool more;
};

} // namespace

IObjectEvent* createObjectEvent(IObject* object, bool failed) { return new ObjectEvent(object, failed); }
IRunningEvent* createRunningEvent(bool running) { return new RunningEvent(running); }
IMapEvent* createMapEvent(IGenericMap* source, unsigned type, unsigned value, bool more) {
    return new MapEvent(source, static_cast<IEnumEvent::EventType>(type), value, more);
}
