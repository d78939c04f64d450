/*
 * Tests the main loop: a quit message ends the process with its code, and the application's filter
 * gets a message before its window does.
 */
#include "wtk/winmgr/mainloop.h"

#include "tests/wtk/windowtest.h"

namespace {

class MainLoop : public WindowTest {};

TEST_F(MainLoop, EndsTheProcessWithTheCodeOfTheQuitMessage) {
    const auto quit = [this] {
        PostQuitMessage(3);
        // Has no way out of its own: the exit inside processMessage ends it, in the child process
        // of EXPECT_EXIT.
        for (;;) processMessage(&hooks);
    };
    EXPECT_EXIT(quit(), testing::ExitedWithCode(3), "");
}

TEST_F(MainLoop, TheApplicationSeesMessagesBeforeTheirWindow) {
    struct Filter : IAppHooks {
        IWindow* start() override { return nullptr; }
        bool filterMessage(const MSG& message) override { return message.message == WM_APP; }
    } filter;
    struct Counting : HostWindow {
        bool onMsg(unsigned message, unsigned, long, long*) override {
            count += message >= WM_APP;
            return false;
        }
        int count = 0;
    };
    const Reference<Counting> window = new Counting;
    testdesk::setStep([&] { processMessage(&filter); });
    // The filter takes WM_APP, so of the two just WM_APP + 1 is counted.
    window->postMessage(WM_APP, 0, 0);
    window->postMessage(WM_APP + 1, 0, 0);
    testdesk::settle();
    EXPECT_EQ(window->count, 1);
    EXPECT_EQ(getActiveApp(), &filter);
    window->destroy();
}

} // namespace
