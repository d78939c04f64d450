// A router to try the client on: demo-router [--port N] [--keep FILE]
#include <poll.h>
#include <sys/signalfd.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>

#include "base/eventlistener.h"
#include "base/log.h"
#include "demo/router.h"
#include "platform/loop.h"
#include "platform/memory.h"
#include "wtk/window/timer.h"

// After SIGTERM the router runs on for a moment, so that the requests which a client sent just before still
// arrive.
static void endSoonAfterSignal() {
    constexpr unsigned grace = 200; // milliseconds
    sigset_t ending;
    sigemptyset(&ending);
    sigaddset(&ending, SIGTERM);
    sigprocmask(SIG_BLOCK, &ending, nullptr);
    const int signals = signalfd(-1, &ending, SFD_CLOEXEC);
    watchDescriptor(signals, POLLIN, [=](short) {
        unwatchDescriptor(signals);
        addTimer(grace, bindFunction([](IEvent*) { PostQuitMessage(0); }), nullptr, false);
    });
}

static int explain() {
    std::puts(
        "demo-router [--port N] [--keep FILE]\n"
        "Answers as a router on 127.0.0.1, to admin and guest with empty passwords, and writes its port.\n"
        "  --port N     listen there; else on a free port\n"
        "  --keep FILE  keep the users' preferences in this file\n"
        "Everything else that is changed lasts until the program ends.");
    return 2;
}

int main(int count, char** arguments) {
    unsigned port = 0;
    const char* file = "";
    for (int i = 1; i < count; i += 2) {
        if (i + 1 == count) return explain();
        if (!std::strcmp(arguments[i], "--port"))
            port = std::atoi(arguments[i + 1]);
        else if (!std::strcmp(arguments[i], "--keep"))
            file = arguments[i + 1];
        else
            return explain();
    }

    delete cout.rdbuf(nullptr);                    // standard output is for the port alone
    setDisplay(std::make_unique<MemoryDisplay>()); // the router needs windows for socket events only
    DemoRouter router(port);
    if (!router.getPort()) {
        std::fprintf(stderr, "demo-router: port %u is taken\n", port);
        return 1;
    }
    router.preferencesFile = file;
    router.remembersRequests = false;
    std::printf("%u\n", router.getPort());
    std::fflush(stdout);
    endSoonAfterSignal();
    for (MSG message; GetMessageA(&message, 0, 0, 0);) DispatchMessageA(&message);
}
