#include "app/mainwindow.h"

#include "api/login/login.h"
#include "api/routing/showerror.h"
#include "app/launcher/launcherwindow.h"
#include "base/client.h"
#include "tests/app/sessiontest.h"
#include "wtk/persist/settings.h"
#include "wtk/persist/settingsregistry.h"
#include "wtk/winmgr/mdipane.h"
#include "wtk/winmgr/provider.h"

// The main window during a session: what the user finds again, safe mode, the router's default
// configuration, and the end.

namespace {

class MainWindowTest : public SessionTest {
protected:
    // Starts with what the user's last session has left on the router.
    void startWith(const string& key, const string& value) {
        getSettings(0, nullptr, 0)->set(key, value);
        nv::message preferences;
        saveSettings(*preferences.rawArrayRef(1));
        getSettings(0, nullptr, 0)->set(key, "");
        router.answerNext(CMD_GET, preferences);
        start();
        ASSERT_TRUE(waitForMainWindow());
    }
    void startUntilShown() {
        start();
        ASSERT_TRUE(waitForMainWindow());
    }

    static void letThemTalk() {
        testdesk::waitUntil([] { return false; }, 30);
    }

    // A step of the message loop in which the client's end doesn't end the process.
    static void mayEndLater() {
        MSG message;
        if (GetMessageA(&message, 0, 0, 0)) DispatchMessageA(&message);
    }

    static void click(IWindow* window) {
        const Rect area = window->getBounds();
        const Point centre = window->toScreen(area.corner() + Point(area.width() / 2, area.height() / 2));
        testdesk::click(centre.x, centre.y);
    }
    static LauncherWindow* findLauncher() {
        for (IWindow* child = nullptr; (child = window()->getChild(child));)
            if (auto* launcher = dynamic_cast<LauncherWindow*>(child)) return launcher;
        return nullptr;
    }
    static MainWindow* window() { return dynamic_cast<MainWindow*>(getMainWindow()); }
};

// Its place

struct Placed {
    const char* name;
    UINT shown;
    RECT saved, expected;
};

class Placement : public MainWindowTest, public testing::WithParamInterface<Placed> {};

TEST_P(Placement, ComesBack) {
    const WINDOWPLACEMENT placement{sizeof placement, 0, GetParam().shown, {}, {}, GetParam().saved};
    startWith("winsize", string(reinterpret_cast<const char*>(&placement), sizeof placement));
    WINDOWPLACEMENT now{sizeof now, 0, 0, {}, {}, {}};
    ASSERT_TRUE(window()->getWindowPlacement(&now));
    EXPECT_EQ(Rect(now.rcNormalPosition), Rect(GetParam().expected));
    EXPECT_EQ(now.showCmd, UINT(GetParam().shown == SW_SHOWMAXIMIZED ? SW_SHOWMAXIMIZED : SW_SHOWNORMAL));
}

INSTANTIATE_TEST_SUITE_P(
    Of, Placement,
    testing::Values(
        Placed{"AWindow", SW_SHOWNORMAL, {100, 50, 800, 600}, {100, 50, 800, 600}},
        Placed{"AMinimisedWindow", SW_SHOWMINIMIZED, {100, 50, 800, 600}, {100, 50, 800, 600}},
        Placed{"AMaximisedWindow", SW_SHOWMAXIMIZED, {100, 50, 800, 600}, {100, 50, 800, 600}},
        Placed{"AWindowOnALostMonitor", SW_SHOWNORMAL, {2000, -900, 2700, -350}, {324, 0, 1024, 550}}),
    [](const auto& placed) { return placed.param.name; });

TEST_F(MainWindowTest, TheFirstTimeItIsInTheMiddle) {
    startWith("winsize", "none");
    const Rect place = window()->getBounds();
    EXPECT_NEAR(place.left, 1024 - place.right, 1);
    EXPECT_NEAR(place.top, 768 - place.bottom, 1);
}

TEST_F(MainWindowTest, TheDesktopTakesWhatTheOthersLeave) {
    startUntilShown();
    IWindow *desktop = window()->getDesktop(), *launcher = findLauncher();
    const auto resize = [](int width, int height) {
        window()->setBounds(nullptr, {0, 0, width, height}, 0);
        return window()->getClientAreaBounds();
    };
    Rect area = resize(900, 700);
    const int top = launcher->getBounds().top;
    EXPECT_GE(top, getMainToolbar()->getBounds().bottom);
    EXPECT_EQ(desktop->getBounds(), Rect(launcher->getBounds().right, top, area.right, area.bottom));

    area = resize(900, 10);
    ASSERT_LT(area.bottom, top);
    EXPECT_EQ(desktop->getBounds().height(), 0);
    EXPECT_GT(launcher->getBounds().height(), 0);
}

// Hidden passwords

struct Hiding {
    const char* name;
    bool mayReadSecrets;
    const char* saved;
    bool hides;
};

class HiddenPasswords : public MainWindowTest, public testing::WithParamInterface<Hiding> {};

TEST_P(HiddenPasswords, FollowTheUsersRightsAndWish) {
    if (!GetParam().mayReadSecrets) router.policy = 0x1fe;
    startWith("hpwd", *GetParam().saved ? string(1, *GetParam().saved - '0') : string());
    EXPECT_EQ(isHidingPasswords(), GetParam().hides);
    click(window()->getHidePasswordsBox());
    EXPECT_EQ(isHidingPasswords(), !GetParam().mayReadSecrets || !GetParam().hides);
}

INSTANTIATE_TEST_SUITE_P(Where, HiddenPasswords,
                         testing::Values(Hiding{"NothingWasSaved", true, "", true},
                                         Hiding{"TheyWereShown", true, "0", false},
                                         Hiding{"TheyWereHidden", true, "1", true},
                                         Hiding{"TheUserMayNotReadThem", false, "0", true}),
                         [](const auto& hiding) { return hiding.param.name; });

// Safe mode

class SafeMode : public MainWindowTest {
protected:
    enum : unsigned { enter = 0x80003, leave = 0x80005 };
    static constexpr int button = 4;

