// The router is half a second away, and another administrator changes what the user changes.
#include "api/connection/connection.h"
#include "api/routing/looper.h"
#include "api/routing/silence.h"
#include "demo/data/office.h"
#include "tests/menus/menutest.h"
#include "tests/menus/seeds/farlink.h"
#include "wtk/bars/toolbarbutton.h"
#include "wtk/persist/settings.h"

namespace {

using sample::Number;

const Path schedules{48, 3}, addresses{20, 1}, dns{14, 2}, snmp{34};
constexpr unsigned day = 24 * 3600;
constexpr Number interval{305};

// Puts a link between client and router whose delay each test sets. The login is quick; after
// moveAway a word takes half a second each way and an answer thus a second. Time goes on when a
// test calls pass, so a test decides exactly what has arrived when the user acts.
class FarRouter : public MenuTest {
protected:
    static constexpr unsigned oneWay = 500, roundTrip = 2 * oneWay;

    // The connection may outlive the test, and the listener's function often refers to the test's
    // variables.
    ~FarRouter() override {
        if (closeListener) getConnection()->removeStatusListener(closeListener);
    }

    void SetUp() override {
        MenuTest::SetUp();
        if (IsSkipped()) return;
        // Has to be set before the login, so that the whole session goes through the link.
        getLooper()->setProxy(link);
        logIn();
    }
    void moveAway() {
        link->delay = [] { return oneWay; };
        link->pass(0);
    }
    void pass(unsigned milliseconds) { link->pass(milliseconds); }
    Section& list(const Path& path) { return *router.objects.find(path, false); }
    Section& item(const Path& path) { return *router.objects.find(path, true); }
    // Holds one listener, so call it once in a test: the destructor could not remove an earlier
    // one.
    void whenLinkCloses(const std::function<void()>& call) {
        closeListener = bindFunction([=](IEvent*) { call(); });
        getConnection()->addStatusListener(closeListener);
    }

    const Reference<FarLink> link = new FarLink(router);

private:
    Reference<EventListener> closeListener;
};

// Each window goes without the user's doing, which brings "Firewall" to the front with a row
// selected. The key that was meant for the lost window must not remove that row; after a rest of
// the keyboard the same key does.
TEST_F(FarRouter, WhatIsTypedIntoAWindowThatGoesReachesNoOther) {
    constexpr unsigned login = 0xA0065;
    open("IP", "Addresses");
    openRow("203.0.113.7/24");
    raise("Address List");
    select("192.0.2.1/24");
    press("Comment");
    // A change to nothing removes the object at the router, as if another administrator had done
    // it, and its window closes with it.
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"Address <203.0.113.7/24>", [&] { router.change(list(addresses), 1, {}); }},
        {"Comment for Address <192.0.2.1/24>", [&] { router.change(list(addresses), 2, {}); }},
        {"Firewall", // the terminal comes in front of it, until the router refuses
         [&] {
             router.refuseNext(login, ERROR_NOTALLOWED);
             open("New Terminal");
         }},
    };
    open("IP", "Firewall");
    const int rules = rowCount();
    for (const auto& [window, lose] : cases) {
        raise("Firewall");
        select(0);
        const int before = rowCount();
        raise(window);
        lose();
        pass(1);
        EXPECT_EQ(title(), "Firewall") << window;
        testdesk::stroke('R'); // removes what is selected there
        pass(1);
        EXPECT_EQ(rowCount(), before) << window;
    }
    pass(keyboardRest);
    testdesk::stroke('R');
    pass(1);
    // One row fewer than at the start: none of the three early keys has removed anything, but the
    // last one has.
    EXPECT_EQ(rowCount(), rules - 1);
}

// Who presses Enter by mistake types on, as who leaves a shell does. But who closes a form with "OK" goes on
// in the list behind it.
TEST_F(FarRouter, WhatIsTypedAtOnceActsOnlyBehindAWindowThatTheUserHasClosed) {
    // The demo router has no mail command by itself, so the item is added with it and the form can
    // send.
    constexpr unsigned send = 123;
    router.add({.path = {40}, .kind = Section::item, .commands = {send}}, {{}});
    open("Tools", "Email");
    press("Send Email");
    enter("Address", "192.0.2.25");
    open("System", "Password");
    open("New Terminal");
    open("IP", "Addresses");
    openRow("203.0.113.7/24");
    open("IP", "Firewall");
    moveAway();
    const auto pressEnter = [] { testdesk::stroke(VK_RETURN); };
    // The last column says whether the next key may act at once. For the form of an address it
    // may, so the rule is removed there and the count falls by one.
    const struct {
        const char* window;
        std::function<void()> leave;
        bool isClosedByUser;
    } cases[] = {
        {"Send Email", pressEnter, false},
        {"Password", pressEnter, false},
        {"Terminal", [] { testdesk::stroke('D', false, true); }, false},
        {"Address <203.0.113.7/24>",
         [&] {
             // Without an edit the form would close at the key itself. So it waits for the
             // router's answer, and closes later than the press.
             enter("Address", "203.0.113.8/24");
             testdesk::stroke(VK_RETURN);
         },
         true},
    };
    for (const auto& [window, leave, isClosedByUser] : cases) {
        raise("Firewall");
        select(0);
        const int before = rowCount();
        raise(window);
        leave();
        // Goes on in steps of 100 ms, so that the next key follows the closing closely. Two round
        // trips are the most that is allowed.
        for (unsigned waited = 0; waited < 2 * roundTrip && title() != "Firewall"; waited += 100) pass(100);
        ASSERT_EQ(title(), "Firewall") << window << " " << box();
        testdesk::stroke('R'); // removes what is selected there
        pass(2 * roundTrip);
        EXPECT_EQ(rowCount(), before - isClosedByUser) << window;
    }
}

// The answer closes a form while the user types on for a shell that he has just left: in front of the list,
// or of the form, which so gets the keyboard first.
TEST_F(FarRouter, AFormThatClosesWithoutTheUserLetsNoStrayKeyThrough) {
    open("IP", "Firewall");
    const int rules = rowCount();
    open("IP", "Addresses");
    moveAway();
    for (const char* const behind : {"Firewall", "Address <203.0.113.7/24>"}) {
        raise("Address List");
        openRow("203.0.113.7/24");
        pass(roundTrip);
        enter("Network", "203.0.113.0");
        press("OK");
        raise("Firewall");
        select(0);
        raise(behind);
        open("New Terminal");
        // The save is answered after 1000 ms. The shell is left at 800 ms, and the form goes 200
        // ms later, while the user may still be typing for the shell.
        pass(roundTrip - 200);
        testdesk::stroke('D', false, true);
        EXPECT_EQ(title(), behind);
        pass(200);
        // The form has gone, and "Firewall" is in front with its row selected, so this is the
        // moment at which a stray key would do harm.
        EXPECT_EQ(windows(), "Firewall, Address List");
        testdesk::stroke('R'); // removes what is selected there
        pass(2 * roundTrip);
        EXPECT_EQ(rowCount(), rules) << behind;
    }
}

// A second Ctrl+D that follows at once was meant for the first shell. After a rest it closes the
// other one.
TEST_F(FarRouter, TheSecondOfTwoShellsStaysOpen) {
    open("New Terminal");
    open("New Terminal");
    for (int i = 0; i < 2; ++i) testdesk::stroke('D', false, true);
    EXPECT_EQ(windows(), "Terminal");
    pass(keyboardRest);
    testdesk::stroke('D', false, true);
    EXPECT_EQ(windows(), "");
}

// He lets go when he sees that the form has gone, and types on at once.
TEST_F(FarRouter, AHeldKeyRunsNothingInTheTerminalBehindTheFormThatItCloses) {
    constexpr unsigned typed = 0xA0067;
    open("New Terminal");
    // Left without Enter, so that a stray Enter from the form would send this line off, and the
    // router would hear it.
    testdesk::type("ping 192.0.2.1");
    link->delay = [] { return 150; };
    // Without an edit the form closes at the press; with one it closes at the answer, 300 ms
    // later. In both cases the key is still held down then.
    const struct {
        const char* cacheSize; // null: not edited, so the form closes at the press
        int key;
    } cases[] = {{nullptr, VK_RETURN}, {"4096", VK_RETURN}, {nullptr, VK_ESCAPE}, {nullptr, VK_F4}};
    for (const auto& [cacheSize, key] : cases) {
        open("IP", "DNS");
        pass(600);
        if (cacheSize) enter("Cache Size", cacheSize);
        router.asked.clear();
        // A key that is held repeats: 18 presses, 50 ms apart, most of which come after the form
        // has gone.
        for (int held = 0; held < 900; held += 50) {
            testdesk::keyDown(key);
            pass(50);
        }
        testdesk::keyUp(key);
        testdesk::type("x");
        pass(600);
        ASSERT_EQ(title(), "Terminal");
        // Collects what the terminal has sent. An Enter, an Escape or F4 would show up in it
        // beside the "x", which is typed right after the key is let go and must arrive.
        Text heard;
        for (const nv::message& data : asked({76}, typed))
            heard.append(data.findRaw(2)->begin(), data.findRaw(2)->end());
        EXPECT_EQ(heard, "x") << key << " " << (cacheSize ? cacheSize : "");
    }
}

// A console that he has left asks for the next login after some Enters.
TEST_F(FarRouter, TheNextLoginActsOnNothingBehindATerminal) {
    open("IP", "Firewall");
    select(0);
    const int before = rowCount();
    open("New Terminal");
    testdesk::stroke('D', false, true);
    // An Enter would open the selected rule and "R" would remove it. The last key comes 800 ms
    // after the shell was left, and still belongs to what is typed for it.
    for (const int key : {VK_RETURN, VK_RETURN, VK_RETURN, int('R')}) {
        pass(200);
        testdesk::stroke(key);
    }
    pass(1);
    EXPECT_EQ(windows(), "Firewall");
    EXPECT_EQ(rowCount(), before);
}

