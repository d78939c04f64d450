/*
 * Raises signals in the test process itself and counts how often the function given to
 * whenToldToEnd is called.
 */
#include "platform/endsignals.h"

#include <gtest/gtest.h>

#include <csignal>

#include "platform/testing.h"

class EndSignals : public testing::Test {
protected:
    void SetUp() override {
        testdesk::start();
        // Signal handling belongs to the whole process, so what one test sets would otherwise
        // carry over to the next.
        for (const int number : {SIGTERM, SIGINT, SIGHUP}) std::signal(number, SIG_DFL);
    }
    void waitForThem() {
        whenToldToEnd([this] { ++calls; });
    }
    int calls = 0;
};

TEST_F(EndSignals, CutNothingShortThatTheFirstHasBegun) {
    waitForThem();
    for (const int number : {SIGINT, SIGINT, SIGHUP}) std::raise(number);
    EXPECT_TRUE(testdesk::waitUntil([this] { return calls == 1; }));
    for (const int number : {SIGINT, SIGTERM, SIGHUP}) std::raise(number);
    // The condition never holds, so this waits its full time and gives a wrong second call the
    // chance to show.
    testdesk::waitUntil([] { return false; }, 30);
    EXPECT_EQ(calls, 1);
}

TEST_F(EndSignals, StayIgnoredIfTheyWereAtTheStart) {
    std::signal(SIGINT, SIG_IGN);
    waitForThem();
    for (const int number : {SIGINT, SIGTERM, SIGINT}) std::raise(number);
    EXPECT_TRUE(testdesk::waitUntil([this] { return calls == 1; }));
}
