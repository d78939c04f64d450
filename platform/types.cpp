/*
 * Keeps an error number for each thread, hands out handles and tells the time. While holdClock()
 * has set a moment, both clocks are computed from it instead of from the system. addSleep() then
 * moves only sleeplessMilliseconds() on.
 */
#include "platform/types.h"

#include <time.h>

#include <chrono>
#include <optional>

#include "platform/handles.h"
#include "platform/loop.h"

static thread_local DWORD lastError = 0;
static std::optional<std::uint64_t> heldClock;
static std::uint64_t heldSleep;

DWORD GetLastError() { return lastError; }

void SetLastError(DWORD error) { lastError = error; }

HANDLE newHandle() {
    constexpr HANDLE highestSmall = 0x10000; // calls take some small numbers in place of a handle
    static HANDLE last = highestSmall;
    // After 0xFFFFFFFF the increment gives 0, which must not name anything, so counting starts
    // again at 0x10001.
    if (++last <= highestSmall) last = highestSmall + 1; // it has wrapped around
    return last;
}

std::uint64_t monotonicMilliseconds() {
    using namespace std::chrono;
    if (heldClock) return *heldClock;
    return static_cast<std::uint64_t>(
        duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count());
}

std::uint64_t sleeplessMilliseconds() {
    if (heldClock) return *heldClock + heldSleep;
    timespec now{};
    clock_gettime(CLOCK_BOOTTIME, &now);
    return static_cast<std::uint64_t>(now.tv_sec) * 1000 +
           static_cast<std::uint64_t>(now.tv_nsec) / 1'000'000;
}

void holdClock(std::optional<std::uint64_t> milliseconds) { heldClock = milliseconds; }

void addSleep(std::uint64_t milliseconds) { heldSleep += milliseconds; }

bool isClockHeld() { return heldClock.has_value(); }

// Keeps the low 32 bits: 4,294,967,296 milliseconds read as 0.
DWORD GetTickCount() { return static_cast<DWORD>(monotonicMilliseconds()); }