// A list that is polled, and was closed while somebody else has changed it

class ReopenedList : public FarRouter {
protected:
    // The client has seen the job with an interval of one day. While its list is closed the
    // router's job gets two days, and the list opens again over the slow link, so the window still
    // shows the old value when the test acts.
    void reopen() {
        open("System", "Scheduler");
        close();
        router.set(list(schedules), 1, {interval(2 * day)});
        moveAway();
        open("System", "Scheduler");
    }
    // Reads what the router holds, not what the window shows: "2 disabled" is an interval of two
    // days and the flag.
    Text held() {
        const nv::message job = stored(schedules, 1);
        return std::to_string(interval.of(job) / day) + (sample::disabled.of(job) ? " disabled" : "");
    }
};

// A save carries the whole job. So it has to wait for the new values, or "1 disabled" would come
// out and the other administrator's change would be lost.
TEST_F(ReopenedList, SendsNoOldValues) {
    reopen();
    select("nightly");
    press("Disable");
    pass(3 * roundTrip);
    EXPECT_EQ(held(), "2 disabled");
}

TEST_F(ReopenedList, SendsARenameAlsoWithoutItsWindows) {
    reopen();
    openRow("nightly");
    enter("Name", "daily");
    press("OK");
    // The save still waits for the object at this point. It must not depend on the form or the
    // list from which it came.
    closeAll();
    pass(3 * roundTrip);
    EXPECT_EQ(held(), "2");
    EXPECT_EQ(sample::Text{102}.of(stored(schedules, 1)), "daily");
}

TEST_F(ReopenedList, IsSavedBeforeTheClientExits) {
    reopen();
    // The answers with the job take another second, so the save is still far from being sent when
    // the client is told to exit.
    for (unsigned command : {CMD_GETALL, CMD_GETOBJ}) router.delayNext(command, roundTrip);
    select("nightly");
    press("Disable");
    Text heldAtTheEnd;
    // What the router holds is read at the moment the link closes, as a later look would not tell
    // whether the client had waited for its save.
    whenLinkCloses([&] { heldAtTheEnd = held(); });
    exit();
    // The user sees the client go at once, though it goes on working until its change is saved.
    EXPECT_FALSE(getMainWindow()->isShown());
    pass(10 * roundTrip);
    EXPECT_EQ(heldAtTheEnd, "2 disabled");
    PostQuitMessage(0); // for the end of the test
}

TEST_F(ReopenedList, RefusesTheChangeIfTheObjectCannotBeFetched) {
    reopen();
    // A list is fetched whole or object by object. Both ways are refused, so the client can't
    // learn the present values by either.
    for (unsigned command : {CMD_GETALL, CMD_GETOBJ}) router.refuseNext(command, ERROR_BUSY);
    select("nightly");
    press("Disable");
    pass(3 * roundTrip);
    EXPECT_EQ(box(), "Kestrune Gradek Error|Couldn't change Schedule <nightly> - busy (12)");
    answer("OK");
    pass(3 * roundTrip); // the list is fetched again
    EXPECT_EQ(held(), "2");
    // The row no longer shows the change that was given up.
    EXPECT_EQ(flags("nightly"), "");
}

TEST_F(ReopenedList, TellsTheUserIfTheObjectHasGone) {
    reopen();
    select("nightly");
    press("Disable");
    // The object goes while the change waits for its values, so the fetch finds nothing. The user
    // hears that, and the row disappears.
    router.change(list(schedules), 1, {});
    pass(3 * roundTrip);
    EXPECT_EQ(box(), "Kestrune Gradek Error|Couldn't change Schedule <nightly> - object doesn't exist (4)");
    answer("OK");
    EXPECT_EQ(rowCount(), 1);
}

// What the user does behind a save reaches the router behind it

class BehindASave : public ReopenedList {
protected:
    void SetUp() override {
        ReopenedList::SetUp();
        if (IsSkipped()) return;
        open("IP", "Addresses");
        select("203.0.113.7/24");
        press("Disable"); // an older change, which no Undo may take back
        closeAll();
    }
    // Looks for the button in the main window's bar, unlike press, which serves the window in
    // front. A missing label fails the test.
    void clickToolbar(const Text& label) {
        for (ToolbarButton* button : shownBelow<ToolbarButton>(getMainWindow()))
            if (labelOf(button) == label) return click(button);
        ADD_FAILURE() << "there is no " << label;
    }
    void undo() { clickToolbar("Undo"); }
    bool isOldChangeKept() { return sample::disabled.of(stored(addresses, 1)); }
};

// If Undo went out at once, the router would take back the older change to the address, as it
// hasn't received the save yet. So it must wait for the save, and then leaves the interval of two
// days.
TEST_F(BehindASave, UndoTakesBackThatSave) {
    reopen();
    select("nightly");
    press("Disable");
    undo();
    pass(5 * roundTrip);
    EXPECT_EQ(held(), "2");
    EXPECT_TRUE(isOldChangeKept());
}

TEST_F(BehindASave, TheLastWordCountsAlsoBehindUndo) {
    // Runs once while all three steps are still waiting, and once with the first save already
    // made.
    for (const bool isAnswered : {false, true}) {
        SCOPED_TRACE(isAnswered);
        reopen();
        select("nightly");
        press("Disable");
        if (isAnswered) pass(5 * roundTrip);
        undo();
        press("Disable");
        pass(5 * roundTrip);
        EXPECT_EQ(held(), "2 disabled");
        EXPECT_TRUE(isOldChangeKept());
        // Brings the job back to where the next round expects it.
        press("Enable");
        pass(5 * roundTrip);
        closeAll();
    }
}

// The object still shows what Undo is about to take back.
TEST_F(BehindASave, TheLastWordOfItsFormCountsToo) {
    open("IP", "Addresses");
    openRow("192.0.2.1/24");
    moveAway();
    // A switch and a text take different ways through the form, so both are changed, taken back
    // and changed again. The last of the three must be sent, though the form already seemed to
    // show that value.
    const std::function<void()> changes[] = {[&] { press("Disable"); },
                                             [&] {
                                                 press("Comment");
                                                 typeOver("spare");
                                                 press("OK");
                                             }};
    for (const auto& change : changes) {
        change();
        undo();
        change();
        pass(6 * roundTrip);
    }
    EXPECT_TRUE(sample::disabled.of(stored(addresses, 2)));
    EXPECT_EQ(sample::comment.of(stored(addresses, 2)), "spare");
}

// A second save would take back what the router has set because of the first.
TEST_F(BehindASave, WhatIsAskedForTwiceGoesOutOnce) {
    open("IP", "Addresses");
    openRow("192.0.2.1/24");
    const Text form = title();
    moveAway();
    const auto edit = [&](const char* interface) {
        raise(form);
        choose("Interface", interface);
    };
    // Two rows that are disabled twice make two saves. In the third case the first "Apply" and
    // "Enable" make one each, and the last "Apply" finds nothing left to send.
    const struct {
        const char* what;
        unsigned saves;
        std::function<void()> act;
    } cases[] = {
        {"several rows", 2,
         [&] {
             raise("Address List");
             select("10.10.0.1/16");
             select("10.255.0.1/30", VK_CONTROL);
             for (int i = 0; i < 2; ++i) press("Disable");
         }},
        {"a switch that brings the edits, then OK", 1,
         [&] {
             edit("ether4");
             press("Disable");
             answer("Yes");
             press("Apply");
         }},
        {"a form, before and after a switch", 2,
         [&] {
             edit("ether3");
             press("Apply");
             press("Enable");
             answer("No");
             press("Apply");
         }},
        {"a copy of what was applied", 1,
         [&] {
             edit("ether5");
             press("Apply");
             press("Copy");
             pass(2 * roundTrip);
             answer("Yes");
         }},
    };
    for (const auto& [what, saves, act] : cases) {
        router.asked.clear();
        act();
        pass(3 * roundTrip);
        EXPECT_EQ(asked(addresses, CMD_SETOBJ).size(), saves) << what;
    }
}

// "Disable" needs the id of the object, which the router gives with its answer to the add. It has
// to wait for that instead of being lost or adding another one.
TEST_F(BehindASave, ANewObjectCanBeDisabledBeforeItsAddIsAnswered) {
    open("IP", "Addresses");
    moveAway();
    add();
    enter("Address", "192.0.2.77/24");
    press("Apply");
    press("Disable");
    answer("No"); // his edits are on their way
    pass(3 * roundTrip);
    // The new object has the last id in the list.
    EXPECT_TRUE(sample::disabled.of(stored(addresses, list(addresses).ids().back())));
}

TEST_F(BehindASave, ObjectsThatAreAddedQuicklyGetNamesOfTheirOwn) {
    open("Interfaces");
    moveAway();
    undo(); // so that the adds have to wait
    // The names are those that the forms offer, read before each is saved.
    Texts names;
    for (int i = 0; i < 3; ++i) {
        raise("Interface List");
        add("VLAN");
        names.push_back(textOf("Name"));
        press("OK");
        // After 1500 ms the first two adds have left the queue but are not yet in the list. The
        // third name has to count them all the same, as it had to count the one that was still
        // waiting.
        if (i == 1) pass(3 * oneWay); // then the adds are on their way
    }
    pass(5 * roundTrip);
    EXPECT_EQ(join(names), "vlan1, vlan2, vlan3");
}

// "schedule1" is still on its way and "schedule2" stands in a copy that nobody has applied, yet
// neither may be offered again. So the next copy gets "schedule3".
TEST_F(FarRouter, ACopyOfWhatIsBeingAddedGetsANameOfItsOwn) {
    open("System", "Scheduler");
    moveAway();
    add();
    press("Apply");
    press("Copy");
    EXPECT_EQ(textOf("Name"), "schedule2");
    raise("Scheduler");
    add();
    enter("Name", "daily");
    press("Copy");
    answer("Yes");
    EXPECT_EQ(textOf("Name"), "schedule3");
}

