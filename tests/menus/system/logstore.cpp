/*
 * Checks how the store keeps its copy of the router's log by fetching pages and applying
 * notifications. Each test begins with start() or fill(), which subscribes and takes the first
 * fetch. After that the test plays the router by hand: it answers or refuses a fetch, or sends a
 * notification in between. A count of 0 at the end shows that the store has asked for nothing
 * more.
 */
#include "menus/system/logstore.h"

#include "tests/menus/system/logtest.h"

namespace {

class RouterLog : public LogTest {
protected:
    // Joins the messages in the order of the store, so one comparison covers content, order and
    // duplicates.
    std::string texts() {
        std::string all;
        for (const auto& [serial, entry] : store.getEntries()) all += entry->message.c_str();
        return all;
    }
};

TEST_F(RouterLog, IsFetchedOncePageByPage) {
    const nv::message first = start();
    // Following twice must not subscribe or fetch twice, or the count at the end would not be 0.
    store.startFollowing();
    EXPECT_FALSE(first.hasU32(STD_GETALLID));
    router.reply(first, page({entry(1, "a"), entry(2, "b")}, 5));
    const nv::message second = takeFetch();
    EXPECT_EQ(second.getU32(STD_GETALLID), 5u);
    router.reply(second, page({entry(5, "c")}));
    EXPECT_EQ(texts(), "abc");
    EXPECT_EQ(router.count(), 0u);
}

TEST_F(RouterLog, EndsWithAPageThatLeadsNowhere) {
    router.reply(start(), page({entry(1, "a")}, 5));
    // An empty page that names 5 once more would lead to the same fetch forever, so it has to end
    // the list.
    router.reply(takeFetch(), page({}, 5));
    EXPECT_EQ(router.count(), 0u);
    EXPECT_EQ(texts(), "a");
}

TEST_F(RouterLog, FollowsWhatComesAndGoes) {
    fill({entry(1, "a"), entry(2, "b"), entry(3, "c")});
    int told = 0;
    store.setObserver(bindFunction([&](IEvent*) { ++told; }));
    // The unknown 77 is passed over. The observer is told once for the notification, not once for
    // each of its four entries.
    notify({gone(2), gone(77), entry(4, "d"), {}});
    EXPECT_EQ(texts(), "acd");
    EXPECT_EQ(store.getEntries().size(), 4u) << "an entry without fields is an empty one";
    EXPECT_EQ(told, 1);
}

TEST_F(RouterLog, APauseEndsWithOneFetchIfSomethingWasMissed) {
    fill({entry(1, "a"), entry(2, "b"), entry(3, "c")});
    store.setPaused(true);
    // Nothing has been missed by now, so this resumption asks for nothing.
    store.setPaused(false);
    store.setPaused(true);
    for (unsigned id : {1, 2, 3}) notify({gone(id)});
    EXPECT_EQ(texts(), "abc");
    EXPECT_EQ(router.count(), 0u);
    store.setPaused(false);
    router.reply(takeFetch(), page({entry(4, "d")}));
    EXPECT_EQ(texts(), "d") << "nothing stale stays behind a shorter list";
    EXPECT_EQ(router.count(), 0u);
}

TEST_F(RouterLog, WhatHappensDuringAFetchIsNeitherLostNorDoubled) {
    fill({entry(1, "a")});
    // A notification without entries makes the store fetch the list anew.
    router.notify(subscriber, {});
    router.reply(takeFetch(), page({entry(2, "b"), entry(3, "c")}, 4));
    // These wait until the last page is there and are then applied to b, c, d, e: the second e
    // replaces the first, b goes and f is added, which leaves cdef.
    notify({entry(5, "e"), gone(2), entry(6, "f")});
    router.notify(subscriber, {});
    EXPECT_EQ(texts(), "a") << "until the new list is whole";
    router.reply(takeFetch(), page({entry(4, "d"), entry(5, "e")}));
    EXPECT_EQ(texts(), "cdef");
    takeFetch(); // for the second notification without entries
    EXPECT_EQ(router.count(), 0u);
}

TEST_F(RouterLog, ALostAnswerHoldsItUpForAMinute) {
    start();
    notify({entry(2, "b")});
    // The fetch of start() stays unanswered. After 59 seconds the store still waits, after 61 it
    // shows what was notified and asks again.
    testdesk::advance(59000);
    EXPECT_EQ(texts(), "");
    testdesk::advance(2000);
    EXPECT_EQ(texts(), "b");
    router.reply(takeFetch(), page({entry(1, "a"), entry(2, "b")}));
    EXPECT_EQ(texts(), "ab");
    notify({entry(3, "c")});
    EXPECT_EQ(texts(), "abc");
}

TEST_F(RouterLog, OnlyALostPageStartsTheFetchAgain) {
    router.reply(start(), page({entry(1, "a")}, 2));
    router.refuse(takeFetch(), ERROR_UNKNOWNID);
    // The page after the first is gone, so the list is fetched again from its beginning, without
    // an id to go on from.
    const nv::message again = takeFetch();
    EXPECT_FALSE(again.hasU32(STD_GETALLID));
    router.reply(again, page({entry(3, "c")}));
    EXPECT_EQ(texts(), "c");

    for (unsigned error : {ERROR_UNKNOWNID, ERROR_FAILED}) {
        router.notify(subscriber, {});
        // The error number serves as an id of its own, so the second round adds an entry instead
        // of replacing one.
        notify({entry(error, "+")});
        router.refuse(takeFetch(), error);
        EXPECT_EQ(router.count(), 0u);
    }
    EXPECT_EQ(texts(), "c++") << "it keeps what it has, and goes on following";
}

TEST_F(RouterLog, AFloodThatOutrunsEveryFetchIsShownAllTheSame) {
    nv::message first = start();
    for (unsigned id : {1, 2}) {
        router.reply(first, page({entry(id, "old")}, 7));
        // Removes the entry of the round before and adds a new one: 11 in the first round, 12 in
        // the second. When the next page is refused, the half-fetched "old" is dropped and the
        // notified entry is shown.
        notify({gone(10 + id - 1), entry(10 + id, std::to_string(id).c_str())});
        router.refuse(takeFetch(), ERROR_UNKNOWNID);
        EXPECT_EQ(texts(), std::to_string(id));
        first = takeFetch();
    }
}

} // namespace
