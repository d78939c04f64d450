/*
 * Checks a graph by the pixels it paints. The fixture puts a graph with a red and a blue curve
 * over a sliding model, writes values into the model, repaints, and then measures bars in a
 * picture of the window. A step takes three columns, red and blue at the right of them, so the
 * newest step has its bars at 298 and 299 and the one before at 295 and 296.
 */
#include "wtk/graph/graph.h"

#include "tests/wtk/convertor.h"
#include "tests/wtk/windowtest.h"

namespace {

constexpr std::uint32_t red = 0xC80000, blue = 0x0000C8, white = 0xFFFFFF;

// 300 pixels wide inside: 100 steps of two curves.
class Graphs : public WindowTest {
protected:
    Graphs() {
        graph->addCurve("Red: ", Color(0xC8, 0, 0));
        graph->addCurve("Blue: ", Color(0, 0, 0xC8));
        host->add(graph);
        // The size is meant for the inside, so the frame is added to it; the columns and heights
        // expected below depend on exactly 300 by 102.
        graph->setBounds(nullptr, {{0, 0}, graph->clientAreaToFrame({300, 102})}, 0);
    }
    ~Graphs() override { host->destroy(); }

    // Both curves get their value for the same second, and the painting is finished on return, so
    // a picture taken next is up to date.
    void set(unsigned time, unsigned long long redValue, unsigned long long blueValue) {
        model->setValue(0, time, redValue);
        model->setValue(1, time, blueValue);
        graph->invalidate(false);
        testdesk::settle();
    }
    // The height of the bar in that column: 0 without one, and 1 for the value 0.
    int barAt(int x, std::uint32_t color) {
        const testdesk::Picture picture = testdesk::window(graph->getHandle());
        int height = 0;
        while (height < picture.height && picture.at(x, picture.height - 1 - height) == color) ++height;
        return height;
    }

    const Reference<IWindow> host = new HostWindow;
    const Reference<IWritableGraphModel> model =
        createSlidingGraphModel(2, new NumberText<unsigned long long>);
    const Reference<IGraph> graph = createGraph(model);
};

TEST_F(Graphs, TheNewestBarsStandAtTheRight) {
    set(1009, 16, 32);
    set(1010, 0, 8);
    // A bar is one pixel plus its share of 100: 8 of 32 gives 1 + 25, 16 gives 51 and 32 gives
    // 101.
    EXPECT_EQ(barAt(299, blue), 26); // of 100 for 32
    EXPECT_EQ(barAt(298, red), 1);
    EXPECT_EQ(barAt(296, blue), 101);
    EXPECT_EQ(barAt(295, red), 51);
    set(1011, noValue, 8);
    // The steps have moved three columns to the left. The newest has no red value and so no bar,
    // while the 0 of second 1010 still has its single pixel, now at 295.
    EXPECT_EQ(barAt(298, red), 0);
    EXPECT_EQ(barAt(295, red), 1);
}

TEST_F(Graphs, TheScaleIsTheNextPowerOfTwo) {
    // For 66 the scale is 128, so 33 gives 1 + 25 = 26. The last case expects half the height
    // again, although its largest value lies just above 2^62.
    const struct {
        unsigned long long largest;
        int height; // of a bar for half of it
    } cases[] = {{32, 51}, {64, 51}, {66, 26}, {1ull << 62, 51}, {(1ull << 62) + 2, 51}};
    unsigned time = 1000;
    // A leap of 1000 seconds makes the model begin anew, so the scale depends on the values of
    // this case alone.
    for (const auto& [largest, height] : cases) {
        set(time += 1000, largest, largest / 2);
        EXPECT_EQ(barAt(299, blue), height) << largest;
    }
}

TEST_F(Graphs, TellTheModelHowManyStepsTheyShow) {
    graph->setBounds(nullptr, {{0, 0}, graph->clientAreaToFrame({1200, 100})}, 0);
    for (unsigned time = 0; time < 500; ++time) model->setValue(0, time, 1);
    // 1200 pixels at three per step are 400 steps, so of the 500 seconds the model keeps the last
    // 400.
    EXPECT_EQ(model->getRange().width(), 400);
}

TEST_F(Graphs, StandStillWhileTheButtonIsHeld) {
    set(1000, 8, 16);
    testdesk::moveMouse(200, 50);
    testdesk::press();
    set(1001, 32, 32);
    // While the button is down, column 298 still belongs to second 1000, whose 8 of 32 gives 26.
    // The value 32 of second 1001 is in the model already and appears on release.
    EXPECT_EQ(barAt(298, red), 26);
    testdesk::release();
    EXPECT_EQ(barAt(298, red), 101);
}

TEST_F(Graphs, TheCrosshairMarksTheNearestBarUnderTheMouse) {
    constexpr std::uint32_t grey = 0x808080;
    set(1000, 8, 16); // tops at 75 and 50
    const Point inside = graph->toScreen({0, 0});
    const auto point = [&](int x, int y) { testdesk::moveMouse(inside.x + x, inside.y + y); };
    const auto crossed = [&](int x, int y) {
        const testdesk::Picture picture = testdesk::window(graph->getHandle());
        // One point is tested on each line, where no bar can hide it: row 30 is above both bars,
        // and column 150 is left of them.
        return picture.at(x, 30) == grey && picture.at(150, y) == grey;
    };
    // Height 70 is 5 away from the red top and 20 from the blue one, so the red bar is chosen,
    // though the mouse is in the column of the blue one.
    point(299, 70);
    testdesk::press();
    EXPECT_TRUE(crossed(298, 75));
    point(299, 55);
    EXPECT_TRUE(crossed(299, 50));
    point(100, 55); // no bar: stays
    EXPECT_TRUE(crossed(299, 50));
    testdesk::release();
    EXPECT_FALSE(crossed(299, 50));
}

TEST_F(Graphs, TheLegendGrowsWithItsTextsAndNeverShrinks) {
    set(1000, 1, 1);
    IWindow* legend = graph->getChild(nullptr);
    const Rect small = legend->getBounds();
    set(1001, 1000000000000, 1);
    const Rect large = legend->getBounds();
    EXPECT_GT(large.width(), small.width());
    EXPECT_EQ(large.corner(), small.corner());
    set(1002, noValue, noValue);
    // Without values the texts get shorter, but the legend keeps the size that it reached with the
    // long number.
    EXPECT_EQ(legend->getBounds(), large);
}

} // namespace
