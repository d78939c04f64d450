/*
 * Drives an object map through fetching, notifications, saving, adding, removing, moving, polling
 * and closing. Typically a test starts the map, acts on it or notifies it, takes the request by
 * command and path, replies or refuses, and compares events, outcomes and content. In the diary +
 * is an added object, ~ a changed one, - a removed one and > a moved one, with its id. The router
 * counts requests that the test has not taken yet, so zero means that nothing more was sent.
 */
#include "api/routing/inturn.h"
#include "base/predicate.h"
#include "tests/api/container/maptest.h"
#include "wtk/winmgr/provider.h"

using nv::message;

// Activation alone sends nothing. The first listener sets off three requests at once, without
// waiting for an answer to any of them, and adding the same listener again sets off none.
TEST_F(MapTest, StartsWhenItIsActiveAndSomebodyListens) {
    map->activate();
    EXPECT_EQ(router.count(), 0u);
    map->addMapListener(diary.listener);
    EXPECT_EQ(router.count(), 3u);
    map->addMapListener(diary.listener);
    EXPECT_EQ(router.count(), 3u);
    router.take(CMD_GETPOLICIES, {20, 0});
    router.take(CMD_SUBSCRIBE, {20, 0});
    EXPECT_EQ(router.take(CMD_GETALL, {20, 0}).getU32(STD_DETAILS), 5u);
    // The map can be found by its path until close(), which also ends the subscription at the
    // router.
    EXPECT_EQ(getObjectMap(path), map);
    map->close();
    router.take(CMD_UNSUBSCRIBE, {20, 0});
    EXPECT_EQ(getObjectMap(path), nullptr);
}

TEST_F(MapTest, FetchesPageByPage) {
    start({thing("old", 1), thing("kept", 2)});
    EXPECT_EQ(content(), "old kept ");
    map->setFetchArgument(100, "too many");
    map->refreshAll(0);
    message first = router.take(CMD_GETALL, {20, 0}), answer = page({thing("renamed", 2), thing("new", 3)});
    EXPECT_EQ(first.getU32(STD_LIMIT), 100u);
    // An answer with a fetch id calls for a further request, which has to carry the id and the
    // page mark back.
    answer.setU32(STD_GETALLID, 7);
    answer.setMessageBytes(STD_NEXTPAGE, {'M', '2'});
    answer.setU32(STD_TOTAL, 50);
    router.reply(first, answer);
    // Object 1 is missing from this page but may still be on a later one, so its removal is not
    // told yet.
    EXPECT_EQ(diary.take(), "~2. +3 ");
    message second = router.take(CMD_GETALL, {20, 0});
    EXPECT_EQ(second.getU32(STD_GETALLID), 7u);
    EXPECT_EQ(second.getMessageBytes(STD_NEXTPAGE).size(), 2u);
    // The limit belongs to the start of a fetch, not to its further pages.
    EXPECT_FALSE(second.hasU32(STD_LIMIT));
    router.reply(second, page({thing("last", 4), thing("without id")}));
    // This answer has no fetch id and so ends the fetch. Now 1, which was on neither page, goes;
    // the thing without an id is passed over.
    EXPECT_EQ(diary.take(), "+4. = -1 ");
    EXPECT_EQ(content(), "renamed new last ");
}

TEST_F(MapTest, TellsWhyAFetchFailed) {
    start({thing("a", 1)});
    Diary failures;
    map->addFailureListener(failures.listener);
    map->setFetchArgument(1, "too many");
    auto* rows = static_cast<IRowSource*>(map->cast(IRowSource::castId));
    bool isOverLimit;

    map->refreshAll(0);
    router.refuse(router.take(CMD_GETALL, {20, 0}), ERROR_TOOMANY);
    EXPECT_EQ(failures.take(), "!14 ");
    // The failure empties the list with a single entry in the diary, instead of a -1 for the
    // object that was in it.
    EXPECT_EQ(diary.take(), "= ");
    EXPECT_EQ(content(), "");
    // For too many objects the status is the text given along with the limit; other refusals show
    // the error's own.
    EXPECT_EQ(rows->getStatus(&isOverLimit), "too many");
    EXPECT_TRUE(isOverLimit);
    // A notification must not put single objects into a list that could not be fetched.
    notify({thing("ignored", 2)});
    EXPECT_EQ(diary.take(), "");

    // reload() leaves out the limit, so that the whole list is asked for.
    rows->reload();
    message request = router.take(CMD_GETALL, {20, 0});
    EXPECT_FALSE(request.hasU32(STD_LIMIT));
    router.refuse(request, ERROR_NOTALLOWED);
    EXPECT_EQ(rows->getStatus(&isOverLimit), "ERROR: not permitted");
    EXPECT_FALSE(isOverLimit);
    map->removeFailureListener(failures.listener);
    // Removing a listener that is not registered ends the program. The statement runs in a child
    // process, so the test itself goes on.
    EXPECT_DEATH(map->removeFailureListener(failures.listener), "");
}

