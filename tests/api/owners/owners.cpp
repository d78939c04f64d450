/*
 * Drives the owners of single objects (holder, action, query, setup, single command and terminal)
 * against a simulated router and clock. An owner's request waits until the test takes it and then
 * replies, refuses or leaves it unanswered, so answers can arrive late or out of order. What
 * listeners hear is collected as short texts, in which the order of events counts as much as their
 * number. The recurring rule is that an old answer must not undo newer input, and that a run which
 * the router did start gets cancelled. An owner has to be closed before its test ends, or the
 * objects would still be held.
 */
#include <gtest/gtest.h>

#include "api/object/savechange.h"
#include "api/owners/iobjectaction.h"
#include "api/owners/iobjectholder.h"
#include "api/owners/iobjectquery.h"
#include "api/owners/isetupmanager.h"
#include "api/owners/isingleowner.h"
#include "api/routing/inturn.h"
#include "api/routing/showerror.h"
#include "base/listeners.h"
#include "tests/api/clock.h"
#include "tests/api/thing.h"
#include "tests/print.h"
#include "wtk/winmgr/provider.h"

using nv::message;

static const unsigned path[] = {24, 1, noID};
// Lives outside the fixture because the error box that fills it captures nothing. The fixture
// clears it, so no text is carried over from the test before.
static string shownError;

static message withID(unsigned id) {
    message m;
    m.setU32(STD_ID, id);
    return m;
}

// Takes the message by value, so the mark is set on a copy.
static message finished(message m = {}) {
    m.setBool(STD_FINISHED, true);
    return m;
}

namespace {

// The owners of single objects, each with a thing or two.
class OwnerTest : public testing::Test {
protected:
    OwnerTest() {
        setErrorBox([](const string&, const string& text) { shownError = text; });
        shownError.clear();
    }
    ~OwnerTest() override { // a closed owner goes when nobody holds it, and lets its objects go
        // The derived fixture has closed its owner and dropped its reference by now, since its
        // destructor and members go before this body runs. A count of 1 is the fixture's own
        // reference; more means that something still holds the object.
        EXPECT_EQ(first->getCount(), 1);
        EXPECT_EQ(second->getCount(), 1);
    }

    Reference<EventListener> outcome(const char* name = "") {
        // Captures the fixture and the bare name pointer, so the name has to be a literal or live
        // as long as the listener. Two listeners with different names show which run an event
        // belongs to.
        return bindFunction([this, name](IEvent* event) {
            outcomes += string(name) + (dynamic_cast<IObjectEvent*>(event)->isFailed() ? "failed " : "done ");
        });
    }

    // Of a tool that has just been started.
    void expectEndWithoutAnAnswer() {
        // The request is kept unanswered past the 60000 ms limit, which ends the run with a
        // timeout. When the router answers after all, its run 5 exists and has to be cancelled,
        // but the listener is not told a second time.
        const message start = router.take(CMD_START, {24, 1});
        passTime(60000);
        EXPECT_EQ(shownError, "Couldn't start - timeout (13)");
        EXPECT_EQ(states, "on off ");
        router.reply(start, withID(5)); // so the router works after all
        EXPECT_EQ(router.take(CMD_CANCEL, {24, 1}).getU32(STD_ID), 5u);
        EXPECT_EQ(outcomes, "failed ");
    }

    Router router;
    Reference<IObject> first = static_cast<IObject*>(Thing::make(thing("first")));
    Reference<IObject> second = static_cast<IObject*>(Thing::make(thing("second")));
    Diary diary;
    string outcomes, states;
    Reference<EventListener> state = bindFunction([this](IEvent* event) {
        states += dynamic_cast<IRunningEvent*>(event)->isRunning() ? "on " : "off ";
    });
};

class HolderTest : public OwnerTest {
protected:
    // Some tests close the holder themselves, so closing it again here has to do no harm.
    ~HolderTest() override { holder->close(); }
    Reference<IObjectHolder> holder = createObjectHolder(first, path);
};

class ActionTest : public OwnerTest {
protected:
    ActionTest() { action->setStateListener(state); }
    ~ActionTest() override { action->close(); }
    Reference<IObjectAction> action = createObjectAction(first, second, path);
};

class QueryTest : public OwnerTest {
protected:
    QueryTest() {
        query->setStateListener(state);
        query->setStartCommand(CMD_START, true);
        query->setCancelCommand(CMD_CANCEL, true);
        query->addResultListener(diary.listener);
    }
    ~QueryTest() override {
        // Tests that let the query go set the reference to null, and there is nothing left to
        // close then.
        if (query) query->close();
    }
    // The last argument limits the rows that are kept: of three rows that arrive, the newest two
    // stay. second takes on the values of the last row.
    Reference<IObjectQuery> query = createObjectQuery(first, makeFactory(), second, path, false, 2);

private:
    // The factory of a map that is made for this only.
    static IObjectFactory* makeFactory() {
        // The path holds just its end mark. Both statics last until the program ends, so the
        // factory that comes from the map outlives each query.
        static const unsigned nowhere[] = {noID};
        static const Reference<IObjectMap> map = createObjectMap(Thing::make, nowhere, false);
        return map->getFactory();
    }
};

} // namespace

