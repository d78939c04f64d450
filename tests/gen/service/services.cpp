/*
 * Checks how services are found, when they get a menu entry, under which keys they hand out window
 * producers, and what windows their types lead to. A test declares a service from tables, items
 * and commands, launches and opens it, then reads the titles, buttons and tabs on the desk and the
 * requests that reached the router. The fixture gives the router three map sections, which the
 * tables numbered 1 to 3 read. Services about entries are taken through init and start by hand,
 * because the two steps have different effects.
 */
#include "app/launcher/launcherwindow.h"
#include "gen/service/typeservice.h"
#include "tests/gen/gentest.h"
#include "wtk/tabs/tabpane.h"

namespace {

// Services stay for good, so each test has titles and entries of its own.
class Services : public GenTest {
protected:
    static CMap& table(const char* name, unsigned number) {
        return cmap(name).path(200, number) | with({sstring("Name").id(1_string) | width(80)});
    }
    static CItem& item(const char* name, unsigned number) {
        return citem(name).path(201, number) | with({sstring("Server").id(1_string)});
    }
    // Whatever depends on this is left out. Wrapped in createNotPredicate, it becomes a condition
    // that holds.
    static Predicate* never() { return createBoardPredicate("no such board"); }

    Services() {
        for (unsigned number = 1; number <= 3; ++number) router.add({.path = {200, number}, .name = "row"});
    }
    void open(IWindowProducer* producer) {
        openWindow(producer, nullptr);
        talk();
    }