// A continued fetch whose id the router no longer knows starts over, without the id. A second
// refusal ends it with an empty list, since starting over each time could go on for ever.
TEST_F(MapTest, StartsAgainOnceWhenTheRouterForgotTheFetch) {
    start({thing("a", 1)});
    message answer = page({thing("a", 1)});
    answer.setU32(STD_GETALLID, 7);
    map->refreshAll(0);
    router.reply(router.take(CMD_GETALL, {20, 0}), answer);
    router.refuse(router.take(CMD_GETALL, {20, 0}), ERROR_UNKNOWNID);
    message again = router.take(CMD_GETALL, {20, 0});
    EXPECT_FALSE(again.hasU32(STD_GETALLID));
    router.refuse(again, ERROR_UNKNOWNID);
    EXPECT_EQ(router.count(), 0u);
    EXPECT_EQ(content(), "");
}

TEST_F(MapTest, FollowsNotifications) {
    start({thing("a", 1)});
    Diary ofOne;
    const Reference<IObject> renamed = map->find(1);
    map->addListener(renamed, ofOne.listener);
    // In order: 2 is new, 1 has changed, the thing without an id is skipped, 2 goes again, and for
    // the unknown 9 there is nothing to remove.
    notify({thing("b", 2), thing("renamed", 1), thing("nobody"), dead(2), dead(9)});
    EXPECT_EQ(diary.take(), "+2 ~1 -2 ");
    EXPECT_EQ(ofOne.take(), "~1 ");
    EXPECT_EQ(content(), "renamed ");
    router.notify(subscriber, {}); // something has changed
    // An empty notification doesn't say what has changed, so the whole list is fetched. The answer
    // is empty too, and 1 goes.
    router.reply(router.take(CMD_GETALL, {20, 0}));
    EXPECT_EQ(diary.take(), "-1 ");
    map->removeListener(renamed, ofOne.listener);
}

TEST_F(MapTest, KeepsToOneParent) {
    // With a field number the parent is sent as a field of the fetch, and notified things of
    // another parent are dropped, such as the one with 8 against 7.
    map->setParent(parentField.number, 7);
    start({});
    message own = thing("own", 1), other = thing("other", 2);
    own.setU32(parentField.tag(), 7);
    other.setU32(parentField.tag(), 8);
    notify({own, other, dead(1)});
    EXPECT_EQ(diary.take(), "+1 -1 ");
    map->refreshAll(0);
    EXPECT_EQ(router.take(CMD_GETALL, {20, 0}).getU32(parentField.tag()), 7u);

    Reference<IObjectMap> byPath = createObjectMap(Thing::make, path, false);
    // Without a field number the parent becomes the last part of the path: {20, 0} turns into {20,
    // 0, 7}. Refreshing by hand needs neither activation nor a listener.
    byPath->setParent(noID, 7);
    byPath->refreshAll(0);
    router.take(CMD_GETALL, {20, 0, 7});
}

TEST_F(MapTest, SavesWhatTheUserEdits) {
    start({thing("a", 1)});
    IObject* object = map->find(1);
    asThing(object)->name = "edited";
    map->save(object, outcome());
    message request = router.take(CMD_SETOBJ, {20, 0});
    EXPECT_EQ(request.getString(nameField.tag()), "edited");
    EXPECT_EQ(request.getU32(STD_ID), 1u);
    router.reply(request);
    EXPECT_EQ(outcomes, "done ");
    EXPECT_EQ(diary.take(), "~1 ");

    map->save(object, outcome());
    // The object already holds the refused edit, so besides the message a refusal has to bring the
    // list again.
    router.refuse(router.take(CMD_SETOBJ, {20, 0}), ERROR_EXISTS);
    EXPECT_EQ(outcomes, "done failed ");
    EXPECT_EQ(shownError, "Couldn't change edited - object already exists (7)");
    router.take(CMD_GETALL, {20, 0}); // to show again what the router has

    // A dynamic object is not sent at all.
    asThing(object)->dynamic = true;
    map->save(object, outcome());
    EXPECT_EQ(router.count(), 0u);
}