TEST_F(HolderTest, FollowsItsItem) {
    // The type is the path with two bytes for each number, low byte first: 24 is 18 00, 1 is 01 00
    // and the end mark is FF FF. The length 6 is needed because the text contains zeros.
    EXPECT_EQ(first->getType(), string("\x18\0\1\0\xff\xff", 6));
    EXPECT_EQ(getObjectHolder(path), holder);
    holder->addListener(first, diary.listener);
    EXPECT_TRUE(holder->subscribe());
    EXPECT_FALSE(holder->subscribe());
    // Notifications go to the address that the subscription was sent from, so it is kept for the
    // calls below.
    vector<unsigned> subscriber = router.take(CMD_SUBSCRIBE, {24, 1}).getU32Array(SYS_FROM);
    router.take(CMD_GETPOLICIES, {24, 1});
    router.reply(router.take(CMD_GET, {24, 1}), thing("fetched"));
    EXPECT_EQ(first->getName(), "fetched");

    // The thing with the number 1 isn't the holder's item, and of the two that fit, the first is
    // taken. A page without its item, as in the next call, makes the holder ask again; the refusal
    // then leaves the last known values in place.
    router.notify(subscriber, page({thing("another", 1), thing("new"), thing("newer")}));
    EXPECT_EQ(first->getName(), "new");
    router.notify(subscriber, page({thing("another", 1)}));
    router.refuse(router.take(CMD_GET, {24, 1}), ERROR_BUSY);
    EXPECT_EQ(first->getName(), "new");
    EXPECT_EQ(diary.take(), "~ ~ ");
}

TEST_F(HolderTest, StoresWhatTheUserEdits) {
    asThing(first)->name = "edited";
    holder->save(first, outcome());
    // An object that the holder doesn't own causes neither a request nor an event, so this outcome
    // appears nowhere below.
    holder->save(second, outcome()); // not its own
    message request = router.take(CMD_SET, {24, 1});
    EXPECT_EQ(request.getString(nameField.tag()), "edited");
    router.reply(request);
    holder->save(first, outcome());
    router.refuse(router.take(CMD_SET, {24, 1}), ERROR_NOTALLOWED);
    EXPECT_EQ(shownError, "Couldn't change edited - not permitted (9)");
    // After a refused save, the holder asks for the values that the router really has.
    router.take(CMD_GET, {24, 1});
    EXPECT_EQ(outcomes, "done failed ");

    // With a key that has no value yet, a save fails at once. Without a command to send, it counts
    // as done at once. Neither reaches the router.
    holder->setKey(STD_ID, noID); // whose item it is, isn't known yet
    holder->save(first, outcome());
    holder->setSetCommand(noID, false);
    holder->save(first, outcome());
    EXPECT_EQ(outcomes, "done failed failed done ");
    EXPECT_EQ(router.count(), 0u);
}

TEST_F(HolderTest, PassesOverWhatTheRouterSaidBeforeItHadTheLatestSave) {
    // Three ways for old values to arrive after a newer save was sent: the answer to an earlier
    // poll before the save's own answer, the same answer after it, and a notification. Each time
    // "saved" must survive, and a single new fetch must follow, whose answer counts.
    enum Road { reply, lateReply, notification };
    holder->subscribe();
    const vector<unsigned> subscriber = router.take(CMD_SUBSCRIBE, {24, 1}).getU32Array(SYS_FROM);
    router.take(CMD_GETPOLICIES, {24, 1});
    router.reply(router.take(CMD_GET, {24, 1}), thing("old"));
    for (const Road road : {reply, lateReply, notification}) {
        if (road != notification) holder->fetch(0);
        const message poll = road == notification ? message() : router.take(CMD_GET, {24, 1});
        asThing(first)->name = "saved";
        holder->store(nullptr);
        const message save = router.take(CMD_SET, {24, 1});
        if (road == lateReply) router.reply(save);
        road == notification ? router.notify(subscriber, page({thing("old")}))
                             : router.reply(poll, thing("old"));
        if (road != lateReply) router.reply(save);
        EXPECT_EQ(first->getName(), "saved") << road;
        ASSERT_EQ(router.count(), 1u) << road;
        router.reply(router.take(CMD_GET, {24, 1}), thing("corrected"));
        EXPECT_EQ(first->getName(), "corrected") << road;
    }
}

