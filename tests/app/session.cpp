#include <climits>

#include "tests/app/sessiontest.h"
#include "wtk/persist/settings.h"

// What the user reads when the start of a session goes wrong, and what the client makes of it.

namespace {

enum : unsigned { logIn = 1, askForChallenge = 4, askForCapabilities = 5 };

// Connecting and logging in

TEST_F(SessionTest, TellsThatNobodyListensThere) {
    port = 1;
    start();
    EXPECT_TRUE(testdesk::waitUntil([] { return !readBox().empty(); }));
    EXPECT_EQ(readBox(), "Could not connect: Could not connect to 127.0.0.1 (port 1) - connection refused!");
    answerLastBox();
}

TEST_F(SessionTest, TellsThatTheAddressIsNone) {
    start({}, "router.example");
    EXPECT_EQ(
        readBox(),
        withPort("Could not connect: Could not connect to router.example (port %u) - bad router address!"));
    answerLastBox();
}

TEST_F(SessionTest, TellsThatThePasswordIsWrong) {
    start("guess");
    EXPECT_TRUE(testdesk::waitUntil([] { return !readBox().empty(); }));
    EXPECT_EQ(readBox(), "Kestrune Gradek Error: Wrong username or password");
    answerLastBox();
}

// The host hands on the terminal's UTF-8; the client's own forms send the code page.
struct Spelling {
    const char* name;
    const char *user, *password;             // as the host gives them
    const char *storedUser, *storedPassword; // at the router
    unsigned tries;
    bool isLetIn = true;
};

class SessionSpelling : public SessionTest, public testing::WithParamInterface<Spelling> {};

TEST_P(SessionSpelling, LogsInWithTheCodePageAndThenAsGiven) {
    const Spelling& spelling = GetParam();
    constexpr unsigned firstUser = 1;
    router.set(*router.objects.find({13, 1}, false), firstUser, sample::Text{1}(spelling.storedUser));
    router.password = spelling.storedPassword;
    setRunOption("rport", std::to_string(port).c_str());
    application = createApplication("127.0.0.1", spelling.user, spelling.password);
    prepareApp(application);
    EXPECT_TRUE(testdesk::waitUntil([] { return isShown() || !readBox().empty(); }));
    EXPECT_EQ(router.getAsked({13, 4}, logIn).size(), spelling.tries);
    ASSERT_EQ(isShown(), spelling.isLetIn);
    if (spelling.isLetIn) return;
    EXPECT_EQ(readBox(), "Kestrune Gradek Error: Wrong username or password");
    answerLastBox();
}

INSTANTIATE_TEST_SUITE_P(
    Letters, SessionSpelling,
    testing::Values(Spelling{"PasswordSetHere", "admin", "Gr\u00FCn2026", "admin", "Gr\xFCn2026", 1},
                    Spelling{"UserAddedHere", "j\u00FCrgen", "", "j\xFCrgen", "", 1},
                    Spelling{"SetAsUtf8", "j\u00FCrgen", "Gr\u00FCn", "j\u00FCrgen", "Gr\u00FCn", 2},
                    Spelling{"BeyondTheCodePage", "admin", "\u00FC\u0142", "admin", "\u00FC\u0142", 1},
                    Spelling{"GivenInTheCodePage", "admin", "Gr\xFCn", "admin", "Gr\xFCn", 1},
                    Spelling{"WrongBothWays", "admin", "Gr\u00FCn", "admin", "other", 2, false},
                    Spelling{"WrongAndPlain", "admin", "guess", "admin", "other", 1, false}),
    [](const auto& spelling) { return spelling.param.name; });

// A router that stops answering at one step of the start
struct Step {
    const char* name;
    unsigned command;
    const char* progress;
};

class SessionStep : public SessionTest, public testing::WithParamInterface<Step> {
protected:
    void startUntilTheStep() {
        for (int i = 0; i < 3; ++i) router.dropNext(GetParam().command); // others may use the command as well
        start();
        EXPECT_TRUE(testdesk::waitUntil(
            [&] { return !router.asked.empty() && router.asked.back().command == GetParam().command; }));
        router.isSilent = true;
        EXPECT_EQ(readBox(), "");
        testdesk::advance(300);
        EXPECT_EQ(readBox(), withPort(GetParam().progress));
    }
};

TEST_P(SessionStep, ASilentRouterIsGivenUpOnceItHasSpoken) {
    startUntilTheStep();
    answerLastBox();
    testdesk::advance(29600);
    EXPECT_EQ(readBox(), withPort(GetParam().progress));
    testdesk::advance(400);
    EXPECT_EQ(readBox(), GetParam().command == askForChallenge ? withPort(GetParam().progress)
                                                               : "Error: Router has been disconnected!");
}

TEST_P(SessionStep, TheUserReadsThatTheRouterHasClosedTheConnection) {
    startUntilTheStep();
    router.closeConnections();
    EXPECT_TRUE(testdesk::waitUntil([] { return readBox() == "Error: Router has been disconnected!"; }));
    answerLastBox();
}

INSTANTIATE_TEST_SUITE_P(
    At, SessionStep,
    testing::Values(
        Step{"Challenge", askForChallenge, "Connection Info: Logging in 127.0.0.1 (port %u)..."},
        Step{"Login", logIn, "Connection Info: Logging in 127.0.0.1 (port %u)..."},
        Step{"Capabilities", askForCapabilities, "Connection Info: Logging in 127.0.0.1 (port %u)..."},
        Step{"Preferences", CMD_GET, "Connection Info: Retrieving preferences from 127.0.0.1 (port %u)..."}),
    [](const auto& step) { return step.param.name; });

TEST_F(SessionTest, TheRouterMayGoWhileTheUserWorks) {
    start();
    ASSERT_TRUE(waitForMainWindow());
    testdesk::advance(1000);
    EXPECT_EQ(readBox(), "");
    router.closeConnections();
    EXPECT_TRUE(testdesk::waitUntil([] { return readBox() == "Error: Router has been disconnected!"; }));
    answerLastBox();
}

TEST_F(SessionTest, ASignalEndsTheStartToo) {
    signal(SIGTERM, SIG_DFL);
    router.dropNext(askForChallenge);
    start();
    ASSERT_TRUE(testdesk::waitUntil([&] { return !router.asked.empty(); }));
    const auto end = [] {
        raise(SIGTERM);
        testdesk::waitUntil([] { return false; });
    };
    EXPECT_EXIT(end(), testing::ExitedWithCode(0), "");
}

// Answers without sense

TEST_F(SessionTest, ARouterThatRefusesThePreferencesCanBeUsed) {
    router.refuseNext(CMD_GET, ERROR_NOTALLOWED);
    start();
    EXPECT_TRUE(waitForMainWindow());
    EXPECT_EQ(readBox(), "");
}

TEST_F(SessionTest, AnswersWithoutTheirFieldsEndNothing) {
    nv::message nonsense;
    nonsense.setU32(0x11, 5);
    nonsense.setString(1, "1");
    for (unsigned command : std::initializer_list<unsigned>{logIn, askForCapabilities, CMD_GET})
        router.answerNext(command, nonsense);
    start();
    EXPECT_TRUE(waitForMainWindow());
    EXPECT_EQ(readBox(), "");
}

// How the main window was shown, and where
class SessionLayout : public SessionTest, public testing::WithParamInterface<std::pair<int, RECT>> {};

TEST_P(SessionLayout, SpoiledPreferencesStillShowTheMainWindow) {
    const auto& [shown, bounds] = GetParam();
    const WINDOWPLACEMENT placement{sizeof placement, 0, UINT(shown), {}, {}, bounds};
    IMessage* root = getSettings(0, nullptr, 0);
    root->set("winsize", string(reinterpret_cast<const char*>(&placement), sizeof placement));
    root->set("open", packData(12345) + "cut");
    root->set("hpwd", "");
    vector<nv::bytes> blobs;
    saveSettings(blobs);
    blobs.push_back(blobs[0].subvector(0, blobs[0].size() / 2));
    blobs.push_back({});
    blobs.push_back(nv::bytes(300, 0xee));

    nv::message preferences;
    preferences.setRawArray(1, blobs);
    router.answerNext(CMD_GET, preferences);
    start();
    ASSERT_TRUE(waitForMainWindow());
    const Rect place = getMainWindow()->getBounds();
    EXPECT_EQ(place, place.intersect({0, 0, 1024, 768}));
    EXPECT_GT(place.width(), 100);
}

INSTANTIATE_TEST_SUITE_P(Shown, SessionLayout,
                         testing::Values(std::pair{SW_HIDE, RECT{20000, -9000, 20001, -8999}},
                                         std::pair{SW_SHOWMINIMIZED, RECT{-32000, -32000, -31840, -31970}},
                                         std::pair{SW_SHOWNORMAL, RECT{INT_MIN, INT_MIN, INT_MAX, INT_MAX}}));

} // namespace
