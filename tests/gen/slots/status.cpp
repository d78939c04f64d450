/*
 * Tests slots that show live values from the router beside an object's own fields: areas in a
 * form, status bars, and the choice above a table. Values come either by asking for one object
 * while its form is open, or from a second map that lists them all and is matched by id. Each test
 * adds its sections to the router before it opens a window, and wait() lets the polling periods
 * pass, so the expected counts depend on the times given.
 */
#include "api/owners/iobjectholder.h"
#include "api/services.h"
#include "tests/gen/slots/shapetest.h"
#include "wtk/edit/icombobox.h"
#include "wtk/winmgr/provider.h"

namespace shapetest {
namespace {

class Status : public ShapeTest {
protected:
    // Has to be the same in the section's plan and in the slot's cmd(), or the map would ask for a
    // list that the section doesn't know.
    static constexpr unsigned listAll = 9;
    const Path far{201, 1};

    // Each answer counts one more, and tells whom it is about.
    SectionPlan::Command poll() {
        return {CMD_POLL, [this](DemoRouter&, Section&, const Request& request) {
                    // The 0 stands for a request that names no object, as that of an item does.
                    return Answer{.fields =
                                      Fields{count(++polls), kind(request.id() == noID ? 0 : request.id())}};
                }};
    }
    static SlotList& counters() {
        return slotList() | with({snumber("Polls").id(4_u32) | readOnly | width(50),
                                  snumber("About").id(3_u32) | readOnly});
    }

