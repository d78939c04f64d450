/*
 * Checks how mouse, keys, focus and painting reach windows that share the platform window of their
 * host. Button writes down its input with its letter and may run a function from inside the
 * handler, so tests can destroy windows or move the focus at the worst moment. The fixture nests
 * button b in panel p in a host at (100, 100). The painting tests let the desk settle and then
 * compare paint counts or single pixels.
 */
#include "tests/wtk/windowtest.h"
#include "wtk/window/messagering.h"

namespace {

// Writes down its input and answers `handles`.
class Button : public Box {
public:
    Button(std::string& events, char name, bool handles = true)
        : Box({50, 20}), events(events), name(name), handles(handles) {}

    bool onLButtonDown(int, const Point&) override { return tell("down"); }
    bool onLButtonUp(int, const Point&) override { return tell("up"); }
    bool onMouseWheel(int, const Point& point, int delta) override {
        return tell("wheel" + std::to_string(delta) + '@' + std::to_string(point.x));
    }
    bool onKeyDown(int key, int) override { return tell("key" + std::to_string(key)); }
    bool onChar(char c, int) override { return tell(std::string("char") + c); }
    void onFocus() override { tell("focus"); }
    void onFocusLost() override { tell("blur"); }

    // Runs inside the handler, after the event was written down.
    std::function<void()> then;

private:
    // `handles` is read after `then`, which may have destroyed this window. Whoever calls a
    // handler must therefore keep the window alive until it returns.
    bool tell(const std::string& event) {
        events += event + ':' + name + ' ';
        if (then) then();
        return handles;
    }

    std::string& events;
    const char name;
    const bool handles;
};

class WindowInput : public WindowTest {
protected:
    const Reference<IWindow> host = new HostWindow({100, 100, 300, 200});
    std::string events;
    // The initializers call add(), which uses `events` and `host`, so both must be declared before
    // the two windows, and the panel before its button.
    Button* const panel = add(host, 'p', {0, 0, 200, 100});
    Button* const button = add(panel, 'b', {10, 10, 60, 30});

