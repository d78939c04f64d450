// When what runs on the router begins and ends.
#include "tests/menus/tools/tooltest.h"

namespace {

using namespace sample;

using Runs = ToolTest;

const Path profilePath{49};

// Three runs are left going on purpose: two pings, the second in a window made by New Window, and
// a bandwidth test. Closing the client has to end each of them without a press on Stop.
TEST_F(Runs, EndWithTheClient) {
    open("Tools", "Ping");
    enter("Ping To", "192.0.2.20");
    press("Start");
    press("New Window");
    enter("Ping To", "192.0.2.30");
    press("Start");
    open("Tools", "Bandwidth Test");
    enter("Test To", "192.0.2.20");
    press("Start");

    testdesk::setStep(nullptr); // the client's own loop would end the process, and the test with it
    PostMessageA(getMainWindow()->getHandle(), WM_CLOSE, 0, 0);
    // GetMessageA returns 0 for WM_QUIT, so this loop ends once the closed main window has led to
    // a quit message.
    for (MSG message; GetMessageA(&message, 0, 0, 0);) DispatchMessageA(&message);
    application = nullptr;
    // The bandwidth test was started last, and its stop is what is awaited. The two cancels of the
    // pings must have come by then as well, as they are counted right after.
    testdesk::waitUntil([&] { return !asked({29}, 3).empty(); }, 500);
    EXPECT_EQ(asked(pingPath, CMD_CANCEL).size(), 2u);
    EXPECT_EQ(asked({29}, 3).size(), 1u);
}

TEST_F(Runs, TheSnifferAndTheGeneratorGoOnUntilStop) {
    const struct {
        const char* entry;
        Path path;
        Flag running;
        const char *on, *off;
    } tools[] = {{"Packet Sniffer", {45, 1}, 6, "running", "stopped"},
                 {"Traffic Generator", {119, 1}, 1, "Running: yes", "Running: no"}};
    enum : unsigned { start = 1, stop };
    for (const auto& tool : tools) {
        // One handler serves both commands: the flag becomes true for start and false for stop,
        // and the window's status has to follow it.
        const auto turn = [running = tool.running](DemoRouter& router, Section& item,
                                                   const Request& request) {
            router.set(item, itemID, running(request.command == start));
            return Answer();
        };
        router.add({.path = tool.path, .kind = Section::item, .commands = {{start, turn}, {stop, turn}}},
                   {tool.running(false)});
        open("Tools", tool.entry);
        press("Start");
        EXPECT_EQ(status(), tool.on);
        EXPECT_FALSE(lastAsked(tool.path, start).findU32(STD_ID));
        close();
        // The status still says that it runs, so closing the window did not stop the tool.
        open("Tools", tool.entry);
        EXPECT_EQ(status(), tool.on);
        press("Stop");
        EXPECT_EQ(status(), tool.off);
    }
}

TEST_F(Runs, ProfileAsksForTheProcessorWhereThereAreSeveral) {
    constexpr Number processor{1}, taskProcessor{3};
    serve(profilePath, rows({{id(1), taskProcessor(noID)}, {id(2), taskProcessor(0)}}));
    open("Tools", "Profile");
    EXPECT_EQ(textOf("CPU"), "total");
    EXPECT_TRUE(asked(profilePath, CMD_START).empty());
    press("Start");
    wait(1000);
    // "total" goes out as 0xFFFFFFFD. In the answers noID stands for "all", while 0 is the first
    // processor and is shown as a number.
    EXPECT_EQ(processor.of(lastAsked(profilePath, CMD_START)), 0xFFFFFFFD);
    EXPECT_EQ(column("CPU"), "all, 0");
}

// With one processor there is nothing to choose: no CPU column, no buttons, and the run begins
// with the window and is cancelled with it.
TEST_F(Runs, ProfileStartsAtOnceWhereThereIsOne) {
    router.board.name = "Demo Warehouse";
    serve(profilePath, rows({{id(1), sample::Text{1}("idle")}}));
    open("Tools", "Profile");
    wait(1000);
    EXPECT_EQ(columns(), "Name, Usage");
    EXPECT_EQ(column("Name"), "idle");
    EXPECT_EQ(buttons(), "");
    close();
    EXPECT_EQ(asked(profilePath, CMD_CANCEL).size(), 1u);
}

} // namespace
