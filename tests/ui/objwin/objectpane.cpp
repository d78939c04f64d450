/*
 * Tests a bare object pane: where it puts its views, which of them an apply checks and stores, and
 * how decks, sections and conditions show, hide or disable fields. A test begins a pane, declares
 * views on it and calls showPane, which loads the values and puts the pane in a frame on the
 * desktop. It then types into fields or changes the rule at the router, and calls error, which
 * applies the pane and returns the title of the resulting message box, or nothing on success. The
 * views are bound to members of the list's rules, so an apply writes into those rules without
 * sending a save.
 */
#include "base/predicate.h"
#include "tests/ui/objwin/formtest.h"
#include "values/convertors/addresses.h"
#include "values/convertors/text.h"
#include "wtk/persist/settingsrecord.h"
#include "wtk/persist/settingsregistry.h"
#include "wtk/widget/checkbox.h"
#include "wtk/widget/header.h"
#include "wtk/winmgr/mdipane.h"

namespace formtest {
namespace {

// Nothing checks the cast, so T has to be the very type behind the pointer: unsigned for Kind,
// bool for a check box.
template<class T> struct Is : Predicate {
    explicit Is(T wanted) : wanted(wanted) {}
    bool test(const void* value) override { return *static_cast<const T*>(value) == wanted; }
    T wanted;
};

// A bare pane on the first rule, in a frame.
class ObjectPanes : public RuleTest {
protected:
    // Replaces the pane of an earlier call, which lets a test build several in a loop. Without
    // another rule, the pane works on the first one.
    void begin(int layout = IObjectPane::plainLayout, Rule* other = nullptr) {
        pane = createObjectPane(other ? other : first, layout);
    }
    IView* add(IView* view) {
        pane->addView(nullptr, view, "");
        return view;
    }
    // Called after the views are declared, because the reload hands the object's values to the
    // views that are there.
    void showPane() {
        pane->reload();
        MDIPane* frame = createMDIPane("Pane", nullptr, 0, 0);
        frame->setCenter(castTo<IWindow>(pane));
        show(frame);
    }
    // While a deck is set, added views go to the case that was declared last. Null directs later
    // ones to the pane itself again.
    void addOn(DeckView* deck, IView* view) {
        pane->setDeck(deck);
        pane->addView("inside", view, "");
        pane->setDeck(nullptr);
    }
    template<class Widget> IWindow* shown() {
        for (IWindow* window : shownBelow(front()))
            if (dynamic_cast<Widget*>(window)) return window;
        return nullptr;
    }
    IWindow* header() { return shown<Header>(); }
    // A failed apply raises a box such as "Wrong MTU|Error in MTU - ...", of which the part before
    // the bar is returned. The box is answered here, or it would fail the test at its end.
    std::string error() { // of an apply
        if (pane->apply(true)) return "";
        const std::string shown = box();
        answer("OK");
        return shown.substr(0, shown.find('|'));
    }