TEST_F(MapTest, LetsGoOfTheListenerOfARequestThatItDoesNotMake) {
    start({});
    const Reference<IObject> object = map->create(thing("new"), noID);
    // Each of these listeners holds a reference to the object. The count returns to its old value
    // only if the map lets go of both, though it sends nothing: the object has no id to remove,
    // and a dynamic one isn't saved.
    const auto holding = [&] { return bindFunction([object](IEvent*) {}); };
    const int before = object->getCount();
    map->remove(object, holding());
    asThing(object)->dynamic = true;
    map->save(object, holding());
    EXPECT_EQ(object->getCount(), before);
}

TEST_F(MapTest, AddsEachObjectOnce) {
    start({});
    const Reference<IObject> object = map->create(thing("new"), noID);
    // This save sends the add. The next one can't be sent yet, as the object has no id; it must
    // wait for the answer and not cause a second add.
    map->save(object, outcome());
    asThing(object)->name = "edited";
    map->save(object, outcome());
    message add = router.take(CMD_ADDOBJ, {20, 0}), answer;
    EXPECT_EQ(router.count(), 0u);
    notify({thing("new", 5)}); // the router is quicker to tell everybody than to answer
    answer.setU32(STD_ID, 5);
    router.reply(add, answer);
    // Object 5 is the one that was waiting, not a twin of it. The answer gives it the id, told as
    // +5, and the early notification is applied to it as ~5.
    EXPECT_EQ(diary.take(), "+5 ~5 ");
    EXPECT_EQ(map->find(5), object);
    EXPECT_EQ(outcomes, "done ");
    // Now the waiting save has an id to address, and goes out as a change.
    const message second = router.take(CMD_SETOBJ, {20, 0});
    EXPECT_EQ(second.getString(nameField.tag()), "edited");
    router.reply(second);
    EXPECT_EQ(outcomes, "done done ");
}

TEST_F(MapTest, RemovesAnObjectOnceItsAddIsAnswered) {
    start({});
    const Reference<IObject> object = map->create(thing("new"), noID);
    map->save(object, nullptr);
    map->remove(object, nullptr);
    // After the refusal there is nothing to remove at the router, so the waiting removal ends
    // without a request.
    router.refuse(router.take(CMD_ADDOBJ, {20, 0}), ERROR_BUSY);
    router.reply(router.take(CMD_GETALL, {20, 0}), page({}));
    EXPECT_EQ(router.count(), 0u);

    map->save(object, nullptr);
    map->save(object, nullptr); // is not worth sending any more
    map->remove(object, outcome());
    // The answer gives id 5 and frees what was waiting. The second save is skipped because a
    // removal follows it, which leaves a single request.
    router.reply(router.take(CMD_ADDOBJ, {20, 0}), thing("", 5));
    ASSERT_EQ(router.count(), 1u);
    const message removal = router.take(CMD_REMOVEOBJ, {20, 0});
    EXPECT_EQ(removal.getU32(STD_ID), 5u);
    router.reply(removal);
    EXPECT_EQ(outcomes, "done ");
    EXPECT_EQ(content(), "");
}

// The user presses Apply three times, the last time behind something else, and Remove.
TEST_F(MapTest, ARemovalEndsWithItsObjectAndNotWithTheNextAdd) {
    start({});
    const Reference<IObject> object = map->create(thing("new"), noID);
    Reference<Turn> between;
    for (int i = 0; i < 3; ++i) {
        // An unfinished turn holds up those behind it. The first save sends the add, the second
        // waits for its answer and the third also has this turn before it, so that Remove meets
        // saves in different stages of waiting.
        if (i == 2) between = new Turn(Deed::save, [](Turn*) {});
        const Reference<IRecordCopy> before = copyFields(object);
        asThing(object)->speed++;
        saveChange(object, before, nullptr);
    }
    router.reply(router.take(CMD_ADDOBJ, {20, 0}), thing("", 5));
    map->remove(object, nullptr);
    passTime(1);
    between->end(true);
    passTime(1);
    while (router.count() > 1) router.reply(router.take(CMD_SETOBJ, {20, 0}));
    router.reply(router.take(CMD_REMOVEOBJ, {20, 0}));
    // After its removal the object counts as new, so saving it makes an add. The removal of 5 is
    // used up by then and must not strike 6.
    map->save(object, nullptr); // a copy that the user keeps
    router.reply(router.take(CMD_ADDOBJ, {20, 0}), thing("", 6));
    passTime(1);
    EXPECT_EQ(router.count(), 0u);
    EXPECT_EQ(content(), "new ");
}

