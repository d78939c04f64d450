/*
 * Tests the window around an object against the demo router: what its buttons send, what becomes
 * of text typed while an answer is under way, and how the window goes on after a refusal or a
 * removal. A test opens a rule, edits fields by name and presses buttons. It then compares up to
 * three states: the text on the screen, the rule in the client's list, and the fields held at the
 * router. A delay, drop or refusal is ordered for the next request of a command, so it has to come
 * before the press that sends it.
 */
#include "api/owners/iobjectholder.h"
#include "tests/ui/objwin/formtest.h"
#include "values/convertors/enums.h"
#include "values/convertors/text.h"
#include "wtk/bars/statusbar.h"
#include "wtk/edit/itextedit.h"
#include "wtk/panes/surroundedpane.h"
#include "wtk/persist/settings.h"
#include "wtk/winmgr/mdipane.h"

namespace formtest {
namespace {

class ObjectWindows : public RuleTest {
protected:
    // What the router has, as against rule(id), which is the client's copy. Ask again after a
    // save.
    nv::message held(unsigned id) { return section.get(id).fields; }
    // Counts requests that have reached the router, refused ones included. Removals and the
    // CMD_SET of a settings item are not among them.
    unsigned saves() { return asked(CMD_SETOBJ).size() + asked(CMD_ADDOBJ).size(); }
    void refuseNextSave() { router.refuseNext(CMD_SETOBJ, ERROR_FAILED, "not now"); }

    // The tests append the action, as in "disabling?". Both texts have to match the window's
    // letter for letter.
    const std::string commitQuestion = "Request for commit|Do you want commit all the changes before ";
    const std::string removedQuestion =
        "Rule <first> was removed|Object was remvoved. Do you want to make copy of it?";
};

// Editing

TEST_F(ObjectWindows, OKSendsTheEditAndAllElseAsItCame) {
    // The list of kinds has no 77, and the form doesn't show the comment with its outer spaces, so
    // both must go back just as they came.
    change(1, {at::kind(77), sample::comment(" kept ")});
    open(1);
    EXPECT_EQ(front()->getText(), "Rule <first>");
    EXPECT_EQ(buttons(), "OK* Cancel Apply Disable Comment Copy Remove");
    enter("MTU", "1280");
    press("OK");
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(at::mtu.of(held(1)), 1280u);
    EXPECT_EQ(at::kind.of(held(1)), 77u);
    EXPECT_EQ(sample::comment.of(held(1)), " kept ");
    EXPECT_EQ(saves(), 1u);
}

TEST_F(ObjectWindows, WhatWasNotChangedIsNotSent) {
    open(1);
    // Without an edit neither button sends a request, and OK merely closes the window.
    press("Apply");
    press("OK");
    EXPECT_FALSE(isOpen());
    open(1);
    enter("MTU", "1280");
    press("Cancel");
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(rule(1)->mtu, 1400u);
    EXPECT_EQ(saves(), 0u);
}

TEST_F(ObjectWindows, ApplyKeepsTheWindowWhichThenFollowsTheRouterAgain) {
    open(1);
    enter("Name", "uplink");
    press("Apply");
    EXPECT_EQ(front()->getText(), "Rule <uplink>");
    // Name was edited, but the answered save has made it an ordinary field again, so the router
    // may overwrite it.
    change(1, {at::name("wan")});
    EXPECT_EQ(textOf("Name"), "wan");
    press("OK");
    EXPECT_EQ(saves(), 1u);
}

TEST_F(ObjectWindows, TheAnswerToApplySparesWhatWasTypedMeanwhile) {
    open(1);
    enter("Name", "uplink");
    router.delayNext(CMD_SETOBJ, 3000);
    press("Apply");
    // Typed while the save is under way. Its answer must leave both text and caret alone, so that
    // the 6 typed afterwards makes 576.
    enter("MTU", "57");
    wait(3000);
    testdesk::type("6");
    change(1, {at::name("wan")});
    EXPECT_EQ(textOf("Name"), "wan");
    press("OK");
    EXPECT_EQ(rule(1)->mtu, 576u);
}

// The ways in which a form may hold its fields.
class NestedFields : public ObjectWindows {
protected:
    // Runs the check once for each way of building the form, with a new window on rule 1 that
    // shows "first" and 1400. Whatever the check leaves open is closed, but a message box it has
    // to answer itself.
    void forEachNesting(const std::function<void()>& check) {
        // Static, so that the lambdas below can use it without a capture. Rule::fill keeps a copy
        // of them that outlasts this call.
        static const auto deckIn = [](IObjectPane* pane, Rule* rule) {
            DeckView* deck = pane->addDeck(rule, memberOf(rule, rule->kind));
            deck->addCase(plain);
            return deck;
        };
        // Takes a pane, deck, grid or section alike, as it only needs their addView.
        static const auto fill = [](auto* holder, Rule* rule) {
            for (IView* view : {rule->nameView(), rule->mtuView()}) holder->addView(view, "");
        };
        const std::pair<const char*, Rule::Fill> nestings[] = {
            {"plain", Rule::fill},
            {"deck", [](IObjectPane* pane, Rule* rule) { fill(deckIn(pane, rule), rule); }},
            {"grid", [](IObjectPane* pane, Rule* rule) { fill(pane->addGrid("", 1), rule); }},
            {"grid in deck",
             [](IObjectPane* pane, Rule* rule) { fill(deckIn(pane, rule)->addGrid("", 1), rule); }},
            {"section",
             [](IObjectPane* pane, Rule* rule) { fill(pane->addSection("L", &rule->limited), rule); }},
        };
        for (const auto& [name, nesting] : nestings) {
            SCOPED_TRACE(name);
            // An earlier round may have saved other values or disabled the rule. The limit is set
            // so that the section starts open.
            change(1, {at::name("first"), at::mtu(1400), at::limited, sample::disabled(false)});
            Rule::fill = nesting;
            open(1);
            check();
            closeAll();
        }
    }
    // The delay waits for the next CMD_SETOBJ. When the press raises a question first, it applies
    // to the save that follows the answer.
    void pressSlowly(const string& button) {
        router.delayNext(CMD_SETOBJ, delay);
        press(button);
    }