    unsigned polls = 0;
};

TEST_F(Status, AnAreaIsPolledWhileItsFormIsOpen) {
    CMap& rules = serveList({sstatus() | with({counters()}), sstring("Text").id(2_string)},
                            {{name("a")}, {name("b"), text("own")}}, {.commands = {poll()}});
    EXPECT_EQ(columnNames(rules), "Name|(Text)");
    // Each opening polls twice, at once and again within the second. The 3 seconds after closing
    // add nothing, so the second form ends at 4.
    for (const char* expected : {"2", "4"}) {
        openForm(rules, 2);
        wait(1000);
        EXPECT_EQ(textOf("Polls") + " " + textOf("About") + " " + textOf("Text"),
                  expected + std::string(" 2 own"));
        closeAll();
        wait(3000);
    }
    EXPECT_EQ(polls, 4u);
    EXPECT_TRUE(sendsExactly(rules.findObject(2), {name("b"), text("own")}));

    // A new object has no id to ask about, so the count stays. Apply adds it as the third object,
    // and the open form begins to poll for 3.
    openNewForm(rules);
    wait(1000);
    EXPECT_EQ(polls, 4u);
    press("Apply");
    wait(1000);
    EXPECT_EQ(textOf("About"), "3");
}

TEST_F(Status, AnItemsAreaHasAPathOfItsOwn) {
    router.add({.path = far, .kind = Section::commandsOnly, .commands = {poll()}});
    openForm(serveItem({sstatus().path(201, 1) | with({counters()})}, {}));
    EXPECT_EQ(textOf("Polls") + " " + textOf("About"), "1 0");
    EXPECT_FALSE(hasProvider(getObjectHolder(::path(201, 1))->getObjectType()));
}

TEST_F(Status, AMapOfThemFeedsColumnsFormsAndConditions) {
    // Listed in reverse, so that only a match by id gives rule 2 its 20.
    Section& all =
        router.add({.path = far, .listCommand = listAll}, {{id(2), count(20)}, {id(1), count(10)}});
    CMap& rules = serveList({sstatus("status").path(201, 1).cmd(CMD_POLL, listAll) | with({counters()}),
                             scond("busy").on("status", "Polls", createEqualPredicate(21))},
                            {{name("a")}, {name("b")}});
    EXPECT_EQ(columnNames(rules), "Name|Polls|(About)");
    openTable(rules);
    IObject* rule = openForm(rules, 2);
    EXPECT_EQ(textOf("Polls"), "20");
    // The condition waits for 21. It fails with the 20 listed first and holds once the refreshed
    // list has brought the new count.
    EXPECT_FALSE(rules.condition("busy")->holds(rule));
    router.set(all, 2, {count(21)});
    wait(2000);
    EXPECT_EQ(textOf("Polls"), "21");
    EXPECT_TRUE(rules.condition("busy")->holds(rule));
    closeAll();
    // The list feeds the form as well, so no object is polled singly.
    EXPECT_EQ(router.getAsked(far, CMD_POLL).size(), 0u);
    EXPECT_EQ(getObjectMap(::path(201, 1))->find(2)->getID(), 2u) << "the form has left the map's row alone";

    openNewForm(rules);
    // No row of the map belongs to a new object, and the field shows 0.
    EXPECT_EQ(textOf("Polls"), "0");
}

TEST_F(Status, WithoutAPeriodEachIsFetchedOnceAndThePathStaysWithItsOwnTypes) {
    CItem& settings = citem("Settings").path(200, 1);
    CMap& rules = serveList({sstatus().cmd(CMD_POLL, listAll) | refresh(0) | with({counters()}),
                             sstatusBar().path(200, 1) | with({snumber().id(4_u32)})},
                            {{name("a"), count(7)}});
    serve(settings);
    openTable(rules);
    openForm(rules, 1);
    wait(5000);
    EXPECT_EQ(textOf("Polls"), "7");
    // One request for object 1 in five seconds, though the table and the form both show it.
    // Nothing follows the comma because CMD_POLL was not asked.
    EXPECT_EQ(askedIDs(CMD_GETOBJ) + "," + askedIDs(CMD_POLL), "1,");
    // The status slots use the same path as the rules and the settings. They must not take the
    // place of the map and the holder that are looked up there.
    EXPECT_EQ(getObjectMap(endedPath()), rules.getMap());
    EXPECT_EQ(getObjectHolder(endedPath()), settings.getHolder());
}

TEST_F(Status, AMapMayStartWithTheServices) {
    router.add({.path = far, .listCommand = listAll});
    serveList({sstatus().path(201, 1).cmd(CMD_POLL, listAll) | startWithServices | with({counters()})}, {});
    getServiceManager()->startServices();
    talk();
    // No window is open, so the request stems from the start of the services.
    EXPECT_EQ(router.getAsked(far, CMD_GETPOLICIES).size(), 1u);
}

TEST_F(Status, ABarShowsTheObjectsValuesWithLabelsAndUnits) {
    CMap& rules = serveList(
        {
            sstatusBar() | with({snumber("Delay").id(4_u32) | unit("ms") | width(40),
                                 snumber().id(3_u32) | unit("%"), snumber("Hops").id(8_u32) | optional}),
            sstatusBar() | noLabels | with({senum("Link").id(9_u32) | values({"no link", "link ok"})}),
        },
        {{name("a"), count(12), kind(50)}});
    EXPECT_EQ(columnNames(rules), "Name|Delay|(Hops)|(Link)");
    IObject* rule = openForm(rules, 1);
    EXPECT_EQ(labels(), "Name");
    // "Hops" is optional and absent, which leaves an empty part between two bars. The absent
    // number of "Link" counts as 0 and shows "no link".
    EXPECT_EQ(status(), "Delay: 12 ms|50%||no link");
    change(1, {Number{8}(3), Number{9}(1)});
    EXPECT_EQ(status(), "Delay: 12 ms|50%|Hops: 3|link ok");
    EXPECT_TRUE(sendsExactly(rule, {name("a")}));
}

TEST_F(Status, ABarLeavesOutWhatHasNoText) {
    // The alias has no text here and must leave neither an empty part nor a separator.
    openForm(serveItem({sstatusBar() | with({snumber("Delay").id(4_u32), salias("Delay")})}, {count(12)}));
    EXPECT_EQ(status(), "Delay: 12");
}

TEST_F(Status, ABarShowsNoSecret) {
    openForm(serveItem(
        {sstatusBar() | with({ssecret("Key").id(1_string),
                              stuple("Login") | with({sstring().id(2_string), ssecret().id(1_string)})})},
        {name("hush"), text("ann")}));
    // Five stars stand for the four letters of "hush", so the mask doesn't give away the length.
    EXPECT_EQ(status(), "Key: *****|Login: ann/*****");
}

TEST_F(Status, ACommandsWindowHasNoBar) {
    openForm(serve(cdoit("Run").path(200, 1) | command(7) |
                   with({sstring("Name").id(1_string), sstatusBar() | with({snumber("Delay").id(4_u32)})})));
    EXPECT_EQ(labels(), "Name");
}

TEST_F(Status, ABarWithAPathBelongsToTheTable) {
    Section& totals =
        router.add({.path = far, .kind = Section::item, .getCommand = 3}, {{count(5), kind(7)}});
    CMap& rules =
        serveList({sstatusBar().path(201, 1).refresh(2000).track(3) |
                   with({snumber("Max").id(4_u32) | unit("B"), snumber().id(3_u32) | unit(" queued")})},
                  {{name("a")}});
    openTable(rules);
    EXPECT_EQ(status(), "1 item|Max: 5B|7 queued");
    router.set(totals, itemID, {count(6)});
    wait(2000);
    EXPECT_EQ(status(), "1 item|Max: 6B|7 queued");
    EXPECT_FALSE(hasProvider(getObjectHolder(::path(201, 1))->getObjectType()));
    openForm(rules, 1);
    EXPECT_EQ(status(), "");
}

// The choice above a table

TEST_F(Status, CategoriesNarrowTheRowsAndNameANewOne) {
    openTable(serveList(
        {sstring("Chain").id(2_string), sdynamic(), scond("dyn").on("dynamic", createTruePredicate()),
         sfilter("Chain", {"input", "in"}).on("dyn", "dynamic")},
        {{name("a"), text("input")}, {name("b"), text("in"), dynamic}, {name("c"), text("Input")}}));
    IWindow* list = front();
    const auto narrowTo = [&](const string& category) {
        IComboBox* choice = shownOf<IComboBox>().at(0);
        click(choice);
        testdesk::stroke(VK_HOME);
        // Ends after five steps, so that a missing category leads to a failed expectation and not
        // to an endless loop.
        for (int i = 0; i < 5 && !(choice->getText() == category); ++i) testdesk::stroke(VK_DOWN);
        testdesk::stroke(VK_RETURN);
        EXPECT_EQ(choice->getText(), category);
    };
    EXPECT_EQ(rows(), "1 2 3");
    const struct {
        const char *category, *rows, *newChain;
    } cases[] = {{"dynamic", "2", ""}, {"input", "1", "input"}, {"in", "2", "in"}, {"all", "1 2 3", ""}};
    for (const auto& [category, shown, newChain] : cases) {
        narrowTo(category);
        EXPECT_EQ(rows(), shown);
        // The table needs the focus, or the letter would go to the choice instead of opening a new
        // object.
        table()->requestFocus();
        testdesk::stroke('A');
        talk();
        EXPECT_EQ(textOf("Chain"), newChain);
        press("Cancel");
        bringToFront(list);
    }
    EXPECT_REFUSED(typeOf({sfilter("Chain", nullptr)}), "no slot <Chain> found for sfilter");
}

} // namespace
} // namespace shapetest
