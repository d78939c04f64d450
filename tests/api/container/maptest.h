/*
 * Runs an object map against a router whose answers the test gives by hand. start() takes the map
 * through activation, listening, subscription and first list; then a test acts on the map, takes
 * the request, answers it, and compares diary, outcomes and content().
 */
#pragma once

#include <gtest/gtest.h>

#include "api/container/irowsource.h"
#include "api/routing/showerror.h"
#include "tests/api/thing.h"
#include "tests/print.h"

// A map of things, and its router in the test's hands.
class MapTest : public testing::Test {
protected:
    using message = nv::message;
    static constexpr unsigned path[] = {20, 0, noID};
    static inline string shownError;

    MapTest() {
        setErrorBox([](const string&, const string& text) { shownError = text; });
        // The text is static and would otherwise carry over from the test before.
        shownError.clear();
    }
    ~MapTest() override { map->close(); }

    // The list as the router's first answer gives it.
    void start(std::initializer_list<message> things) {
        map->activate();
        map->addMapListener(diary.listener);
        policies = router.take(CMD_GETPOLICIES, {20, 0});
        subscription = router.take(CMD_SUBSCRIBE, {20, 0});
        subscriber = subscription.getU32Array(SYS_FROM);
        router.reply(router.take(CMD_GETALL, {20, 0}), page(things));
        // Drops the events of the first list, so that a test reads its own alone.
        diary.take();
    }
    void notify(std::initializer_list<message> things) { router.notify(subscriber, page(things)); }
    string content() {
        string names;
        const Reference<IObjectIterator> objects = map->iterate();
        while (IObject* object = objects->next()) names += object->toString() + " ";
        return names;
    }
    Reference<EventListener> outcome() {
        return bindFunction([this](IEvent* event) {
            outcomes += dynamic_cast<IObjectEvent*>(event)->isFailed() ? "failed " : "done ";
        });
    }
    // Closing a map that was started leaves a CMD_UNSUBSCRIBE, which the test has to take.
    void makeOrdered() {
        map->close();
        map = createOrderedObjectMap(Thing::make, path, true, true);
    }

    // Declared before the map and so destroyed after it.
    Router router;
    Reference<IObjectMap> map = createObjectMap(Thing::make, path, true);
    Diary diary;
    message policies, subscription;
    vector<unsigned> subscriber;
    string outcomes;
};
