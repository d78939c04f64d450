/*
 * Switches fields between two faces, a placeholder for "no value" and an editor, by button, key,
 * click or notification, and checks what is stored. The state is either a special number in the
 * variable itself (none for the cost, 0 for the pool) or a separate flag for the option. Switching
 * changes the view alone until apply stores it. The face that is up decides whether the editor's
 * text counts, and the focus has to go along with it.
 */
#include "tests/ui/view/viewtest.h"
#include "wtk/edit/staticbox.h"
#include "wtk/exchange/clipboardtext.h"

namespace viewtest {
namespace {

class DefaultViews : public ViewTest {
protected:
    IView* addCost() { // cleared, it is 10
        IConvertor* const convertor = numberConvertor(10, 1, 100, none, 10);
        return add(defaultView("Cost", &value, convertor, textView("Cost", &value, convertor, 0, 1),
                               mbr_type<unsigned>()));
    }
    IView* addPool() {
        return add(defaultView("Pool", &value, enumConvertor(names, 0, false),
                               enumView("Pool", &value, names, false), mbr_type<unsigned>()));
    }
    IView* addOption() {
        return add(optionalView(&used, "Server", textView("", &address, ipConvertor(false), 0, 1), ""));
    }
    StaticBox* placeholder() { return all<StaticBox>().at(0); }
    // Tells the faces apart: a placeholder exists just while a field has no value.
    bool isEmpty() { return !all<StaticBox>().empty(); }

