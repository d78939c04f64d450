// A window that opens for the first time shows what it is there for, before anybody makes it larger.
#include "tests/menus/menutest.h"
#include "ui/table/tableview.h"
#include "wtk/graph/graph.h"
#include "wtk/tabs/tabpane.h"
#include "wtk/widget/widgets.h"

namespace {

class FirstSight : public MenuTest {
protected:
    // Compares the width of the text with that of the widget, which must be the larger; equal
    // widths already count as cut off.
    bool isWhole(const Text& field) {
        IWindow* shown = widgetsOf(field).at(0);
        return widgets::measureText(shown, shown->getText()).x < shown->getBounds().width();
    }
};

TEST_F(FirstSight, QuickSetsButtonsAreWithinTheFirstMainWindow) {
    logIn();
    ShowWindow(getMainWindow()->getHandle(), SW_SHOWNORMAL);
    open("Quick Set");
    // Both edges are measured within the parent, so this holds only if no part of the window lies
    // to the right of what can be seen.
    EXPECT_LE(front()->getBounds().right, front()->getParent()->getClientAreaBounds().right);
}

// A variable of the router, or the name of a device on the network, can have any length.
TEST_F(FirstSight, NoTextMakesAFormWiderThanTheDesktop) {
    Section& variables = *router.objects.find({48, 8}, false);
    // 200 of the widest letters ask for far more room than a form can get.
    router.set(variables, variables.ids()[0], sample::Text{0xfe0010}(string(200, 'W')));
    open("System", "Scripts");
    turnTo("Environment");
    openRow(0);
    const int desktop = front()->getParent()->getClientAreaBounds().width();
    EXPECT_EQ(front()->getBounds().width(), desktop);
    EXPECT_GE(front()->getBounds().left, 0);
    IWindow* ok = find("OK");
    // The button and the form have different parents, so their positions are compared on the
    // screen. The button has to end within the form even when the form is cut to the desktop's
    // width.
    EXPECT_LT(ok->toScreen({0, 0}).x + ok->getBounds().width(), front()->toScreen({0, 0}).x + desktop);
    wait(2000); // the list is told anew
    EXPECT_EQ(front()->getBounds().width(), desktop);
}

TEST_F(FirstSight, GraphingHasRoomForItsTabsAndItsCurves) {
    open("Tools", "Graphing");
    int titles = 0;
    // The titles alone, without any padding, are the least the tab pane must have room for.
    for (const Text& tab : split(tabs())) titles += widgets::measureText(front(), tab.c_str()).x;
    EXPECT_GT(shownBelow<ITabPane>(front()).at(0)->getBounds().width(), titles);

    turnTo("Interface Graphs");
    openRow("ether1");
    IGraph* graph = shownBelow<IGraph>(front()).at(0);
    const Rect legend = graph->getChild(nullptr)->getBounds();
    // The curves are the point of the window, so the graph must be more than four times as wide
    // and as high as its legend.
    EXPECT_GT(graph->getBounds().width(), 4 * legend.width());
    EXPECT_GT(graph->getBounds().height(), 4 * legend.height());
    EXPECT_LT(front()->computeSize(0, 0).x, graph->getBounds().width()) << "it can't be made small";
}

TEST_F(FirstSight, WhoMayOnlyReadSeesAllRightsAndAllLinesOfAScript) {
    // The right is taken away before the first window opens, so the forms appear as a reader gets
    // them.
    router.policy &= ~DemoRouter::writePolicy;
    open("System", "Users");
    turnTo("Groups");
    openRow("full");
    EXPECT_TRUE(isWhole("Policies"));

    open("System", "Scripts");
    openRow("watch");
    IWindow* source = widgetsOf("Source").at(0);
    // More than three lines must be visible, measured by the height of one letter in the field's
    // own font.
    EXPECT_GT(source->getBounds().height(), 3 * widgets::measureText(source, "X").y);
    EXPECT_FALSE(isEditable("Source"));
}

TEST_F(FirstSight, QuickSetStandsInTheMiddleWithTheSignalsOfItsClients) {
    open("Quick Set");
    wait(100);
    const Rect place = front()->getBounds(), desktop = front()->getParent()->getClientAreaBounds();
    // Equal margins on both sides mean the middle; 1 allows for an odd number of pixels that can't
    // be halved.
    EXPECT_NEAR(place.left, desktop.right - place.right, 1);
    EXPECT_NEAR(place.top, desktop.bottom - place.bottom, 1);
    constexpr int beforeSignals = 360;
    EXPECT_GT(table()->getBounds().width(), beforeSignals);
}

TEST_F(FirstSight, AFormHasRoomForItsTabsAndRadioButtonsStandTogether) {
    open("Interfaces");
    openRow("ether1");
    ITabPane* pages = shownBelow<ITabPane>(front()).at(0);
    int titles = 0;
    // Each tab gets 12 pixels beyond its title and the selected one 4 more: two titles of 40 and
    // 60 would need 40 + 12 + 60 + 12 + 4 = 128.
    for (const Text& tab : split(tabs())) titles += widgets::measureText(front(), tab.c_str()).x + 12;
    EXPECT_GE(pages->getBounds().width(), titles + 4) << "the selected tab is wider";

    turnTo("Ethernet");
    IWindow* first = find("10Mbps");
    // The second button starts 10 pixels after the first one's own width. With a left edge of 20
    // and a width of 70 that is 100, however wide the form is.
    EXPECT_EQ(find("100Mbps")->getBounds().left, first->getBounds().left + first->computeSize(0, 0).x + 10);
}

TEST_F(FirstSight, WhoMayOnlyReadSeesAUnitOnceAndApartFromItsValue) {
    router.policy &= ~DemoRouter::writePolicy;
    open("Quick Set");
    EXPECT_EQ(title(), "Quick Set");
    EXPECT_TRUE(find("AP"));

    open("Bridge");
    turnTo("Filters");
    openRow(0);
    // The unit comes once, after the value and a space.
    EXPECT_EQ(textOf("MAC Protocol"), "800 (ip) hex");
}

TEST_F(FirstSight, AUnitNeverStandsAlone) {
    open("System", "Resources");
    press("PCI");
    openRow("Host Bridge");
    // Both fields are empty here, and joining them shows at once that neither has kept its "hex".
    EXPECT_EQ(textOf("Memory") + textOf("IO"), "");
    close();
    openRow("Wireless Card");
    EXPECT_EQ(textOf("Memory"), "10000000-1000ffff hex");
}

} // namespace
