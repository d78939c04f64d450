#include "platform/loop.h"

#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <map>
#include <memory>
#include <mutex>
#include <vector>

namespace {

struct Watch {
    short events;
    // Shared, so that a running callback survives the removal of its own watch.
    std::shared_ptr<std::function<void(short)>> callback;
};

// Never destroyed: the library's own static objects may still use the loop while the process ends.
struct Loop {
    std::map<int, Watch> watches;

    std::mutex mutex; // guards `calls`
    std::vector<std::function<void()>> calls;
    const int wakeUp = eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC);
};

Loop& loop() {
    static auto* only = new Loop;
    return *only;
}

void runCalls() {
    std::vector<std::function<void()>> calls;
    {
        std::lock_guard lock(loop().mutex);
        calls.swap(loop().calls);
        std::uint64_t count;
        while (read(loop().wakeUp, &count, sizeof count) > 0) {
        }
    }
    for (auto& call : calls) call();
}

} // namespace

void watchDescriptor(int descriptor, short events, std::function<void(short)> callback) {
    loop().watches[descriptor] = {events, std::make_shared<std::function<void(short)>>(std::move(callback))};
}

void unwatchDescriptor(int descriptor) { loop().watches.erase(descriptor); }

void runInLoop(std::function<void()> callback) {
    std::lock_guard lock(loop().mutex);
    loop().calls.push_back(std::move(callback));
    const std::uint64_t one = 1;
    // The write fails only when a wake-up is pending anyway.
    [[maybe_unused]] auto written = write(loop().wakeUp, &one, sizeof one);
}

void waitForCallbacks(int milliseconds, int otherDescriptor) {
    std::vector<pollfd> descriptors{{loop().wakeUp, POLLIN, 0}, {otherDescriptor, POLLIN, 0}};
    for (auto& [descriptor, watch] : loop().watches) descriptors.push_back({descriptor, watch.events, 0});
    if (poll(descriptors.data(), descriptors.size(), milliseconds) <= 0) return;

    if (descriptors[0].revents) runCalls();
    for (std::size_t i = 2; i < descriptors.size(); ++i) {
        if (!descriptors[i].revents) continue;
        auto watch = loop().watches.find(descriptors[i].fd);
        if (watch == loop().watches.end()) continue; // an earlier callback removed the watch
        auto callback = watch->second.callback;
        (*callback)(descriptors[i].revents);
    }
}