    static void clickButton() {
        IWindow* last = nullptr;
        for (IWindow* next = nullptr; (next = getMainToolbar()->getChild(last));) last = next;
        click(last);
    }
    static bool isDown() { return getMainToolbar()->isButtonDown(button); }
    // The sessions that the client has given back.
    vector<unsigned> left() const {
        vector<unsigned> left;
        for (const nv::message& message : router.getAsked({17}, leave))
            left.push_back(message.getU32(STD_ID, noID));
        return left;
    }
};

TEST_F(SafeMode, LastsFromOneClickToTheNext) {
    startUntilShown();
    for (const unsigned session : {1, 2}) {
        clickButton();
        letThemTalk();
        EXPECT_TRUE(isDown());
        EXPECT_EQ(router.getAsked({17}, enter).size(), session);
        clickButton();
        letThemTalk();
        EXPECT_FALSE(isDown());
        ASSERT_EQ(left().size(), session);
        EXPECT_EQ(left().back(), session);
    }
}

TEST_F(SafeMode, EndsAtOnceWhenItIsGrantedTooLate) {
    startUntilShown();
    router.delayNext(enter, 500);
    clickButton();
    clickButton();
    letThemTalk();
    EXPECT_TRUE(left().empty()) << "there is nothing to leave yet";
    testdesk::advance(500);
    letThemTalk();
    EXPECT_TRUE(left() == vector<unsigned>{1});
    EXPECT_FALSE(isDown());
}

TEST_F(SafeMode, IsHeldOnceWhenItIsGrantedTwice) {
    startUntilShown();
    for (const unsigned session : {7, 8}) {
        nv::message grant;
        grant.setU32(STD_ID, session);
        router.answerNext(enter, grant, 500);
    }
    for (int i = 0; i < 3; ++i) clickButton();
    letThemTalk();
    testdesk::advance(500);
    letThemTalk();
    EXPECT_TRUE(isDown());
    EXPECT_TRUE(left() == vector<unsigned>{8});
    clickButton();
    letThemTalk();
    EXPECT_TRUE(left() == (vector<unsigned>{8, 7}));
}

TEST_F(SafeMode, IsOffAfterAMinuteWithoutAnAnswer) {
    startUntilShown();
    router.delayNext(enter, 70000);
    clickButton();
    testdesk::advance(59000);
    letThemTalk();
    EXPECT_TRUE(isDown());
    testdesk::advance(2000);
    letThemTalk();
    EXPECT_FALSE(isDown());
    EXPECT_EQ(readBox(), "Kestrune Gradek Error: Could not enable Safe Mode - timeout (13)");
    testdesk::stroke(VK_RETURN);
    testdesk::advance(10000);
    letThemTalk();
    EXPECT_TRUE(left() == vector<unsigned>{1}) << "it is granted too late";
}

TEST_F(SafeMode, MayBeRefused) {
    startUntilShown();
    router.refuseNext(enter, ERROR_UNKNOWNID);
    clickButton();
    letThemTalk();
    EXPECT_FALSE(isDown());
    EXPECT_EQ(readBox(), "Kestrune Gradek Error: Could not enable Safe Mode - object doesn't exist (4)");
    readAndPressEnter();

    // The second request of an impatient user is refused, but the first was not.
    for (int i = 0; i < 2; ++i) router.delayNext(enter, 500);
    for (int i = 0; i < 3; ++i) clickButton();
    letThemTalk();
    testdesk::advance(500);
    letThemTalk();
    EXPECT_TRUE(isDown());
    EXPECT_TRUE(left().empty());
    EXPECT_EQ(readBox(), "");
}

// The default configuration

class DefaultConfiguration : public MainWindowTest {
protected:
    enum : unsigned { keep = 11, remove = 12 };