// The row menu adds an object, which waits behind the save of the job. Undo must take back the add
// and not that save: the count is as before, and the job stays disabled.
TEST_F(BehindASave, UndoTakesBackWhatARowMenuHasAdded) {
    Section& arp = list({20, 8});
    const unsigned count = arp.size();
    open("IP", "ARP");
    reopen();
    select("nightly");
    press("Disable");
    raise("ARP List");
    chooseFromRowMenu(0, "Make Static");
    undo();
    pass(6 * roundTrip);
    EXPECT_EQ(asked({20, 8}, CMD_ADDOBJ).size(), 1u);
    EXPECT_EQ(arp.size(), count);
    EXPECT_EQ(held(), "2 disabled");
}

// What one slow or refused answer concerns

TEST_F(BehindASave, NothingButACommandWaitsForItsAnswer) {
    const Path pools{84, 2}, pings{22};
    open("Tools", "Ping");
    enter("Ping To", "192.0.2.1");
    open("IP", "Pool");
    const Text pool = cell(0, "Name");
    const unsigned poolCount = list(pools).size();
    open("System", "Scheduler");
    open("IP", "Addresses");
    moveAway();
    for (const bool isRefused : {false, true}) {
        SCOPED_TRACE(isRefused);
        raise("Address List");
        select("203.0.113.7/24");
        // Meets the save that the next line makes, as it is the first of its kind from here on.
        isRefused ? router.refuseNext(CMD_SETOBJ, ERROR_BUSY) : router.delayNext(CMD_SETOBJ, 20000);
        press("Enable");
        raise("Ping");
        press("Start");
        raise(isRefused ? "IP Pool" : "Scheduler");
        select(isRefused ? pool : "nightly");
        press(isRefused ? "Remove" : "Disable");
        pass(2 * roundTrip);
        if (isRefused) {
            EXPECT_EQ(box(), "Kestrune Gradek Error|Couldn't change Address <203.0.113.7/24> - busy (12)");
            answer("OK");
        }
        raise("Ping (Running)");
        press("Stop");
        // The requests are counted from the beginning of the test, so one start in each round
        // makes 1 and then 2.
        EXPECT_EQ(asked(pings, CMD_START).size(), isRefused ? 2u : 1u);
        pass(20000);
    }
    EXPECT_EQ(held(), "1 disabled");
    EXPECT_EQ(list(pools).size(), poolCount - 1);
}

// Nor does a command count on the start of a tool.
TEST_F(BehindASave, ARefusedToolConcernsNoCommand) {
    open("Tools", "Ping");
    enter("Ping To", "192.0.2.1");
    moveAway();
    router.refuseNext(CMD_START, ERROR_BUSY);
    press("Start");
    undo();
    pass(3 * roundTrip);
    EXPECT_EQ(box(), "Kestrune Gradek Error|Couldn't start - busy (12)");
    answer("OK");
    EXPECT_FALSE(isOldChangeKept());
}

// Both wait for the same fetch.
TEST_F(BehindASave, UndoTakesBackNoMoreThanTheLastSave) {
    reopen();
    openRow("nightly");
    enter("Name", "daily");
    press("Apply");
    raise("Scheduler");
    select("daily");
    press("Disable");
    undo();
    pass(6 * roundTrip);
    EXPECT_EQ(held(), "2");
    EXPECT_EQ(sample::Text{102}.of(stored(schedules, 1)), "daily");
}

// The row still shows the first "Disable", though that is about to be taken back.
TEST_F(BehindASave, UndoLeavesTheEditBeforeASwitch) {
    open("System", "Scheduler");
    moveAway();
    select("nightly");
    press("Disable");
    undo();
    openRow("nightly");
    enter("Name", "daily");
    press("OK");
    raise("Scheduler");
    press("Disable");
    undo();
    pass(8 * roundTrip);
    EXPECT_EQ(held(), "1");
    EXPECT_EQ(sample::Text{102}.of(stored(schedules, 1)), "daily");
}

// "Apply" and "OK" ask for the same rename. If it were saved twice, Undo would take back the
// second save, which has changed nothing, and the new name would remain.
TEST_F(BehindASave, UndoTakesBackWhatWasAppliedTwice) {
    reopen();
    openRow("nightly");
    enter("Name", "daily");
    press("Apply");
    press("OK");
    undo();
    pass(6 * roundTrip);
    EXPECT_EQ(sample::Text{102}.of(stored(schedules, 1)), "nightly");
}

TEST_F(BehindASave, UndoIsDroppedWithARefusedSave) {
    // The first round refuses the values for which the save waits; the second refuses the save
    // itself, in the list that the first round has left open and up to date.
    for (const bool isSent : {false, true}) {
        if (isSent)
            moveAway();
        else
            reopen();
        for (unsigned command : {CMD_GETALL, CMD_GETOBJ})
            if (!isSent) router.refuseNext(command, ERROR_BUSY);
        if (isSent) router.refuseNext(CMD_SETOBJ, ERROR_BUSY);
        select("nightly");
        press("Disable");
        undo();
        pass(5 * roundTrip);
        // The box about Undo came last and lies in front. Had Undo been sent in spite of the
        // refusal, it would have taken back the older change to the address.
        EXPECT_EQ(box(), "Kestrune Gradek Error|Could not Undo - an earlier change was refused (6)");
        answer("OK");
        EXPECT_EQ(box(), "Kestrune Gradek Error|Couldn't change Schedule <nightly> - busy (12)");
        answer("OK");
        EXPECT_EQ(box(), "");
        EXPECT_EQ(held(), "2");
        EXPECT_TRUE(isOldChangeKept());
    }
}

// The change to the address comes behind Undo and must not be taken back with the job's. At the
// end the address is enabled again, by the user himself.
TEST_F(BehindASave, UndoLeavesWhatIsChangedAfterwards) {
    open("IP", "Addresses");
    reopen();
    select("nightly");
    press("Disable");
    undo();
    raise("Address List");
    select("203.0.113.7/24");
    press("Enable");
    pass(6 * roundTrip);
    EXPECT_EQ(held(), "2");
    EXPECT_FALSE(isOldChangeKept());
}

// A save carries the whole object, which still shows what Undo has taken back.
TEST_F(BehindASave, WhatIsUndoneStaysUndone) {
    constexpr sample::Text contact{2}, location{3};
    open("System", "Scheduler"); // polled
    openRow("nightly");
    moveAway();
    press("Disable");
    undo();
    // The form still shows the job as disabled here. The save of the name has to carry the state
    // that Undo leaves.
    enter("Name", "daily");
    press("Apply");
    pass(6 * roundTrip);
    EXPECT_EQ(held(), "1");
    EXPECT_EQ(sample::Text{102}.of(stored(schedules, 1)), "daily");
    closeAll();

    open("IP", "Addresses"); // told by notifications
    openRow("203.0.113.7/24");
    press("Enable");
    undo();
    choose("Interface", "ether5");
    press("Apply");
    pass(6 * roundTrip);
    // The address was disabled in SetUp, enabled here and set back by Undo, so it must still be
    // disabled after its interface has been saved.
    EXPECT_TRUE(isOldChangeKept());
    EXPECT_EQ(sample::Number{10}.of(stored(addresses, 1)), sample::ether5);
    closeAll();

    open("IP", "SNMP"); // settings
    pass(roundTrip);
    enter("Contact Info", "noc");
    press("Apply");
    undo();
    enter("Location", "cellar");
    press("Apply");
    pass(6 * roundTrip);
    EXPECT_EQ(contact.of(stored(snmp)), "admin@office.example");
    EXPECT_EQ(location.of(stored(snmp)), "cellar");
}

// All the rows wait for one Undo and then go on together. Four round trips suffice for at least 20
// rows, while one save after another would take 20 seconds or more.
TEST_F(BehindASave, ManyRowsBehindAnUndoTakeNoLongerThanOne) {
    std::vector<unsigned> jobs;
    for (int i = 0; i < 20; ++i) jobs.push_back(router.insert(list(schedules), sample::Text{102}("job")));
    open("System", "Scheduler");
    moveAway();
    select(0);
    select(rowCount() - 1, VK_SHIFT);
    undo();
    press("Disable");
    pass(4 * roundTrip);
    for (unsigned job : jobs) EXPECT_TRUE(sample::disabled.of(stored(schedules, job)));
}

// The second "Apply" comes while the object has no id. Once the add is refused there is nothing
// that it could change, and it must not turn into another add.
TEST_F(BehindASave, ARefusedAddIsNotMadeAgain) {
    open("IP", "Addresses");
    add();
    enter("Address", "192.0.2.77/24");
    open("System", "Scheduler");
    moveAway();
    undo(); // so that the first Apply has to wait too
    for (const char* interface : {"ether4", "ether5"}) {
        raise("New Address");
        choose("Interface", interface);
        press("Apply");
        raise("Scheduler");
        select("nightly");
        // The job's values come 4 seconds late, so what follows in the queue meets a step that
        // takes long.
        router.delayNext(CMD_GETOBJ, 4 * roundTrip);
        press("Disable");
    }
    router.refuseNext(CMD_ADDOBJ, ERROR_BUSY);
    pass(10 * roundTrip);
    EXPECT_EQ(box(), "Kestrune Gradek Error|Couldn't add New Address - busy (12)");
    answer("OK");
    pass(5 * roundTrip);
    EXPECT_EQ(asked(addresses, CMD_ADDOBJ).size(), 1u);
}

// Both steps wait for the job and outlive the form. The change goes first and the removal behind
// it, without any box.
TEST_F(BehindASave, RemoveAlsoWithoutItsWindows) {
    reopen();
    openRow("nightly");
    press("Disable");
    press("Remove");
    closeAll();
    pass(5 * roundTrip);
    EXPECT_EQ(box(), "");
    EXPECT_FALSE(list(schedules).has(1));
}

