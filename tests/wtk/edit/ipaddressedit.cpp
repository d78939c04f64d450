/*
 * Rests the mouse on an address field and counts the lines of its tooltip, where the name of a
 * known host is one line more. Names come from a test host table, and holdLookUps() delays the
 * answers so that one can arrive too late.
 */
#include "wtk/edit/ipaddressedit.h"

#include "platform/sockets.h"
#include "tests/wtk/widgettest.h"
#include "wtk/widget/tooltip.h"

namespace {

class IPAddressEditTest : public WidgetTest {
protected:
    IPAddressEditTest() { addTestHost("router.lan", "10.0.0.1", 0); }
    // A test that ends early must not leave the look-ups held for the next one.
    ~IPAddressEditTest() override { holdLookUps(false); }

    ITextEdit* const edit = show(createIPAddressEdit(), {10, 10, 110, 29});

    // How many lines the tooltip has, after the mouse has rested on the field.
    int hover() {
        // The mouse leaves first, so that each call enters the field anew and waits for a fresh
        // tooltip.
        testdesk::moveMouse(200, 200);
        testdesk::moveMouse(50, 20);
        testdesk::advance(1000);
        return countLines();
    }
    static int countLines() {
        testdesk::settle();
        auto* tooltip = castTo<Tooltip>(IWindow::findWindowAt({55, 30}));
        // A line is 13 high and the frame adds 2: a height of 28 is two lines.
        return tooltip ? (tooltip->getBounds().height() - 2) / 13 : 0;
    }
};

TEST_F(IPAddressEditTest, ItsTooltipExplainsTheAddress) {
    for (auto [text, lines] : {std::pair{"10.0.0.1", 2},
                               {"10.1", 2},     // the same
                               {"10.0.0.2", 1}, // has no name
                               {"255.255.255.255", 1},
                               {"0.0.0.0", 1},
                               {"300.1.1.1", 0},
                               {"abc", 0},
                               {"", 0}}) {
        edit->setText(text);
        EXPECT_EQ(hover(), lines) << text;
    }
}

TEST_F(IPAddressEditTest, ALateAnswerNamesNoOtherAddress) {
    holdLookUps(true);
    edit->setText("10.0.0.1");
    EXPECT_EQ(hover(), 1);
    edit->setText("10.0.0.2");
    EXPECT_EQ(hover(), 1);
    holdLookUps(false);
    EXPECT_EQ(countLines(), 1);

    edit->setText("10.0.0.1");
    EXPECT_EQ(hover(), 2);
    edit->destroy(); // under its tooltip
    testdesk::moveMouse(200, 200);
}

} // namespace
