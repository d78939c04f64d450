/*
 * Checks which events a scroll bar sends for its arrows, track and thumb, and how it keeps its
 * value within the range. The bar reports what the user asks for, and its listener has to call
 * setValue to move it. The fixture collects code and value of each event in sent, and take hands
 * them over and empties the list.
 */
#include "wtk/widget/scrollbar.h"

#include "tests/wtk/widgettest.h"

namespace {

using Sent = std::vector<std::pair<int, int>>;

class ScrollBarTest : public WidgetTest {
protected:
    ScrollBar* bar = nullptr;
    Sent sent;

    // 200 long, with a thumb of 17 on a run of 168
    void showBar(bool vertical) {
        bar = show(createScrollBar(vertical), vertical ? Rect(0, 0, 17, 200) : Rect(0, 0, 200, 17));
        // With a page of 10 the highest value is 99 - 10 + 1 = 90, because the page must still fit
        // in.
        bar->setRange(0, 99, 10, false);
        bar->addListener(bindFunction([this](IEvent* event) {
            auto* scroll = dynamic_cast<ScrollEvent*>(event);
            sent.push_back({scroll->getCode(), scroll->getValue()});
        }));
    }
    Sent take() { return std::exchange(sent, {}); }
};

TEST_F(ScrollBarTest, TellsWhichPartWasUsed) {
    for (bool vertical : {true, false}) {
        showBar(vertical);
        // Puts the thumb in the middle, so that 30 and 170 lie on the track at either side of it.
        bar->setValue(45);
        for (auto [along, code] : {std::pair{5, ScrollEvent::lineBack},
                                   {195, ScrollEvent::lineForward},
                                   {30, ScrollEvent::pageBack},
                                   {170, ScrollEvent::pageForward}}) {
            testdesk::click(vertical ? 8 : along, vertical ? along : 8);
            // The arrows and the track send 0 as value; the code alone tells the step.
            EXPECT_EQ(take(), (Sent{{code, 0}}));
        }
        bar->destroy();
    }
}

TEST_F(ScrollBarTest, KnowsWhereItsEndsLie) {
    showBar(true);
    bar->setRange(5, 104, 10, false);
    EXPECT_EQ(bar->getTarget(Reference(new ScrollEvent(ScrollEvent::toStart, 0))), 5);
    // The end is 104 - 10 + 1 = 95.
    EXPECT_EQ(bar->getTarget(Reference(new ScrollEvent(ScrollEvent::toEnd, 0))), 95);
}

TEST_F(ScrollBarTest, AHeldArrowRepeatsEvenlyWhileTheMouseIsOnIt) {
    showBar(true);
    testdesk::moveMouse(8, 195);
    testdesk::press();
    // The first repeat comes after 200 milliseconds, the later ones every 50.
    testdesk::advance(199);
    EXPECT_EQ(take().size(), 0u);
    testdesk::advance(1);
    EXPECT_EQ(take().size(), 1u);
    for (int i = 0; i < 3; ++i) {
        testdesk::advance(49);
        EXPECT_EQ(take().size(), 0u);
        testdesk::advance(1);
        EXPECT_EQ(take().size(), 1u);
    }
    testdesk::moveMouse(8, 100);
    testdesk::advance(1000);
    EXPECT_EQ(take().size(), 0u);
    // Back on the arrow the delay starts anew: 200 and 50 make two events in 250 milliseconds.
    testdesk::moveMouse(8, 190);
    testdesk::advance(250);
    EXPECT_EQ(take().size(), 2u);
    testdesk::release();
    // The release on the arrow sends an event of its own, which is the one a short click gives.
    EXPECT_EQ(take().size(), 1u);
    testdesk::advance(1000);
    EXPECT_EQ(take().size(), 0u);
}

TEST_F(ScrollBarTest, PagesOnlyAsFarAsTheRestingMouse) {
    showBar(true);
    // Plays the owner, which moves the bar a page for each event. At 40 the thumb ends just above
    // the mouse at y 100, at 50 it has reached it and the paging stops.
    bar->addListener(bindFunction([this](IEvent*) { bar->setValue(bar->getValue() + bar->getPage()); }));
    testdesk::moveMouse(8, 100);
    testdesk::press();
    testdesk::advance(3000);
    testdesk::release();
    EXPECT_EQ(bar->getValue(), 50);
}

TEST_F(ScrollBarTest, TheThumbSaysWhereItIsDragged) {
    showBar(true);
    testdesk::moveMouse(8, 20);
    testdesk::press();
    const int room = 166 - 17; // of the track, beside the thumb
    // The mouse goes from 20 to 21 + 74 = 95, so the thumb moves 75 of 149 pixels, and 75 * 90 /
    // 149 is about 45. The far moves leave the bar and stop at its ends.
    for (auto [moved, value] : {std::pair{room / 2, 45}, {1000, 90}, {-1000, 0}}) {
        testdesk::moveMouse(8, std::clamp(21 + moved, 0, 700));
        EXPECT_EQ(take(), (Sent{{ScrollEvent::thumbMoved, value}}));
    }
    EXPECT_EQ(bar->getValue(), 0); // its owner moves it
    testdesk::release();
    EXPECT_EQ(take(), (Sent{{ScrollEvent::thumbReleased, 0}}));
}

TEST_F(ScrollBarTest, KeepsTheThumbInsideWhateverTheRange) {
    showBar(true);
    // Maximum, page and value: an empty range, a page larger than the range, numbers whose product
    // exceeds 32 bits, and a value of 45 where 50 - 10 + 1 = 41 is the highest.
    const int ranges[][3] = {{0, 0, 0}, {5, 10, 0}, {1999999999, 100, 1000000000}, {50, 10, 45}};
    for (const auto& [maximum, page, value] : ranges) {
        // The wide range lets setValue accept the value; the narrower one then has to cut it back.
        bar->setRange(0, 1999999999, 100, false);
        bar->setValue(value);
        bar->setRange(0, maximum, page, false);
        EXPECT_EQ(pixel(8, 190), 0x000000u) << maximum; // the arrow is never covered
        testdesk::moveMouse(8, 100);
        testdesk::press();
        testdesk::moveMouse(8, 110);
        testdesk::release();
        for (const auto& event : take()) EXPECT_TRUE(event.second >= 0 && event.second <= maximum);
    }
}

TEST_F(ScrollBarTest, AVeryShortOneNeverRunsBackwards) {
    // The arrows take 34 pixels, which leaves 0, 6, 12 and 16, less than a thumb of 17 needs.
    for (const int length : {34, 40, 46, 50}) {
        bar = show(createScrollBar(true), {0, 0, 17, length});
        bar->setRange(0, 99, 10, false);
        bar->addListener(bindFunction([this](IEvent* event) {
            auto* scroll = dynamic_cast<ScrollEvent*>(event);
            if (scroll->getCode() == ScrollEvent::thumbMoved) sent.push_back({0, scroll->getValue()});
        }));
        testdesk::moveMouse(8, length / 2);
        testdesk::press();
        testdesk::moveMouse(8, length / 2 + 20);
        const Sent down = take();
        testdesk::moveMouse(8, length / 2 - 20);
        const Sent up = take();
        testdesk::release();
        // Such a bar may send nothing at all, but if it does, dragging down must not give less
        // than dragging up.
        EXPECT_TRUE(down.empty() || up.empty() || down[0].second >= up[0].second) << length;
        bar->destroy();
    }
}

TEST_F(ScrollBarTest, HidesWhenThereIsNothingToScroll) {
    showBar(true);
    bar->setValue(95);
    EXPECT_EQ(bar->getValue(), 90);
    bar->setValue(-5);
    EXPECT_EQ(bar->getValue(), 0);
    EXPECT_EQ(bar->getMaximum(), 99);
    // The last argument lets the bar hide itself when the whole range fits on a page.
    bar->setRange(0, 0, 0, true);
    EXPECT_FALSE(bar->isVisible());
    bar->setRange(0, 49, 10, true);
    EXPECT_TRUE(bar->isVisible());
}

} // namespace
