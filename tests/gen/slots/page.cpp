/*
 * Checks the slots that arrange or repeat others, such as tabs, groups, decks, toggles and
 * aliases, in tables and in forms. Some tests build a type, fill records and read columns, cells
 * or the message of a refusal. Others serve an item or a list, open its form, work it like a user
 * and compare the labels shown and the fields stored after Apply or OK. Slots and field constants
 * meet by number and value type, so a changed number has to be changed on both sides. Several
 * tests share the Kind selector and the deck that goes by it.
 */
#include "tests/gen/slots/shapetest.h"
#include "wtk/edit/itextedit.h"
#include "wtk/persist/settingsrecord.h"
#include "wtk/persist/settingsregistry.h"
#include "wtk/tabs/tabpane.h"
#include "wtk/widget/header.h"
#include "wtk/widget/separator.h"

namespace shapetest {
namespace {

using Pages = ShapeTest;

// Takes the field number as an argument, so number("Rate", 10) and the constant Number{10} reach
// the same field.
SNumber& number(const char* label, unsigned field) { return snumber(label).id(nv::u32_id(field)); }
// The names count from 0, so none is 0 and four is 4. Records without field 3 behave as if it were
// 0, which several tests rely on.
SEnum& kinds() { return senum("Kind").id(3_u32) | values({"none", "one", "two", "three", "four"}) | byValue; }
// Slots and panes refer to the condition by the name given here. The type that gets it also needs
// a slot named Kind.
SlotCondition& kindIs(const char* condition, unsigned value) {
    return scond(condition).on("Kind", createEqualPredicate(value));
}

TEST_F(Pages, TabsStandInTheirOrderAndGoOn) {
    // Four stabs make three tabs: the second General only goes on with the first, so C follows its
    // field, and lastPage puts Traffic behind the tabs declared after it.
    CItem& item =
        serveItem({stab("Traffic") | lastPage, number("Rate", 10), stab("General"), number("General", 11),
                   stab("More"), number("B", 12), stab("General") | reuse, number("C", 13)},
                  {});
    // A tab and a number are both named General; the lookup has to find the one that converts a
    // value.
    EXPECT_NE(item.slot("General")->getConvertor(), nullptr) << "the field, not the tab";
    openForm(item);
    ASSERT_EQ(shownOf<ITabPane>().at(0)->getCount(), 3);
    int index = 0;
    for (const char* rows : {"General C", "B", "Rate"}) {
        turnToTab(index++);
        EXPECT_EQ(labels(), rows);
    }
}

TEST_F(Pages, CellsStandSideBySideAndHeadingsFollowTheirConditions) {
    openForm(
        serveItem({sgridCell("Left"), kinds(), sgridCell(), number("Right", 10), kindIs("one", 1) | hideViews,
                   stab("Heading") | heading | when("one"), sseparator() | when("one"),
                   slabel("Note") | when("one"), slabel("Secret") | hidden, sfile("Upgrade")},
                  {}));
    EXPECT_EQ(labels(), "Kind Right");
    EXPECT_GT(find("Right:")->getBounds().left, field("Kind")->getBounds().right);
    EXPECT_EQ(shownOf<Header>().size(), 1u);
    const auto extras = [&] {
        // Each find adds 1 if its window is there. With Kind at one, the heading, the note and one
        // separator make 3; Secret is hidden and adds nothing even then.
        return !!find("Heading") + !!find("Note") + !!find("Secret") + shownOf<Separator>().size();
    };
    EXPECT_EQ(extras(), 0u);
    choose("Kind", 1);
    EXPECT_EQ(extras(), 3u);
    // A stab used as a heading must not bring up a tab pane.
    EXPECT_TRUE(shownOf<ITabPane>().empty());
}

// Groups

TEST(GroupSlots, GiveEachMemberAColumn) {
    CType& type = typeOf({
        sgroup("Limit").id(5_bool) |
            with({number("Rate", 10) | width(40), sseparator(), number("Burst", 11)}),
        sgroup("Nth") | with({number("Every", 12) | width(40) | columnHidden}),
        sgroup("Unseen") | noColumn | with({number("Packet", 13)}),
        sgroup("Empty").add(false, number("Left Out", 14)),
    });
    // Parentheses stand for hidden columns: Burst has no width, and Every is hidden despite having
    // one. The separator, the group with noColumn and the member added with false give no column
    // at all.
    EXPECT_EQ(columnNames(type), "Limit/Rate|(Limit/Burst)|(Every)");
    const std::pair<bool, const char*> cases[] = {{true, "7"}, {false, ""}};
    for (const auto& [isOn, shown] : cases) {
        // The 7 is in the record both times, so only the flag of Limit empties its cell. Nth has
        // no flag and shows its 3 either way.
        const Reference<IObject> record = recordOf(type, {active(isOn), Number{10}(7), Number{12}(3)});
        EXPECT_EQ(cellText(record, "Limit/Rate"), shown);
        EXPECT_EQ(slotText(record, "Limit"), shown);
        EXPECT_EQ(slotText(record, "Nth") + slotText(record, "Empty"), "3");
        EXPECT_EQ(active.of(sentBy(record)), isOn);
    }
    // Keys must name slots of the group, and its only member has no name.
    EXPECT_REFUSED(sgroup("Burst") | with({snumber()}) | keys({"Time"}), "no sgroup slot for key Time");
}

TEST_F(Pages, AGroupIsOpenWhileItsFieldOrAKeyIsSet) {
    // Limit goes by its own flag, which isn't set. Burst has no flag and goes by its key Time,
    // which is 8 and so opens it.
    openForm(serveItem({sgroup("Limit").id(5_bool) | with({number("Rate", 10) | unit("p/s")}),
                        sgroup("Burst") | with({number("Time", 4)}) | keys({"Time"})},
                       {count(8)}));
    EXPECT_EQ(labels(), "Time");
    click(shownOf<Header>().at(0));
    enter("Rate", "5");
    EXPECT_TRUE(find("p/s"));
    // This closes Burst, and closing has to clear the key: count(0) is stored, as a Time of 8
    // would open the group again.
    click(shownOf<Header>().at(1));
    press("Apply");
    EXPECT_TRUE(stored().includes(Fields{active, Number{10}(5), count(0)}));
    EXPECT_EQ(labels(), "Rate");
}

TEST_F(Pages, AClosedGroupLeavesTheOptionOffThatWouldOpenIt) {
    // The key is an option with flag 5 and number 4. The group is still closed when OK is pressed,
    // so the flag has to go out as false.
    openNewForm(
        serveList({sgroup("Burst") | with({sopt("Time").id(5_bool).slot(snumber().id(4_u32)) | readOnly}) |
                   keys({"Time"})},
                  {}));
    press("OK");
    EXPECT_TRUE(stored(1).includes(active(false)));
}

TEST_F(Pages, AReadOnlyGroupShowsTheOptionsThatAreSet) {
    // The number of an option lies ten above its flag. The record sets flag 5 but holds no field
    // 15, so the flag alone makes Port count as set.
    const auto option = [](const char* label, unsigned field) -> SOpt& {
        return sopt(label).id(nv::bool_id(field)).slot(snumber().id(nv::u32_id(field + 10)));
    };
    openForm(serveList({sdynamic(), sgroup("IP") | with({option("Port", 5)}),
                        sgroup("VLAN") | with({option("ID", 6)})},
                       {{name("a"), dynamic, active}}),
             1);
    EXPECT_EQ(labels(), "Name Port");
    // In a read-only form a click on the header must not close the group.
    click(shownOf<Header>().at(0));
    EXPECT_EQ(labels(), "Name Port");
}

// Decks

SDeck& actions() {
    // Slots behind an spane belong to it until the next one. The second page serves the values 2
    // and 3, and its alias lets both pages use the one field behind Pass, which therefore has a
    // single column.
    return sdeck() | selectedBy("Kind") |
           with({
               spane(1),
               number("Target", 10) | width(50),
               sbool("Pass").id(5_bool),
               spane(2, 3),
               number("Prefix", 11) | range(0, 9),
               salias("Pass"),
           });
}

TEST(DeckSlots, APagesColumnsAreEmptyInTheRowsOfOthers) {
    // The panes are chosen in three ways here: by a value, by a named condition and by a function
    // that gets the row.
    CType& type = typeOf({
        kinds() | noColumn,
        actions(),
        kindIs("four", 4),
        sdeck() | byCondition | with({spane("four"), number("Total", 12)}),
        sdeck() | selectedBy("Kind") |
            with({spane([](void* row) { return slotText(static_cast<IObject*>(row), "Kind") == "none"; }),
                  number("Asked", 13)}),
        sdeck() | selectedBy("Kind") | noColumn | with({spane(0), number("Unseen", 14)}),
    });
    EXPECT_EQ(columnNames(type), "Target|(Pass)|(Prefix)|(Total)|(Asked)");
    const auto rowOf = [&](unsigned value) {
        // Each row carries all the fields, so an empty cell means that the row is on another page
        // and not that its value is missing.
        return recordOf(type,
                        {kind(value), active, Number{10}(1), Number{11}(2), Number{12}(3), Number{13}(4)});
    };
    unsigned value = 0;
    // One string for each Kind from 0 to 5, with a comma after each of the five columns. Kind 2
    // and 3 share a page and give the same text; 5 has neither a name nor a page and leaves all
    // cells empty.
    for (const char* expected : {",,,,4,", "1,yes,,,,", ",yes,2,,,", ",yes,2,,,", ",,,3,,", ",,,,,"}) {
        std::string cells;
        for (const DeclaredColumn& column : columnsOf(type))
            cells += column.renderer->getText(rowOf(value)).c_str() + std::string(",");
        EXPECT_EQ(cells, expected) << value;
        ++value;
    }
    // Both rows hold the same Prefix of 2. Row 1 still sorts first, because its page doesn't show
    // it.
    EXPECT_TRUE(columnOf(type, "Prefix").renderer->less(rowOf(1), rowOf(2)));
}

// The detail mode of a table lists only the cells that have one.
TEST(DeckSlots, ACellOfThePageHasAValueOnlyWhenItsSlotHas) {
    CType& type =
        typeOf({kinds(), sdeck() | selectedBy("Kind") | with({spane(1), number("Target", 10) | optional})});
    // A value needs both the right page and a filled slot: the second record lacks the field, the
    // third has it but is on another page.
    const Reference<IColumn> target = columnOf(type, "Target").renderer;
    EXPECT_TRUE(target->hasValue(recordOf(type, {kind(1), Number{10}(5)})));
    EXPECT_FALSE(target->hasValue(recordOf(type, {kind(1)})));
    EXPECT_FALSE(target->hasValue(recordOf(type, {kind(2), Number{10}(5)})));
}

TEST_F(Pages, ADeckFollowsTheUsersChoiceAndStoresOnlyItsPage) {
    openForm(serveItem({kinds(), actions()}, {kind(1), Number{10}(1)}));
    // This text is no number, but its page is left before Apply. It must neither block the form
    // nor be sent, so field 10 keeps its 1.
    enter("Target", "wrong");
    // choose counts steps from the current entry: 1 + 2 gives Kind 3, as stored below. One step
    // more leads to 4, which has no page, so only Kind is left.
    choose("Kind", 2);
    EXPECT_EQ(labels(), "Kind Prefix");
    enter("Prefix", "7");
    press("Pass");
    press("Apply");
    EXPECT_TRUE(stored().includes(Fields{kind(3), Number{10}(1), Number{11}(7), active}));
    choose("Kind", 1);
    EXPECT_EQ(labels(), "Kind");
}

TEST_F(Pages, APagesRowsAreOnlyReadInAReadOnlyFormOrWhereTheirConditionSays) {
    CMap& rules = serveList({sdynamic(), kinds(),
                             scond("free").on("Name", createStringPredicate("free")) | readOnlyUnless,
                             sdeck() | selectedBy("Kind") |
                                 with({spane(0), number("Target", 10), number("Prefix", 11) | when("free")})},
                            {{name("free")}, {name("bound")}, {name("free"), dynamic}});
    // Pairs of row and number of text editors. Row 1 can edit Name, Target and Prefix; in row 2
    // the condition fails and Prefix is only read; row 3 is dynamic and has no editor at all. The
    // labels stay the same throughout.
    const std::pair<unsigned, unsigned> editors[] = {{1, 3}, {2, 2}, {3, 0}};
    for (const auto& [row, expected] : editors) {
        openForm(rules, row);
        EXPECT_EQ(labels(), "Name Kind Target Prefix");
        EXPECT_EQ(shownOf<ITextEdit>().size(), expected) << row;
        closeAll();
    }
}

TEST_F(Pages, ADeckByConditionFollowsTheRouter) {
    openForm(serveItem(
        {
            stab("General"),
            kinds(),
            number("role", 4) | hidden,
            kindIs("two", 2),
            scond("never").on(createBoardPredicate("no such board")) | omitUnless,
            sdeck() | byCondition |
                with({spane("two"), number("Total", 12), number("Omitted", 13) | when("never")}),
            sdeck("Port") | selectedBy("role") | byCondition | with({spane(1), number("Cost", 14)}),
        },
        {kind(1)}));
    const auto nextTab = [&] {
        shownOf<ITabPane>().at(0)->selectNextTab(true);
        talk();
    };
    // The editor now says 2, but the record still says 1. A deck by condition goes by the record,
    // so Total doesn't appear yet.
    choose("Kind", 1);
    nextTab();
    EXPECT_EQ(labels(), "Kind");
    // The news set Kind to 2 and field 4, the hidden role, to 1. The first brings up Total, the
    // second gives the deck Port a page, which the next tab then shows.
    change(itemID, {kind(2), count(1)});
    EXPECT_EQ(labels(), "Kind Total");
    nextTab();
    EXPECT_EQ(labels(), "Cost");
}

TEST_F(Pages, ADeckFollowsTheStoredValueOfASelectorWithoutAnEditor) {
    CMap& rules = serveList(
        {number("Count", 4) | hidden, kinds() | when("shown"),
         senum("Unseen").id(6_u32) | values({"a", "b"}) | hidden,
         sslotGrid("Boxes") | with({sbool("Box").id(5_bool)}),
         scond("shown").on("Count", createEqualPredicate(0)) | omitUnless,
         sdeck() | selectedBy("Kind") | with({spane(1), number("One", 10), spane(2), number("Two", 11)}),
         sdeck() | selectedBy("Unseen") | with({spane(1), number("B", 12)}),
         sdeck() | selectedBy("Box") |
             with({spane(false), number("Off", 13) | width(50), spane(true), number("On", 14) | width(50)})},
        {{name("a"), kind(1), Number{13}(3)},
         {name("b"), kind(1), count(1), Number{6}(1), active, Number{14}(4)}});
    // Count is missing in row 1 and so 0, which lets Kind have its editor. Row 2 has Count 1 and
    // no such editor, so its deck has to go by the stored Kind.
    openForm(rules, 1);
    EXPECT_EQ(labels(), "Name Kind One Off");
    closeAll();
    openForm(rules, 2);
    EXPECT_EQ(labels(), "Name One B On");
    change(2, {kind(2)});
    EXPECT_EQ(labels(), "Name Two B On");
    // The box acts on the open form at once. Nothing is applied, so the cells below still go by
    // the stored flag and row 2 shows its 4 under On.
    press("Box");
    EXPECT_EQ(labels(), "Name Two B Off");
    EXPECT_EQ(cellText(rules.findObject(1), "Off") + cellText(rules.findObject(1), "On"), "3");
    EXPECT_EQ(cellText(rules.findObject(2), "Off") + cellText(rules.findObject(2), "On"), "4");
}

TEST(DeckSlots, AWrongOneStopsTheProcess) {
    // This one is refused while the deck is put together; the ones below need a whole type, since
    // they concern selectors, conditions and the order of slots. A deck has to come after the view
    // of its selector.
    EXPECT_REFUSED(sdeck("D") | with({number("Lost", 1)}), "sdeck D has no pane for slot <Lost>");
    EXPECT_REFUSED(typeOf({actions()}), "no slot <Kind> found for sdeck");
    EXPECT_REFUSED(typeOf({sdeck("D").pane(1)}), "sdeck D needs either");
    EXPECT_REFUSED(typeOf({sdeck("D").pane("c"), scond("c")}), "sdeck D needs either");
    EXPECT_REFUSED(typeOf({sdeck().pane("c") | byCondition}), "no cond <c> found for sdeck");
    EXPECT_REFUSED(typeOf({actions(), kinds()}), "sdeck  comes before the view of <Kind>");
}

TEST_F(Pages, AToggleGoesRoundItsStatesAndIsSavedWithTheWindow) {
    openForm(serveItem({stoggle("view").add("Simple").add("Advanced").add("Expert"),
                        scond("expert").on("view", createEqualPredicate(2)) | hideViews, number("Usual", 10),
                        number("Rare", 11) | when("expert")},
                       {}));
    const auto shown = [&] {
        talk();
        // std::size also counts the closing zero of the literal, which here skips the space behind
        // Apply. What is left is the toggle's button, labelled with the state it leads to and not
        // with the current one.
        return buttons().substr(std::size("OK* Cancel Apply")) + ": " + labels();
    };
    EXPECT_EQ(shown(), "Advanced: Usual");
    press("Advanced");
    press("Expert");
    EXPECT_EQ(shown(), "Simple: Usual Rare");

    // Saved in state 2, Expert. Loading has to bring back that state after the toggle has moved on
    // to 0.
    const Reference<IMessage> saved = createMessage();
    getPersistent(front())->save(saved, 0);
    press("Simple");
    EXPECT_EQ(shown(), "Advanced: Usual");
    getPersistent(front())->load(saved);
    EXPECT_EQ(shown(), "Simple: Usual Rare");
    // The states are 0 to 2, so a saved 4 fits none, and the toggle falls back to the first one.
    saved->set("view", packData(4));
    getPersistent(front())->load(saved);
    EXPECT_EQ(shown(), "Advanced: Usual");
}

// Slots without a member of their own

TEST(AliasSlots, AColumnStandsWhereItsAliasDoes) {
    // Kind has no column of its own and gets one where the alias stands, in front of the others.
    CType& type = typeOf(
        {scolumnAlias("Kind") | width(50), sobjectType("Type"), number("Count", 4), kinds() | noColumn});
    EXPECT_EQ(columnNames(type), "Kind|(Type)|(Count)");
    const Reference<IObject> record = recordOf(type, {kind(2), count(1)});
    EXPECT_EQ(cellText(record, "Kind") + " " + cellText(record, "Type"), "two Test");
    EXPECT_TRUE(passes(record, "Kind", "two"));
    EXPECT_TRUE(passes(record, "Type", "Test"));
    // The alias and the type name must add no field, and Kind must not be sent twice.
    EXPECT_TRUE(sendsExactly(record, {kind(2), count(1)}));

    // Records of different types can be compared too: Other sorts before Test, and not the other
    // way round.
    const Reference<IObject> earlier = realized(cmap("Other").path(250, 1)).create();
    EXPECT_TRUE(columnOf(type, "Type").renderer->less(earlier, record));
    EXPECT_FALSE(columnOf(type, "Type").renderer->less(record, earlier));
    // An alias can't serve as the original of another alias. Inside the tuple of a list it is
    // refused as well, even though the type has a slot Kind.
    EXPECT_REFUSED(typeOf({salias("Kind"), salias("Kind")}), "ERROR: no original for alias <Kind>");
    EXPECT_REFUSED(
        typeOf({number("Kind", 4), smulti("List").id(3_messages) | of(stuple() | with({salias("Kind")}))}),
        "slot <Kind> must be a slot of a type");
}

TEST_F(Pages, AnAliasEditsTheMemberOfASlotBehindIt) {
    // The alias comes before its original and on another tab, yet takes over its unit. After Apply
    // the original shows the 5 typed into the alias.
    openForm(serveItem(
        {stab("A"), salias("Count"), sobjectType("Type"), stab("B"), number("Count", 4) | unit("ms")},
        {count(1)}));
    EXPECT_EQ(textOf("Type"), "Settings");
    EXPECT_TRUE(find("ms"));
    enter("Count", "5");
    press("Apply");
    EXPECT_EQ(count.of(stored()), 5u);
    turnToTab(1);
    EXPECT_EQ(textOf("Count"), "5");
}

TEST_F(Pages, AnAliasIsMissingWhereItsOriginalHasNoEditor) {
    CMap& rules =
        serveList({sdynamic(), spassword("Password").id(2_string), salias("Password"), number("Count", 4)},
                  {{name("a"), text("b")}, {name("a"), text("b"), dynamic}});
    // The second row is dynamic, and the password has no editor there. Its alias has to go with
    // it.
    for (const auto& [row, shown] : {std::pair{1, "Name Password Password Count"}, {2, "Name Count"}}) {
        openForm(rules, row);
        EXPECT_EQ(labels(), shown);
        closeAll();
    }
}

TEST_F(Pages, InANewObjectAnUntouchedAliasOrOriginalLeavesWhatWasTypedIntoTheOther) {
    section = &router.add({.path = path});
    // Count can be typed in three places: an alias, the original and an alias on a deck page,
    // which shows because Kind is 0 in a new object.
    CMap& rules =
        serve(cmap("Rules").path(200, 1) |
              with({stab("A"), sstring("Name").id(1_string), salias("Count"), stab("B"), number("Count", 4),
                    stab("C"), kinds(), sdeck() | selectedBy("Kind") | with({spane(0), salias("Count")})}) |
              named("Rule", "Name"));
    // Each round types into one of them only; the two untouched ones must not send their own value
    // over the 5. Each OK adds an object, hence tab + 1.
    for (const unsigned tab : {0, 1, 2}) {
        openNewForm(rules);
        turnToTab(tab);
        enter("Count", "5");
        press("OK");
        EXPECT_EQ(count.of(stored(tab + 1)), 5u) << tab;
    }
}

TEST_F(Pages, InANewObjectAnAliasLeavesWhatWasTypedIntoAPartOfAnotherField) {
    section = &router.add({.path = path});
    CMap& rules =
        serve(cmap("Rules").path(200, 1) |
              with({sstring("Name").id(1_string),
                    stuple("Pair") | with({number("Count", 4), number("Other", 9)}), salias("Count")}) |
              named("Rule", "Name"));
    openNewForm(rules);
    // Pair names the whole tuple, and the 5 lands in its first part, Count. The alias behind it
    // stays untouched and must not overwrite it.
    enter("Pair", "5");
    press("OK");
    EXPECT_EQ(count.of(stored(1)), 5u);
}

TEST_F(Pages, AFixedFontTextIsShownAndNeverChanged) {
    // The line break and the space at the end have to survive showing and storing.
    const string dump = "0000: 45 00\r\n0010: ff ff ";
    openForm(serveItem({number("Count", 4), sfixedFontString("Raw Data").id(2_string)}, {text(dump)}));
    IWindow* area = shownBelow(find("Raw Data:")->getParent()).at(1);
    click(area);
    testdesk::type("typed");
    EXPECT_EQ(area->getText(), dump);
    enter("Count", "1");
    press("OK");
    EXPECT_TRUE(stored().includes(Fields{count(1), text(dump)}));
}

TEST(ConcatSlots, JoinWhatIsThere) {
    // The inner concat joins To and Port first, and the outer one puts From before the result.
    CType& type = realized(
        cmap().path(250, 1) |
        with({sstring("From").id(1_string), sstring("To").id(2_string), sstring("Port").id(8_string)}) |
        named("Rule", concat("From", concat("To", "Port", ":"), "->")));
    // A separator appears only between two parts that are there: From alone gives a without an
    // arrow, and Port alone gives 80 without a colon.
    const std::pair<Fields, const char*> cases[] = {{{name("a"), text("b"), Text{8}("80")}, "a->b:80"},
                                                    {{name("a")}, "a"},
                                                    {{Text{8}("80")}, "80"},
                                                    {{}, ""}};
    for (const auto& [fields, joined] : cases) EXPECT_EQ(recordOf(type, fields)->toString(), joined);
}

TEST(CommunitySlots, KnowTheWellKnownNames) {
    CType& type = typeOf({smultiNumberRange("Communities").id(8_u32s) | of(scommunity())});
    // The array is read in pairs: 65000 and 100 give 65000:100, while 0xFFFFFF03 with 0 is shown
    // by its name.
    EXPECT_EQ(cellText(recordOf(type, {Numbers{8}({65000, 100, 0xFFFFFF03, 0})}), "Communities"),
              "65000:100, local as");
}

} // namespace
} // namespace shapetest
