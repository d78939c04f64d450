// From a demo router, which is a process of its own, through the link and the live map to the painted table.

#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <cstdio>

#include "api/connection/connection.h"
#include "api/login/login.h"
#include "base/log.h"
#include "bench/tables/panewindow.h"
#include "demo/router.h"
#include "platform/memory.h"
#include "tests/client.h"

namespace {

constexpr unsigned longPath[] = {1001, noID}, polledPath[] = {1002, noID};
constexpr unsigned longCount = 100000, polledCount = 10000;

double now() {
    using namespace std::chrono;
    return duration<double, std::milli>(steady_clock::now().time_since_epoch()).count();
}

// The condition is tested before each wait, so one that depends on time alone is noticed only when
// another message has come. A quit message also ends the loop, with the condition still unmet.
template<class Condition> void talkUntil(Condition condition) {
    for (MSG message; !condition() && GetMessageA(&message, 0, 0, 0);) DispatchMessageA(&message);
}

// Ids count from 1, so the last object's id equals the count; measureArrival waits for that one.
void fill(Section& section, unsigned count) {
    unsigned id = 0;
    for (const Sample& sample : makeSamples(count)) section.put(++id, {true, Record::describe(sample)});
}

[[noreturn]] void beRouter(int portPipe) {
    // The kernel kills the router when its parent ends, so it needs no other way to stop.
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    setDisplay(std::make_unique<MemoryDisplay>());
    DemoRouter router;
    router.remembersRequests = false;
    fill(router.add({.path = {longPath[0]}, .name = "entry"}), longCount);
    // Each update gives the sort column a new random value, so rows keep moving in the sorted
    // table.
    const auto count = [](unsigned, nv::message& fields, unsigned) { fields.setU32(1 + bytesField, rand()); };
    fill(router.add({.path = {polledPath[0]}, .name = "counter", .update = count}), polledCount);
    const unsigned port = router.getPort();
    // The port goes out only after both sections are filled, which keeps that work out of the
    // client's figures.
    if (write(portPipe, &port, sizeof port) == sizeof port) talkUntil([] { return false; });
    _exit(1);
}

bool logInToNewRouter() {
    int ends[2];
    if (pipe(ends) != 0) return false;
    if (fork() == 0) beRouter(ends[1]);
    // With this copy of the writing end closed, read returns 0 instead of hanging if the router
    // dies before it sends the port.
    close(ends[1]);
    unsigned port = 0;
    if (read(ends[0], &port, sizeof port) != sizeof port) return false;

    setDisplay(std::make_unique<MemoryDisplay>());
    setRunOption("rport", std::to_string(port).c_str());
    getConnection()->connect("127.0.0.1");
    bool loggedIn = false;
    getLogin()->login("admin", "", bindFunction([&](IEvent*) { loggedIn = true; }));
    talkUntil([&] { return loggedIn; });
    return true;
}

// The user presses Down ten times a second all the while.
void measureArrival() {
    const Reference<IObjectMap> map = createObjectMap(Record::make, longPath, true);
    const Reference<PaneWindow> window = new PaneWindow(map);
    ITable* table = window->getTable();
    const double start = now(), cpuAtStart = getCpuMilliseconds();
    double pressed = start, longestWait = 0;
    bool isAnswered = true;
    table->addSelectionListener(bindFunction([&](IEvent*) {
        // Counted from when the key was due, not from when it was posted. If a key is due at 300
        // ms, but the loop gets to it at 450 and the selection changes at 460, the wait is 160 ms.
        longestWait = std::max(longestWait, now() - pressed);
        isAnswered = true;
    }));

    map->activate();
    talkUntil([&] {
        if (isAnswered && now() >= pressed + 100) {
            pressed += 100;
            isAnswered = false;
            table->postMessage(WM_KEYDOWN, VK_DOWN, 0);
        }
        // Waiting for the outstanding key as well lets its delay count in the longest wait.
        return map->find(longCount) && isAnswered;
    });
    table->invalidate(false);
    table->update();

    rusage usage;
    // Linux gives the peak in kilobytes, and for this process alone, so the router's memory is not
    // in it.
    getrusage(RUSAGE_SELF, &usage);
    std::printf("%u objects arrive in a sorted table: %.0f ms (the client works %.0f ms), %ld MB in all,\n"
                "    and a key waits %.0f ms at most\n",
                longCount, now() - start, getCpuMilliseconds() - cpuAtStart, usage.ru_maxrss / 1024,
                longestWait);
    window->destroy();
    map->close();
}

void measurePolling() {
    constexpr unsigned period = 1000, polls = 5;
    const Reference<IObjectMap> map = createObjectMap(Record::make, polledPath, true);
    map->setRefresh(period, 0);
    const Reference<PaneWindow> window = new PaneWindow(map);
    window->clickHeader(bytesField);
    unsigned told = 0;
    map->addMapListener(bindFunction([&](IEvent*) { ++told; }));
    map->activate();
    // Two events per row pass first, so that the arrival of the rows stays out of the measured
    // time.
    talkUntil([&] { return told >= 2 * polledCount; });

    const double cpuAtStart = getCpuMilliseconds();
    talkUntil([&] { return told >= (2 + polls) * polledCount; });
    // The processor's time is set against the nominal five seconds: 250 ms of work gives 100 * 250
    // / 5000 = 5%.
    std::printf("%u rows, polled each second and sorted by a counter: %.1f%% of a core\n", polledCount,
                100 * (getCpuMilliseconds() - cpuAtStart) / (polls * period));
    window->destroy();
    map->close();
}

} // namespace

// Runs in a process of its own, so that the later measurements begin with a fresh heap and without a link.
bool measureWholeRoad() {
    cout.rdbuf(nullptr); // the log would come between the figures
    if (fork() == 0) {
        if (!logInToNewRouter()) _exit(1);
        measureArrival();
        measurePolling();
        // _exit does not flush the buffers of stdio, so without this the figures could be lost.
        std::fflush(stdout);
        _exit(0);
    }
    int status = 1;
    wait(&status);
    // Zero means a normal exit with code 0; a child killed by a signal counts as failed too.
    return status == 0;
}
