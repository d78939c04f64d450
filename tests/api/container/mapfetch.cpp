// How a map stays true to its router when fetches are refused, and when messages overtake each other.
#include "api/container/ifilterpredicate.h"
#include "api/object/savechange.h"
#include "api/routing/inturn.h"
#include "tests/api/container/maptest.h"

namespace {

// Each test plays the router by hand: it takes requests, answers or refuses them, slips
// notifications in between and moves the clock with passTime(), in milliseconds. A router.count()
// of 0 is as much a result as a request, since it shows that the map is waiting or has nothing to
// ask.
class MapFetchTest : public MapTest {
protected:
    // Lets no object pass, so the list has no rows while the map may still need the objects behind
    // them.
    struct Nothing : IRouterPredicate {
        bool test(const void*) override { return false; }
        nv::message message() override { return {}; }
    };
    const Reference<Nothing> nothing = new Nothing;

    IRowSource* rows() { return castTo<IRowSource>(map.get()); }
    message takeFetch() { return router.take(CMD_GETALL, {20, 0}); }
    void refuseFetch(unsigned code = ERROR_BUSY) {
        map->refreshAll(0);
        router.refuse(takeFetch(), code);
    }
    // The id marks a page that is not the last. The map sends it back to ask for the next one.
    static message continued(message page) {
        page.setU32(STD_GETALLID, 7);
        return page;
    }
    // The total is the router's own count. getRowCount() reports it even where a filter keeps rows
    // out of the list.
    static message counted(message page, unsigned total) {
        page.setU32(STD_TOTAL, total);
        return page;
    }
    // The copy has no id, only that of its original. Its add has to name the row behind the
    // original in STD_NEXTID, so it can't go out before that row is known.
    Reference<IObject> addCopyOf(unsigned original) {
        const Reference<IObject> copy = map->create(thing("copy"), noID);
        copy->setCopy(true, original);
        saveChange(copy, nullptr, outcome(), nullptr);
        return copy;
    }
    // Leaves an ordered map that knows no rows and may not ask again for 1000 ms, so a copy has to
    // wait.
    void startOrderedWithARefusal() {
        makeOrdered();
        start({});
        map->refreshAll(0);
        router.refuse(takeFetch(), ERROR_BUSY);
    }
};

TEST_F(MapFetchTest, AnOpenObjectOutlivesARefusedFetch) {
    start({thing("a", 1)});
    const Reference<IObject> object = map->find(1);
    Diary window;
    map->addListener(object, window.listener);
    refuseFetch();
    // The refusal empties the list, but the object with a listener lives on and can still be saved
    // under its id.
    EXPECT_EQ(content(), "");
    map->save(object, outcome());
    const message save = router.take(CMD_SETOBJ, {20, 0});
    EXPECT_EQ(save.getU32(STD_ID), 1u);
    router.reply(save);
    EXPECT_EQ(diary.take(), "= "); // which has no row for it

    map->reload();
    router.reply(takeFetch(), page({thing("renamed", 1)}));
    // The page must lead back to the very object that the window listens to, and not to a new one
    // with the same id.
    EXPECT_EQ(map->find(1), object);
    EXPECT_EQ(window.take(), "~1 +1 ");
    map->removeListener(object, window.listener);
}

// Some routers can't send an object that is too large, and try again with each request.
TEST_F(MapFetchTest, APageThatLeadsNowhereIsAskedForAgainAfterAPause) {
    start({thing("a", 1)});
    map->refreshAll(0);
    router.reply(takeFetch(), continued(page({})));
    // The first empty page is followed up at once, the second only after a pause that ends between
    // 900 and 1100 ms.
    router.reply(takeFetch(), continued(page({})));
    passTime(900);
    EXPECT_EQ(router.count(), 0u);
    passTime(200);
    message again = takeFetch();
    EXPECT_EQ(again.getU32(STD_GETALLID), 7u);
    router.reply(again, continued(page({})));

    map->refreshAll(0);
    again = takeFetch();
    // A new fetch begins at the top, without the id that the pause was to ask for again.
    EXPECT_FALSE(again.hasU32(STD_GETALLID));
    passTime(2000);
    EXPECT_EQ(router.count(), 0u) << "the page belonged to the fetch before";
    router.reply(again, continued(page({})));
    router.reply(takeFetch(), page({thing("b", 1)}));
    EXPECT_EQ(content(), "b ");
}

TEST_F(MapFetchTest, ObjectsOfARefusedFetchAreStillFollowed) {
    map->setFetchArgument(1, "too many");
    start({thing("a", 1), thing("b", 2)});
    const Reference<IObject> a = map->find(1), b = map->find(2);
    Diary windows;
    for (auto& object : {a, b}) map->addListener(object, windows.listener);
    refuseFetch(ERROR_TOOMANY);
    // The list shows no rows now, but both objects have listeners, so the removal and the new name
    // still reach them.
    notify({dead(1), thing("renamed", 2)});
    EXPECT_EQ(windows.take(), "-1 ~2 ");
    EXPECT_EQ(b->getName(), "renamed");
    map->reload();
    router.reply(takeFetch(), page({thing("another", 1)}));
    EXPECT_EQ(windows.take(), "-2 ");
    EXPECT_EQ(diary.take(), "= +1 ");
    // The 1 in the page is another object, since a was told dead before. The page lacks 2, so b
    // has lost its id as well.
    EXPECT_FALSE(a->hasID() || b->hasID());
    for (auto& object : {a, b}) map->removeListener(object, windows.listener);
}

TEST_F(MapFetchTest, ANotificationOrAListenerFetchesARefusedListAfterAPause) {
    start({thing("a", 1)});
    refuseFetch();
    notify({thing("b", 2)});
    notify({thing("c", 3)});
    // Both notifications together cause one fetch, and it waits for the full 1000 ms after the
    // refusal.
    passTime(999);
    EXPECT_EQ(router.count(), 0u);
    passTime(1);
    router.refuse(takeFetch(), ERROR_BUSY);
    passTime(60000);
    EXPECT_EQ(router.count(), 0u); // nobody has asked

    // The last refusal is 60 seconds old, so the new listener causes a fetch with no further
    // pause, and the notification after it adds no second one.
    map->removeMapListener(diary.listener);
    map->addMapListener(diary.listener);
    notify({thing("c", 3)});
    router.reply(takeFetch(), page({thing("a", 1), thing("b", 2), thing("c", 3)}));
    EXPECT_EQ(content(), "a b c ");
    EXPECT_EQ(rows()->getStatus(nullptr), "");
    EXPECT_EQ(router.count(), 0u);

    refuseFetch();
    map->removeMapListener(diary.listener);
    map->addMapListener(diary.listener);
    // Right after a refusal a new listener has to sit out the pause, just as a notification does.
    EXPECT_EQ(router.count(), 0u);
    passTime(1000);
    EXPECT_EQ(router.count(), 1u);
}

TEST_F(MapFetchTest, APolledListPollsOnAfterARefusal) {
    map->setRefresh(100, 0x10);
    start({thing("a", 1)});
    passTime(100);
    router.refuse(takeFetch(), ERROR_BUSY);
    // After a refusal the pause of 1000 ms replaces the list's own interval of 100.
    passTime(999);
    EXPECT_EQ(router.count(), 0u);
    passTime(1);
    const message again = takeFetch();
    EXPECT_EQ(again.getU32(STD_DETAILS), 0x15u); // all fields, not only those that it polls for
    router.reply(again, page({thing("a", 1)}));
    passTime(100);
    EXPECT_EQ(takeFetch().getU32(STD_DETAILS), 0x10u);
}

TEST_F(MapFetchTest, AListOverItsLimitWaitsForTheUser) {
    map->setFetchArgument(1, "too many");
    map->setRefresh(1000, 0x10);
    start({});
    passTime(1000);
    router.notify(subscriber, {});
    router.refuse(takeFetch(), ERROR_TOOMANY);
    router.notify(subscriber, {});
    map->addMapListener(diary.listener);
    // A notification during the fetch, another after it, a new listener and the poll interval
    // could each start a fetch. After ERROR_TOOMANY none of them does.
    passTime(60000);
    EXPECT_EQ(router.count(), 0u);
}

TEST_F(MapFetchTest, ChangesDuringAFetchCauseOneMore) {
    start({});
    // A notification without rows only says that something has changed, so the map has to fetch.
    router.notify(subscriber, {});
    router.reply(takeFetch(), continued(page({thing("a", 1)})));
    // All three arrive while the fetch is under way, and together they cause one more after its
    // last page.
    for (int i = 0; i < 3; ++i) router.notify(subscriber, {});
    router.reply(takeFetch(), page({thing("b", 2)}));
    EXPECT_EQ(content(), "a b ");
    router.reply(takeFetch(), page({thing("changed", 2)}));
    EXPECT_EQ(content(), "changed ");
    EXPECT_EQ(router.count(), 0u);
}

TEST_F(MapFetchTest, KeepsTheOrderWhenTheListChangesBetweenPages) {
    const message a = thing("a", 1), b = thing("b", 2), c = thing("c", 3), d = thing("d", 4),
                  e = thing("e", 5);
    // Each change is told after the page with a, b and c, and before the last page. The third
    // argument of thing() is the id of the row to stand before: thing("c", 3, 1) puts c in front
    // of a, which gives "c a b d e ". Without it the row goes to the end.
    const struct {
        message change, lastPage;
        const char* shown;
    } cases[] = {{dead(3), page({d, e}), "a b d e "},
                 {thing("c", 3, 1), page({d, e}), "c a b d e "},
                 {thing("c", 3), page({d, e, c}), "a b d e c "},
                 {thing("n", 6, 4), page({d, e}), "a b c n d e "},
                 {thing("e", 5, 1), page({d}), "e a b c d "}};
    // The result may not depend on what the list held before. In the last case of the second half,
    // e is known from the notification alone and still has to land in front of a.
    for (const bool isKnown : {false, true})
        for (auto& [change, lastPage, shown] : cases) {
            makeOrdered();
            // makeOrdered() replaces the map of the round before, whose unsubscription would
            // otherwise be counted.
            if (router.count()) router.take(CMD_UNSUBSCRIBE, {20, 0});
            isKnown ? start({a, b, c, d, e}) : start({});
            map->refreshAll(0);
            router.reply(takeFetch(), continued(page({a, b, c})));
            notify({change});
            router.reply(takeFetch(), lastPage);
            EXPECT_EQ(content(), shown) << isKnown;
            if (router.count()) takeFetch(); // once more, since a page may have missed a row
        }
}

TEST_F(MapFetchTest, FetchesARowAgainThatHasMovedBetweenPages) {
    const message a = thing("a", 1), b = thing("b", 2), c = thing("c", 3), d = thing("d", 4),
                  e = thing("e", 5);
    // In the second case d and then c are put before 5, so the router's list is a, b, d, c, e. The
    // last page goes on at c, and d, which now stands ahead of it, is in neither page.
    const struct {
        std::initializer_list<message> told;
        message lastPage, whole; // the last page begins with c, wherever that stands by now
        const char* shown;
    } cases[] = {{{thing("c", 3)}, page({c}), page({a, b, d, e, c}), "a b d e c "},
                 {{thing("d", 4, 5), thing("c", 3, 5)}, page({c, e}), page({a, b, d, c, e}), "a b d c e "}};
    for (const bool isKnown : {false, true})
        for (auto& [told, lastPage, whole, shown] : cases) {
            makeOrdered();
            if (router.count()) router.take(CMD_UNSUBSCRIBE, {20, 0});
            isKnown ? start({a, b, c, d, e}) : start({});
            map->refreshAll(0);
            router.reply(takeFetch(), continued(page({a, b})));
            notify(told);
            router.reply(takeFetch(), lastPage);
            passTime(1000);
            // Only a whole fetch can bring the rows that the pages missed. It has gone out by the
            // end of the pause.
            router.reply(takeFetch(), whole);
            EXPECT_EQ(content(), shown) << isKnown;
            EXPECT_EQ(router.count(), 0u);
        }
}

TEST_F(MapFetchTest, FetchesTheOrderAgainWhenRowsMoveDuringAnAdd) {
    makeOrdered();
    start({thing("a", 1), thing("b", 2)});
    map->save(map->create(thing("n"), noID), nullptr);
    notify({thing("x", 3, 2)});
    // The list was a, x, b and is now b, a, x. As the add is still open, the map does not rely on
    // the moves it was told of, and asks for the list after the answer.
    notify({thing("b", 2, 1)});
    router.reply(router.take(CMD_ADDOBJ, {20, 0}), thing("", 4));
    notify({thing("n", 4)});
    router.reply(takeFetch(), page({thing("b", 2), thing("a", 1), thing("x", 3), thing("n", 4)}));
    EXPECT_EQ(content(), "b a x n ");
    EXPECT_EQ(router.count(), 0u);
}

TEST_F(MapFetchTest, ACopyWaitsForTheRowBehindItsOriginal) {
    startOrderedWithARefusal();
    const Reference<IObject> copy = addCopyOf(2);
    for (const bool isRefused : {true, false}) {
        EXPECT_EQ(router.count(), 0u);
        passTime(1000);
        // This page shows the original, 2, but not what stands behind it, so the copy has to go on
        // waiting. In the first round the last page is refused and the wait starts over; in the
        // second it names 3.
        router.reply(takeFetch(), continued(page({thing("a", 1), thing("b", 2)})));
        const message lastPage = takeFetch();
        isRefused ? router.refuse(lastPage, ERROR_BUSY) : router.reply(lastPage, page({thing("c", 3)}));
    }
    const message add = router.take(CMD_ADDOBJ, {20, 0});
    EXPECT_EQ(add.getU32(STD_NEXTID), 3u);
    router.reply(add, thing("", 4));
    EXPECT_EQ(outcomes, "done ");

    map->refreshAll(0);
    takeFetch();
    const Reference<IObject> next = addCopyOf(3);
    router.take(CMD_ADDOBJ, {20, 0}); // all rows are known by now
}

TEST_F(MapFetchTest, ACopyWaitsForRowsThatAnUnansweredAddHoldsBack) {
    makeOrdered();
    map->activate();
    map->addMapListener(diary.listener);
    router.take(CMD_GETPOLICIES, {20, 0});
    subscriber = router.take(CMD_SUBSCRIBE, {20, 0}).getU32Array(SYS_FROM);
    router.reply(takeFetch(), continued(page({thing("a", 1), thing("b", 2)})));
    const message lastPage = takeFetch();
    const Reference<IObject> added = map->create(thing("new"), noID);
    saveChange(added, nullptr, nullptr, nullptr);
    const message firstAdd = router.take(CMD_ADDOBJ, {20, 0});
    const Reference<IObject> copy = addCopyOf(2);
    EXPECT_EQ(router.count(), 0u);
    // The last page does not release the copy either while the first add is open. That add's
    // answer leads to another fetch, and with its page 3 is settled as the next row.
    router.reply(lastPage, page({thing("c", 3)}));
    EXPECT_EQ(router.count(), 0u);
    router.reply(firstAdd, thing("", 4));
    router.reply(takeFetch(), page({thing("a", 1), thing("b", 2), thing("c", 3), thing("new", 4)}));
    EXPECT_EQ(router.take(CMD_ADDOBJ, {20, 0}).getU32(STD_NEXTID), 3u);
}

TEST_F(MapFetchTest, ACopyWaitsWhileRowsMoveBetweenPages) {
    makeOrdered();
    const message a = thing("a", 1), b = thing("b", 2), c = thing("c", 3);
    start({a, b, c});
    map->refreshAll(0);
    router.reply(takeFetch(), continued(page({a, b})));
    // The list is a, c, b from here on, but b has been sent already. The pages together say a, b,
    // c, b, which leaves open whether c follows the original, so the copy waits for a fetch that
    // comes in one page.
    notify({thing("c", 3, 2)});
    router.reply(takeFetch(), continued(page({c})));
    const message lastPage = takeFetch();
    const Reference<IObject> copy = addCopyOf(2);
    EXPECT_EQ(router.count(), 0u);
    router.reply(lastPage, page({b}));
    EXPECT_EQ(router.count(), 0u);
    passTime(1000);
    router.reply(takeFetch(), page({a, c, b}));
    // b is the last row now, so there is none to stand before.
    EXPECT_EQ(router.take(CMD_ADDOBJ, {20, 0}).getU32(STD_NEXTID), noID);
}

// Its add never goes out, since the router tells no list for more than a minute.
TEST_F(MapFetchTest, ARemovalEndsWithTheAddThatWasGivenUp) {
    startOrderedWithARefusal();
    const Reference<IObject> copy = addCopyOf(1);
    // The copy has no id yet, so the removal has to wait for its add.
    map->remove(copy, nullptr);
    passTime(1000);
    const message silent = takeFetch();
    // The wait for the list fails the add, and the removal behind it must lapse as well. Otherwise
    // it would strike when the same object is added again below.
    passTime(70000);
    EXPECT_EQ(outcomes, "failed ");
    router.reply(silent, page({thing("a", 1)}));
    passTime(1);
    saveChange(copy, nullptr, outcome(), nullptr);
    router.reply(router.take(CMD_ADDOBJ, {20, 0}), thing("", 2));
    passTime(1);
    EXPECT_EQ(router.count(), 0u) << "no removal";
    EXPECT_EQ(content(), "a copy ");
}

TEST_F(MapFetchTest, ACopyGoesOutAlsoWhereTheListChangesAllTheTime) {
    startOrderedWithARefusal();
    const Reference<IObject> copy = addCopyOf(1);
    // In both rounds a row is put in front of a between the pages, so neither fetch shows the
    // order at one moment.
    for (const message& n : {thing("n", 4, 1), thing("m", 5, 1)}) {
        EXPECT_EQ(router.count(), 0u);
        passTime(1000);
        router.reply(takeFetch(), continued(page({thing("a", 1), thing("b", 2)})));
        notify({n});
        router.reply(takeFetch(), page({thing("c", 3)}));
    }
    // After two such fetches the copy waits no longer and uses the order that is known: n and m
    // stand ahead of a, and b, with id 2, still follows it.
    EXPECT_EQ(router.take(CMD_ADDOBJ, {20, 0}).getU32(STD_NEXTID), 2u);
}

TEST_F(MapFetchTest, AnAddedObjectTakesWhatTheRouterToldBeforeItsAnswer) {
    makeOrdered();
    start({thing("a", 1), thing("b", 2)});
    const Reference<IObject> object = map->create(thing("", noID, 1), noID);
    map->save(object, nullptr);
    message told = thing("n", 3, 1);
    told.setBool(STD_INACTIVE, true);
    // This comes before the add is answered, so the map can't know yet that row 3 is its own new
    // object.
    router.notify(subscriber, counted(page({told}), 3));
    // The answer brings the id. The object then takes over the row with the name and state told
    // before, and the total stays at 3 instead of rising to 4.
    router.reply(router.take(CMD_ADDOBJ, {20, 0}), thing("", 3));
    EXPECT_EQ(map->find(3), object);
    EXPECT_EQ(content(), "n a b ");
    EXPECT_TRUE(asThing(object)->invalid);
    EXPECT_EQ(rows()->getRowCount(), 3u);

    map->save(map->create(thing("brief"), noID), nullptr);
    // Row 4 has come and gone before the add is answered, and the answer must not bring it back.
    notify({thing("brief", 4), dead(4)});
    router.reply(router.take(CMD_ADDOBJ, {20, 0}), thing("", 4));
    EXPECT_EQ(content(), "n a b ");
}

TEST_F(MapFetchTest, CountsEachAddAndRemoveOnce) {
    // The value none has to be 0, since answer() tests the notice as a condition.
    enum Notice { none, withObject, without };
    map->setFetchArgument(1, "too many");
    start({});
    for (const bool isOverLimit : {false, true})
        for (const Notice notice : {none, withObject, without}) {
            // Sends the chosen notice, if any, ahead of the answer and compares the total right
            // after it. The map counts its own deeds and also takes totals from the router, so a
            // deed that is told twice must not count twice: 10 becomes 11 with the add and 10
            // again with the removal.
            const auto answer = [&](unsigned command, const message& change, unsigned total) {
                const message request = router.take(command, {20, 0});
                if (notice)
                    router.notify(subscriber, counted(notice == without ? message() : page({change}), total));
                router.reply(request, thing("", 5));
                EXPECT_EQ(rows()->getRowCount(), total) << isOverLimit << notice;
                // Some of the combinations lead to a fetch. It is answered here, so that the next
                // take() finds nothing left over.
                if (router.count()) router.reply(takeFetch(), counted(page({thing("n", 5)}), total));
            };
            if (isOverLimit) refuseFetch(ERROR_TOOMANY);
            // Puts the total back to 10 for each round and makes sure that no row 5 is left.
            router.notify(subscriber, counted(page({dead(5)}), 10));
            const Reference<IObject> object = map->create(thing("n"), noID);
            map->save(object, nullptr);
            answer(CMD_ADDOBJ, thing("n", 5), 11);
            map->remove(object, nullptr);
            answer(CMD_REMOVEOBJ, dead(5), 10);
        }
}

TEST_F(MapFetchTest, SendsItsFiltersWithEveryPage) {
    struct Fast : IRouterPredicate {
        bool test(const void* object) override { return static_cast<const Thing*>(object)->name == "fast"; }
        nv::message message() override { return thing("fast"); }
    };
    start({thing("slow", 1)});
    const Reference<Fast> filter = new Fast;
    rows()->setFilters({filter.get()});
    // The first answer asks for a second page, whose request must carry the filter again.
    for (const message& answer : {continued(page({thing("fast", 2)})), page({})}) {
        const message request = takeFetch();
        ASSERT_EQ(request.messageArraySize(STD_FILTERS), 1u);
        EXPECT_EQ(message((*request.findMessageArray(STD_FILTERS))[0]).getString(nameField.tag()), "fast");
        router.reply(request, answer);
    }
    // The notification brings a row that the filter rejects, so the map has to apply test()
    // itself.
    notify({thing("slow", 3)});
    EXPECT_EQ(content(), "fast ");
    rows()->setFilters({});
    EXPECT_FALSE(takeFetch().hasArray(STD_FILTERS));
}

TEST_F(MapFetchTest, AFilterTakesAnOpenObjectOnlyOutOfTheRows) {
    struct Fast : IRouterPredicate {
        bool test(const void* object) override { return static_cast<const Thing*>(object)->speed > 1; }
        nv::message message() override { return {}; }
    };
    const auto thingAt = [](unsigned speed) {
        message told = thing("a", 1);
        told.setU32(speedField.tag(), speed);
        return told;
    };
    start({thingAt(1), thing("b", 2)});
    const Reference<IObject> object = map->find(1);
    Diary form;
    map->addListener(object, form.listener);

    const Reference<Fast> filter = new Fast;
    rows()->setFilters({filter.get()});
    router.reply(takeFetch(), page({}));
    EXPECT_EQ(diary.take(), "-1 -2 ");
    // The filtered list no longer brings row 1, so the map asks for the object alone on behalf of
    // the form.
    router.reply(router.take(CMD_GETOBJ, {20, 0}), thingAt(1));
    EXPECT_EQ(form.take(), "~1 ");

    notify({thingAt(2)});
    notify({thingAt(1)}); // as after a save
    EXPECT_EQ(diary.take(), "+1 -1 ");
    // Leaving the rows is no removal for the form: it hears "~1 " where the list hears "-1 ". Only
    // dead(1) below gives it a "-1 ".
    EXPECT_EQ(form.take(), "+1 ~1 ");
    notify({thingAt(1)});
    EXPECT_EQ(form.take(), "~1 ");
    notify({dead(1)});
    EXPECT_EQ(form.take(), "-1 ");
    map->removeListener(object, form.listener);
}

// Another administrator has removed the last one.
TEST_F(MapFetchTest, AFilterHidesNoObjectFromTheDeedsThatWait) {
    makeOrdered();
    start({thing("a", 1), thing("b", 2), thing("c", 3)});
    // Holds the turn, so that the three deeds below are still waiting when the filter empties the
    // list.
    const Reference<Turn> earlier = new Turn(Deed::save, [](Turn*) {});
    map->remove(map->find(1), outcome());
    map->move(map->find(2), noID, outcome());
    map->remove(map->find(3), outcome());
    rows()->setFilters({nothing.get()});
    router.reply(takeFetch(), page({}));
    EXPECT_EQ(content(), "");
    // An empty page can't tell a hidden object from a removed one, so the map asks for each object
    // that has a deed waiting. The answers keep 1 and 2, while ERROR_UNKNOWNID says that 3 is
    // gone.
    for (const char* name : {"a", "b"}) router.reply(router.take(CMD_GETOBJ, {20, 0}), thing(name));
    router.refuse(router.take(CMD_GETOBJ, {20, 0}), ERROR_UNKNOWNID);

    earlier->end(true);
    passTime(1);
    for (const auto& [command, id] : {std::pair{CMD_REMOVEOBJ, 1u}, {CMD_MOVEOBJ, 2u}}) {
        const message request = router.take(command, {20, 0});
        EXPECT_EQ(request.getU32(STD_ID), id);
        router.reply(request);
    }
    EXPECT_EQ(router.count(), 0u);
    // The removal of 3 has lapsed, with neither a request nor an outcome.
    EXPECT_EQ(outcomes, "done done ");
}

TEST_F(MapFetchTest, AFilterHidesNoNewObjectFromItsRemoval) {
    start({});
    rows()->setFilters({nothing.get()});
    router.reply(takeFetch(), page({}));
    const Reference<IObject> object = map->create(thing("new"), noID);
    map->save(object, nullptr);
    // Without an id the removal waits behind the add. The filter rejects the object when it is
    // told below, yet the removal still has to learn its id, 5, and go out.
    map->remove(object, nullptr);
    notify({thing("new", 5)});
    router.reply(router.take(CMD_ADDOBJ, {20, 0}), thing("", 5));
    EXPECT_EQ(router.take(CMD_REMOVEOBJ, {20, 0}).getU32(STD_ID), 5u);
}

TEST_F(MapFetchTest, AnEmptyListIsToldAfterARefusal) {
    start({});
    for (const bool asksUser : {false, true}) {
        refuseFetch();
        // Drops what the refusal itself has told, so that only the new fetch is judged.
        diary.take();
        asksUser ? map->reload() : map->refreshAll(0);
        router.reply(takeFetch(), page({}));
        // There are no rows before or after, but the list still has to hear that the fetch has
        // ended well.
        EXPECT_EQ(diary.take(), "= ");
    }
}

TEST_F(MapFetchTest, ARefusalNamesAnObjectThatHasGoneMeanwhile) {
    makeOrdered();
    start({thing("a", 1)});
    // The name depends on the id, which a removed object loses. "New Thing" in the message would
    // mean that the name was asked for too late.
    struct Named : Thing {
        string getName() override { return hasID() ? "Thing <" + name + ">" : "New Thing"; }
    };
    const Reference<IObject> object = new Named;
    asThing(object)->name = "b";
    // The map has not created this object, so it gets its owner and its row by hand.
    object->setOwner(map);
    map->added(2, object);
    map->move(object, 1, nullptr);
    const message move = router.take(CMD_MOVEOBJ, {20, 0});
    notify({dead(2)});
    router.refuse(move, ERROR_UNKNOWNID);
    EXPECT_TRUE(shownError.find("Thing <b>") != string::npos) << shownError;
}

TEST_F(MapFetchTest, AFilteredListTellsOfANewTotal) {
    start({});
    rows()->setFilters({nothing.get()});
    router.reply(takeFetch(), counted(page({}), 4));
    diary.take();
    // The filter rejects the new row, so only the total changes, from 4 to 5, and even that has to
    // be told.
    router.notify(subscriber, counted(page({thing("a", 1)}), 5));
    EXPECT_EQ(diary.take(), "= ");
    EXPECT_EQ(rows()->getRowCount(), 5u);
}

TEST_F(MapFetchTest, AFetchThatKeepsLosingItsPlaceTakesPauses) {
    start({thing("a", 1), thing("b", 2)});
    map->refreshAll(0);
    unsigned fetches = 0;
    for (int second = 0; second < 60; ++second, passTime(1000))
        while (router.count()) {
            router.reply(takeFetch(), continued(page({thing("a", 1)})));
            router.refuse(takeFetch(), ERROR_UNKNOWNID);
            ++fetches;
        }
    // One fetch starts at once, and then at most one in each of the 60 seconds.
    EXPECT_LE(fetches, 61u);
    // No fetch has come to its end, so the rows that its pages lack stay.
    EXPECT_EQ(content(), "a b ");
}

TEST_F(MapFetchTest, ARowThatACrossedFetchLacksGoesWithTheNext) {
    makeOrdered();
    start({thing("a", 1), thing("b", 2), thing("c", 3)});
    for (const bool isThere : {true, false}) {
        map->refreshAll(0);
        router.reply(takeFetch(), continued(page({thing("a", 1)})));
        notify({dead(9)}); // the router numbers its rows anew
        router.reply(takeFetch(), page({thing("c", 3)}));
        // b is in neither page, but after a notification between them that is no proof of its
        // removal. It stays for now, behind the rows that were fetched.
        EXPECT_EQ(content(), "a c b ");
        // Nothing crosses this fetch, so it decides: b gets its place back in the first round and
        // goes in the second.
        router.reply(takeFetch(), isThere ? page({thing("a", 1), thing("b", 2), thing("c", 3)})
                                          : page({thing("a", 1), thing("c", 3)}));
        EXPECT_EQ(content(), isThere ? "a b c " : "a c ");
        EXPECT_EQ(router.count(), 0u);
    }
}

TEST_F(MapFetchTest, FetchesASavedObjectAgainWhenItIsToldTo) {
    map->setRefetchAfterSave(true);
    start({});
    const Reference<IObject> object = map->create(thing("typed"), noID);
    // The first round adds the object. By the second it has the id 5, so save() sends CMD_SETOBJ
    // instead.
    for (const unsigned command : {CMD_ADDOBJ, CMD_SETOBJ}) {
        asThing(object)->name = "typed";
        map->save(object, nullptr);
        router.reply(router.take(command, {20, 0}), thing("", 5));
        // The router may have changed what was typed, so its own version has to replace "typed"
        // after an add and after a set.
        router.reply(router.take(CMD_GETOBJ, {20, 0}), thing("corrected"));
        EXPECT_EQ(content(), "corrected ");
    }
}

} // namespace
