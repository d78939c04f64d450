#include "platform/x11/serverclock.h"

#include <gtest/gtest.h>

namespace {

TEST(ServerClock, FollowsDriftAndSleepAndWrapsAround) {
    constexpr DWORD day = 86'400'000,
                    apart = 0xFFFF'0000; // the server's clock is ahead, and wraps around first
    const struct {
        DWORD after, late; // since the last event; between the event and its arrival
        int drift;         // of the clocks since the start
        DWORD wrong;       // by how much the event seems too late
        const char* what;
    } events[] = {
        {0, 30, 0, 30, "nothing is known yet"},
        {100, 2, 0, 2, "a quicker one"},
        {100, 700, 0, 2, "the client was busy"},
        {0xFFFF'0000, 3, 0, 3, "wrapped around"},
        {100, 900, 0, 3, "busy again"},
        {day, 5, 2000, 5, "our clock runs faster"},
        {day, 5, -2000, 5, "the server's runs faster"},
        {100, 60, -2000, 5, "busy again"},
        {100, 1, 3'600'000, 1, "the server has slept"},
        {100, 400, 3'600'000, 1, "busy again"},
    };
    ServerClock clock;
    DWORD happened = 5000;
    for (const auto& [after, late, drift, wrong, what] : events) {
        happened += after;
        EXPECT_EQ(clock.toOurs(happened - apart - DWORD(drift), happened + late), happened + wrong) << what;
    }
}

} // namespace