// Makes nothing of a message that doesn't tell the kind.
static void* makeOfKind(const message& m) { return m.hasU32(kindField.tag()) ? Thing::make(m) : nullptr; }

// The maker can't turn the notified things into objects, because they lack the kind. One of them
// may still concern the object whose add is unanswered, so they have to be kept until its id is
// known.
TEST_F(MapTest, KeepsNotificationsForAnObjectWhoseIDIsNotKnownYet) {
    map->close();
    map = createObjectMap(makeOfKind, path, true);
    start({});
    message fields = thing("new"), answer;
    fields.setU32(kindField.tag(), 1);
    const Reference<IObject> object = map->create(fields, noID);
    map->save(object, nullptr);
    notify({thing("renamed", 5), thing("other", 6)});
    EXPECT_EQ(diary.take(), "");
    answer.setU32(STD_ID, 5);
    router.reply(router.take(CMD_ADDOBJ, {20, 0}), answer);
    // The answer makes the new object 5, and the kept news of 5 is applied to it at once. That of
    // 6 comes to nothing.
    EXPECT_EQ(diary.take(), "+5 ~5 ");
    EXPECT_EQ(content(), "renamed ");
}

TEST_F(MapTest, FetchesTheListWhenANewObjectGetsNoID) {
    start({});
    const Reference<IObject> object = map->create(thing("new"), noID);
    map->save(object, outcome());
    map->save(object, outcome());
    // The add has succeeded, but its answer names no id. The waiting second save has nothing to
    // address and fails, and the list is fetched to get the object with its id.
    router.reply(router.take(CMD_ADDOBJ, {20, 0}));
    EXPECT_EQ(outcomes, "done failed ");
    router.reply(router.take(CMD_GETALL, {20, 0}), page({thing("new", 5)}));
    EXPECT_EQ(router.count(), 0u);
    EXPECT_EQ(content(), "new ");
}

TEST_F(MapTest, RemovesAndRefreshesSingleObjects) {
    start({thing("a", 1), thing("b", 2), thing("c", 3)});
    const Reference<IObject> a = map->find(1), b = map->find(2);
    map->remove(a, outcome());
    map->remove(b, outcome());
    router.reply(router.take(CMD_REMOVEOBJ, {20, 0}));
    router.refuse(router.take(CMD_REMOVEOBJ, {20, 0}),
                  ERROR_UNKNOWNID); // gone already: its notification will come
    // The refused removal reports neither done nor failed, and object 2 stays in the map for now.
    EXPECT_EQ(outcomes, "done ");
    EXPECT_EQ(diary.take(), "-1 ");
    EXPECT_FALSE(a->hasID());

    map->refresh(b, 8);
    message request = router.take(CMD_GETOBJ, {20, 0});
    EXPECT_EQ(request.getU32(STD_DETAILS), 8u);
    // The answer carries no id; it belongs to b because b's request is being answered.
    router.reply(request, thing("fresh"));
    EXPECT_EQ(content(), "fresh c ");
    map->refresh(b, 0);
    // When a single fetch finds the id unknown the object is taken out at once, unlike after the
    // refused removal.
    router.refuse(router.take(CMD_GETOBJ, {20, 0}), ERROR_UNKNOWNID);
    EXPECT_EQ(diary.take(), "~2 -2 ");
}

