// What the demo router answers, as any client would ask it.
#include <filesystem>

#include "platform/testing.h"
#include "tests/demo/client.h"

using nv::message;

namespace {

// Gives each test a fresh router with an admin logged in. The helpers go through the link as a
// client would, so they test the messages along with the router's state.
class DemoRouterTest : public DemoTest {
protected:
    DemoRouterTest() {
        connect();
        logIn();
    }

    message withID(unsigned id) {
        message fields;
        fields.setU32(STD_ID, id);
        return fields;
    }
    unsigned errorOf(const message& reply) {
        // Remains the answer for a reply that is no error.
        unsigned error = ERROR_OK;
        isError(reply, &error);
        return error;
    }
    // The ids of a list, page by page.
    vector<unsigned> list(const Path& path, unsigned* pages = nullptr) {
        vector<unsigned> ids;
        message next;
        // A reply that doesn't hold the whole list names in STD_GETALLID where to go on, and the
        // next request hands that value back. A reply without it reads as noID and ends the loop,
        // so an empty list still takes one request.
        do {
            const message reply = ask(CMD_GETALL, path, next);
            for (const nv::bytes& object : reply.getMessageArray(STD_OBJS))
                ids.push_back(message(object).getU32(STD_ID));
            next.setU32(STD_GETALLID, reply.getU32(STD_GETALLID, noID));
            // Adds to the caller's number and doesn't reset it, so several calls sum up.
            if (pages) ++*pages;
        } while (next.getU32(STD_GETALLID) != noID);
        return ids;
    }
    string nameOfRouter() { return ask(CMD_GET, {24, 1}).getString(12); }
    void nameRouter(const string& name) {
        message fields;
        fields.setString(12, name);
        EXPECT_EQ(errorOf(ask(CMD_SET, {24, 1}, fields)), ERROR_OK);
    }
};

// Uses the plain fixture, because DemoRouterTest would log in by itself. Even the path 99, which
// gives ERROR_NOTIMP after a login, is refused as not allowed here, so a stranger can't find out
// which paths exist.
TEST_F(DemoTest, RefusesEverythingBeforeTheLogin) {
    connect();
    for (const Path& path : {Path{20, 0}, Path{13, 6}, Path{17}, Path{99}, Path{1}}) {
        unsigned error = 0;
        EXPECT_TRUE(isError(ask(CMD_GETALL, path), &error));
        EXPECT_EQ(error, ERROR_NOTALLOWED);
    }
}

TEST_F(DemoRouterTest, AnswersEveryRequest) {
    // Each row is a request with the error it must bring. A path nobody serves gives ERROR_NOTIMP,
    // as does a command that the section doesn't offer, while an object that doesn't exist gives
    // ERROR_UNKNOWNID.
    struct Case {
        unsigned command;
        Path path;
        unsigned id, error;
    } cases[] = {{CMD_GETALL, {99}, noID, ERROR_NOTIMP},
                 {CMD_SETUP, {20, 0}, 1, ERROR_NOTIMP},
                 {CMD_GETOBJ, {20, 0}, 99, ERROR_UNKNOWNID},
                 {CMD_REMOVEOBJ, {20, 0}, 99, ERROR_UNKNOWNID},
                 {CMD_SETOBJ, {34, 2}, 1, ERROR_NOTALLOWED},
                 {2, {20, 0}, 1, ERROR_OK},
                 {100, {34, 2}, noID, ERROR_OK},
                 {CMD_NOOP, {1}, noID, ERROR_OK}};
    for (auto& [command, path, id, error] : cases)
        EXPECT_EQ(errorOf(ask(command, path, withID(id))), error) << std::hex << command;
}

// A client asks for all this before its first window opens.
TEST_F(DemoRouterTest, KnowsAllThatTheStartNeeds) {
    for (const Path& path :
         {Path{3, 4}, Path{13, 1}, Path{13, 2}, Path{13, 3}, Path{20, 0}, Path{20, 10}, Path{20, 13},
          Path{20, 14}, Path{20, 36}, Path{44, 11}, Path{48, 101}, Path{52, 1}}) {
        EXPECT_FALSE(list(path).empty()) << path[0] << "," << path[1];
        EXPECT_GT(ask(CMD_GETPOLICIES, path).messageArraySize(STD_OBJS), 4u);
    }
    // The field depends on the path: 12 * 1 + 1 = 13 for {24, 1} and 12 * 2 + 1 = 25 for {24, 2}.
    for (const unsigned number : {1, 2})
        EXPECT_FALSE(ask(CMD_GET, {24, number}).getString(12 * number + 1).empty());
}

TEST_F(DemoRouterTest, KeepsSecretsToItself) {
    message user;
    user.setString(1, "eve");
    for (unsigned field : {29, 30}) user.setString(field, "secret");
    const unsigned id = ask(CMD_ADDOBJ, {13, 1}, user).getU32(STD_ID);
    // The name comes back, which proves that the object was stored, so the missing field 29 was
    // held back and not lost.
    const message known = ask(CMD_GETOBJ, {13, 1}, withID(id));
    EXPECT_EQ(known.getString(1), "eve");
    EXPECT_FALSE(known.hasField(nv::stringType | 29));
}

TEST_F(DemoRouterTest, ChangesObjectsAndTellsTheSubscribers) {
    const Reference<IHandler> handler = createHandler(nullptr);
    vector<message> notes;
    const unsigned path[] = {20, 1, noID};
    const Reference<EventListener> listener = bindReply([&](const message& note) { notes.push_back(note); });
    // The subscription goes through a handler of its own, while the changes below are asked for
    // through the global one, so the notes arrive as they would at another window.
    handler->subscribe(listener, path);

    message address;
    address.setU32(1, inet_addr("10.9.8.7"));
    const unsigned id = ask(CMD_ADDOBJ, {20, 1}, address).getU32(STD_ID);
    EXPECT_EQ(ask(CMD_GETOBJ, {20, 1}, withID(id)).getU32(1), inet_addr("10.9.8.7"));
    // Carries just the id and the comment. The address must survive, as setting an object changes
    // only the fields that were sent.
    message comment = withID(id);
    comment.setString(STD_DESCR, "new");
    ask(CMD_SETOBJ, {20, 1}, comment);
    ask(CMD_REMOVEOBJ, {20, 1}, withID(id));
    // One note each for adding, changing and removing, in this order; the code below relies on it
    // for its indexes.
    ASSERT_TRUE(talkUntil([&] { return notes.size() == 3; }));
    const message changed(notes[1].getMessageArray(STD_OBJS)[0]), gone(notes[2].getMessageArray(STD_OBJS)[0]);
    EXPECT_EQ(changed.getU32(1), inet_addr("10.9.8.7")) << "what wasn't sent stays";
    EXPECT_EQ(changed.getString(STD_DESCR), "new");
    EXPECT_EQ(gone.getU32(STD_ID), id);
    EXPECT_EQ(gone.getU32(STD_DEAD), 1u);
    // The total in the note already leaves out the removed object.
    EXPECT_EQ(notes[2].getU32(STD_TOTAL), list({20, 1}).size());

    handler->unsubscribe(listener, path);
    // One more change, which must bring no fourth note now that the listener is gone.
    ask(CMD_SETOBJ, {20, 1}, withID(1));
    EXPECT_EQ(notes.size(), 3u);
}

TEST_F(DemoRouterTest, ListsObjectsInPagesAndInOrder) {
    Section& rules = router.add({.path = {20, 3}, .name = "rule", .kind = Section::ordered});
    for (unsigned i = 1; i <= 5; ++i) {
        // The last value names the object to stand before. Rule 4 goes before rule 1 and the
        // others go to the end, hence 4, 1, 2, 3, 5.
        ObjectState rule{true, {}, i == 4 ? 1 : noID};
        // Five rules of 20000 bytes make 100,000, too much for one message, so the list has to be
        // split by size even without a small pageSize.
        rule.fields.setRaw(1, nv::bytes(20000));
        rules.put(i, rule);
    }
    unsigned pages = 0;
    EXPECT_TRUE(list({20, 3}, &pages) == (vector<unsigned>{4, 1, 2, 3, 5}));
    EXPECT_EQ(pages, 3u) << "no message is longer than it may be";
    router.pageSize = 1;
    EXPECT_TRUE(list({20, 3}, &pages) == (vector<unsigned>{4, 1, 2, 3, 5}));
    // The count goes on from 3: one object a page makes five more.
    EXPECT_EQ(pages, 8u);

    message move = withID(5);
    move.setU32(STD_NEXTID, 1);
    // Rule 5 moves before rule 1, which gives 4, 5, 1, 2, 3. Rule 4 is then moved without a next
    // id and goes to the end: 5, 1, 2, 3, 4.
    EXPECT_EQ(errorOf(ask(CMD_MOVEOBJ, {20, 3}, move)), ERROR_OK);
    EXPECT_EQ(errorOf(ask(CMD_MOVEOBJ, {20, 3}, withID(4))), ERROR_OK);
    EXPECT_TRUE(list({20, 3}) == (vector<unsigned>{5, 1, 2, 3, 4}));
    move.setU32(STD_NEXTID, 77);
    EXPECT_EQ(errorOf(ask(CMD_MOVEOBJ, {20, 3}, move)), ERROR_UNKNOWNNEXTID);

    message limit;
    // The section holds five rules, so a limit of 4 refuses the whole request; the list isn't cut
    // short.
    limit.setU32(STD_LIMIT, 4);
    EXPECT_EQ(errorOf(ask(CMD_GETALL, {20, 3}, limit)), ERROR_TOOMANY);
}

TEST_F(DemoRouterTest, ListsThousandsOfTinyObjects) {
    Section& marks = router.add({.path = {20, 3}, .name = "mark"});
    constexpr unsigned count = 8000;
    // The objects have no fields of their own, so a message is filled by what the router adds to
    // each of them.
    for (unsigned i = 1; i <= count; ++i) marks.put(i, {true, {}});
    EXPECT_EQ(list({20, 3}).size(), count);
}

TEST_F(DemoRouterTest, ListsObjectsAsLargeAsAMessage) {
    constexpr sample::Text source{1};
    const string script(62000, 'x');
    // The large script stands between two small ones. The list must neither drop it when it
    // doesn't fit behind the first nor end there.
    router.add({.path = {20, 3}, .name = "script"}, {source("small"), source(script), source("last")});
    EXPECT_TRUE(list({20, 3}) == (vector<unsigned>{1, 2, 3}));
}

TEST_F(DemoRouterTest, ListsTheObjectsOfOneParent) {
    message vlans;
    // This field in the request narrows the list to the objects under parent 30, here the single
    // one named vlan10.
    vlans.setU32(0x10001, 30);
    const message reply = ask(CMD_GETALL, {20, 0}, vlans);
    ASSERT_EQ(reply.messageArraySize(STD_OBJS), 1u);
    EXPECT_EQ(message(reply.getMessageArray(STD_OBJS)[0]).getString(0x10006), "vlan10");
}

TEST_F(DemoRouterTest, CountersMove) {
    const auto bytes = [&] { return ask(CMD_GETOBJ, {20, 0}, withID(1)).getU64(0x100fc); };
    const unsigned long long before = bytes();
    // Moves the test's clock by five seconds without waiting, which has to be enough for the byte
    // counter to grow.
    testdesk::advance(5000);
    EXPECT_GT(bytes(), before);
    EXPECT_EQ(ask(CMD_GET, {24, 2}).getU32(1), router.getUptime());
}

TEST_F(DemoRouterTest, UndoesAndDoesAgain) {
    // In this test 0x80001 undoes the latest change and 0x80002 does the last undone one again.
    EXPECT_EQ(errorOf(ask(0x80001, {17})), ERROR_FAILED) << "nothing to undo yet";
    nameRouter("First");
    nameRouter("Second");
    const unsigned addresses = list({20, 1}).size();
    ask(CMD_REMOVEOBJ, {20, 1}, withID(1));
    // The history has one entry for each change: two names and the removed address.
    EXPECT_EQ(list({17}).size(), 3u);
    ask(0x80001, {17});
    // The latest change goes first, so the address is back before the name is touched.
    EXPECT_EQ(list({20, 1}).size(), addresses);
    ask(0x80001, {17});
    EXPECT_EQ(nameOfRouter(), "First");
    ask(0x80002, {17});
    EXPECT_EQ(nameOfRouter(), "Second");
    nameRouter("Third"); // what was undone is forgotten
    EXPECT_EQ(errorOf(ask(0x80002, {17})), ERROR_FAILED);
    // The two undone steps were the removal and "Second", and only "Second" was done again. The
    // new name discards the removal, which leaves First, Second and Third.
    EXPECT_EQ(list({17}).size(), 3u);
}

TEST_F(DemoRouterTest, AReaderGetsNoUndoRedoOrSafeMode) {
    nameRouter("First");
    nameRouter("Second");
    // Leaves one change to undo and one to do again, so the refusals below can't come from an
    // empty history.
    ask(0x80001, {17});
    getConnection()->close(false, "");
    connect();
    ASSERT_TRUE(logIn({}, "guest"));
    for (const unsigned command : {0x80001, 0x80002, 0x80003}) {
        EXPECT_EQ(errorOf(ask(command, {17})), ERROR_NOTALLOWED);
        // An error alone would not prove that nothing happened, so the name is looked at after
        // each command.
        EXPECT_EQ(nameOfRouter(), "First");
    }
}

TEST_F(DemoRouterTest, SafeModeUndoesWhatABrokenLinkLeavesBehind) {
    nameRouter("Before");
    // The id in the reply is needed later to leave safe mode with 0x80005, which keeps the changes
    // made so far.
    const unsigned safe = ask(0x80003, {17}).getU32(STD_ID);
    // Safe mode can be held once at a time; a second request finds it taken, even from the same
    // client.
    EXPECT_EQ(errorOf(ask(0x80003, {17})), ERROR_BUSY);
    nameRouter("Kept");
    ask(0x80005, {17}, withID(safe));
    // Entered again and never left. When the link breaks, only what came after this point is
    // undone, so the name returns to "Kept" and not to "Before".
    ask(0x80003, {17});
    nameRouter("Lost");
    getConnection()->close(false, "");
    connect();
    logIn();
    EXPECT_EQ(nameOfRouter(), "Kept");
}

TEST_F(DemoRouterTest, BehavesAsTold) {
    router.refuseNext(CMD_GETALL, ERROR_BUSY, "later");
    const message refused = ask(CMD_GETALL, {20, 0});
    EXPECT_EQ(errorOf(refused), ERROR_BUSY);
    EXPECT_EQ(refused.getString(SYS_ERRSTR), "later");
    EXPECT_EQ(errorOf(ask(CMD_GETALL, {20, 0})), ERROR_OK) << "once";

    const unsigned path[] = {20, 0, noID};
    for (const bool drop : {false, true}) {
        // The delay of 3000 ms lies within the request's timeout of 5000 ms, so a delayed reply
        // still counts, while a dropped one must end in ERROR_TIMEOUT.
        drop ? router.dropNext(CMD_GETALL) : router.delayNext(CMD_GETALL, 3000);
        const unsigned before = router.asked.size();
        unsigned error = noID;
        message request;
        getGlobalHandler()->request(CMD_GETALL, path, request,
                                    bindReply([&](const message& reply) { error = errorOf(reply); }), 5000);
        // The request has to reach the router before the clock moves, or the delay would start too
        // late and the times below would be wrong.
        talkUntil([&] { return router.asked.size() > before; });
        testdesk::advance(2999);
        EXPECT_EQ(error, noID);
        // 2999 + 2001 = 5000: the delayed reply is well past due by now, and the dropped request
        // has just reached its timeout.
        testdesk::advance(2001);
        EXPECT_TRUE(talkUntil([&] { return error != noID; }));
        EXPECT_EQ(error, drop ? ERROR_TIMEOUT : ERROR_OK);
    }
}

// The console

class ConsoleTest : public DemoRouterTest, public IHandlerHooks {
protected:
    ConsoleTest() {
        addReference(); // it lies on the test's stack
        handler = createHandler(this);
        message login;
        login.setString(1, "admin");
        // Opens the session. The reply carries its number, while the text of the console arrives
        // separately through onMessage, so the constructor waits for the first prompt.
        handler->request(0xA0065, path, login,
                         bindReply([this](const message& reply) { id = reply.getU32(STD_ID); }), 0);
        EXPECT_TRUE(talkUntil([this] { return shows("> "); }));
        EXPECT_NE(id, 0u) << "the session's number comes before its text";
    }
    // Let go here because members die in reverse order: screen would be gone before handler,
    // although onMessage still writes to it.
    ~ConsoleTest() override { handler = nullptr; }

