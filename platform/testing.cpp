#include "platform/testing.h"

#include "platform/loop.h"
#include "platform/memory.h"
#include "platform/windows/timers.h"
#include "platform/windows/window.h"

namespace {

std::function<void()>& step() {
    static auto& step = *new std::function<void()>;
    return step;
}

void handleOneMessage() {
    if (step()) return step()();
    MSG message;
    if (!GetMessageA(&message, 0, 0, 0)) return;
    TranslateMessage(&message);
    DispatchMessageA(&message);
}

} // namespace

void testdesk::start() {
    setDisplay(std::make_unique<MemoryDisplay>());
    holdClock(1'000'000);
}

void testdesk::settle() {
    while (!isIdle()) handleOneMessage();
}

void testdesk::setStep(std::function<void()> newStep) { step() = std::move(newStep); }

bool testdesk::isIdle() { return !isMessageWaiting(); }

void testdesk::advance(int milliseconds) {
    settle();
    const std::uint64_t end = monotonicMilliseconds() + static_cast<std::uint64_t>(milliseconds);
    for (auto next = nextTimerTime(); next && *next <= end; next = nextTimerTime()) {
        holdClock(*next);
        settle();
    }
    holdClock(end);
}

bool testdesk::waitUntil(const std::function<bool()>& condition, int milliseconds) {
    constexpr int slice = 5;
    for (int waited = 0; !condition(); waited += slice) {
        if (waited >= milliseconds) return false;
        waitForCallbacks(slice);
        settle();
    }
    return true;
}
