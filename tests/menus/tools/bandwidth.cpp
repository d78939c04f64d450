/*
 * Runs the bandwidth test and the server's session list from the Tools menu and checks what is
 * shown and what the router is asked. A test can put a script into router.tools, which then
 * answers the polls between start and stop; the others use the router as it is. The graph is
 * judged by the pixels on the screen, while passwords and stops are judged by the recorded
 * requests.
 */
#include "tests/menus/tools/tooltest.h"
#include "wtk/graph/graph.h"

namespace {

using namespace sample;

const Path testPath{29};
enum : unsigned { pollTest = 1, startTest, stopTest };
constexpr sample::Text password{34};

class BandwidthMenu : public ToolTest {
protected:
    void start() {
        enter("Test To", "192.0.2.20");
        press("Start");
    }
    // Measures the curve by its colour. The picture is of the whole screen, so the graph's corner
    // is added to each point, and the mask drops the bits above the 24 of the colour.
    int countRedInGraph() {
        constexpr unsigned red = 0xFF0000; // of the curve "Rx"
        IGraph* graph = shownBelow<IGraph>(front()).at(0);
        testdesk::settle();
        const testdesk::Picture screen = testdesk::screen();
        const Point corner = placeIn(graph, {}), size = graph->getBounds().size();
        int count = 0;
        for (int y = 0; y < size.y; ++y)
            for (int x = 0; x < size.x; ++x)
                count += (screen.at(corner.x + x, corner.y + y) & 0xFFFFFF) == red;
        return count;
    }
};

TEST_F(BandwidthMenu, TheGraphGrowsWhileItRuns) {
    const auto report = [](const nv::message&, unsigned seconds, nv::message& reply) {
        constexpr unsigned running = 5;
        // Only the received rate is reported: 90000000 is shown as 90.0 Mbps, and the sending side
        // that isn't in the reply as 0 bps.
        reply = Fields{BigNumbers{11}({90000000}), Numbers{14}({seconds}), Number{20}(running)};
    };
    router.tools = {{testPath, startTest, pollTest, stopTest, report}};
    open("Tools", "Bandwidth Test");
    EXPECT_EQ(status(), "");
    start();
    wait(3000);
    EXPECT_EQ(status(), "running...");
    EXPECT_EQ(textOf("Tx/Rx Current"), "0 bps/90.0 Mbps");
    const int early = countRedInGraph();
    wait(6000);
    EXPECT_GT(early, 0);
    // The second count comes after nine seconds, three times as long as the first. Half as much
    // again is enough to show growth without relying on exact drawing.
    EXPECT_GT(countRedInGraph(), early * 3 / 2);
    close();
    // Closing the window must end the running test on the router, and ask for it once.
    EXPECT_EQ(asked(testPath, stopTest).size(), 1u);
}

TEST_F(BandwidthMenu, TheProtocolDecidesWhatCanBeSet) {
    open("Tools", "Bandwidth Test");
    EXPECT_TRUE(isEditable("Local UDP Tx Size") && !isEditable("TCP Connection Count"));
    choose("Protocol", "tcp");
    EXPECT_TRUE(!isEditable("Remote UDP Tx Size") && isEditable("TCP Connection Count"));
}

TEST_F(BandwidthMenu, ThePasswordIsSentWhenGivenAndGoesWithTheWindow) {
    open("Tools", "Bandwidth Test");
    enter("Password", "sesame");
    start();
    EXPECT_EQ(password.of(lastAsked(testPath, startTest)), "sesame");
    close();

    open("Tools", "Bandwidth Test");
    // The target is remembered for the next window but the password isn't. The request then lacks
    // the field altogether, which differs from sending an empty one.
    EXPECT_EQ(textOf("Test To"), "192.0.2.20");
    press("Start");
    EXPECT_FALSE(lastAsked(testPath, startTest).hasField(nv::makeTag(password.number, nv::stringType)));
    EXPECT_EQ(provideEditor("Password", 0)->getText(), "");
}

TEST_F(BandwidthMenu, ASessionOfTheServerCanOnlyBeEnded) {
    const Path path{29, 1};
    router.add({.path = path, .name = "session"}, {{Address{30}("192.0.2.20")}});
    open("Tools", "Ratex Server");
    press("Sessions");
    EXPECT_FALSE(find("Add"));
    openRow("192.0.2.20");
    EXPECT_EQ(title(), "Ratex Sessions");
    press("Remove");
    EXPECT_EQ(rowCount(), 0);
}

} // namespace