TEST_F(HolderTest, APollFromBeforeAnAcceptedSaveSparesItAlsoDuringTheNext) {
    holder->fetch(0);
    const message poll = router.take(CMD_GET, {24, 1});
    // The copy from before the edit lets saveChange tell what the user changed. It has to be taken
    // before enter runs, or there would be no difference to find.
    const auto change = [&](auto&& enter) {
        const Reference<IRecordCopy> before = copyFields(first);
        enter(*asThing(first));
        saveChange(first, before, nullptr);
        return router.take(CMD_SET, {24, 1});
    };
    router.reply(change([](Thing& thing) { thing.speed = 7; }));
    const message second = change([](Thing& thing) { thing.name = "second"; });
    message old = thing("old");
    // The speed is set to 0 here so that the old answer contradicts both saves: the accepted one
    // with speed 7 and the one still under way with the new name. Neither field may fall back.
    old.setU32(speedField.tag(), 0);
    router.reply(poll, old);
    EXPECT_EQ(asThing(first)->speed, 7u);
    EXPECT_EQ(first->getName(), "second");
    router.reply(second);
    router.reply(router.take(CMD_GET, {24, 1}), thing("corrected"));
    EXPECT_EQ(first->getName(), "corrected");
}

TEST_F(HolderTest, AsksForANotificationThatItPassedOverUntilTheRouterAnswers) {
    const Reference<EventListener> window = bindFunction([](IEvent*) {});
    holder->addListener(first, window);
    holder->subscribe();
    const vector<unsigned> subscriber = router.take(CMD_SUBSCRIBE, {24, 1}).getU32Array(SYS_FROM);
    router.take(CMD_GETPOLICIES, {24, 1});
    router.reply(router.take(CMD_GET, {24, 1}), thing("old"));
    holder->store(nullptr);
    // This arrives while a save is unanswered, so it isn't applied. The holder owes itself a fetch
    // instead, which goes out once the save is answered.
    router.notify(subscriber, page({thing("another's")}));
    router.reply(router.take(CMD_SET, {24, 1}));
    // A busy router gets no new request at once, but one 1000 ms after each refusal. The first
    // real answer ends this, and the 5000 ms below bring no further request.
    for (int refusals = 0; refusals < 2; ++refusals) {
        router.refuse(router.take(CMD_GET, {24, 1}), ERROR_BUSY);
        EXPECT_EQ(router.count(), 0u);
        passTime(1000);
        ASSERT_EQ(router.count(), 1u);
    }
    router.reply(router.take(CMD_GET, {24, 1}), thing("another's"));
    EXPECT_EQ(first->getName(), "another's");
    passTime(5000);
    EXPECT_EQ(router.count(), 0u);
}

TEST_F(HolderTest, ARefusedFetchStopsNeitherAnOrderNorTheSaveOfWhatWasTold) {
    // An order may be sent although nothing was ever fetched. Other objects need to have been told
    // their values once, which is why the second round fetches successfully first. After that, a
    // later refusal doesn't hold the save back.
    for (const bool isOrder : {true, false}) {
        holder->setOrder(isOrder);
        if (!isOrder) {
            holder->fetch(0);
            router.reply(router.take(CMD_GET, {24, 1}), thing("told"));
        }
        holder->fetch(0);
        router.refuse(router.take(CMD_GET, {24, 1}), ERROR_BUSY);
        holder->store(outcome());
        router.reply(router.take(CMD_SET, {24, 1}));
    }
    EXPECT_EQ(outcomes, "done done ");
}

TEST_F(HolderTest, OnlyABusyOrSlowRouterMayYetTellItsSettings) {
    for (const auto& [error, mayTell] : {std::pair{ERROR_BUSY, true},
                                         {ERROR_TIMEOUT, true},
                                         {ERROR_NOTALLOWED, false},
                                         {ERROR_BRKPATH, false},
                                         {ERROR_FAILED, false}}) {
        holder->fetch(0);
        router.refuse(router.take(CMD_GET, {24, 1}), error);
        // Busy and timeout leave the first values still to be expected; the other three errors are
        // final answers, and waiting for values ends.
        EXPECT_EQ(holder->isFirstAwaited(), mayTell) << error;
    }
}

TEST_F(HolderTest, SavesAlsoWhatTheRouterHasNoValuesFor) {
    holder->subscribe();
    router.take(CMD_SUBSCRIBE, {24, 1});
    router.take(CMD_GETPOLICIES, {24, 1});
    const Reference<IRecordCopy> before = copyFields(first);
    asThing(first)->name = "entered";
    // The save is held while the first fetch is open, as it would be completed with the router's
    // values. The refusal says that there are none to wait for, so the save goes out with what was
    // entered.
    saveChange(first, before, outcome());
    router.refuse(router.take(CMD_GET, {24, 1}), ERROR_NOTIMP);
    const message save = router.take(CMD_SET, {24, 1});
    EXPECT_EQ(save.getString(nameField.tag()), "entered");
    router.reply(save);
    EXPECT_EQ(outcomes, "done ");
}

TEST_F(HolderTest, AnObjectThatStartsOverGetsNothingBackAndASaveThatWaitsGoesOut) {
    holder->subscribe();
    router.take(CMD_SUBSCRIBE, {24, 1});
    router.take(CMD_GETPOLICIES, {24, 1});
    const message fetch = router.take(CMD_GET, {24, 1});
    const Reference<IRecordCopy> before = copyFields(first);
    asThing(first)->name = "entered";
    saveChange(first, before, outcome());
    EXPECT_EQ(router.count(), 0u);
    // Starting over releases the waiting save without the fetch's answer. Its values are those
    // from the time of the edit: the name is changed to "another" before the request is taken, and
    // the request still says "entered". The answer must not bring that name back either.
    endChanges(first);
    asThing(first)->name = "another";
    const message save = router.take(CMD_SET, {24, 1});
    EXPECT_EQ(save.getString(nameField.tag()), "entered");
    router.reply(save);
    EXPECT_EQ(first->getName(), "another");
    EXPECT_EQ(outcomes, "done ");
    router.reply(fetch, thing("told"));
}

