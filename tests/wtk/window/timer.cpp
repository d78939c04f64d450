/*
 * Checks when timers fire, how they are stopped and what happens if they are removed during
 * firing. The tests move the clock themselves, and the shared listener appends the letter its data
 * points to, so `fired` shows the order.
 */
#include "wtk/window/timer.h"

#include "base/eventlistener.h"
#include "tests/wtk/windowtest.h"
#include "wtk/window/events.h"

namespace {

class TimerTest : public WindowTest {
protected:
    // The number of its data for each time a timer fires.
    std::string fired;
    Reference<EventListener> listener = bindMember(this, &TimerTest::record);
    void record(TimerEvent* event) { fired += *static_cast<const char*>(event->getData()); }

    // The address serves as the identity of a timer and leads to its letter, so `names` must not
    // change.
    void* data(char name) { return &names[name - 'a']; }
    std::string names = "abc";

    // A repeating timer left behind would call a listener bound to a fixture that is gone.
    ~TimerTest() override {
        for (char name : names) removeTimer(listener, data(name));
    }
};

TEST_F(TimerTest, FireOnceOrAgainAndAgain) {
    addTimer(100, listener, data('a'), false);
    addTimer(150, listener, data('b'), true);
    testdesk::advance(99);
    EXPECT_EQ(fired, "");
    // Now at 450: a fired at 100, b at 150, 300 and 450.
    testdesk::advance(351);
    EXPECT_EQ(fired, "abbb");
}

TEST_F(TimerTest, StopByIdAndByListenerWithItsData) {
    const unsigned first = addTimer(10, listener, data('a'), true);
    const unsigned second = addTimer(10, listener, data('a'), true);
    addTimer(10, listener, data('b'), true);
    EXPECT_EQ(second, first + 1);
    // The second removal and the one of noTimer must do nothing; the timer with the other id still
    // fires.
    removeTimerByID(first);
    removeTimerByID(first);
    removeTimerByID(noTimer);
    testdesk::advance(10);
    EXPECT_EQ(fired, "ab");
    removeTimer(listener, data('a'));
    EXPECT_FALSE(hasTimer(listener, data('a')));
    testdesk::advance(10);
    EXPECT_EQ(fired, "abb");
}

TEST_F(TimerTest, MayBeRemovedWhileTheyFire) {
    int count = 0;
    Reference<EventListener> own;
    own = bindFunction([&](IEvent*) {
        ++count;
        EXPECT_EQ(hasTimer(own, nullptr), count == 1); // a single one is forgotten before it fires
        removeTimer(own, nullptr);
    });
    addTimer(10, own, nullptr, true);
    testdesk::advance(50);
    EXPECT_EQ(count, 1);
    addTimer(10, own, nullptr, false);
    testdesk::advance(50);
    EXPECT_EQ(count, 2);
}

TEST_F(TimerTest, ARemovedOneDoesNotFireAlthoughItWasDue) {
    // Both timers are due at 10, and this one, added first, removes the other before its turn.
    const Reference<EventListener> remover = bindFunction([&](IEvent*) { removeTimer(listener, data('a')); });
    addTimer(10, remover, nullptr, false);
    addTimer(10, listener, data('a'), false);
    testdesk::advance(20);
    EXPECT_EQ(fired, "");
}

} // namespace
