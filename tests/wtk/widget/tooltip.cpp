/*
 * Checks when tooltips appear, what makes them go, whose text they show and where they are placed.
 * The tests move the mouse and the clock of testdesk, then look for a tooltip on the screen with
 * tooltipAt. The explained windows are plain boxes that create a new tooltip whenever they are
 * asked for one.
 */
#include "wtk/widget/tooltip.h"

#include "tests/wtk/windowtest.h"

namespace {

class Explained : public Box {
public:
    explicit Explained(const string& text) : Box({50, 20}), text(text) {}
    // Null for an empty text sends the search on to the parent.
    IWindow* getTooltipWindow(const Point&) override { return text.empty() ? nullptr : createTooltip(text); }

private:
    const string text;
};

class TooltipTest : public WindowTest {
protected:
    const Reference<IWindow> host = new HostWindow;

    IWindow* add(IWindow* parent, const string& text, const Rect& place) {
        auto* window = new Explained(text);
        parent->add(window);
        window->setBounds(nullptr, place, 0);
        return window;
    }
    // The window under a point just inside the tooltip's place, when it is a tooltip.
    static IWindow* tooltipAt(int x, int y) {
        // A tooltip opens 3 right of the mouse and 16 below it, so this point is 2 pixels inside
        // its corner.
        IWindow* window = IWindow::findWindowAt({x + 5, y + 18});
        return window && window->cast(Tooltip::castId) ? window : nullptr;
    }
    ~TooltipTest() override { host->destroy(); }
};

TEST_F(TooltipTest, ShowsWhenTheMouseRestsForASecond) {
    add(host, "Reboot", {0, 0, 50, 20});
    testdesk::moveMouse(10, 10);
    testdesk::advance(900);
    // The move after 900 milliseconds starts the second again, so 999 more are not enough.
    testdesk::moveMouse(12, 10);
    testdesk::advance(999);
    EXPECT_FALSE(tooltipAt(12, 10));
    testdesk::advance(1);
    IWindow* tooltip = tooltipAt(12, 10);
    ASSERT_TRUE(tooltip);
    EXPECT_EQ(tooltip->getBounds().corner(), Point(15, 26));
    // A mouse message without a change of place must not close the tooltip.
    testdesk::moveMouse(12, 10); // rests
    EXPECT_TRUE(tooltipAt(12, 10));
}

TEST_F(TooltipTest, GoesAtTheNextKeyButtonOrMove) {
    add(host, "Reboot", {0, 0, 50, 20});
    host->requestFocus();
    const std::function<void()> ends[] = {[] { testdesk::stroke('A'); }, [] { testdesk::press(); },
                                          [] { testdesk::moveMouse(11, 11); }};
    for (const auto& end : ends) {
        // Lets go of the button that the second ending leaves pressed.
        testdesk::release();
        testdesk::moveMouse(10, 10);
        testdesk::advance(1000);
        ASSERT_TRUE(tooltipAt(10, 10));
        // The wheel is the exception among the mouse input: it leaves the tooltip open.
        testdesk::turnWheel(120);
        EXPECT_TRUE(tooltipAt(10, 10));
        end();
        EXPECT_FALSE(tooltipAt(10, 10));
    }
}

TEST_F(TooltipTest, GoesWithTheMouseOrTheUserToAnotherProgram) {
    add(host, "Reboot", {0, 0, 50, 20});
    const std::function<void()> leaves[] = {[] { testdesk::moveMouse(900, 700); },
                                            [] { testdesk::switchTo(0); }};
    for (const auto& leave : leaves) {
        // After 1000 the tooltip is on show, after 500 it is still waiting; neither may be there
        // afterwards.
        for (int rest : {1000, 500}) { // also one that was about to appear
            testdesk::moveMouse(10, 10);
            testdesk::advance(rest);
            leave();
            testdesk::advance(1000);
            EXPECT_FALSE(tooltipAt(10, 10)) << rest;
        }
    }
}

TEST_F(TooltipTest, IsTheParentsWhenAWindowHasNone) {
    IWindow* panel = add(host, "Panel", {0, 0, 100, 50});
    add(panel, "", {0, 0, 50, 20});
    testdesk::moveMouse(10, 10);
    testdesk::advance(1000);
    EXPECT_TRUE(tooltipAt(10, 10));
}

TEST_F(TooltipTest, IsNotShownForAWindowThatWent) {
    IWindow* window = add(host, "Reboot", {0, 0, 50, 20});
    testdesk::moveMouse(10, 10);
    // The wait has already begun, so its end must not reach for the destroyed window.
    window->destroy();
    testdesk::advance(1000);
    EXPECT_FALSE(tooltipAt(10, 10));
}

TEST_F(TooltipTest, HasALineForEachLineFeedAndStaysOnTheScreen) {
    const Reference<Tooltip> tooltip = createTooltip("one\n\nthree\n");
    const Reference<Tooltip> single = createTooltip("one");
    // The 6 is the border above and below together, which is there once however many lines there
    // are.
    const int lineHeight = single->computeSize(-1, -1).y - 6;
    // The empty line in the middle counts, the line feed at the end does not start a fourth.
    EXPECT_EQ(tooltip->computeSize(-1, -1).y, 3 * lineHeight + 6);
    single->addLines("two");
    EXPECT_EQ(single->computeSize(-1, -1).y, 2 * lineHeight + 6);

    host->setBounds(nullptr, {0, 0, 1024, 768}, 0);
    add(host, "A long explanation of this field", {0, 0, 1024, 768});
    // The usual place would be (1023, 776), outside a screen of 1024 by 768, so the tooltip has to
    // be moved back in.
    testdesk::moveMouse(1020, 760);
    testdesk::advance(1000);
    IWindow* shown = tooltipAt(1000, 735);
    ASSERT_TRUE(shown);
    EXPECT_EQ(shown->getBounds().right, 1024);
    EXPECT_EQ(shown->getBounds().bottom, 768);
}

TEST_F(TooltipTest, ShowsAsMuchAsTheScreenHolds) {
    string text;
    // Too wide and too high at once, so both sides have to be limited.
    for (int line = 0; line < 100; ++line) text += string(500, 'W') + "\n";
    host->setBounds(nullptr, {0, 0, 1024, 768}, 0);
    add(host, text, {0, 0, 1024, 768});
    testdesk::moveMouse(500, 300);
    testdesk::advance(1000);
    IWindow* shown = tooltipAt(510, 330);
    ASSERT_TRUE(shown);
    EXPECT_EQ(shown->getBounds(), Rect(0, 0, 1024, 768));
    // Growing while on show must obey the same limits.
    castTo<Tooltip>(shown)->addLines(text);
    EXPECT_EQ(shown->getBounds(), Rect(0, 0, 1024, 768));
}

} // namespace
