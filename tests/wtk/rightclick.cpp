/*
 * Checks that a right click moves the user to what was clicked, as a left click does. Each test
 * opens frames on a desktop of its own, the one opened last having the focus, and clicks into the
 * content of a frame. What is looked at afterwards is the active pane, the holder of the focus,
 * the text that typed keys have changed, or the mouse capture at the moment a menu opens.
 */
#include "tests/client.h"
#include "tests/wtk/convertor.h"
#include "tests/wtk/widgettest.h"
#include "tests/wtk/winmgr/desktophost.h"
#include "wtk/edit/icombobox.h"
#include "wtk/edit/itextedit.h"
#include "wtk/edit/staticbox.h"
#include "wtk/graph/graph.h"
#include "wtk/widget/checkbox.h"
#include "wtk/winmgr/mdipane.h"

namespace {

ITextEdit* createFilledEdit(bool multiLine) {
    ITextEdit* edit = createTextEdit(multiLine, false);
    edit->setText("some text");
    return edit;
}

// Two frames beside each other; the user is in the second.
class RightClick : public WidgetTest {
protected:
    // The frames are 190 wide, so lefts of 10 and 210 put them side by side without overlapping.
    // Asking for the focus makes the newest frame the active one, and settling finishes the layout
    // before places are measured.
    MDIPane* open(IWindow* content, int left) {
        MDIPane* frame = createMDIPane("Frame", nullptr, 0, 0);
        frame->setCenter(content);
        screen.desktop->add(frame);
        frame->setBounds(nullptr, {left, 10, left + 190, 160}, 0);
        frame->setVisible(true);
        frame->requestFocus();
        testdesk::settle();
        return frame;
    }
    // Six pixels inside the client area, in screen coordinates, as the simulated mouse needs them.
    static Point placeIn(IWindow* window) {
        return window->toScreen(window->getClientAreaBounds().corner() + Point(6, 6));
    }
    ~RightClick() override { screen.window->destroy(); }

    DesktopHost screen;
};

TEST_F(RightClick, TakesTheKeysToItsWindowAsALeftClickDoes) {
    const auto createCurves = [] {
        IGraph* graph = createGraph(createSlidingGraphModel(1, new NumberText<unsigned long long>));
        graph->addCurve("Rate: ", Color());
        return graph;
    };
    // Made ahead of the table, since its row needs the graph and also the child that is clicked.
    IGraph* const withLegend = createCurves();
    const struct {
        const char* name;
        IWindow* content;
        bool takesFocus; // itself, and not only its frame
        UINT button = MK_RBUTTON;
        IWindow* part = nullptr; // that is clicked
    } cases[] = {{"text", createFilledEdit(false), true},
                 {"many lines", createFilledEdit(true), true},
                 {"check box", createCheckBox("Enabled"), true},
                 {"read-only text", createStaticBox("some text", 0), false},
                 {"ground", new Box, false},
                 {"graph", createCurves(), false},
                 {"graph, left button", createCurves(), false, MK_LBUTTON},
                 {"legend, left button", withLegend, false, MK_LBUTTON, withLegend->getChild(nullptr)}};
    for (const auto& [name, content, takesFocus, button, part] : cases) {
        SCOPED_TRACE(name);
        MDIPane* const behind = open(content, 10);
        MDIPane* const front = open(createFilledEdit(false), 210);
        const Point at = placeIn(part ? part : content);
        testdesk::click(at.x, at.y, button);
        EXPECT_EQ(screen.desktop->getActivePane(), behind);
        // Holds in every case: content that takes no focus itself must still leave it somewhere in
        // its frame.
        EXPECT_TRUE(holdsFocus(behind));
        EXPECT_EQ(content->hasFocus(), takesFocus);
        behind->destroy();
        front->destroy();
        testdesk::advance(1000); // a quick click there would be for the window that has gone
    }
}

TEST_F(RightClick, PastesIntoTheFieldAndTypesOnThere) {
    ITextEdit *const field = createFilledEdit(false), *const other = createFilledEdit(false);
    open(field, 10);
    open(other, 210);
    other->copy();
    const Point at = placeIn(field);
    // The choice is prepared before the click, because the menu opens while the click is handled.
    const auto choose = [&](int item) {
        testdesk::whenMenuOpens([=] { testdesk::chooseMenuItem(item); });
        testdesk::click(at.x, at.y, MK_RBUTTON);
    };
    constexpr int pasteItem = 3, selectAllItem = 6;
    choose(pasteItem);
    testdesk::type("!");
    // The text went in at the end and the "!" after it, so the caret wasn't moved to the place of
    // the click, near the start.
    EXPECT_EQ(field->getText(), "some textsome text!");
    testdesk::advance(1000);
    choose(selectAllItem);
    testdesk::type("new");
    // With everything selected, typing replaces the whole text.
    EXPECT_EQ(field->getText(), "new");
    EXPECT_EQ(other->getText(), "some text");
}

TEST_F(RightClick, EndsASelectionFirst) {
    StaticBox* const fixed = createStaticBox("some text", 0);
    ITextEdit *const line = createFilledEdit(false), *const lines = createFilledEdit(true);
    // The casts give the list one element type, which three different classes wouldn't.
    for (IWindow* content :
         {static_cast<IWindow*>(fixed), static_cast<IWindow*>(line), static_cast<IWindow*>(lines)}) {
        MDIPane* const frame = open(content, 10);
        const Point at = placeIn(content);
        testdesk::moveMouse(at.x, at.y);
        testdesk::press();
        testdesk::moveMouse(at.x + 20, at.y);
        // The drag with the left button must really hold the mouse, or the check below would prove
        // nothing.
        ASSERT_TRUE(GetCapture());
        // Starts as true so that the test also fails if no menu opens.
        bool isHeld = true;
        testdesk::whenMenuOpens([&] { isHeld = GetCapture(); });
        testdesk::press(MK_RBUTTON);
        testdesk::release(MK_RBUTTON);
        EXPECT_FALSE(isHeld);
        // Lets go of the left button, which was down all the while, before the next round.
        testdesk::release();
        frame->destroy();
    }
}

} // namespace
