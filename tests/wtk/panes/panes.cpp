/*
 * Checks the layout of the panes with boxes of known size, so that the expected places can be
 * worked out by hand. Most tests ask a pane for its size first, with 0 or more width on offer,
 * then give it a place in the host and compare where the children went. The forms add rows of
 * labels and fields, whose columns depend on all the rows and even on forms nested inside. The
 * last test also looks at the pixels of a frame.
 */
#include "tests/wtk/windowtest.h"
#include "wtk/panes/balancedpane.h"
#include "wtk/panes/deckpane.h"
#include "wtk/panes/fieldpane.h"
#include "wtk/panes/flowpane.h"
#include "wtk/panes/framedpane.h"
#include "wtk/panes/gridpane.h"
#include "wtk/panes/surroundedpane.h"

namespace {

// Takes all the width that it is offered beyond its own, as edits do.
class Stretchy : public Box {
public:
    using Box::Box;
    Point computeSize(int width, int) override { return {std::max(size.x, width), size.y}; }
};

class Panes : public WindowTest {
protected:
    const Reference<IWindow> host = new HostWindow;

    // Adds the pane to the host before it gives it a place, and returns it in its own type for
    // further calls.
    template<class Pane> Pane* show(Pane* pane, const Rect& place) {
        host->add(pane);
        pane->setBounds(nullptr, place, 0);
        return pane;
    }
    ~Panes() override { host->destroy(); }
};

template<class Window> Window* add(IWindow* pane, Window* child) {
    pane->add(child);
    return child;
}

TEST_F(Panes, AFlowGivesSpareWidthToTheFirstThatTakesItOrPushesRight) {
    for (bool leftAligned : {true, false}) {
        auto* flow = createFlowPane(6, leftAligned);
        auto* first = add(flow, new Stretchy({50, 10}));
        // A hidden child takes neither width nor a gap, so the size stays 50 + 6 + 30 = 86.
        add(flow, new Box)->setVisible(false);
        auto* last = add(flow, new Box({30, 20}));
        EXPECT_EQ(flow->computeSize(0, 0), Point(86, 20));
        EXPECT_EQ(flow->computeSize(60, 0), Point(86, 20));
        // The whole 200 is claimed, because the first child takes spare width.
        EXPECT_EQ(flow->computeSize(200, 0), Point(200, 20));
        show(flow, {0, 0, 200, 40});
        // Aligned left, the first child gets 200 - 30 - 6 = 164. Aligned right, it keeps its 50
        // and is pushed to 200 - 30 - 6 - 50 = 114. Both children are centred in the height of 40.
        EXPECT_EQ(first->getBounds(), leftAligned ? Rect(0, 15, 164, 25) : Rect(114, 15, 164, 25));
        EXPECT_EQ(last->getBounds(), Rect(170, 10, 200, 30));
    }
}

TEST_F(Panes, TheLastInARightAlignedFlowMayStretch) {
    auto* flow = createFlowPane(6, false);
    flow->setMargins({4, 0, 4, 0});
    auto* first = add(flow, new Box({50, 10}));
    auto* last = add(flow, new Stretchy({30, 10}));
    show(flow, {0, 0, 200, 10});
    EXPECT_EQ(first->getBounds(), Rect(4, 0, 54, 10));
    // The margins leave 4 to 196; after the first child and the gap, 60 to 196 remain for the
    // last.
    EXPECT_EQ(last->getBounds(), Rect(60, 0, 196, 10));
}

TEST_F(Panes, AGridHasEqualCells) {
    auto* grid = createGridPane(2, 4);
    grid->setColumns(2);
    Box* boxes[5];
    for (Box*& box : boxes) box = add(grid, new Box({20, 10}));
    // The largest width and height set the size of all cells, so this one box makes them 30 by 12.
    boxes[1]->size = {30, 12};
    // Five boxes in two columns make three rows: 2 * 30 + 2 wide and 3 * 12 + 2 * 4 high.
    EXPECT_EQ(grid->computeSize(0, 0), Point(62, 44));
    EXPECT_EQ(grid->computeSize(16384, 0).x, 16384);
    show(grid, {10, 10, 112, 54});
    // The cells are now (102 - 2) / 2 = 50 wide, but a box keeps its own size at the top left of
    // its cell. The second column starts at 10 + 50 + 2 = 62, and the rows follow at a distance of
    // 16.
    EXPECT_EQ(boxes[0]->getBounds(), Rect(10, 10, 30, 20));
    EXPECT_EQ(boxes[4]->getBounds().corner(), Point(10, 42));
    EXPECT_EQ(boxes[3]->getBounds().corner(), Point(62, 26));
}

TEST_F(Panes, ABalancedPaneKeepsItsMiddleInTheMiddle) {
    auto* pane = createBalancedPane(2);
    auto* left = add(pane, new Stretchy({10, 10}));
    auto* middle = add(pane, new Box({21, 10}));
    auto* right = add(pane, new Stretchy({10, 10}));
    auto* ignored = add(pane, new Box);
    show(pane, {0, 0, 102, 20});
    // Beside the middle 102 - 21 = 81 pixels are left, 41 and 40 of them at its sides. Less the
    // gap of 2 that makes 39 and 38, so the odd pixel goes to the left.
    EXPECT_EQ(left->getBounds(), Rect(0, 5, 39, 15));
    EXPECT_EQ(middle->getBounds(), Rect(41, 5, 62, 15));
    EXPECT_EQ(right->getBounds(), Rect(64, 5, 102, 15));
    // The pane places three children; a fourth gets an empty place.
    EXPECT_EQ(ignored->getBounds(), Rect());
    EXPECT_EQ(pane->computeSize(0, 0), Point(45, 10));
}

TEST_F(Panes, ASurroundedCentreTakesWhatItsEdgesLeave) {
    auto* pane = createSurroundedPane(3, 4);
    pane->setMargins({6, 6, 5, 5});
    Box* centre = new Stretchy({10, 10});
    Box *top = new Stretchy({10, 20}), *left = new Box({15, 10}), *right = new Box({7, 10});
    pane->setCenter(centre);
    // Setting the same centre again must not remove it, as replacing a different one would.
    pane->setCenter(centre); // stays
    EXPECT_EQ(pane->computeSize(0, 0), Point(21, 21));
    pane->setTop(top);
    pane->setLeft(left);
    pane->setRight(right);
    // The widths add up to centre, left, right, two gaps of 3 and margins of 11; the top is
    // narrower than that and doesn't count. In height the top and a gap of 4 are added.
    EXPECT_EQ(pane->computeSize(0, 0), Point(10 + 15 + 3 + 7 + 3 + 11, 10 + 20 + 4 + 11));
    show(pane, {0, 0, 100, 100});
    EXPECT_EQ(top->getBounds(), Rect(6, 6, 95, 26));
    EXPECT_EQ(left->getBounds().corner(), Point(6, 30));
    EXPECT_EQ(right->getBounds().corner(), Point(88, 30));
    // Left ends at 6 + 15 = 21 and right starts at 88, so with gaps of 3 the centre gets 24 to 85.
    // Its height stays at 10, although there is room down to 95.
    EXPECT_EQ(centre->getBounds(), Rect(24, 30, 85, 40));
}

TEST_F(Panes, ADeckShowsOnePageAtATime) {
    auto* deck = show(createDeckPane(), {0, 0, 50, 50});
    Box* pages[] = {add(deck, new Box({10, 40})), add(deck, new Box({30, 10}))};
    // The largest width and the largest height come from different pages, so every page fits
    // without a change of size.
    EXPECT_EQ(deck->computeSize(0, 0), Point(30, 40));
    // Until a page is chosen, layout shows none, and -1 goes back to that state.
    deck->layout();
    EXPECT_FALSE(pages[0]->isShown() || pages[1]->isShown());
    deck->setCurrent(1);
    EXPECT_TRUE(!pages[0]->isShown() && pages[1]->isShown());
    EXPECT_EQ(pages[1]->getBounds(), Rect(0, 0, 50, 50));
    deck->setCurrent(0);
    EXPECT_TRUE(pages[0]->isShown() && !pages[1]->isShown());
    deck->setCurrent(-1);
    EXPECT_FALSE(pages[0]->isShown() || pages[1]->isShown());
}

class Forms : public Panes {
protected:
    const Reference<FieldPane> form = createFieldPane();
    Box* const label = new Box({40, 10});
    Box* const field = new Box({100, 20});
};

TEST_F(Forms, LabelsStandAgainstTheirFields) {
    Box *longLabel = new Box({70, 10}), *second = new Stretchy({50, 20}), *extra = new Box({16, 16});
    form->addRowAfter(label, field, nullptr, nullptr);
    form->addRowAfter(longLabel, second, extra, nullptr);
    // The widest label and the widest field count, even from different rows: 70 from the second
    // and 100 from the first. The margins are 12 at the left and top and 11 at the right and
    // bottom.
    EXPECT_EQ(form->computeSize(0, 0), Point(12 + 70 + 6 + 100 + 11, 12 + 20 + 6 + 20 + 11));
    show(form.get(), {0, 0, 300, 200});
    // The column of labels ends at 12 + 70 = 82, and a shorter label is pushed against that edge.
    // It is centred beside its field: 12 + (20 - 10) / 2 = 17.
    EXPECT_EQ(label->getBounds(), Rect(42, 17, 82, 27));
    EXPECT_EQ(field->getBounds(), Rect(88, 12, 188, 32));
    EXPECT_EQ(second->getBounds(), Rect(88, 38, 267, 58));
    EXPECT_EQ(extra->getBounds().corner(), Point(270, 40));
    // Hiding the field takes the whole row away, with its label, and the next row moves up to the
    // margin.
    field->setVisible(false);
    form->layout();
    EXPECT_EQ(label->getBounds(), Rect());
    EXPECT_EQ(second->getBounds().top, 12);
}

TEST_F(Forms, RowsAndTheTabOrderFollowTheirNeighbours) {
    Box *before = new Box, *wide = new Box, *after = new Box;
    // Held by a reference, because it never gets a parent. It is no part of the form, so it can't
    // serve as a neighbour.
    const Reference<IWindow> stranger = new Box;
    form->addRowAfter(label, field, nullptr, nullptr);
    form->addRowBefore(nullptr, before, nullptr, field);
    form->addWideRowAfter(wide, before);
    form->addRowAfter(nullptr, after, nullptr, stranger); // at the end
    show(form.get(), {0, 0, 300, 200});
    EXPECT_LT(before->getBounds().top, wide->getBounds().top);
    EXPECT_LT(wide->getBounds().top, field->getBounds().top);
    EXPECT_LT(field->getBounds().top, after->getBounds().top);
    // Added later than the field but placed before it, so the order of the windows has to follow
    // the rows and not the order of the calls.
    EXPECT_LT(before->getZOrder(), field->getZOrder());
}

TEST_F(Forms, ARowGoesWithItsLastWindow) {
    form->setFill(false);
    form->addRowAfter(nullptr, nullptr, nullptr, nullptr); // is none
    EXPECT_EQ(form->computeSize(0, 0), Point(23, 23));
    form->addRowAfter(label, field, nullptr, nullptr);
    form->addWideRowAfter(new Box, nullptr);
    form->remove(field);
    // The row shrinks to its label, 10 instead of 20 high, and stays as long as one window is left
    // in it. Removing the label takes the gap of 6 away too.
    EXPECT_EQ(form->computeSize(0, 0).y, 23 + 10 + 6 + 10);
    form->remove(label);
    EXPECT_EQ(form->computeSize(0, 0).y, 23 + 10);
}

TEST_F(Forms, NestedFormsShareTheColumnOfLabels) {
    auto* inner = createFieldPane();
    auto* group = createFramedPane("Group");
    auto* deck = createDeckPane();
    Box *innerLabel = new Box({80, 10}), *innerField = new Box({50, 20});
    inner->setMargins({0, 0, 0, 0});
    inner->addRowAfter(innerLabel, innerField, nullptr, nullptr);
    deck->add(inner);
    deck->setCurrent(0);
    // The frame answers as a table of fields when it holds one, and here it is still empty. Later
    // it has to find the inner form through the deck.
    EXPECT_EQ(group->cast(IFieldTable::castId), nullptr);
    group->setCenter(deck);
    EXPECT_EQ(group->minimumColumnWidth(), 88u);
    form->addRowAfter(label, field, nullptr, nullptr);
    form->addWideRowAfter(group, nullptr);
    show(form.get(), {0, 0, 300, 200});
    // The group asks for 88, more than the 40 of the outer label, so the outer field starts at
    // 106. The inner one starts at 12 + 6 + 80 + 6 = 104, which is the difference of 2 below.
    EXPECT_EQ(field->getBounds().left, 12 + 88 + 6);
    EXPECT_EQ(innerField->getBounds().left, field->getBounds().left - 2);
}

TEST_F(Panes, AFrameIsDrawnAroundItsTitle) {
    auto* pane = createFramedPane("Status");
    auto* box = new Box({50, 30});
    const Point heading = pane->getHeadingSize();
    EXPECT_EQ(pane->computeSize(0, 0), heading + Point(8, 0));
    pane->setCenter(box);
    // The frame adds 6 at the left and 5 at the right to the 50 of the box, which makes 61, unless
    // the heading is wider.
    EXPECT_EQ(pane->computeSize(0, 0), Point(std::max(heading.x, 61), 30 + 11 + heading.y));
    EXPECT_EQ(pane->computeSize(16384, 0).x, 16384);
    // Blue, so that its pixels can be told from the frame and the background.
    auto* check = new Box({13, 13}, Color(0, 0, 255));
    pane->setTop(check);
    show(pane, {0, 10, 200, 80});
    // The content starts below the heading, which is 13 high like the check, and fills the rest up
    // to 5 pixels from the right and bottom.
    EXPECT_EQ(box->getBounds(), Rect(6, 10 + 6 + 13, 195, 75));
    testdesk::settle();
    const auto picture = testdesk::window(host->getHandle());
    const int line = pane->getFrameRect().top;
    EXPECT_EQ(picture.at(2, line), 0x808080u);
    EXPECT_EQ(picture.at(2, line + 1), 0xFFFFFFu);
    EXPECT_EQ(picture.at(7, line), 0xD4D0C8u); // covered under the top child and the title
    EXPECT_EQ(picture.at(9, line), 0x0000FFu);
    // With nothing visible in the frame, layout hides the child in the heading as well.
    box->setVisible(false);
    pane->layout();
    EXPECT_FALSE(check->isVisible());
}

} // namespace