    void onMessage(const message& m) override {
        const nv::bytes text = m.getRaw(2);
        screen.insert(screen.end(), text.begin(), text.end());
        // Once the closing message has come, later ones can't clear the flag.
        isClosed |= m.getU32(SYS_CMD) == 0xA0066;
    }
    void onUnexpectedReply(unsigned, const message&) override {}

    void type(const char* keys, bool acknowledge = true) {
        // Tells the router how much of the output has been taken in. Without acknowledge the old
        // number is sent again, like a terminal that lags behind.
        if (acknowledge) acknowledged = screen.size();
        message data;
        data.setU32(STD_ID, id);
        data.setRaw(2, nv::bytes(reinterpret_cast<const unsigned char*>(keys),
                                 reinterpret_cast<const unsigned char*>(keys) + std::strlen(keys)));
        data.setU32(3, acknowledged);
        handler->send(0xA0067, path, data);
    }
    bool shows(std::string_view end) const {
        return std::string_view(reinterpret_cast<const char*>(screen.begin()), screen.size()).ends_with(end);
    }

    const unsigned path[2] = {76, noID};
    Reference<IHandler> handler;
    unsigned id = 0, acknowledged = 0;
    nv::bytes screen;
    bool isClosed = false;
};

TEST_F(ConsoleTest, EchoesAndAnswers) {
    // \x7f deletes the q, so the router receives "help".
    type("helq\x7fp\r");
    EXPECT_TRUE(talkUntil([&] { return shows("end the session\r\n[admin@Demo] > "); }));
    type("quit\r");
    EXPECT_TRUE(talkUntil([&] { return isClosed; }));
}

TEST_F(ConsoleTest, PrintsAsFastAsTheTerminalFollowsAndStopsAtOnce) {
    type("print 3M\r");
    // True when the screen has not grown during 50 ms, which is taken as the sign that the router
    // is holding back.
    const auto stands = [&] {
        const unsigned before = screen.size();
        testdesk::waitUntil([] { return false; }, 50);
        return screen.size() == before;
    };
    ASSERT_TRUE(talkUntil(stands));
    // At most 1 << 20 = 1,048,576 bytes may be on their way unacknowledged, and the router has to
    // use nearly all of that.
    EXPECT_LE(screen.size() - acknowledged, 1u << 20);
    EXPECT_GT(screen.size() - acknowledged, 1000000u);
    // Sending no keys still acknowledges everything received so far, and that releases the next
    // portion. Three megabytes need at least three portions, so the first and these four are
    // enough.
    for (int i = 0; i < 4; ++i) {
        type("");
        talkUntil(stands);
    }
    EXPECT_TRUE(shows("> "));
    EXPECT_GT(screen.size(), 3u << 20);
    // The 200 bytes of tolerance are for the echo and the prompts around the printed text.
    EXPECT_LT(screen.size(), (3u << 20) + 200);

    type("print 50M\r");
    talkUntil(stands);
    // Sent without acknowledging, so the interrupt has to work while the router is still waiting
    // for the terminal.
    type("\x03", false);
    EXPECT_TRUE(talkUntil([&] { return shows("^C\r\n[admin@Demo] > "); }));
    type("");
    // Room is free again after the acknowledgement, so a rest of the 50 MB still queued would now
    // show up behind the prompt.
    EXPECT_TRUE(talkUntil(stands) && shows("> "));
}

// Preferences

TEST(DemoRouterPreferences, OutliveTheRouter) {
    // The process id keeps test runs at the same time from sharing the file.
    const std::string file = testing::TempDir() + "demo-router-" + std::to_string(getpid());
    struct Client : DemoTest {
        // Lets the fixture be created by hand, outside its own test.
        void TestBody() override {}
        message talk(const std::string& file, unsigned command, const message& fields) {
            router.preferencesFile = file.c_str();
            connect();
            logIn();
            return ask(command, {13, 6}, fields);
        }
    };
    message preferences;
    // The empty entry in the middle checks that a length of zero survives the file.
    preferences.setRawArray(1, {{1, 2, 3}, {}, {4}});
    // The temporary client and its router are gone at the end of the statement, so the next one
    // can know the preferences only from the file.
    Client().talk(file, CMD_SET, preferences);
    EXPECT_TRUE(Client().talk(file, CMD_GET, {}).getRawArray(1) == preferences.getRawArray(1));
    EXPECT_TRUE(Client().talk("", CMD_GET, {}).getRawArray(1).empty());
    std::filesystem::remove(file);
}

} // namespace
