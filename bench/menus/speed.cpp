// Measures the client with all its menus, as people use it:
//   menus-speed menus [PART OF A NAME]  how soon after the click each menu is shown, with its data
//   menus-speed idle                    what ten live windows cost in ten minutes without any input
//   menus-speed closing                 what is left of a thousand windows that were opened and closed
// The exit status is 1 when a target is missed.

#include <malloc.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <functional>
#include <sstream>

#include "bench/menus/user.h"
#include "tests/app/mainscreen.h"

namespace {

double processorTime() { return 1000.0 * std::clock() / CLOCKS_PER_SEC; } // milliseconds

// Opening

// Runs `work` in a new client process, in which nothing has been opened yet, and answers what `work` wrote to
// its stream.
std::string inNewClient(const std::function<void(User&, std::ostream&)>& work) {
    int ends[2];
    if (pipe(ends) != 0) std::exit(2);
    const pid_t process = fork();
    if (process == 0) {
        alarm(60);
        User::run([&](User& user) {
            std::ostringstream said;
            work(user, said);
            return write(ends[1], said.view().data(), said.view().size()) >= 0;
        });
    }
    close(ends[1]);
    waitpid(process, nullptr, 0);
    std::string said(1 << 16, '\0');
    said.resize(std::max<ssize_t>(0, read(ends[0], said.data(), said.size())));
    close(ends[0]);
    return said;
}

struct Opening {
    double wait; // milliseconds
    // The client's processor time, including the launcher's. On a busy machine it is more reliable than
    // `wait`.
    double work;
};

Opening measureFirstOpening(const std::string& menu) {
    const std::string said = inNewClient([&](User& user, std::ostream& out) {
        const double used = processorTime(), wait = user.open(menu);
        out << wait << ' ' << processorTime() - used;
    });
    if (Opening opening; std::istringstream(said) >> opening.wait >> opening.work) return opening;
    std::printf("%s has not opened\n", menu.c_str());
    std::exit(2);
}

bool measureMenus(const std::string& onlyWith) {
    constexpr double bar = 30;
    std::istringstream menus(inNewClient([](User& user, std::ostream& out) {
        for (const std::string& menu : user.listMenus()) out << menu << '\n';
    }));
    std::vector<std::pair<double, std::string>> medians;
    for (std::string menu; std::getline(menus, menu);) {
        if (menu.find(onlyWith) == menu.npos) continue;
        Opening tries[3];
        for (Opening& opening : tries) opening = measureFirstOpening(menu);
        std::ranges::sort(tries, {}, &Opening::wait);
        const auto& [best, median, worst] = tries;
        std::printf("%-32s %6.1f ms (%.1f to %.1f), %.1f ms of work\n", menu.c_str(), median.wait, best.wait,
                    worst.wait, median.work);
        medians.emplace_back(median.wait, menu);
    }
    if (medians.empty()) {
        std::puts("no such menu");
        return false;
    }
    std::ranges::sort(medians);
    const auto& [longest, slowest] = medians.back();
    std::printf(
        "%zu menus, half of them within %.1f ms; the slowest is %s with %.1f ms; within %.0f ms: %s\n",
        medians.size(), medians[medians.size() / 2].first, slowest.c_str(), longest, bar,
        verdict(longest <= bar));
    return longest <= bar;
}

// Memory. The client's handles and timers lie on its heap.

struct Holdings {
    long resident, heap, descriptors, serverResources, serverResident;
};

Holdings takeStock(User& user, const std::string& when) {
    const struct mallinfo2 heap = mallinfo2();
    const Holdings held{residentKilobytes(getpid()), long(heap.uordblks + heap.hblkhd) / 1024,
                        std::ranges::distance(std::filesystem::directory_iterator("/proc/self/fd")),
                        user.server.countResources(), user.server.getKilobytes()};
    std::printf("%-14s %6ld KB resident, %5ld KB heap, %2ld descriptors; X server: %ld resources, %ld KB\n",
                when.c_str(), held.resident, held.heap, held.descriptors, held.serverResources,
                held.serverResident);
    return held;
}

bool isFlat(const Holdings& before, const Holdings& after) {
    constexpr long heapNoise = 64, pageNoise = 512; // kilobytes
    const bool flat =
        after.heap - before.heap <= heapNoise && after.resident - before.resident <= pageNoise &&
        after.descriptors <= before.descriptors && after.serverResources <= before.serverResources &&
        after.serverResident - before.serverResident <= pageNoise;
    std::printf("the heap has changed by %+ld KB, resident memory by %+ld KB; flat: %s\n",
                after.heap - before.heap, after.resident - before.resident, verdict(flat));
    return flat;
}

// Idling

// Tables that count, graphs that move and tools that run. The windows lie side by side, because a covered
// window isn't painted.
void openTenLiveWindows(User& user) {
    user.maximize();
    user.open("Interfaces");
    user.openFirstRow();
    user.turnTo("Traffic");
    for (const char* menu : {"IP > Firewall", "Queues", "System > Resources", "System > Clock", "Log",
                             "Tools > Torch", "Tools > Profile", "Quick Set"}) {
        user.open(menu);
        user.start();
    }
    constexpr int across = 4, width = 600, height = 460;
    int place = 0;
    for (IWindow* frame : listFrames()) {
        const Point corner(place % across * width, place / across * height);
        frame->setBounds(nullptr, Rect(corner, Point(width, height)), 0);
        std::printf("%s%s", place++ ? ", " : "", frame->getText().c_str());
    }
    std::printf(": %d windows\n", place);
}

bool measureIdling(User& user) {
    constexpr double bar = 2; // per cent
    constexpr int minutes = 10, minute = 60'000;
    openTenLiveWindows(user);
    user.server.stopWatching();
    user.rest(2 * minute); // until the tools' tables have filled
    const Holdings before = takeStock(user, "at first");
    Holdings after = before;
    const double start = now(), used = processorTime();
    for (int passed = 1; passed <= minutes; ++passed) {
        user.rest(minute);
        after = takeStock(user, "minute " + std::to_string(passed));
    }
    const double share = 100 * (processorTime() - used) / (now() - start);
    std::printf("%.2f %% of one core; less than %.0f %%: %s\n", share, bar, verdict(share < bar));
    return isFlat(before, after) && share < bar;
}

// Closing

// Answers how many windows it has opened.
int tryAllMenus(User& user) {
    int opened = 0;
    for (const std::string& menu : user.listMenus()) {
        user.open(menu);
        user.turnAllPages();
        user.start();
        if (user.openFirstRow()) user.turnAllPages();
        opened += user.closeAll();
    }
    return opened;
}

bool measureClosing(User& user) {
    user.calm = 15;
    tryAllMenus(user); // loads the code, pictures and letters that stay
    takeStock(user, "warming up");
    tryAllMenus(user); // loads the code that restores windows from their saved settings
    const Holdings before = takeStock(user, "at first");
    Holdings after = before;
    for (int opened = 0; opened < 1000;) {
        opened += tryAllMenus(user);
        after = takeStock(user, std::to_string(opened) + " windows");
    }
    return isFlat(before, after);
}

} // namespace

int main(int count, char** arguments) {
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    const std::string wanted = count > 1 ? arguments[1] : "";
    if (wanted == "idle") User::run(measureIdling);
    if (wanted == "closing") User::run(measureClosing);
    return measureMenus(count > 2 ? arguments[2] : "") ? 0 : 1;
}