TEST_F(HolderTest, WhatStartsOverSendsEachSaveInItsTurn) {
    static const unsigned history[] = {17, noID};
    // As an order, the item needs no fetched values before it is saved, so the undo is all that
    // the saves wait for.
    holder->setOrder(true);
    requestInTurn(1, history, {}, nullptr, Deed::history);
    for (const char* entered : {"one", "two"}) {
        const Reference<IRecordCopy> before = copyFields(first);
        asThing(first)->name = entered;
        saveChange(first, before, outcome());
        // The comparison is by text, since comparing two char pointers would compare addresses.
        if (entered == string("one")) endChanges(first);
    }
    endChanges(first);
    asThing(first)->name = "three";
    const message undo = router.take(1, {17});
    EXPECT_EQ(router.count(), 0u);
    router.reply(undo);
    // The queue moves on with the clock, so time has to run, even by 0 ms, before the next request
    // can be taken. Each save then carries the name it was made with, not "three".
    passTime(0);
    for (const char* entered : {"one", "two"}) {
        const message save = router.take(CMD_SET, {24, 1});
        EXPECT_EQ(save.getString(nameField.tag()), entered);
        router.reply(save);
    }
    EXPECT_EQ(first->getName(), "three");
    EXPECT_EQ(outcomes, "done done ");
}

TEST_F(HolderTest, ASaveAfterAnUndoWaitsForWhatIsAskedAfterThat) {
    static const unsigned history[] = {17, noID};
    holder->fetch(0);
    router.reply(router.take(CMD_GET, {24, 1}), thing("told"));
    requestInTurn(1, history, {}, nullptr, Deed::history);
    // This fetch goes out before the undo is answered, so its answer may describe the state before
    // the undo. The holder has to fetch once more afterwards, and the save waits for that second
    // answer.
    holder->fetch(0);
    const message undo = router.take(1, {17}), before = router.take(CMD_GET, {24, 1});
    router.reply(undo);
    const Reference<IRecordCopy> copy = copyFields(first);
    asThing(first)->speed = 7;
    saveChange(first, copy, outcome());
    passTime(0);
    const message after = router.take(CMD_GET, {24, 1});
    router.reply(before, thing("told"));
    EXPECT_EQ(router.count(), 0u);
    router.reply(after, thing("undone"));
    const message save = router.take(CMD_SET, {24, 1});
    // The user changed just the speed, and the name in the request comes from the latest fetch.
    // Had the save used the earlier answer, it would have sent "told" and so reverted the undo.
    EXPECT_EQ(save.getString(nameField.tag()), "undone");
    router.reply(save);
}

TEST_F(HolderTest, ASaveLeavesOutWhatIsSentByItselfAfterIt) {
    holder->subscribe();
    router.take(CMD_SUBSCRIBE, {24, 1});
    router.take(CMD_GETPOLICIES, {24, 1});
    const message fetch = router.take(CMD_GET, {24, 1});
    Reference<IRecordCopy> before = copyFields(first);
    asThing(first)->name = "entered";
    saveChange(first, before, outcome());
    before = copyFields(first);
    asThing(first)->speed = 7;
    // The speed is sent on its own by somebody else while the save of the name still waits. The
    // save must not carry it, and the fetched values must not overwrite it in the object either.
    const Reference<EventListener> sentLater = noteSentChange(first, before);
    router.reply(fetch, thing("told"));
    const message save = router.take(CMD_SET, {24, 1});
    EXPECT_EQ(save.getString(nameField.tag()), "entered");
    EXPECT_EQ(save.getU32(speedField.tag()), 0u);
    EXPECT_EQ(asThing(first)->speed, 7u);
    router.reply(save);
    tell(sentLater, createObjectEvent(first, false));
    EXPECT_EQ(asThing(first)->speed, 7u);
}

TEST_F(HolderTest, TellsARefusalThatComesAfterItWasClosed) {
    holder->fetch(0);
    holder->store(outcome());
    holder->close();
    // A closed holder doesn't take on fetched values, so the error below still says "first". The
    // refused save is reported all the same, but no new fetch follows, unlike with an open holder.
    router.reply(router.take(CMD_GET, {24, 1}), thing("late"));
    router.refuse(router.take(CMD_SET, {24, 1}), ERROR_BUSY);
    EXPECT_EQ(shownError, "Couldn't change first - busy (12)");
    EXPECT_EQ(outcomes, "failed ");
    EXPECT_EQ(router.count(), 0u);
}