    void startUntilAsked() {
        router.hasDefaultConfiguration = true;
        startUntilShown();
        ASSERT_TRUE(testdesk::waitUntil([] { return box() != nullptr; }));
        EXPECT_EQ(readTitle(), question);
    }
    // The box in the middle of the screen: the second one has no focus.
    static IWindow* box() {
        IWindow* top = IWindow::findWindowAt({512, 384})->getTopParent();
        return top == getMainWindow() ? nullptr : top;
    }
    static string readTitle() { return box() ? box()->getText() : string(); }
    static string readText() { return box() ? box()->getChild(nullptr)->getText() : string(); }
    unsigned count(unsigned command) const { return router.getAsked({24, 8}, command).size(); }
    static void answer(const char* button) {
        IWindow* found = findText(box(), button);
        ASSERT_TRUE(found) << button;
        testdesk::advance(501); // the user reads it first
        click(found);
        letThemTalk();
    }
    static IWindow* findText(IWindow* parent, const string& text) {
        for (IWindow* child = nullptr; (child = parent->getChild(child));) {
            if (child->getText() == text) return child;
            if (IWindow* inner = findText(child, text)) return inner;
        }
        return nullptr;
    }

    static constexpr const char* question = "Kestrune Default Configuration";
};

TEST_F(DefaultConfiguration, CanBeKept) {
    startUntilAsked();
    EXPECT_EQ(
        readText(),
        "The following default configuration has been installed on your "
        "router:\r\n\r\nether1 is the way to the provider.\r\nether2 and ether3 share 192.0.2.1/24."
        "\r\nYou can click on \"Show Script\" to see the exact commands that are used to add and remove "
        "this default configuration.To remove this default configuration click on \"Remove "
        "Configuration\" or click on \"OK\" to continue. \r\n\r\nNOTE: If you are connected using the "
        "above IP and you remove it, you will be disconnected.\r\n");
    answer("OK");
    EXPECT_EQ(count(keep), 1u);
    EXPECT_EQ(count(remove), 0u);
    EXPECT_FALSE(box());
}

TEST_F(DefaultConfiguration, CanBeRemovedOnceItsScriptWasRead) {
    startUntilAsked();
    answer("Show Script...");
    EXPECT_EQ(readTitle(), "Kestrune Default Configuration Script");
    EXPECT_EQ(readText(), "add address 192.0.2.1/24 to bridge1");
    answer("OK");
    EXPECT_EQ(readTitle(), question) << "it has yet to be answered";
    EXPECT_EQ(count(CMD_GET), 2u);
    answer("Remove Configuration");
    EXPECT_EQ(count(remove), 1u);
    EXPECT_EQ(count(keep), 0u);
    EXPECT_FALSE(box());
}

TEST_F(DefaultConfiguration, SaysWhenItCannotBeRemoved) {
    startUntilAsked();
    router.refuseNext(remove, ERROR_NOTALLOWED);
    answer("Remove Configuration");
    EXPECT_EQ(readText(), "Couldn't remove configuration - not permitted (9)");
    answer("OK");
}

TEST_F(DefaultConfiguration, MayBeGoneWhenItsScriptWasRead) {
    startUntilAsked();
    answer("Show Script...");
    router.hasDefaultConfiguration = false;
    answer("OK");
    EXPECT_FALSE(box());
    EXPECT_EQ(count(keep) + count(remove), 0u);
}

// The end

TEST_F(MainWindowTest, AStartThatWasCancelledGoesNoFurther) {
    testdesk::setStep(mayEndLater);
    router.delayNext(CMD_GET, 100);
    start();
    ASSERT_TRUE(testdesk::waitUntil([&] { return !router.getAsked({13, 6}, CMD_GET).empty(); }));
    getMainWindow()->destroy(); // as "Cancel" does, while the preferences are on their way
    testdesk::advance(100);
    letThemTalk();
    EXPECT_FALSE(getMainWindow()->isShown());
    EXPECT_TRUE(router.getAsked({13, 6}, CMD_SET).empty());
    PostQuitMessage(0); // for the end of the test
}

TEST_F(MainWindowTest, CommentsCanComeBackAndForgottenPanesAreNotSaved) {
    startUntilShown();
    EXPECT_TRUE(hasProvider("cmnt"));
    unsigned forgotten;
    getSettings(noSettings, &forgotten, 0)->set("cols", "x");
    getPersistent(window())->save(getSettings(0, nullptr, 0), 0);
    EXPECT_FALSE(getSettings(forgotten, nullptr, 0));
}

TEST_F(MainWindowTest, GoesAtOnceWhileTheRouterHasYetToHangUp) {
    startUntilShown();
    testdesk::setStep(mayEndLater);
    window()->shutDown();
    EXPECT_FALSE(isShown());
    EXPECT_TRUE(window()->isRealized());
    EXPECT_TRUE(testdesk::waitUntil([] { return !getMainWindow()->isRealized(); }));
    EXPECT_EQ(router.getAsked({13, 6}, CMD_SET).size(), 1u);
    PostQuitMessage(0); // for the end of the test
}

TEST_F(MainWindowTest, ASignalEndsItAsExitDoesAndTheNextOneAtOnce) {
    for (const int number : {SIGTERM, SIGINT})
        signal(number, SIG_DFL); // a test in the background ignores one
    startUntilShown();
    testdesk::setStep(mayEndLater);
    showError("Error", "Nobody reads this");
    raise(SIGTERM);
    EXPECT_EXIT(raise(SIGINT), testing::KilledBySignal(SIGINT), "") << "the loop may be stuck";
    EXPECT_TRUE(testdesk::waitUntil([] { return !getMainWindow()->isRealized(); }));
    EXPECT_EQ(router.getAsked({13, 6}, CMD_SET).size(), 1u);
    PostQuitMessage(0); // for the end of the test
}

// The terminal and its shell both send the signal.
TEST_F(MainWindowTest, AClosedTerminalEndsItAsExitDoes) {
    signal(SIGHUP, SIG_DFL);
    startUntilShown();
    testdesk::setStep(mayEndLater);
    for (int i = 0; i < 2; ++i) raise(SIGHUP);
    EXPECT_TRUE(testdesk::waitUntil([] { return !getMainWindow()->isRealized(); }));
    EXPECT_EQ(router.getAsked({13, 6}, CMD_SET).size(), 1u);
    PostQuitMessage(0); // for the end of the test
}

TEST_F(MainWindowTest, OutlivesItsTerminalWhenItIsToIgnoreThat) {
    signal(SIGHUP, SIG_IGN);
    startUntilShown();
    raise(SIGHUP);
    letThemTalk();
    EXPECT_TRUE(isShown());
}

// A host may keep the layout in a file of its own.
TEST_F(MainWindowTest, TheOpenWindowsStayAmongTheSettingsWhenTheLinkIsLost) {
    startUntilShown();
    openWindow(createMDIPane("Notes", nullptr, 0, 0), "notes");
    router.closeConnections();
    ASSERT_TRUE(testdesk::waitUntil([] { return readBox() == "Error: Router has been disconnected!"; }));
    answerLastBox();
    const vector<unsigned> open = readSettingsList(getSettings(0, nullptr, 0), "open");
    ASSERT_EQ(open.size(), 1u);
    IMessage* const record = getSettings(open[0], nullptr, 0);
    ASSERT_TRUE(record);
    EXPECT_EQ(*record->get("type"), "notes");
}

TEST_F(MainWindowTest, TheLayoutIsSavedOnceAtTheEnd) {
    startUntilShown();
    window()->getHidePasswordsBox()->setChecked(false);
    const Rect place(40, 30, 840, 630);
    window()->setBounds(nullptr, place, 0);
    bool ended = false;
    testdesk::setStep([&] {
        MSG message;
        if (GetMessageA(&message, 0, 0, 0))
            DispatchMessageA(&message);
        else
            ended = true;
    });
    IMenuEntry* menus = findLauncher()->getGroup();
    IMenuEntry* last = menus->child(menus->count() - 1);
    EXPECT_EQ(last->getName(), "Exit");
    const HWND handle = window()->getHandle();
    last->activate();
    testdesk::closeWindow(handle); // an impatient user
    EXPECT_TRUE(testdesk::waitUntil([&] { return ended; }));
    letThemTalk();
    const vector<nv::message> saved = router.getAsked({13, 6}, CMD_SET);
    ASSERT_EQ(saved.size(), 1u);
    EXPECT_EQ(readBox(), "");

    loadSettings(saved[0].getRawArray(1));
    IMessage* record = getSettings(0, nullptr, 0);
    EXPECT_EQ(*record->get("hpwd"), string(1, '\0'));
    WINDOWPLACEMENT placement;
    ASSERT_EQ(record->get("winsize")->size(), sizeof placement);
    std::memcpy(&placement, record->get("winsize")->begin(), sizeof placement);
    EXPECT_EQ(Rect(placement.rcNormalPosition), place);
    PostQuitMessage(0); // for the end of the test
}

} // namespace