    static constexpr int delay = 5000;
};

TEST_F(NestedFields, TheAnswerToASaveTakesNoLaterEditAway) {
    // The later edit goes to the same field, back to the text from before the save, or to another
    // field. "first" is the subtle one: it equals what the rule once held, but differs from the
    // "uplink" on its way.
    for (const char* button : {"Apply", "OK"})
        for (const auto& [field, text] : {std::pair{"Name", "second"}, {"Name", "first"}, {"MTU", "576"}})
            forEachNesting([&, field = field, text = text] {
                SCOPED_TRACE(std::string(button) + ", then " + text);
                enter("Name", "uplink");
                pressSlowly(button);
                enter(field, text);
                wait(delay);
                // Even after OK the window stays, because something was typed after the press.
                ASSERT_TRUE(isOpen());
                EXPECT_EQ(textOf(field), text);
                // Read before the press, as the fields go with the window.
                const std::string name = textOf("Name"), mtu = textOf("MTU");
                press("OK");
                EXPECT_FALSE(isOpen());
                EXPECT_EQ(at::name.of(held(1)), name.c_str());
                EXPECT_EQ(std::to_string(at::mtu.of(held(1))), mtu);
            });
}

TEST_F(NestedFields, NoDropsTheEditsMadeBeforeTheQuestion) {
    forEachNesting([&] {
        enter("Name", "uplink");
        pressSlowly("Disable");
        // Drops "uplink" and sends the switch, whose answer is delayed. The 576 is typed after
        // that and isn't covered by the No.
        answer("No");
        enter("MTU", "576");
        wait(delay);
        EXPECT_EQ(textOf("Name") + " " + textOf("MTU"), "first 576");
    });
}

TEST_F(NestedFields, TheRouterClosesNoSectionOverAnEdit) {
    forEachNesting([&] {
        enter("MTU", "576");
        // This alone would close the section that holds MTU in one of the nestings, and the edit
        // would then be missing from the save.
        change(1, {at::limited(false)});
        press("OK");
        EXPECT_EQ(at::mtu.of(held(1)), 576u);
    });
}

TEST_F(NestedFields, APageThatASaveLeftOutKeepsItsEditWhenTheUserIsBackOnIt) {
    Rule::fill = [](IObjectPane* pane, Rule* rule) {
        IView* const kind = rule->kindView();
        pane->addView(nullptr, kind, "");
        DeckView* const deck = pane->addDeck(kind);
        deck->addCase(plain);
        deck->addView(rule->mtuView(), "");
    };
    open(1);
    enter("MTU", "576");
    // Takes the page with the edited MTU away. The No below drops both edits, so Kind is plain
    // again and the page returns with 1400.
    choose("Kind", 1);
    press("Disable");
    answer("No");
    EXPECT_EQ(textOf("MTU"), "1400");

    enter("MTU", "576");
    choose("Kind", 1);
    // The page is hidden while this save goes out, so its 576 isn't part of it. The user is back
    // on the page before the answer comes, and the answer must not clear an edit that was not
    // sent.
    pressSlowly("Apply");
    choose("Kind", -1);
    wait(delay);
    EXPECT_EQ(textOf("MTU"), "576");
}

TEST_F(ObjectWindows, ANotificationSparesWhatTheUserHasTyped) {
    open(1);
    enter("MTU", "12");
    // Name is untouched and follows. MTU is half typed, so the 9000 is held off and the 80
    // completes 1280.
    change(1, {at::name("wan"), at::mtu(9000)});
    testdesk::type("80");
    EXPECT_EQ(textOf("Name"), "wan");
    EXPECT_EQ(textOf("MTU"), "1280");
}

TEST_F(ObjectWindows, AChangedFieldIsAllThatIsPaintedAgain) {
    // Lies over the whole window and gathers the areas that are painted. An empty Rect means that
    // nothing has been painted yet.
    struct Glass : Box {
        void paint(IDC* dc) override {
            painted = painted == Rect() ? dc->getClipBox() : painted.join(dc->getClipBox());
        }
        Rect painted;
    };
    open(1);
    const Reference<Glass> glass = new Glass;
    front()->add(glass);
    glass->setBounds(nullptr, front()->getClientAreaBounds(), 0);
    talk();
    // Emptied only now, since laying the box over the window has caused painting of its own.
    glass->painted = {};
    change(1, {at::mtu(9000)});
    // Joining the painted area to the field's bounds doesn't enlarge them, so nothing beside the
    // field was painted.
    EXPECT_EQ(glass->painted.join(field("MTU")->getBounds()), field("MTU")->getBounds());
}

TEST_F(ObjectWindows, AFormIsFilledAndSentWithKeysAlone) {
    Rule::layout = IObjectPane::tabbedLayout;
    Rule::fill = [](IObjectPane* pane, Rule* rule) {
        pane->newTab("General", 0);
        pane->addView(nullptr, rule->nameView(), "");
        pane->addView(nullptr, rule->kindView(), "");
        pane->newTab("Extra", 0);
        pane->addSection("Limit", &rule->limited)->addView(rule->rateView(), "");
    };
    openNew();
    // Typed without a click, so the new window must have put the focus into Name.
    testdesk::type("third");
    testdesk::stroke(VK_TAB);
    testdesk::stroke(VK_RIGHT);
    testdesk::stroke(VK_TAB, false, true);
    // The space opens the section from its header and the focus moves into Rate, which then takes
    // the 25.
    testdesk::type(" 25");
    testdesk::stroke(VK_RETURN);
    talk();
    EXPECT_FALSE(isOpen());
    // The list starts with two rules, so an added one becomes number 3.
    EXPECT_EQ(at::name.of(held(3)), "third");
    EXPECT_EQ(at::kind.of(held(3)), tunnel);
    EXPECT_TRUE(at::limited.of(held(3)));
    EXPECT_EQ(at::rate.of(held(3)), 25u);
}

TEST_F(ObjectWindows, EnterOnAnEmptyOptionSendsTheFormWithoutIt) {
    Rule::fill = [](IObjectPane* pane, Rule* rule) {
        pane->addView(nullptr, rule->mtuView(), "");
        pane->addView(nullptr, optionalView(&rule->limited, "", rule->rateView(), ""), "");
    };
    open(1);
    enter("MTU", "1280");
    testdesk::stroke(VK_TAB);
    // The delay keeps the window open after Enter, to show that the key hasn't unfolded the
    // option: MTU is still the only text field.
    router.delayNext(CMD_SETOBJ, 500);
    testdesk::stroke(VK_RETURN);
    EXPECT_EQ(shownBelow<ITextEdit>(front()).size(), 1u);
    wait(500);
    EXPECT_EQ(at::mtu.of(held(1)), 1280u);
    EXPECT_FALSE(at::limited.of(held(1)));
}

TEST_F(ObjectWindows, ANewObjectSendsWhatItShowsAndIsThenAnOrdinaryOne) {
    Rule::fill = [](IObjectPane* pane, Rule* rule) {
        // The new rule has kind 0, which has no name here, so the list shows "full". What is shown
        // is what must be sent: 1.
        static const char* groups[] = {"", "full", "read", nullptr};
        pane->addGrid("", 1)->addView(enumView("Group", &rule->kind, createEnum(groups), false), "");
        pane->addView(nullptr, rule->mtuView(), "");
    };
    openNew();
    press("Apply");
    EXPECT_EQ(at::kind.of(held(3)), 1u);
    // The list doesn't have 77 either, but the object is no longer new, so the value is left as it
    // came when only MTU is edited.
    change(3, {at::kind(77)});
    enter("MTU", "576");
    press("OK");
    EXPECT_EQ(at::kind.of(held(3)), 77u);
    EXPECT_EQ(asked(CMD_ADDOBJ).size(), 1u);
}

TEST_F(ObjectWindows, ADeckOfANewObjectSendsWhatItShowsAndLaterWhatCame) {
    Rule::fill = [](IObjectPane* pane, Rule* rule) {
        // As with the groups above: a new rule's rate of 0 has no name, so the page shows and
        // sends 1.
        static const char* rates[] = {"", "slow", "fast", nullptr};
        IView* const kind = rule->kindView();
        pane->addView(nullptr, kind, "");
        DeckView* const deck = pane->addDeck(kind);
        deck->addCase(plain);
        deck->addView(enumView("Rate", &rule->rate, createEnum(rates), false), "");
    };
    openNew();
    press("Apply");
    EXPECT_EQ(at::rate.of(held(3)), 1u);
    change(3, {at::rate(77)});
    // Leaving the page and coming back shows Rate anew. The 77 has to survive that and not turn
    // into the first entry.
    choose("Kind", 1);
    choose("Kind", -1);
    press("OK");
    EXPECT_EQ(asked(CMD_SETOBJ).size(), 1u);
    EXPECT_EQ(at::rate.of(held(3)), 77u);
}

TEST_F(ObjectWindows, TwoPressesBeforeTheAnswerAddOneObject) {
    openNew();
    enter("Name", "third");
    router.delayNext(CMD_ADDOBJ, 3000);
    press("Apply");
    // The add isn't answered yet. This press must wait for it instead of adding a second rule, and
    // closes the window when the answer is there.
    press("OK");
    EXPECT_TRUE(isOpen());
    wait(3000);
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(section.size(), 3u);
}

// Refusals

TEST_F(ObjectWindows, AWrongFieldIsNamedAndShownAndNothingIsStored) {
    Rule::layout = IObjectPane::tabbedLayout;
    Rule::fill = [](IObjectPane* pane, Rule* rule) {
        pane->newTab("General", 0);
        pane->addView(nullptr, rule->mtuView(), "");
        pane->newTab("Extra", 0);
        pane->addView(nullptr, rule->nameView(), "");
    };
    open(1);
    enter("MTU", "5");
    // Goes to the other tab and leaves the wrong MTU on a page that isn't shown.
    testdesk::stroke(VK_TAB, false, true);
    enter("Name", "uplink");
    press("OK");
    EXPECT_TRUE(box().starts_with("Wrong MTU|Error in MTU - ")) << box();
    answer("OK");
    // The focus is in MTU, so the window has gone back to its tab.
    EXPECT_TRUE(holdsFocus(field("MTU")));
    EXPECT_EQ(textOf("MTU"), "5");
    // Name was valid, but one wrong field keeps the others from being stored too.
    EXPECT_EQ(rule(1)->name, "first");
    EXPECT_EQ(saves(), 0u);
}

TEST_F(ObjectWindows, TheEditsOutlastARefusalAndGoOutAgain) {
    open(1);
    enter("MTU", "1280");
    choose("Kind", 1);
    refuseNextSave();
    press("OK");
    EXPECT_NE(box().find("not now"), std::string::npos);
    answer("OK");
    EXPECT_EQ(textOf("MTU"), "1280");
    // The rule in the list is back at its old value while the form keeps the edit, so the second
    // OK has something to send.
    EXPECT_EQ(rule(1)->mtu, 1400u);
    press("OK");
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(at::mtu.of(held(1)), 1280u);
    EXPECT_EQ(at::kind.of(held(1)), tunnel);
}

TEST_F(ObjectWindows, SoDoThoseInDecksGridsAndSectionsUntilTheyAreTaken) {
    Rule::fill = [](IObjectPane* pane, Rule* rule) {
        DeckView* deck = pane->addDeck(rule, memberOf(rule, rule->kind));
        deck->addCase(plain);
        deck->addGrid("", 1)->addView(rule->mtuView(), "");
        pane->addSection("Limit", &rule->limited)->addView(rule->rateView(), "");
    };
    open(1);
    enter("MTU", "1280");
    testdesk::stroke(VK_TAB);
    // Tab has led from MTU to the section's header, so the space opens it and 25 goes into Rate.
    testdesk::type(" 25");
    refuseNextSave();
    press("Apply");
    answer("OK");
    EXPECT_FALSE(rule(1)->limited);
    press("Apply");
    EXPECT_EQ(at::mtu.of(held(1)), 1280u);
    EXPECT_EQ(at::rate.of(held(1)), 25u);
    EXPECT_TRUE(at::limited.of(held(1)));
    // The edits were taken by the second Apply, so this sends nothing, and the count stays at one
    // refused and one accepted save.
    press("OK");
    EXPECT_EQ(saves(), 2u);
}

TEST_F(ObjectWindows, ARefusedPasswordDoesNotTravelWithALaterSave) {
    open(1);
    enter("Password", "hunter2");
    refuseNextSave();
    press("Apply");
    answer("OK");
    press("Cancel");
    open(1);
    press("Disable");
    // Disable sends the rule once more. An empty password shows that the refused one has been
    // taken back out of it.
    EXPECT_EQ(at::password.of(asked(CMD_SETOBJ).back()), "");
}

TEST_F(ObjectWindows, OfTwoSavesUnderWayARefusalUndoesOnlyTheRefusedOne) {
    open(1);
    enter("Password", "taken");
    router.delayNext(CMD_SETOBJ, 3000);
    press("Apply");
    enter("MTU", "576");
    // Set when the first save is already at the router, so only the second one is refused. The
    // delays let the first be answered before it.
    section.accept = [](auto&&...) { return Answer{ERROR_FAILED}; };
    router.delayNext(CMD_SETOBJ, 4000);
    press("Apply");
    wait(4000);
    answer("OK");
    EXPECT_EQ(textOf("MTU"), "576") << "the edit outlasts the refusal";
    press("Cancel");
    // The second save carried the password too, but undoing it must return only to the state after
    // the first one.
    EXPECT_EQ(rule(1)->password, "taken");
    EXPECT_EQ(rule(1)->mtu, 1400u);
}

TEST_F(ObjectWindows, AnAnswerMayFindTheWindowClosedOrTheLinkBroken) {
    open(1);
    enter("MTU", "1280");
    router.delayNext(CMD_SETOBJ, 3000);
    press("Apply");
    press("Cancel");
    wait(3000);
    // Cancel doesn't call back a save that is under way, so its answer still reaches the rule.
    EXPECT_EQ(rule(1)->mtu, 1280u);

    open(2);
    enter("MTU", "576");
    // This request stays without an answer, and the rule that it holds is still alive when the
    // fixture counts.
    router.dropNext(CMD_SETOBJ);
    ++rulesElsewhere; // in that request
    press("OK");
    router.closeConnections();
    // Waits until the client has noticed the broken link. The form must still have the edit then.
    ASSERT_TRUE(talkUntil([&] { return linkState == 0; }));
    EXPECT_EQ(textOf("MTU"), "576");
}

// Host names

TEST_F(ObjectWindows, OKWaitsForAHostName) {
    open(1);
    holdLookUps(true);
    enter("Address", "gateway.lan");
    // The name isn't resolved yet, so nothing is sent. Releasing the look-up finishes the save and
    // closes the window without another press.
    press("OK");
    EXPECT_EQ(saves(), 0u);
    holdLookUps(false);
    talk();
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(at::address.of(held(1)), sample::Ip("10.0.0.1"));

    open(1);
    // Not among the hosts that the fixture has registered, so the look-up fails and the saves stay
    // at the one from above.
    enter("Address", "nowhere.lan");
    press("OK");
    EXPECT_EQ(box(), "Wrong Address|Error in Address - ip address expected!");
    answer("OK");
    EXPECT_EQ(saves(), 1u);
}

TEST_F(ObjectWindows, ASaveThatWaitsEndsWithItsWindowOrItsObject) {
    for (const bool removed : {false, true}) {
        open(1);
        holdLookUps(true);
        enter("Address", "gateway.lan");
        press("OK");
        // Ends the waiting save by closing the window or by removing its rule. The look-up
        // released afterwards must not revive it.
        removed ? remove(1) : press("Cancel");
        holdLookUps(false);
        talk();
        EXPECT_EQ(saves(), 0u);
    }
    // The second round removes a rule with an edited address, which raises the question about a
    // copy.
    answer("No");
}

// Enable and Disable

TEST_F(ObjectWindows, DisableAndEnableTakeTurns) {
    open(1);
    EXPECT_EQ(status(), "enabled");
    find("Disable")->requestFocus();
    testdesk::stroke(VK_SPACE);
    talk();
    EXPECT_TRUE(sample::disabled.of(held(1)));
    EXPECT_EQ(buttons(), "OK* Cancel Apply Enable Comment Copy Remove");
    EXPECT_EQ(status(), "disabled");
    testdesk::stroke(VK_SPACE); // the focus has gone along
    talk();
    EXPECT_FALSE(sample::disabled.of(held(1)));
    EXPECT_EQ(status(), "enabled");
}

TEST_F(ObjectWindows, AClickOnAButtonLeavesTheUserInHisField) {
    open(1);
    enter("Name", "uplink");
    // Puts the caret before the k, so that the text typed later shows whether the saves have moved
    // it.
    testdesk::stroke(VK_LEFT);
    // Held as a window and not by name, to prove that the very same field keeps the focus through
    // both presses.
    const Reference<IWindow> field = IWindow::getFocusWindow();
    press("Apply");
    press("Disable");
    EXPECT_TRUE(field->hasFocus());
    testdesk::type("!");
    EXPECT_EQ(textOf("Name"), "uplin!k");
    testdesk::stroke(VK_RETURN);
    talk();
    EXPECT_FALSE(isOpen());
    EXPECT_TRUE(sample::disabled.of(held(1)));
}

TEST_F(ObjectWindows, ASwitchThatIsPressedTwiceSendsWhatItSaysTwice) {
    open(1);
    for (const bool disables : {true, false}) {
        for (int presses = 0; presses < 2; ++presses) {
            // Both presses come before the first answer, so the button still bears its old word.
            // The second press must repeat that switch and not reverse it.
            router.answerNext(CMD_SETOBJ, {}, 3000);
            press(disables ? "Disable" : "Enable");
            EXPECT_EQ(sample::disabled.of(asked(CMD_SETOBJ).back()), disables);
        }
        wait(3000);
    }
}

TEST_F(ObjectWindows, ARefusedDisableLeavesTheObjectEnabled) {
    open(1);
    refuseNextSave();
    press("Disable");
    answer("OK");
    EXPECT_TRUE(rule(1)->enabled);
    EXPECT_TRUE(find("Disable"));
}

TEST_F(ObjectWindows, EditsGoAlongWithASwitchOnlyWhenTheUserAgrees) {
    open(1);
    enter("MTU", "576");
    press("Disable");
    EXPECT_EQ(box(), commitQuestion + "disabling?");
    // No sends the switch alone and drops the edit, so MTU shows 1400 again.
    answer("No");
    EXPECT_TRUE(sample::disabled.of(held(1)));
    EXPECT_EQ(textOf("MTU"), "1400");

    enter("MTU", "5");
    press("Enable");
    EXPECT_EQ(box(), commitQuestion + "enabling?");
    // Yes has the edits checked first. The 5 is below 68, so an error box follows and nothing is
    // sent, not even the switch.
    answer("Yes");
    answer("OK"); // wrong
    EXPECT_FALSE(rule(1)->enabled);

    enter("MTU", "576");
    press("Enable");
    answer("Yes");
    EXPECT_FALSE(sample::disabled.of(held(1)));
    EXPECT_EQ(at::mtu.of(held(1)), 576u);
    // One save is the plain Disable, the other the Enable that took 576 along.
    EXPECT_EQ(saves(), 2u);
}

TEST_F(ObjectWindows, AnObjectThatIsNotAddedYetCannotBeSwitched) {
    const Reference<Rule> added = openNew();
    for (const bool edited : {false, true}) {
        if (edited) enter("Name", "third");
        press("Disable");
        // An edit raises the question first, and only its answer leads to the error. The title
        // says "Rule <>" because the typed name was not stored.
        if (edited) answer("No");
        EXPECT_EQ(box(), "Rule <> Error|Can not enable/disable not added object");
        answer("OK");
    }
    EXPECT_TRUE(added->enabled);
    EXPECT_EQ(saves(), 0u);
}

// Comment, Copy and Remove

TEST_F(ObjectWindows, CommentOpensItsEditor) {
    open(1);
    press("Comment");
    testdesk::type("to the provider");
    // The comment editor is in front, so it gets this OK, and afterwards the rule's window is in
    // front again.
    press("OK");
    EXPECT_EQ(sample::comment.of(held(1)), "to the provider");
    EXPECT_EQ(front()->getText(), "Rule <first>");
}

TEST_F(ObjectWindows, ACopyIsAddedRightBehindItsOriginal) {
    open(1);
    enter("MTU", "576");
    press("Copy");
    EXPECT_EQ(box(), commitQuestion + "copying?");
    answer("No");
    // This is the window of the copy, made without the edit. The original keeps its 576, as the
    // check after the OK shows.
    EXPECT_EQ(textOf("MTU"), "1400");
    EXPECT_EQ(saves(), 0u);
    enter("Name", "twin");
    press("OK");
    // The copy became number 3 and stands between 1 and 2.
    EXPECT_EQ(section.get(1).next, 3u);
    EXPECT_EQ(at::name.of(held(3)), "twin");
    EXPECT_EQ(at::name.of(held(1)), "first");

    EXPECT_EQ(textOf("MTU"), "576");
    press("Copy");
    // Yes saves the original first, so the new copy has 576 from the start.
    answer("Yes");
    EXPECT_EQ(at::mtu.of(held(1)), 576u);
    press("OK");
    EXPECT_EQ(at::mtu.of(held(4)), 576u);
}

TEST_F(ObjectWindows, ACopyFindsItsPlaceWhenItIsAdded) {
    // Gives the list the order 1, 2, 3, so that something is left behind rule 2 when that is
    // removed.
    router.insert(section, {at::name("third")});
    open(1);
    press("Copy");
    remove(2); // the rule behind the original
    enter("Name", "twin");
    press("Apply");
    // Rule 2 went while the copy was open, so the place is looked up at the add: the order is 1,
    // 4, 3.
    EXPECT_EQ(section.get(1).next, 4u);
    EXPECT_EQ(section.get(4).next, 3u);

    // Copies rule 4, whose window Apply has left in front. With that original removed, the new
    // copy has nothing to follow and goes to the end, behind 3.
    press("Copy");
    remove(4);
    enter("Name", "orphan");
    press("OK");
    EXPECT_EQ(section.get(3).next, 5u);
}

TEST_F(ObjectWindows, RemoveClosesAtOnce) {
    open(1);
    enter("MTU", "576");
    router.delayNext(CMD_REMOVEOBJ, 3000);
    press("Remove");
    // The window doesn't wait for the answer, and the edit neither raises a question nor is saved.
    EXPECT_FALSE(isOpen());
    wait(3000);
    EXPECT_FALSE(section.has(1));
    EXPECT_EQ(saves(), 0u);
}

// Removed by somebody else

TEST_F(ObjectWindows, WithoutEditsTheWindowGoesWithItsObject) {
    open(1);
    remove(2);
    EXPECT_TRUE(isOpen());
    remove(1);
    EXPECT_FALSE(isOpen());
}

TEST_F(ObjectWindows, ItMayGoWhileAnOpenListHoldsBackWhatTheRouterSaid) {
    Rule::fill = [](IObjectPane* pane, Rule* rule) {
        IView* const kind = rule->kindView();
        pane->addView(nullptr, kind, "");
        DeckView* const deck = pane->addDeck(kind);
        deck->addCase(tunnel);
        deck->addView(rule->mtuView(), "");
    };
    open(1);
    click(field("Kind"));
    // The open list holds this update back, and Escape lets it through, which brings up the page
    // with MTU.
    change(1, {at::kind(tunnel)});
    testdesk::stroke(VK_ESCAPE);
    EXPECT_TRUE(field("MTU"));
    click(field("Kind"));
    change(1, {at::kind(plain)});
    // Now the rule goes while the list is open and an update is still held back. The window must
    // close all the same.
    remove(1);
    EXPECT_FALSE(isOpen());
}

TEST_F(ObjectWindows, WithEditsItOffersToAddItAgain) {
    open(1);
    enter("MTU", "576");
    remove(1);
    EXPECT_EQ(box(), removedQuestion);
    // Yes makes the form one for a new object, which is sent only by the OK and gets a new id.
    answer("Yes");
    EXPECT_EQ(saves(), 0u);
    press("OK");
    EXPECT_EQ(at::name.of(held(3)), "first");
    EXPECT_EQ(at::mtu.of(held(3)), 576u);
}

TEST_F(ObjectWindows, TheRemovalTakesThePlaceOfAnOpenQuestion) {
    open(1);
    enter("MTU", "576");
    press("Disable");
    remove(1);
    EXPECT_EQ(box(), removedQuestion);
    answer("No");
    EXPECT_FALSE(isOpen());
    // A message box disables the main window while it is open. The question that was replaced must
    // not leave it so.
    EXPECT_TRUE(IsWindowEnabled(host->window->getHandle()));
    EXPECT_EQ(saves(), 0u);
}

// Other objects and other windows

TEST_F(ObjectWindows, WhatCannotBeChangedHasOnlyOKAndTheListsButtons) {
    change(1, {sample::dynamic});
    open(1);
    EXPECT_EQ(buttons(), "OK* Copy Remove");
    EXPECT_EQ(status(), "dynamic");
    // The window takes the typing, but OK just closes it, and the rule keeps 1400.
    enter("MTU", "576");
    press("OK");
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(rule(1)->mtu, 1400u);

    // After these calls the list offers neither Copy nor Remove, and even a rule that isn't
    // dynamic has nothing but OK.
    rules->setMarked(true);
    rules->setAddCommand(CMD_ADDOBJ, false);
    rules->setRemoveCommand(CMD_REMOVEOBJ, false);
    open(2);
    EXPECT_EQ(buttons(), "OK*");
}

TEST_F(ObjectWindows, AnEditOfWhatHasBecomeDynamicIsRefusedInWords) {
    open(1);
    enter("MTU", "576");
    change(1, {sample::dynamic});
    for (const char* button : {"Apply", "OK", "Disable"}) {
        SCOPED_TRACE(button);
        press(button);
        // Disable asks about the edit before it is refused. Here even No leaves the edit in place,
        // since the switch isn't carried out.
        if (box().starts_with("Request")) answer("No");
        EXPECT_EQ(box(),
                  "Rule <first> Error|The router manages this object by itself now, so it can't be changed.");
        answer("OK");
        EXPECT_EQ(textOf("MTU"), "576");
    }
    change(1, {sample::dynamic(false)});
    press("OK");
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(saves(), 1u);
    EXPECT_EQ(at::mtu.of(held(1)), 576u);
}

TEST_F(ObjectWindows, ASettingsItemIsSentOnlyWhenItWasEdited) {
    // Set before the section and the holder are made, as endedPath and asked both read it.
    path = {200, 2};
    router.add({.path = path, .name = "settings", .kind = Section::item},
               {{at::name("main"), at::mtu(1400)}});
    const Reference<IObjectHolder> holder = createObjectHolder(new Rule, endedPath());
    holder->subscribe();
    for (const bool edited : {false, true}) {
        openWindow(holder->getObject(), nullptr);
        talk();
        // A settings item isn't in a list, so there is no Copy or Remove.
        EXPECT_EQ(buttons(), "OK* Cancel Apply Disable Comment");
        if (edited) enter("MTU", "576");
        press("OK");
        EXPECT_FALSE(isOpen());
        // The bool counts as 0 or 1: no request in the first round, one in the second.
        EXPECT_EQ(asked(CMD_SET).size(), edited);
    }
    holder->close();
}

TEST_F(ObjectWindows, DeclarationsAddButtonsStatusFieldsAndAViewInTheCaption) {
    int pressed = 0;
    ObjectPaneWindow* window = createObjectWindow(rule(2), 0, false, false);
    EXPECT_EQ(castTo<ObjectPaneWindow>(window), window);
    EXPECT_EQ(castTo<IObjectPane>(window), window);
    // Given 0, a button gets the next free number, here 12 and then 13, while 40 is kept as given.
    // These numbers select the button in the calls below.
    EXPECT_EQ(window->addButton(bindFunction([&](IEvent*) { ++pressed; }), "Blink", 0), 12);
    EXPECT_EQ(window->addButton(bindFunction([](IEvent*) {}), "Reset", 0), 13);
    EXPECT_EQ(window->addButton(bindFunction([](IEvent*) {}), "Hidden", 40), 40);
    window->setButtonEnabled(13, false);
    window->setButtonVisible(40, false);
    window->addView(nullptr, rule(2)->mtuView(), "");
    window->addStatusText(&rule(2)->name);
    // A rate of 0 shows as an empty field, hence the bar at the end of "enabled|second|".
    window->addStatusField(&rule(2)->rate, rateConvertor(), true, 3);
    window->setTitleView("Kind", rule(2)->kindView(), "Quick Set");
    IStatusBar* note = createStatusBar();
    note->addField(0);
    window->addToStatusRow(note);
    window->reload();
    show(window);

    EXPECT_EQ(buttons(), "OK* Cancel Apply Disable Comment Copy Remove Blink (Reset)");
    press("Blink");
    EXPECT_EQ(pressed, 1);
    EXPECT_TRUE(note->isShown());
    EXPECT_EQ(status(), "enabled|second|");
    change(2, {at::name("wan"), at::rate(5)});
    EXPECT_EQ(status(), "enabled|wan|5");
    EXPECT_EQ(front()->getText(), "Quick Set");

    // Moves the focus to the view in the caption. Rule 2 is a tunnel, so one step to the right
    // makes it a bridge.
    front()->getLastChild()->requestFocus();
    testdesk::stroke(VK_RIGHT);
    press("OK");
    EXPECT_EQ(at::kind.of(held(2)), bridge);
}

TEST_F(ObjectWindows, AnEmbeddedOneClosesTheWindowAroundIt) {
    // Built by hand and not by Rule::createWindow, as the last argument makes it an embedded
    // window. Its OK then has to close the pane around it.
    IObjectPane* window = createObjectWindow(rule(1), 0, false, true);
    Rule::fill(window, rule(1));
    window->reload();
    MDIPane* around = createMDIPane("Around", nullptr, 0, 0);
    around->setCenter(castTo<IWindow>(window));
    show(around);
    enter("MTU", "576");
    press("OK");
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(at::mtu.of(held(1)), 576u);
}

TEST_F(ObjectWindows, ItsTabIsRememberedAndNothingThatWasTyped) {
    Rule::layout = IObjectPane::tabbedLayout;
    Rule::fill = [](IObjectPane* pane, Rule* rule) {
        pane->newTab("General", 0);
        pane->addView(nullptr, rule->nameView(), "");
        pane->newTab("Security", 0);
        pane->addView(nullptr, rule->passwordView(), "");
    };
    open(1);
    testdesk::stroke(VK_TAB, false, true);
    enter("Password", "hunter2");
    press("OK");
    open(1);
    // Shown without changing tabs, so the new window has opened on the tab where the last one was
    // left.
    EXPECT_TRUE(field("Password"));

    unsigned id;
    // Comes before saveSettings, so that the remembered tab is among the settings that are
    // written.
    stopWindowManager(getSettings(0, &id, 0));
    vector<vector<unsigned char>> blobs;
    saveSettings(blobs);
    std::string saved;
    // Joined into one string, so that one search covers every blob: the tab's name must be there,
    // the typed password must not.
    for (auto& blob : blobs) saved.append(blob.begin(), blob.end());
    EXPECT_NE(saved.find("Security"), std::string::npos);
    EXPECT_EQ(saved.find("hunter2"), std::string::npos);
}

} // namespace
} // namespace formtest
