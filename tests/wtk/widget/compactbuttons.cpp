/*
 * Checks two buttons stacked in one window: which listener hears a click, how the edges are
 * painted and when the mouse is captured. The fixture shows them 17 wide and 20 high at (10, 10),
 * so they end before x 27 and y 30, and counts the clicks of each by its index.
 */
#include "wtk/widget/compactbuttons.h"

#include "tests/wtk/widgettest.h"

namespace {

class CompactButtonsTest : public WidgetTest {
protected:
    // The host belongs to the base class and so exists before this initializer adds the buttons to
    // it.
    CompactButtons* const buttons =
        showNatural(createCompactButtons(loadIconFromBitmap(getModule(), 325), nullptr, 2, 17, 20), {10, 10});
    int clicks[2] = {};

    CompactButtonsTest() {
        for (int i : {0, 1}) buttons->addButtonListener(i, bindFunction([this, i](IEvent*) { ++clicks[i]; }));
    }
};

TEST_F(CompactButtonsTest, TellTheListenersOfTheOneThatWasClicked) {
    // Press and release must hit the same button. From (12, 12) to (20, 19) stays on the upper
    // one, (12, 22) is on the lower one, and x 28 is beside both.
    const struct {
        Point press, release;
        int first, second;
    } cases[] = {{{12, 12}, {20, 19}, 1, 0},
                 {{12, 20}, {12, 29}, 0, 1},
                 {{12, 12}, {12, 22}, 0, 0},
                 {{12, 12}, {40, 12}, 0, 0},
                 {{28, 12}, {12, 12}, 0, 0}};
    for (const auto& [press, release, first, second] : cases) {
        testdesk::moveMouse(press.x, press.y);
        testdesk::press();
        testdesk::moveMouse(release.x, release.y);
        testdesk::release();
        EXPECT_EQ(std::exchange(clicks[0], 0), first) << press.x << ' ' << press.y;
        EXPECT_EQ(std::exchange(clicks[1], 0), second) << press.x << ' ' << press.y;
    }
}

TEST_F(CompactButtonsTest, RiseUnderTheMouseAndSinkWhenPressed) {
    constexpr std::uint32_t face = 0xD4D0C8, light = 0xFFFFFF, shadow = 0x808080;
    EXPECT_EQ(pixel(12, 10), face);
    testdesk::moveMouse(12, 12);
    EXPECT_EQ(pixel(12, 10), light);
    testdesk::press();
    EXPECT_EQ(pixel(12, 10), shadow);
    // While the button is held, the lower one does not take over; it rises once the mouse is
    // released.
    testdesk::moveMouse(12, 25);
    EXPECT_EQ(pixel(12, 10), light);
    testdesk::release();
    EXPECT_EQ(pixel(12, 10), face);
    EXPECT_EQ(pixel(12, 19), light);
    testdesk::moveMouse(100, 100);
    EXPECT_EQ(pixel(12, 19), face);
    EXPECT_FALSE(buttons->hasCapturedCursor());
}

TEST_F(CompactButtonsTest, LetTheMouseGoWhenTheyAreHidden) {
    testdesk::moveMouse(12, 12);
    EXPECT_TRUE(buttons->hasCapturedCursor());
    buttons->setVisible(false);
    EXPECT_FALSE(buttons->hasCapturedCursor());
    // No mouse message is sent here, so showing the window has to notice the mouse by itself.
    buttons->setVisible(true); // under the mouse again
    EXPECT_TRUE(buttons->hasCapturedCursor());
}

TEST_F(CompactButtonsTest, StayQuietWhenTheyAreDisabledUnderTheMouse) {
    testdesk::moveMouse(12, 12);
    buttons->setEnabled(false);
    testdesk::press();
    testdesk::release();
    EXPECT_EQ(clicks[0], 0);
}

TEST_F(CompactButtonsTest, StayQuietWhileDisabledAndWhereThereIsNone) {
    buttons->setButtonEnabled(0, false);
    testdesk::click(12, 12);
    EXPECT_EQ(clicks[0], 0);
    EXPECT_FALSE(buttons->hasCapturedCursor());
    // The indices are 0 and 1, so 2 is one past the end and must be put up with.
    buttons->setButtonTooltip(2, "?");
    const Reference<EventListener> listener = countEvents();
    buttons->addButtonListener(2, listener);
    const Reference<CompactButtons> none = createCompactButtons(nullptr, nullptr, 0, 17, 20);
    showNatural(none.get(), {40, 10});
    testdesk::click(45, 15);
}

} // namespace
