/*
 * Checks panes that show one of several pages, chosen by tab, menu, key or code. The fixture
 * builds five pages with titles of equal width, so that a click can be aimed at a tab by
 * calculation. The tests compare the selected index with the page that is shown and the field that
 * has the focus, and also cover hidden tabs, a strip that is too narrow, the saved state and the
 * wanted size. The last test does the same for a pane that is stepped through.
 */
#include "wtk/tabs/tabpane.h"

#include "tests/print.h"
#include "tests/wtk/windowtest.h"
#include "wtk/persist/settingsrecord.h"
#include "wtk/widget/widgets.h"
#include "wtk/window/navigation.h"

namespace {

// A tab stop, so that moving the focus into a page finds something there.
class Field : public Box {
public:
    Field() { setTabStop(true); }
};

class Tabs : public WindowTest {
protected:
    Tabs() {
        frame->add(tabs);
        for (unsigned i = 0; i < 5; ++i) {
            fields[i] = new Field;
            tabs->addTab(string(2, char('0' + i)), fields[i], i); // digits are equally wide
        }
        tabs->setBounds(nullptr, {0, 0, 400, 100}, 0);
    }
    ~Tabs() override { frame->destroy(); }

    // Two pixels lie before the first tab. With a tabWidth of 30, place 3 gives 2 + 90 + 15 = 107.
    // A place is counted from the left of what is visible and need not be the index of the tab.
    int middleOf(int place) const { return 2 + place * tabWidth + tabWidth / 2; }
    void clickTab(int place) { testdesk::click(middleOf(place), 10); }

