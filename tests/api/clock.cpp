/*
 * Moves the test desktop's time on request, after a global gtest environment has started that
 * desktop ahead of the first test.
 */
#include "tests/api/clock.h"

#include <gtest/gtest.h>

#include "platform/testing.h"
#include "platform/windows/timers.h"

namespace {
struct Desktop : testing::Environment {
    void SetUp() override { testdesk::start(); }
};
} // namespace

[[maybe_unused]] static const auto* desktop = testing::AddGlobalTestEnvironment(new Desktop);

void passTime(unsigned milliseconds) { testdesk::advance(static_cast<int>(milliseconds)); }

unsigned countTimers() { return nextTimerTime() ? 1 : 0; }
