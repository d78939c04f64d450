// The types that are about one object: items, commands, terminals, setups, queries and actions.

#include "api/owners/iobjectholder.h"
#include "api/owners/iobjectquery.h"
#include "tests/client.h"
#include "tests/gen/gentest.h"
#include "wtk/winmgr/provider.h"

namespace {

constexpr sample::Text name{1};
constexpr sample::Number sent{3};

using Kinds = GenTest;

// What a saved window of that type finds.
Reference<IWindowProducer> findSaved(const string& type, unsigned id = noID) {
    struct Finder : IObjectConsumer {
        void consume(IWindowProducer* object) override { found = object; }
        Reference<IWindowProducer> found;
    };
    const Reference<Finder> finder = new Finder;
    lookupObject(type, {}, id, finder);
    return finder->found;
}

TEST_F(Kinds, AnItemIsFetchedOnceItIsStartedAndAskedFor) {
    router.add({.path = path, .name = "identity", .kind = Section::item}, {{name("office")}});
    auto identity = []() -> CItem& {
        return realized(citem("Identity").path(200, 1) | with({sstring("Name").id(1_string)}));
    };
    CItem &early = identity(), &unasked = identity(), &eager = identity() | fetchedAtStart;
    EXPECT_FALSE(early.getObject(false) || early.open(false));
    for (CItem* each : {&early, &unasked, &eager}) each->init();
    IObject* object = early.getObject(false);
    talk();
    EXPECT_EQ(asked(CMD_GET).size(), 0u);

    for (CItem* each : {&early, &unasked, &eager}) each->start();
    talk();
    EXPECT_EQ(asked(CMD_GET).size(), 2u);
    EXPECT_EQ(slotText(object, "Name"), "office");
    openForm(unasked);
    EXPECT_EQ(front()->getText() + " " + textOf("Name").c_str(), "Identity office");
}

TEST_F(Kinds, AnItemUsesItsOwnCommandsAndAReadOnlyOneSendsNothing) {
    router.add({.path = path, .name = "status", .kind = Section::item, .getCommand = 3, .setCommand = 4},
               {{name("a")}});
    auto status = []() -> CItem& {
        return citem("Status").path(200, 1) | getCommand(3) | setCommand(4) |
               with({sstring("Name").id(1_string)});
    };
    openForm(serve(status() | refresh(1000) | refreshArgument(0x100)));
    wait(1000);
    ASSERT_EQ(asked(3).size(), 2u);
    EXPECT_TRUE(asked(3)[1].getU32(STD_DETAILS) & 0x100);
    enter("Name", "b");
    press("OK");
    EXPECT_EQ(asked(4).size(), 1u);

    serve(status() | readOnly).getHolder()->store(nullptr);
    talk();
    EXPECT_EQ(asked(4).size() + asked(CMD_SET).size(), 1u);
}

TEST_F(Kinds, AnItemWithoutAWindowLeavesSavedOnesToTheNext) {
    CItem& bar = citem().path(200, 1);
    bar.reopens = false;
    serve(bar);
    IObject* settings = serve(citem("Tracking").path(200, 1)).getObject(false);
    EXPECT_EQ(findSaved(settings->getType()).get(), settings);
}

TEST_F(Kinds, OfTheMapsAtOnePathOnlyThatForThisRouterFetchesAndOpens) {
    router.add({.path = path, .name = "console"}, {{name("serial0")}});
    auto consoles = [](const char* objectTitle, Predicate* board) -> CMap& {
        return cmap("Console").path(200, 1) | title(objectTitle) | onlyIf(board);
    };
    Predicate* const never = createBoardPredicate("no such board");
    CMap& foreign = serve(consoles("Foreign", never) | autoStart);
    CMap& own = serve(consoles("Own", createNotPredicate(never)));
    talk();
    EXPECT_TRUE(asked(CMD_GETALL).empty());
    EXPECT_FALSE(Reference<IObject>(foreign.newObject())->createWindow());

    fetch(own);
    IObject* console = own.findObject(1);
    ASSERT_TRUE(console);
    EXPECT_EQ(findSaved(console->getType(), 1).get(), console);
}

TEST_F(Kinds, ACommandWithoutArgumentsRunsAfterItsQuestion) {
    static int announced;
    announced = 0;
    router.add({.path = path, .name = "system", .kind = Section::commandsOnly, .commands = {0x12}});
    auto reboot = []() -> CDoit& {
        return cdoit("Reboot").path(200, 1) | command(0x12) | beforeRun([] { ++announced; });
    };
    EXPECT_FALSE(serve(reboot()).open(false));
    talk();
    EXPECT_EQ(asked(0x12).size(), 1u);

    CDoit& careful = serve(reboot() | question("Sure?") | errorTitle("Couldn't reboot"));
    EXPECT_EQ(careful.getObject(false)->getSubtype(), string("doit\x12\0\0\0", 8));
    careful.open(false);
    talk();
    EXPECT_EQ(box(), "Reboot|Sure?");
    answer("No");
    EXPECT_EQ(asked(0x12).size(), 1u);

    router.refuseNext(0x12, ERROR_FAILED, "busy");
    careful.open(false);
    talk();
    answer("Yes");
    EXPECT_NE(box().find("Couldn't reboot"), std::string::npos) << box();
    answer("OK");
    EXPECT_EQ(announced, 2);
}

TEST_F(Kinds, ACommandKeepsItsArgumentsUnlessTheyAreReset) {
    router.add({.path = path, .name = "system", .kind = Section::commandsOnly, .commands = {7}});
    for (bool resets : {false, true}) {
        CDoit& backup = cdoit("Backup").path(200, 1) | command(7) | with({sstring("Name").id(1_string)});
        backup.resetOnOpen = resets;
        openForm(serve(backup));
        enter("Name", "monday");
        testdesk::stroke(VK_RETURN);
        talk();
        EXPECT_EQ(name.of(asked(7).back()), "monday");
        closeAll();
        openForm(backup);
        EXPECT_EQ(textOf("Name"), resets ? "" : "monday");
        closeAll();
    }
}

TEST_F(Kinds, ATerminalHandsItsArgumentsOver) {
    CDoit& telnet = realized(cterminal("Telnet") | with({sstring("User").id(1_string)}));
    telnet.init();
    EXPECT_FALSE(telnet.open(false)) << "not before the start";
    telnet.start();
    openForm(telnet);
    enter("User", "admin");
    testdesk::stroke(VK_RETURN);
    ASSERT_EQ(terminals.size(), 1u);
    EXPECT_EQ(name.of(terminals[0]), "admin");
}

TEST_F(Kinds, ASetupWalksThroughItsPages) {
    openForm(serve(csetup("Setup").path(250) | with({
                                                   stab("Name"),
                                                   sstring("Name").id(1_string),
                                                   stab("Address"),
                                                   sipAddress("Address").id(2_be32),
                                               })));
    enter("Name", "office");
    press("Next");
    EXPECT_EQ(textOf("Address"), "192.0.2.1");
}

TEST_F(Kinds, ASetupsConditionsFollowTheUserAlsoOnLaterPages) {
    openForm(
        serve(csetup("Setup").path(250) | with({
                                              stab("Name"),
                                              sstring("Name").id(1_string),
                                              sbool("More").id(8_bool),
                                              sstring("Note").id(9_string) | when("more"),
                                              stab("Address"),
                                              sipAddress("Address").id(2_be32) | when("more"),
                                              scond("more").on("More", createTruePredicate()) | hideViews,
                                          })));
    EXPECT_FALSE(find("Note:"));
    press("More");
    ASSERT_TRUE(find("Note:"));
    EXPECT_GE(field("Note")->getBounds().top, find("More")->getBounds().bottom);
    enter("Name", "office");
    press("Next");
    EXPECT_EQ(textOf("Address"), "192.0.2.1");
}

class Tools : public GenTest {
protected:
    // Answers with one row, whose name is that of the arguments.
    static void report(const nv::message& arguments, unsigned, nv::message& fields) {
        const sample::Fields row{sample::id(1), name(name.of(arguments)), sent(4)};
        fields.merge(row);
        sample::NestedList{STD_OBJS}.set(fields, {row});
    }
    CQuery& ping(const char* title) {
        router.tools.push_back({path, 5, CMD_GETALL, 6, report});
        return serve(cquery(title).path(200, 1) | startCommand(5) | cancelCommand(6) |
                     with({sstring("Host").id(1_string)}) |
                     withReply({sstring("Name").id(1_string) | width(90)}) |
                     withStatus({snumber("Sent").id(3_u32) | readOnly}));
    }
};

TEST_F(Tools, AQueryShowsItsRowsAndItsStatus) {
    CQuery& query = ping("Ping");
    openForm(query);
    enter("Host", "gateway");
    press("Start");
    wait(1000);
    ASSERT_TRUE(query.findObject(1));
    EXPECT_EQ(cellText(query.findObject(1), "Name"), "gateway");
    EXPECT_EQ(textOf("Sent"), "4");
    press("Stop");
    EXPECT_EQ(asked(6).size(), 1u);
    EXPECT_FALSE((query | noTable).open(false));
}

TEST_F(Tools, AQueryPollsAndKeepsRowsAsItDeclares) {
    router.tools.push_back(
        {path, CMD_START, CMD_GETALL, CMD_CANCEL, [](auto&, unsigned, nv::message& fields) {
             sample::NestedList{STD_OBJS}.set(fields, {{sample::id(1)}, {sample::id(2)}, {sample::id(3)}});
         }});
    CQuery& query = serve(cquery("Scan").path(200, 1) | maxRows(2) | orderedResults | pollPeriod(300) |
                          pollArgument(0x100) | with({sstring("Host").id(1_string)}));
    openForm(query);
    press("Start");
    const unsigned before = asked(CMD_GETALL).size();
    wait(300);
    ASSERT_EQ(asked(CMD_GETALL).size(), before + 1);
    EXPECT_TRUE(asked(CMD_GETALL).back().getU32(STD_DETAILS) & 0x100);
    vector<unsigned> ids;
    query.getObjectQuery()->getResultMap()->collectIDs(ids);
    EXPECT_EQ(ids.size(), 2u);
}

TEST_F(Tools, EachFurtherWindowOfAQueryRunsByItself) {
    CQuery& query = ping("Flood Ping Tool");
    openForm(query);
    enter("Host", "first");
    press("New Window");
    EXPECT_EQ(textOf("Host"), "");
    enter("Host", "second");
    press("Start");
    wait(1000);
    EXPECT_EQ(name.of(asked(5).back()), "second");
    EXPECT_FALSE(query.getObjectQuery()->isRunning() || query.findObject(1));
    closeAll();
    EXPECT_EQ(asked(6).size(), 1u);

    const Reference<IWindowProducer> one = findSaved("flood-ping"), another = findSaved("flood-ping");
    ASSERT_TRUE(one && another);
    EXPECT_EQ(one->getType(), "flood-ping");
    EXPECT_EQ(another->getID(), one->getID() + 1);
}

TEST_F(Tools, AnActionShowsItsAnswerAndStampsIt) {
    router.tools.push_back({path, 2, 1, 3, report});
    CAction& test = serve(caction("Test").path(200, 1) | startCommand(2) | pollCommand(1) | cancelCommand(3) |
                          stampOn("Since") | with({sstring("Host").id(1_string)}) |
                          withReply({snumber("Sent").id(3_u32), snumber("Since").id(9_u32)}));
    openForm(test);
    setUptime(77);
    press("Start");
    wait(1000);
    EXPECT_EQ(textOf("Sent") + " " + textOf("Since"), "4 77");
    enter("Sent", "5");
    EXPECT_EQ(textOf("Sent"), "4");
    press("Stop");
    EXPECT_EQ(asked(3).size(), 1u);

    closeAll();
    const Reference<IBase> window = test.open(false);
    show(window);
    EXPECT_EQ(textOf("Sent") + " " + textOf("Since"), "0 0") << "a new window shows no old answer";

    press("Start");
    wait(1000);
    press("Stop");
    router.refuseNext(2, ERROR_FAILED);
    press("Start");
    answer("OK");
    castTo<IObjectPane>(window)->reload();
    EXPECT_EQ(textOf("Sent") + " " + textOf("Since"), "0 0") << "nor does a start that is refused";
    setUptime(0);
}

} // namespace
