// How long the client takes from the start of its process to the logged-in window, and how much memory it has
// then, beside xterm on the same display.

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>
#include <xcb/xcb.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <memory>
#include <string>
#include <vector>

#include "base/log.h"
#include "bench/measure.h"
#include "demo/router.h"
#include "platform/memory.h"

namespace {

// Follows the windows directly below the root. It has to exist before a measured program starts,
// or the event of its window appearing could be missed.
class Screen {
public:
    Screen() {
        const std::uint32_t topWindows = XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY;
        xcb_change_window_attributes(xcb, root, XCB_CW_EVENT_MASK, &topWindows);
        xcb_flush(xcb);
    }
    // Being mapped isn't enough: the wait ends when the window has content, which is looked at
    // about every 200 microseconds. The mask 0x7F removes the bit that marks events sent by other
    // clients.
    void waitForWindow() {
        xcb_window_t window = 0;
        while (const auto event = waitForEvent())
            if ((event->response_type & 0x7F) == XCB_MAP_NOTIFY) {
                window = reinterpret_cast<xcb_map_notify_event_t*>(event.get())->window;
                break;
            }
        while (!showsSomething(window)) usleep(200);
    }
    // Keeps the next measurement from starting while the last window still exists.
    void waitForEnd() {
        while (const auto event = waitForEvent())
            if ((event->response_type & 0x7F) == XCB_DESTROY_NOTIFY) return;
    }

private:
    template<class T> static auto own(T* block) { return std::unique_ptr<T, decltype(&free)>(block, free); }
    std::unique_ptr<xcb_generic_event_t, decltype(&free)> waitForEvent() {
        return own(xcb_wait_for_event(xcb));
    }

    // A window that isn't painted yet has one colour.
    bool showsSomething(xcb_window_t window) {
        // The server refuses the image while the window isn't viewable or is smaller than this,
        // which then counts as not painted. The pixels are read as 32 bits each, 150 * 60 = 9000
        // of them.
        constexpr int width = 150, height = 60;
        const auto image = own(xcb_get_image_reply(
            xcb, xcb_get_image(xcb, XCB_IMAGE_FORMAT_Z_PIXMAP, window, 0, 0, width, height, ~0u), nullptr));
        if (!image) return false;
        const auto* pixels = reinterpret_cast<const std::uint32_t*>(xcb_get_image_data(image.get()));
        return std::any_of(pixels, pixels + width * height,
                           [=](std::uint32_t pixel) { return pixel != pixels[0]; });
    }

    xcb_connection_t* const xcb = xcb_connect(nullptr, nullptr);
    const xcb_window_t root = xcb_setup_roots_iterator(xcb_get_setup(xcb)).data->root;
};

struct Cost {
    double milliseconds;
    long kilobytes;
};

// The clock starts before the fork, so creating the process and loading the program are part of
// the time.
Cost measureStart(Screen& screen, const char* program, const char* argument) {
    const double start = now();
    const pid_t process = fork();
    if (process == 0) {
        if (!std::freopen("/dev/null", "r", stdin) || !std::freopen("/dev/null", "w", stdout) ||
            !std::freopen("/dev/null", "w", stderr))
            _exit(1);
        // A null `argument` simply ends the argument list early, as for xterm.
        execlp(program, program, argument, nullptr);
        // Reached only if the program couldn't be started. Without it the child would go on as a
        // second copy of the benchmark.
        _exit(1);
    }
    screen.waitForWindow();
    // Braces evaluate from left to right, so the time is taken before the memory is read. Both
    // need the process still alive, hence the kill afterwards.
    const Cost cost{now() - start, residentKilobytes(process)};
    kill(process, SIGKILL);
    // Collects the killed child, so that no zombies pile up over the rounds.
    waitpid(process, nullptr, 0);
    screen.waitForEnd();
    return cost;
}

// Sorts its own copy, which must not be empty. Of 41 costs it takes index 20, with 20 on either
// side. The memory is that of the run with the median time, not a median of its own.
Cost reportMedian(const char* name, std::vector<Cost> costs) {
    std::ranges::sort(costs, {}, &Cost::milliseconds);
    const Cost median = costs[costs.size() / 2];
    std::printf("%-11s %6.1f ms, %5.1f MB\n", name, median.milliseconds, double(median.kilobytes) / 1024);
    return median;
}

// The child inherits the router with its open port and serves it until it is killed. The parent
// gets the child's number back at once.
pid_t serve(DemoRouter& router) {
    const pid_t process = fork();
    if (process != 0) return process;
    router.remembersRequests = false;
    for (MSG message; GetMessageA(&message, 0, 0, 0);) DispatchMessageA(&message);
    _exit(0);
}

} // namespace

int main() {
    alarm(60);                                // gives up if a window never appears
    std::setvbuf(stdout, nullptr, _IONBF, 0); // so that forked children inherit no unwritten output
    cout.rdbuf(nullptr);
    setDisplay(std::make_unique<MemoryDisplay>());
    DemoRouter router;
    const std::string address = "127.0.0.1:" + std::to_string(router.getPort());
    // Forked before Screen connects, so the serving process holds no copy of that connection.
    const pid_t server = serve(router);
    Screen screen;
    std::vector<Cost> ofXterm, ofClient;
    for (int i = 0; i < 41; ++i) { // in turn, so that other work on the machine hinders both alike
        ofXterm.push_back(measureStart(screen, "xterm", nullptr));
        ofClient.push_back(measureStart(screen, GRADEK, address.c_str()));
    }
    const Cost xterm = reportMedian("xterm", ofXterm), client = reportMedian("the client", ofClient);
    kill(server, SIGKILL);

    // The limit is inclusive: 20 * 1024 = 20480 kilobytes still pass.
    constexpr long mostMegabytes = 20;
    const bool sooner = client.milliseconds < xterm.milliseconds,
               small = client.kilobytes <= mostMegabytes * 1024;
    // A ratio below 1 means that the client was sooner. The exit code is 0 only if both goals are
    // met.
    std::printf("%.2f times as long; sooner: %s; in at most %ld MB: %s\n",
                client.milliseconds / xterm.milliseconds, verdict(sooner), mostMegabytes, verdict(small));
    return sooner && small ? 0 : 1;
}
