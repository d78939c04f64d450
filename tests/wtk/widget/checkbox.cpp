/*
 * Checks how check boxes and radio buttons answer the mouse, the keyboard and changes of focus,
 * and how they look meanwhile. Input goes in through testdesk; the results are read from the box,
 * from screen pixels and from the event counter. Since takeEvents clears the counter, each count
 * covers just what happened since the one before.
 */
#include "wtk/widget/checkbox.h"

#include "tests/wtk/widgettest.h"

namespace {

class CheckBoxTest : public WidgetTest {
protected:
    // With the box at x 10, a click at (15, y + 5) lands on its mark and pixel (16, y + 6) lies
    // inside the mark.
    CheckBox* showBox(CheckBox* box, int y) {
        showNatural(box, {10, y});
        box->addListener(countEvents());
        return box;
    }
};

TEST_F(CheckBoxTest, FramesOnlyItsCaptionWhenItHasTheFocus) {
    CheckBox* box = show(createCheckBox("Log"), {10, 10, 200, 23});
    const auto face = pixel(150, 10);
    // A dotted line leaves gaps, so either of two neighbours may have the colour of the face.
    const auto isDotted = [&](int x) { return pixel(x, 10) != face || pixel(x + 1, 10) != face; };
    box->requestFocus();
    EXPECT_TRUE(isDotted(30));
    EXPECT_FALSE(isDotted(150));
}

TEST_F(CheckBoxTest, SwitchesWhenTheMouseIsReleasedOnIt) {
    CheckBox* box = showBox(createCheckBox("Disabled"), 10);
    testdesk::click(15, 15);
    EXPECT_TRUE(box->isChecked());
    EXPECT_TRUE(box->hasFocus());
    testdesk::click(40, 15); // quickly, so it is a double click
    EXPECT_FALSE(box->isChecked());
    EXPECT_EQ(takeEvents(), 2);

    // The mouse is still at (40, 15) from the click. Moving off before the release takes back the
    // pressed look and the switch.
    testdesk::press();
    const auto pressed = pixel(16, 16);
    testdesk::moveMouse(200, 200);
    EXPECT_NE(pixel(16, 16), pressed);
    testdesk::release();
    EXPECT_FALSE(box->isChecked());
    EXPECT_EQ(takeEvents(), 0);
}

TEST_F(CheckBoxTest, AnswersItsKeys) {
    CheckBox* box = showBox(createCheckBox("Disabled"), 10);
    box->requestFocus();
    // The state carries over from row to row. VK_ADD finds the box already checked by VK_SPACE and
    // still sends an event, while 'A' sends none.
    for (auto [key, checked, events] : {std::tuple{VK_SPACE, true, 1},
                                        {VK_ADD, true, 1},
                                        {'A', true, 0},
                                        {VK_OEM_MINUS, false, 1},
                                        {VK_OEM_PLUS, true, 1},
                                        {VK_SPACE, false, 1}}) {
        testdesk::stroke(key);
        EXPECT_EQ(box->isChecked(), checked) << key;
        EXPECT_EQ(takeEvents(), events) << key;
    }
}

TEST_F(CheckBoxTest, AKeyActsOnlyWhereItWasPressed) {
    CheckBox* first = showBox(createCheckBox("First"), 10);
    CheckBox* second = showBox(createCheckBox("Second"), 40);
    first->requestFocus();
    const auto idle = pixel(16, 16);
    testdesk::keyDown(VK_SPACE);
    EXPECT_NE(pixel(16, 16), idle);
    // Losing the focus ends the press in the first box, and the rest of the same keystroke must
    // not start one in the second.
    second->requestFocus();
    EXPECT_EQ(pixel(16, 16), idle);
    testdesk::keyDown(VK_SPACE); // repeats
    testdesk::keyUp(VK_SPACE);
    EXPECT_FALSE(first->isChecked() || second->isChecked());
    EXPECT_EQ(takeEvents(), 0);
}

TEST_F(CheckBoxTest, SwitchesBeforeTheNextKeyActs) {
    CheckBox* box = showBox(createCheckBox("Disabled"), 10);
    for (const int next : {VK_TAB, VK_RETURN}) {
        box->setChecked(false);
        box->requestFocus();
        // Drops what the preparation may have counted, so that the 1 below belongs to the keys.
        takeEvents();
        testdesk::keyDown(VK_SPACE);
        // The second key completes the switch while the space bar is still down; its later release
        // must not switch back.
        testdesk::keyDown(next);
        EXPECT_TRUE(box->isChecked());
        testdesk::keyUp(VK_SPACE);
        testdesk::keyUp(next);
        EXPECT_TRUE(box->isChecked());
        EXPECT_EQ(takeEvents(), 1);
    }
}

TEST_F(CheckBoxTest, OneRadioButtonOfABandIsSet) {
    const Reference<IRadioBand> band = createRadioBand();
    CheckBox* first = showBox(createRadioButton("accept", band), 10);
    CheckBox* second = showBox(createRadioButton("drop", band), 40);
    testdesk::click(15, 15);
    EXPECT_EQ(takeEvents(), 1);
    testdesk::click(15, 15);
    EXPECT_EQ(takeEvents(), 0);
    // Two events, one from the button that is set and one from the button that is cleared.
    testdesk::click(15, 45);
    EXPECT_TRUE(second->isChecked() && !first->isChecked());
    EXPECT_EQ(takeEvents(), 2);
    testdesk::stroke(VK_SUBTRACT); // a radio button can't be taken away
    EXPECT_TRUE(second->isChecked());
    first->requestFocus();
    testdesk::stroke(VK_ADD);
    EXPECT_TRUE(first->isChecked() && !second->isChecked());

    // The first button is the set one when it goes, so the band has to do without it when the
    // second is clicked.
    first->destroy();
    testdesk::click(15, 45);
    EXPECT_TRUE(second->isChecked());
}

TEST_F(CheckBoxTest, OneThatIsNotEditableOnlyShowsItsValue) {
    CheckBox* box = showBox(createCheckBox("Running"), 10);
    // Colour 0 is black, and an equal count later means that the caption was not greyed.
    const int black = countPixels(box->getBounds(), 0);
    box->setEditable(false);
    EXPECT_EQ(countPixels(box->getBounds(), 0), black); // the caption stays readable
    EXPECT_FALSE(box->hasTabStop());
    testdesk::click(15, 15);
    EXPECT_FALSE(box->isChecked());
    box->setEditable(true);
    box->setEnabled(false);
    EXPECT_EQ(countPixels(box->getBounds(), 0), 0);
    const Reference<IWindow> bare = createCheckBox("");
    // Without a caption just the mark counts, 13 by 13, however much room is offered.
    EXPECT_EQ(bare->computeSize(100, 100), Point(13, 13));
}

} // namespace
