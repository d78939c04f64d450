/*
 * Checks how windows are opened, placed, renewed, saved and brought back, with a provider that
 * holds back its answers until a test gives them. The windows that are open when the manager stops
 * go into a state message and the settings; the next start reads these, looks up the producers,
 * and shows the windows when the answers are in or the wait has ended. The fixture carries the
 * state and three producers through such restarts, while the main window and the frames are made
 * anew.
 */
#include "wtk/winmgr/windowmanager.h"

#include "base/map.h"
#include "tests/print.h"
#include "tests/wtk/winmgr/desktophost.h"
#include "wtk/edit/textedit.h"
#include "wtk/persist/settings.h"
#include "wtk/persist/settingsregistry.h"
#include "wtk/winmgr/mdipane.h"
#include "wtk/winmgr/provider.h"

namespace {

// In a desktop of 500 by 400, centring this size gives the corner (150, 150) that the tests
// expect: (500 - 200) / 2 and (400 - 100) / 2.
const Point preferred(200, 100);

// A frame with a text that it keeps between runs.
class Frame : public MDIPane, public IPersistent {
public:
    Frame() : MDIPane("Frame", 0, 0) { registerPersistent(this, this); }
    ~Frame() override { unregisterPersistent(this, this); }

    // A negative width asks for the preferred size; otherwise the proposed size is raised to the
    // least one. With leastHeight at 150, a proposal of 280 by 60 becomes 280 by 150.
    Point computeSize(int width, int height) override {
        return width < 0 ? preferred : Point(std::max(width, 50), std::max(height, leastHeight));
    }
    void load(IMessage* record) override {
        if (const string* saved = record->get("note")) note = *saved;
    }
    void save(IMessage* record, unsigned) override { record->set("note", note); }

    // As the user places it.
    void moveTo(const Rect& place) {
        setBounds(nullptr, place, 0);
        doRelayout();
        testdesk::advance(1);
    }

    string note;
    int leastHeight = 30;
};

class Producer : public IWindowProducer {
public:
    Producer(const string& type, unsigned id) : type(type), id(id) {}
    IBase* createWindow() override {
        window = new Frame;
        // The extra height is for one window only: the flag is cleared below, so the window that
        // replaces a tall one needs just 30 again.
        if (isNextTall) window->leastHeight = 150;
        isNextTall = false;
        return window;
    }
    IBase* createWindow(void*) override { return window = new Frame; }
    string getType() override { return type; }
    string getSubtype() override { return {}; }
    unsigned getID() override { return id; }

    Reference<Frame> window; // the last one
    bool isNextTall = false;

    void loseID() { id = noSettings; } // as an object that the router no longer has

private:
    const string type;
    unsigned id;
};

// Finds producers by their number, when the test says that the router has answered.
class Provider : public IObjectProvider {
public:
    void provide(const string&, unsigned id, IObjectConsumer* consumer) override {
        asked[id] = consumer;
        ++lookups;
    }
    void answer(unsigned id, IWindowProducer* producer) {
        // A reference of its own keeps the consumer alive during the call, even if the entry is
        // replaced. A number that nobody asked for yields an empty entry and is skipped, so
        // answerAll may run over all three producers.
        const Reference<IObjectConsumer> consumer = asked[id];
        if (consumer) consumer->consume(producer);
    }

    map<unsigned, Reference<IObjectConsumer>> asked;
    int lookups = 0;
};

class WindowManager : public WindowTest {
protected:
    WindowManager() {
        // Starts without records, so that places saved by an earlier test can't leak in. The
        // provider has to be registered before start, which looks up saved windows through it.
        loadSettings(vector<vector<unsigned char>>());
        registerProvider("thing", provider);
        start();
    }
    ~WindowManager() override {
        unregisterProvider("thing", provider);
        main->window->destroy();
    }

