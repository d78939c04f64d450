#pragma once

#include "app/application.h"
#include "base/client.h"
#include "demo/router.h"
#include "tests/client.h"
#include "tests/print.h"
#include "tests/wtk/windowtest.h"

// The whole client on the desktop in memory, and a router that it talks to.
class SessionTest : public WindowTest {
protected:
    void SetUp() override {
        if (getMainWindow()) GTEST_SKIP() << "a process has one session";
    }
    ~SessionTest() override {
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
    // A box that comes by itself hears no key before the user may have seen it.
    static void readAndPressEnter() {
        testdesk::advance(500);
        testdesk::stroke(VK_RETURN);
    }
    // The process ends with the box.
    static void answerLastBox() { EXPECT_EXIT(readAndPressEnter(), testing::ExitedWithCode(0), ""); }

    DemoRouter router;
    unsigned port = router.getPort();
    Reference<IAppHooks> application;
};