    Button* add(IWindow* parent, char name, const Rect& place) {
        auto* window = new Button(events, name);
        parent->add(window);
        window->setBounds(nullptr, place, 0);
        return window;
    }
    std::string takeEvents() { return std::exchange(events, ""); }
    ~WindowInput() override { host->destroy(); }
};

TEST_F(WindowInput, TheMouseGoesToTheWindowUnderItOrUpToOneThatIsEnabled) {
    testdesk::click(115, 115);
    EXPECT_EQ(takeEvents(), "down:b up:b ");
    button->setEnabled(false);
    // Lets the double-click time pass, or a second press on the same spot could count as a double
    // click.
    testdesk::advance(1000);
    testdesk::click(115, 115);
    EXPECT_EQ(takeEvents(), "down:p up:p ");
    // This hides the button as well, so only the host is left under the mouse, and it writes
    // nothing.
    panel->setVisible(false);
    testdesk::click(115, 115);
    EXPECT_EQ(takeEvents(), "");
}

TEST_F(WindowInput, TheCaptureTakesEverythingEvenWhenDisabled) {
    testdesk::moveMouse(115, 115);
    // The answer is false although the capture succeeds, as the next check shows.
    EXPECT_FALSE(button->captureCursor());
    EXPECT_TRUE(button->hasCapturedCursor());
    button->setEnabled(false);
    // This point lies outside the host, and still the disabled button gets the click. After the
    // release the same click reaches nobody.
    testdesk::click(500, 500);
    EXPECT_EQ(takeEvents(), "down:b up:b ");
    EXPECT_FALSE(panel->releaseCursor());
    EXPECT_TRUE(button->releaseCursor());
    testdesk::click(500, 500);
    EXPECT_EQ(takeEvents(), "");
}

TEST_F(WindowInput, TheWheelTurnsWhatIsUnderTheMouse) {
    testdesk::moveMouse(115, 115);
    testdesk::turnWheel(-120);
    // 15 is the place within the host, 115 - 100; counted from the button's own corner it would be
    // 5.
    EXPECT_EQ(takeEvents(), "wheel-120@15:b ");
}

TEST_F(WindowInput, HandlersMayDestroyTheirWindow) {
    // The press ends the whole tree, so the release finds no window and "up:b" is missing.
    button->then = [&] { host->destroy(); };
    testdesk::click(115, 115);
    EXPECT_EQ(takeEvents(), "down:b ");
    EXPECT_FALSE(host->isRealized());
}

TEST_F(WindowInput, KeysGoToTheFocusedWindow) {
    EXPECT_TRUE(button->requestFocus());
    testdesk::stroke('A');
    // The stroke comes without Shift, so key 65 yields the character 'a'.
    EXPECT_EQ(takeEvents(), "focus:b key65:b chara:b ");
}

TEST_F(WindowInput, TheFocusMovesWithOneNoticeEach) {
    panel->requestFocus();
    button->requestFocus();
    EXPECT_EQ(takeEvents(), "focus:p blur:p focus:b ");
    const Reference<HostWindow> other = new HostWindow({400, 100, 500, 200});
    Button* elsewhere = add(other, 'e', {0, 0, 50, 50});
    elsewhere->requestFocus();
    EXPECT_EQ(takeEvents(), "blur:b focus:e ");
    EXPECT_EQ(IWindow::getFocusWindow(), elsewhere);
    // The platform knows only windows with a handle, so its focus lies on the host of the focused
    // window.
    EXPECT_EQ(GetFocus(), other->getHandle());
    // Disabling a window does not take its focus away: the one "blur:e" comes with all of this,
    // and the disabled button gets no focus from the end of the other window.
    elsewhere->setEnabled(false);
    button->setEnabled(false);
    EXPECT_FALSE(button->requestFocus());
    other->destroy();
    EXPECT_EQ(takeEvents(), "blur:e ");
}

// A field that keeps the focus, or whose loss of it closes the window that comes next.
TEST_F(WindowInput, TheFocusStaysWhereALosingWindowPutsIt) {
    panel->requestFocus();
    takeEvents();
    panel->then = [&] {
        panel->then = nullptr;
        panel->requestFocus();
    };
    EXPECT_FALSE(button->requestFocus());
    // The button counts as focused by the time the panel hears of its loss and asks for the focus
    // back. So b is told of a loss without having been told of the focus, and its own request
    // fails.
    EXPECT_EQ(takeEvents(), "blur:p blur:b focus:p ");
    panel->then = [&] { button->destroy(); };
    EXPECT_FALSE(button->requestFocus());
    // The button goes while the focus is on its way to it, so nobody has it in the end.
    EXPECT_EQ(GetFocus(), 0u);
}

TEST_F(WindowInput, TheFocusIsLostToOtherPrograms) {
    button->requestFocus();
    takeEvents();
    testdesk::switchTo(0);
    EXPECT_EQ(takeEvents(), "blur:b ");
    EXPECT_FALSE(button->hasFocus());
}

TEST_F(WindowInput, TheLastMessagesAreKeptForACrashReport) {
    // One message more than the ring has slots, so the last overwrites the first.
    for (unsigned i = 0; i < 17; ++i) host->sendMessage(WM_APP + 100 + i, i, -1);
    // The index points to the slot written next, which holds the oldest message. One step back, as
    // +15 modulo 16, is the newest with i = 16; the oldest left is i = 1.
    const unsigned newest = (messageRingIndex + 15) % 16;
    EXPECT_EQ(messageRing[newest].message, WM_APP + 116u);
    EXPECT_EQ(messageRing[newest].lParam, 0xFFFFFFFFu);
    EXPECT_EQ(messageRing[messageRingIndex].wParam, 1u);
}

// Painting

class PaintedBox : public Box {
public:
    using Box::Box;
    void paint(IDC* dc) override {
        // The clip box tells which part was asked for in the latest painting.
        painted = dc->getClipBox();
        ++count;
        Box::paint(dc);
    }
    Rect painted;
    int count = 0;
};

TEST_F(WindowInput, OnlyWhatChangedIsPaintedAndInOnePiece) {
    auto* box = new PaintedBox({20, 20});
    host->add(box);
    box->setBounds(nullptr, {150, 50, 170, 70}, 0);
    testdesk::settle();
    const int before = box->count;
    box->color = Color(0, 0, 255);
    box->invalidate(false);
    // Lies within the area already marked, so it must cause neither a second painting nor a
    // smaller one.
    box->invalidate({150, 50, 155, 55}, false);
    testdesk::settle();
    EXPECT_EQ(box->count, before + 1);
    EXPECT_EQ(box->painted, Rect(150, 50, 170, 70));
    const auto picture = testdesk::window(host->getHandle());
    EXPECT_EQ(picture.at(150, 50), 0x0000FFu);
    EXPECT_EQ(picture.at(149, 50), 0xFF0000u); // the panel
    EXPECT_EQ(picture.at(170, 69), 0xFF0000u);
}

TEST_F(WindowInput, WindowsBetweenAndBesideTheChangedOnesAreNotPainted) {
    PaintedBox* boxes[4];
    for (int i = 0; i < 4; ++i) {
        host->add(boxes[i] = new PaintedBox);
        // Corner and size: the boxes stand in a column, 20 high each, without gaps.
        boxes[i]->setBounds(nullptr, {{150, 20 * i}, {20, 20}}, 0);
    }
    testdesk::settle();
    for (PaintedBox* box : boxes) box->count = 0;
    boxes[0]->invalidate(false);
    boxes[2]->invalidate(false);
    testdesk::settle();
    // One rectangle around boxes 0 and 2 would include box 1. The expected counts are 1, 0, 1, 0.
    for (int i = 0; i < 4; ++i) EXPECT_EQ(boxes[i]->count, 1 - i % 2) << i;
}

// As a text does that is longer than its place.
class SpillingBox : public Box {
public:
    void paint(IDC* dc) override {
        // Goes beyond the right edge by `spill`, outside the bounds that the window has announced.
        dc->fillRect(getBounds().extend({0, 0, spill, 0}), createSolidBrush(Color(0, 0, 255)));
    }
    int spill = 30;
};

TEST_F(WindowInput, WhatAWindowPaintsOutsideItsPlaceStays) {
    auto* parent = new Box;
    auto* box = new SpillingBox;
    host->add(parent);
    parent->add(box);
    parent->setBounds(nullptr, {0, 70, 10, 80}, 0);
    // Marks a single pixel that lies in the spill but outside the box. It stays blue only if the
    // box is painted again for it.
    const auto repainted = [&](int x) {
        testdesk::settle();
        host->invalidate({{x, 95}, {1, 1}}, false);
        testdesk::settle();
        return testdesk::window(host->getHandle()).at(x, 95);
    };
    // The box ends at 110 and spills 30 further, so 139 is the last blue column.
    box->setBounds(nullptr, {100, 90, 110, 100}, 0); // not even in its parent's
    EXPECT_EQ(repainted(139), 0x0000FFu);
    box->spill = 60;
    // Nothing else tells that the spill has grown. Now it ends at 170, which makes 169 the last
    // column.
    box->invalidate(false);
    EXPECT_EQ(repainted(169), 0x0000FFu);
    // The box itself is left of the host; its spill reaches from -20 to 40, hence 39.
    box->setBounds(nullptr, {-30, 90, -20, 100}, 0); // where only the spill is seen
    EXPECT_EQ(repainted(39), 0x0000FFu);
}

TEST_F(WindowInput, AMovedWindowLeavesNothingBehind) {
    // The panel would cover the host, whose own background must show where the box was.
    panel->setVisible(false);
    auto* box = new Box({20, 20});
    host->add(box);
    box->setBounds(nullptr, {10, 10, 30, 30}, 0);
    testdesk::settle();
    box->setBounds(nullptr, {100, 10, 120, 30}, 0);
    testdesk::settle();
    const auto picture = testdesk::window(host->getHandle());
    EXPECT_EQ(picture.at(10, 10), 0xD4D0C8u);
    EXPECT_EQ(picture.at(100, 10), 0xFF0000u);
}

} // namespace
