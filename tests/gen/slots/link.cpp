/*
 * Follows menu entries from a served record to a menu, form, query, command, terminal or settings
 * item, and checks which values arrive there. A test usually registers a section at the path far,
 * serves the target type in a menu, then serves hosts whose entries point to it and opens them as
 * a form or a table. Choosing an entry converts source slots into target slots, and the outcome is
 * read from the front window, the target's object or the requests that the router has recorded.
 * Requests pile up during a test, so expected counts are totals.
 */
#include "api/services.h"
#include "tests/gen/slots/shapetest.h"

namespace shapetest {
namespace {

TEST(LinkConverters, CarryOneValue) {
    CType& type = typeOf({sstring("Name").id(1_string), snumber("Count").id(4_u32),
                          sipAddress("Address").id(7_be32), smultiNumber("List").id(8_u32s) | of(snumber()),
                          snumberRange("Range").id(9_u32, 10_u32), snetwork("Network").id(11_be32, 12_be32)});
    // conv_id_str gets no source slot in its case below, so the type has to say which slot holds
    // the name.
    type.nameSlot = type.slot("Name");
    constexpr Numbers list{8};
    // The default converter goes by text: "12" becomes the number 12, while "twelve" is no number
    // and leaves the target's 99. Without a source slot it hands on the object's ID, here 1. The
    // vector converters take the first element or the first two and put 0 for what the list lacks,
    // so {4, 5, 6} gives 4-5 and {4} gives 4-0.
    const struct {
        LinkConverter convert;
        const char *from, *to;
        Fields source;
        const char* result;
    } cases[] = {
        {conv_default, "Address", "Name", {address("10.0.0.1")}, "10.0.0.1"},
        {conv_default, "Name", "Count", {name("12")}, "12"},
        {conv_default, "Name", "Count", {name("twelve")}, "99"},
        {conv_default, nullptr, "Count", {}, "1"},
        {conv_u32_u32, "Address", "Count", {address("5.0.0.0")}, "5"},
        {conv_u32_network, "Address", "Network", {address("10.0.0.1")}, "10.0.0.1"},
        {conv_u32_network, "Address", "Network", {}, "0.0.0.0/0"},
        {conv_id_str, nullptr, "Name", {name("a.backup")}, "a.backup"},
        {conv_u32vector_u32, "List", "Count", {list({4, 5})}, "4"},
        {conv_u32vector_u32, "List", "Count", {}, "0"},
        {conv_u32vector_u32pair, "List", "Range", {list({4, 5, 6})}, "4-5"},
        {conv_u32vector_u32pair, "List", "Range", {list({4})}, "4-0"},
    };
    for (const auto& [convert, from, to, source, result] : cases) {
        const Reference<IObject> target =
            recordOf(type, {count(99), Address{11}("9.9.9.9"), Address{12}("255.0.0.0")});
        convert(from ? type.slot(from) : nullptr, recordOf(type, source), type.slot(to), target);
        EXPECT_EQ(slotText(target, to), result);
    }
    const Reference<IObject> record = recordOf(type, {});
    EXPECT_REFUSED(conv_u32_u32(type.slot("Count"), record, type.slot("Name"), record),
                   "doesn't fit the slot <Name>");
}

// Hosts, and a menu of this test's name to which their links lead.
class Links : public ShapeTest {
protected:
    static constexpr unsigned run = 7;
    // The target types write these numbers out again as path(201, 1). Both must change together,
    // or their requests miss the section that the router serves.
    const Path far{201, 1};
    // GoogleTest already knows the current test while the fixture is built, so its name can be
    // read here. serveMenu() and entry() share it, which is how an entry finds its menu.
    const char* const menu = testing::UnitTest::GetInstance()->current_test_info()->name();

    // Tests lean on the gaps in these rows. Row 1 has no Kind, which counts as 0 and passes
    // "plain"; row 2 fails it with Kind 2; row 3 has no address, so a link has nothing valid for a
    // nonZero target.
    CMap& serveHosts(SlotRows rows) {
        SlotList& all = slotList() |
                        with({sipAddress("Address").id(7_be32) | optional, snumber("Kind").id(3_u32),
                              scond("plain").on("Kind", createEqualPredicate(0))}) |
                        with(rows);
        return serveList(
            {all},
            {{name("a"), address("10.0.0.1")}, {name("b"), address("10.0.0.2"), kind(2)}, {name("c")}});
    }
    IService* serveMenu(CType& type) { return launch(CService("Far", menu, menu, 1).add(type).service()); }
    SContextMenu& entry(const char* type = "Target") { return scontextMenu("Go").open("Far", menu, type); }

