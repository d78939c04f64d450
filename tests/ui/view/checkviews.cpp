/*
 * Clicks the boxes of check box views and compares their ticks, colours and events with what
 * applying the form stores in the test's variables. A value travels from variable to box on
 * loading or update, and back on apply, which returns an empty text when it succeeds. Blue marks a
 * change not yet stored. In the pairs of bit masks, the first number holds what is ticked and the
 * second what is expressly left out.
 */
#include "base/numberpair.h"
#include "tests/ui/view/viewtest.h"
#include "wtk/panes/framedpane.h"

namespace viewtest {
namespace {

class CheckViews : public ViewTest {
protected:
    const Reference<Names> names = new Names({{1, "read"}, {3, "write"}});
    bool flag = true;
    NumberPair bits;
};

TEST_F(CheckViews, ABoxIsBlueFromTheFirstClickUntilItIsStored) {
    IView* const view = add(notifyingCheckBoxView("Log", &flag));
    view->addValueListener(countEvents());
    clickOn(box());
    EXPECT_FALSE(*static_cast<bool*>(view->getValue()));
    // Three clicks in all leave the box unticked, so apply has a change to store.
    clickOn(box());
    clickOn(box());
    EXPECT_EQ(takeEvents(), 3);
    EXPECT_EQ(color(box()), "blue");
    view->disable();
    EXPECT_FALSE(box()->isEnabled());
    view->enable();
    EXPECT_EQ(takeEvents(), 2);
    EXPECT_EQ(color(box()), "blue");
    EXPECT_EQ(apply(), "");
    EXPECT_FALSE(flag);
    EXPECT_EQ(color(box()), "black");
}

TEST_F(CheckViews, DisabledABoxKeepsItsValueButNotIsNeverStored) {
    bool negated = true;
    unsigned port = 80;
    IView* const plain = add(notifyingCheckBoxView("Log", &flag));
    IView* const matcher = add(notView(&negated, textView("Port", &port, numbers(), 0, 1)));
    // Both boxes start ticked. Disabled, the plain one drops its click and shows the stored true
    // again, while the other is stored as false and its port stays as it was.
    clickOn(box(0));
    plain->disable();
    matcher->disable();
    EXPECT_EQ(apply(), "");
    EXPECT_EQ(ticks(), "x-");
    EXPECT_TRUE(flag);
    EXPECT_FALSE(negated);
    EXPECT_EQ(port, 80u);
}

TEST_F(CheckViews, NotFollowsTheRouterWhileItsFieldIsEdited) {
    unsigned port = 80;
    IView* const view = add(notView(&flag, textView("Port", &port, numbers(), 0, 1)));
    replaceText(edit(), "22");
    EXPECT_TRUE(view->isModified());
    // The update may change the tick, which the user hasn't touched, but must leave the 22 that is
    // being typed.
    flag = false;
    group->update();
    EXPECT_EQ(texts() + ticks(), "22,-");
    replaceText(edit(), "x");
    EXPECT_TRUE(apply().starts_with("Wrong Port|"));
}

TEST_F(CheckViews, OnAndOffExcludeEachOther) {
    // Bit 1 is set in both numbers; the first one wins. A click then moves just this bit, from
    // 0xF2 and 0x0F to 0xF0 and 0x0F, and the others stay.
    bits = {0xF2, 0x0F};
    add(offView("SYN", &bits, 1));
    EXPECT_EQ(ticks(), "x-");
    const struct {
        unsigned box;
        const char* ticks;
        NumberPair stored;
    } clicks[] = {{1, "-x", {0xF0, 0x0F}}, {0, "x-", {0xF2, 0x0D}}, {0, "--", {0xF0, 0x0D}}};
    for (const auto& one : clicks) {
        clickOn(box(one.box));
        EXPECT_EQ(ticks(), one.ticks);
        EXPECT_EQ(color(), "blue");
        EXPECT_EQ(apply(), "");
        EXPECT_EQ(bits, one.stored);
    }
}

TEST_F(CheckViews, ASetStoresUntickedBoxesAsLeftOutAlsoWhenHidden) {
    bits = {0x108, 0x200};
    IView* const view = add(setView("Policies", &bits, names, 2));
    // Without a click, this adds bit 1 to the second number, because "read" is unticked. Bits 8
    // and 9 have no box and are kept.
    EXPECT_EQ(apply(), "");
    EXPECT_EQ(bits, (NumberPair{0x108, 0x202}));
    clickOn(box(0));
    clickOn(box(1));
    EXPECT_EQ(color(all<IFramedPane>()[0]), "blue");
    // Bit 8 is not part of the value, as it isn't in the list.
    EXPECT_EQ(*static_cast<unsigned*>(view->getValue()), 2u);
    view->hide();
    EXPECT_EQ(apply(), "");
    EXPECT_EQ(bits, (NumberPair{0x102, 0x208}));
}

TEST_F(CheckViews, ASetGrowsWithItsList) {
    bits = {0x10, 0};
    IView* const view = add(setView("Policies", &bits, names, 2));
    view->disable();
    names->add(4, "reboot");
    // The entry is announced a second time and must not get a second box. Removing another entry
    // afterwards takes no box away.
    names->tell(IEnumEvent::Added, 4);
    names->remove(1);
    EXPECT_EQ(ticks(), "--x");
    EXPECT_FALSE(box(2)->isEnabled());
    EXPECT_GT(box(2)->getBounds().top, box(1)->getBounds().top);
}

TEST_F(CheckViews, ASmallSetThatWaitedForItsListShowsItsBits) {
    names->entries.clear();
    bits = {0b100, 0b010};
    add(smallSetView("Bands", &bits, names, false));
    names->add(1, "a", true);
    names->add(2, "b");
    EXPECT_EQ(ticks(), "-x");
    // Once its boxes are there, a small set no longer listens to the list.
    EXPECT_TRUE(names->listeners.empty());
    EXPECT_EQ(box(0)->getBounds().top, box(1)->getBounds().top);
    clickOn(box(0));
    EXPECT_EQ(color(box(0)) + color(box(1)), "blueblack");
    EXPECT_EQ(apply(), "");
    EXPECT_EQ(bits, (NumberPair{0b110, 0}));
    EXPECT_EQ(color(box(0)), "black");
}

} // namespace
} // namespace viewtest
