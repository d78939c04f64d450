// How long a log takes from the demo router to the screen, and what one more entry costs while the oldest one
// goes. The client and the router are this one process, so the times include the work of both. The timers run
// on a simulated clock, so the times don't include the tenth of a second that the view waits before it shows
// new entries.

#include <chrono>
#include <cstdio>

#include "api/connection/connection.h"
#include "api/login/login.h"
#include "base/log.h"
#include "demo/router.h"
#include "menus/system/logview.h"
#include "platform/testing.h"
#include "tests/client.h"
#include "values/convertors/enums.h"

namespace {

const char* topicNames[] = {"", "system", "critical", "error", "info", nullptr};

template<class Work> double millisecondsOf(Work work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

class Frame : public IWindow {
public:
    void realize(IWindow* parent) override { createLightCanvas(parent, WS_POPUP | WS_CLIPCHILDREN, 0); }
    bool isTopWindow() override { return true; }
};

string makeText() {
    static unsigned number = 1000000;
    string text = string("entry ") + std::to_string(++number) + " from 198.51.100.9 via ssh";
    if (number % 4 == 0) text += ", and it goes on for so long that it needs one more line, or even two";
    return text;
}

double measure(DemoRouter& router, unsigned size) {
    router.longestLog = size;
    for (unsigned i = 0; i < size; ++i) router.log(makeText());

    LogStore store;
    const Reference<IWindow> frame = new Frame;
    Reference<LogView> view;
    const double fetch = millisecondsOf([&] {
        store.startFollowing();
        check(testdesk::waitUntil([&] { return store.getEntries().size() == size; }));
    });
    const double open = millisecondsOf([&] {
        frame->setBounds(nullptr, {0, 0, 600, 400}, 0);
        frame->create(nullptr);
        frame->add(view = new LogView(store, createEnum(topicNames)));
        view->setBounds(nullptr, {0, 0, 600, 400}, 0);
        testdesk::settle();
    });

    vector<double> times;
    for (int i = 0; i < 501; ++i) {
        const string text = makeText();
        times.push_back(millisecondsOf([&] {
            router.log(text);
            check(testdesk::waitUntil([&] {
                const LogStore::Entries& entries = store.getEntries();
                return entries.size() == size && std::prev(entries.end())->value->message == text;
            }));
            testdesk::advance(100);
        }));
        check(view->getLines().rowAt(view->getLines().size() - 1).entry->message == text);
    }
    frame->destroy();
    std::ranges::sort(times);
    const double median = times[times.size() / 2];
    std::printf("%6u entries: fetched in %5.1f ms, opened in %5.1f ms; a new one is shown in %.3f ms\n", size,
                fetch, open, median);
    return median;
}

} // namespace

int main() {
    cout.rdbuf(nullptr);
    testdesk::start();
    DemoRouter router;
    router.remembersRequests = false;
    setRunOption("rport", std::to_string(router.getPort()).c_str());
    getConnection()->connect("127.0.0.1");
    bool loggedIn = false;
    getLogin()->login("admin", "", bindFunction([&](IEvent*) { loggedIn = true; }));
    check(testdesk::waitUntil([&] { return loggedIn; }));

    const double inShort = measure(router, 1000);
    testdesk::waitUntil([] { return false; }, 50); // until the router knows that nobody listens
    const double inLong = measure(router, 100000);
    std::printf("a new entry costs %.2f times as much in the long log\n", inLong / inShort);
}
