#include "platform/types.h"

#include <chrono>
#include <optional>

#include "platform/handles.h"
#include "platform/loop.h"

static thread_local DWORD lastError = 0;
static std::optional<std::uint64_t> heldClock;

DWORD GetLastError() { return lastError; }

void SetLastError(DWORD error) { lastError = error; }

HANDLE newHandle() {
    constexpr HANDLE highestSmall = 0x10000; // calls take some small numbers in place of a handle
    static HANDLE last = highestSmall;
    if (++last <= highestSmall) last = highestSmall + 1; // it has wrapped around
    return last;
}

std::uint64_t monotonicMilliseconds() {
    using namespace std::chrono;
    if (heldClock) return *heldClock;
    return static_cast<std::uint64_t>(
        duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count());
}

void holdClock(std::optional<std::uint64_t> milliseconds) { heldClock = milliseconds; }

bool isClockHeld() { return heldClock.has_value(); }

DWORD GetTickCount() { return static_cast<DWORD>(monotonicMilliseconds()); }