    // The base constructor has loaded the list before this is initialized.
    Rule* const first = rule(1);
    Reference<IObjectPane> pane;
    // Members rather than locals, so that the predicates outlive the statements that hand their
    // addresses to conditions and decks.
    Is<unsigned> isPlain{plain}, isTunnel{tunnel}, isBridge{bridge};
    Is<bool> isTicked{true};
};

// Objects

TEST_F(ObjectPanes, NoObjectIsStoredWhileAFieldOfAnyIsWrong) {
    begin();
    IView* own = first->mtuView();
    pane->addView("field", own, "");
    // setObject returns the object used so far, and the views added from here on belong to the new
    // one.
    EXPECT_EQ(pane->setObject(rule(2)), first);
    pane->addView("field", rule(2)->rateView(), "");
    EXPECT_EQ(pane->setObject(first), rule(2));
    add(first->nameView());
    showPane();
    // Two views bear this name, and the one of the first rule is found.
    EXPECT_EQ(pane->findView("field"), own);
    EXPECT_EQ(pane->findView("none"), nullptr);
    EXPECT_FALSE(pane->isModified());

    enter("MTU", "576");
    enter("Rate", "101");
    // 101 is above the limit of 100. The 576 is valid, but it must not be stored alone, so mtu
    // stays at 1400.
    EXPECT_EQ(error(), "Wrong Rate");
    EXPECT_EQ(first->mtu, 1400u);
    enter("Name", "");
    EXPECT_EQ(error(), "Wrong Name"); // of the first object, although it stands last
    EXPECT_TRUE(holdsFocus(field("Name")));

    enter("Name", "wan");
    enter("Rate", "100");
    EXPECT_EQ(error(), "");
    EXPECT_EQ(first->mtu, 576u);
    EXPECT_EQ(rule(2)->rate, 100u);
    EXPECT_FALSE(pane->isModified());
}

TEST_F(ObjectPanes, TheLookUpsOfAllObjectsAndCellsAreAwaitedTogether) {
    begin();
    add(first->addressView());
    pane->setObject(rule(2));
    ObjectGrid* grid = pane->addGrid("", 2);
    grid->nextCell();
    // A second view of an address, on the other rule and inside a grid cell, so that a look-up is
    // pending at both levels.
    grid->addView(ipAddressView("Peer", &rule(2)->address, ipConvertor(true)), "");
    showPane();
    holdLookUps(true);
    enter("Address", "gateway.lan");
    enter("Peer", "server.lan");
    std::vector<bool> applied;
    // Neither name is resolved yet, so the apply fails, and waitForValidation returns true to say
    // that the callback will come.
    EXPECT_FALSE(pane->apply(false));
    EXPECT_TRUE(
        pane->waitForValidation(bindFunction([&](IEvent*) { applied.push_back(pane->apply(true)); })));
    holdLookUps(false);
    talk();
    // One entry shows that the callback ran once for both names and that the apply within it
    // succeeded.
    EXPECT_EQ(applied, std::vector{true});
    EXPECT_EQ(rule(2)->address, sample::Ip("10.0.0.2"));
}

TEST_F(ObjectPanes, AnAttachedObjectIsPolledWhileItsRowIsAtTheRouter) {
    // Answers with ten times the id, so that the rule added below, which becomes number 3, shows
    // 30.
    const auto report = [](DemoRouter&, Section&, const Request& request) {
        return Answer{.fields = at::rate(10 * request.id())};
    };
    section.commands.push_back({CMD_POLL, report});
    const Reference<Rule> added = static_cast<Rule*>(rules->create({}, noID)), counters = new Rule;
    begin(IObjectPane::plainLayout, added);
    EXPECT_EQ(pane->attachObject(counters, endedPath(), CMD_POLL), added.get());
    add(counters->rateView());
    showPane();
    wait(2000);
    // The rule has no row at the router before it is saved, so there is nothing to ask about.
    EXPECT_EQ(asked(CMD_POLL).size(), 0u);

    rules->save(added, nullptr);
    talk();
    wait(1000);
    EXPECT_EQ(textOf("Rate"), "30");

    remove(3);
    // The row is gone, so the count taken here must not grow in the next two seconds.
    const unsigned polls = asked(CMD_POLL).size();
    wait(2000);
    EXPECT_EQ(asked(CMD_POLL).size(), polls);
    front()->destroy();
    EXPECT_EQ(counters->getOwner(), nullptr);
    // Given up while the two local references still hold their objects.
    pane = nullptr;
}

// Pages

TEST_F(ObjectPanes, PagesStandInTheirOrderAndAreKeptWithTheOtherParts) {
    // Writes the number that save is given and reads it back into level, which shows that the pane
    // has passed both calls on to its part.
    struct Part : IPersistent {
        void load(IMessage* record) override { level = unpackNumber(*record->get("level")); }
        void save(IMessage* record, unsigned given) override { record->set("level", packData(given)); }
        unsigned level = 0;
    };
    const Reference<Part> part = new Part;
    begin(IObjectPane::tabbedLayout);
    // The second argument ranks the tabs: this one is declared first but stands behind the two
    // with 0. So selectTab(0) shows General and selectTab(2) shows Status.
    pane->newTab("Status", 0xFFFFFFFF);
    add(first->rateView());
    pane->newTab("General", 0);
    add(first->nameView());
    pane->newTab("Extra", 0);
    // Goes back to a tab declared earlier, so MTU joins Name there.
    pane->useTab("General");
    add(first->mtuView());
    pane->addPersistent(part);
    showPane();
    pane->selectTab(0);
    EXPECT_TRUE(field("Name") && field("MTU"));

    auto* persistent = static_cast<IPersistent*>(pane->cast(108));
    const Reference<IMessage> record = createMessage();
    // Saved while General is in front and loaded while Status is, so the load has to switch back.
    persistent->save(record, 7);
    pane->selectTab(2);
    EXPECT_TRUE(field("Rate"));
    persistent->load(record);
    EXPECT_TRUE(field("Name"));
    EXPECT_EQ(part->level, 7u);
}

TEST_F(ObjectPanes, CellsAndTheColumnsOfAGridStandSideBySide) {
    begin(2);
    pane->newGridCell();
    add(first->nameView());
    pane->newGridCell();
    ObjectGrid* grid = pane->addGrid("Collect", 2);
    // With two columns, MTU and Rate fill the first row, and Kind starts the second one below MTU.
    for (IView* view : {first->mtuView(), first->rateView(), first->kindView()}) {
        grid->addView(view, "");
        grid->nextCell();
    }
    showPane();
    const auto place = [&](const char* name) { return field(name)->getBounds(); };
    EXPECT_LT(place("Name").right, place("MTU").left);
    EXPECT_LT(place("MTU").right, place("Rate").left);
    EXPECT_EQ(place("Kind").left, place("MTU").left);
    EXPECT_GE(place("Kind").top, place("MTU").bottom);

    // Hiding is counted: after two hides the first show changes nothing, and the second brings the
    // grid back.
    grid->hide();
    grid->hide();
    grid->show();
    EXPECT_FALSE(find("Collect"));
    grid->show();
    EXPECT_TRUE(find("Collect"));
}

TEST_F(ObjectPanes, AGridAnswersForItsFieldsAndKeepsTheirEdits) {
    begin();
    ObjectGrid* grid = pane->addGrid("", 2);
    grid->addView(first->mtuView(), "");
    pane->setObject(rule(2));
    pane->addGrid("", 1)->addView(rule(2)->rateView(), "");
    showPane();
    enter("Rate", "101");
    enter("MTU", "5");
    EXPECT_TRUE(pane->isModified());
    // Both fields are wrong. The grid with MTU was added first, so MTU is named, although Rate was
    // typed first.
    EXPECT_EQ(error(), "Wrong MTU");
    EXPECT_TRUE(holdsFocus(field("MTU")));
    // A reload passes over an edited field, so the wrong 5 stays instead of 1400.
    pane->reload();
    EXPECT_EQ(textOf("MTU"), "5");
}

// Decks

TEST_F(ObjectPanes, OnlyTheShownPageOfADeckIsCheckedAndStored) {
    begin();
    DeckView* deck = pane->addDeck(add(first->kindView()));
    // A case may list several values, even one such as 77 that Kind doesn't have. Both cases list
    // plain, and the first that matches wins, so plain shows MTU.
    deck->addCase(plain, 77u);
    addOn(deck, first->mtuView());
    deck->addCase(plain, tunnel);
    addOn(deck, first->rateView());
    addOn(deck, first->nameView());
    showPane();
    // The pane's search doesn't go into decks, although the views there have this name.
    EXPECT_EQ(pane->findView("inside"), nullptr);
    EXPECT_FALSE(field("Rate"));
    const Rect frame = front()->getBounds();
    EXPECT_EQ(field("MTU")->getBounds().left, field("Kind")->getBounds().left);
    enter("MTU", "5");
    EXPECT_EQ(error(), "Wrong MTU");

    choose("Kind", 1);
    EXPECT_FALSE(field("MTU"));
    // The second page has two fields where the first has one, and still the frame keeps its size.
    EXPECT_EQ(front()->getBounds(), frame);
    enter("Rate", "9");
    // Name is untouched and takes the router's value, while the 9 typed into Rate outlasts the 50.
    change(1, {at::name("wan"), at::rate(50)});
    EXPECT_EQ(textOf("Name"), "wan");
    // The wrong 5 was left on the page that is now hidden, so it is neither checked nor stored.
    EXPECT_EQ(error(), "");
    EXPECT_EQ(first->rate, 9u);
    EXPECT_EQ(first->mtu, 1400u);

    enter("Rate", "101");
    // This step leads to bridge, for which there is no case. The deck is empty then, and the wrong
    // 101 no longer counts.
    choose("Kind", 1);
    EXPECT_FALSE(field("MTU") || field("Rate"));
    EXPECT_EQ(error(), "");
}

TEST_F(ObjectPanes, ADeckOnAFieldFollowsTheRouterAndHasItsTabOnlyWithAPage) {
    begin(IObjectPane::tabbedLayout);
    pane->newTab("General", 0);
    add(first->nameView());
    // This deck watches the member of the rule itself, so it follows the router even though no
    // view shows Kind.
    DeckView* deck = pane->addDeckTab("Tunnel", first, memberOf(first, first->kind));
    // The context travels as void*, so the pointer has to be turned into a Predicate* before it is
    // passed, to match the cast inside the function.
    deck->addCase(
        [](const void* value, void* context) { return static_cast<Predicate*>(context)->test(value); },
        static_cast<Predicate*>(&isTunnel));
    addOn(deck, first->mtuView());
    showPane();
    for (const auto& [kind, hasTab] : {std::pair{plain, false}, {tunnel, true}}) {
        change(1, {at::kind(kind)});
        // Moves on to the next tab. With plain there is only General, so MTU doesn't come up.
        testdesk::stroke(VK_TAB, false, true);
        EXPECT_EQ(field("MTU") != nullptr, hasTab);
    }
    // The tab in front loses its page, and the pane has to fall back to General.
    change(1, {at::kind(bridge)});
    EXPECT_TRUE(field("Name"));
}

TEST_F(ObjectPanes, OtherObjectsInADeckBelongToItsPage) {
    begin();
    DeckView* deck = pane->addDeck(add(first->kindView()));
    deck->addCase(plain);
    pane->setDeck(deck);
    // The object is switched while the deck is set, so rule 2 belongs to this page only. The first
    // rule is put back before the deck is left.
    EXPECT_EQ(pane->setObject(rule(2)), first);
    add(rule(2)->mtuView());
    pane->setObject(first);
    pane->setDeck(nullptr);
    showPane();
    EXPECT_EQ(textOf("MTU"), "1500");
    enter("MTU", "5");
    EXPECT_EQ(error(), "Wrong MTU");
    enter("MTU", "576");
    EXPECT_EQ(error(), "");
    EXPECT_EQ(rule(2)->mtu, 576u);
}

TEST_F(ObjectPanes, LeavingAPageEndsItsLookUp) {
    begin();
    DeckView* deck = pane->addDeck(add(first->kindView()));
    deck->addCase(plain);
    addOn(deck, first->addressView());
    showPane();
    holdLookUps(true);
    enter("Address", "gateway.lan");
    pane->apply(false);
    // Leaving the page drops the look-up, so releasing it later must not run this callback.
    EXPECT_TRUE(pane->waitForValidation(bindFunction([](IEvent*) { ADD_FAILURE(); })));
    choose("Kind", 1);
    holdLookUps(false);
    talk();
}

// Sections

TEST_F(ObjectPanes, ASectionOnAFieldIsOpenWhileThatIsTrue) {
    begin();
    add(first->nameView());
    // The field and the section are tied both ways: true opens it, and an apply stores whether it
    // is open.
    pane->addSection("Limit", &first->limited)->addView(first->rateView(), "");
    showPane();
    const int closedHeight = front()->getBounds().height();
    EXPECT_FALSE(field("Rate"));
    change(1, {at::limited, at::rate(5)});
    EXPECT_EQ(textOf("Rate"), "5");
    EXPECT_GT(front()->getBounds().height(), closedHeight);
    EXPECT_EQ(field("Rate")->getBounds().left, field("Name")->getBounds().left);

    enter("Rate", "101");
    click(header());
    // The rule is still limited at the router, but an update about the name must not reopen what
    // the user has closed.
    change(1, {at::name("wan")});
    EXPECT_FALSE(field("Rate"));
    EXPECT_TRUE(pane->isModified());
    EXPECT_TRUE(holdsFocus(front()));
    // A closed section isn't checked, so the 101 in it does no harm.
    EXPECT_EQ(error(), "");
    EXPECT_FALSE(first->limited);

    click(header());
    EXPECT_TRUE(holdsFocus(field("Rate")));
    // The apply passes, so the wrong 101 has not come back with the reopened section.
    EXPECT_EQ(error(), "");
    EXPECT_TRUE(first->limited);
}

TEST_F(ObjectPanes, WhatIsSetOpensASectionAndClosingItUnsetsThat) {
    begin();
    // Without a field of its own, the section opens as soon as one of its triggers has a value: a
    // rate other than 0, or limited.
    CollapsibleSection* burst = pane->addSection("Burst", nullptr);
    burst->addView(first->rateView(), "");
    burst->addTrigger(rateConvertor(), &first->rate);
    burst->addOptionalView(&first->limited, first->mtuView(), "");
    showPane();
    // Each round sets one of the two values and clears the other, so that each has to open the
    // section alone. Closing and applying clears both, and the next round begins with a closed
    // section.
    for (const sample::Fields& set :
         {sample::Fields{at::rate(5), at::limited(false)}, {at::rate(0), at::limited}}) {
        EXPECT_FALSE(field("Rate"));
        change(1, set);
        EXPECT_TRUE(field("Rate"));
        EXPECT_EQ(error(), "");
        EXPECT_TRUE(first->rate || first->limited);
        click(header());
        EXPECT_EQ(error(), "");
        EXPECT_FALSE(first->rate || first->limited);
    }
}

TEST_F(ObjectPanes, ASectionWithoutATitleIsAlwaysOpenAndUnsetsNothing) {
    begin();
    first->rate = 5;
    // An empty title gives no header to click, so the section stays open, and an apply leaves the
    // trigger's rate at 5.
    CollapsibleSection* plainRows = pane->addSection("", nullptr);
    plainRows->addView(first->rateView(), "");
    plainRows->addTrigger(rateConvertor(), &first->rate);
    showPane();
    EXPECT_FALSE(header());
    EXPECT_EQ(error(), "");
    EXPECT_EQ(textOf("Rate"), "5");
}

TEST_F(ObjectPanes, InAReadOnlyWindowOnlyAnOptionOpensASection) {
    begin();
    CollapsibleSection* options = pane->addSection("Options", nullptr);
    // A click no longer opens the section, but the option inside still does when the router sets
    // its flag.
    options->setEnabled(false);
    options->addView(optTextAreaView("Rate", &first->limited, &first->rate, rateConvertor()), "");
    showPane();
    click(header());
    EXPECT_FALSE(field("Rate"));
    change(1, {at::limited, at::rate(5)});
    EXPECT_EQ(textOf("Rate"), "5");
}

TEST_F(ObjectPanes, ASuspendedSectionSendsItsValuesBackAsTheyCame) {
    begin();
    first->rate = 5;
    CollapsibleSection* limit = pane->addSection("Limit", &first->limited);
    limit->addTrigger(rateConvertor(), &first->rate);
    showPane();
    limit->hide();
    // A section that the user closes clears the values of its triggers on apply. A suspended one
    // stays out of it, so the 5 survives.
    limit->suspend();
    EXPECT_FALSE(header());
    EXPECT_EQ(error(), "");
    EXPECT_EQ(first->rate, 5u);
}

// Conditions

TEST_F(ObjectPanes, AConditionFollowsWhatIsShownThroughAllItsAlternatives) {
    begin();
    IView* kind = add(first->kindView());
    IView* limited = add(notifyingCheckBoxView("Limited", &first->limited));
    // False makes a condition disable its views; true makes it hide them.
    ViewCondition* condition = pane->createCondition(false);
    pane->addConditionalView(first->mtuView(), condition, "");
    // The triggers of one condition must all hold, and orElse starts an alternative. So this
    // reads: plain and ticked, or tunnel, or bridge.
    condition->addTrigger(kind, &isPlain);
    condition->addTrigger(limited, &isTicked);
    condition->orElse()->addTrigger(kind, &isTunnel);
    condition->orElse()->orElse()->addTrigger(kind, &isBridge);
    // Rate hangs on the second link of the chain and still follows the whole of it, as the last
    // check shows with plain and a ticked box.
    pane->addConditionalView(first->rateView(), condition->orElse(), "");
    showPane();
    // Adds two bools, so 0 means neither field and 2 means both.
    const auto areEnabled = [&] { return field("MTU")->isEnabled() + field("Rate")->isEnabled(); };
    EXPECT_EQ(areEnabled(), 0);
    choose("Kind", 2);
    EXPECT_EQ(areEnabled(), 2);
    enter("MTU", "5");
    choose("Kind", -2);
    EXPECT_EQ(areEnabled(), 0);
    // The wrong 5 sits in a disabled field, which isn't checked.
    EXPECT_EQ(error(), "");
    click(shown<CheckBox>());
    EXPECT_EQ(areEnabled(), 2);
}

TEST_F(ObjectPanes, AViewThatComesBackIsATriggerAgain) {
    begin();
    first->limited = true;
    ViewCondition* ticked = pane->createCondition(true);
    ViewCondition* tunnels = pane->createCondition(true);
    tunnels->addTrigger(add(first->kindView()), &isTunnel);
    IView* limited = notifyingCheckBoxView("Limited", &first->limited);
    pane->addConditionalView(limited, tunnels, "");
    ticked->addTrigger(limited, &isTicked);
    pane->addConditionalView(first->rateView(), ticked, "");
    showPane();
    // The box is ticked but hidden, and a hidden trigger doesn't count, so Rate is hidden as well.
    EXPECT_FALSE(shown<CheckBox>() || field("Rate"));
    choose("Kind", 1);
    // The box came back already ticked, and Rate has to appear without a click on it.
    ASSERT_TRUE(field("Rate"));
    EXPECT_GT(field("Rate")->getBounds().top, shown<CheckBox>()->getBounds().top);
    choose("Kind", 1);
    EXPECT_FALSE(field("Rate"));
}

TEST_F(ObjectPanes, ATriggerInASectionCountsWhileThatIsOpen) {
    begin();
    IView* kind = first->kindView();
    pane->addSection("Advanced", nullptr)->addView(kind, "");
    ViewCondition* condition = pane->createCondition(true);
    condition->addTrigger(kind, &isPlain);
    pane->addConditionalView(first->mtuView(), condition, "");
    showPane();
    // Kind is plain, as the condition wants, but it stands in a closed section.
    EXPECT_FALSE(field("MTU"));
    click(header());
    EXPECT_TRUE(field("MTU"));
}

TEST_F(ObjectPanes, WhenTheRouterTakesTheFieldAwayTheKeysGoToTheNext) {
    begin();
    IView* kind = add(first->kindView());
    DeckView* deck = pane->addDeck(kind);
    deck->addCase(tunnel);
    deck->addView(first->mtuView(), "");
    for (bool hides : {true, false}) {
        ViewCondition* condition = pane->createCondition(hides);
        condition->addTrigger(kind, &isTunnel);
        // Rate hangs on the condition that hides, and this multi-line text on the one that only
        // disables, so the focus is lost in both ways.
        IView* const lines = hides ? nullptr : textView("Lines", &first->comment, textConvertor(0, 99), 9, 3);
        pane->addConditionalView(lines ? lines : first->rateView(), condition, "");
    }
    add(first->nameView());
    pane->addSection("Advanced", &first->limited)->addView(first->addressView(), "");
    add(first->passwordView());
    showPane();
    // Each pair names a field that plain and an unset limit take away, and the one that gets the
    // focus. Name is the next behind the deck and both conditions, Password behind the section.
    for (const auto& [lost, next] :
         {std::pair{"MTU", "Name"}, {"Rate", "Name"}, {"Lines", "Name"}, {"Address", "Password"}}) {
        change(1, {at::kind(tunnel), at::limited(true)});
        field(lost)->requestFocus();
        change(1, {at::kind(plain), at::limited(false)});
        EXPECT_TRUE(field(next)->hasFocus()) << lost;
    }
}

// Kind switches a box, and the box an option.
TEST_F(ObjectPanes, AValueIsClearedOnlyByTheUsersOwnEditHoweverFarAway) {
    // The router sets told, then the user moves by steps. Only the last case, from tunnel to
    // bridge, switches the box off by an edit and clears limited. Two steps from plain also end at
    // bridge, but there the box was off before, so the value stays.
    const struct {
        Kind told;
        int steps;
        bool stays;
    } cases[] = {{plain, 0, true}, {plain, 2, true}, {tunnel, 0, true}, {tunnel, 1, false}};
    for (const auto& [told, steps, stays] : cases) {
        SCOPED_TRACE(testing::Message() << told << " " << steps);
        change(1, {at::kind(told)});
        // The view below points to this local, so the window has to be closed before the round
        // ends.
        bool ticked = true;
        // Set after change, whose update may write to the rule's fields.
        first->limited = true;
        begin();
        ViewCondition* boxTicked = pane->createCondition(true);
        ViewCondition* tunnels = pane->createCondition(false);
        tunnels->addTrigger(add(first->kindView()), &isTunnel);
        IView* box = notifyingCheckBoxView("Ticked", &ticked);
        pane->addConditionalView(tupleView("Pair", box, first->mtuView(), ""), tunnels, "");
        boxTicked->addTrigger(box, &isTicked);
        pane->addConditionalView(optionalView(&first->limited, "", first->rateView(), ""), boxTicked, "");
        showPane();
        choose("Kind", steps);
        EXPECT_EQ(error(), "");
        EXPECT_EQ(first->limited, stays);
        closeAll();
    }
}

TEST_F(ObjectPanes, MistakesOfADeclarationStopTheProgram) {
    GTEST_FLAG_SET(death_test_style, "fast");
    begin(IObjectPane::tabbedLayout);
    pane->newTab("General", 0);
    // The three mistakes are a tab that was not declared, a grid cell in a tabbed pane, and a deck
    // on a bool.
    EXPECT_DEATH(pane->useTab("Missing"), "");
    EXPECT_DEATH(pane->newGridCell(), "");
    EXPECT_DEATH(pane->addDeck(first, memberOf(first, first->limited)), "");
    // The deaths happen in child processes, so the pane in this one can still be shown.
    showPane();
}

} // namespace
} // namespace formtest