TEST_F(HolderTest, PollsWhileSomebodyListens) {
    holder->setRefresh(1000, 0x10);
    holder->setKey(STD_ID, 7);
    holder->addListener(first, diary.listener);
    passTime(1000);
    message request = router.take(CMD_GET, {24, 1});
    // 0x15 is the 0x10 given to setRefresh together with 0x05 that the holder adds by itself.
    EXPECT_EQ(request.getU32(STD_DETAILS), 0x15u);
    EXPECT_EQ(request.getU32(STD_ID), 7u);
    passTime(1000);
    EXPECT_EQ(router.count(), 0u); // the answer is still to come
    router.reply(request);
    passTime(1000);
    EXPECT_EQ(router.count(), 1u);
    holder->removeListener(first, diary.listener);
    // The poll just sent is still unanswered here, yet the timer goes with the last listener.
    EXPECT_EQ(countTimers(), 0u);

    holder->addListener(first, diary.listener);
    holder->close();
    // Setting an interval on a closed holder must not start a timer again.
    holder->setRefresh(1000, 0);
    passTime(20000); // the rest of its handler's number
    EXPECT_EQ(countTimers(), 0u);
}

TEST_F(ActionTest, PollsUntilItIsFinished) {
    action->addListener(diary.listener);
    action->save(first, outcome());
    message start = router.take(CMD_START, {24, 1});
    EXPECT_EQ(start.getString(nameField.tag()), "first");
    router.reply(start, withID(5));
    message poll = router.take(CMD_POLL, {24, 1});
    EXPECT_EQ(poll.getU32(STD_ID), 5u);
    // The time spent waiting for an answer doesn't count towards the next poll. The interval of
    // 1000 ms starts when "half" arrives, so 999 ms bring nothing and one more brings the request.
    passTime(3000);
    router.reply(poll, thing("half"));
    passTime(999);
    EXPECT_EQ(router.count(), 0u);
    passTime(1);
    router.reply(router.take(CMD_POLL, {24, 1}), finished(thing("whole")));
    EXPECT_EQ(second->getName(), "whole");
    EXPECT_EQ(router.take(CMD_CANCEL, {24, 1}).getU32(STD_ID), 5u);
    EXPECT_EQ(states, "on off ");
    // The outcome is about the start alone; whether a later poll fails doesn't change it, as the
    // next test shows with "done" for a run that breaks off.
    EXPECT_EQ(outcomes, "done ");
    EXPECT_EQ(countTimers(), 0u);
}

TEST_F(ActionTest, TellsWhenTheRouterRefuses) {
    action->start(outcome());
    router.refuse(router.take(CMD_START, {24, 1}), ERROR_BUSY);
    EXPECT_EQ(shownError, "Couldn't start - busy (12)");
    action->start(outcome());
    router.reply(router.take(CMD_START, {24, 1}), withID(5));
    router.refuse(router.take(CMD_POLL, {24, 1}), ERROR_FAILED);
    EXPECT_EQ(shownError, "Couldn't continue - action failed (6)");
    // The refused poll ends the run on this side, and the router is still told to drop it.
    router.take(CMD_CANCEL, {24, 1});
    EXPECT_EQ(outcomes, "failed done ");
    EXPECT_EQ(states, "on off on off ");
}

TEST_F(ActionTest, CancelsARunThatStartedTooLate) {
    action->start(outcome("one "));
    message one = router.take(CMD_START, {24, 1});
    // The second start comes while the first has no answer, so the first run's number isn't known
    // yet. It arrives with the reply below and is cancelled then, while the run numbered 6 goes
    // on. The listener of the first start hears nothing.
    action->start(outcome("two ")); // at once again
    router.take(CMD_CANCEL, {24, 1});
    message two = router.take(CMD_START, {24, 1});
    router.reply(one, withID(5));
    EXPECT_EQ(router.take(CMD_CANCEL, {24, 1}).getU32(STD_ID), 5u);
    router.reply(two, withID(6));
    EXPECT_EQ(router.take(CMD_POLL, {24, 1}).getU32(STD_ID), 6u);
    EXPECT_EQ(router.count(), 0u);
    EXPECT_EQ(outcomes, "two done ");
    action->stop(nullptr);
}

TEST_F(ActionTest, IsAboutTheSameObjectEachTimeAndCancelsNothingButItsRuns) {
    action->setObjectID(7);
    // The start names the object, 7, also after a run with another number, so the run's number
    // must not replace it. Stopping before the answer sends nothing, because there is no run to
    // name yet. In the second round both numbers are 7, and the run has to be cancelled all the
    // same.
    for (const unsigned run : {5, 7}) {
        action->start(nullptr);
        const message start = router.take(CMD_START, {24, 1});
        EXPECT_EQ(start.getU32(STD_ID), 7u);
        action->stop(nullptr);
        EXPECT_EQ(router.count(), 0u);
        router.reply(start, withID(run));
        EXPECT_EQ(router.take(CMD_CANCEL, {24, 1}).getU32(STD_ID), run);
    }
    action->start(nullptr);
    router.reply(router.take(CMD_START, {24, 1})); // the object's id is also the run's
    EXPECT_EQ(router.take(CMD_POLL, {24, 1}).getU32(STD_ID), 7u);
    action->stop(nullptr);
    EXPECT_EQ(router.take(CMD_CANCEL, {24, 1}).getU32(STD_ID), 7u);
}