TEST_F(MapTest, WhatIsSaidOfAFormerIDIsNotAboutTheObjectThatWasAddedAnew) {
    start({thing("old", 1)});
    const Reference<IObject> object = map->find(1);
    // Two fetches and a removal for id 1 are under way when the router tells that 1 is gone.
    // Saving the object then adds it anew.
    for (int i = 0; i < 2; ++i) map->refresh(object, 0);
    map->remove(object, nullptr);
    message dead = thing("", 1);
    dead.setU32(STD_DEAD, 1);
    notify({dead});
    asThing(object)->name = "kept";
    map->save(object, nullptr);
    const message first = router.take(CMD_GETOBJ, {20, 0}), second = router.take(CMD_GETOBJ, {20, 0});
    const message removal = router.take(CMD_REMOVEOBJ, {20, 0});
    router.reply(router.take(CMD_ADDOBJ, {20, 0}), thing("", 5));
    // These late answers are about 1, while the object is 5 by now. The old name must not
    // overwrite the new one, and the unknown id must not take the object out.
    router.reply(removal);
    router.reply(first, thing("old"));
    router.refuse(second, ERROR_UNKNOWNID);
    EXPECT_EQ(content(), "kept ");
}

// While a removal waits for its turn, somebody else may remove the object, and its id may go to a new one.
TEST_F(MapTest, RemovesNothingElseUnderAFormerID) {
    start({thing("old", 1)});
    // Holds the removal back while id 1 passes from the old object to a new one.
    const Reference<Turn> earlier = new Turn(Deed::save, [](Turn*) {});
    map->remove(map->find(1), outcome());
    notify({dead(1)});
    notify({thing("new", 1)});
    earlier->end(true);
    passTime(1);
    // When its turn comes, the removal has lost its object. Sent now it would hit the new 1, so it
    // is dropped, without a message to the user.
    EXPECT_EQ(router.count(), 0u);
    EXPECT_EQ(content(), "new ");
    EXPECT_EQ(shownError, "");
}

TEST_F(MapTest, ProvidesObjectsForWindowsThatOpenAgain) {
    struct Consumer : IObjectConsumer {
        void consume(IWindowProducer* object) override {
            names += object ? static_cast<IObject*>(object)->toString() + " " : string("none ");
        }
        string names;
    };
    const Reference<Consumer> consumer = new Consumer;
    for (unsigned id : {4, 5, 6}) lookupObject(string("\24\0\0\0", 4), "", id, consumer);
    router.reply(router.take(CMD_GETOBJ, {20, 0}), thing("found"));
    router.refuse(router.take(CMD_GETOBJ, {20, 0}), ERROR_UNKNOWNID);
    // Object 6 has had no answer. After this time its lookup is given up, and the consumer gets no
    // object.
    passTime(5000);
    // Object 4 is known by now and is handed over without a further answer from the router.
    lookupObject(string("\24\0\0\0", 4), "", 4, consumer);
    // No map has this type, and consume() isn't called for it: five lookups give four names.
    lookupObject("elsewhere", "", 4, consumer);
    EXPECT_EQ(consumer->names, "found none none found ");
}

TEST_F(MapTest, OnlyTheRouterCanSayThatAnObjectHasGone) {
    struct Consumer : IObjectConsumer {
        void consume(IWindowProducer* object) override { answers += object ? "found " : "gone "; }
        // Tells a lookup without a proper answer from an object that is gone. 4 is refused as
        // unknown and so is gone; 5 is refused as busy and 6 runs out of time, which both count as
        // failed.
        void lookupFailed() override { answers += "failed "; }
        string answers;
    };
    const Reference<Consumer> consumer = new Consumer;
    for (unsigned id : {4, 5, 6}) lookupObject(map->getObjectType(), "", id, consumer);
    for (unsigned error : {ERROR_UNKNOWNID, ERROR_BUSY})
        router.refuse(router.take(CMD_GETOBJ, {20, 0}), error);
    passTime(5000);
    EXPECT_EQ(consumer->answers, "gone failed failed ");
}

TEST_F(MapTest, NeverSendsACommandThatItDoesNotHave) {
    struct Consumer : IObjectConsumer {
        void consume(IWindowProducer* object) override { answers += object ? "found " : "none "; }
        string answers;
    };
    start({thing("a", 1)});
    // With noID for a command the map has none, and whatever needs that command must not reach the
    // router.
    for (auto set : {&IObjectMap::setGetAllCommand, &IObjectMap::setGetObjectCommand,
                     &IObjectMap::setSetCommand, &IObjectMap::setAddCommand, &IObjectMap::setRemoveCommand})
        (map->*set)(noID, false);
    const Reference<IObject> object = map->find(1), added = map->create(thing("new"), noID);
    const Reference<Consumer> consumer = new Consumer;
    map->refreshAll(0);
    map->refresh(object, 0);
    map->remove(object, outcome());
    map->save(added, outcome());
    map->save(object, outcome());
    lookupObject(map->getObjectType(), "", 2, consumer);
    EXPECT_EQ(router.count(), 0u);
    // Removing and adding report nothing.
    EXPECT_EQ(outcomes, "done "); // of the change: windows are read-only then
    EXPECT_EQ(consumer->answers, "none ");
}