    static SlotList& target() {
        return slotList() |
               with({sipAddress("To").id(7_be32) | nonZero, sstring("Text").id(2_string) | def("usual")});
    }
    // Adds the section to the router as well as building the command, so a test calls it once and
    // adds no section itself.
    CDoit& farCommand() {
        router.add({.path = far, .kind = Section::commandsOnly, .commands = {run}});
        return cdoit("Target").path(201, 1) | command(run) | with({target()});
    }
    vector<nv::message> ran() { return router.getAsked(far, run); }
    unsigned countWindows() {
        unsigned windows = 0;
        // Walks the direct children of the desktop from the top of the stacking order down without
        // asking whether they are visible, so a covered window counts too.
        for (HWND top = GetTopWindow(host->desktop->getHandle()); top; top = GetWindow(top, GW_HWNDNEXT))
            ++windows;
        return windows;
    }
};

TEST_F(Links, OpenAMenuOrATypeOnceAndNothingThatIsMissing) {
    router.add({.path = far});
    serveMenu(cmap("Target").path(201, 1) | windowTitle("Own Window"));
    // Two entries lead nowhere: the menu has no type "?", and "No Menu" opens nothing. The form
    // has to survive both, even the second with its closeSource.
    openForm(serveHosts({scontextMenu("Menu").open("Far", menu), entry(),
                         scontextMenu("No Type").open("Far", menu, "?"),
                         scontextMenu("No Menu") | closeSource, scontextMenu("Unseen") | noButton}),
             1);
    IWindow* form = front();
    EXPECT_EQ(buttons(), "OK* Cancel Apply Copy Remove Menu Go No Type No Menu");
    const std::pair<const char*, std::string> steps[] = {{"Menu", menu},
                                                         {"Go", "Own Window"},
                                                         {"Go", "Own Window"},
                                                         {"No Type", "Rule <a>"},
                                                         {"No Menu", "Rule <a>"}};
    for (const auto& [button, opened] : steps) {
        bringToFront(form);
        press(button);
        EXPECT_EQ(title(), opened);
    }
    EXPECT_EQ(countWindows(), 3u);
}

TEST_F(Links, AddARowForEachSelectedOneOrOpenItUnsaved) {
    Section& added = router.add({.path = far});
    serveMenu(cmap("Target").path(201, 1) | with({target()}) | named("Entry", "Text"));
    openTable(serveHosts({entry().link("Address", "To").link(nullptr, "Text", conv_id_str),
                          entry().link("Address", "To") | opensOnly}));
    selectRows({1, 2});
    // The second number counts the menu's entries from 0. Both selected rows are added, although
    // the menu is opened on row 1.
    chooseEntry(1, 0);
    ASSERT_EQ(added.size(), 2u);
    EXPECT_TRUE(added.get(2).fields.includes(Fields{address("10.0.0.2"), text("b")}));
    EXPECT_EQ(title(), "Rules");

    selectRows({1});
    chooseEntry(1, 1);
    EXPECT_EQ(title(), "New Entry");
    EXPECT_EQ(textOf("To"), "10.0.0.1");
    EXPECT_EQ(added.size(), 2u);
}

TEST_F(Links, ANewObjectKeepsTheNameThatTheLinkGaveIt) {
    router.add({.path = far});
    // The type has its own word "entry" for the name of a new object; it must give way to the "a"
    // that the link writes into the same slot.
    serveMenu(cmap("Target").path(201, 1) | with({target()}) | named("Entry", "Text", "entry"));
    openForm(serveHosts({entry().link(nullptr, "Text", conv_id_str) | opensOnly}), 1);
    press("Go");
    EXPECT_EQ(title(), "New Entry");
    EXPECT_EQ(textOf("Text"), "a");
}

// In the first round the client hasn't fetched the target's access, so it sends five additions and
// the router refuses them. After the fetch it refuses by itself, and the total stays at 5 instead
// of rising to 10. The boxes are the same either way.
TEST_F(Links, RefusalsForManyRowsAreCountedWhoeverRefuses) {
    router.add({.path = far, .access = Section::readOnly});
    CMap& targets = cmap("Target").path(201, 1) | with({target()}) | named("Entry", "Text");
    serveMenu(targets);
    openTable(serveList({entry().link("Name", "Text")},
                        {{name("a")}, {name("b")}, {name("c")}, {name("d")}, {name("e")}}));
    for (const bool knowsPolicies : {false, true}) {
        if (knowsPolicies) fetch(targets);
        selectRows({1, 2, 3, 4, 5});
        chooseEntry(1, 0);
        EXPECT_EQ(box(), "Kestrune Gradek Error|Go - 5 items have failed");
        EXPECT_EQ(answerAllBoxes(), 4);
        EXPECT_EQ(router.getAsked(far, CMD_ADDOBJ).size(), 5u) << "the second time the client refuses";
    }
}

// Kind serves as the ID of the target object. Row 2 has Kind 2 and finds object 2; row 1 has none
// and finds nothing, so its table stays open. The link that succeeds closes the table, which
// leaves one window.
TEST_F(Links, AKeyFindsTheObjectThatIsThere) {
    router.add({.path = far}, {{id(2), text("found"), address("10.0.0.9")}});
    CMap& targets = cmap("Target").path(201, 1) | with({target()}) | named("Entry", "Text");
    serveMenu(targets);
    fetch(targets);
    openTable(serveHosts({entry() | keySlot("Kind") | opensOnly | tableButton | closeSource}));
    selectRows({1});
    press("Go");
    EXPECT_EQ(title(), "Rules");
    selectRows({2});
    press("Go");
    EXPECT_EQ(title(), "Entry <found>");
    EXPECT_EQ(countWindows(), 1u);
}

TEST_F(Links, AQueryStartsInItsOneWindowUnlessItRefusesTheValue) {
    router.tools.push_back({far, CMD_START, CMD_POLL, CMD_CANCEL, [](auto&, unsigned, auto&) {}});
    router.add({.path = far});
    IService* ping = serveMenu(cquery("Target").path(201, 1) | with({target()}));
    openTable(serveHosts({entry().link("Address", "To")}));
    IWindow* hosts = front();
    const auto started = [&] { return router.getAsked(far, CMD_START); };

    // Row 3 has no address and To refuses zero, so the window opens without starting. What is
    // typed into it must give way to "usual" when the next link arrives.
    chooseEntry(3, 0);
    EXPECT_EQ(title(), "Target");
    EXPECT_EQ(started().size(), 0u);
    enter("Text", "typed");

    for (const unsigned row : {1, 2}) {
        bringToFront(hosts);
        chooseEntry(row, 0);
        EXPECT_EQ(title(), "Target (Running)");
        EXPECT_EQ(textOf("To") + " " + textOf("Text"), "10.0.0." + std::to_string(row) + " usual");
        ASSERT_EQ(started().size(), row);
        EXPECT_EQ(address.of(started().back()), address.of(stored(row)));
    }
    openWindow(ping, nullptr);
    EXPECT_EQ(countWindows(), 2u);
}

TEST_F(Links, AnActionShowsThatItRuns) {
    router.tools.push_back({far, CMD_START, CMD_POLL, CMD_CANCEL, [](auto&, unsigned, auto&) {}});
    serveMenu(caction("Target").path(201, 1) | with({snumber("Host").id(4_u32)}));
    openForm(serveHosts({entry().link(nullptr, "Host")}), 2);
    press("Go");
    EXPECT_EQ(title(), "Target (Running)");
    EXPECT_EQ(count.of(router.getAsked(far, CMD_START).back()), 2u);
}

TEST_F(Links, ACommandNeedsOneRowThatPassesAndAYes) {
    serveMenu(farCommand() | question("Sure?"));
    openTable(serveHosts({entry().link("Address", "To") | tableButton | when("plain")}));
    // Row 2 fails "plain". Rows 1 and 3 both pass, but the command takes one row at a time, so the
    // button stays grey and the menu entry does nothing either.
    for (const auto& rows : {std::initializer_list<unsigned>{2}, {1, 3}}) {
        selectRows(rows);
        EXPECT_EQ(buttons(), "(Go)");
        chooseEntry(*rows.begin(), 0);
        EXPECT_EQ(box(), "");
    }
    selectRows({1});
    press("Go");
    EXPECT_EQ(box(), "Target|Sure?");
    answer("No");
    EXPECT_EQ(ran().size(), 0u);
    press("Go");
    answer("Yes");
    ASSERT_EQ(ran().size(), 1u);
    EXPECT_EQ(address.of(ran()[0]), Ip("10.0.0.1"));
    EXPECT_EQ(title(), "Rules");
}

// Values typed into the command's own window and then declined must not reach a later run. Go
// brings no values, so address 0 and "usual" are sent; Fill brings only Text, and after its run
// the object holds "usual" again.
TEST_F(Links, ACommandThatRunsUnseenStartsAndEndsWithItsDefaults) {
    CDoit& doit = farCommand() | question("Sure?");
    IService* service = serveMenu(doit);
    openWindow(service, nullptr);
    enter("To", "10.0.0.9");
    enter("Text", "declined");
    press("Target");
    answer("No");

    openForm(serveHosts({entry(), scontextMenu("Fill").open("Far", menu, "Target").link("Name", "Text")}), 1);
    press("Go");
    answer("Yes");
    EXPECT_TRUE(ran().back().includes(Fields{address(0u), text("usual")}));
    press("Fill");
    answer("Yes");
    EXPECT_EQ(text.of(ran().back()), "a");
    EXPECT_EQ(slotText(doit.getObject(false), "Text"), "usual");
}

TEST_F(Links, EachRowGetsItsTerminal) {
    serveMenu(cterminal("Target") | with({target()}));
    openTable(serveHosts({entry().link("Address", "To")}));
    selectRows({1, 2});
    chooseEntry(1, 0);
    ASSERT_EQ(terminals.size(), 2u);
    EXPECT_EQ(address.of(terminals[1]), Ip("10.0.0.2"));
}

// User is hidden, so nobody could see that an open form now speaks of another record. The second
// link therefore leaves one item window with an empty Password: "first", typed for record 1, is
// never sent for record 2.
TEST_F(Links, AnItemIsNeverTurnedToAnotherObjectUnseenAndForgetsWhatWasTyped) {
    router.add({.path = far, .kind = Section::commandsOnly, .commands = {run}});
    CItem& item = citem("Target").path(201, 1) | setCommand(run) |
                  with({snumber("User").id(4_u32) | hidden, spassword("Password").id(2_string)});
    serveMenu(item);
    openTable(serveHosts({entry().link(nullptr, "User")}));
    IWindow* hosts = front();
    chooseEntry(1, 0);
    enter("Password", "first");
    bringToFront(hosts);
    chooseEntry(2, 0);
    EXPECT_EQ(countWindows(), 2u);
    EXPECT_EQ(textOf("Password"), "");
    enter("Password", "second");
    press("OK");
    ASSERT_EQ(ran().size(), 1u);
    EXPECT_TRUE(ran()[0].includes(Fields{count(2), text("second")}));
    EXPECT_EQ(item.slot("Password")->toString(item.getObject(false)), "");
    EXPECT_TRUE(sendsExactly(item.getObject(false), count(0)));
}

TEST_F(Links, AnItemTakesTheValuesAsEditsOfItsForm) {
    Section& settings =
        router.add({.path = far, .kind = Section::item}, {{address("10.9.9.9"), text("kept")}});
    CItem& item = citem("Target").path(201, 1) | with({target(), snumber("User").id(4_u32) | hidden});
    serveMenu(item);
    openTable(serveHosts({entry().link("Address", "To").link(nullptr, "User")}));
    IWindow* hosts = front();
    // Reads the router's copy anew on each call, so it tells what was saved, not what the form
    // holds.
    const auto held = [&] { return settings.get(itemID).fields; };
    const auto saves = [&] { return router.getAsked(far, CMD_SET).size(); };

    chooseEntry(1, 0);
    EXPECT_EQ(textOf("To") + " " + textOf("Text"), "10.0.0.1 kept");
    press("Cancel");
    EXPECT_EQ(slotText(item.getObject(false), "To"), "10.9.9.9");
    EXPECT_EQ(saves(), 0u);

    bringToFront(hosts);
    chooseEntry(2, 0);
    press("Apply");
    EXPECT_EQ(saves(), 1u);
    EXPECT_TRUE(held().includes(Fields{address("10.0.0.2"), text("kept"), count(2)}))
        << address.of(held()) << " " << text.of(held()).c_str() << " " << count.of(held());
}

TEST_F(Links, AnItemThatOnlyTakesACommandIsSentAsTheLinkFillsIt) {
    router.add({.path = far, .kind = Section::commandsOnly, .commands = {run}});
    // Text shows only when User is 2, so the link's value for a hidden slot decides what the form
    // has. Row 1 gets an empty form, and its OK must still send the command.
    serveMenu(citem("Target").path(201, 1) | setCommand(run) |
              with({snumber("User").id(4_u32) | hidden, sstring("Text").id(2_string) | when("second"),
                    scond("second").on("User", createEqualPredicate(2)) | hideViews}));
    openTable(serveHosts({entry().link(nullptr, "User")}));
    IWindow* hosts = front();
    for (const unsigned row : {1, 2}) {
        bringToFront(hosts);
        chooseEntry(row, 0);
        EXPECT_EQ(labels(), row == 2 ? "Text" : "");
        press("OK");
        ASSERT_EQ(ran().size(), row);
        EXPECT_EQ(count.of(ran().back()), row);
    }
}

TEST_F(Links, TakeWhatIsEditedOnlyWhenItIsRight) {
    serveMenu(farCommand());
    // linkEdited() reads the field of the open form, link() the stored object. That is why the
    // typed address is sent while the name goes out as "a", not as "not saved".
    CMap& hosts = serveHosts({entry().linkEdited("Address", "To").link("Name", "Text") | closeSource});
    openForm(hosts, 1);
    enter("Name", "not saved");
    enter("Address", "10.0.0.300");
    press("Go");
    EXPECT_TRUE(box().starts_with("Wrong Address|")) << box();
    answer("OK");
    EXPECT_EQ(ran().size(), 0u);
    enter("Address", "10.0.0.30");
    press("Go");
    EXPECT_TRUE(ran().back().includes(Fields{address("10.0.0.30"), text("a")}));
    EXPECT_FALSE(isOpen());

    openTable(hosts);
    chooseEntry(2, 0);
    EXPECT_EQ(address.of(ran().back()), Ip("10.0.0.2"));
}

TEST_F(Links, TakeTheStoredValueOfAFieldThatTheFormLacks) {
    serveMenu(farCommand());
    // Count is 0, so "counted" fails and omitUnless leaves Address out of the form. With no field
    // to read, linkEdited() falls back on the object's 10.0.0.7.
    openForm(serveList({snumber("Count").id(4_u32), sipAddress("Address").id(7_be32) | when("counted"),
                        scond("counted").on("Count", createEqualPredicate(1)) | omitUnless,
                        entry().linkEdited("Address", "To")},
                       {{name("a"), address("10.0.0.7")}}),
             1);
    ASSERT_EQ(labels(), "Name Count");
    press("Go");
    ASSERT_EQ(ran().size(), 1u);
    EXPECT_EQ(address.of(ran()[0]), Ip("10.0.0.7"));
}

TEST_F(Links, AnEditThatWasTakenStaysInTheFormAndOutOfTheObject) {
    serveMenu(farCommand());
    IObject* host = openForm(serveHosts({entry().linkEdited("Name", "Text")}), 1);
    enter("Name", "typed");
    press("Go");
    EXPECT_EQ(text.of(ran().back()), "typed");
    EXPECT_EQ(slotText(host, "Name"), "a") << "Cancel would leave it for the next save";
    // A change of another field must not take the typed name out of the form, or the OK below
    // would save "a".
    change(1, {kind(1)});
    EXPECT_EQ(textOf("Name"), "typed");
    press("OK");
    EXPECT_EQ(name.of(stored(1)), "typed");
}

TEST_F(Links, ButtonsOfWindowAndToolbarFollowTheirConditions) {
    serveMenu(farCommand());
    const auto button = [&](const char* label) -> SContextMenu& {
        return scontextMenu(label).open("Far", menu, "Target").linkEdited("Name", "Text");
    };
    // A failed condition greys a button, as "on" does for Grey and Side; with hideViews it removes
    // the button, as "shown" does for Gone and Hidden. Toolbars and the window's own buttons
    // behave alike.
    openForm(serveHosts({
                 senum("Mode").id(4_u32) | values({"off", "on"}),
                 scond("on").on("Mode", createEqualPredicate(1)),
                 scond("shown").on("Mode", createEqualPredicate(1)) | hideViews,
                 stoolbar() | with({button("Grey") | when("on"), button("Gone") | when("shown"),
                                    button("No") | noButton}),
                 stuple("Lease") | sideBySide | separator("  ") |
                     with({snumber().id(8_u32) | readOnly, stoolbar() | with({button("Renew")})}),
                 button("Side") | when("on"),
                 button("Hidden") | when("shown"),
             }),
             1);
    const auto states = [&] {
        std::string all;
        for (const char* label : {"Grey", "Gone", "No", "Renew", "Side", "Hidden"})
            all += !find(label) ? '-' : find(label)->isEnabled() ? '+' : 'o';
        return all;
    };
    EXPECT_LT(front()->getBounds().width(), 400);
    EXPECT_EQ(states(), "o--+o-");
    choose("Mode", 1);
    EXPECT_EQ(states(), "++-+++");
    for (const char* label : {"Gone", "Renew"}) {
        enter("Name", std::string("by ") + label);
        press(label);
        EXPECT_EQ(text.of(ran().back()), string("by ") + label);
    }
}

// The router's settings, to which the hosts of a table have a link
class SettingsLinks : public Links {
protected:
    static constexpr Numbers hosts{8};

