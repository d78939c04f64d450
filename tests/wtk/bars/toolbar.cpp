/*
 * Shows toolbars in a host window and checks where their buttons lie, how wide they want to be,
 * and which clicks reach the listeners. show() puts a toolbar into the host and gives it its
 * place, placesOf() reads the layout back from the child windows, and onClick() writes what it
 * hears into `clicks`. A test takes that record with takeClicks() after each step, so a step sees
 * only its own clicks.
 */
#include "wtk/bars/toolbar.h"

#include "base/eventlistener.h"
#include "tests/wtk/windowtest.h"
#include "wtk/widget/imenu.h"

namespace {

class Toolbars : public WindowTest {
protected:
    const Reference<IWindow> host = new HostWindow({0, 0, 400, 300});
    std::string clicks;

    ~Toolbars() override { host->destroy(); }

    Toolbar* show(Toolbar* toolbar, const Rect& place) {
        host->add(toolbar);
        toolbar->setBounds(nullptr, place, 0);
        return toolbar;
    }
    void addListening(Toolbar* toolbar, int id, const string& text) {
        toolbar->addButton(id, text, nullptr, nullptr, "");
        toolbar->setButtonListener(id, bindMember(this, &Toolbars::onClick));
    }
    // One click becomes the button's number and a blank, with the menu's choice after a colon if
    // there is one: "1 " or "1:7 ". A choice of -1 means that no menu entry was chosen.
    void onClick(ToolbarEvent* event) {
        clicks += std::to_string(event->getButtonId());
        if (event->getChoice() != -1) clicks += ":" + std::to_string(event->getChoice());
        clicks += ' ';
    }
    std::string takeClicks() { return std::exchange(clicks, {}); }