TEST_F(ActionTest, PollsAgainWhenAnAnswerIsLost) {
    action->start(nullptr);
    router.reply(router.take(CMD_START, {24, 1}), withID(5));
    router.take(CMD_POLL, {24, 1});
    // A poll without an answer for 60000 ms is simply sent again, without an error box and without
    // ending the run. A start that gets no answer ends the run instead.
    passTime(59999);
    EXPECT_EQ(router.count(), 0u);
    passTime(1);
    router.reply(router.take(CMD_POLL, {24, 1}), finished(thing("whole")));
    EXPECT_EQ(second->getName(), "whole");
    EXPECT_EQ(shownError, "");
    router.take(CMD_CANCEL, {24, 1});
    EXPECT_EQ(states, "on off ");
}

TEST_F(ActionTest, EndsWhenItsStartIsNotAnswered) {
    action->start(outcome());
    expectEndWithoutAnAnswer();
}

TEST_F(ActionTest, PollsNoMoreOnceItIsStoppedOrClosed) {
    // The answer "half" has set up the next poll, which must vanish with the stop or the close.
    // The states tell the two apart: closing adds no "off", and the start after it adds no "on".
    for (bool closes : {false, true}) {
        action->start(nullptr);
        router.reply(router.take(CMD_START, {24, 1}), withID(5));
        router.reply(router.take(CMD_POLL, {24, 1}), thing("half"));
        closes ? action->close() : action->stop(nullptr);
        EXPECT_EQ(router.take(CMD_CANCEL, {24, 1}).getU32(STD_ID), 5u);
        passTime(5000);
        EXPECT_EQ(router.count(), 0u);
    }
    action->start(nullptr);
    EXPECT_EQ(router.count(), 0u);
    EXPECT_EQ(states, "on off on ");
}

TEST_F(QueryTest, LeavesNothingBehindWhenItIsClosed) {
    query->start(nullptr);
    router.reply(router.take(CMD_START, {24, 1}), withID(5));
    router.reply(router.take(CMD_GETALL, {24, 1}), page({thing("a", 1)}));
    // A second reference to the map shows at the end whether the query let it go: a count of 1 is
    // this one.
    const Reference<IObjectMap> results = query->getResultMap();
    query->close();
    EXPECT_EQ(router.take(CMD_CANCEL, {24, 1}).getU32(STD_ID), 5u);
    EXPECT_EQ(getObjectMap(path), nullptr);
    query->start(nullptr);
    passTime(5000);
    EXPECT_EQ(router.count(), 0u);
    query = nullptr;
    EXPECT_EQ(results->getCount(), 1);
}

TEST_F(QueryTest, CancelsWhatStartsAfterItWasClosed) {
    query->start(nullptr);
    query->close();
    // The test holds the query no longer, but the answer to its start must still find somebody who
    // cancels run 5.
    query = nullptr;
    router.reply(router.take(CMD_START, {24, 1}), withID(5));
    EXPECT_EQ(router.take(CMD_CANCEL, {24, 1}).getU32(STD_ID), 5u);
}

TEST_F(QueryTest, TakesNoRowsOnceItIsStopped) {
    query->start(nullptr);
    router.reply(router.take(CMD_START, {24, 1}), withID(5));
    const message fetch = router.take(CMD_GETALL, {24, 1});
    // The fetch is already under way, so its rows arrive after the stop and must change neither
    // the map nor second.
    query->stop();
    router.reply(fetch, page({thing("late", 1)}));
    EXPECT_EQ(query->getResultMap()->find(1), nullptr);
    EXPECT_EQ(second->getName(), "second");
}

TEST_F(QueryTest, AnAnswerAboutAnOldRowLeavesTheNextRunsAlone) {
    const auto run = [&](const char* row) {
        query->start(nullptr);
        router.reply(router.take(CMD_START, {24, 1}), withID(5));
        router.reply(router.take(CMD_GETALL, {24, 1}), finished(page({thing(row, 1)})));
        router.take(CMD_CANCEL, {24, 1});
    };
    run("old");
    // The row has the number 1 in both runs. The refusal says that number 1 is unknown, but it is
    // about the old run's row, so the new row with the same number has to stay, without an event.
    query->refresh(query->getResultMap()->find(1), 0);
    const message late = router.take(CMD_GETOBJ, {24, 1});
    run("new");
    diary.take();
    router.refuse(late, ERROR_UNKNOWNID);
    EXPECT_NE(query->getResultMap()->find(1), nullptr);
    EXPECT_EQ(diary.take(), "");
}

TEST_F(QueryTest, EndsWhenItsStartIsNotAnswered) {
    query->start(outcome());
    expectEndWithoutAnAnswer();
}

