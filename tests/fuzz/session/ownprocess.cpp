/*
 * Runs each session in a fork and brings the result back by its exit status and one shared
 * mapping. The copy sets its limits and runs the session, whose exit(0) leads into endCopy; that
 * looks for leaks, shares the coverage counters and leaves with 0. A finding aborts, so the parent
 * sees another status and keeps its own counters.
 */
#include "tests/fuzz/session/ownprocess.h"

#include <cerrno>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <sanitizer/lsan_interface.h>
#include <sys/mman.h>
#include <sys/time.h>
#include <sys/wait.h>
#include <unistd.h>

extern "C" {
std::size_t __sanitizer_get_current_allocated_bytes();
int __sanitizer_get_ownership(const volatile void* block);
[[gnu::weak]] extern char __start___sancov_cntrs[], __stop___sancov_cntrs[]; // the fuzzer's; else null

// Fresh pages are slow, so freed ones come back sooner than usual.
const char* __asan_default_options() {
    return "quarantine_size_mb=32:malloc_context_size=12:handle_abort=1:allocator_release_to_os_interval_ms=-"
           "1";
}
}

static constexpr int longestStep = 10, longestWait = 120; // seconds of the processor, and of the clock
static constexpr std::size_t largestGrowth = 200 << 20;

static const std::size_t counterCount = __stop___sancov_cntrs - __start___sancov_cntrs;
// One byte more, since mmap refuses a length of 0, which is what a build without counters would
// ask for.
static void* const sharedCounters = allocateShared(counterCount + 1);
static std::size_t heapAtStart;

void* allocateShared(std::size_t size) {
    return mmap(nullptr, size, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
}

std::size_t heapInUse() { return __sanitizer_get_current_allocated_bytes(); }
bool isAllocated(const void* block) { return __sanitizer_get_ownership(block); }

bool isTracing() {
    static const bool wanted = std::getenv("KESTRUN_TRACE");
    return wanted;
}

void reportFinding(const char* what) {
    std::fprintf(stderr, "FINDING: %s\n", what);
    std::abort();
}

void beginStep() {
    if (heapInUse() > heapAtStart + largestGrowth) reportFinding("the client takes too much memory");
    const itimerval limit{{}, {longestStep, 0}};
    // This clock runs with the processor's work. A session that just waits uses none, and is
    // stopped by the alarm.
    setitimer(ITIMER_PROF, &limit, nullptr);
    alarm(longestWait);
}

// The other things that happen at an exit are the original's.
static void endCopy() {
    if (__lsan_do_recoverable_leak_check()) reportFinding("memory is lost");
    if (counterCount) std::memcpy(sharedCounters, __start___sancov_cntrs, counterCount);
    std::fflush(stdout);
    _exit(0);
}

bool runInOwnProcess(const std::function<void()>& session) {
    // Else the copy would inherit the unwritten output and print it a second time.
    std::fflush(stdout);
    const pid_t copy = fork();
    if (copy == 0) {
        for (const int timeUp : {SIGPROF, SIGALRM})
            std::signal(timeUp, [](int) { reportFinding("the client hangs"); });
        // Exit handlers run in reverse order: this one comes before those from the time before the
        // fork, and its _exit skips them.
        std::atexit(endCopy);
        heapAtStart = heapInUse();
        beginStep();
        session();
        reportFinding("the client doesn't end");
    }
    int status = -1;
    while (waitpid(copy, &status, 0) < 0 && errno == EINTR) {
    }
    if (status == 0 && counterCount) std::memcpy(__start___sancov_cntrs, sharedCounters, counterCount);
    return status == 0;
}
