/*
 * Runs the message queue through one hidden window, whose procedure notes timers and application
 * messages in a global list. The fixture makes the window and then clears the list and the hook; a
 * test posts messages or sets timers, lets the loop run by settle, advance or waitUntil, and
 * compares the list. The first test takes messages out of the queue itself and dispatches none, so
 * it looks at the MSG instead.
 */
#include <gtest/gtest.h>
#include <poll.h>
#include <unistd.h>

#include <thread>

#include "platform/desktop.h"
#include "platform/loop.h"
#include "platform/testing.h"
#include "tests/platform/windowclass.h"

namespace {

std::vector<std::pair<UINT, WPARAM>> seen;
std::function<void(UINT, WPARAM)> onMessage;

LRESULT record(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    // WM_TIMER lies below WM_APP and has to be named apart. Whatever else the window hears, as at
    // its making, stays out of the list.
    if (message == WM_TIMER || message >= WM_APP) {
        seen.emplace_back(message, wParam);
        if (onMessage) onMessage(message, wParam);
    }
    return DefWindowProcA(window, message, wParam, lParam);
}

class Messages : public testing::Test {
protected:
    Messages() {
        testdesk::start();
        registerClass("recorder", record);
        window = CreateWindowExA(0, "recorder", "", 0, 0, 0, 0, 0, 0, 0, nullptr, nullptr);
        seen.clear();
        onMessage = nullptr;
    }
    ~Messages() override { DestroyWindow(window); }

    using Seen = std::vector<std::pair<UINT, WPARAM>>;
    HWND window;
};

TEST_F(Messages, ComeInTheirOrderWithTimersAndTheEndLast) {
    SetTimer(window, 7, 0, nullptr);
    PostQuitMessage(3);
    PostMessageA(window, WM_APP, 1, 0);
    PostMessageA(window, WM_APP, 2, 0);

    MSG message;
    EXPECT_TRUE(GetMessageA(&message, 0, 0, 0));
    EXPECT_EQ(message.wParam, 1u);
    EXPECT_TRUE(GetMessageA(&message, 0, 0, 0));
    EXPECT_EQ(message.wParam, 2u);
    // The quit was posted first but comes after both posted messages. It makes GetMessageA return
    // zero, with the exit code 3 in wParam.
    EXPECT_FALSE(GetMessageA(&message, 0, 0, 0));
    EXPECT_EQ(message.wParam, 3u);
    EXPECT_TRUE(GetMessageA(&message, 0, 0, 0));
    EXPECT_EQ(message.message, WM_TIMER);
}

TEST_F(Messages, OfADestroyedWindowVanish) {
    SetTimer(window, 1, 10, nullptr);
    PostMessageA(window, WM_APP, 1, 0);
    DestroyWindow(window);
    testdesk::advance(100);
    EXPECT_EQ(seen, Seen{});
    EXPECT_FALSE(PostMessageA(window, WM_APP, 2, 0));
    EXPECT_EQ(GetLastError(), ERROR_INVALID_WINDOW_HANDLE);
}

TEST_F(Messages, OfACancelledTaskAreTakenBack) {
    PostMessageA(window, WM_APP, 1, 0);
    PostMessageA(window, WM_APP, 2, 0);
    // The third argument is matched with wParam, so the message with 2 stays.
    removePosted(window, WM_APP, 1);
    testdesk::settle();
    EXPECT_EQ(seen, (Seen{{WM_APP, 2}}));
}

TEST_F(Messages, TimersFireInOrderUntilKilled) {
    SetTimer(window, 1, 100, nullptr);
    SetTimer(window, 2, 40, nullptr);
    onMessage = [&](UINT, WPARAM id) {
        if (id == 1) KillTimer(window, 2);
    };
    testdesk::advance(250);
    // Timer 2 fires at 40 and 80. Timer 1 fires at 100 and kills it before 120, then again at 200;
    // 300 lies beyond the 250.
    EXPECT_EQ(seen, (Seen{{WM_TIMER, 2}, {WM_TIMER, 2}, {WM_TIMER, 1}, {WM_TIMER, 1}}));
}

TEST_F(Messages, ALateTimerFiresOnce) {
    SetTimer(window, 1, 10, nullptr);
    holdClock(monotonicMilliseconds() + 95);
    testdesk::settle();
    // Nine periods of 10 have passed after 95 milliseconds, but they count as one.
    EXPECT_EQ(seen.size(), 1u);
    testdesk::advance(10);
    EXPECT_EQ(seen.size(), 2u);
}

TEST_F(Messages, WakeForDescriptorsAndOtherThreads) {
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    watchDescriptor(ends[0], POLLIN, [&](short ready) {
        EXPECT_TRUE(ready & POLLIN);
        unwatchDescriptor(ends[0]); // from within its own callback
        PostMessageA(window, WM_APP, 1, 0);
    });
    std::thread worker([&] {
        runInLoop([&] { PostMessageA(window, WM_APP, 2, 0); });
        EXPECT_EQ(write(ends[1], "x", 1), 1);
    });
    // The two messages may come in either order, so their number alone is compared.
    EXPECT_TRUE(testdesk::waitUntil([] { return seen.size() == 2; }));
    worker.join();
    close(ends[0]);
    close(ends[1]);
}

} // namespace
