#include "platform/endsignals.h"

#include <poll.h>
#include <signal.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <cerrno>
#include <cstdint>

#include "platform/loop.h"

static constexpr int endSignals[] = {SIGTERM, SIGINT, SIGHUP};
static int wakeUp = -1; // made before the first signal can come, and never closed

static void handleEndSignals(void (*handler)(int)) {
    for (const int number : endSignals) {
        struct sigaction action {};
        sigaction(number, nullptr, &action);
        if (action.sa_handler == SIG_IGN) continue;
        action = {};
        action.sa_handler = handler;
        action.sa_flags = SA_RESTART;
        sigaction(number, &action, nullptr);
    }
}

// A signal may interrupt anything, also the memory allocator or the loop. So this makes only system calls
// that are safe there.
static void noteSignal(int first) {
    const int error = errno;
    for (const int repeated : {first, SIGHUP}) signal(repeated, SIG_IGN);
    handleEndSignals(SIG_DFL);
    const std::uint64_t one = 1;
    [[maybe_unused]] const auto written = write(wakeUp, &one, sizeof one);
    errno = error;
}

void whenToldToEnd(std::function<void()> callback) {
    if (wakeUp < 0) wakeUp = eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC);
    watchDescriptor(wakeUp, POLLIN, [callback = std::move(callback)](short) {
        std::uint64_t count;
        if (read(wakeUp, &count, sizeof count) <= 0) return;
        handleEndSignals(SIG_IGN);
        callback();
    });
    handleEndSignals(noteSignal);
}
