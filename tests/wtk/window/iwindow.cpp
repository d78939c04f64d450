/*
 * Checks how windows start, live and end in a tree: the order in which they are destroyed, what
 * hidden parents mean for their children, focus, a second life, walks over children and kept
 * texts. A Witness appends its callbacks to a string that the fixture owns, so a test can compare
 * one exact sequence of events. Taking the events empties that string, hence an expectation covers
 * only what happened since the last take or the last witness added. HeavyBox stands beside the
 * plain Box to run the same checks on a window with a platform handle of its own.
 */
#include "wtk/window/iwindow.h"

#include <bit>

#include "base/eventlistener.h"
#include "tests/wtk/windowtest.h"
#include "wtk/window/events.h"

namespace {

// Writes down what happens to it.
class Witness : public Box {
public:
    // Keeps a reference to the string and writes to it even from the destructor, so the string
    // must outlive the window.
    Witness(std::string& events, std::string name) : events(events), name(std::move(name)) {}
    ~Witness() override { events += '~' + name + ' '; }
    void destroyed() override { events += "destroyed:" + name + ' '; }
    void layout() override { events += "layout:" + name + ' '; }
    void showingWindow(bool shown) override { events += (shown ? "shown:" : "hidden:") + name + ' '; }
    void onFocusLost() override { events += "focusLost:" + name + ' '; }

private:
    std::string& events;
    const std::string name;
};

// Gets its own platform window, so that IsWindow() can tell whether it is gone.
class HeavyBox : public Box {
public:
    void realize(IWindow* parent) override { createPane(parent); }
};

class WindowLife : public WindowTest {
protected:
    const Reference<IWindow> host = new HostWindow;
    std::string events;