TEST_F(MapTest, PollsWhileSomebodyListens) {
    map->setRefresh(1000, 0x10);
    start({thing("a", 1)});
    passTime(999);
    EXPECT_EQ(router.count(), 0u);
    passTime(1);
    message request = router.take(CMD_GETALL, {20, 0});
    EXPECT_EQ(request.getU32(STD_DETAILS), 0x10u);
    // The list asked for above is still unanswered.
    passTime(5000); // a slow router isn't asked twice
    EXPECT_EQ(router.count(), 0u);
    router.reply(request, page({thing("a", 1)}));

    // An object whose window is open is asked for every second.
    map->addListener(map->find(1), diary.listener);
    // Listening to a single object fetches it at once, not just at the next tick.
    message single = router.take(CMD_GETOBJ, {20, 0});
    map->removeListener(nullptr, diary.listener);
    // The request for the object is still unanswered, so this second brings the list alone.
    passTime(1000);
    router.take(CMD_GETALL, {20, 0});
    EXPECT_EQ(router.count(), 0u);
    router.reply(single, thing("a"));
    passTime(1000);
    // Now the list is unanswered, so the one request is for the object.
    EXPECT_EQ(router.count(), 1u);
    map->removeListener(map->find(1), diary.listener);
    // With the last listener gone, nothing may go on polling.
    EXPECT_EQ(countTimers(), 0u);
}

TEST_F(MapTest, NamesItsObjectsAsChoices) {
    start({thing("ether1", 1), thing("ether2", 2), thing("ether4", 3), thing("ether", 4)});
    // 1, 2 and 4 are taken, so the number is 3. The next line shows that a number is added even if
    // the bare name is free, and that a long name isn't cut.
    EXPECT_EQ(map->makeUniqueName("ether"), "ether3");
    EXPECT_EQ(map->makeUniqueName("a name that is longer than most"), "a name that is longer than most1");

    struct : Predicate {
        bool test(const void* object) override {
            ++tests;
            return static_cast<const Thing*>(object)->name != "ether1";
        }
        int tests = 0;
    } notTheFirst;
    const Reference<IEnum> choices = map->createEnum(&notTheFirst);
    EXPECT_TRUE(choices->offers(2));
    EXPECT_FALSE(choices->offers(1));
    // offers() tests the object asked for and doesn't walk the map: two calls, two tests.
    EXPECT_EQ(notTheFirst.tests, 2); // no other object was looked at
    EXPECT_TRUE(map->getEnum()->offers(1));
    EXPECT_FALSE(map->getEnum()->offers(9));
    vector<unsigned> ids;
    choices->values(ids);
    EXPECT_TRUE(ids == (vector<unsigned>{2, 3, 4}));
    string name;
    EXPECT_TRUE(choices->name(3, &name));
    EXPECT_EQ(name, "ether4");
    EXPECT_FALSE(choices->name(9, &name));
    Diary changes;
    choices->getEventSource()->addListener(changes.listener);
    // The predicate holds back the change of ether1 but not its removal, so a listener of the
    // choices may hear of an id that was not offered.
    notify({thing("ether1", 1), thing("renamed", 2), dead(1)});
    EXPECT_EQ(changes.take(), "~2 -1 ");
    choices->getEventSource()->removeListener(changes.listener);
}

TEST_F(MapTest, KeepsNoTimerOnceItIsClosed) {
    map->setRefresh(1000, 1);
    start({thing("a", 1)});
    const Reference<IObject> object = map->find(1);
    map->close();
    // On an open map with an interval, a new listener starts polling. After close() neither this
    // nor a new interval may do so, as nothing would stop the timer.
    map->addListener(object, diary.listener); // by a window that opens too late
    map->setRefresh(500, 1);
    passTime(20000); // the rest of its handler's number
    EXPECT_EQ(countTimers(), 0u);
    map->removeListener(object, diary.listener);
}