    void start() {
        main = new DesktopHost;
        // Cleared so that isShown sees only windows made in this run, not those of the one before.
        for (Producer* producer : {first.get(), second.get(), third.get()}) producer->window = nullptr;
        initWindowManager(main, state);
    }
    // As the client does it at its end.
    void restart() {
        // Stopping comes first because it writes down the windows that are still open; destroying
        // the main window takes them away.
        stopWindowManager(state);
        main->window->destroy();
        start();
    }
    Frame* open(Producer* producer) {
        // If the window is already open, no new one is created, and producer->window still names
        // the existing frame.
        openWindow(producer, nullptr);
        return producer->window;
    }
    bool isShown(Producer* producer) { return producer->window && producer->window->isShown(); }
    void answerAll() {
        for (Producer* producer : {first.get(), second.get(), third.get()})
            provider->answer(producer->getID(), producer);
    }

    const Reference<IMessage> state = createMessage();
    const Reference<Provider> provider = new Provider;
    const Reference<Producer> first = new Producer("thing", 1), second = new Producer("thing", 2),
                              third = new Producer("thing", 3);
    Reference<DesktopHost> main;
};

TEST_F(WindowManager, OpensAWindowInTheMiddleAndThenOnlyBringsItForward) {
    Frame* frame = open(first);
    EXPECT_EQ(frame->getBounds(), Rect(150, 150, 350, 250));
    EXPECT_TRUE(frame->isShown() && main->desktop->getActivePane() == frame);
    open(second);
    // Reaches 150 beyond the right edge; being opened again shifts the window left by as much and
    // keeps its size.
    frame->moveTo({450, 0, 650, 100});
    EXPECT_EQ(open(first), frame);
    EXPECT_TRUE(main->desktop->getActivePane() == frame);
    EXPECT_EQ(frame->getBounds(), Rect(300, 0, 500, 100));
    // Only the address counts as the key. With it, the same producer stands for a second window
    // beside the one opened with null.
    int key;
    EXPECT_TRUE(openedWindow(first, nullptr));
    EXPECT_FALSE(openedWindow(first, &key));
    openWindow(first, &key);
    EXPECT_NE(first->window, frame);
}

TEST_F(WindowManager, ARenewedWindowLiesWhereTheOldOneDid) {
    open(first);
    const Reference<Frame> old = open(second);
    old->moveTo({20, 30, 300, 200});
    old->note = "kept";
    const Reference<Frame> top = open(third);
    renewWindow(old);
    EXPECT_FALSE(old->isRealized());
    ASSERT_TRUE(isShown(second));
    EXPECT_EQ(second->window->getBounds(), Rect(20, 30, 300, 200));
    EXPECT_EQ(second->window->note, "kept");
    EXPECT_TRUE(main->desktop->getActivePane() == top.get());
    EXPECT_EQ(GetWindow(top->getHandle(), GW_HWNDNEXT), second->window->getHandle());

    renewWindow(top);
    EXPECT_TRUE(main->desktop->getActivePane() == third->window.get() && third->window.get() != top.get());
}

TEST_F(WindowManager, AWindowThatIsRenewedBehindAnotherTakesNoFocusFromIt) {
    open(first);
    open(second);
    open(third);
    auto* const edit = new TextEdit;
    third->window->setCenter(edit);
    third->window->layout();
    edit->requestFocus();
    // Half the word is typed before the renewals and half after: it comes out whole only if the
    // keyboard stayed with the edit. The counter also catches a focus that leaves and returns in
    // between.
    testdesk::type("sec");
    int losses = 0;
    edit->addFocusLostListener(bindFunction([&](IEvent*) { ++losses; }));
    renewWindow(first->window);
    renewWindow(second->window);
    testdesk::type("ret");
    EXPECT_EQ(edit->getText(), "secret");
    EXPECT_EQ(losses, 0);
    EXPECT_TRUE(main->desktop->getActivePane() == third->window.get());
    for (const auto& [above, below] : {std::pair{third, second}, {second, first}})
        EXPECT_EQ(GetWindow(above->window->getHandle(), GW_HWNDNEXT), below->window->getHandle());
    third->window->destroy();
    EXPECT_TRUE(main->desktop->getActivePane() == second->window.get()) << "the next in the order";
}

TEST_F(WindowManager, ARenewedWindowGetsTheSavedPlaceThatTheOldOneDidNotFit) {
    // Saved 60 high. The tall window of the next run has to be 150 high, but its renewal makes an
    // ordinary frame, which gets the 60 back: the forced height must not replace the saved one.
    open(first)->moveTo({20, 30, 300, 90});
    restart();
    first->isNextTall = true;
    answerAll();
    testdesk::advance(1);
    ASSERT_EQ(first->window->getBounds().height(), 150);
    renewWindow(first->window);
    EXPECT_EQ(first->window->getBounds(), Rect(20, 30, 300, 90));
}

TEST_F(WindowManager, AWindowDoesNotComeBackForWhatHasGoneWhileOthersWereAwaited) {
    open(first);
    open(second);
    restart();
    // Held until the second answer comes. By then the first has lost its number, so no window is
    // created for it.
    provider->answer(1, first);
    first->loseID();
    provider->answer(2, second);
    EXPECT_TRUE(isShown(second));
    EXPECT_FALSE(first->window);
    restart();
    EXPECT_EQ(provider->lookups, 3) << "and isn't looked for again";
}

TEST_F(WindowManager, WindowsOfATypeDontCoverEachOther) {
    const int step = GetSystemMetrics(SM_CYCAPTION);
    open(first);
    EXPECT_EQ(open(second)->getBounds().corner(), Point(150 + step, 150 + step));
    EXPECT_EQ(open(new Producer("other", 4))->getBounds().corner(), Point(150, 150));
    // Both lie at (300, 0), and closing the second makes that the place for the next one. The
    // first still covers it, and a step to the right would end at 500 + step, past the edge, so
    // the new window goes to x = 0, one step down.
    for (Producer* producer : {first.get(), second.get()}) producer->window->moveTo({300, 0, 500, 100});
    second->window->destroy();
    EXPECT_EQ(open(third)->getBounds(), Rect(0, step, 200, 100 + step)); // around the right edge
}

TEST_F(WindowManager, AWindowOpensWhereTheLastOfItsKindWasClosed) {
    open(first)->moveTo({10, 20, 150, 90});
    first->window->maximize(true);
    first->window->note = "sorted by name";
    first->window->destroy();
    // The first round uses what this run remembers, the second what has survived a restart.
    for (bool again : {false, true}) {
        if (again) restart();
        open(second);
        EXPECT_EQ(second->window->getRestoreBounds(), Rect(10, 20, 150, 90));
        EXPECT_TRUE(second->window->isMaximized());
        EXPECT_EQ(second->window->note, "sorted by name");
        second->window->destroy();
    }
}

TEST_F(WindowManager, ComesBackWithItsWindowsAsTheyLay) {
    open(first)->note = "one";
    open(second)->moveTo({-20, 30, 100, 80});
    open(third);
    // Brings the first forward again, so the order from the top is first, third, second. The
    // answers below come in another order, which must not affect the stacking.
    open(first);
    restart();
    EXPECT_EQ(main->restored, 0);
    provider->answer(2, second);
    provider->answer(1, first);
    EXPECT_FALSE(isShown(first));
    provider->answer(3, third);
    EXPECT_EQ(main->restored, 1);
    EXPECT_TRUE(isShown(first) && isShown(second) && isShown(third));
    EXPECT_TRUE(main->desktop->getActivePane() == first->window.get());
    EXPECT_EQ(first->window->note, "one");
    EXPECT_EQ(second->window->getBounds().size(), Point(120, 50));
    const HWND top = GetTopWindow(main->desktop->getHandle());
    EXPECT_EQ(top, first->window->getHandle());
    EXPECT_EQ(GetWindow(top, GW_HWNDNEXT), third->window->getHandle());
}

// The main window may have to make room for its title after its windows have come back.
TEST_F(WindowManager, WhatComesBackStaysWholeUntilTheUserMovesIt) {
    open(first)->moveTo({100, 250, 300, 400});
    restart();
    answerAll();
    Frame* frame = first->window;
    // Taking 20 off the height moves the restored window up by 20, from 250 to 230, so that it
    // stays whole.
    main->desktop->setBounds(nullptr, {0, 0, 500, 380}, 0);
    EXPECT_EQ(frame->getBounds(), Rect(100, 230, 300, 380));
    // The drag takes the window 30 down, to 260. From then on a smaller desktop no longer moves
    // it, though it ends at 410 in a height of 370.
    testdesk::moveMouse(200, 240);
    testdesk::press();
    testdesk::moveMouse(200, 270);
    testdesk::release();
    main->desktop->setBounds(nullptr, {0, 0, 500, 370}, 0);
    EXPECT_EQ(frame->getBounds(), Rect(100, 260, 300, 410));
}

TEST_F(WindowManager, WaitsSixSecondsForWhatTheRouterKeepsBack) {
    for (Producer* producer : {first.get(), second.get(), third.get()}) open(producer);
    restart();
    provider->answer(1, first);
    provider->answer(3, nullptr); // removed meanwhile
    // Null counts as an answer, so only the second is still waited for, up to the full 6000 ms.
    testdesk::advance(5999);
    EXPECT_FALSE(isShown(first));
    testdesk::advance(1);
    EXPECT_TRUE(isShown(first));
    provider->answer(2, second);
    EXPECT_FALSE(isShown(second));
    EXPECT_EQ(main->restored, 1);
}

TEST_F(WindowManager, KeepsWhatCouldNotBeRestoredUntilItHasGone) {
    for (Producer* producer : {first.get(), second.get(), third.get()}) open(producer)->note = "kept";
    restart();
    provider->answer(1, first);
    // A failed lookup and silence both keep the saved window for the next run. An answer of null
    // or a close by the user, both further down, removes it.
    provider->asked[3]->lookupFailed();
    testdesk::advance(6000);
    EXPECT_TRUE(isShown(first) && !isShown(second) && !isShown(third));
    provider->answer(2, second); // too late for this run

    restart();
    answerAll();
    ASSERT_TRUE(isShown(first) && isShown(second) && isShown(third));
    EXPECT_EQ(second->window->note + third->window->note, "keptkept");

    restart();
    provider->answer(1, first);
    testdesk::advance(6000);
    provider->answer(2, nullptr); // the router has just said so
    open(third);
    third->window->destroy(); // as the user did
    provider->lookups = 0;
    restart();
    // Only the first is left: the second was answered with null and the third was closed.
    EXPECT_EQ(provider->lookups, 1);
}

TEST_F(WindowManager, OpensNothingMoreOnceTheLinkIsLost) {
    open(first);
    restart();
    haltWindowManager();
    answerAll();
    testdesk::advance(6000);
    EXPECT_FALSE(isShown(first));
    // There was no stop since the restart, so the state still names the window.
    start();
    answerAll();
    EXPECT_TRUE(isShown(first));
}

TEST_F(WindowManager, AnAnswerToAnEarlierRunOpensNothing) {
    for (Producer* producer : {first.get(), second.get()}) open(producer);
    restart();
    const Reference<IObjectConsumer> earlier = provider->asked[1]; // lay below the second
    // Keeps one of two record numbers of four bytes each. The new run thus waits for a single
    // window, while the old consumer stems from a run that waited for two.
    state->set("open", state->get("open")->substr(0, 4));
    start();
    earlier->consume(first);
    EXPECT_FALSE(isShown(first));
}

TEST_F(WindowManager, AWindowThatNobodyKnowsAnyMoreIsNotWaitedFor) {
    open(first);
    // No provider is registered for this type, so no answer can come for it; the first must show
    // without the six seconds passing.
    open(new Producer("retired", 7));
    restart();
    provider->answer(1, first);
    EXPECT_TRUE(isShown(first));
}

// As an add-on opens it.
TEST_F(WindowManager, AWindowWithoutAProducerLeavesOnlyThePlaceWhereItWasClosed) {
    const auto openNote = [] {
        auto* const note = new Frame;
        openWindow(note, "note");
        return note;
    };
    const Rect place(10, 20, 150, 90);
    Frame* const closed = openNote();
    closed->moveTo(place);
    closed->destroy();
    const unsigned records = listSettings().size();
    for (const bool goesDown : {false, true, false}) {
        EXPECT_EQ(openNote()->getBounds(), place);
        if (goesDown) { // the router, without a word
            // Written while the note is open and then halted, so the stop inside restart leaves
            // the list as it is. Hence the list may name something in this round, but the number
            // of records must not grow.
            saveOpenWindows(state);
            haltWindowManager();
        }
        restart();
        EXPECT_EQ(listSettings().size(), records);
        EXPECT_TRUE(goesDown || readSettingsList(state, "open").empty());
    }
}

TEST_F(WindowManager, ClosingWhileItWaitsLosesNoWindow) {
    for (Producer* producer : {first.get(), second.get()}) open(producer)->note = "kept";
    restart();
    // The second is still unanswered when the manager stops again, so it and the first, which is
    // held back, must be saved together with the newly opened third.
    provider->answer(1, first);
    open(third);
    restart();
    answerAll();
    EXPECT_TRUE(isShown(first) && isShown(second) && isShown(third));
    EXPECT_EQ(first->window->note, "kept");
    EXPECT_EQ(GetTopWindow(main->desktop->getHandle()), third->window->getHandle());
}

TEST_F(WindowManager, RemembersNothingMoreWhenTheRouterWentAway) {
    open(first);
    restart();
    answerAll();
    const string saved = *state->get("open");
    haltWindowManager();
    open(second);
    stopWindowManager(state);
    EXPECT_EQ(*state->get("open"), saved);
}

TEST_F(WindowManager, IsNotKeptBusyByALayout) {
    open(first);
    stopWindowManager(state);
    string endless;
    // The same record 16000 times over must lead to a single lookup.
    for (int i = 0; i < 16000; ++i) endless += *state->get("open");
    state->set("open", endless);
    main->window->destroy();
    start();
    EXPECT_EQ(provider->lookups, 1);
    answerAll();

    // Where each place is taken, the search for another soon ends.
    Point corner;
    for (unsigned id = 0; id < 60; ++id) {
        const Reference<Producer> producer = new Producer("thing", 100 + id);
        const Point next = open(producer)->getBounds().corner();
        // Up to id 55 the corners may differ. From 56 on, a window must get the corner of the one
        // before it, which shows that the search gives up.
        EXPECT_TRUE(id <= 55 || next == corner) << id;
        corner = next;
    }
}

TEST_F(WindowManager, TakesWhatIsWholeOfASpoiledLayout) {
    unsigned id, empty;
    IMessage* record = getSettings(noSettings, &id, 0);
    record->set("type", "thing");
    record->set("tid", packData(1));
    record->set("bounds", "short");
    record->set("maxz", "long");
    getSettings(noSettings, &empty, 0);
    // Only the third entry is usable: 0 is the main window's record, 12345 was never made here,
    // the empty record has no type, and the last three bytes are too short for a number. The
    // spoiled bounds and maxz of the usable record give way to the defaults.
    state->set("open", packData(0u) + packData(12345) + packData(id) + packData(empty) + "cut");
    state->set("wm-id", "nonsense");
    start();
    provider->answer(1, first);
    ASSERT_TRUE(isShown(first));
    EXPECT_EQ(first->window->getBounds(), Rect(150, 150, 350, 250));
    EXPECT_FALSE(first->window->isMaximized());
    EXPECT_TRUE(getSettings(0, nullptr, 0)); // the main window's own record
}

} // namespace