TEST_F(QueryTest, AsksNoMoreAfterARefusal) {
    query->start(nullptr);
    router.reply(router.take(CMD_START, {24, 1}), withID(5));
    router.refuse(router.take(CMD_GETALL, {24, 1}), ERROR_BUSY);
    router.take(CMD_CANCEL, {24, 1});
    // Adding a listener to a run that has ended must not start the fetching again.
    query->addResultListener(diary.listener);
    passTime(5000);
    EXPECT_EQ(router.count(), 0u);
}

TEST_F(QueryTest, FetchesItsRowsUntilItIsFinished) {
    query->start(outcome());
    router.reply(router.take(CMD_START, {24, 1}), withID(5));
    message fetch = router.take(CMD_GETALL, {24, 1});
    EXPECT_EQ(fetch.getU32(STD_ID), 5u);
    router.reply(fetch, page({thing("a", 1), thing("b", 2), thing("c", 3)}));
    EXPECT_EQ(diary.take(), "= +1. +2. +3 = "); // emptied, filled, cut to the newest two
    EXPECT_EQ(query->getResultMap()->find(1), nullptr);
    EXPECT_EQ(second->getName(), "c");
    passTime(1000);
    router.reply(router.take(CMD_GETALL, {24, 1}), finished(page({thing("c", 3), thing("d", 4)})));
    EXPECT_EQ(router.take(CMD_CANCEL, {24, 1}).getU32(STD_ID), 5u);
    EXPECT_EQ(states, "on off ");
    EXPECT_EQ(outcomes, "done ");
    passTime(5000);
    EXPECT_EQ(router.count(), 0u);
}

TEST_F(QueryTest, MayGoWhileItsRowsAreTold) {
    const Reference<EventListener> window = bindFunction([&](IEvent* event) {
        // The listener itself sets query to null, and further events may still arrive after that,
        // hence the check. The query is closed and released from within its own event, so it must
        // get through the rest of that call without the test's reference.
        if (!query || dynamic_cast<IEnumEvent*>(event)->getType() != IEnumEvent::Added) return;
        query->removeResultListener(diary.listener);
        query->close();
        query = nullptr;
    });
    query->addResultListener(window);
    query->start(nullptr);
    router.reply(router.take(CMD_START, {24, 1}), withID(5));
    router.reply(router.take(CMD_GETALL, {24, 1}), page({thing("a", 1)}));
    EXPECT_EQ(query.get(), nullptr);
}

TEST_F(QueryTest, CancelsWhatStartsAfterItWasStopped) {
    query->start(outcome());
    message start = router.take(CMD_START, {24, 1});
    // Without a run number there is nothing to cancel yet, so the stop sends nothing until the
    // start is answered. A stopped run also tells its listener nothing.
    query->stop();
    EXPECT_EQ(router.count(), 0u);
    router.reply(start, withID(5));
    EXPECT_EQ(router.take(CMD_CANCEL, {24, 1}).getU32(STD_ID), 5u);
    EXPECT_EQ(router.count(), 0u);
    EXPECT_EQ(outcomes, "");

    query->start(outcome());
    router.refuse(router.take(CMD_START, {24, 1}), ERROR_NOTALLOWED);
    EXPECT_EQ(shownError, "Couldn't start - not permitted (9)");
    EXPECT_FALSE(query->isRunning());
}

TEST_F(OwnerTest, SetupGoesWhereTheRouterLeads) {
    Reference<ISetupManager> setup = createSetupManagerFor(first, path);
    string steps;
    Reference<EventListener> window = bindFunction([&](IEvent* event) {
        auto* step = dynamic_cast<ISetupStepEvent*>(event);
        // Twelve characters are enough for the ten digits of the largest 32-bit number and the
        // closing zero.
        char number[12];
        snprintf(number, sizeof number, "%u", setup->getStep());
        // One event becomes the step, the word "closed" if it ends the setup, and the text, so "1
        // closed Ready;" is a close at step 1.
        steps += number + (step->isClose() ? string(" closed") : string()) + " " + step->getText() + ";";
    });
    setup->setStateListener(window);
    auto answer = [](unsigned step, const char* title) {
        message m, values = thing("suggested");
        nv::bytes flat;
        values.flatten(flat);
        m.setU32(STD_STEP, step);
        m.setString(STD_DESCR, title);
        m.setMessageBytes(STD_VALUES, flat);
        return m;
    };

    setup->next(false);
    message request = router.take(CMD_SETUP, {24, 1});
    EXPECT_EQ(request.getU32(STD_STEP), 1u);
    EXPECT_EQ(message(request.getMessageBytes(STD_VALUES)).getString(nameField.tag()), "first");
    // The router chooses the next step, 7 after 1, and the values it suggests are written into the
    // object.
    router.reply(request, answer(7, "Address"));
    EXPECT_EQ(first->getName(), "suggested");
    EXPECT_EQ(setup->getStepTitle(), "Address");
    setup->back();
    // true says that nothing was edited, so the step reached before is shown again from memory
    // without a request.
    setup->next(true); // nothing to ask
    EXPECT_EQ(router.count(), 0u);
    setup->next(false);
    // A wrong step keeps the setup open and shows the router's text. The other error further down
    // closes it with "failed".
    router.refuse(router.take(CMD_SETUP, {24, 1}), ERROR_WRONGSTEP, "in use");
    setup->next(false);
    router.reply(router.take(CMD_SETUP, {24, 1}), finished(answer(0, "Ready")));
    setup->next(false);
    router.refuse(router.take(CMD_SETUP, {24, 1}), ERROR_FAILED);
    EXPECT_EQ(steps, "7 ;1 ;7 ;7 in use;1 ;1 closed Ready;1 closed failed;");
    setup->close();
}

