#include "wtk/edit/staticbox.h"

#include "tests/wtk/widgettest.h"
#include "wtk/exchange/clipboardtext.h"
#include "wtk/widget/widgets.h"
#include "wtk/window/events.h"

namespace {

class StaticBoxTest : public WidgetTest {
protected:
    const string text = "Wireless client of the roof";
    StaticBox* const box = showNatural(createStaticBox(text, 0), {10, 10});

    // Between the first n characters and the rest.
    Point placeOf(unsigned n) { return {10 + 4 + widgets::measureText(box, text.substr(0, n)).x, 20}; }
    void drag(unsigned from, unsigned to) {
        const Point start = placeOf(from), end = placeOf(to);
        testdesk::advance(1000); // no double click
        testdesk::moveMouse(start.x, start.y);
        testdesk::press();
        testdesk::moveMouse(end.x, end.y);
        testdesk::release();
    }
    void choose(int item) {
        testdesk::whenMenuOpens([=] { testdesk::chooseMenuItem(item); });
        testdesk::click(12, 12, MK_RBUTTON);
    }
};

TEST_F(StaticBoxTest, CopiesWhatIsSelected) {
    choose(1); // greyed, as nothing is selected
    EXPECT_EQ(getCopied(), "");
    drag(15, 9);
    choose(1);
    EXPECT_EQ(getCopied(), "client");
    choose(2);
    EXPECT_EQ(getCopied(), text);
    drag(0, 8);
    testdesk::whenMenuOpens([] {});
    testdesk::click(12, 12, MK_RBUTTON); // closed again: the selection stays
    choose(1);
    EXPECT_EQ(getCopied(), "Wireless");
}

TEST_F(StaticBoxTest, CopiesTheHiddenEndOfACutText) {
    Rect place = box->getBounds();
    place.right -= 60;
    box->setBounds(nullptr, place, 0);
    EXPECT_TRUE(Reference<IWindow>(box->getTooltipWindow({})));
    testdesk::doubleClick(20, 20);
    EXPECT_EQ(getCopied(), text);
    drag(9, 22); // into the dots
    choose(1);
    EXPECT_EQ(getCopied(), "client of the roof");
}

TEST_F(StaticBoxTest, PaintsTheSelectionAsFarAsThereIsText) {
    const auto countSelected = [&] { return countPixels(box->getBounds(), 0x0A246A); };
    drag(9, 27);
    EXPECT_GT(countSelected(), 500);
    box->setText("Wireless c");
    EXPECT_GT(countSelected(), 10);
    box->setText("");
    EXPECT_EQ(countSelected(), 0);
}

TEST_F(StaticBoxTest, CutsOnlyWhatDoesNotFit) {
    const Point natural = box->computeSize(0, 0);
    for (const bool whole : {true, false}) {
        const Reference<IWindow> hidden = box->getTooltipWindow({});
        EXPECT_EQ(!hidden, whole);
        box->setBounds(nullptr, {{10, 10}, natural - Point(1, 0)}, 0);
    }
}

TEST_F(StaticBoxTest, PassesOnPressesAndKeys) {
    int key = 0, character = 0;
    box->setKeyListener(
        bindFunction([&](IEvent* event) { key = dynamic_cast<MsgEvent*>(event)->getCode(); }));
    box->setCharListener(
        bindFunction([&](IEvent* event) { character = dynamic_cast<MsgEvent*>(event)->getCode(); }));
    box->requestFocus();
    testdesk::stroke('A');
    EXPECT_EQ(key, 'A');
    EXPECT_EQ(character, 'a');
    copyText(host, "other");
    box->setClickListener(countEvents());
    testdesk::doubleClick(20, 20);
    EXPECT_EQ(takeEvents(), 2);
    EXPECT_FALSE(box->hasCapturedCursor());
    EXPECT_EQ(getCopied(), "other");
}

TEST_F(StaticBoxTest, IsAsWideAsItsTextOrItsCharacters) {
    const Reference<IWindow> wide = createStaticBox("", 10), empty = createStaticBox("", 0);
    const Point letter = widgets::measureText(host, "W");
    EXPECT_EQ(wide->computeSize(0, 0), Point(10 * letter.x + 7, letter.y + 6));
    EXPECT_EQ(empty->computeSize(0, 0), widgets::measureText(host, "X") + Point(7, 6));
}

} // namespace