    // As "Bridge IP(ARP Pool )".
    static std::string namesIn(IMenuEntry* group) {
        std::string names;
        for (unsigned i = 0; i < group->count(); ++i) {
            IMenuEntry* entry = group->child(i);
            // A space follows each name, also the last one in a group. That is why expectations
            // read "Pool )" and have a blank between the entries and the recorded calls.
            names += entry->getName().c_str() + (entry->count() ? "(" + namesIn(entry) + ")" : "") + " ";
        }
        return names;
    }
    std::string entries() { return namesIn(static_cast<LauncherWindow*>(launcher.get())->getGroup()); }
    ITabPane* tabs() {
        // Null is a result that tests rely on: it tells that a window shows its table without
        // tabs.
        for (IWindow* window : shownBelow(front()))
            if (auto* pane = dynamic_cast<ITabPane*>(window)) return pane;
        return nullptr;
    }
};

TEST_F(Services, AreFoundByGroupAndEntry) {
    IService* grouped = CService("Group", "Found", "Found A", 1).service();
    IService* first = CService("Found", "Found B", 1).service();
    IService* second = CService("Found", "Found C", 1).add(item("Settings", 1)).service();
    CService("Group", nullptr, "Found D", 1);
    EXPECT_EQ(getService("Group", "Found"), grouped);
    // Two services share this entry name, and the one declared first is found.
    EXPECT_EQ(getService(nullptr, "Found"), first);
    EXPECT_FALSE(getService("Other", "Found") || getService("Group", nullptr));
    EXPECT_TRUE(static_cast<CTypeService*>(second)->findType("Settings"));
    // Names of types are compared with their case.
    EXPECT_FALSE(static_cast<CTypeService*>(second)->findType("settings"));
    // No service has this group and entry, and the call has to cope with that.
    disableService("Other", "Found");
}

TEST_F(Services, GetTheirEntryWhenTheyAreKnownToExist) {
    // Static, so that the hooks reach it without a capture and it is still there for services that
    // outlive the test. A repeated run would find the old calls, hence the clear.
    static std::string calls;
    calls.clear();
    auto hooked = [](CService service) {
        return service.oninit([] { calls += "i"; }).onstart([] { calls += "s"; }).service();
    };
    IService* const all[] = {
        hooked(CService("Late", "Late", 1).on(createNotPredicate(never()))),
        hooked(CService("IP", "Pool", "Pool", 3)),
        CService("Plain", "Plain", 2).service(),
        hooked(CService("Absent", "Absent", 4).on(never()).add(item("Absent", 1))),
        hooked(CService("Disabled", "Disabled", 5).add(item("Disabled", 2))),
        CService("Private", "Private", 6).nonpublic().service(),
        CService(nullptr, "No Entry", 7).service(),
    };
    // Comes before init, so that the service is passed over from the first step on.
    disableService(nullptr, "Disabled");
    for (IService* service : all) service->init();
    // Four services have hooks but only three init calls are seen, as one service is disabled.
    // Late has a condition and is not in the menu yet, though its condition holds.
    EXPECT_EQ(entries() + calls, "Plain IP(Pool ) iii");
    for (IService* service : all) service->start();
    // Only two of the hooked services start: the one with the failing condition and the disabled
    // one do not. Late now has its entry, and stands before Plain because its number 1 is lower
    // than 2.
    EXPECT_EQ(entries() + calls, "Late Plain IP(Pool ) iiiss");
    EXPECT_FALSE(all[3]->createWindow() || all[4]->createWindow());
    // A service that is not public has no entry in the menu, yet its key still leads to it.
    EXPECT_EQ(all[5]->getProducer("private"), all[5]);
}

TEST_F(Services, HaveKeysThatTellThemApart) {
    IService* first = CService("Traffic", "Traffic Generator", 1).service();
    IService* second = CService("Stats", "Traffic Generator Stats", 1).service();
    // A key is the title in lower case with dashes, cut to ten characters: "Traffic Generator"
    // gives "traffic-ge".
    EXPECT_EQ(first->getType() + " " + first->getSubtype(), "srvc traffic-ge");
    // Cut to ten characters this would be "traffic-ge" again, so the later service keeps its whole
    // title as the key.
    EXPECT_EQ(second->getSubtype(), "traffic-generator-stats");

    IService* replaced = CService("Old", "Replaced Bridge", 1).service();
    disableService(nullptr, "Old");
    IService* successor = CService("Old", "Replaced Bridge", 1).service();
    // Both titles shorten to "replaced-b". The disabled service no longer answers to it, which
    // leaves the short key to its successor.
    EXPECT_FALSE(replaced->getProducer("replaced-b"));
    EXPECT_EQ(successor->getProducer("replaced-b"), successor);
}

TEST_F(Services, ShowOneTableWithoutTabs) {
    open(launch(CService("One", "One Table", 1)
                    .add(table("Rows", 1))
                    .add(table("Data", 2) | noTable)
                    .add(item("Settings", 1))
                    .add(item("Screen", 2) | onlyIf(never()))
                    .add(item("Unlisted", 3) | unlisted)
                    .service()));
    EXPECT_EQ(front()->getText(), "One Table");
    EXPECT_FALSE(tabs());
    EXPECT_EQ(asked(CMD_GETALL).size(), 1u);
    EXPECT_FALSE(find("Screen") || find("Unlisted"));
    press("Settings");
    EXPECT_EQ(front()->getText(), "Settings");
}

TEST_F(Services, GiveEachTableATabAndPutOtherTypesOnTheTabBeforeThem) {
    open(launch(CService("Two", "Two Tables", 1)
                    .add(item("Absent", 2) | onlyIf(never()))
                    .add(table("First", 1))
                    .add(table("Missing", 3) | onlyIf(never()))
                    .add(table("Second", 2))
                    .add(item("Settings", 1))
                    .service()));
    ASSERT_TRUE(tabs());
    // Settings is declared after Second, so its button belongs to the second tab and is not shown
    // while the first is in front.
    EXPECT_FALSE(find("Settings"));
    // Missing gets no tab, so index 1 is Second, the table whose rows are at {200, 2}.
    tabs()->select(1);
    talk();
    EXPECT_TRUE(find("Settings"));
    EXPECT_EQ(router.getAsked({200, 2}, CMD_GETALL).size(), 1u);
}

TEST_F(Services, ShowAFormWithAButtonForEachFurtherType) {
    IService* dns = launch(CService("Names", "Name Server", 1)
                               .add(item("Name Settings", 1))
                               .add(table("Static", 1) | windowTitle("Static Names"))
                               .add(table("Missing", 2) | onlyIf(never()))
                               .add(table("Unlisted", 3) | unlisted)
                               .add(table(nullptr, 4))
                               .add(cdoit("Flush").path(200, 1) | command(7))
                               .service());
    open(dns);
    EXPECT_EQ(front()->getText(), "Name Settings");
    // The first type fills the window and the others become buttons behind those of the form. The
    // absent, the unlisted and the nameless table get none.
    EXPECT_EQ(buttons(), "OK* Cancel Apply Static Flush");
    press("Static");
    // The button keeps the type's name, while the window takes the title given by windowTitle.
    EXPECT_EQ(front()->getText(), "Static Names");

    // The key of a further type is that of its service, a slash and its own shortened name.
    IWindowProducer* producer = dns->getProducer("name-serve/static");
    ASSERT_TRUE(producer);
    EXPECT_TRUE(openedWindow(producer, nullptr));
    EXPECT_EQ(producer->getType(), "srvc");
    // The first type is what the service itself opens, so it has no key of its own.
    EXPECT_FALSE(dns->getProducer("name-serve/name-setti"));
    EXPECT_FALSE(dns->getProducer("name-serve/flush")) << "a saved layout would send the command";
}

TEST_F(Services, FollowAnAliasToAnotherMenu) {
    router.add({.path = path, .name = "system", .kind = Section::commandsOnly, .commands = {7}});
    // The alias below names this service by group, entry and type, so it is launched before the
    // shortcut is opened.
    launch(CService("Tools", "Target", "Alias Target", 1)
               .add(cdoit("Run").path(200, 1) | command(7) |
                    with({snumber("Type").id(1_u32), sbool("Fast").id(2_bool)}))
               .service());
    open(launch(CService("Shortcut", "Shortcut", 1)
                    .add(calias("Shortcut")
                             .open("Tools", "Target", "Run")
                             .link("Type", conv_const_3)
                             .link("Fast", conv_const_true))
                    .service()));
    // Opening the alias runs the command at once and leaves no window. The links supply both
    // arguments: 3 for Type and true for Fast.
    EXPECT_FALSE(isOpen());
    ASSERT_EQ(asked(7).size(), 1u);
    EXPECT_TRUE(asked(7)[0].includes(sample::Fields{sample::Number{1}(3), sample::Flag{2}}));
}

} // namespace
