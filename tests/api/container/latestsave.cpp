// What the router said before it had an object's latest save leaves that object alone.
#include "api/object/savechange.h"
#include "api/routing/inturn.h"
#include "tests/api/container/maptest.h"

namespace {

// Each test chooses the order in which answers and notifications arrive around a save. The rule
// under test: news that may be older than an object's latest save does not change the object, and
// once that save is answered, a single fetch makes up for what was passed over.
class LatestSaveTest : public MapTest {
protected:
    LatestSaveTest() { start({thing("a", 1), thing("b", 2)}); }

    message take(unsigned command) { return router.take(command, {20, 0}); }
    // Returns the request unanswered, so the save stays open until the test replies to it.
    message saveAs(const string& name, unsigned id = 1) {
        asThing(map->find(id))->name = name;
        map->save(map->find(id), nullptr);
        return take(CMD_SETOBJ);
    }
    // Call it once the last save is answered. This fetch was sent after that, so its answer is
    // newer than the save: it must show, and leave nothing more to ask.
    void expectOneFetch(unsigned id, const string& told) {
        ASSERT_EQ(router.count(), 1u);
        const message request = take(CMD_GETOBJ);
        EXPECT_EQ(request.getU32(STD_ID), id);
        router.reply(request, thing(told, id));
        EXPECT_EQ(map->find(id)->toString(), told);
        EXPECT_EQ(router.count(), 0u);
    }
};

TEST_F(LatestSaveTest, AnOlderFetchMovesOnlyTheOtherRows) {
    // The fetch goes out before the save, so its "a" is stale in both rounds, whether the save is
    // answered after the page or before it.
    for (const bool isOvertaken : {false, true}) {
        map->refreshAll(0);
        const message fetch = take(CMD_GETALL), save = saveAs("saved");
        if (isOvertaken) router.reply(save);
        // The name differs by round, or the second page could not be seen to change row 2.
        const string other = isOvertaken ? "d" : "c";
        router.reply(fetch, page({thing(other, 2), thing("a", 1)}));
        EXPECT_EQ(content(), "saved " + other + " ");
        if (!isOvertaken) {
            EXPECT_EQ(diary.take(), "~2. = ") << "the table hears that the page has ended";
            // The fetch that makes up for row 1 waits for the save's answer.
            EXPECT_EQ(router.count(), 0u);
            router.reply(save);
        }
        expectOneFetch(1, "corrected");
    }
}

TEST_F(LatestSaveTest, ALaterPageIsAsOldAsItsFetch) {
    map->refreshAll(0);
    const message fetch = take(CMD_GETALL);
    router.reply(saveAs("saved", 2));
    message first = page({thing("a", 1)});
    // This id says that more pages follow.
    first.setU32(STD_GETALLID, 7);
    router.reply(fetch, first);
    // The request for this page goes out after the save was answered, yet it continues a fetch
    // from before the save, so its "b" is stale too.
    router.reply(take(CMD_GETALL), page({thing("b", 2)}));
    EXPECT_EQ(content(), "a saved ");
    expectOneFetch(2, "corrected");
}

TEST_F(LatestSaveTest, SingleFetchesAndNotificationsWaitForTheLastOfSeveralSaves) {
    map->refresh(map->find(1), 0);
    const message fetch = take(CMD_GETOBJ), first = saveAs("first"), second = saveAs("second");
    router.reply(fetch, thing("a", 1));
    router.reply(first);
    // The second save is still open, so row 1 takes neither the earlier fetch nor this, while row
    // 2 changes at once.
    notify({thing("first", 1), thing("c", 2)});
    EXPECT_EQ(content(), "second c ");
    EXPECT_EQ(router.count(), 0u);
    router.reply(second);
    expectOneFetch(1, "corrected");
    // With no save or fetch open, a notification counts again.
    notify({thing("later", 1)});
    EXPECT_EQ(content(), "later c ");
}

TEST_F(LatestSaveTest, AFetchThatWasToMakeUpIsMadeUpForInItsTurn) {
    const message first = saveAs("first");
    notify({thing("a", 1)});
    router.reply(first);
    const message fetch = take(CMD_GETOBJ);
    router.reply(saveAs("second"));
    // This fetch was to make up for the notification, but it was sent before the second save. Its
    // "first" is therefore passed over as well, and one more fetch follows.
    router.reply(fetch, thing("first", 1));
    EXPECT_EQ(content(), "second b ");
    expectOneFetch(1, "corrected");
}

// By then only the second save's change is noted, so nothing else keeps what the first one has brought.
TEST_F(LatestSaveTest, AFetchFromBeforeAnAcceptedSaveSparesItAlsoDuringTheNext) {
    const Reference<IObject> object = map->find(1);
    map->refreshAll(0);
    const message fetch = take(CMD_GETALL);
    // The copy must be taken before the edit, since it stands for the object as it was.
    const auto change = [&](auto&& enter) {
        const Reference<IRecordCopy> before = copyFields(object);
        enter(*asThing(object));
        saveChange(object, before, nullptr);
        return take(CMD_SETOBJ);
    };
    router.reply(change([](Thing& thing) { thing.speed = 7; }));
    const message second = change([](Thing& thing) { thing.name = "second"; });
    message old = thing("a", 1);
    old.setU32(speedField.tag(), 0);
    // The page knows neither change. Speed 0 would undo the first save, which is accepted, and "a"
    // the second, which is still open.
    router.reply(fetch, page({old}));
    EXPECT_EQ(asThing(object)->speed, 7u);
    EXPECT_EQ(object->toString(), "second");
    router.reply(second);
    expectOneFetch(1, "corrected");
}

TEST_F(LatestSaveTest, TheFetchAfterARefusalSparesTheNextSave) {
    router.refuse(saveAs("refused"), ERROR_BUSY);
    const message fetch = take(CMD_GETALL), save = saveAs("saved");
    // Row 1 is spared, but the page still counts as the whole list: row 2 is not in it and goes.
    router.reply(fetch, page({thing("a", 1)}));
    EXPECT_EQ(content(), "saved ");
}

TEST_F(LatestSaveTest, AnObjectThatIsSetAsideIsSparedToo) {
    const Reference<IObject> object = map->find(1);
    saveAs("saved");
    map->refreshAll(0);
    router.refuse(take(CMD_GETALL), ERROR_TOOMANY);
    // The save has had no answer, so this may be older, and the object keeps its name even though
    // the list was refused.
    notify({thing("a", 1)});
    EXPECT_EQ(object->toString(), "saved");
}

TEST_F(LatestSaveTest, ARemovalCountsAndLeavesNothingToFetch) {
    map->refreshAll(0);
    const message fetch = take(CMD_GETALL), first = saveAs("saved"), second = saveAs("saved", 2);
    // Only the fields are held back by an open save. The "a" is passed over, but the removal
    // counts.
    notify({thing("a", 1), dead(1)});
    // The page is older than the save of row 2, yet a row that it lacks goes all the same.
    router.reply(fetch, page({}));
    EXPECT_EQ(content(), "");
    router.reply(first);
    router.reply(second);
    EXPECT_EQ(router.count(), 0u);
}

TEST_F(LatestSaveTest, TheListIsFetchedWhereTheObjectAloneCannotBe) {
    for (const bool hasCommand : {true, false}) {
        // The second round has no command for a single object, so the map turns to the list at
        // once and not after a refused CMD_GETOBJ.
        if (!hasCommand) map->setGetObjectCommand(noID, false);
        const message save = saveAs("saved");
        notify({thing("a", 1)});
        router.reply(save);
        if (hasCommand) router.refuse(take(CMD_GETOBJ), ERROR_BUSY);
        ASSERT_EQ(router.count(), 1u);
        router.reply(take(CMD_GETALL), page({thing("corrected", 1)}));
        EXPECT_EQ(content(), "corrected ");
    }
}

// For a single object, ERROR_NOTIMP is no refusal: the list brings what the object lacks. But where nothing
// tells of changes either, a save that waited for them would never be sent.
TEST_F(LatestSaveTest, ARouterThatTellsNoSingleObjectsTakesTheirChanges) {
    const Reference<IObject> object = map->find(1);
    const auto rename = [&](const string& name) {
        const Reference<IRecordCopy> before = copyFields(object);
        asThing(object)->name = name;
        saveChange(object, before, outcome());
    };
    rename("first");
    const message save = take(CMD_SETOBJ);
    notify({thing("another's", 1)});
    router.reply(save);
    // This save comes behind the fetch that makes up for "another's". When that is refused, the
    // list is asked in its place, and after its page the save goes out.
    rename("second");
    router.refuse(take(CMD_GETOBJ), ERROR_NOTIMP);
    router.reply(take(CMD_GETALL), page({thing("another's", 1)}));
    router.reply(take(CMD_SETOBJ));
    EXPECT_EQ(outcomes, "done done ");

    router.refuse(subscription, ERROR_NOTIMP);
    // Without a subscription the save follows the refused CMD_GETOBJ directly, before the list has
    // been answered.
    rename("third");
    router.refuse(take(CMD_GETOBJ), ERROR_NOTIMP);
    const message third = take(CMD_SETOBJ);
    EXPECT_EQ(third.getString(nameField.tag()), "third");
    router.reply(third);
    router.reply(take(CMD_GETALL), page({thing("third", 1)}));
    EXPECT_EQ(outcomes, "done done done ");
    // None of the refusals with ERROR_NOTIMP is shown to the user.
    EXPECT_EQ(shownError, "");
    EXPECT_EQ(router.count(), 0u);
}

// Then the router has told of all that the Undo has changed.
TEST_F(LatestSaveTest, OneAnswerAfterAnUndoServesTheWholeList) {
    static const unsigned history[] = {17, noID};
    const auto change = [&](unsigned id) {
        const Reference<IObject> object = map->find(id);
        const Reference<IRecordCopy> before = copyFields(object);
        asThing(object)->speed++;
        saveChange(object, before, nullptr);
        passTime(0);
    };
    for (const bool isPolled : {false, true}) {
        if (isPolled) {
            // The second round uses a map that polls every 1000 ms. The old map's unsubscription
            // is taken out, so that it is not counted below.
            map->close();
            take(CMD_UNSUBSCRIBE);
            map = createObjectMap(Thing::make, path, true);
            map->setRefresh(1000, 0);
            map->activate();
            map->addMapListener(diary.listener);
            take(CMD_GETPOLICIES);
            router.reply(take(CMD_GETALL), page({thing("a", 1), thing("b", 2)}));
        }
        requestInTurn(1, history, {}, nullptr, Deed::history);
        router.reply(router.take(1, {17}));
        if (isPolled) {
            passTime(1000);
            // This poll was sent after the Undo, so no object needs a fetch of its own before its
            // save.
            router.reply(take(CMD_GETALL), page({thing("a", 1), thing("b", 2)}));
        } else {
            change(1);
            // The Undo may have changed the object, so it is fetched before it is saved, and the
            // save then carries the name "undone".
            router.reply(take(CMD_GETOBJ), thing("undone", 1));
            const message save = take(CMD_SETOBJ);
            EXPECT_EQ(save.getString(nameField.tag()), "undone");
            router.reply(save);
        }
        change(2);
        // The one request is the save itself: row 2 is not fetched first, although only row 1 was
        // asked for since the Undo.
        EXPECT_EQ(router.count(), 1u);
        router.reply(take(CMD_SETOBJ));
        change(1);
        router.reply(take(CMD_SETOBJ));
    }
}

// As the lists of rules, queues and interfaces do: their settings come only by notifications.
TEST_F(LatestSaveTest, APollForCountersMakesUpForNothing) {
    constexpr unsigned counters = 2;
    map->setRefresh(1000, counters);
    router.reply(take(CMD_GETALL), page({thing("a", 1), thing("b", 2)}));
    const message save = saveAs("saved");
    notify({thing("corrected", 1)});
    // This goes out after the save, but it asks for counters only, so its page cannot stand in for
    // the "corrected" that was passed over.
    map->refreshAll(counters);
    const message poll = take(CMD_GETALL);
    router.reply(save);
    router.reply(poll, page({thing("saved", 1), thing("b", 2)}));
    // The fetch of the object is still wanted after the poll's answer. Once it is refused, the
    // list is asked for the standard details too.
    router.refuse(take(CMD_GETOBJ), ERROR_BUSY);
    ASSERT_EQ(router.count(), 1u);
    EXPECT_EQ(take(CMD_GETALL).getU32(STD_DETAILS), standardDetails | counters);
}

} // namespace
