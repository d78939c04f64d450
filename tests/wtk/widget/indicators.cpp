/*
 * Checks the sizes and the painting of a light, a meter and a separator by reading pixels and by
 * calling computeSize with different offers.
 */
#include "tests/wtk/widgettest.h"
#include "wtk/widget/lightbox.h"
#include "wtk/widget/meter.h"
#include "wtk/widget/separator.h"
#include "wtk/widget/widgets.h"

namespace {

// What shows a state and takes no input
class IndicatorTest : public WidgetTest {};

TEST_F(IndicatorTest, ALightGoesOnAndOff) {
    auto* light = showNatural(createLightBox("Secure Mode"), {10, 10});
    // The light alone is 16 wide, as the bare one below shows, so 2 pixels part it from the
    // caption.
    EXPECT_EQ(light->getBounds().width(), 18 + widgets::measureText(host, "Secure Mode").x);
    const auto off = pixel(18, 18);
    light->setOn(true);
    EXPECT_TRUE(light->isOn());
    EXPECT_NE(pixel(18, 18), off);
    const Reference<IWindow> bare = createLightBox("");
    EXPECT_EQ(bare->computeSize(0, 0), Point(16, 16));
}

TEST_F(IndicatorTest, AMeterLightsItsCellsFromBelow) {
    auto* meter = showNatural(createMeter(), {10, 10});
    // Any level above 0 lights a cell, but 99 still leaves the fourth dark. The last level would
    // be negative as a signed int.
    for (auto [level, cells] : {std::pair{0u, 0}, {1u, 1}, {50u, 2}, {99u, 3}, {100u, 4}, {4000000000u, 4}}) {
        meter->setLevel(level);
        // A lit cell has 20 pixels of this colour, so level 50 gives 40.
        EXPECT_EQ(countPixels(meter->getBounds(), 0x42DF42), cells * 2 * 10) << level;
        EXPECT_EQ(pixel(15, 21) == 0x42DF42, cells > 0);
    }
}

TEST_F(IndicatorTest, ASeparatorTakesTheLengthThatItIsOffered) {
    const Reference<IWindow> vertical = createSeparator(true), horizontal = createSeparator(false);
    EXPECT_EQ(vertical->computeSize(50, 60), Point(4, 60));
    EXPECT_EQ(horizontal->computeSize(50, 60), Point(50, 4));
    EXPECT_EQ(horizontal->computeSize(-1, -1), Point(0, 4));
}

} // namespace