    const Reference<Names> names = interfaces();
    unsigned value = none, address = 0;
    bool used = false;
};

TEST_F(DefaultViews, TheButtonsProvideAValueAndTakeItBack) {
    addCost();
    ASSERT_TRUE(isEmpty());
    // The editor has to take exactly the placeholder's place, or the form would jump at each
    // switch.
    const Rect line = placeholder()->getParent()->getBounds();
    pressButton();
    EXPECT_EQ(texts(), "10,");
    EXPECT_TRUE(edit()->hasFocus());
    EXPECT_EQ(edit()->getParent()->getBounds(), line);
    EXPECT_EQ(color(), "blue");
    EXPECT_EQ(value, none);
    EXPECT_EQ(apply(), "");
    EXPECT_EQ(value, 10u);
    EXPECT_EQ(color(), "black");

    replaceText(edit(), "20");
    // The 20 is given up together with the editor. The variable holds 10 until apply replaces it
    // by none.
    pressButton();
    EXPECT_TRUE(placeholder()->hasFocus());
    EXPECT_EQ(value, 10u);
    EXPECT_EQ(apply(), "");
    EXPECT_EQ(value, none);
    EXPECT_EQ(color(), "black");
    EXPECT_FALSE(group->isModified());
}

TEST_F(DefaultViews, KeysDoTheSame) {
    addCost();
    placeholder()->requestFocus();
    type("\b");
    ASSERT_TRUE(isEmpty());
    // The first digit opens the editor and replaces the default: it becomes 25 and not 1025.
    type("25");
    EXPECT_EQ(texts(), "25,");
    // Two backspaces empty the field and one more in the empty field closes it. After Insert the
    // text is selected, so one Delete empties it and the second closes.
    type("\b\b");
    EXPECT_EQ(texts(), ",");
    type("\b");
    ASSERT_TRUE(isEmpty());
    stroke(VK_INSERT);
    EXPECT_EQ(texts(), "10,");
    stroke(VK_DELETE);
    stroke(VK_DELETE);
    ASSERT_TRUE(isEmpty());
    // A space opens the editor but isn't typed into it.
    type(" ");
    EXPECT_EQ(texts(), "10,");
}

TEST_F(DefaultViews, WhatIsTypedReplacesTheTextThatTheyWereClosedWith) {
    addCost();
    placeholder()->requestFocus();
    type("58");
    pressButton();
    // Opened again, the editor still has its 58, but selected: typing 25 must not make it 5825.
    // The same goes for typing on the placeholder afterwards.
    pressButton();
    type("25");
    EXPECT_EQ(texts(), "25,");
    pressButton();
    type("37");
    EXPECT_EQ(texts(), "37,");
}

TEST_F(DefaultViews, OfTheControlCharactersOnlyPasteProvidesAValue) {
    addCost();
    placeholder()->requestFocus();
    for (int key : {int('A'), int('C'), int('X'), int('Z'), VK_BACK, VK_RETURN, VK_INSERT}) {
        // Pressed with Ctrl. Backspace and Insert are among them because without Ctrl they do have
        // a meaning here.
        stroke(key, false, true);
        ASSERT_TRUE(isEmpty()) << key;
    }
    copyText(frame, "25");
    stroke('V', false, true);
    EXPECT_EQ(texts(), "25,");
}

TEST_F(DefaultViews, TheKeysGoToTheFaceThatTheRouterHasTurnedUp) {
    addOption();
    placeholder()->requestFocus();
    // The update swaps the faces under the user's hands. If the focus stayed on the hidden one,
    // the next keys would be lost.
    used = true;
    group->update();
    EXPECT_TRUE(edit()->hasFocus());
    used = false;
    group->update();
    EXPECT_TRUE(placeholder()->hasFocus());
}

TEST_F(DefaultViews, AnOpenListStaysWhenTheRouterTakesItsFieldAway) {
    value = 1;
    addPool();
    // Opens the list and then lets the router clear the value. Time passes so that a delayed
    // switch would show; a failed assertion leaves just this lambda, not the test.
    const auto takeAwayWhileOpen = [&] {
        clickOn(combo());
        value = 0;
        group->update();
        advance(1000);
        ASSERT_TRUE(combo()->isDroppedDown());
    };
    takeAwayWhileOpen();
    stroke(VK_ESCAPE);
    advance(1000);
    EXPECT_TRUE(placeholder()->hasFocus());

    value = 1;
    group->update();
    takeAwayWhileOpen();
    stroke(VK_DOWN);
    // A pick made in the open list wins over the router's 0: from ether1 one down is 2, and the
    // editor stays.
    stroke(VK_RETURN);
    advance(1000);
    EXPECT_EQ(combo()->getText(), "ether2");
    EXPECT_EQ(apply(), "");
    EXPECT_EQ(value, 2u);
}

TEST_F(DefaultViews, AnEditorThatIsNotToBeSeenNeitherColoursNorBlocks) {
    IView* const view = addOption();
    EXPECT_EQ(color(), "black");
    clickOn(placeholder());
    EXPECT_EQ(color(), "red");
    // The editor was given no label, so the name in the message comes from the view around it.
    EXPECT_TRUE(apply().starts_with("Wrong Server|Error in Server - "));
    EXPECT_TRUE(*static_cast<bool*>(view->getValue()));
    pressButton();
    // The flag is false again as at the start, but the switching counts as a change until it is
    // stored. The invalid address is hidden and no longer blocks apply.
    EXPECT_EQ(color(), "blue");
    EXPECT_EQ(apply(), "");
    EXPECT_FALSE(used);
}

TEST_F(DefaultViews, AnOptionThatIsSwitchedOffKeepsItsValue) {
    used = true;
    address = ip("10.0.0.1");
    IView* const view = addOption();
    // What this view provides is the flag, not the address.
    EXPECT_EQ(view->cast(IView::providedCastId), &used);
    replaceText(edit(), "10.0.0.2");
    pressButton();
    EXPECT_EQ(apply(), "");
    EXPECT_FALSE(used);
    // Switched off, just the flag is stored; the edited address is dropped.
    EXPECT_EQ(address, ip("10.0.0.1"));
}

TEST_F(DefaultViews, HiddenOrDisabledTheyStoreNoValue) {
    IView* const views[] = {addCost(), addOption()};
    for (auto [leave, comeBack] :
         {std::pair{&IView::disable, &IView::enable}, {&IView::hide, &IView::show}}) {
        // The values are set again in each round because the apply of the round before has cleared
        // them.
        value = address = 5;
        used = true;
        group->load();
        for (IView* view : views) (view->*leave)();
        EXPECT_EQ(apply(), "");
        for (IView* view : views) (view->*comeBack)();
        EXPECT_EQ(value, none);
        EXPECT_FALSE(used);
        EXPECT_EQ(all<StaticBox>().size(), 2u);
    }
}

TEST_F(DefaultViews, AChoiceThatIsSwitchedOnSendsTheEntryThatItShows) {
    value = 77; // not in the list, and not the convertor's mark for no value
    IView* const view = addPool();
    view->addValueListener(countEvents());
    // The unlisted 77 counts as no value, so the view reports 0, the convertor's number for that,
    // and shows the placeholder.
    EXPECT_EQ(*static_cast<unsigned*>(view->getValue()), 0u);
    pressButton();
    EXPECT_GT(takeEvents(), 0);
    EXPECT_EQ(combo()->getText(), "ether1");
    EXPECT_EQ(*static_cast<unsigned*>(view->getValue()), 1u);
    // Neither a longer list nor an update may undo the switch or bring back the 77 before apply.
    names->add(4, "vlan");
    group->update();
    EXPECT_EQ(value, 77u);
    EXPECT_EQ(apply(), "");
    EXPECT_EQ(value, 1u);

    stroke(VK_DELETE);
    EXPECT_EQ(apply(), "");
    EXPECT_EQ(value, 0u);
}

TEST_F(DefaultViews, AFlaggedChoiceThatIsSwitchedOnDoesSoToo) {
    value = 0;
    add(optionalView(&used, "", enumView("Interface", &value, names, false), ""));
    pressButton();
    EXPECT_EQ(apply(), "");
    EXPECT_TRUE(used);
    EXPECT_EQ(value, 1u);

    // The first entry stands in just when the user switches on. A number that comes from the
    // router is sent back as it is, listed or not.
    value = 77; // now it is the router's
    group->update();
    EXPECT_EQ(apply(), "");
    EXPECT_EQ(value, 77u);
}

TEST_F(DefaultViews, SwitchingOnAndOffOutlastsARefusal) {
    IView* const view = addPool();
    // Switching on turns 0 into the first entry, 1; switching off turns 2 into 0.
    for (auto [before, sent] : {std::pair{0u, 1u}, {2u, 0u}}) {
        value = before;
        view->load();
        pressButton();
        for (int attempt = 0; attempt < 2; ++attempt) {
            group->storeTentatively();
            EXPECT_EQ(value, sent);
            // Plays the refusal: the old value comes back by an update. The user's switch must
            // survive it, so the second attempt sends the same number again.
            value = before;
            group->update();
        }
    }
}

TEST_F(DefaultViews, APickSurvivesSwitchingOffAndOn) {
    value = 1;
    IView* const view = addPool();
    pick(2);
    pressButton();
    // Asking for the value while the field is off must not make the view forget the pick
    // underneath.
    view->getValue();
    pressButton();
    EXPECT_EQ(*static_cast<unsigned*>(view->getValue()), 3u);
    EXPECT_EQ(apply(), "");
    EXPECT_EQ(value, 3u);
}

} // namespace
} // namespace viewtest
