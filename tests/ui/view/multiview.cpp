/*
 * Checks lists whose rows can be added and removed, by buttons and by keys, and how they follow a
 * record that changes behind them. A test edits rows, or changes the record and calls update(),
 * then compares the shown texts, the focus and what apply() stores. An empty list shows a static
 * box in place of its rows, which takes the focus and the keys that add a row. The member list is
 * the record for most of the views.
 */
#include "tests/ui/view/viewtest.h"
#include "wtk/edit/staticbox.h"
#include "wtk/widget/compactbuttons.h"
#include "wtk/widget/label.h"

namespace viewtest {
namespace {

class ListViews : public ViewTest {
protected:
    void pressRemove(unsigned row) { pressButton(row, false); }
    void pressAdd(unsigned row) { pressButton(row, true); }
    // Compares heights only: the label must lie between the top and bottom of the given row.
    bool isLabelBeside(IWindow* window) {
        const Rect line = window->getBounds(), label = all<Label>().at(0)->getBounds();
        return label.top >= line.top && label.bottom <= line.bottom;
    }
    // Applies the form before it compares, so a call also ends the edits made so far. The copies
    // into std::vector let a failure print the elements.
    void expectStored(const vector<unsigned>& expected) {
        EXPECT_EQ(apply(), "");
        EXPECT_EQ(std::vector(list.begin(), list.end()), std::vector(expected.begin(), expected.end()));
    }