    // Fills the pointers below, so a test calls it first. Hosts begins with 7, which shows whether
    // a link has added to the list or replaced it.
    void serve(unsigned access = Section::writable, unsigned period = 0) {
        settings = &router.add({.path = far, .kind = Section::item, .access = access},
                               {{address("10.9.9.9"), text("kept"), hosts({7})}});
        item =
            &(citem("Target").path(201, 1) | refresh(period) |
              with({target(), smessage() | with({sstring("Note").id(9_string)}),
                    snumber("User").id(4_u32) | hidden, smultiNumber("Hosts").id(8_u32s) | of(snumber())}));
        service = serveMenu(*item);
        // The address is taken as edited, User is set to the host's ID, and Hosts grows by it.
        // After hosts 1 and 2, User is 2 but Hosts has both.
        sources = &serveHosts(
            {entry().linkEdited("Address", "To").link(nullptr, "User").link(nullptr, "Hosts", appendHost)});
        openTable(*sources);
        table = front();
    }
    static void appendHost(Slot*, void* source, Slot* to, void* target) {
        to->valueIn<vector<unsigned>>(target).push_back(static_cast<IObject*>(source)->getID());
    }
    void follow(unsigned row) {
        bringToFront(table);
        chooseEntry(row, 0);
    }
    std::string shown() { return textOf("To") + " " + textOf("Text"); }
    size_t countSaves() { return router.getAsked(far, CMD_SET).size(); }
    // Looks at the router's copy. User must hold the host that came last, hence all.back(), so the
    // list must not be empty.
    void expectHeld(const char* to, const char* words, const vector<unsigned>& all) {
        const Fields held = settings->get(itemID).fields;
        EXPECT_TRUE(held.includes(Fields{address(to), text(words), hosts(all), count(all.back())}));
    }

