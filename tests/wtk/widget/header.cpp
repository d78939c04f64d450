/*
 * Checks a header, which is a line of text above a child window that gets the remaining space. The
 * header passes on the column width of a child that is a form, and reports clicks and keys on the
 * heading to its listener. Sizes are compared with text measured in the same host.
 */
#include "wtk/widget/header.h"

#include "tests/wtk/widgettest.h"
#include "wtk/panes/fieldpane.h"
#include "wtk/widget/widgets.h"
#include "wtk/window/navigation.h"

namespace {

class HeaderTest : public WidgetTest {
protected:
    const int headingHeight = widgets::measureText(host, "X").y;
};

TEST_F(HeaderTest, GivesTheRestToTheWindowBelow) {
    auto* header = createHeader("General");
    const int headingWidth = widgets::measureText(host, " General ").x + 8;
    EXPECT_EQ(header->computeSize(0, 0), Point(headingWidth + 8, headingHeight));
    auto* box = new Box({300, 40});
    header->add(box);
    // The wider of child and heading decides the width, here 300, and the heights add up. An offer
    // of 350 is taken in full.
    EXPECT_EQ(header->computeSize(0, 0), Point(300, 40 + headingHeight));
    EXPECT_EQ(header->computeSize(350, 0).x, 350);
    show(header, {10, 10, 310, 110});
    EXPECT_EQ(box->getBounds(), Rect(10, 10 + headingHeight, 310, 110));
}

TEST_F(HeaderTest, LinesItsLabelsUpWhenItHoldsAForm) {
    const Reference<Header> header = createHeader("General");
    header->add(new Box);
    // The cast depends on what the header holds: a plain Box gives null and a column width of 0, a
    // form makes the header itself the table.
    EXPECT_EQ(castTo<IFieldTable>(header), nullptr);
    EXPECT_EQ(header->minimumColumnWidth(), 0u);
    auto* form = createFieldPane();
    form->addRowAfter(new Box({70, 10}), new Box, nullptr, nullptr);
    header->add(form);
    EXPECT_EQ(castTo<IFieldTable>(header), static_cast<IFieldTable*>(header.get()));
    EXPECT_EQ(header->minimumColumnWidth(), form->minimumColumnWidth());
}

TEST_F(HeaderTest, AClickOnTheHeadingTellsItsListener) {
    auto* header = createHeader("General");
    const Reference<EventListener> listener = countEvents();
    header->setListener(listener);
    show(header, {0, 0, 200, 100});
    // Press and release are heights at x 20: 5 is on the heading, 50 below it. Both must be on the
    // heading.
    for (auto [press, release, events] : {std::tuple{5, 5, 1}, {5, 50, 0}, {50, 5, 0}}) {
        testdesk::moveMouse(20, press);
        testdesk::press();
        testdesk::moveMouse(20, release);
        testdesk::release();
        // Lets the time for a double click run out before the next press.
        testdesk::advance(1000);
        EXPECT_EQ(takeEvents(), events);
    }
    // Removing null must leave the present listener in place.
    header->removeListener(nullptr);
    testdesk::click(20, 5);
    EXPECT_EQ(takeEvents(), 1);
    header->removeListener(listener);
    testdesk::click(20, 5);
    EXPECT_EQ(takeEvents(), 0);
}

TEST_F(HeaderTest, WithAListenerTheKeysReachIt) {
    auto* header = show(createHeader("General"), {0, 0, 200, 100});
    // Without a listener the header is passed over when the focus is given out.
    focusFirstChild(host);
    EXPECT_FALSE(header->hasFocus());
    header->setListener(countEvents());
    focusFirstChild(host);
    testdesk::type("a");
    EXPECT_EQ(takeEvents(), 0);
    testdesk::type(" ");
    EXPECT_EQ(takeEvents(), 1);
    for (int press = 0; press < 3; ++press) testdesk::keyDown(VK_SPACE);
    EXPECT_EQ(takeEvents(), 1) << "a held key presses once";
}

} // namespace
