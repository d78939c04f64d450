/*
 * Checks what a group does for its views together: it follows its owner's events, picks the field
 * that reports an error, finds views by name and colours a label that several editors share. The
 * tests bind views to plain numbers, type into the editors and compare the shown texts, the
 * label's colour and the result of apply(), which is empty when the values were stored.
 */
#include "api/container/mapevent.h"
#include "api/object/iobjectowner.h"
#include "tests/ui/view/viewtest.h"
#include "wtk/tabs/tabpane.h"
#include "wtk/widget/label.h"

namespace viewtest {
namespace {

// Saving and refreshing do nothing here, so the group hears only the events that a test sends with
// tell().
struct Owner : IObjectOwner {
    void addListener(IObject*, EventListener* listener) override { listeners.add(listener); }
    void removeListener(IObject*, EventListener* listener) override { listeners.remove(listener); }
    void save(IObject*, EventListener*) override {}
    void refresh(IObject*, unsigned) override {}
    string getObjectType() override { return {}; }
    void changed(IObject*) override {}
    void tell(unsigned type) { listeners.tell(createMapEvent(nullptr, type, 1, false)); }

    Listeners listeners;
};

class ViewGroup : public ViewTest {
protected:
    IView* number(const char* name, unsigned* value) { return textView(name, value, numbers(), 0, 1); }

    unsigned first = 1, second = 2, third = 3;
};

TEST_F(ViewGroup, FollowsTheOwnerButKeepsWhatWasTyped) {
    const Reference<Owner> owner = new Owner;
    group = groupView(nullptr, owner);
    add(number("First", &first));
    add(number("Second", &second));
    replaceText(edit(1), "20");
    // Both values change behind the form's back, but the second editor already holds a typed 20.
    first = second = 7;
    // Removed leaves the texts as they are; after Changed the untouched field shows 7 and the
    // typed 20 stays.
    owner->tell(IEnumEvent::Removed);
    EXPECT_EQ(texts(), "1,20,");
    owner->tell(IEnumEvent::Changed);
    EXPECT_EQ(texts(), "7,20,");
    close();
    EXPECT_TRUE(owner->listeners.empty());
}

TEST_F(ViewGroup, TheFirstWrongActiveFieldReportsAndGetsTheFocus) {
    IView* const off = add(number("First", &first));
    add(number("Second", &second));
    add(number("Third", &third));
    // All three fields get a refused number, so the report shows which one is chosen: the first is
    // disabled and passed over, and the second comes before the third.
    for (unsigned i : {0, 1, 2}) replaceText(edit(i), "101");
    off->disable();
    EXPECT_EQ(apply(), "Wrong Second|Error in Second - " +
                           std::string(Reference(numbers())->describe().c_str()) + " expected!");
    EXPECT_TRUE(edit(1)->hasFocus());
    EXPECT_FALSE(group->isValidating(Reference(countEvents())));
}

TEST_F(ViewGroup, AWrongFieldOnAnotherPageIsBroughtForward) {
    ITabPane* const tabs = createTabbedPane();
    FieldPane* const back = createFieldPane();
    tabs->addTab("Front", createFieldPane(), 0);
    tabs->addTab("Back", back, 0);
    pane->addWideRowAfter(tabs, nullptr);
    IView* const view = textView("Name", &first, ipConvertor(false), 0, 1);
    group->add(nullptr, view);
    // Has to be set before load(), so that the page at the back starts with an address that the
    // convertor refuses.
    first = 0;
    placeView(back, view)->load();
    frame->relayout();
    EXPECT_NE(apply(), "");
    EXPECT_EQ(tabs->getSelected(), 1);
    EXPECT_TRUE(edit()->hasFocus());
}

TEST_F(ViewGroup, FindsTheFirstViewOfAName) {
    // Made first but added second, behind a view without a name, so neither the order of creation
    // nor the first place in the group can explain the result. The name is then asked for from a
    // separate buffer, which makes the comparison go by content, and by case.
    IView* const wanted = number("", &first);
    group->add(nullptr, number("", &first));
    group->add("MTU", wanted);
    group->add("MTU", number("", &first));
    EXPECT_EQ(group->getView(string("MTU").c_str()), wanted);
    EXPECT_EQ(group->getView("mtu"), nullptr);
}

// Red for a wrong part goes before blue for a changed one, and grey appears only when both parts
// are disabled.
TEST_F(ViewGroup, ASharedLabelShowsTheWorstOfItsRows) {
    IView *const left = number("", &first), *const right = number("", &second);
    add(tupleView("Rate", left, right, "/"));
    EXPECT_EQ(color(), "black");
    replaceText(edit(0), "5");
    EXPECT_EQ(color(), "blue");
    replaceText(edit(1), "x");
    EXPECT_EQ(color(), "red");
    // The left part is merely changed, so switching it off leaves the label red for the x on the
    // right.
    left->disable();
    EXPECT_EQ(color(), "red");
    EXPECT_TRUE(apply().starts_with("Wrong Rate|Error in Rate - "));
    right->disable();
    EXPECT_EQ(color(), "grey");
    // Disabled parts don't count as changed, yet they keep their text: after enabling, the 5 typed
    // earlier is stored with the new 6, which gives 56.
    EXPECT_FALSE(group->isModified());
    left->enable();
    right->enable();
    replaceText(edit(1), "6");
    EXPECT_EQ(apply(), "");
    EXPECT_EQ(color(), "black");
    EXPECT_EQ(first * 10 + second, 56u);
}

TEST_F(ViewGroup, ThePartsOfATupleFollowTheRouterEachByItself) {
    add(tupleView("", number("Low", &first), number("High", &second), "-", true));
    replaceText(edit(0), "x");
    // The left part holds a wrong x, which must not stop the right one from taking over the 9.
    second = 9;
    group->update();
    EXPECT_EQ(texts(), "x,9,");
    EXPECT_EQ(all<Label>()[0]->getText(), "Low:");
    replaceText(edit(1), "x");
    EXPECT_TRUE(apply().starts_with("Wrong Low|"));
}

} // namespace
} // namespace viewtest