TEST_F(MapTest, AddsOnlyOnceWhatWasBeingAddedWhenItWasClosed) {
    const Reference<IObject> object = map->create(thing("new"), noID);
    map->save(object, nullptr);
    const message add = router.take(CMD_ADDOBJ, {20, 0});
    map->close();
    // Closing must not forget the add under way, or this save would add the object a second time.
    // It waits for the id instead and becomes a change of 5.
    map->save(object, outcome()); // its window is still open
    router.reply(add, thing("", 5));
    const message change = router.take(CMD_SETOBJ, {20, 0});
    EXPECT_EQ(change.getU32(STD_ID), 5u);
    router.reply(change);
    EXPECT_EQ(outcomes, "done ");
    EXPECT_EQ(content(), "");
}

TEST_F(MapTest, TellsARefusalThatComesAfterItWasClosed) {
    start({thing("a", 1)});
    map->save(map->find(1), outcome());
    map->refreshAll(0);
    const message save = router.take(CMD_SETOBJ, {20, 0}), fetch = router.take(CMD_GETALL, {20, 0});
    // Keeps the old map for the check at the end, as makeOrdered() puts another in its place.
    const Reference<IObjectMap> closed = map;
    makeOrdered();
    router.take(CMD_UNSUBSCRIBE, {20, 0});
    router.reply(fetch, page({thing("late", 2)}));
    router.refuse(save, ERROR_BUSY);
    EXPECT_EQ(shownError, "Couldn't change a - busy (12)");
    EXPECT_EQ(outcomes, "failed ");
    // A closed map doesn't fetch the list again after a refusal, but the user still learns that
    // the save failed.
    EXPECT_EQ(router.count(), 0u);
    // The one reference is the test's own: finished requests must not keep a closed map alive.
    EXPECT_EQ(closed->getCount(), 1);
}

TEST_F(MapTest, IsFoundByItsPath) {
    static const unsigned deeper[] = {20, 0, 1, noID}, nowhere[] = {noID};
    // Two maps may share a path. The first is found as long as it is open, then the second takes
    // over. A longer path with the same beginning finds neither.
    const Reference<IObjectMap> second = createObjectMap(Thing::make, path, true);
    EXPECT_EQ(getObjectMap(path), map);
    EXPECT_EQ(getObjectMap(deeper), nullptr);
    map->close();
    EXPECT_EQ(getObjectMap(path), second);
    second->close();
    EXPECT_EQ(getObjectMap(path), nullptr);

    // A map with an empty path has no type, and isn't found even by that same path.
    const Reference<IObjectMap> local = createObjectMap(Thing::make, nowhere, true);
    EXPECT_EQ(local->getObjectType(), "");
    EXPECT_EQ(getObjectMap(nowhere), nullptr);
    local->refreshAll(0); // reaches nobody
}

TEST_F(MapTest, LetsObjectsGoWhileItIsWalked) {
    for (bool ordered : {false, true}) {
        if (ordered) {
            makeOrdered();
            router.take(CMD_UNSUBSCRIBE, {20, 0});
        }
        start({thing("a", 1), thing("b", 2), thing("c", 3)});
        string names;
        const Reference<IObjectIterator> objects = map->iterate();
        while (IObject* object = objects->next()) {
            names += object->toString();
            // Erases the very object that the iterator stands on. It must still reach the next
            // one, in both kinds of map.
            map->erase(object->getID(), object);
        }
        EXPECT_EQ(names, "abc");
        EXPECT_EQ(objects->next(), nullptr);
    }
}

TEST_F(MapTest, IsWalkedAgainWithWhatItHoldsByThen) {
    for (bool ordered : {false, true}) {
        if (ordered) {
            makeOrdered();
            router.take(CMD_UNSUBSCRIBE, {20, 0});
        }
        start({thing("a", 1), thing("c", 3)});
        const Reference<IObjectIterator> objects = map->iterate();
        EXPECT_EQ(objects->next()->toString(), "a");
        map->erase(1, map->find(1));
        notify({thing("b", 2)});
        objects->reset();
        string names;
        while (IObject* object = objects->next()) names += object->toString();
        // The plain map goes by id, 2 before 3. The ordered one puts b, which names no successor,
        // at the end.
        EXPECT_EQ(names, ordered ? "cb" : "bc");
    }
}

