#include <climits>

#include "api/connection/connection.h"
#include "app/application.h"
#include "base/client.h"
#include "demo/router.h"
#include "tests/client.h"
#include "tests/print.h"
#include "tests/wtk/windowtest.h"
#include "wtk/settings.h"

// What the user reads when the start of a session goes wrong, and what the client makes of it.

namespace {

enum : unsigned { logIn = 1, askForChallenge = 4, askForCapabilities = 5 };

class Session : public WindowTest {
protected:
    void SetUp() override {
        if (getMainWindow()) GTEST_SKIP() << "a process has one session";
    }
    ~Session() override {
        if (!application) return;
        getMainWindow()->destroy();
        for (MSG message; GetMessageA(&message, 0, 0, 0);) DispatchMessageA(&message); // until it has ended
    }

    void start(const string& password = {}, const string& address = "127.0.0.1") {
        setRunOption("rport", std::to_string(port).c_str());
        application = createApplication(address, "admin", password);
        prepareApp(application);
    }
    static bool isShown() { return getMainWindow()->isShown(); }
    static bool waitForMainWindow() { return testdesk::waitUntil(isShown); }

    // Title and text of the box that the user has to answer.
    static string readBox() {
        IWindow* focused = IWindow::getFocusWindow();
        IWindow* box = focused ? focused->getTopParent() : nullptr;
        if (!box || box == getMainWindow()) return {};
        return box->getText() + ": " + box->getChild(nullptr)->getText();
    }
    string withPort(const char* text) const {
        char shown[100];
        std::snprintf(shown, sizeof shown, text, port);
        return shown;
    }
    // The process ends with the box.
    static void answerLastBox() { EXPECT_EXIT(testdesk::stroke(VK_RETURN), testing::ExitedWithCode(0), ""); }

    DemoRouter router;
    unsigned port = router.getPort();
    Reference<IAppHooks> application;
};

// Connecting and logging in

TEST_F(Session, TellsThatNobodyListensThere) {
    port = 1;
    start();
    EXPECT_TRUE(testdesk::waitUntil([] { return !readBox().empty(); }));
    EXPECT_EQ(readBox(), "Could not connect: Could not connect to 127.0.0.1 (port 1) - connection refused!");
    answerLastBox();
}

TEST_F(Session, TellsThatTheAddressIsNone) {
    start({}, "router.example");
    EXPECT_EQ(
        readBox(),
        withPort("Could not connect: Could not connect to router.example (port %u) - bad router address!"));
    answerLastBox();
}

TEST_F(Session, TellsThatThePasswordIsWrong) {
    start("guess");
    EXPECT_TRUE(testdesk::waitUntil([] { return !readBox().empty(); }));
    EXPECT_EQ(readBox(), "Kestrune Gradek Error: Wrong username or password");
    answerLastBox();
}

// A router that stops answering at one step of the start
struct Step {
    const char* name;
    unsigned command;
    const char* progress;
};

class SessionStep : public Session, public testing::WithParamInterface<Step> {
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

TEST_F(Session, TheRouterMayGoWhileTheUserWorks) {
    start();
    ASSERT_TRUE(waitForMainWindow());
    testdesk::advance(1000);
    EXPECT_EQ(readBox(), "");
    router.closeConnections();
    EXPECT_TRUE(testdesk::waitUntil([] { return readBox() == "Error: Router has been disconnected!"; }));
    answerLastBox();
}

// Answers without sense

TEST_F(Session, ARouterThatRefusesThePreferencesCanBeUsed) {
    for (int i = 0; i < 3; ++i) router.refuseNext(CMD_GET, ERROR_NOTALLOWED);
    start();
    EXPECT_TRUE(waitForMainWindow());
    EXPECT_EQ(readBox(), "");
}

TEST_F(Session, AnswersWithoutTheirFieldsEndNothing) {
    nv::message nonsense;
    nonsense.setU32(0x11, 5);
    nonsense.setString(1, "1");
    for (unsigned command :
         std::initializer_list<unsigned>{logIn, askForCapabilities, CMD_GET, CMD_GET, CMD_GET})
        router.answerNext(command, nonsense);
    start();
    EXPECT_TRUE(waitForMainWindow());
    EXPECT_EQ(readBox(), "");
}

// How the main window was shown, and where
class SessionLayout : public Session, public testing::WithParamInterface<std::pair<int, RECT>> {};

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
    for (int i = 0; i < 3; ++i) router.answerNext(CMD_GET, preferences);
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
