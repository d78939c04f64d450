#include <filesystem>
#include <fstream>
#include <sstream>

#include "tests/menus/menutest.h"
#include "wtk/tabs/tabpane.h"

// The client ends and starts again, with a desktop full of windows. Each of its runs is a child process, and
// the router keeps the preferences in a file.

namespace {

class ComingBack : public MenuTest {
protected:
    ComingBack() {
        std::filesystem::create_directories(folder);
        router.preferencesFile = preferences.c_str();
    }
    ~ComingBack() override { std::filesystem::remove_all(folder); }

    // Answers what was on the desktop when the user left.
    Text runClient(const std::function<void()>& work) {
        EXPECT_EXIT(runAndExit(work), testing::ExitedWithCode(0), "");
        return (std::ostringstream() << std::ifstream(report).rdbuf()).str();
    }

    void openThirtyWindows();
    void scatterWindows();

    const Text folder = testing::TempDir() + "comingback" + std::to_string(getpid());
    const Text preferences = folder + "/preferences", report = folder + "/desktop";

private:
    [[noreturn]] void runAndExit(const std::function<void()>& work) {
        logIn();
        work();
        std::ofstream(report) << describeDesktop();
        testdesk::setStep(
            nullptr); // the client's own loop would end the process before the router has listened
        open("Exit");
        const bool saved = testdesk::waitUntil([&] { return !asked({13, 6}, CMD_SET).empty(); });
        const testing::TestResult& result = *testing::UnitTest::GetInstance()->current_test_info()->result();
        for (int i = 0; i < result.total_part_count(); ++i)
            std::cerr << result.GetTestPartResult(i); // else unseen
        _exit(saved && !HasFailure() ? 0 : 1);
    }

    Text describeDesktop() {
        std::ostringstream all;
        for (IWindow* frame : frames()) {
            all << frame->getText() << " at " << testing::PrintToString(frame->getBounds());
            for (ITabPane* pages : shownBelow<ITabPane>(frame)) all << " on page " << pages->getSelected();
            all << '\n';
        }
        return all.str();
    }
};

void ComingBack::openThirtyWindows() {
    // Tables, and the forms of their objects
    open("Interfaces");
    turnTo("Ethernet");
    openRow("ether1");
    turnTo("Traffic");
    raise("Interface List");
    openRow("ether2");
    open("Bridge");
    turnTo("Ports");
    openRow(0);
    open("IP", "Addresses");
    openRow(0);
    open("IP", "Routes");
    open("IP", "Firewall");
    turnTo("NAT");
    open("Queues");
    open("Files");
    open("System", "Users");
    openRow("admin");
    open("System", "Scripts");
    openRow(0);

    // Settings, also those behind a button
    open("Quick Set");
    open("System", "Identity");
    open("System", "Clock");
    open("System", "Resources");
    press("CPU");
    open("IP", "DNS");
    press("Static");
    open("IP", "ARP");

    // Tools, and what is written by hand
    open("Tools", "Ping");
    press("New Window");
    open("Tools", "Torch");
    open("Tools", "Bandwidth Test");
    open("Log");
    open("New Terminal");
    open("Manual");
}

// Each by its caption to a place of its own, which also turns their order round.
void ComingBack::scatterWindows() {
    int step = 0;
    for (IWindow* frame : frames()) {
        const Rect place = frame->getBounds();
        const Point room = frame->getParent()->getBounds().size() - place.size() + Point(1, 1);
        const Point corner(37 * step % std::max<int>(1, room.x), 23 * step % std::max<int>(1, room.y));
        const Point from = placeIn(frame, {place.width() - 50, 10}), to = from + corner - place.corner();
        frame->requestFocus();
        testdesk::moveMouse(from.x, from.y);
        testdesk::press();
        testdesk::moveMouse(to.x, to.y);
        testdesk::release();
        ++step;
    }
}

TEST_F(ComingBack, ThirtyWindowsOutlastTwentyRestarts) {
    const Text left = runClient([this] {
        openThirtyWindows();
        scatterWindows();
    });
    ASSERT_EQ(std::ranges::count(left, '\n'), 30) << left;
    const auto size = std::filesystem::file_size(preferences);
    for (int restart = 1; restart <= 20; ++restart) {
        ASSERT_EQ(runClient([] {}), left) << "after restart " << restart;
        ASSERT_LE(std::filesystem::file_size(preferences), size) << "after restart " << restart;
    }
}

} // namespace