TEST_F(MapTest, SurvivesListenersThatCloseIt) {
    start({thing("a", 1)});
    const Reference<EventListener> closer = bindFunction([this](IEvent*) { map->close(); });
    map->addMapListener(closer);
    // The event for b closes the map in the middle of the notification, and c must not be put into
    // a closed map.
    notify({thing("b", 2), thing("c", 3)});
    EXPECT_EQ(content(), "");
    map->removeMapListener(closer);
}

TEST_F(MapTest, KeepsItsObjectsWhenAListenerFetchesAgain) {
    start({thing("a", 1)});
    bool again = true;
    const Reference<EventListener> listener = bindFunction([&](IEvent* event) {
        const bool settled = dynamic_cast<IEnumEvent*>(event)->getType() == IEnumEvent::Settled;
        // The exchange lets this happen once; otherwise each settled list could fetch the next.
        if (settled && std::exchange(again, false)) map->refreshAll(0);
    });
    map->addMapListener(listener);
    map->refreshAll(0);
    router.reply(router.take(CMD_GETALL, {20, 0}), page({thing("a", 1), thing("no id")}));
    // The new fetch began inside an event of the old one and hasn't met a yet. Finishing the old
    // one must not take a for missing.
    EXPECT_EQ(content(), "a ");
    EXPECT_EQ(router.count(), 1u);
}

TEST_F(MapTest, KeepsTheRoutersOrder) {
    makeOrdered();
    start({thing("c", 7), thing("a", 3), thing("d", 9)});
    auto* rows = static_cast<IRowSource*>(map->cast(IRowSource::castId));
    EXPECT_EQ(content(), "c a d ");
    vector<unsigned> ids;
    map->collectIDs(ids);
    // Ids are collected in ascending order, not in the router's.
    EXPECT_TRUE(ids == (vector<unsigned>{3, 7, 9}));
    // The level is the place counted from 0, and the last row has no next id.
    EXPECT_EQ(rows->getLevel(map->find(9)), 2);
    EXPECT_EQ(rows->getNextID(map->find(9)), noID);

    notify({thing("b", 4, 9)}); // new, before d
    notify({thing("c", 7)});    // to the end
    EXPECT_EQ(content(), "a b d c ");
    // An object that changes its place is told twice, as changed and as moved.
    EXPECT_EQ(diary.take(), "+4 ~7 >7 ");
    notify({thing("c", 7, 7), thing("a", 3, 4)}); // before itself, and where it was
    EXPECT_EQ(content(), "a b d c ");
    // Neither object ends up elsewhere, so no > appears.
    EXPECT_EQ(diary.take(), "~7 ~3 ");

    map->refreshAll(0);
    router.reply(router.take(CMD_GETALL, {20, 0}),
                 page({thing("d", 9), thing("d", 9), thing("a", 3), thing("c", 7)}));
    // The repeated d counts once, and b goes because the answer lacks it.
    EXPECT_EQ(content(), "d a c ");
    EXPECT_EQ(rows->getLevel(map->find(3)), 1);
}

TEST_F(MapTest, MovesObjects) {
    makeOrdered();
    start({thing("a", 1), thing("b", 2), thing("c", 3)});
    map->move(map->find(3), 1, outcome());
    message request = router.take(CMD_MOVEOBJ, {20, 0});
    EXPECT_EQ(request.getU32(STD_NEXTID), 1u);
    // The list keeps its order until the router agrees.
    EXPECT_EQ(content(), "a b c ");
    router.reply(request);
    EXPECT_EQ(content(), "c a b ");
    map->move(map->find(3), noID, outcome());
    request = router.take(CMD_MOVEOBJ, {20, 0});
    // The end of the list is asked for by leaving out the next id.
    EXPECT_FALSE(request.hasU32(STD_NEXTID));
    // A text sent with the refusal replaces the error's usual one, but the number is still shown.
    router.refuse(request, ERROR_BUSY, "try later");
    EXPECT_EQ(outcomes, "done failed ");
    EXPECT_EQ(shownError, "Couldn't move c - try later (12)");
    router.take(CMD_GETALL, {20, 0});
    // Moving an object before itself changes nothing and isn't sent.
    map->move(map->find(3), 3, outcome());
    EXPECT_EQ(router.count(), 0u);

    const Reference<IObject> object = map->create(thing("new"), noID);
    map->save(object, nullptr);
    EXPECT_EQ(router.take(CMD_ADDOBJ, {20, 0}).getU32(STD_NEXTID), noID);
}