    // Goes by the order of the child windows, which is that in which the buttons were added, not
    // that on the screen.
    static std::vector<Rect> placesOf(Toolbar* toolbar) {
        std::vector<Rect> places;
        for (IWindow* button = toolbar->getChild(nullptr); button; button = toolbar->getChild(button))
            places.push_back(button->getBounds());
        return places;
    }
};

TEST_F(Toolbars, ARowHasAGroupAtEachEndInTheOrderOfTheNumbers) {
    const Reference<IIcon> icon = loadIcon(getModule(), 2100);
    Toolbar* toolbar = show(createToolbar(false, 16), {0, 0, 200, 28});
    toolbar->addIconButton(3, "", icon, nullptr);
    toolbar->addIconButton(1, "", icon, nullptr);
    toolbar->addSeparator(2);
    toolbar->addTrailingIconButton(5, "", icon, nullptr);
    toolbar->addTrailingIconButton(4, "", icon, nullptr);
    // Buttons are 24 wide with 2 between them, the separator is 4. The trailing group ends 2
    // before the right edge: 198 for a width of 200.
    const Rect first(2, 2, 26, 26), separator(28, 2, 32, 26), third(34, 2, 58, 26), fourth(148, 2, 172, 26),
        fifth(174, 2, 198, 26);
    EXPECT_EQ(placesOf(toolbar), (std::vector{third, first, separator, fifth, fourth}));
    // Four buttons, one separator, four gaps of 2 between the five, and a margin of 2 at both
    // ends: 112.
    EXPECT_EQ(toolbar->computeSize(0, 0), Point(4 * 24 + 4 + 4 * 2 + 4, 28));

    // With 1 gone and 2 hidden, button 3 moves to the very start. The new trailing button has the
    // lowest number of its group, so it goes left of 4: 148 - 2 - 24 = 122.
    toolbar->removeButton(1);
    toolbar->setButtonVisible(2, false);
    toolbar->addTrailingIconButton(0, "", icon, nullptr);
    const std::vector places = placesOf(toolbar);
    EXPECT_EQ(places.front(), first);
    EXPECT_EQ(places.back(), Rect(122, 2, 146, 26));
}

TEST_F(Toolbars, AColumnIsAsWideAsItsLongestText) {
    Toolbar* toolbar = createToolbar(true, 16);
    toolbar->addButton(1, "OK", nullptr, nullptr, "");
    toolbar->addTrailingButton(2, "Stop", nullptr, nullptr, "");
    // Two buttons of 24 with 2 above, between and below make 54. The trailing one is shown at the
    // lower end, so in a height of 100 it starts at 74.
    EXPECT_EQ(toolbar->computeSize(0, 0), Point(64, 54));
    show(toolbar, {0, 0, 64, 100});
    EXPECT_EQ(placesOf(toolbar), (std::vector{Rect(2, 2, 62, 26), Rect(2, 74, 62, 98)}));
    toolbar->setButtonText(2, "Reset All Counters");
    EXPECT_GT(toolbar->computeSize(0, 0).x, 100);
}

TEST_F(Toolbars, ALongerTextPushesTheNextButtonsOn) {
    Toolbar* toolbar = show(createToolbar(false, 16), {0, 0, 400, 28});
    toolbar->addButton(1, "Start", nullptr, nullptr, "");
    toolbar->addButton(2, "Close", nullptr, nullptr, "");
    // A margin of 2, a button of 60 and a gap of 2.
    EXPECT_EQ(placesOf(toolbar)[1].left, 64);
    toolbar->setButtonText(1, "Stop and forget everything");
    EXPECT_GT(placesOf(toolbar)[1].left, 150);
}

TEST_F(Toolbars, AClickIsAPressAndAReleaseOnTheButton) {
    Toolbar* toolbar = show(createToolbar(false, 16), {0, 0, 400, 28});
    addListening(toolbar, 1, "Apply");
    toolbar->addSeparator(2);
    addListening(toolbar, 3, "Hold");
    toolbar->setButtonToggle(3);
    toolbar->addButton(4, "Plain", nullptr, nullptr, "");

    testdesk::click(10, 10);
    EXPECT_EQ(takeClicks(), "1 ");
    testdesk::doubleClick(10, 10);
    EXPECT_EQ(takeClicks(), "1 1 ");
    // The mouse still rests on button 1 from the double click. The release happens over button 3,
    // so neither of them counts it as a click.
    testdesk::press();
    testdesk::moveMouse(80, 10);
    testdesk::release();
    EXPECT_EQ(takeClicks(), "");

    testdesk::click(80, 10);
    EXPECT_EQ(takeClicks(), "3 ");
    // A toggle changes with each click: down by the mouse here, up by the space key, and down
    // again by clickButton().
    EXPECT_TRUE(toolbar->isButtonDown(3));
    testdesk::stroke(VK_SPACE); // the click gave it the focus
    toolbar->clickButton(3);
    EXPECT_EQ(takeClicks(), "3 3 ");
    EXPECT_TRUE(toolbar->isButtonDown(3));

    testdesk::click(150, 10); // has no listener
    testdesk::moveMouse(80, 10);
    testdesk::press();
    // The release that follows must not count any more, and neither the mouse nor clickButton()
    // may wake the disabled button.
    toolbar->setButtonEnabled(3, false); // while it is pressed
    testdesk::release();
    testdesk::click(80, 10);
    toolbar->clickButton(3);
    EXPECT_EQ(takeClicks(), "");
}

TEST_F(Toolbars, AMenuOpensBelowItsButtonAndTellsWhatWasChosen) {
    Toolbar* toolbar = show(createToolbar(true, 16), {0, 0, 300, 100});
    addListening(toolbar, 1, "Add");
    const Reference<IMenu> menu = createPopupMenu();
    menu->addItem(7, "Address", false);
    toolbar->setButtonMenu(1, menu);

    Rect place;
    // Has to be set up before the click that opens the menu. The point (155, 30) lies just inside
    // the menu, whose corner is expected at (132, 26): 20 left of the mouse at 152, and at the
    // button's lower edge.
    testdesk::whenMenuOpens([&] {
        GetWindowRect(WindowFromPoint({155, 30}), &place);
        testdesk::chooseMenuItem(7);
    });
    testdesk::click(152, 10);
    EXPECT_EQ(place.corner(), Point(132, 26)); // on a wide button near the mouse
    EXPECT_EQ(takeClicks(), "1:7 ");
}

TEST_F(Toolbars, AListenerMayRemoveItsButton) {
    Toolbar* toolbar = show(createToolbar(false, 16), {0, 0, 400, 28});
    toolbar->addButton(1, "Remove", nullptr, nullptr, "");
    // The button disappears while its own click is still being told, so the toolbar must not need
    // the button or its listener afterwards.
    toolbar->setButtonListener(1, bindFunction([=](IEvent*) { toolbar->removeButton(1); }));
    testdesk::click(10, 10);
    EXPECT_EQ(toolbar->getChildrenCount(), 0u);
}

} // namespace
