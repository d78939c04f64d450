/*
 * Checks which buttons and menu entries forms, tables and tabs get from the declared slots, and
 * which requests these send. A test serves slots and rows, opens a window and acts on it with
 * calls such as press, chooseEntry and answer. What went out is read back with askedIDs, whose
 * list grows through the whole test, so later expectations repeat earlier requests; a "-" in it is
 * a request that names no object. A refusal has to be planted with refuseNext before the press it
 * is meant for, and box() then gives the text of the error.
 */
#include "api/container/ifilterpredicate.h"
#include "api/container/irowsource.h"
#include "api/routing/inturn.h"
#include "api/services.h"
#include "tests/gen/slots/shapetest.h"
#include "ui/tablepane/tablepaneevent.h"

namespace shapetest {
namespace {

class Commands : public ShapeTest {
protected:
    static constexpr unsigned reset = 7;

    // The rows get the ids 1, 2 and 3 in this order, but a table shows them by name as 3, 2, 1.
    // Row 3 has no active flag, which the tests of conditions rely on.
    CMap& serveRules(SlotRows rows) {
        return serveList(rows, {{name("c"), active}, {name("b"), active}, {name("a")}},
                         {.commands = {reset}});
    }
};

TEST_F(Commands, AFormNamesItsObjectUnlessThereIsNoneToName) {
    // The bare sdoit() has no command and gets no button.
    CMap& rules =
        serveRules({sdoit("One") | command(reset), sdoit(), sdoit("All") | command(reset) | noObject});
    openForm(rules, 2);
    EXPECT_EQ(buttons(), "OK* Cancel Apply Copy Remove One All");
    press("One");
    press("All");
    EXPECT_EQ(askedIDs(reset), "2 -");
    closeAll();
    openNewForm(rules);
    press("One");
    // The list hasn't grown: a new object has no id yet, so pressing One sends nothing.
    EXPECT_EQ(askedIDs(reset), "2 -");
}

TEST_F(Commands, AnItemSendsToTheDeclaredPathAndTellsARefusal) {
    router.add({.path = {201, 1}, .kind = Section::commandsOnly, .commands = {reset}});
    openForm(serveItem({sdoit("Clear").path(201, 1) | command(reset) | failText("Couldn't clear")}, {}));
    press("Clear");
    ASSERT_EQ(router.getAsked({201, 1}, reset).size(), 1u);
    // An item is the only object at its path, so the request carries no id.
    EXPECT_FALSE(router.getAsked({201, 1}, reset)[0].hasU32(STD_ID));
    router.refuseNext(reset, ERROR_BUSY, "in use");
    press("Clear");
    EXPECT_EQ(box(), "Kestrune Gradek Error|Couldn't clear - in use (12)");
    answer("OK");
}

TEST_F(Commands, ARefusalIsToldWhereverTheCommandStands) {
    CMap& rules =
        serveRules({sdoit("One") | command(reset) | menuEntry, sdoit("All") | command(reset) | noObject});
    const auto expectTold = [this](const char* text) {
        EXPECT_EQ(box(), text);
        answer("OK");
    };
    openTable(rules);
    // The first round runs in the table and the second in the form that the first one opens. As a
    // menuEntry, One is chosen from the menu of row 2 in the table but pressed as a button in the
    // form.
    for (int place = 0; place < 2; ++place) {
        router.refuseNext(reset, ERROR_NOTALLOWED);
        press("All");
        expectTold("Kestrune Gradek Error|All Error - not permitted (9)");
        router.refuseNext(reset, ERROR_NOTALLOWED);
        place ? press("One") : chooseEntry(2, 0);
        expectTold("Kestrune Gradek Error|One Error - not permitted (9)");
        openForm(rules, 1);
    }
}

TEST_F(Commands, OnlyAYesSendsAndOnlyAboutWhatIsStillThere) {
    openForm(serveRules({sdoit("Format") | command(reset) | ::title("Confirm") | question("Sure?")}), 1);
    press("Format");
    EXPECT_EQ(box(), "Confirm|Sure?");
    answer("No");
    EXPECT_EQ(askedIDs(reset), "");
    press("Format");
    answer("Yes");
    EXPECT_EQ(askedIDs(reset), "1");
    press("Format");
    // The object goes while the question is still open, so the Yes that follows must not send
    // anything.
    remove(1);
    answer("Yes");
    EXPECT_EQ(askedIDs(reset), "1");
}

TEST_F(Commands, ATablesButtonsFollowTheSelection) {
    openTable(serveRules({
        sflag("active", 'A').id(5_bool),
        scond("active").on("active", createTruePredicate()),
        sdoit("Any") | command(reset),
        sdoit("One") | command(reset) | oneObject,
        sdoit("Active") | command(reset) | when("active"),
        sdoit("None") | command(reset) | noObject,
    }));
    // Parentheses mark disabled buttons. Any needs at least one row, One exactly one, and Active
    // needs its condition to hold for all selected rows, so adding row 3 disables it. None needs
    // no row.
    EXPECT_EQ(buttons(), "(Any) (One) (Active) None");
    selectRows({1});
    EXPECT_EQ(buttons(), "Any One Active None");
    selectRows({1, 2});
    EXPECT_EQ(buttons(), "Any (One) Active None");
    selectRows({1, 2, 3});
    EXPECT_EQ(buttons(), "Any (One) (Active) None");
    press("Any");
    press("None");
    EXPECT_EQ(askedIDs(reset), "3 2 1 -") << "in the order of the table";

    selectRows({1});
    // The selected row stops being active, so pressing Active adds nothing to the list.
    change(1, {active(false)});
    press("Active");
    EXPECT_EQ(askedIDs(reset), "3 2 1 -");
    router.refuseNext(reset, ERROR_BUSY, "in use");
    press("One");
    EXPECT_EQ(box(), "Kestrune Gradek Error|One Error - in use (12)");
    answer("OK");
}

TEST_F(Commands, RefusalsForManyRowsAreCounted) {
    // No commands are served here, so all five requests fail. The box gives their number, and four
    // answers close all boxes, fewer than one for each row.
    openTable(serveList({sdoit("Reset") | command(reset) | question("Sure?")},
                        {{name("a")}, {name("b")}, {name("c")}, {name("d")}, {name("e")}}));
    selectRows({1, 2, 3, 4, 5});
    press("Reset");
    answer("Yes");
    EXPECT_EQ(box(), "Kestrune Gradek Error|Reset Error - 5 items have failed");
    EXPECT_EQ(answerAllBoxes(), 4);
}

TEST_F(Commands, ARowThatGoesDuringTheQuestionIsSkipped) {
    SDoit& doit = sdoit("Reset") | command(reset) | question("Sure?");
    // Filling the message by hand replaces the id, so the request for row 1 is listed as "-" and
    // is recognised by the row's name, "c".
    doit.fillMessage = [](nv::message& request, IObject* row) { text.set(request, row->toString()); };
    openTable(serveRules({doit}));
    selectRows({1, 2});
    press("Reset");
    remove(2);
    answer("Yes");
    ASSERT_EQ(askedIDs(reset), "-");
    EXPECT_EQ(text.of(asked(reset)[0]), "c");
}

// The router may have given the row's id to another object by then.
TEST_F(Commands, ARowThatGoesBeforeTheCommandsTurnGetsNone) {
    openTable(serveRules({sdoit("One") | command(reset)}));
    // This turn stands in front of the command and keeps it waiting, so the row can go between the
    // press and the request. Ending the turn lets the command run.
    const Reference<Turn> earlier = new Turn(Deed::save, [](Turn*) {});
    selectRows({1});
    press("One");
    remove(1);
    earlier->end(true);
    talk();
    EXPECT_EQ(askedIDs(reset), "");
    EXPECT_EQ(box(), "Kestrune Gradek Error|One Error - object doesn't exist (4)");
    answer("OK");
}

TEST_F(Commands, ARowThatAFilterHidesBeforeTheCommandsTurnGetsIt) {
    struct Nothing : IRouterPredicate {
        bool test(const void*) override { return false; }
        nv::message message() override { return {}; }
    };
    openTable(serveRules({sdoit("One") | command(reset)}));
    const Reference<Nothing> filter = new Nothing;
    table()->getSource()->setFilters({filter.get()}); // which this router doesn't know
    talk();
    const Reference<Turn> earlier = new Turn(Deed::save, [](Turn*) {});
    selectRows({1});
    press("One");
    // The change makes the table test the row against the filter, which hides it. The object still
    // exists, so unlike a removed one it gets its command.
    change(1, {active(false)});
    EXPECT_EQ(rows(), "3 2");
    earlier->end(true);
    talk();
    EXPECT_EQ(askedIDs(reset), "1");
}

TEST_F(Commands, AMenuEntryServesAllSelectedRowsAndOnlyBoardsThatHaveIt) {
    openTable(serveRules({
        scond("switch").on(createBoardPredicate("no such board")) | omitUnless,
        sdoit("Missing") | command(8) | menuEntry | when("switch"),
        sdoit("Missing Button") | command(8) | when("switch"),
        sdoit("Blink") | command(reset) | menuEntry,
    }));
    EXPECT_EQ(buttons(), "");
    selectRows({1, 3});
    // Missing is left out because its condition fails, so Blink is entry 0. It is chosen on row 3
    // but serves row 1 too, as both are selected.
    chooseEntry(3, 0);
    EXPECT_EQ(askedIDs(reset), "3 1");
}

TEST_F(Commands, EachTabsButtonFollowsItsOwnRows) {
    router.add({.path = {200, 1}, .commands = {reset}}, {{name("a")}});
    router.add({.path = {200, 2}}, {{name("b")}});
    const auto tab = [](const char* tabName, unsigned at) -> CMap& {
        return cmap(tabName).path(200, at) | with({sstring("Name").id(1_string) | width(80)});
    };
    CService service("Tabs", "Tabs With Commands", 1);
    service.add(tab("First", 1) | with({sdoit("Reset") | command(reset)})).add(tab("Second", 2));
    openWindow(launch(service.service()), nullptr);
    talk();
    selectRows({1});
    press("Reset");
    EXPECT_EQ(askedIDs(reset), "1");
}

TEST_F(Commands, ArgumentsGetAWindowOfTheirOwn) {
    CMap& rules = serveRules({
        sdoit("Import...") | command(reset) | typeName("Import") | resetOnOpen |
            with({sstring("Passphrase").id(2_string)}),
        sdoit("Spread") | command(reset) | oneObject | question("Sure?") | with({snumber("Count").id(4_u32)}),
    });
    openTable(rules);
    press("Import...");
    EXPECT_EQ(title(), "Import...");
    enter("Passphrase", "secret");
    press("Import");
    ASSERT_EQ(askedIDs(reset), "-");
    EXPECT_EQ(text.of(asked(reset)[0]), "secret");
    press("Import...");
    // resetOnOpen empties the field; without it the passphrase typed before could still stand
    // there.
    EXPECT_EQ(textOf("Passphrase"), "");
    closeAll();

    openForm(rules, 1);
    EXPECT_EQ(buttons(), "OK* Cancel Apply Copy Remove Spread");
    // The first press opens the window for the arguments, the second presses the button in it. The
    // question comes only after that.
    press("Spread");
    enter("Count", "3");
    press("Spread");
    answer("Yes");
    EXPECT_EQ(count.of(asked(reset).back()), 3u);
}

TEST_F(Commands, AMenusOwnCodeGetsItsButtonsAndItsTable) {
    // These are static because the handlers capture nothing and couldn't reach locals. The count
    // is set to zero below, since a static keeps its value if the test is repeated.
    static int formClicks;
    static ITablePane *hooked, *clicked;
    formClicks = 0;
    const auto onTable = [](void* event) {
        // A void pointer can only be cast back statically, so it goes to IEvent first. The dynamic
        // cast to a reference throws if the event is of another kind.
        clicked = dynamic_cast<TablePaneEvent&>(*static_cast<IEvent*>(event)).getTablePane();
    };
    CMap& rules = serveRules({sbutton(), sbutton("In Form", [](void*) { ++formClicks; }),
                              sbutton("In Table", onTable) | inTable,
                              scustom([](ITablePane* pane) { hooked = pane; }), scustom(nullptr)});
    ITablePane* pane = openTable(rules);
    EXPECT_EQ(hooked->getTable(), pane->getTable());
    EXPECT_EQ(buttons(), "In Table");
    press("In Table");
    EXPECT_EQ(clicked, pane);
    openForm(rules, 1);
    EXPECT_EQ(buttons(), "OK* Cancel Apply Copy Remove In Form");
    press("In Form");
    EXPECT_EQ(formClicks, 1);
}

} // namespace
} // namespace shapetest