    const Reference<IWindow> frame = new FrameWindow;
    const Reference<ITabPane> tabs = createTabbedPane();
    Field* fields[5];
    // Measured in frame, which must therefore be declared before it. The 12 is what a tab adds to
    // its text.
    const int tabWidth = widgets::measureText(frame, "00").x + 12;
};

TEST_F(Tabs, AClickShowsThePageAndFocusesItsFirstField) {
    EXPECT_TRUE(fields[0]->isShown());
    clickTab(3);
    EXPECT_EQ(tabs->getSelected(), 3);
    EXPECT_FALSE(fields[0]->isShown());
    EXPECT_TRUE(fields[3]->isShown());
    EXPECT_TRUE(fields[3]->hasFocus());
    testdesk::doubleClick(middleOf(1), 10);
    EXPECT_EQ(tabs->getSelected(), 1);
}

TEST_F(Tabs, AFieldThatIsRevealedBringsItsPageForward) {
    fields[0]->requestFocus();
    IWindow* inner = new Field;
    fields[3]->add(inner);
    // Page 3 is hidden at this point, so the pane has to select it before inner can take the
    // focus.
    revealAndFocus(inner);
    EXPECT_EQ(tabs->getSelected(), 3);
    EXPECT_TRUE(inner->hasFocus());
}

TEST_F(Tabs, AButtonReleasedElsewhereSelectsNothing) {
    testdesk::moveMouse(middleOf(1), 10);
    testdesk::press();
    testdesk::moveMouse(middleOf(2), 10);
    testdesk::release();
    EXPECT_EQ(tabs->getSelected(), 0);
    // An ordinary click still works, so the abandoned press has left nothing behind.
    clickTab(2);
    EXPECT_EQ(tabs->getSelected(), 2);
}

TEST_F(Tabs, LieInTheOrderOfTheirNumbersAndKeepTheSelectedPage) {
    tabs->select(1);
    IWindow* early = new Field;
    // The number 0 equals that of the first tab; the new one goes behind it and before number 1.
    // The selected index moves from 1 to 2 while the page stays the same.
    EXPECT_EQ(tabs->addTab("early", early, 0), 1);
    EXPECT_EQ(tabs->getSelected(), 2);
    EXPECT_TRUE(fields[1]->isShown());
    EXPECT_FALSE(early->isShown());
    EXPECT_EQ(tabs->getPage("early"), early);
    EXPECT_EQ(tabs->getPage("late"), nullptr);
}

TEST_F(Tabs, WithoutRoomTheRestIsInAMenu) {
    const int dotsWidth = widgets::measureText(frame, "...").x + 12;
    // Room for three tabs and the dots that open the menu.
    tabs->setBounds(nullptr, {0, 0, 4 + 3 * tabWidth + dotsWidth, 100}, 0);
    tabs->select(3);
    // The strip has moved along to show tab 3, so its first place now holds tab 2.
    clickTab(0);
    EXPECT_EQ(tabs->getSelected(), 2);
    // The fifth entry is the tab with index 4, as the menu lists them from 1.
    testdesk::whenMenuOpens([] { testdesk::chooseMenuItem(5); });
    clickTab(3);
    EXPECT_EQ(tabs->getSelected(), 4);
    testdesk::whenMenuOpens([] { testdesk::stroke(VK_ESCAPE); });
    clickTab(3);
    EXPECT_EQ(tabs->getSelected(), 4);
}

TEST_F(Tabs, ControlAndTabGoAroundTheShownPagesWithTheFocus) {
    fields[0]->requestFocus();
    tabs->setTabShown(1, false);
    // Page 1 is hidden and left out; after 4 it goes on with 0.
    for (int page : {2, 3, 4, 0}) {
        testdesk::stroke(VK_TAB, false, true);
        EXPECT_EQ(tabs->getSelected(), page);
        EXPECT_TRUE(fields[page]->hasFocus());
    }
    testdesk::stroke(VK_TAB, true, true);
    EXPECT_EQ(tabs->getSelected(), 4);
}

TEST_F(Tabs, BehindPagesWithoutFieldsTheFocusIsInAFieldAgain) {
    for (int page : {1, 2}) fields[page]->setTabStop(false);
    fields[0]->requestFocus();
    for (const bool back : {false, true}) {
        // Three steps lead over pages 1 and 2, which have nothing to focus. The keys must keep
        // working there, or the steps would end before page 3.
        for (int i = 0; i < 3; ++i) testdesk::stroke(VK_TAB, back, true);
        EXPECT_TRUE(fields[back ? 0 : 3]->hasFocus());
    }
}

TEST_F(Tabs, HidingTheSelectedTabShowsTheNext) {
    tabs->select(3);
    // The next shown tab is taken, going round from 4 to 0, until none is left and the index is
    // -1.
    for (int next : {4, 0, 1, 2, -1}) {
        tabs->setTabShown(tabs->getSelected(), false);
        EXPECT_EQ(tabs->getSelected(), next);
    }
    for (Field* field : fields) EXPECT_FALSE(field->isShown());
}

TEST_F(Tabs, RememberTheSelectedTitle) {
    const Reference<IMessage> record = createMessage();
    tabs->select(2);
    tabs->saveState(record);
    tabs->select(0);
    tabs->loadState(record);
    EXPECT_EQ(tabs->getSelected(), 2);
    tabs->select(0);
    tabs->setTabShown(2, false);
    // The record names tab 2, which is hidden now, so the selection stays where it is.
    tabs->loadState(record);
    EXPECT_EQ(tabs->getSelected(), 0);
    record->set("tab", "gone");
    tabs->loadState(record);
    EXPECT_EQ(tabs->getSelected(), 0);
}

TEST_F(Tabs, AskForRoomForThreeTabsAndTheLargestPage) {
    const int dotsWidth = widgets::measureText(frame, "...").x + 12;
    // A field 60 high gives 63 below, so 3 of the 13 surround the page and 10 are the height of a
    // plain field.
    const int stripHeight = tabs->computeSize(0, 0).y - 13;
    EXPECT_EQ(tabs->computeSize(0, 0).x, 3 * tabWidth + dotsWidth + 4 + 2);
    fields[4]->size = {350, 60};
    EXPECT_EQ(tabs->computeSize(0, 0), Point(354, stripHeight + 63));
    EXPECT_EQ(Reference(createTabbedPane())->computeSize(0, 0), Point(4, 3));
}

TEST(OneTab, StepsThroughItsPagesAndStopsAtTheEnds) {
    testdesk::start();
    const Reference<IWindow> host = new HostWindow;
    const Reference<ITabPane> pane = createOneTabPane();
    host->add(pane);
    Field* fields[3];
    for (Field*& field : fields) pane->addTab("page", field = new Field, 0);
    pane->setBounds(nullptr, {0, 0, 100, 100}, 0);
    EXPECT_TRUE(fields[0]->isShown() && !fields[1]->isShown());
    // The third step finds no further page and stays at 2, where the tabbed pane would go round.
    for (int page : {1, 2, 2}) {
        pane->selectNextTab(true);
        EXPECT_EQ(pane->getSelected(), page);
        EXPECT_TRUE(fields[page]->hasFocus());
    }
    // An index that doesn't exist selects nothing, and from there even a step back leads to the
    // first page.
    pane->select(7);
    EXPECT_EQ(pane->getSelected(), -1);
    EXPECT_FALSE(fields[2]->isShown());
    pane->selectNextTab(false);
    EXPECT_EQ(pane->getSelected(), 0);
    host->destroy();
}

} // namespace
