/*
 * Checks who hears an event that is sent for a window, and what holds when listeners or the window
 * itself go while it is being told. The listeners made by the fixture append their letter to
 * `told`, whose order then shows the path of the events. The string is not cleared between events,
 * so a later expectation contains the earlier one.
 */
#include "wtk/window/notifier.h"

#include "base/eventlistener.h"
#include "tests/wtk/windowtest.h"
#include "wtk/window/events.h"

namespace {

class NotifierTest : public WindowTest {
protected:
    std::string told;
    WindowNotifier& notifier = *getWindowNotifier();
    const Reference<IWindow> window = new HostWindow;

    Reference<EventListener> listen(char name, unsigned message = WM_COMMAND, unsigned value = 0,
                                    std::function<void()> then = nullptr) {
        // Copies `name` and `then`, because the listener is called after listen() has returned.
        // The letter is written before `then` runs, so those of a nested event follow it.
        const Reference<EventListener> listener = bindFunction([=, this](IEvent*) {
            told += name;
            if (then) then();
        });
        notifier.addListener(window, listener, message, value);
        return listener;
    }
    void notify(unsigned message = WM_COMMAND, unsigned value = 0) {
        notifier.notify(window, message, value, createEvent());
    }
    ~NotifierTest() override { window->destroy(); }
};

// The first event fits a, b and c, the second has another value and fits only a and b. The
// listener for WM_NOTIFY hears neither.
TEST_F(NotifierTest, ZeroStandsForAnyMessageAndValue) {
    listen('a', 0);
    listen('b', WM_COMMAND, 0);
    listen('c', WM_COMMAND, EN_CHANGE);
    listen('d', WM_NOTIFY, 0);
    notify(WM_COMMAND, EN_CHANGE);
    notify(WM_COMMAND, 7);
    EXPECT_EQ(told, "abcab");
}

TEST_F(NotifierTest, ARemovedListenerStillHearsOfTheRunningEvent) {
    Reference<EventListener> a, b;
    // Captured by reference, since `a` gets its value only after the listener is made. The nested
    // event reaches c alone; then the outer one goes on with the removed b and with c: "acbc".
    a = listen('a', WM_COMMAND, 0, [&] {
        notifier.removeListener(window, a, WM_COMMAND, 0);
        notifier.removeListener(window, b, WM_COMMAND, 0);
        notify(); // a later event
    });
    b = listen('b');
    listen('c');
    notify();
    EXPECT_EQ(told, "acbc");
    notify();
    EXPECT_EQ(told, "acbcc");
}

TEST_F(NotifierTest, AListenerAddedMeanwhileHearsOfItTooAndStays) {
    bool added = false;
    // The exchange lets b be added only once, else the second event would bring another b.
    listen('a', WM_COMMAND, 0, [&] {
        if (!std::exchange(added, true)) listen('b');
    });
    notify();
    notify();
    EXPECT_EQ(told, "abab");
}

// The listener unregisters itself and destroys the window that is being told of.
TEST_F(NotifierTest, ListenersOfADestroyedWindowHearNothingMore) {
    // After a, the destruction tells d by WM_DESTROY, while b misses even the running event.
    Reference<EventListener> a;
    a = listen('a', WM_COMMAND, 0, [&] {
        notifier.removeListener(window, a, WM_COMMAND, 0);
        window->destroy();
    });
    listen('b');
    listen('d', WM_DESTROY);
    notify();
    notify();
    EXPECT_EQ(told, "ad");
}

TEST_F(NotifierTest, AWindowThatWasNeverShownTakesItsListenersAlong) {
    const Reference<EventListener> listener = bindFunction([](IEvent*) {});
    Reference<IWindow> window = new Box;
    notifier.addListener(window, listener, WM_COMMAND, 0);
    window = nullptr;
    // Only the test's own reference is left, so the listener was released together with the
    // window.
    EXPECT_EQ(listener->getCount(), 1);
}

TEST_F(NotifierTest, ControlsAnswerThroughTheirListeners) {
    const Reference<IWindow> control = new HostWindow;
    unsigned controlID = 0;
    const Reference<EventListener> listener = bindFunction([&](IEvent* told) {
        auto* event = static_cast<WindowEvent*>(told);
        controlID = event->getControlID();
        event->setResult(event->message == WM_COMMAND ? 17 : 4);
    });
    notifier.addListener(control, listener, 0, 0);
    // The low word is the control's id, the high word the notification. The message goes to
    // `window`, but the handle leads to the listener of `control`, whose result 17 comes back.
    EXPECT_EQ(window->sendMessage(WM_COMMAND, EN_CHANGE << 16 | 5, control->getHandle()), 17);
    EXPECT_EQ(controlID, 5u);
    NMHDR header{control->getHandle(), 5, 1};
    EXPECT_EQ(window->sendMessage(WM_NOTIFY, 5, reinterpret_cast<long>(&header)), 0); // 4: not handled
    control->destroy();
}

} // namespace
