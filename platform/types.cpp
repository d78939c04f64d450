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
    static HANDLE last = 0x10000; // above all small numbers that calls take in place of a handle
    return ++last;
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