// The router has nothing left to remove for the second press, which is no refusal.
TEST_F(BehindASave, ASecondRemovalDropsNothing) {
    const Path scripts{48, 101};
    constexpr unsigned run = 1;
    open("System", "Scripts");
    open("System", "Scheduler");
    moveAway();
    select("nightly");
    for (int i = 0; i < 2; ++i) press("Remove");
    raise("Script List");
    select(0);
    press("Run Script");
    pass(5 * roundTrip);
    EXPECT_EQ(asked(scripts, run).size(), 1u);
    EXPECT_EQ(box(), "");
}

// The removal has to wait for the answer that brings the object's id.
TEST_F(BehindASave, RemoveKeepsItsTurnAlsoWhileTheObjectIsBeingAdded) {
    const Path history{17};
    open("System", "Scheduler");
    open("IP", "Addresses");
    const unsigned size = list(addresses).size();
    moveAway();
    for (const auto& [label, command] :
         {std::pair{"Undo", 0x80001u}, {"Safe Mode", 0x80003}, {"Disable", CMD_SETOBJ}}) {
        std::vector<unsigned> arrived;
        // Notes the commands that change objects and all that goes to the history, and lets each
        // request through as it is.
        link->onArriving = [&](unsigned, const nv::message& request) {
            const unsigned command = request.getU32(SYS_CMD);
            const bool changes = command == CMD_ADDOBJ || command == CMD_REMOVEOBJ || command == CMD_SETOBJ;
            if (changes || request.getU32Array(SYS_TO) == history) arrived.push_back(command);
            return FarLink::Fate();
        };
        raise("Address List");
        add();
        enter("Address", "192.0.2.77/24");
        press("Apply");
        press("Remove");
        raise("Scheduler");
        select("nightly");
        // "Disable" belongs to the list in front, the other two to the main window's bar.
        label == Text("Disable") ? press(label) : clickToolbar(label);
        pass(6 * roundTrip);
        EXPECT_EQ(arrived, (std::vector<unsigned>{CMD_ADDOBJ, CMD_REMOVEOBJ, command})) << label;
        // In the first round Undo takes back the removal, which leaves one more address. The later
        // rounds remove what they add, so the number stays at that.
        EXPECT_EQ(list(addresses).size(), size + 1) << "Undo has brought the first one back";
    }
    // The function refers to a variable of the loop, so it must not be called after this.
    link->onArriving = {};
}

// The row that the removal will take is still there, but not the one that Undo will bring.
TEST_F(BehindASave, AChangeOfWhatUndoHasYetToBringBackIsRefused) {
    open("System", "Scheduler");
    moveAway();
    select("nightly");
    press("Remove");
    undo();
    press("Disable");
    pass(5 * roundTrip);
    EXPECT_EQ(box(), "Kestrune Gradek Error|Couldn't change Schedule <nightly> - object doesn't exist (4)");
    answer("OK");
    EXPECT_EQ(held(), "1");
}

TEST_F(BehindASave, UndoIsDroppedWithTheMoveOfWhatHasGone) {
    constexpr unsigned undoCommand = 0x80001;
    Section& rules = list({20, 3});
    open("IP", "Firewall");
    moveAway();
    // Somebody else removes the rule while the client still shows its row, so the move that
    // follows names an object that has gone.
    router.change(rules, rules.ids()[1], {});
    dragRow(1, 0);
    undo();
    pass(5 * roundTrip);
    // Undo must not go out at all: the router would take back an older change instead of the move
    // that never happened.
    EXPECT_TRUE(asked({17}, undoCommand).empty());
    EXPECT_EQ(box(), "Kestrune Gradek Error|Could not Undo - an earlier change was refused (6)");
    answer("OK");
    EXPECT_TRUE(box().ends_with(" - object doesn't exist (4)")) << box();
    answer("OK");
}

TEST_F(BehindASave, AScriptRunsAsItWasApplied) {
    const Path scripts{48, 101};
    constexpr unsigned run = 1;
    open("System", "Scripts");
    const Text name = cell(0, "Name");
    // Closing the list and opening it over the slow link makes the rename wait for the script's
    // values, and the run behind it too.
    closeAll();
    moveAway();
    open("System", "Scripts");
    openRow(name);
    enter("Name", "daily");
    press("Apply");
    press("Run Script");
    Text nameAtItsRun;
    link->onArriving = [&](unsigned, const nv::message& request) {
        // The name is read when the command arrives, not at the end, as that alone shows whether
        // the rename was there before the run.
        if (request.getU32(SYS_CMD) == run && request.getU32Array(SYS_TO) == scripts)
            nameAtItsRun = sample::Text{102}.of(stored(scripts, request.getU32(STD_ID)));
        return FarLink::Fate();
    };
    pass(5 * roundTrip);
    EXPECT_EQ(nameAtItsRun, "daily");
    link->onArriving = {};
}

// The user relies on it for what he does next, but not for what he did before.
TEST_F(BehindASave, SafeModeBeginsInItsTurnAlsoIfThatSaveIsRefused) {
    // Hides the method that enters a text, so the comment is typed key by key in this test.
    constexpr unsigned enter = 0x80003;
    open("IP", "Addresses");
    open("System", "Scheduler");
    moveAway();
    undo(); // so that all has to wait
    raise("Address List");
    router.refuseNext(CMD_SETOBJ, ERROR_BUSY);
    select("203.0.113.7/24");
    press("Comment");
    testdesk::type("spare");
    press("OK");
    clickToolbar("Safe Mode");
    raise("Scheduler");
    select("nightly");
    press("Disable");
    std::vector<bool> wasSafe;
    link->onArriving = [&](unsigned, const nv::message& request) {
        // Notes for each change whether safe mode had been asked for by then. The address came
        // first and the job last, hence false and true.
        if (request.getU32(SYS_CMD) == CMD_SETOBJ) wasSafe.push_back(!asked({17}, enter).empty());
        return FarLink::Fate();
    };
    pass(6 * roundTrip);
    EXPECT_EQ(wasSafe, (std::vector{false, true}));
    EXPECT_EQ(box(), "Kestrune Gradek Error|Couldn't change Address <203.0.113.7/24> - busy (12)");
    answer("OK");
    // The job's change counts although the one before safe mode was refused.
    EXPECT_EQ(held(), "1 disabled");
    link->onArriving = {};
}

// Or the router would take back all that the user has changed in safe mode.
TEST_F(BehindASave, LeavingSafeModeCountsAlsoAtAnExitWithoutAnAnswer) {
    constexpr unsigned leave = 0x80005;
    clickToolbar("Safe Mode");
    open("IP", "Addresses");
    select("203.0.113.7/24");
    moveAway();
    // The change is lost on its way, so no answer to it will come. Leaving safe mode waits behind
    // it in the queue.
    link->onArriving = [](unsigned, const nv::message& request) {
        return FarLink::Fate{.isLost = request.getU32(SYS_CMD) == CMD_SETOBJ};
    };
    press("Enable");
    clickToolbar("Safe Mode");
    exit();
    pass(20000);
    // The exit must still send the end of safe mode, once, though what it was waiting for has
    // never been answered.
    EXPECT_EQ(asked({17}, leave).size(), 1u);
    link->onArriving = {};
    PostQuitMessage(0); // for the end of the test
}

TEST_F(BehindASave, AChangeIsRefusedWhenTheRouterHasTakenTheObjectOver) {
    open("IP", "Addresses");
    reopen();
    select("nightly");
    press("Disable");
    raise("Address List");
    select("203.0.113.7/24");
    press("Enable");
    press("Comment");
    testdesk::type("spare");
    // The router marks the address as its own while the change from the table waits. Neither that
    // change nor the comment from the open box may be sent any more.
    router.set(list(addresses), 1, {sample::Flag{STD_DYNAMIC}});
    for (const char* button : {"", "OK"}) { // the table's change waits; the comment has yet to be saved
        if (*button) press(button);
        pass(3 * roundTrip);
        EXPECT_EQ(box(),
                  "Kestrune Gradek Error|Couldn't change Address <203.0.113.7/24> - the router manages it "
                  "by itself now (9)");
        answer("OK");
    }
    // The address is still disabled, so "Enable" has not reached it.
    EXPECT_TRUE(isOldChangeKept());
}

// The first "Run Script" concerns an object that the router doesn't know and that nobody has asked
// to add, so it sends nothing. The second one waits for the id that the add brings.
TEST_F(BehindASave, AScriptRunsAlsoWhileItIsBeingAdded) {
    const Path scripts{48, 101};
    constexpr unsigned run = 1;
    open("System", "Scripts");
    add();
    moveAway();
    press("Run Script"); // nobody has added it
    enter("Name", "daily");
    press("Apply");
    press("Run Script");
    pass(5 * roundTrip);
    // One request in all, the one behind "Apply".
    ASSERT_EQ(asked(scripts, run).size(), 1u);
    EXPECT_EQ(sample::Text{102}.of(stored(scripts, lastAsked(scripts, run).getU32(STD_ID))), "daily");
}

// The edit of a script is dropped because its object is removed ahead of it. That must not stop
// the run of another script that comes behind.
TEST_F(BehindASave, AScriptRunsAlsoBehindASaveThatGoesWithItsObject) {
    const Path scripts{48, 101};
    constexpr unsigned run = 1;
    for (const char* name : {"wanted", "unwanted"}) router.insert(list(scripts), sample::Text{102}(name));
    open("System", "Scripts");
    // The two windows are kept by reference, so they can be brought to the front without their
    // titles.
    const Reference<IWindow> table = front();
    openRow("unwanted");
    const Reference<IWindow> form = front();
    enter("Name", "renamed");
    moveAway();
    const auto pressFor = [&](const Text& row, const Text& button) {
        table->requestFocus();
        select(row);
        press(button);
    };
    pressFor("unwanted", "Remove");
    pressFor("wanted", "Run Script");
    form->requestFocus();
    press("Apply");
    pressFor("wanted", "Run Script");
    pass(5 * roundTrip);
    // One run comes before the dropped edit and one behind it, and both have to arrive.
    EXPECT_EQ(asked(scripts, run).size(), 2u);
    answer("No"); // he keeps no copy
}