static message step(unsigned number) {
    message m;
    m.setU32(STD_STEP, number);
    return m;
}

TEST_F(OwnerTest, SetupForgetsTheStepsBehindAnEditedOne) {
    const Reference<ISetupManager> setup = createSetupManagerFor(first, path);
    const auto advance = [&](bool unchanged, unsigned to) {
        setup->next(unchanged);
        router.reply(router.take(CMD_SETUP, {24, 1}), step(to));
        EXPECT_EQ(setup->getStep(), to);
    };
    advance(false, 2);
    advance(false, 3);
    // Two steps back lead to step 1 with 2 and 3 remembered. The edit there leads to 7, so what
    // was remembered no longer follows: even an unchanged step has to ask the router, and advance
    // fails if no request is there.
    setup->back();
    setup->back();
    advance(false, 7);
    advance(true, 8); // not the old step 3
    setup->close();
}

TEST_F(OwnerTest, SetupIgnoresAnswersToAnEarlierRun) {
    const Reference<ISetupManager> setup = createSetupManagerFor(first, path);
    setup->next(false);
    // The request is open when the setup starts over, so its answer belongs to the earlier run and
    // the step stays at 1.
    setup->restart();
    router.reply(router.take(CMD_SETUP, {24, 1}), step(3));
    EXPECT_EQ(setup->getStep(), 1u);
    setup->close();
}

TEST_F(OwnerTest, SetupStaysOpenWhenAnEarlierChangeIsRefused) {
    const Reference<ISetupManager> setup = createSetupManagerFor(first, path);
    bool isClosed = false;
    const Reference<EventListener> window =
        bindFunction([&](IEvent* event) { isClosed |= dynamic_cast<ISetupStepEvent*>(event)->isClose(); });
    setup->setStateListener(window);
    Reference<EventListener> change;
    // Stands in for a change that some other part sent and that has no answer yet; change keeps
    // the listener to be told. The setup's step waits behind it. When the change is refused, the
    // waiting step is dropped rather than sent, but the setup stays open and the next try goes
    // through.
    sendInTurn(
        Deed::change, [&](EventListener* answered) { change = answered; }, nullptr);
    setup->next(false);
    change->onEvent(Reference<IEvent>(createMessageEvent(makeError(ERROR_FAILED))));
    passTime(1);
    EXPECT_EQ(router.count(), 0u);
    EXPECT_FALSE(isClosed);
    setup->next(false);
    router.reply(router.take(CMD_SETUP, {24, 1}), step(2));
    EXPECT_EQ(setup->getStep(), 2u);
    setup->close();
}

TEST_F(OwnerTest, SetupStaysWhereItIsWhenItsValuesAreTooLong) {
    const Reference<ISetupManager> setup = createSetupManagerFor(first, path);
    string text;
    const Reference<EventListener> window = bindFunction([&](IEvent* event) {
        auto* step = dynamic_cast<ISetupStepEvent*>(event);
        text = step->isClose() ? "closed" : step->getText();
    });
    setup->setStateListener(window);
    // 70000 characters exceed the 65535 that a text field can hold, so the values can't be written
    // into a request.
    asThing(first)->name = string(70000, 'x');
    setup->next(false);
    EXPECT_EQ(text, "too long to be sent");
    EXPECT_EQ(router.count(), 0u);
    setup->close();
}

TEST_F(OwnerTest, EachReplyMeetsItsOwnCommand) {
    Reference<ISingleOwner> owner = createDoitOwner(first, path, 77);
    Reference<EventListener> one = outcome("one "), two = outcome("two ");
    owner->save(first, one);
    owner->run(two);
    owner->run(nullptr);
    // The three requests look the same, so a reply can find its listener by the request it answers
    // and nothing else. Cancelling silences the first listener, yet the refusal still shows the
    // error box.
    message requests[] = {router.take(77, {24, 1}), router.take(77, {24, 1}), router.take(77, {24, 1})};
    owner->cancel(one);
    router.refuse(requests[0], ERROR_FAILED);
    EXPECT_EQ(shownError, "Couldn't perform action - action failed (6)");
    router.reply(requests[1]);
    router.reply(requests[2]);
    EXPECT_EQ(outcomes, "two done ");
    owner->close();
}

static string opened;

TEST_F(OwnerTest, TerminalsOpenWithTheirParameters) {
    Reference<ISingleOwner> owner =
        createTerminalOwner(first, [](const message& m) { opened = m.getString(nameField.tag()); });
    owner->save(first, outcome());
    EXPECT_EQ(opened, "first");
    EXPECT_EQ(outcomes, "done ");
    owner->close();
}
