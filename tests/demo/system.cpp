// What the demo router does about its users, its clock and its restarts.
#include "api/login/login.h"
#include "platform/testing.h"
#include "tests/demo/client.h"
#include "tests/print.h"

namespace {

using namespace sample;

const Path userPath{13, 1}, wholeRouter{24}, clockPath{24, 0}, identityPath{24, 1};
constexpr Text name{1}, firstPassword{29}, firstRepeated{30}, oldPassword{27}, newPassword{3},
    newRepeated{22}, identity{12};
constexpr Number group{2};
constexpr unsigned readers = 2, setPassword = 3, reboot = 5, reset = 7;

// The connection comes first because the login travels over it. Tests that take the router down
// must log in again themselves.
class DemoSystem : public DemoTest {
protected:
    DemoSystem() {
        connect();
        logIn();
    }
    unsigned errorOf(unsigned command, const Path& path, const Fields& fields = {}) {
        return ask(command, path, fields).getU32(SYS_ERRNO);
    }
    // Any other word for the repeated password makes the two fields differ, which the router
    // refuses.
    nv::message addEve(const char* repeated = "apple") {
        return ask(CMD_ADDOBJ, userPath,
                   Fields{name("eve"), group(readers), firstPassword("apple"), firstRepeated(repeated)});
    }
    // The clock has to pass the delay before the link drops, and messages are handled until the
    // client notices. The new link has no login yet.
    void seeItGoDown() {
        testdesk::advance(DemoRouter::timeToGoDown);
        ASSERT_TRUE(talkUntil([&] { return linkState == 0; }));
        connect();
    }
    // Looks straight into the router's storage, past the link and the user's rights. The path must
    // name a list that exists.
    Section& list(const Path& path) { return *router.objects.find(path, false); }
};

TEST_F(DemoSystem, EveryEnabledUserLogsInWithTheRightsOfHisGroup) {
    EXPECT_TRUE(isError(addEve("appel")));
    const unsigned eve = id.of(addEve());
    EXPECT_TRUE(isError(addEve())) << "the name is taken";
    EXPECT_FALSE(logIn("", "eve"));
    EXPECT_FALSE(logIn("apple", "admin"));
    ASSERT_TRUE(logIn("apple", "eve"));
    EXPECT_FALSE(getLogin()->getPolicy() & DemoRouter::writePolicy);
    EXPECT_EQ(errorOf(CMD_SET, identityPath, identity("mine")), ERROR_NOTALLOWED);
    EXPECT_EQ(errorOf(reboot, wholeRouter), ERROR_NOTALLOWED);
    EXPECT_EQ(errorOf(1, {67}), ERROR_NOTALLOWED) << "a backup";
    EXPECT_EQ(errorOf(setPassword, userPath, id(1)), ERROR_NOTALLOWED);

    // Written directly into the router, since the session is eve's by now and she may not change
    // users.
    router.set(list(userPath), eve, disabled(true));
    EXPECT_FALSE(logIn("apple", "eve"));
}

TEST_F(DemoSystem, AnAddressOfTheOtherFamilyReplacesTheOldOne) {
    constexpr unsigned remoteLog = 4;
    const struct {
        Path path;
        unsigned id, v4, v6;
    } cases[] = {{{24, 9}, itemID, 2, 10},   {{24, 9}, itemID, 5, 11}, {{75, 1}, itemID, 2, 10},
                 {{5, 1}, 1, 4, 12},         {{5, 1}, 1, 11, 13},      {{3, 1}, remoteLog, 7, 30},
                 {{3, 1}, remoteLog, 15, 31}};
    for (const auto& [path, number, v4, v6] : cases) {
        // A row with itemID is set as a single item, the others as a record in a list. For {5, 1}
        // with 1, 4, 12, CMD_SETOBJ writes field 4 of record 1, then field 12, after which field 4
        // must be gone.
        const unsigned command = number == itemID ? CMD_SET : CMD_SETOBJ;
        Section& section = *router.objects.findFor(path, command);
        EXPECT_EQ(errorOf(command, path, {id(number), Address{v4}("192.0.2.3")}), ERROR_OK);
        EXPECT_FALSE(section.get(number).fields.hasField(nv::addr6Type | v6)) << v6;
        EXPECT_EQ(errorOf(command, path, {id(number), Address6{v6}("2001:db8::3")}), ERROR_OK);
        EXPECT_FALSE(section.get(number).fields.hasU32(v4)) << v4;
    }
}

TEST_F(DemoSystem, ASessionIsAnActiveUserUntilItsLinkCloses) {
    EXPECT_EQ(list({13, 4}).size(), 1u);
    getConnection()->close(false, "");
    EXPECT_TRUE(talkUntil([&] { return list({13, 4}).size() == 0; }));
}

TEST_F(DemoSystem, OnesOwnPasswordNeedsTheOldOne) {
    const Fields pear{newPassword("pear"), newRepeated("pear")};
    const unsigned eve = id.of(addEve());
    EXPECT_EQ(errorOf(setPassword, userPath, {id(eve), pear, newRepeated("peer")}), ERROR_FAILED);
    // Admin names eve by id and needs no old password. Without an id, as below, the request is
    // about the session's own user.
    EXPECT_EQ(errorOf(setPassword, userPath, {id(eve), pear}), ERROR_OK);
    ASSERT_TRUE(logIn("pear", "eve"));
    const Fields plum{newPassword("plum"), newRepeated("plum")};
    EXPECT_EQ(errorOf(setPassword, userPath, {oldPassword("apple"), plum}), ERROR_FAILED);
    EXPECT_EQ(errorOf(setPassword, userPath, {oldPassword("pear"), plum}), ERROR_OK);
    EXPECT_TRUE(logIn("plum", "eve"));
    EXPECT_TRUE(logIn()) << "admin's is as it was";
}

TEST_F(DemoSystem, AnotherZoneMovesTheClockByItsOffset) {
    constexpr Text zone{26};
    EXPECT_EQ(errorOf(CMD_SET, clockPath, {ask(CMD_GET, clockPath), zone("Asia/Tokyo")}), ERROR_OK);
    // Tokyo is 9 hours ahead all year, so 32400 seconds; the tolerance of 2 covers time that
    // passes between the two readings.
    EXPECT_NEAR(router.getTime(), now() + 9 * 3600, 2);
    EXPECT_EQ(errorOf(CMD_SET, clockPath, zone("Nowhere")), ERROR_FAILED);
}

TEST_F(DemoSystem, ARebootAnswersFirstAndKeepsTheSettings) {
    ask(CMD_SET, identityPath, identity("kept"));
    // Gives the uptime something to lose, or it couldn't be less after the restart.
    testdesk::advance(5000);
    const unsigned before = router.getUptime();
    bool wasDone = false;
    // Due after two delays: seeItGoDown passes the first and the advance at the end the second, so
    // the callback would have run by then if it had survived the restart.
    router.after(2 * DemoRouter::timeToGoDown, [&] { wasDone = true; });
    EXPECT_EQ(errorOf(reboot, wholeRouter), ERROR_OK);
    seeItGoDown();
    EXPECT_LT(router.getUptime(), before);
    ASSERT_TRUE(logIn());
    EXPECT_EQ(identity.of(ask(CMD_GET, identityPath)), "kept");
    testdesk::advance(DemoRouter::timeToGoDown);
    EXPECT_FALSE(wasDone) << "what was under way has ended";
}

TEST_F(DemoSystem, AResetBringsTheSamplesBackAndKeepsUsersOnRequest) {
    constexpr Flag keepsUsers{1};
    const unsigned addresses = list({20, 1}).size(), tools = router.tools.size();
    addEve();
    // Keeping comes first, so that eve is still there for the second round, which removes her. The
    // other way round she would be gone before the round that expects her.
    for (const bool keep : {true, false}) {
        ask(CMD_SET, identityPath, identity("lost"));
        ask(CMD_REMOVEOBJ, {20, 1}, id(1));
        EXPECT_EQ(errorOf(reset, wholeRouter, keepsUsers(keep)), ERROR_OK);
        seeItGoDown();
        EXPECT_EQ(logIn("apple", "eve"), keep);
        // Eve's login, where it succeeds, has only a reader's rights, so admin must be back before
        // the next round changes settings.
        ASSERT_TRUE(logIn());
        EXPECT_EQ(identity.of(ask(CMD_GET, identityPath)), "Demo");
        EXPECT_EQ(list({20, 1}).size(), addresses);
        EXPECT_EQ(router.tools.size(), tools);
        EXPECT_EQ(errorOf(0x80001, {17}), ERROR_FAILED) << "nothing to undo";
    }
}

TEST_F(DemoSystem, RestoringABackupReboots) {
    // The answer still comes over the old link; only then does the router go down.
    EXPECT_EQ(errorOf(2, {67}, name("nightly.backup")), ERROR_OK);
    seeItGoDown();
}

} // namespace