// The starts wait behind the job's save. When "Stop" comes before they have been sent, both the
// start and the stop have nothing left to do.
TEST_F(BehindASave, AToolThatIsStoppedBeforeItsTurnNeverStarts) {
    open("Tools", "Ping");
    enter("Ping To", "192.0.2.1");
    open("Interfaces");
    openRow("lte1");
    press("Info...");
    press("Stop");
    reopen();
    // What the tools have asked for until now must not be counted below.
    router.asked.clear();
    select("nightly");
    press("Disable");
    for (const char* tool : {"Ping", "LTE Info"}) {
        raise(tool);
        for (const char* button : {"Start", "Stop"}) press(button);
    }
    pass(5 * roundTrip);
    EXPECT_EQ(held(), "2 disabled");
    EXPECT_TRUE(asked({22}, CMD_START).empty());
    EXPECT_TRUE(asked({20, 61}, 2).empty());
}

// The generator's packets may be what keeps the answers back.
TEST_F(BehindASave, TheTrafficGeneratorStopsBeforeAnythingIsAnswered) {
    enum : unsigned { start = 1, stop };
    const Path generator{119, 1};
    open("Tools", "Traffic Generator");
    moveAway();
    enter("Test ID", "7");
    router.dropNext(CMD_SET);
    press("Apply");
    press("Stop");
    pass(roundTrip);
    EXPECT_EQ(asked(generator, stop).size(), 1u);

    press("Start"); // which waits for that answer
    press("Stop");
    pass(roundTrip);
    EXPECT_TRUE(asked(generator, start).empty());
    // Still the one from above: the second "Stop" has found a start that was not sent yet.
    EXPECT_EQ(asked(generator, stop).size(), 1u) << "it doesn't overtake the start";
}

// Follows two runs of the sniffer. A stop may pass a save that waits for its object, but must stay
// behind a start that is still to be sent.
TEST_F(BehindASave, TheEndOfARunWaitsForNothingButItsStart) {
    enum : unsigned { start = 1, stop };
    const Path sniffer{45, 1};
    open("IP", "Addresses");
    open("Tools", "Packet Sniffer");
    const Text settings = title();
    const auto pressThere = [&](const char* button) {
        raise(settings);
        press(button);
    };
    reopen();
    std::vector<unsigned> arrived;
    link->onArriving = [&](unsigned, const nv::message& request) {
        const unsigned command = request.getU32(SYS_CMD);
        // Keeps the start and the stop, and leaves out the other requests to the sniffer, such as
        // that for its settings.
        if (request.getU32Array(SYS_TO) == sniffer && command <= stop) arrived.push_back(command);
        return FarLink::Fate();
    };
    raise("Address List");
    select("203.0.113.7/24");
    press("Enable");
    pressThere("Start"); // waits for that answer
    raise("Scheduler");
    select("nightly");
    // The job's values take 20 seconds more, so what waits for its save is held back for that
    // long.
    for (unsigned command : {CMD_GETALL, CMD_GETOBJ}) router.delayNext(command, 20 * roundTrip);
    press("Disable"); // waits until the router has told its object
    pressThere("Stop");
    pass(roundTrip);
    // The address is answered after one second, and the start leaves then. It arrives at 1.5
    // seconds, with the stop right behind it.
    EXPECT_TRUE(arrived.empty());
    pass(roundTrip);
    EXPECT_EQ(arrived, (std::vector<unsigned>{start, stop}));
    pressThere("Stop"); // what somebody else may have started
    pressThere("Start");
    pressThere("Stop");
    pass(oneWay);
    // The first of these stops goes out at once, as no start waits at that moment. The start
    // behind it waits for the job's save, and the last stop waits for that start.
    EXPECT_EQ(arrived, (std::vector<unsigned>{start, stop, stop}));
    EXPECT_EQ(held(), "2");
    pass(40 * roundTrip);
    // The job has been saved by now, so the start and its stop have followed in that order.
    EXPECT_EQ(arrived, (std::vector<unsigned>{start, stop, stop, start, stop}));
    EXPECT_EQ(held(), "2 disabled");
    link->onArriving = {};
}

TEST_F(BehindASave, AMailThatIsDroppedSaysSo) {
    constexpr unsigned send = 123;
    router.add({.path = {40}, .kind = Section::item, .commands = {send}}, {{}});
    open("IP", "Addresses");
    open("Tools", "Email");
    press("Send Email");
    enter("Address", "192.0.2.25");
    moveAway();
    raise("Address List");
    router.refuseNext(CMD_SETOBJ, ERROR_BUSY);
    select("203.0.113.7/24");
    press("Enable");
    raise("Send Email");
    press("Send Email");
    pass(5 * roundTrip);
    // The mail was to go behind a change that was refused. It is not sent, and the user hears so,
    // since he would otherwise take it for sent.
    EXPECT_TRUE(asked({40}, send).empty());
    EXPECT_EQ(box(), "Kestrune Gradek Error|Couldn't perform action - an earlier change was refused (6)");
    answer("OK");
    EXPECT_EQ(box(), "Kestrune Gradek Error|Couldn't change Address <203.0.113.7/24> - busy (12)");
    answer("OK");
}

// The end

class Exit : public BehindASave {
protected:
    static constexpr unsigned enterSafeMode = 0x80003;

    void SetUp() override {
        BehindASave::SetUp();
        if (IsSkipped()) return;
        whenLinkCloses([this] { isLinkClosed = true; });
        open("IP", "Addresses");
        select("203.0.113.7/24");
    }
    // The function may refer to a test's variables, so the link lets go of it before the test is
    // taken down.
    ~Exit() override {
        link->onArriving = {};
        PostQuitMessage(0); // for the end of the test
    }
    std::size_t countLayouts() { return asked({13, 6}, CMD_SET).size(); }
    // The router receives and carries out these commands, but the answers stay away. The list is
    // copied, as the array behind an initializer list doesn't outlive the call.
    void loseAnswers(std::initializer_list<unsigned> commands) {
        link->onArriving = [commands = std::vector(commands)](unsigned, const nv::message& request) {
            const bool isLost = std::ranges::count(commands, request.getU32(SYS_CMD));
            return FarLink::Fate{.answerIsLate = isLost ? FarLink::never : 0};
        };
    }
    static bool hasEnded() { return !getMainWindow()->isRealized(); }

    bool isLinkClosed = false;
};