    Section* settings = nullptr;
    CItem* item = nullptr;
    IService* service = nullptr;
    CMap* sources = nullptr;
    IWindow* table = nullptr;
};

TEST_F(SettingsLinks, EnterValuesThatOnlyASaveBringsToTheRouter) {
    serve();
    follow(1);
    EXPECT_EQ(shown(), "10.0.0.1 kept");
    press("Cancel");
    EXPECT_EQ(slotText(item->getObject(false), "To"), "10.9.9.9");
    follow(2);
    // The router changes Text while the form holds the link's edit of To; the new text comes in
    // and the edit stays.
    router.set(*settings, itemID, {text("changed")});
    talk();
    EXPECT_EQ(shown(), "10.0.0.2 changed");
    EXPECT_EQ(countSaves(), 0u);
    router.refuseNext(CMD_SET, ERROR_BUSY);
    press("OK");
    EXPECT_EQ(box(), "Kestrune Gradek Error|Couldn't change Target - busy (12)");
    answer("OK");
    EXPECT_EQ(shown(), "10.0.0.2 changed");
    press("OK");
    EXPECT_EQ(title(), "Rules");
    expectHeld("10.0.0.2", "changed", {7, 2});
}

TEST_F(SettingsLinks, JoinTheEditsOfTheOpenForm) {
    serve();
    openWindow(service, nullptr);
    // The form has edits before the link comes. The link replaces To, which it carries, and leaves
    // the typed Text alone.
    enter("To", "10.0.0.200");
    enter("Text", "typed");
    follow(2);
    EXPECT_EQ(countWindows(), 2u);
    EXPECT_EQ(shown(), "10.0.0.2 typed");
    openForm(*sources, 1);
    enter("Address", "10.0.0.30");
    press("Go");
    EXPECT_EQ(shown(), "10.0.0.30 typed");
    EXPECT_EQ(countSaves(), 0u);
    press("Apply");
    expectHeld("10.0.0.30", "typed", {7, 2, 1});
    press("Apply");
    EXPECT_EQ(countSaves(), 1u);
}

TEST_F(SettingsLinks, OpenTheFormOnceTheRouterHasTold) {
    serve(Section::writable, 600000); // each opening fetches the settings
    unsigned saves = 0;
    for (const char* button : {"Cancel", "OK"}) {
        // saves is still 0 here in both rounds, so the text is "0" twice, as the last check
        // expects.
        router.set(*settings, itemID, {text(std::to_string(saves).c_str())});
        router.delayNext(CMD_GET, 2000);
        follow(1);
        EXPECT_EQ(title(), "Rules");
        wait(2000);
        EXPECT_EQ(title(), "Target");
        EXPECT_EQ(shown(), "10.0.0.1 " + std::to_string(saves));
        press(button);
        EXPECT_EQ(title(), "Rules");
        saves += button == std::string("OK");
        EXPECT_EQ(countSaves(), saves);
    }
    expectHeld("10.0.0.1", "0", {7, 1});
}

TEST_F(SettingsLinks, BringTheValuesOfTheMomentInTheirOrder) {
    serve(Section::writable, 600000);
    router.delayNext(CMD_GET, 2000);
    openForm(*sources, 1);
    enter("Address", "10.0.0.30");
    press("Go");
    enter("Address", "10.0.0.40");
    follow(2);
    closeAll();
    wait(2000);
    EXPECT_EQ(title(), "Target");
    EXPECT_EQ(countWindows(), 1u);
    press("OK");
    // The links are applied in the order of the presses: host 2 comes last and decides To and
    // User, while Hosts keeps 1 before 2.
    expectHeld("10.0.0.2", "kept", {7, 1, 2});
}

TEST_F(SettingsLinks, SayWhenTheRouterDoesNotTell) {
    serve();
    for (int i = 0; i < 3; ++i) {
        // Each link uses up two refusals. If any were left over, the link after the loop would
        // fail as well.
        for (int refused = 0; refused < 2; ++refused) router.refuseNext(CMD_GET, ERROR_BUSY);
        follow(1);
        EXPECT_EQ(box(), "Kestrune Gradek Error|Couldn't change Target - busy (12)");
        answer("OK");
    }
    follow(1);
    EXPECT_EQ(shown(), "10.0.0.1 kept");
    press("Apply");
    expectHeld("10.0.0.1", "kept", {7, 1});
}

TEST_F(SettingsLinks, SayWhenTheRouterNeverAnswers) {
    serve();
    router.dropNext(CMD_GET);
    follow(1);
    // No answer ever comes, so the link has to end by a time limit of its own, which has passed
    // after 61 seconds.
    wait(61000);
    EXPECT_TRUE(box().starts_with("Kestrune Gradek Error|Couldn't change Target - ")) << box();
    answer("OK");
    EXPECT_EQ(title(), "Rules");
    follow(1);
    EXPECT_EQ(shown(), "10.0.0.1 kept");
    press("OK");
    expectHeld("10.0.0.1", "kept", {7, 1});
}

TEST_F(SettingsLinks, LeaveAReadersFormAsItIs) {
    serve(Section::readOnly);
    for (const unsigned row : {1, 2}) {
        follow(row);
        EXPECT_EQ(shown(), "10.9.9.9 kept");
    }
    EXPECT_EQ(buttons(), "OK*");
    press("OK");
    EXPECT_EQ(countSaves(), 0u);
}

} // namespace
} // namespace shapetest
