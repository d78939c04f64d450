#include "api/container/irowsource.h"
#include "api/routing/showerror.h"
#include "base/check.h"
#include "platform/testing.h"
#include "tests/api/thing.h"
#include "tests/fuzz/hostilerouter.h"
#include "tests/fuzz/quiet.h"

// A live map between a user, a router and listeners who all do anything at any time. The input is a list of
// steps: what happens (1 byte), a number (1 byte), and for the router's steps a length (1 byte) and so many
// bytes of a message.

static const unsigned path[] = {20, 0, noID};

static void checkOrder(IObjectMap* map) {
    vector<unsigned> ids;
    map->collectIDs(ids);
    unsigned count = 0;
    const Reference<IObjectIterator> objects = map->iterate();
    while (IObject* object = objects->next()) {
        check(map->find(object->getID()) == object);
        check(++count <= ids.size());
    }
    check(count == ids.size());
}

// What a listener does while the map tells it of a change.
static void interfere(IObjectMap* map, Input& input) {
    const unsigned step = input.takeByte(), number = input.takeByte();
    const Reference<IObject> object = map->find(number);
    switch (step % 16) {
    case 0:
        map->refreshAll(0);
        break;
    case 1:
        map->removeAll();
        break;
    case 2:
        map->obtain(number);
        break;
    case 3:
        if (object) map->erase(number, object);
        break;
    case 4:
        if (object) map->changed(object);
        break;
    case 5:
        if (number == 0) map->close();
        break;
    }
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static HostileRouter router;
    [[maybe_unused]] static const bool hasClock = (testdesk::start(), true);
    silenceLog();
    getLooper()->setProxy(&router);
    setErrorBox([](const string&, const string&) {});

    Input input(data, size);
    const unsigned kind = input.takeByte();
    const Reference<IObjectMap> map = kind & 1 ? createOrderedObjectMap(Thing::make, path, true, true)
                                               : createObjectMap(Thing::make, path, true);
    if (kind & 2) map->setRefresh(1000, 1);
    if (kind & 4) map->setParent(parentField.number, 7);
    map->setRefetchAfterSave(kind & 8);
    const bool isRestless = kind & 16;
    const Reference<EventListener> listener = bindFunction([&](IEvent*) {
        if (isRestless) interfere(map, input);
    });
    map->activate();
    map->addMapListener(listener);
    while (!input.isOver()) {
        const unsigned step = input.takeByte(), number = input.takeByte();
        const Reference<IObject> object = map->find(number);
        switch (step % 8) {
        case 0:
            router.reply(number, input.takeMessage());
            break;
        case 1:
            router.notify(number, input.takeMessage());
            break;
        case 2:
            testdesk::advance(number * 100);
            break;
        case 3:
            map->save(object ? object.get() : map->create(thing("new"), noID), listener);
            break;
        case 4:
            if (object) map->remove(object, listener);
            break;
        case 5:
            if (object) map->move(object, input.takeByte(), listener);
            break;
        case 6:
            if (object) map->refresh(object, 0);
            break;
        case 7:
            map->refreshAll(0);
            break;
        }
        checkOrder(map);
    }
    map->removeMapListener(listener);
    map->close();
    router.answerAll(); // nothing stays behind for the next input
    testdesk::advance(10000);
    return 0;
}