// The next session may have begun before the user reads it.
TEST_F(Exit, LeavesOnlyTheBoxThatTellsOfARefusal) {
    moveAway();
    // The save arrives at the router after 3 seconds, and the refusal is back after 6. At the
    // first of these moments the layout has been sent too, but the link must stay open.
    link->delay = [] { return 3000; };
    router.refuseNext(CMD_SETOBJ, ERROR_BUSY);
    press("Enable");
    exit();
    pass(3000);
    EXPECT_EQ(countLayouts(), 1u);
    EXPECT_FALSE(isLinkClosed);
    pass(200'000);
    // The link doesn't wait for the user to read the box, but the client itself does.
    EXPECT_TRUE(isLinkClosed);
    EXPECT_EQ(box(), "Kestrune Gradek Error|Couldn't change Address <203.0.113.7/24> - busy (12)");
    EXPECT_FALSE(hasEnded());
    answer("OK");
    pass(100);
    EXPECT_TRUE(hasEnded());
    // The layout isn't saved again after the box.
    EXPECT_EQ(countLayouts(), 1u);
}

// What is changed in safe mode goes when the link closes, so its answer is of no use to anybody.
// The client ends within 10 seconds instead of waiting a minute for it.
TEST_F(Exit, WaitsForNothingThatSafeModeTakesBack) {
    clickToolbar("Safe Mode");
    moveAway();
    loseAnswers({CMD_SETOBJ});
    press("Enable");
    exit();
    pass(10'000); // as long as the router may take to hang up
    EXPECT_TRUE(hasEnded());
    EXPECT_EQ(box(), "");
    EXPECT_EQ(countLayouts(), 1u);
}

// The change waits for an Undo that is not answered either. The minute runs for both together: at
// 59 seconds the link is open, at 69 it has closed. A minute for each would take two.
TEST_F(Exit, GivesAllLostAnswersOneMinute) {
    constexpr unsigned undoCommand = 0x80001;
    moveAway();
    loseAnswers({undoCommand, CMD_SETOBJ});
    undo();
    press("Enable"); // waits for the Undo
    exit();
    pass(59'000);
    EXPECT_FALSE(isLinkClosed);
    pass(10'000);
    EXPECT_TRUE(isLinkClosed);
    EXPECT_EQ(box(), "Error|Router has been disconnected!");
    answer("OK");
    pass(100);
    EXPECT_TRUE(hasEnded());
}

// News that crosses a save

class CrossedSave : public FarRouter {
protected:
    void SetUp() override {
        FarRouter::SetUp();
        if (IsSkipped()) return;
        link->onArriving = [this](unsigned, const nv::message& request) {
            // Requests of another kind are not counted, as the test on the left ends the condition
            // for them. Once the number has gone below zero, no later request is refused.
            if (request.getU32(SYS_CMD) == refused && --savesUntilRefusal == 0)
                router.refuseNext(refused, ERROR_BUSY);
            return FarLink::Fate();
        };
    }
    void refuseSave(int number, unsigned command = CMD_SETOBJ) {
        refused = command;
        savesUntilRefusal = number;
    }

private:
    unsigned refused = noID;
    int savesUntilRefusal = 0;
};

// The router has the save, and is slow to answer it.
TEST_F(CrossedSave, GoesBackWithTheNextOne) {
    constexpr sample::Address network{2};
    open("IP", "Addresses");
    openRow("203.0.113.7/24");
    moveAway();
    choose("Interface", "ether5");
    router.delayNext(CMD_SETOBJ, 2 * roundTrip);
    press("Apply");
    pass(oneWay);
    router.set(list(addresses), 1, {network("10.9.9.0")});
    pass(oneWay);
    raise("Address List");
    select("203.0.113.7/24");
    press("Disable");
    pass(4 * roundTrip);
    // Looks at what the client has sent: the old network in this request would have undone the
    // router's change.
    EXPECT_EQ(network.of(lastAsked(addresses, CMD_SETOBJ)), sample::Ip("10.9.9.0"));
    EXPECT_EQ(flags("203.0.113.7/24"), "disabled");
}

// Does the same with settings, which are saved by another command and have no row in a list.
TEST_F(CrossedSave, OfAnItemToo) {
    constexpr sample::Text contact{2}, location{3};
    open("IP", "SNMP");
    moveAway();
    enter("Contact Info", "noc");
    router.delayNext(CMD_SET, 2 * roundTrip);
    press("Apply");
    pass(oneWay);
    router.set(item(snmp), itemID, {location("cellar")});
    pass(oneWay);
    press("Enabled");
    press("Apply");
    pass(4 * roundTrip);
    EXPECT_EQ(location.of(stored(snmp)), "cellar");
    EXPECT_EQ(contact.of(stored(snmp)), "noc");
}

TEST_F(CrossedSave, AnAcceptedChangeIsNoEditAnyMore) {
    constexpr sample::Text contact{2};
    open("IP", "SNMP");
    moveAway();
    // The first save, with the contact, is accepted, and the second, with the location, is
    // refused.
    refuseSave(2, CMD_SET);
    enter("Contact Info", "noc");
    press("Apply");
    pass(200);
    enter("Location", "cellar");
    press("Apply");
    pass(3 * roundTrip);
    answer("OK");
    // The refused text stays in its field, so that the user can try again.
    EXPECT_EQ(textsOf("Contact Info, Location"), "noc, cellar");
    router.set(item(snmp), itemID, {contact("desk")});
    pass(roundTrip);
    // The contact is saved and thus follows the router again. If it still counted as an edit,
    // "noc" would stay here, and the next "Apply" would overwrite the router's "desk".
    EXPECT_EQ(textOf("Contact Info"), "desk");
    press("Apply");
    pass(3 * roundTrip);
    EXPECT_EQ(contact.of(stored(snmp)), "desk");
}

// News of the first save comes before its answer, and may show the password as set after the user
// has cleared it. The second save must still be sent.
TEST_F(FarRouter, WhatIsClearedRightAfterItWasSetIsCleared) {
    constexpr sample::Text password{9};
    const Path email{40};
    open("Tools", "Email");
    unset("Password");
    press("Apply");
    link->notifiesFirst = true;
    moveAway();
    // The pauses place the second edit before the first save arrives, just as it arrives, and
    // after everything has been answered.
    for (const unsigned pause : {0u, oneWay, 4 * roundTrip}) {
        enter("Password", "sesame");
        press("Apply");
        pass(pause);
        unset("Password");
        press("Apply");
        pass(4 * roundTrip);
        EXPECT_EQ(password.of(stored(email)), "") << pause;
    }
}

// The box still shows the old comment when "OK" is pressed. As nobody has typed there, it must not
// overwrite what another administrator has written meanwhile.
TEST_F(FarRouter, ACommentThatNobodyHasChangedIsNotSaved) {
    open("IP", "Addresses");
    select("192.0.2.1/24");
    press("Comment");
    moveAway();
    router.set(list(addresses), 2, {sample::comment("another's")});
    press("OK");
    pass(3 * roundTrip);
    EXPECT_EQ(sample::comment.of(stored(addresses, 2)), "another's");
}

// An item that has yet to be fetched

// Nobody can change what he has not seen: a list would lose the entries that the router has yet to tell, and
// a choice would count as none if it looked like the default.
TEST_F(FarRouter, SettingsCanBeEditedOnceTheyAreTold) {
    moveAway();
    for (const auto& [group, menu] : {std::pair{"", "Quick Set"},
                                      {"IP", "DNS"},
                                      {"IP", "SNMP"},
                                      {"IP", "Traffic Flow"},
                                      {"IP", "Web Proxy"},
                                      {"System", "Clock"},
                                      {"System", "SNTP Client"},
                                      {"Tools", "Packet Sniffer"}}) {
        SCOPED_TRACE(menu);
        open(group, menu);
        for (IWindow* part : shownBelow(front())) {
            // Leaves the parts that are hidden or wait for no value; the others must take neither
            // keys nor a paste.
            if (!part->findUnready() || !part->isShown()) continue;
            click(part);
            testdesk::type("9 ");
            testdesk::stroke(VK_DOWN, false, false, true); // opens a list
            testdesk::stroke(VK_DOWN);
            const auto openMenu = [&] { clickAt(placeIn(part, {8, 6}), MK_RBUTTON); };
            EXPECT_EQ(driveMenu(openMenu).find("Paste"), Text::npos);
        }
        pass(2 * roundTrip);
        press("Apply");
        pass(2 * roundTrip);
        EXPECT_EQ(box(), "");
        // Nothing that was tried before the values came may count as an edit, so "Apply" has
        // nothing to send.
        EXPECT_EQ(takeRequests().find(" set"), Text::npos);
        closeAll();
    }
}

// He has to see that his click came too early, and would take a window that closes for a saved one.
TEST_F(FarRouter, AFormStaysOpenIfItsOnlyEditsCameTooEarly) {
    moveAway();
    open("IP", "SNMP");
    press("Enabled");
    pass(roundTrip);
    press("OK");
    EXPECT_EQ(title(), "SNMP Settings");
    press("OK"); // half a second later
    EXPECT_EQ(title(), "");
}

// Also an hour later, or if he presses Enter twice. But whoever has edited something since has seen it.
TEST_F(FarRouter, OnlyTheFirstOKLeavesAFormOpenForEditsThatCameTooEarly) {
    const auto pressEnter = [] { testdesk::stroke(VK_RETURN); };
    // In the first two cases the user has not touched the form since, and the next Enter leaves it
    // open. In the others he has worked in it, or has clicked what can't be edited, and it closes.
    const struct {
        const char *menu, *field;
        std::function<void()> workOn;
        bool closesAtOnce;
    } cases[] = {
        {"UPnP", "Show Dummy Rule", [&] { pass(3600 * 1000); }, false},
        {"Web Proxy", "Enabled", pressEnter, false},
        {"SNMP", "Enabled", [&] { press("Enabled"); }, true},
        {"Traffic Flow", "Enabled",
         [&] {
             press("Enabled");
             press("Apply");
             pass(2 * roundTrip);
         },
         true},
        {"DNS", "Cache Size:", [] {}, true}, // only a label
    };
    moveAway();
    for (const auto& [menu, field, workOn, closesAtOnce] : cases) {
        SCOPED_TRACE(menu);
        open("IP", menu);
        press(field);
        pass(2 * roundTrip);
        const Text before = title();
        workOn();
        pressEnter();
        pass(2 * roundTrip);
        EXPECT_EQ(title(), closesAtOnce ? "" : before);
        // Where the form has stayed, one more Enter has to close it, so that nobody is kept in it.
        if (!closesAtOnce) pressEnter();
        EXPECT_EQ(title(), "");
        closeAll();
    }
}

// He has only put the caret there. The field may look empty, or grey, until its value comes.
TEST_F(FarRouter, AnEarlyClickIntoAFieldKeepsNoFormOpen) {
    // A click and a move of the caret are no attempt to edit, unlike a key that would have changed
    // the text. So "OK" closes the form the first time.
    moveAway();
    for (const auto& [group, menu, field] : {std::tuple{"IP", "DNS", "Servers"},
                                             {"IP", "Socks", "Port"},
                                             {"Tools", "Email", "User"},
                                             {"System", "Watchdog", "Send Email To"}}) {
        SCOPED_TRACE(field);
        open(group, menu);
        click(widgetsOf(field)[0]);
        testdesk::stroke(VK_END);
        pass(2 * roundTrip);
        press("OK");
        EXPECT_EQ(title(), "");
        closeAll();
    }
}

// Here the keys are kept until the field has its value. The double click selects that value, so
// 4000 takes its place instead of being added to it.
TEST_F(FarRouter, WhatIsTypedIntoAFieldThatIsAwaitedCounts) {
    constexpr Number cache{4};
    moveAway();
    testdesk::typeAhead();
    open("IP", "DNS");
    const Point field = placeIn(widgetsOf("Cache Size")[0], {8, 6});
    testdesk::doubleClick(field.x, field.y); // selects all
    testdesk::type("4000");
    pass(roundTrip);
    press("OK");
    pass(2 * roundTrip);
    EXPECT_EQ(title(), "");
    EXPECT_EQ(cache.of(stored(dns)), 4000u);
}

// The router refuses to tell its DNS settings, and the user types over what he has not seen.
class UntoldServers : public FarRouter {
protected:
    ~UntoldServers() override { link->onArriving = {}; }

    // Refuses that many requests for the DNS settings and lets the others pass. A new call starts
    // a new count, and noID is a number that no test here uses up.
    void refuse(unsigned times, unsigned error = ERROR_BUSY) {
        link->onArriving = [=, this](unsigned, const nv::message& request) mutable {
            const bool isOurs = request.getU32(SYS_CMD) == CMD_GET && request.getU32Array(SYS_TO) == dns;
            // The count is asked before it is lowered, so it stops at zero instead of wrapping
            // round.
            if (isOurs && times && times--) router.refuseNext(CMD_GET, error);
            return FarLink::Fate();
        };
    }
    // What comes back tells whether the field took the keys: it is empty as long as the client
    // still waits for the values.
    Text openAndType() { // answers what stands there then
        open("IP", "DNS");
        pass(wait);
        testdesk::type("9.9.9.9");
        pass(1);
        return textOf("Servers");
    }

    // These refusals are final, so the client lets the user type at once. But the save needs the
    // present values too, and fails with the same reason.
    void expectTypedOver(unsigned error, const Text& reason) {
        moveAway();
        refuse(noID, error);
        EXPECT_EQ(openAndType(), "9.9.9.9");
        press("OK");
        EXPECT_EQ(box(), "Kestrune Gradek Error|Couldn't change DNS Settings - " + reason);
        answer("OK");
    }

    const Text held = "203.0.113.53, 2001:db8::53";
    unsigned wait = 2 * roundTrip;
};

// After three refusals the values come by themselves. What was typed before is gone, the form is
// still open, and no save has been sent.
TEST_F(UntoldServers, AreAskedForUntilABusyRouterTellsThem) {
    moveAway();
    refuse(3);
    EXPECT_EQ(openAndType(), "");
    press("OK");
    EXPECT_EQ(title(), "DNS Settings");
    pass(5 * roundTrip);
    EXPECT_EQ(textOf("Servers"), held);
    closeAll();
    EXPECT_TRUE(asked(dns, CMD_SET).empty());
}

TEST_F(UntoldServers, KeepNobodyWhoHasTypedTooEarly) {
    moveAway();
    refuse(noID);
    EXPECT_EQ(openAndType(), "");
    // The values don't come at all here, and still the second "OK" closes the form.
    for (const char* const after : {"DNS Settings", ""}) {
        press("OK");
        EXPECT_EQ(title(), after);
        pass(2 * roundTrip);
    }
}

TEST_F(UntoldServers, AreNotAskedForBehindTheWindow) {
    moveAway();
    refuse(noID);
    EXPECT_EQ(openAndType(), "");
    closeAll();
    // Lets the requests that are still on their way arrive, so that the count below changes only
    // if the client goes on asking.
    pass(2 * roundTrip);
    const unsigned before = asked(dns, CMD_GET).size();
    pass(10 * roundTrip);
    EXPECT_EQ(asked(dns, CMD_GET).size(), before);
}

TEST_F(UntoldServers, CanBeTypedOverIfTheUserMayNotSeeThem) {
    expectTypedOver(ERROR_NOTALLOWED, "not permitted (9)");
}

TEST_F(UntoldServers, CanBeTypedOverIfTheRouterLacksThem) {
    expectTypedOver(ERROR_BRKPATH, "feature is not implemented (2)");
}

// That turns out after a minute in which the router was busy.
TEST_F(UntoldServers, StayTypedOverIfTheRouterLacksThem) {
    moveAway();
    refuse(noID);
    wait = longestSilence;
    EXPECT_EQ(openAndType(), "9.9.9.9");
    refuse(noID, ERROR_BRKPATH);
    pass(5 * roundTrip);
    EXPECT_EQ(textOf("Servers"), "9.9.9.9");
    press("OK");
    pass(2 * roundTrip);
    EXPECT_EQ(box(), "Kestrune Gradek Error|Couldn't change DNS Settings - feature is not implemented (2)");
    answer("OK");
}

// He types on while a busy router tells them after all, a minute later.
TEST_F(UntoldServers, TakeNoRestOfWhatWasTypedBefore) {
    moveAway();
    // The router stays busy for longer than the wait and then gives in, while the loop below types
    // for 10 seconds, one key every 100 ms.
    refuse(32);
    wait = longestSilence;
    EXPECT_EQ(openAndType(), "9.9.9.9");
    for (int typed = 0; typed < 100; ++typed) {
        testdesk::type("9");
        pass(100);
    }
    // The values replace the text as a whole, and the keys that come afterwards are not added to
    // them.
    EXPECT_EQ(textOf("Servers"), held);
    closeAll();
}

// After a minute he can type there.
class LateServers : public UntoldServers, public testing::WithParamInterface<const char*> {};

TEST_P(LateServers, AreNotReplacedByWhatWasTypedBefore) {
    moveAway();
    // This request gets no answer, so the field opens for typing after the longest silence, and
    // the values come with a later request.
    router.dropNext(CMD_GET);
    wait = longestSilence;
    EXPECT_EQ(openAndType(), "9.9.9.9");
    const Text button = GetParam();
    if (!button.empty()) press(button);
    // Closed and opened again below, which makes a form without early edits.
    if (button == "Apply") close();
    pass(5 * roundTrip);
    EXPECT_EQ(box(),
              button.empty() ? "" : "Kestrune Gradek Error|Couldn't change DNS Settings - timeout (13)");
    if (!button.empty()) answer("OK");
    if (button == "Apply") open("IP", "DNS");
    EXPECT_EQ(textOf("Servers"), held);
    press("OK");
    // The new form closes at once. The one in which the user has typed over unseen values stays,
    // so that he sees what stands there now.
    EXPECT_EQ(title(), button == "Apply" ? "" : "DNS Settings");
    closeAll();
    EXPECT_TRUE(asked(dns, CMD_SET).empty());
}

INSTANTIATE_TEST_SUITE_P(After, LateServers, testing::Values("", "OK", "Apply"));

// The form grows with its values, while the key still waits for other answers.
TEST_F(FarRouter, AClickBehindAWaitingKeyHitsNoOtherField) {
    link->onArriving = [](unsigned, const nv::message& request) {
        return FarLink::Fate{.answerIsLate = request.getU32(SYS_CMD) == CMD_GET ? 0u : 900u};
    };
    link->delay = [] { return 300; };
    pass(0);
    testdesk::typeAhead();
    open("IP", "Web Proxy");
    testdesk::type("1");
    // The place is found now, before the form grows. Later "Cache On Disk" may lie there, and the
    // click must not switch it.
    click(widgetsOf("Max. Client Connections")[0]);
    pass(2 * roundTrip);
    EXPECT_EQ(textOf("Cache On Disk"), "yes");
    link->onArriving = {};
}

// The last session has left a window open.
class RestoredSettings : public FarRouter {
protected:
    void SetUp() override {
        unsigned id;
        IMessage* const window = getSettings(noSettings, &id, 0);
        window->set("type", "srvc");
        window->set("subtype", "quick-set");
        window->set("tid", packData(noID));
        // Lists the window among the open ones; without this its entry would merely be a
        // remembered place.
        getSettings(0, nullptr, 0)->set("open", packArray32({id}));
        vector<nv::bytes> layout;
        saveSettings(layout);
        nv::message preferences;
        preferences.setRawArray(1, layout);
        router.answerNext(CMD_GET, preferences);
        // The link becomes slow as soon as the layout has been heard. So the login is quick, but
        // the values of the restored window are awaited.
        link->onHearing = [this](unsigned, const nv::message& word, unsigned) {
            if (!word.getRawArray(1).empty()) link->delay = [] { return oneWay; }; // it has come
        };
        // Has to come last: it logs in, and the answer and the link's function must be ready by
        // then.
        FarRouter::SetUp();
    }
};

// The restored form obeys the same rule as one that the user opens: the key comes too early and
// leaves the name as it is.
TEST_F(RestoredSettings, CanBeEditedOnceTheyAreTold) {
    pass(0);
    click(widgetsOf("Router Identity")[0]);
    testdesk::type("9");
    pass(2 * roundTrip);
    EXPECT_EQ(textOf("Router Identity"), "Demo");
}

// Nobody has clicked anywhere, so the keys go to the first field once it can take them.
TEST_F(RestoredSettings, GiveTheFocusToTheirFirstField) {
    pass(2 * roundTrip);
    typeOver("cafe");
    EXPECT_EQ(textOf("SSID"), "cafe");
}

// The form gives its first field the focus when the values come, but not if the user has chosen
// another one before.
TEST_F(FarRouter, TheFocusStaysWhereTheUserPutsItBeforeTheSettingsCome) {
    moveAway();
    open("IP", "SNMP");
    click(widgetsOf("Location")[0]);
    pass(2 * roundTrip);
    testdesk::type("!");
    EXPECT_TRUE(textOf("Location").ends_with("!")) << textOf("Location");
}

// He knows the windows by heart, and looks at none.
TEST_F(FarRouter, WhatIsTypedAtOnceGoesWhereItGoesBesideTheRouter) {
    link->delay = [] { return 200; };
    pass(0);
    testdesk::typeAhead();
    const auto typeInto = [this](const Text& group, const Text& menu, const Text& text, int key) {
        open(group, menu);
        testdesk::type(text);
        testdesk::stroke(key);
        pass(2 * roundTrip);
    };
    typeInto("IP", "Addresses", "", 'A');
    EXPECT_EQ(title(), "New Address");
    closeAll();
    typeInto("IP", "DNS", "9.9.9.9", VK_RETURN);
    typeInto("", "Quick Set", "cafe", VK_RETURN);
    EXPECT_EQ(title(), "");
    open("IP", "DNS");
    // The text has replaced the first server, which was selected, and the second one has remained.
    EXPECT_EQ(textOf("Servers"), "9.9.9.9, 2001:db8::53");
    open("Quick Set");
    EXPECT_EQ(textOf("SSID"), "cafe");
}

// "Apply" comes while the values are still on their way. What is sent must be the text at that
// moment, joined with the router's present values, whatever happens to the form afterwards.
TEST_F(FarRouter, AnItemsApplySendsWhatStoodThere) {
    constexpr Number packet{9}, cache{4};
    for (const bool closes : {false, true}) {
        link->delay = [] { return 0; };
        open("IP", "DNS");
        closeAll();
        // The router's other value changes while no form is open, so the client holds an old one
        // when the form opens again.
        router.set(item(dns), itemID, {packet(1000)});
        wait(10000);
        moveAway();
        open("IP", "DNS");
        enter("Cache Size", closes ? "5000" : "4000");
        press("Apply");
        // Either the form goes, or its field gets another text. The save must take neither the one
        // nor the other into account.
        closes ? close() : enter("Cache Size", "9999");
        pass(4 * roundTrip);
        EXPECT_EQ(cache.of(stored(dns)), closes ? 5000u : 4000u);
        EXPECT_EQ(packet.of(stored(dns)), 1000u);
        EXPECT_EQ(closes ? "9999" : textOf("Cache Size"), "9999");
        closeAll();
    }
}

// Answers that never come

class SilentRouter : public FarRouter {
protected:
    // Five seconds more than a minute, so the client has given up by then.
    static constexpr unsigned aMinute = 65000;
};

TEST_F(SilentRouter, TheRowFollowsAgainAfterAMinute) {
    open("IP", "Addresses");
    openRow("203.0.113.7/24");
    moveAway();
    choose("Interface", "ether5");
    router.dropNext(CMD_SETOBJ);
    press("Apply");
    pass(aMinute);
    EXPECT_TRUE(box().starts_with("No answer|")) << box();
    answer("OK");
    // The edit stays for another try, while the other fields follow the router's news again.
    EXPECT_EQ(textOf("Interface"), "ether5");
    router.set(list(addresses), 1, {sample::Address{2}("10.9.9.0")});
    pass(roundTrip);
    EXPECT_EQ(textOf("Network"), "10.9.9.0");
    press("OK");
    pass(roundTrip);
    EXPECT_EQ(title(), "Address List");
}

TEST_F(SilentRouter, ALateAddStillGivesTheObjectItsId) {
    open("IP", "Addresses");
    add();
    moveAway();
    enter("Address", "192.0.2.77/24");
    choose("Interface", "ether5");
    // The answer comes 70 seconds after the request, which is 5 seconds after the user has been
    // told that there is none.
    router.delayNext(CMD_ADDOBJ, aMinute + 5000);
    press("Apply");
    pass(aMinute);
    answer("OK");
    pass(10000);
    EXPECT_EQ(title(), "Address <192.0.2.77/24>");
    // Works only if the late answer has given the form its object; otherwise there would be
    // nothing to disable.
    press("Disable");
    pass(2 * roundTrip);
    raise("Address List");
    EXPECT_EQ(flags("192.0.2.77/24"), "disabled");
}

// A new form edits the row when the late answer to the add arrives. The answer belongs to the form
// that was cancelled, and must leave the edit in the new one alone.
TEST_F(SilentRouter, ALateAddLeavesTheRowToItsForm) {
    open("IP", "Addresses");
    moveAway();
    // In the first round the client has given up before the answer comes, in the second it still
    // waits. Each time the answer follows 5 seconds later.
    for (const unsigned silence : {aMinute, 8000u}) {
        SCOPED_TRACE(silence);
        const Text address = silence == aMinute ? "192.0.2.77/24" : "192.0.2.78/24";
        add();
        enter("Address", address);
        router.delayNext(CMD_ADDOBJ, silence + 5000);
        press("Apply");
        pass(silence);
        if (silence == aMinute) answer("OK");
        press("Cancel");
        openRow(address);
        choose("Interface", "ether5");
        pass(10000);
        EXPECT_EQ(box(), "");
        press("OK");
        pass(2 * roundTrip);
        EXPECT_EQ(cell(address, "Interface"), "ether5");
    }
}

// The address has been removed, and its form now holds a new object that nobody has added. A
// comment on it is kept in the form until "OK" adds both at once.
TEST_F(SilentRouter, ACommentOnAKeptCopyAddsNothing) {
    open("IP", "Addresses");
    openRow("203.0.113.7/24");
    moveAway();
    router.dropNext(CMD_SETOBJ);
    press("Disable");
    choose("Interface", "ether5");
    router.change(list(addresses), 1, {});
    pass(roundTrip);
    answer("Yes"); // he keeps what he has entered as a new object
    press("Comment");
    testdesk::type("spare");
    press("OK");
    pass(2 * roundTrip);
    EXPECT_TRUE(asked(addresses, CMD_ADDOBJ).empty());
    press("OK");
    pass(2 * roundTrip);
    EXPECT_EQ(sample::comment.of(lastAsked(addresses, CMD_ADDOBJ)), "spare");
}

// Two requests for the settings are lost, the second one made for the save. After the box the form
// is closed, and opening it again has to bring a new request.
TEST_F(SilentRouter, AnItemAsksAgainWhenItIsOpenedAgain) {
    constexpr sample::Text contact{2};
    router.dropNext(CMD_GET);
    open("IP", "SNMP");
    moveAway();
    enter("Contact Info", "too early");
    // The field is still shut, so the text is not taken; after the longest silence the next one
    // is.
    EXPECT_EQ(textOf("Contact Info"), "");
    pass(longestSilence);
    enter("Contact Info", "noc");
    router.dropNext(CMD_GET);
    press("OK");
    pass(aMinute);
    EXPECT_TRUE(box().starts_with("No answer|")) << box();
    answer("OK");
    close();
    open("IP", "SNMP");
    pass(2 * roundTrip);
    enter("Contact Info", "noc");
    press("OK");
    pass(2 * roundTrip);
    EXPECT_EQ(contact.of(stored(snmp)), "noc");
}

// What a refusal says and leaves

TEST_F(CrossedSave, ARefusedRenameNamesTheObjectAsTheRouterKnowsIt) {
    open("Interfaces");
    openRow("vlan10");
    turnTo("General");
    const Text mac = textOf("MAC Address");
    EXPECT_NE(mac, "");
    moveAway();
    refuseSave(1);
    enter("Name", "ether2");
    press("Apply");
    pass(roundTrip);
    EXPECT_EQ(box(), "Kestrune Gradek Error|Couldn't change Interface <vlan10> - busy (12)");
    // The refusal makes the client look at the object again, and the fields that were not edited
    // must still have their values.
    EXPECT_EQ(textOf("MAC Address"), mac);
    answer("OK");
}

// Lists

TEST_F(FarRouter, ARefusedSubscriptionIsMadeAgainWhenAWindowOpens) {
    int subscriptions = 0;
    link->onArriving = [&](unsigned, const nv::message& request) {
        const bool isOurs =
            request.getU32(SYS_CMD) == CMD_SUBSCRIBE && request.getU32Array(SYS_TO) == addresses;
        if (isOurs && ++subscriptions == 1) router.refuseNext(CMD_SUBSCRIBE, ERROR_BUSY);
        return FarLink::Fate();
    };
    open("IP", "Addresses");
    openRow("203.0.113.7/24");
    // Each round changes the address at the router and opens the list anew, which must show the
    // change at once.
    for (const char* network : {"10.9.9.0", "10.9.8.0"}) {
        router.set(list(addresses), 1, {sample::Address{2}(network)});
        pass(10);
        raise("Address List");
        close();
        open("IP", "Addresses");
        EXPECT_EQ(cell("203.0.113.7/24", "Network"), network);
    }
    EXPECT_EQ(subscriptions, 2);
    link->onArriving = {};
}

// The router gives its lists in pages, so an object can move while a list is half fetched. The
// tests compare the rows with the order that the router holds.
class ListInPages : public FarRouter {
protected:
    // Replaces all rules by numbered ones, so path has to be set before. Counting from 1000 gives
    // names of the same length.
    void serve(unsigned size, unsigned pageSize, sample::Text name) {
        while (rules().size()) router.change(rules(), rules().ids()[0], {});
        for (unsigned i = 0; i < size; ++i) router.insert(rules(), {name(std::to_string(1000 + i).c_str())});
        router.pageSize = pageSize;
        named = name;
    }
    Section& rules() { return list(path); }
    // The names in the router's order, joined in the same way as a column of the table.
    Text held() {
        Texts names;
        rules().visit(noID, 0, [&](unsigned, nv::message& rule) {
            names.push_back(named.of(rule).c_str());
            return true;
        });
        return join(names);
    }

    Path path;

private:
    sample::Text named{};
};

TEST_F(ListInPages, KeepsItsOrderWhenARowIsRefused) {
    path = {14, 3};
    // Makes three pages, of 100, 100 and 50 rows.
    serve(250, 100, sample::Text{1});
    open("IP", "DNS");
    press("Static");
    moveAway();
    bool isFirst = true;
    link->onArriving = [&](unsigned, const nv::message& request) {
        // One save of the many is refused, which makes the client fetch the list while the other
        // changes are under way.
        if (request.getU32(SYS_CMD) == CMD_SETOBJ && std::exchange(isFirst, false))
            router.refuseNext(CMD_SETOBJ, ERROR_BUSY);
        return FarLink::Fate();
    };
    for (const char* button : {"Disable", "Enable"}) {
        table()->requestFocus();
        testdesk::stroke('A', false, true);
        press(button);
        pass(2 * roundTrip); // the refusal has made the client fetch the list again
        if (isFirst || button == Text("Disable")) answer("OK");
    }
    pass(10 * roundTrip);
    // Neither the changes nor the pages that came in between may have put a row in another place.
    EXPECT_EQ(column("Name"), held());
    link->onArriving = {};
}

// The last row moves to the front after the first page has been asked for. A later page no longer
// holds it, so the client could take it for removed.
TEST_F(ListInPages, LosesNoRowThatMovesToAnEarlierPage) {
    path = {64, 1};
    serve(9, 3, sample::Text{2});
    open("IP", "TFTP");
    // Its form is open too, and would close if the row were lost for a moment.
    openRow(8);
    raise("TFTP");
    moveAway();
    bool isBetweenPages = false;
    link->onArriving = [&](unsigned, const nv::message& request) {
        // Set when a request for a page arrives, and left set, so the loop below stops within 50
        // ms of it.
        isBetweenPages |= request.getU32(SYS_CMD) == CMD_GETALL && request.getU32Array(SYS_TO) == path;
        return FarLink::Fate();
    };
    while (!isBetweenPages) pass(50);
    dragRow(8, 0);
    // Looks every 100 ms for 10 seconds, as a row that is missing only until the next fetch would
    // not be noticed at the end.
    for (int i = 0; i < 100; ++i) {
        pass(100);
        ASSERT_EQ(rowCount(), 9) << i;
    }
    EXPECT_EQ(column("Req. Filename"), held());
    // The list and the form of the moved row are both still there.
    EXPECT_EQ(frames().size(), 2u);
    link->onArriving = {};
}

} // namespace
