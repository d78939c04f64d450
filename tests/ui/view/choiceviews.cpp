/*
 * Picks entries in combo boxes and radio buttons and checks which number is shown, reported and
 * stored. The list of names, the variable and the user's pick can each change at any moment, and
 * the tests settle which of them wins. Setting the variable and calling update plays a
 * notification from the router; apply stores what the view holds. An open drop-down list is the
 * delicate state, since a notification may neither close it nor get lost.
 */
#include "tests/ui/view/viewtest.h"

namespace viewtest {
namespace {

class ChoiceViews : public ViewTest {
protected:
    static unsigned valueOf(IView* view) { return *static_cast<unsigned*>(view->getValue()); }

    const Reference<Names> names = interfaces();
    unsigned value = 2;
};

TEST_F(ChoiceViews, APickIsStoredByItsNumberWhateverItsName) {
    // One name is there twice and one ends in a space, so looking an entry up by its text could
    // give the wrong number. Picks count from 0: number 4 is at position 3.
    names->add(4, "ether1");
    names->add(5, "wan ");
    IView* const view = add(enumView("Interface", &value, names, false));
    view->addValueListener(countEvents());
    // This entry is the current one, so picking it is no change and nobody is told.
    pick(1);
    EXPECT_EQ(color(), "black");
    EXPECT_EQ(takeEvents(), 0);
    for (unsigned picked : {4, 5}) {
        pick(picked - 1);
        EXPECT_EQ(color(), "blue");
        EXPECT_EQ(takeEvents(), 1);
        EXPECT_EQ(valueOf(view), picked);
        EXPECT_EQ(apply(), "");
        EXPECT_EQ(value, picked);
    }
}

TEST_F(ChoiceViews, ASortedListOffersItsNamesInOrder) {
    add(enumView("Interface", &value, names, true));
    pick(0);
    EXPECT_EQ(combo()->getText(), "bridge");
}

TEST_F(ChoiceViews, NoEntryStandsInForAValueOfTheRouter) {
    value = 9;
    IView* const view = add(enumView("Interface", &value, names, false));
    EXPECT_EQ(combo()->getText(), "unknown");
    // The text says "unknown", yet the number itself is kept, so the value isn't replaced by an
    // entry of the list.
    EXPECT_EQ(valueOf(view), 9u);
    EXPECT_EQ(color(), "black");
    names->add(9, "vlan");
    EXPECT_EQ(combo()->getText(), "vlan");
    names->remove(9);
    EXPECT_EQ(combo()->getText(), "unknown");
    pick(0);
    EXPECT_EQ(apply(), "");
    EXPECT_EQ(value, 1u);
}

TEST_F(ChoiceViews, InANewObjectTheFirstEntryStandsInForADefaultButNotForAPick) {
    // The list starts empty, so the default 2 has no name yet. The first entry, 7, stands in for
    // it until 2 arrives, and then gives way.
    names->entries.clear();
    group->setNew(true);
    IView* const view = add(enumView("Profile", &value, names, false));
    view->addValueListener(countEvents());
    const auto expectShown = [&](const char* name, unsigned number) {
        EXPECT_EQ(combo()->getText(), name);
        EXPECT_EQ(valueOf(view), number);
        EXPECT_EQ(takeEvents(), 1);
    };
    names->add(7, "guest", true);
    names->add(8, "staff");
    expectShown("guest", 7);
    names->add(2, "default");
    expectShown("default", 2);
    // Unsorted, the list is in order of arrival, 7, 8, 2, so position 1 is 8. Once picked, 8 is
    // stored even after its entry has gone.
    pick(1);
    expectShown("staff", 8);
    names->remove(8);
    EXPECT_EQ(combo()->getText(), "unknown");
    EXPECT_EQ(apply(), "");
    EXPECT_EQ(value, 8u);
    EXPECT_EQ(takeEvents(), 0);

    names->tell(IEnumEvent::Settled, none, true); // and its timer goes with the form
    // Closing the form must also stop what the list's last event has started; otherwise the
    // listener would be called after the time has passed.
    close();
    advance(20);
    EXPECT_EQ(events, 0);
}

TEST_F(ChoiceViews, ANotificationClosesNoListAndIsNotOverwritten) {
    add(enumView("Interface", &value, names, false));
    clickOn(combo());
    value = 3;
    group->update();
    EXPECT_TRUE(combo()->isDroppedDown());
    // The text stays as it was while the list is open. Closing it without a pick must not store
    // the old 2 over the new 3.
    EXPECT_EQ(combo()->getText(), "ether2");
    stroke(VK_ESCAPE);
    EXPECT_EQ(apply(), "");
    EXPECT_EQ(value, 3u);
}

TEST_F(ChoiceViews, WhatCameWhileTheListWasOpenIsShownWhenItClosesWithoutAPick) {
    IView* const view = add(enumView("Interface", &value, names, false));
    view->addValueListener(countEvents());
    // Return without moving is no pick, even though ether2 is highlighted. Moving up to ether1 is
    // one, and Escape doesn't take it back.
    const std::tuple<std::function<void()>, const char*, unsigned> endings[] = {
        {[] { stroke(VK_ESCAPE); }, "bridge", 3},
        {[] { stroke(VK_RETURN); }, "bridge", 3},
        {[&] { clickOn(combo()); }, "bridge", 3},
        {[&] { view->disable(), view->enable(); }, "bridge", 3},
        {[] { stroke(VK_UP), stroke(VK_ESCAPE); }, "ether1", 1},
    };
    for (const auto& [closeList, shown, sent] : endings) {
        value = 2;
        // Loads the form anew, because the ending before may have left a pick or another value in
        // the view.
        group->load();
        clickOn(combo());
        value = 3;
        group->update();
        // Drops the events up to here, so that those counted below come from closing the list.
        takeEvents();
        closeList();
        EXPECT_FALSE(combo()->isDroppedDown());
        EXPECT_EQ(combo()->getText(), shown);
        EXPECT_GT(takeEvents(), 0);
        EXPECT_EQ(view->isModified(), sent != 3);
        EXPECT_EQ(apply(), "");
        EXPECT_EQ(value, sent);
    }
}

TEST_F(ChoiceViews, PickingWhatANotificationHasOvertakenCounts) {
    add(enumView("Interface", &value, names, false));
    clickOn(combo());
    value = 3;
    group->update();
    stroke(VK_ESCAPE);
    // This is the entry that was selected when the list opened. It must count as a change from 3
    // and not be taken for the current one.
    pick(1);
    EXPECT_EQ(apply(), "");
    EXPECT_EQ(value, 2u);
}

TEST_F(ChoiceViews, ListenersHearWhenAChoiceIsSwitchedOffAndOn) {
    for (IView* view : {enumView("A", &value, names, false), radioView("B", &value, names, false),
                        numberComboView("C", &value, numbers(), names, false, 0)}) {
        add(view)->addValueListener(countEvents());
        // Disabling is counted: the second call tells nobody, and the first enable doesn't switch
        // the view on yet. So one event comes from the first disable and one from the last enable.
        view->disable();
        view->disable();
        view->enable();
        EXPECT_EQ(takeEvents(), 1);
        view->enable();
        EXPECT_EQ(takeEvents(), 1);
    }
}

TEST_F(ChoiceViews, RadioButtonsTellOnceAndShowNoneForAStrangeValue) {
    IView* const view = add(radioView("Mode", &value, names, false));
    view->addValueListener(countEvents());
    EXPECT_EQ(ticks(), "-x-");
    // One button goes off and another on, but listeners hear of it once.
    clickOn(box(2));
    EXPECT_EQ(takeEvents(), 1);
    EXPECT_EQ(color(), "blue");
    EXPECT_EQ(apply(), "");
    EXPECT_EQ(value, 3u);
    value = 9;
    group->update();
    EXPECT_EQ(ticks(), "---");
    // With no button ticked, a click on the one that was ticked last must still count.
    clickOn(box(2));
    EXPECT_EQ(apply(), "");
    EXPECT_EQ(value, 3u);
}

TEST_F(ChoiceViews, AComboTakesNamesAndOtherText) {
    string text = "forward";
    IView* const view = add(comboView("Chain", &text, textConvertor(1, none), names, false, 0));
    view->addValueListener(countEvents());
    pick(2);
    EXPECT_EQ(apply(), "");
    EXPECT_EQ(text, "bridge");
    replaceText(edit(), "");
    clickOn(frame);
    EXPECT_EQ(apply(), "Wrong Chain|Error in Chain - non empty text expected!");
    // No click goes before this, so the refused apply has to leave the focus in the field for the
    // text to arrive there.
    type("mine");
    EXPECT_EQ(apply(), "");
    EXPECT_EQ(text, "mine");
    EXPECT_EQ(view->getValue(), nullptr);
    EXPECT_EQ(events, 0);
}

TEST_F(ChoiceViews, ANameThatRepeatsStandsForTheNumberThatItCameWith) {
    names->entries = {{3986, "admin"}, {8291, "admin"}, {6665, "irc"}, {6667, "irc"}};
    value = 8291;
    group->setNew(true);
    IView* const view =
        add(numberComboView("Port", &value, namedValueConvertor(names, numbers(0, 65535)), names, false, 0));
    const auto expectStored = [&](unsigned port) {
        EXPECT_EQ(valueOf(view), port);
        EXPECT_EQ(apply(), "");
        EXPECT_EQ(value, port);
    };
    // The text is "admin", which read as a name would give 3986. An untouched or picked entry
    // therefore keeps its own number; just a typed name takes the first that matches.
    expectStored(8291);
    pick(3);
    expectStored(6667);
    pick(2);
    expectStored(6665);
    replaceText(edit(), "81");
    expectStored(81);
    replaceText(edit(), "admin");
    expectStored(3986);
}

} // namespace
} // namespace viewtest
