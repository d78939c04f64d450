/*
 * Puts two fields into a status bar 200 wide and tells by the clicks and tooltips at given x
 * positions which field lies there. Both fields have a listener that stores its number in
 * `clicked`, which fieldAt() empties before each double click. The places thus follow from what
 * the bar does with the mouse, not from asking it for bounds.
 */
#include "wtk/bars/statusbar.h"

#include "base/eventlistener.h"
#include "tests/wtk/windowtest.h"
#include "wtk/widget/tooltip.h"

namespace {

class StatusBars : public WindowTest {
protected:
    StatusBars() {
        host->add(bar);
        for (unsigned id : {1, 2}) {
            bar->addField(id);
            bar->setFieldListener(id, bindFunction([=, this](IEvent*) { clicked = id; }));
        }
        bar->setBounds(nullptr, {0, 0, 200, 20}, 0);
    }
    ~StatusBars() override { host->destroy(); }

    // 0 means that no listener heard the click: a gap, an edge, or a field without listener.
    unsigned fieldAt(int x) {
        clicked = 0;
        testdesk::doubleClick(x, 10);
        return clicked;
    }
    bool hasTooltipAt(int x) { return Reference<IWindow>(bar->getTooltipWindow({x, 10})); }

    const Reference<IWindow> host = new HostWindow;
    const Reference<IStatusBar> bar = createStatusBar();
    unsigned clicked = 0;
};

TEST_F(StatusBars, FieldsShareTheWidthByWeightAndHearDoubleClicks) {
    bar->setFieldWidth(1, 10);
    const struct {
        int x;
        unsigned field;
    } places[] = {{0, 1}, {118, 1}, {119, 0}, {121, 2}, {198, 2}, {199, 0}};
    for (const auto& [x, field] : places) EXPECT_EQ(fieldAt(x), field) << x;
    bar->removeField(1);
    EXPECT_EQ(fieldAt(0), 2u);
}

TEST_F(StatusBars, FieldsWithoutAnyWeightAreStillThere) {
    // With all weights at zero there is nothing to share out by, yet both fields must keep a place
    // where the mouse finds them.
    for (unsigned id : {1, 2}) bar->setFieldWidth(id, 0);
    EXPECT_EQ(fieldAt(3), 1u);
    EXPECT_EQ(fieldAt(100), 2u);
}

TEST_F(StatusBars, OnlyItsOwnListenerLeavesAField) {
    const Reference<EventListener> other = bindFunction([](IEvent*) {});
    // This one was not set for the field, so removing it must leave the first in place.
    bar->removeFieldListener(1, other);
    EXPECT_EQ(fieldAt(10), 1u);
    bar->setFieldListener(1, other);
    bar->removeFieldListener(1, other);
    EXPECT_EQ(fieldAt(10), 0u);
}

TEST_F(StatusBars, ATextThatWasCutIsInTheTooltip) {
    const Reference<IStatusText> text = createStatusText(bar, 2);
    text->setText("short");
    EXPECT_FALSE(hasTooltipAt(150));
    text->setText("a text that is much too long for its field");
    EXPECT_TRUE(hasTooltipAt(150));
    EXPECT_FALSE(hasTooltipAt(50));
    // The text object outlives its field here, and setting it must still be harmless.
    bar->removeAllFields();
    text->setText("nobody shows this");
    EXPECT_FALSE(hasTooltipAt(150));
}

} // namespace
