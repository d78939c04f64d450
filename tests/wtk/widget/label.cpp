/*
 * Checks that labels shorten text to their width, repaint when text or colour changes, and offer a
 * tooltip when text was cut. For links it checks that a click needs both press and release on the
 * text, and that the underline shows the press.
 */
#include "wtk/widget/label.h"

#include "tests/wtk/widgettest.h"
#include "wtk/widget/linklabel.h"

namespace {

class LabelTest : public WidgetTest {};

TEST_F(LabelTest, CutsWhatDoesNotFitAndExplainsIt) {
    const string text = "Reverse path filter";
    auto* label = showNatural(createLabel(text), {10, 10});
    const Point size = label->getBounds().size();
    EXPECT_EQ(label->getText(), text);
    EXPECT_EQ(label->getTooltipWindow({}), nullptr);

    // One pixel less than the natural width is enough to force the cut.
    label->setBounds(nullptr, {{10, 10}, size - Point(1, 0)}, 0);
    const string cut = label->getText();
    EXPECT_EQ(cut.substr(cut.size() - 3), "...");
    // The Reference takes hold of the new tooltip and frees it after the check.
    EXPECT_TRUE(Reference<IWindow>(label->getTooltipWindow({})));

    // The size comes from the full text, not from the shortened one on show.
    EXPECT_EQ(label->computeSize(0, 0), size);
    EXPECT_EQ(label->computeSize(500, 0), Point(500, size.y));
    label->setText(""); // as high as a line, all the same
    EXPECT_EQ(label->computeSize(0, 0).y, size.y);
}

TEST_F(LabelTest, ShowsANewTextAtOnce) {
    auto* label = show(createLabel(""), {10, 10, 110, 30});
    EXPECT_EQ(countPixels(label->getBounds(), 0), 0);
    label->setText("enabled");
    EXPECT_GT(countPixels(label->getBounds(), 0), 20);
    label->setForeground(Color(255, 0, 0));
    EXPECT_GT(countPixels(label->getBounds(), 0xFF0000), 20);
}

TEST_F(LabelTest, ALinkAnswersOnlyAClickOnItself) {
    auto* link = showNatural(new LinkLabel("www.example.com"), {10, 10});
    link->setListener(countEvents());
    const int underline = link->getBounds().bottom - 1;
    const Point on(12, 12), off(300, 200);
    const struct {
        Point press, release;
        int events;
    } cases[] = {{on, on, 1}, {on, off, 0}, {off, on, 0}};
    for (const auto& [press, release, expected] : cases) {
        testdesk::moveMouse(press.x, press.y);
        testdesk::press();
        // Magenta while pressed, blue otherwise; a press that began outside leaves the link blue.
        EXPECT_EQ(pixel(20, underline), press == on ? 0xFF00FFu : 0x0000FFu);
        testdesk::moveMouse(release.x, release.y);
        testdesk::release();
        EXPECT_EQ(takeEvents(), expected);
        EXPECT_EQ(pixel(20, underline), 0x0000FFu);
    }
}

} // namespace