    std::string takeEvents() { return std::exchange(events, ""); }
    // The pointer is good only as long as the tree or a Reference holds the window. What adding it
    // caused, such as layout and showing, is thrown away so that tests begin with an empty record.
    Witness* addWitness(IWindow* parent, const char* name) {
        auto* window = new Witness(events, name);
        parent->add(window);
        takeEvents();
        return window;
    }
    // This body runs before the members go, so the windows can still write into `events` while
    // they are taken down.
    ~WindowLife() override { host->destroy(); }
};

// The listener hears of the end before any window does, then the child ends completely, then the
// parent. The nested destroy() must add nothing: a second round would show as doubled words.
// "~panel" at the end proves that the tree held the last reference.
TEST_F(WindowLife, DestroysChildrenFirstAndOnce) {
    auto* panel = addWitness(host, "panel");
    addWitness(panel, "button");
    const Reference<EventListener> listener = bindFunction([&](IEvent* event) {
        auto* window = static_cast<WindowEvent*>(event)->getWindow();
        events += window == panel ? "told " : "? ";
        panel->destroy(); // again, from inside
    });
    panel->addDestroyListener(listener);
    panel->destroy();
    EXPECT_EQ(takeEvents(), "told destroyed:button ~button destroyed:panel ~panel ");
    EXPECT_EQ(host->getChildrenCount(), 0u);
}

TEST_F(WindowLife, GoesWithTheWindowOnWhichItLies) {
    auto* control = new HeavyBox;
    addWitness(host, "button")->add(control);
    // Copied beforehand, because `control` may not be touched after the host is destroyed.
    const HWND handles[] = {host->getHandle(), control->getHandle()};
    // The additional reference lets the object outlive its window. That is why no "~kept" follows
    // "destroyed:kept" and why its state can still be asked for below.
    const Reference<Witness> kept = addWitness(host, "kept");
    host->destroy();
    EXPECT_EQ(takeEvents(), "destroyed:button ~button destroyed:kept ");
    for (HWND handle : handles) EXPECT_FALSE(IsWindow(handle));
    EXPECT_FALSE(kept->isRealized());
    EXPECT_EQ(kept->getParent(), nullptr);
}

// The pane has no handle, so the platform parent of the control is the host. Destroying the pane
// therefore destroys no platform window that would take the control along; the tree itself has to
// do it.
TEST_F(WindowLife, APlatformWindowGoesWithItsLightweightPane) {
    auto* pane = new Box;
    host->add(pane);
    auto* control = new HeavyBox;
    pane->add(control);
    const HWND handle = control->getHandle();
    EXPECT_EQ(GetParent(handle), host->getHandle());
    pane->destroy();
    EXPECT_FALSE(IsWindow(handle));
}

TEST_F(WindowLife, SurvivesAWindowThatCannotBeMade) {
    testdesk::failNext("CreateWindowExA");
    const Reference<IWindow> window = new HostWindow;
    EXPECT_FALSE(window->isRealized());
    // The one reference is the test's own: the failed creation has left none behind.
    EXPECT_EQ(window->getCount(), 1);
}

// isVisible() tells the window's own wish, isShown() whether its parents agree. Under the hidden
// host, the panel's setVisible(true) leaves the button visible but not shown. The last record
// spans all three calls, so each window is told of its showing exactly once, the child first.
TEST_F(WindowLife, IsShownOnlyWithAllItsParents) {
    auto* panel = addWitness(host, "panel");
    auto* button = addWitness(panel, "button");
    panel->setVisible(false);
    EXPECT_EQ(takeEvents(), "hidden:button hidden:panel ");
    host->setVisible(false);
    panel->setVisible(true);
    EXPECT_TRUE(button->isVisible());
    EXPECT_FALSE(button->isShown());
    host->setVisible(true);
    EXPECT_EQ(takeEvents(), "layout:button shown:button layout:panel shown:panel ");
    EXPECT_TRUE(IsWindowVisible(host->getHandle()));
}

TEST_F(WindowLife, AppearsAlsoWhenItWasHiddenAndShownBeforeItHadAPlace) {
    const Reference<IWindow> pane = new HeavyBox;
    pane->setVisible(false);
    pane->setVisible(true);
    host->setVisible(false);
    host->add(pane);
    EXPECT_FALSE(pane->isShown());
    host->setVisible(true);
    // IsWindowVisible() is true only if the window and its platform parents all have the visible
    // style, so this also proves that the pane's own style was set.
    EXPECT_TRUE(IsWindowVisible(pane->getHandle()));
}

TEST_F(WindowLife, LosesTheFocusWhenHidden) {
    auto* button = addWitness(host, "button");
    button->requestFocus();
    EXPECT_TRUE(button->hasFocus());
    button->setVisible(false);
    EXPECT_EQ(takeEvents(), "hidden:button focusLost:button ");
    EXPECT_FALSE(button->hasFocus());
}

// As an add-on's window may do.
template<class Kind> struct Clinging : Kind {
    // The false from captureCursor() is no proof of a refusal, since a successful capture gives
    // the same answer in windowproc.cpp. GetCapture() in the test below settles it.
    void destroyed() override {
        EXPECT_FALSE(this->requestFocus());
        EXPECT_FALSE(this->captureCursor());
    }
};

TEST_F(WindowLife, TakesNeitherFocusNorMouseWhileItEnds) {
    host->add(new Clinging<Box>);
    host->add(new Clinging<HeavyBox>);
    // Ends only because destroy() takes the window out of its parent. The key and the mouse move
    // afterwards would reach a window that is still remembered as focused or capturing.
    while (IWindow* window = host->getLastChild()) {
        window->destroy();
        EXPECT_FALSE(GetCapture());
        testdesk::stroke('A');
        testdesk::moveMouse(5, 5);
    }
}

TEST_F(WindowLife, MayBeginAndEndAgain) {
    // These references carry the objects from their first life to the second; without them
    // destroy() could free them.
    const Reference<IWindow> light = new Box, heavy = new HeavyBox;
    for (IWindow* window : {light.get(), heavy.get()}) {
        for (int life = 0; life < 2; ++life) {
            host->add(window);
            EXPECT_TRUE(window->requestFocus());
            EXPECT_TRUE(window->hasFocus());
            window->destroy();
            EXPECT_FALSE(window->isRealized());
        }
    }
}

TEST(WindowTree, AWalkMayRemoveTheChildItStandsOn) {
    // Bit i decides whether the child visited as number i is removed. With 0b0110 the second and
    // third go, yet all four are visited and two remain.
    for (unsigned removed : {0b1111u, 0b0110u, 0b1010u, 0b1001u}) {
        const Reference<IWindow> pane = new IWindow;
        for (int i = 0; i < 4; ++i) pane->add(new Box);
        unsigned visited = 0;
        // A Reference, as the removed child must stay alive until getChild() has found its
        // successor.
        for (Reference<IWindow> child = pane->getChild(nullptr); child; child = pane->getChild(child))
            if (removed >> visited++ & 1) pane->remove(child);
        EXPECT_EQ(visited, 4u) << removed;
        EXPECT_EQ(pane->getChildrenCount(), 4u - std::popcount(removed));
    }
}

TEST(WindowTree, KeepsItsOrder) {
    const Reference<IWindow> pane = new IWindow;
    Reference<IWindow> a = new Box, b = new Box, c = new Box;
    for (IWindow* child : {a.get(), b.get(), c.get()}) pane->add(child);
    // Position 0 is the front, so a b c becomes c a b.
    EXPECT_TRUE(c->setZOrder(0));
    EXPECT_EQ(pane->getChild(nullptr), c.get());
    EXPECT_EQ(pane->getChild(c), a.get());
    EXPECT_EQ(pane->getLastChild(), b.get());
    pane->remove(b);
    EXPECT_EQ(c->getZOrder(), 0u);
    EXPECT_EQ(a->getZOrder(), 1u);
}

TEST_F(WindowLife, TopWindowsAreNoListedChildren) {
    const unsigned count = host->getChildrenCount();
    struct Owned : IWindow {
        void realize(IWindow* parent) override { createLightCanvas(parent, WS_POPUP, 0); }
        bool isTopWindow() override { return true; }
    };
    auto* popup = new Owned;
    host->add(popup);
    EXPECT_EQ(host->getChildrenCount(), count);
    EXPECT_EQ(popup->getParent(), host.get());
    EXPECT_FALSE(popup->setZOrder(0));
    // For a popup GetParent() gives the owner, so the host must have been passed on as such.
    EXPECT_EQ(GetParent(popup->getHandle()), host->getHandle());
}

// The first text is set before the window has a place, so it must survive the making of a platform
// window. Blanks and tabs come back unchanged, and only getTrimmedText() cuts them, at the ends
// alone.
TEST_F(WindowLife, TextsStayWhereverTheyAreKept) {
    const Reference<IWindow> light = new Box;
    const Reference<IWindow> heavy = new HeavyBox;
    for (IWindow* window : {light.get(), heavy.get()}) {
        window->setText("before");
        host->add(window);
        EXPECT_EQ(window->getText(), "before");
        window->setText(" \t two words\t");
        EXPECT_EQ(window->getText(), " \t two words\t");
        EXPECT_EQ(window->getTrimmedText(), "two words");
        window->setText("");
        EXPECT_EQ(window->getTrimmedText(), "");
    }
}

} // namespace
