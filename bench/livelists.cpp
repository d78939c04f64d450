// The client and the demo router in one process: both their work is in these times.

#include <benchmark/benchmark.h>

#include "api/connection/connection.h"
#include "api/container/iobjectmap.h"
#include "api/login/login.h"
#include "api/object/iobject.h"
#include "base/log.h"
#include "demo/router.h"
#include "platform/memory.h"
#include "tests/client.h"

namespace {

constexpr unsigned texts = 4, numbers = 8; // fields of an object

class Record : public IObject {
public:
    IPacker* getPacker() override {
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
        IObject* object = new Record;
        object->unpack(message);
        return object;
    }

private:
    string text[texts];
    unsigned number[numbers] = {};
};

template<class Condition> void talkUntil(Condition condition) {
    while (!condition()) {
        MSG message;
        GetMessageA(&message, 0, 0, 0);
        DispatchMessageA(&message);
    }
}

DemoRouter& startRouter() {
    static DemoRouter* router = nullptr;
    if (router) return *router;
    cout.rdbuf(nullptr); // it would come between the times
    setDisplay(std::make_unique<MemoryDisplay>());
    router = new DemoRouter;
    router->remembersRequests = false;
    setRunOption("rport", std::to_string(router->getPort()).c_str());
    getConnection()->connect("127.0.0.1");
    bool loggedIn = false;
    getLogin()->login("admin", "", bindFunction([&](IEvent*) { loggedIn = true; }));
    talkUntil([&] { return loggedIn; });
    return *router;
}

// A list of that many objects at a path of its own.
Section& fillList(DemoRouter& router, unsigned size) {
    static unsigned lists = 1000;
    Section& section = router.add({.path = {++lists}, .name = "object"});
    for (unsigned id = 1; id <= size; ++id) {
        ObjectState object{true};
        for (unsigned i = 0; i < texts; ++i) object.fields.setString(1 + i, "some text");
        for (unsigned i = 0; i < numbers; ++i) object.fields.setU32(10 + i, id * i);
        section.put(id, object);
    }
    return section;
}

struct LiveList {
    explicit LiveList(const Section& section) : path{section.path[0], noID} {
        map->addMapListener(listener);
        map->activate();
        talkUntil([&] { return events >= section.size(); });
    }
    ~LiveList() { map->close(); }

    const unsigned path[2];
    unsigned events = 0;
    Reference<EventListener> listener = bindFunction([this](IEvent*) { ++events; });
    Reference<IObjectMap> map = createObjectMap(Record::make, path, true);
};

void loadLiveList(benchmark::State& state) {
    const Section& section = fillList(startRouter(), static_cast<unsigned>(state.range()));
    for (auto _ : state) {
        auto list = std::make_unique<LiveList>(section);
        state.PauseTiming();
        list = nullptr;
        state.ResumeTiming();
    }
    state.SetItemsProcessed(state.iterations() * state.range());
}

void changeOneObject(benchmark::State& state) {
    DemoRouter& router = startRouter();
    Section& section = fillList(router, static_cast<unsigned>(state.range()));
    LiveList list(section);
    for (auto _ : state) {
        list.events = 0;
        router.change(section, 7, section.get(7));
        talkUntil([&] { return list.events > 0; });
    }
}

BENCHMARK(loadLiveList)->Arg(1000)->Arg(100000)->Unit(benchmark::kMillisecond);
BENCHMARK(changeOneObject)->Arg(1000)->Arg(100000)->Unit(benchmark::kMicrosecond);

} // namespace
