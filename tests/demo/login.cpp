/*
 * Takes the client through logins to the demo router and through loading and saving its
 * preferences there. The fixture looks up what the router was asked, so the tests can judge what
 * was sent as well as what the client made of the answer. It doesn't log in by itself: a test sets
 * the router's password and abilities first, then connects. Results of the preference calls arrive
 * as events, and the helper wait turns them into return values. The table of boards at the end
 * needs no router.
 */
#include "api/login/login.h"

#include "api/login/boards.h"
#include "api/routing/proxy.h"
#include "platform/testing.h"
#include "tests/client.h"
#include "tests/demo/client.h"
#include "wtk/persist/settings.h"

using nv::message;

namespace {

class LoginTest : public DemoTest {
protected:
    // Calls back() on the requests found, so a login must have reached the router before.
    message lastLogin() const { return router.getAsked({13, 4}, 1).back(); }
    unsigned count(unsigned command) const { return router.getAsked({13, 6}, command).size(); }
    int wait(void (Login::*call)(EventListener*)) {
        // -1 stands for no event yet, and the event makes it 0 or 1. The listener writes to this
        // local variable, which is why the function waits before it returns.
        int result = -1;
        (getLogin()->*call)(
            bindFunction([&](IEvent* event) { result = dynamic_cast<LoginEvent*>(event)->isGood(); }));
        EXPECT_TRUE(talkUntil([&] { return result >= 0; }));
        return result;
    }
};

TEST_F(LoginTest, ProvesThatItKnowsThePassword) {
    // The literal is split because a hex escape takes every hex digit that follows: "\xe9c" would
    // swallow the c.
    router.password = "s\xe9"
                      "cret";
    router.hasDefaultConfiguration = true;
    connect();
    EXPECT_FALSE(logIn("wrong"));
    EXPECT_FALSE(logIn(""));
    EXPECT_TRUE(logIn(router.password));
    const message login = lastLogin();
    // The password is proved by 17 bytes in field 10, and field 3, where it would stand as text,
    // must be missing.
    EXPECT_EQ(login.getRaw(10).size(), 17u);
    EXPECT_FALSE(login.hasField(nv::stringType | 3));

    EXPECT_EQ(getLogin()->getUser(), "admin");
    EXPECT_EQ(getLogin()->getPolicy(), router.policy);
    EXPECT_TRUE(getLogin()->hasDefaultConfiguration());
    EXPECT_EQ(getLogin()->getBoardArch(), "mipsbe");
    EXPECT_EQ(boardName, "Demo Office");
    EXPECT_EQ(daughter, "");
    EXPECT_EQ(qsCaps, 3u);
}

TEST_F(LoginTest, SendsThePasswordOnlyToOldRoutersAndNeverToTheLog) {
    // Such a router gets the password itself in field 3, so the log has to leave that field out,
    // for a refused login as much as for a good one.
    router.knowsChallenges = false;
    router.password = "hush-hush";
    connect();
    testing::internal::CaptureStdout();
    enableDebug(true);
    EXPECT_TRUE(logIn(router.password));
    EXPECT_FALSE(logIn("another-secret"));
    enableDebug(false);
    const std::string log = testing::internal::GetCapturedStdout();
    EXPECT_EQ(lastLogin().getString(3), "another-secret");
    EXPECT_NE(log.find("sending:"), std::string::npos);
    EXPECT_NE(log.find("admin"), std::string::npos) << "the dump shows the rest of the login";
    EXPECT_EQ(log.find("hush-hush"), std::string::npos);
    EXPECT_EQ(log.find("another-secret"), std::string::npos);
}

TEST_F(LoginTest, KeepsTheSettingsOnTheRouter) {
    connect();
    logIn();
    EXPECT_TRUE(wait(&Login::loadPreferences));
    EXPECT_NE(getLogin()->getManualAddress(), "");
    getSettings(0, nullptr, 0)->set("colour", "blue");
    EXPECT_TRUE(wait(&Login::savePreferences));
    getSettings(0, nullptr, 0)->set("colour", "red");

    setRunOption("persist", "0");
    wait(&Login::loadPreferences);
    // "blue" is on the router and "red" only here, so the colour tells whether a load has replaced
    // the local settings.
    EXPECT_EQ(*getSettings(0, nullptr, 0)->get("colour"), "red") << "the host wants none";
    setRunOption("persist", "");
    wait(&Login::loadPreferences);
    EXPECT_EQ(*getSettings(0, nullptr, 0)->get("colour"), "blue");
}

TEST_F(LoginTest, LeavesTheRoutersCopyToHostsThatWantIt) {
    connect();
    logIn();
    setRunOption("persist", "0");
    // The second round comes after a load, so neither a first save nor one that follows a load may
    // send a CMD_SET when the host wants none.
    for (const bool isKnown : {false, true}) {
        EXPECT_FALSE(wait(&Login::savePreferences));
        ask(CMD_NOOP, {1});
        EXPECT_EQ(count(CMD_SET), 0u) << isKnown;
        wait(&Login::loadPreferences);
    }
}

// A client that could not fetch the preferences has only poorer ones to save.
TEST_F(LoginTest, ReplacesPreferencesItNeverSawOnlyWhenTheyAreRefusedAgain) {
    connect();
    logIn();
    enum Second { given, refused, unanswered };
    // After a failed load, a save first asks for the preferences again. If they are given or no
    // answer comes, nothing is written; only a second refusal lets the save replace them.
    for (const Second second : {given, refused, unanswered}) {
        router.asked.clear();
        router.refuseNext(CMD_GET, ERROR_BUSY);
        EXPECT_FALSE(wait(&Login::loadPreferences));
        if (second == refused) router.refuseNext(CMD_GET, ERROR_BUSY);
        if (second == unanswered) router.dropNext(CMD_GET);
        int saved = -1;
        getLogin()->savePreferences(
            bindFunction([&](IEvent* event) { saved = dynamic_cast<LoginEvent*>(event)->isGood(); }));
        // The load's CMD_GET is the first and the save's own the second. The clock may move only
        // after that one has arrived, so that the five seconds run out on a request already
        // dropped.
        talkUntil([&] { return count(CMD_GET) == 2; });
        if (second == unanswered) testdesk::advance(5000);
        EXPECT_TRUE(talkUntil([&] { return saved >= 0; }));
        EXPECT_EQ(saved, second == refused);
        ask(CMD_NOOP, {1}); // whatever was sent has arrived before it
        EXPECT_EQ(count(CMD_SET), second == refused ? 1u : 0u);
    }
}

TEST(Boards, BelongToFamilies) {
    // The board alone doesn't always decide: "mpc85xx" is a rack without a name but a core as
    // "Demo Core". An empty board counts as x86.
    for (auto [board, name, family] :
         {std::tuple{"700", "", "desk"}, std::tuple{"2000", "", "desk"}, std::tuple{"1000", "", "x86"},
          std::tuple{"mpc85xx", "", "rack"}, std::tuple{"mpc85xx", "Demo Core", "core"},
          std::tuple{"", "", "x86"}, std::tuple{"x86", "", "x86"}})
        EXPECT_EQ(familyOfBoard(board, name), family) << board;
}

} // namespace
