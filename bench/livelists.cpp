// The client and the demo router in one process: both their work is in these times.

#include <benchmark/benchmark.h>

#include "api/connection/connection.h"
#include "api/container/functionfactory.h"
#include "api/container/iobjectmap.h"
#include "api/login/login.h"
#include "api/object/iobject.h"
#include "base/log.h"
#include "demo/router.h"
#include "gen/menu.h"
#include "platform/memory.h"
#include "tests/client.h"

namespace {

// Times lists of objects on their way from the demo router into the client's object maps, and the
// making of the objects alone. startRouter() sets up the router and logs in once for all
// benchmarks, fillList() gives the router a fresh list, and a LiveList opens a map on it. All
// waiting goes through talkUntil(), whose message loop drives both sides. Factories come in as
// template arguments, so the hand-written and the declared one run the same code.
constexpr unsigned texts = 4, numbers = 8; // fields of an object

class Record : public IObject {
public:
    IPacker* getPacker() override {
        // Made by the first object and then shared by all, so memberOf() has to describe a
        // member's place in any Record, not in this one.
        static Reference<IPacker> packer;
        if (packer) return packer;
        packer = createPacker();
        for (unsigned i = 0; i < texts; ++i)
            packer->add(createStringField(memberOf(this, text[i]), nv::string_id(1 + i)), 0);
        for (unsigned i = 0; i < numbers; ++i)
            packer->add(createU32Field(memberOf(this, number[i]), nv::u32_id(10 + i)), 0);
        return packer;
    }
    static void* make(const nv::message& message) {
        // Held as IObject* before it becomes void*, so that casting it back to IObject* gives the
        // right address.
        IObject* object = new Record;
        object->unpack(message);
        return object;
    }

private:
    string text[texts];
    unsigned number[numbers] = {};
};

// The same fields as in Record, declared as a menu declares them.
IObjectFactory* declaredFactory() {
    // Lists are numbered from 1001, so none of them takes this path.
    CMap& type = cmap().path(1000);
    for (unsigned i = 0; i < texts; ++i) type.add(sstring().id(nv::string_id(1 + i)));
    for (unsigned i = 0; i < numbers; ++i) type.add(snumber().id(nv::u32_id(10 + i)));
    type.realize();
    return type.getFactory();
}

IObjectFactory* handWrittenFactory() { return createFunctionFactory(Record::make); }

// Checks the condition before it waits, so it returns at once when there is nothing to wait for.
// GetMessageA blocks, so a condition that no message fulfils would hang the benchmark.
template<class Condition> void talkUntil(Condition condition) {
    while (!condition()) {
        MSG message;
        GetMessageA(&message, 0, 0, 0);
        DispatchMessageA(&message);
    }
}

DemoRouter& startRouter() {
    static DemoRouter* router = nullptr;
    // The benchmark functions are called many times, but the connection and login are made only by
    // the first call.
    if (router) return *router;
    cout.rdbuf(nullptr); // the log would be printed between the results
    setDisplay(std::make_unique<MemoryDisplay>());
    router = new DemoRouter;
    router->remembersRequests = false;
    // The router picks its port, so the client has to be told before it connects.
    setRunOption("rport", std::to_string(router->getPort()).c_str());
    getConnection()->connect("127.0.0.1");
    bool loggedIn = false;
    // The handler refers to a local variable, which is fine because the function doesn't go on
    // until it has been called.
    getLogin()->login("admin", "", bindFunction([&](IEvent*) { loggedIn = true; }));
    talkUntil([&] { return loggedIn; });
    return *router;
}

// A list of that many objects at a path of its own.
Section& fillList(DemoRouter& router, unsigned size) {
    // Every call takes a new path, 1001 first, so no benchmark meets the objects of another.
    static unsigned lists = 1000;
    Section& section = router.add({.path = {++lists}, .name = "object"});
    for (unsigned id = 1; id <= size; ++id) {
        ObjectState object{true};
        for (unsigned i = 0; i < texts; ++i) object.fields.setString(1 + i, "some text");
        // The ids match those in Record and declaredFactory(). Object 7, for example, has 7 * 3 =
        // 21 in field 13.
        for (unsigned i = 0; i < numbers; ++i) object.fields.setU32(10 + i, id * i);
        section.put(id, object);
    }
    return section;
}

// An open map of one section. The listener keeps a pointer to this object, so it must not be
// copied or moved.
struct LiveList {
    LiveList(const Section& section, IObjectFactory* factory)
        : path{section.path[0], noID}, map(createObjectMap(factory, path, true)) {
        // Listening starts before the map is activated, so no event is missed. The constructor
        // returns once there have been as many events as objects.
        map->addMapListener(listener);
        map->activate();
        talkUntil([&] { return events >= section.size(); });
    }
    ~LiveList() { map->close(); }

    const unsigned path[2];
    unsigned events = 0;
    Reference<EventListener> listener = bindFunction([this](IEvent*) { ++events; });
    Reference<IObjectMap> map;
};

template<IObjectFactory* (*createFactory)()> void loadLiveList(benchmark::State& state) {
    const Reference<IObjectFactory> factory = createFactory();
    const Section& section = fillList(startRouter(), static_cast<unsigned>(state.range()));
    for (auto _ : state) {
        auto list = std::make_unique<LiveList>(section, factory);
        state.PauseTiming();
        // Closing the map isn't part of the loading time.
        list = nullptr;
        state.ResumeTiming();
    }
    state.SetItemsProcessed(state.iterations() * state.range());
}

// Only the making of objects, without the router and the map: the part in which the hand-written and the
// declared factory differ.
template<IObjectFactory* (*createFactory)()> void readObjects(benchmark::State& state) {
    const Reference<IObjectFactory> factory = createFactory();
    // One object's fields serve for all the objects made below. Those are released within the
    // loop, so that is timed too.
    const nv::message fields = fillList(startRouter(), 1).get(1).fields;
    for (auto _ : state) {
        vector<Reference<IObject>> objects;
        for (int i = 0; i < state.range(); ++i) objects.push_back(factory->create(fields));
    }
}

void changeOneObject(benchmark::State& state) {
    DemoRouter& router = startRouter();
    Section& section = fillList(router, static_cast<unsigned>(state.range()));
    LiveList list(section, handWrittenFactory());
    for (auto _ : state) {
        // Reset before the change, so that only an event caused by it can end the wait.
        list.events = 0;
        // Puts object 7 back with the state it had; the wait relies on the router announcing it
        // all the same.
        router.change(section, 7, section.get(7));
        talkUntil([&] { return list.events > 0; });
    }
}

BENCHMARK(loadLiveList<handWrittenFactory>)->Arg(1000)->Arg(100000)->Unit(benchmark::kMillisecond);
BENCHMARK(loadLiveList<declaredFactory>)->Arg(100000)->Unit(benchmark::kMillisecond);
BENCHMARK(readObjects<handWrittenFactory>)->Arg(100000)->Unit(benchmark::kMillisecond);
BENCHMARK(readObjects<declaredFactory>)->Arg(100000)->Unit(benchmark::kMillisecond);
BENCHMARK(changeOneObject)->Arg(1000)->Arg(100000)->Unit(benchmark::kMicrosecond);

} // namespace