    vector<unsigned> list = {1, 2, 3};
};

TEST_F(ListViews, RowsFollowTheRecordAndTheLabelStaysWithTheFirst) {
    IView* const view = add(numberList(&list));
    ITextEdit* const first = edit();
    EXPECT_EQ(texts(), "1,2,3,");
    EXPECT_TRUE(isLabelBeside(first));
    list = {7};
    group->update();
    EXPECT_EQ(texts(), "7,");
    // The first row's editor is used again and not rebuilt, so focus and caret there could survive
    // an update.
    EXPECT_EQ(edit(), first);
    // This cast yields a flag that tells whether the list has rows: true for {7}, false once it is
    // empty.
    EXPECT_TRUE(*static_cast<bool*>(view->cast(IView::providedCastId)));
    list = {};
    group->update();
    EXPECT_TRUE(isLabelBeside(all<StaticBox>().at(0)));
    EXPECT_FALSE(*static_cast<bool*>(view->cast(IView::providedCastId)));
}

TEST_F(ListViews, TheButtonsAddBelowAndRemove) {
    add(numberList(&list));
    // The new row comes below row 0 and has the focus, so the 9 lands there and gives 1,9,2,3.
    pressAdd(0);
    type("9");
    EXPECT_EQ(texts(), "1,9,2,3,");
    pressRemove(0);
    EXPECT_TRUE(edit(0)->hasFocus());
    EXPECT_TRUE(isLabelBeside(edit(0)));
    // Removes the last of 9,2,3; with no row below, the focus goes up to the 2.
    pressRemove(2);
    EXPECT_TRUE(edit(1)->hasFocus());
    EXPECT_EQ(color(), "blue");
    expectStored({9, 2});
    EXPECT_EQ(color(), "black");

    // Removing both rows brings the box, which must take the focus so that the keyboard isn't
    // lost; adding from it starts a row with 0.
    pressRemove(0);
    pressRemove(0);
    EXPECT_TRUE(all<StaticBox>().at(0)->hasFocus());
    expectStored({});
    pressAdd(0);
    expectStored({0});
}

TEST_F(ListViews, KeysDoTheSameAndTabFollowsTheRows) {
    unsigned other = 50;
    list = {};
    add(numberList(&list));
    add(textView("Other", &other, numbers(), 0, 1));
    // The first list is empty and has no editor, so edit() is the field named Other; the next
    // stroke goes back from there to the box.
    clickOn(edit());
    stroke(VK_TAB, true);
    type("12");
    // Unlike the button, Insert puts the new row above the current one, so 3 comes before 12.
    stroke(VK_INSERT);
    type("3");
    EXPECT_EQ(texts(), "3,12,50,");
    stroke(VK_TAB);
    // The first Delete clears the selected 12 and a second one, in the now empty row, removes it.
    // Backspace does the same with the 3.
    stroke(VK_DELETE);
    EXPECT_EQ(texts(), "3,,50,");
    stroke(VK_DELETE);
    EXPECT_EQ(texts(), "3,50,");
    type("\b\b");
    EXPECT_EQ(texts(), "50,");
    stroke(VK_INSERT);
    expectStored({0});
}

TEST_F(ListViews, AHeldKeyErasesOnButAddsAndRemovesNoFurtherRows) {
    list = {123, 4};
    add(numberList(&list));
    const auto hold = [&](int key) {
        // Repeats the key without letting go, as the keyboard does for a held key. With 123, three
        // presses erase the digits and the other two must leave the empty row alone.
        for (int press = 0; press < 5; ++press) keyDown(key);
        keyUp(key);
        return texts();
    };
    edit()->requestFocus();
    stroke(VK_END);
    EXPECT_EQ(hold(VK_BACK), ",4,");
    type("12");
    stroke(VK_HOME);
    EXPECT_EQ(hold(VK_DELETE), ",4,");
    hold(VK_INSERT);
    // Five repeats of Insert add a single row to the two that were there.
    EXPECT_EQ(all<ITextEdit>().size(), 3u);
}

TEST_F(ListViews, TheEmptyListsBoxHandsOnOnlyAFocusThatItHas) {
    vector<unsigned> other;
    list = {};
    add(numberList(&list));
    add(numberList(&other));
    all<StaticBox>().at(0)->requestFocus();
    list = {1, 2};
    other = {3};
    // Both boxes give way to rows in the same update, but only the first had the focus; the 7 must
    // therefore replace the 1 and not the 3.
    group->update();
    type("7");
    EXPECT_EQ(texts(), "7,2,3,");
}

TEST_F(ListViews, WhenTheRouterTakesARowAwayTheNextFieldGetsTheKeys) {
    unsigned other = 50;
    add(numberList(&list));
    add(textView("Other", &other, numbers(), 0, 1));
    // With {1, 2} left, the editor at index 2 is the field named Other, which moves up and takes
    // the focus. With nothing left it is the list's own box.
    for (auto [shorter, focused] : {std::pair<vector<unsigned>, unsigned>{{1, 2}, 2}, {{}, 0}}) {
        list = {1, 2, 3};
        group->update();
        edit(2)->requestFocus();
        list = shorter;
        group->update();
        if (shorter.empty())
            EXPECT_TRUE(all<StaticBox>().at(focused)->hasFocus());
        else
            EXPECT_TRUE(edit(focused)->hasFocus());
    }
}

TEST_F(ListViews, AnOpenListStaysWhenTheRouterTakesItsRowAway) {
    add(multiView("Slaves", &list, arrayAccessor(), elements([](void* element) {
                      return enumView("", static_cast<unsigned*>(element), interfaces(), false);
                  }),
                  0, 30));
    for (bool picks : {false, true}) {
        list = {1, 2};
        group->update();
        clickOn(combo(1));
        // The record shrinks while the second row's list is open; both rows stay until the user
        // has decided.
        list = {2};
        group->update();
        advance(1000);
        ASSERT_TRUE(combo(1)->isDroppedDown());
        if (picks) stroke(VK_DOWN);
        stroke(VK_RETURN);
        advance(1000);
        // A pick counts as an edit of the whole list, so the 1 that the router had dropped is sent
        // along with the new 3. Without a pick the row goes and one is left.
        if (picks) expectStored({1, 3});
        EXPECT_EQ(all<IComboBox>().size(), picks ? 2u : 1u);
        EXPECT_TRUE(IWindow::getFocusWindow());
    }
}

TEST_F(ListViews, TheMaximumOnlyStopsAdding) {
    // The record holds three rows against a maximum of two. They are all kept and can be edited,
    // but adding works only after two removals, from one row to two.
    add(numberList(&list, 0, 2));
    replaceText(edit(), "5");
    stroke(VK_INSERT);
    pressAdd(0);
    expectStored({5, 2, 3});
    pressRemove(0);
    pressAdd(0);
    EXPECT_EQ(texts(), "2,3,");
    pressRemove(0);
    pressAdd(0);
    expectStored({3, 0});
}

TEST_F(ListViews, TooFewRowsAreReportedByTheirNumber) {
    list = {1};
    add(numberList(&list, 1));
    // One row is also the minimum, so the button does nothing; Delete in the emptied row turns the
    // field red and keeps the row.
    pressRemove(0);
    EXPECT_EQ(texts(), "1,");
    replaceText(edit(), "");
    stroke(VK_DELETE);
    EXPECT_EQ(color(), "red");
    EXPECT_EQ(apply(), "Wrong Ports|Erron in Ports - at least one entry expected!");
    type("4");
    expectStored({4});

    vector<unsigned> pair = {1};
    // Loaded with fewer rows than it needs, the second list is wrong without any edit.
    add(numberList(&pair, 2));
    EXPECT_EQ(apply(), "Wrong Ports|Erron in Ports - at least 2 entries expected!");
}

TEST_F(ListViews, TheWrongRowIsReportedAndTakesItsColourAlong) {
    IView* const view = add(numberList(&list));
    replaceText(edit(1), "x");
    clickOn(edit(0));
    EXPECT_EQ(color(), "red");
    EXPECT_TRUE(apply().starts_with("Wrong Ports|Error in Ports - "));
    EXPECT_TRUE(edit(1)->hasFocus());
    // The red came from the row with x alone; without it the list is merely changed, hence blue.
    pressRemove(1);
    EXPECT_EQ(color(), "blue");
    view->disable();
    EXPECT_EQ(color(), "grey");
}

TEST_F(ListViews, ANewRowSendsTheEntryThatItShowsAndAnOldOneWhatItHad) {
    list = {77};
    add(multiView("Slaves", &list, arrayAccessor(), elements([](void* element) {
                      return enumView("", static_cast<unsigned*>(element), interfaces(), false);
                  }),
                  0, 30));
    pressAdd(0);
    // Stores the value without ending the edit, so putting the old record back afterwards plays a
    // refusal and the added row survives the update. It sends 1, the entry it shows, while the old
    // row sends 77, for which it has no name.
    group->storeTentatively();
    list = {77}; // refused
    group->update();
    expectStored({77, 1});
    stroke(VK_DELETE);
    expectStored({77});
}

TEST_F(ListViews, ElementsThatOwnMemoryStayWhereTheirEditorsPoint) {
    vector<string> names = {"a name that is long enough"};
    add(multiView("Names", &names, stringArrayAccessor(),
                  elements([](void* element) { return textView("", element, anyText(), 0, 1); }), 0, 30));
    clickOn(edit());
    // Nine rows are added, each above the last, while the vector has to grow under the editors
    // that point into it. The result is i at the top, a at index 8 and the long name at 9.
    for (char letter = 'a'; letter < 'j'; ++letter) {
        stroke(VK_INSERT);
        type(std::string(1, letter));
    }
    EXPECT_EQ(apply(), "");
    ASSERT_EQ(names.size(), 10u);
    EXPECT_EQ(names[0] + names[8] + names[9], "iaa name that is long enough");
}

TEST_F(ListViews, DisabledItStoresNothingAndRowsThatComeAreDisabledToo) {
    IView* const view = add(numberList(&list));
    view->disable();
    list.push_back(4);
    group->update();
    EXPECT_FALSE(edit(3)->isEnabled());
    // The button must do nothing while the view is disabled; the fourth row is still there
    // afterwards.
    pressRemove(3);
    view->enable();
    EXPECT_TRUE(edit(3)->isEnabled());
    view->disable();
    // Applying a disabled list empties the record's field, and the rows go with it.
    expectStored({});
    EXPECT_EQ(texts(), "");
}

TEST_F(ListViews, AReadOnlyListHasNeitherButtonsNorKeys) {
    // With noMinCount and a maximum of 0, rows can neither come nor go.
    IView* const view = add(multiView(
        "Peers", &list, arrayAccessor(),
        elements([](void* element) { return textView("", element, numbers(), 0, 1); }), noMinCount, 0));
    EXPECT_TRUE(all<CompactButtons>().empty());
    replaceText(edit(), "");
    stroke(VK_DELETE);
    stroke(VK_INSERT);
    EXPECT_EQ(texts(), ",2,3,");
    view->disable();
    // A read-only list leaves the record alone, also when disabled, where an editable one would
    // have emptied it.
    expectStored({1, 2, 3});
}

TEST_F(ListViews, OfTwoOnOneFieldOnlyTheShownOneCounts) {
    IView* const shown = add(numberList(&list, 0, 30, true));
    IView* const other = add(numberList(&list, 0, 30, true));
    // The fourth editor is the first row of the second list; once hidden, its x is neither
    // reported nor stored.
    replaceText(edit(3), "x");
    other->hide();
    replaceText(edit(0), "9");
    expectStored({9, 2, 3});
    shown->hide();
    other->show();
    // On being shown the second list takes up what the first has stored, and its own x is gone.
    EXPECT_EQ(texts(), "9,2,3,");
}

TEST_F(ListViews, ItIsLoadedBeforeItsWindowIsOnTheDesktop) {
    const Reference<FieldPane> early = createFieldPane();
    IView* const view = numberList(&list);
    group->add(nullptr, view);
    // The view is loaded twice while its pane has no place on the desktop yet, first with three
    // rows and then with one. Rows and label must still be right once the pane is added.
    placeView(early, view)->load();
    list = {5};
    view->load();
    pane->addWideRowAfter(early, nullptr);
    frame->relayout();
    EXPECT_EQ(texts(), "5,");
    EXPECT_TRUE(isLabelBeside(edit()));
}

} // namespace
} // namespace viewtest
