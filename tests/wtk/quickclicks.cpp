/*
 * Checks which clicks count when the thing under the mouse changes between them. The fixture puts
 * buttons on a toolbar whose listeners note their label in pressed and then run a hook, so that a
 * test can swap buttons, open a window or ask a question in the middle of a click. The clock moves
 * on when a test advances it, which separates quick clicks from later ones. The last test is the
 * counterpart: clicks on what was already there must all arrive.
 */
#include "tests/client.h"
#include "tests/wtk/widgettest.h"
#include "tests/wtk/winmgr/desktophost.h"
#include "wtk/bars/toolbar.h"
#include "wtk/edit/icombobox.h"
#include "wtk/widget/imenu.h"
#include "wtk/widget/scrollbar.h"
#include "wtk/window/timer.h"
#include "wtk/winmgr/mdipane.h"
#include "wtk/winmgr/messagebox.h"

namespace {

constexpr int once = 501; // milliseconds after which a click is one of its own

class Numbers : public IEnum {
public:
    void values(vector<unsigned>& out) override { out = {1, 2, 3}; }
    // The answer tells whether value is one of the three; out may be null if only that is wanted.
    bool name(unsigned value, string* out) override {
        if (out) *out = string(1, char('0' + value));
        return value >= 1 && value <= 3;
    }
};

// Somebody clicks too often: what comes under the mouse meanwhile must not be pressed.
class QuickClicks : public WidgetTest {
protected:
    // Buttons get the numbers 1, 2 and so on in the order of their labels, which swapButtons and
    // setButtonVisible refer to. The listeners keep the bare pointers, so labels must be literals
    // or live as long.
    Toolbar* addButtons(IWindow* parent, std::initializer_list<const char*> labels) {
        Toolbar* bar = createToolbar(false, 16);
        int id = 0;
        for (const char* label : labels) {
            bar->addButton(++id, label, nullptr, nullptr, "");
            bar->setButtonListener(id, bindFunction([=, this](IEvent*) { press(label); }));
        }
        parent->add(bar);
        bar->setBounds(nullptr, {0, 0, 300, 30}, 0);
        testdesk::settle();
        return bar;
    }
    // The label is noted before the hook runs, as some hooks read pressed to decide what to do.
    void press(const std::string& label) {
        pressed += label + ' ';
        if (then) then();
    }
    // Forgets earlier presses, so the result tells about these clicks alone. The default place
    // lies on the first visible button of the bar.
    std::string click(int times, int x = 20, int y = 15) {
        pressed.clear();
        while (times--) testdesk::click(x, y);
        return pressed;
    }

    std::string pressed;
    // The hooks hold locals of a test by reference, so no button may be pressed once these have
    // gone.
    std::function<void()> then;
};

TEST_F(QuickClicks, PressNoButtonThatTakesThePlaceOfAnother) {
    Toolbar* bar = addButtons(host, {"Disable", "Enable"});
    bar->setButtonVisible(2, false);
    bool enabled = true;
    then = [&] {
        enabled = !enabled;
        bar->swapButtons(enabled ? 2 : 1, enabled ? 1 : 2);
    };
    // The first click puts "Enable" where "Disable" was; the other three meet it too early.
    EXPECT_EQ(click(4), "Disable ");
    testdesk::advance(once);
    EXPECT_EQ(click(1), "Enable ");
}

TEST_F(QuickClicks, PressNothingInAWindowThatOpensThere) {
    const Reference<IWindow> form = new HostWindow;
    addButtons(host, {"Open"});
    addButtons(form, {"Remove"});
    form->setVisible(false);
    then = [&] { form->setVisible(true); };
    EXPECT_EQ(click(3), "Open ");
    testdesk::advance(once);
    // Both count: once the form has been there long enough, quick clicks on the same button are
    // all meant.
    EXPECT_EQ(click(2), "Remove Remove ");
    form->destroy();
}

TEST_F(QuickClicks, AnswerNoQuestion) {
    setMainWindow(host);
    host->setBounds(nullptr, {0, 0, 1000, 700}, 0);
    const Reference<EventListener> answered = bindFunction([this](IEvent*) { pressed += "Yes"; });
    const auto ask = [&] { return showQuestionBox("Clear Cache", "Do you want to clear it?", answered); };
    // Opened once just to learn where its focused button lies, so that "Clear" can be put in the
    // same place.
    const Reference<IMessageBox> box = ask();
    const Point yes = IWindow::getFocusWindow()->toScreen(IWindow::getFocusWindow()->getBounds().corner());
    box->close();

    addButtons(host, {"Clear"})->setBounds(nullptr, {yes, {200, 30}}, 0);
    then = ask;
    // The second click lands on the answer of the box that the first has opened, and must not give
    // it.
    EXPECT_EQ(click(2, yes.x + 10, yes.y + 10), "Clear ");
    testdesk::advance(once);
    EXPECT_EQ(click(1, yes.x + 10, yes.y + 10), "Yes");
    setMainWindow(nullptr);
}

TEST_F(QuickClicks, EndWithTheMenuThatWasOpen) {
    const Reference<IMenu> menu = createPopupMenu();
    menu->addItem(1, "Entry", false);
    addButtons(host, {"Remove"});
    // Set before track, which returns the chosen item and so comes back only after the menu has
    // closed.
    testdesk::whenMenuOpens([] { testdesk::click(30, 15); });
    EXPECT_EQ(menu->track(host, {0, 0}), 1u);
    // The click that chose the entry is over, and this one meets the button that lay under the
    // menu.
    EXPECT_EQ(click(1, 30), "");
    testdesk::advance(once);
    EXPECT_EQ(click(1, 30), "Remove ");
}

TEST_F(QuickClicks, CountAgainHalfASecondAfterTheLastThatCounted) {
    Toolbar* bar = addButtons(host, {"Disable", "Enable"});
    bar->setButtonVisible(2, false);
    then = [&] { bar->swapButtons(pressed == "Disable " ? 1 : 2, pressed == "Disable " ? 2 : 1); };
    // The clicks at 200 and 400 ms don't count and don't prolong the wait either: the one at 600
    // is just 200 ms after the last, but 600 after the one that counted.
    for (int time = 0; time <= 600; time += 200) {
        testdesk::click(20, 15);
        EXPECT_EQ(pressed, time < 600 ? "Disable " : "Disable Enable ") << "after " << time << " ms";
        testdesk::advance(200);
    }
}

TEST_F(QuickClicks, CloseBoxesThatComeByThemselvesInARow) {
    setMainWindow(host);
    const Reference<EventListener> closed = bindFunction([this](IEvent*) { pressed += 'x'; });
    const auto refuse = [&](IEvent*) {
        // All three boxes come from a timer, without a click before them, and their buttons lie in
        // the same place.
        for (int i = 0; i < 3; ++i) showMessageBox("Error", "Refused", closed);
    };
    addTimer(1, bindFunction(refuse), nullptr, false);
    testdesk::advance(1);
    IWindow* const ok = IWindow::getFocusWindow();
    const Point place = ok->toScreen(ok->getBounds().corner() + Point(5, 5));
    std::string heard;
    for (int time = 0; time < 2000; time += 200) {
        click(1, place.x, place.y);
        heard += pressed.empty() ? "-" : pressed;
        testdesk::advance(200);
    }
    // One sign for every 200 ms: the first box closes at 600 ms, the next at 1200 and the last at
    // 1800. Each needs its own wait.
    EXPECT_EQ(heard, "---x--x--x");
    setMainWindow(nullptr);
}

// The next one may hold edits, which nobody asks about, and the user hasn't seen it.
TEST_F(QuickClicks, CloseOneOfTheWindowsThatLieOnEachOther) {
    for (const bool maximised : {false, true}) {
        DesktopHost screen;
        Reference<MDIPane> frames[2];
        for (Reference<MDIPane>& frame : frames) {
            frame = createMDIPane("Frame", nullptr, 0, 0);
            screen.desktop->add(frame);
            frame->setBounds(nullptr, {20, 20, 220, 170}, 0);
            frame->maximize(maximised);
            frame->setVisible(true);
            frame->requestFocus();
        }
        testdesk::settle();
        // Where the closing button of the front frame is, measured from its right edge because the
        // width differs when maximised.
        const Point close = frames[1]->toScreen({frames[1]->getBounds().width() - 13, 12});
        click(3, close.x, close.y);
        EXPECT_FALSE(frames[1]->isRealized());
        EXPECT_TRUE(frames[0]->isRealized());
        testdesk::advance(once);
        click(1, close.x, close.y);
        EXPECT_FALSE(frames[0]->isRealized());
        screen.window->destroy();
    }
}

// All these clicks are meant.
TEST_F(QuickClicks, ReachWhatWasThereBefore) {
    addButtons(host, {"More"});
    EXPECT_EQ(click(3), "More More More ");

    IComboBox* combo = show(createComboBox(new Numbers, false), {10, 40, 110, 60});
    testdesk::click(20, 50);
    ASSERT_TRUE(combo->isDroppedDown());
    // The list didn't cover this button, so the click after the one that closes it counts at once.
    EXPECT_EQ(click(2), "More ") << "the first has closed the list";
    testdesk::click(20, 50);
    testdesk::click(20, 50);
    // The first click opened the list and the second closed it; had the second been ignored, the
    // list would still be open.
    EXPECT_FALSE(combo->isDroppedDown());

    const Reference<IMenu> menu = createPopupMenu();
    menu->addItem(1, "Entry", false);
    testdesk::whenMenuOpens([this] { EXPECT_EQ(click(1), ""); });
    // Opened away from the button, unlike the menu that covers one in the test above.
    menu->track(host, {200, 200});
    EXPECT_EQ(click(1), "More ") << "the first has closed the menu";

    ScrollBar* bar = show(createScrollBar(true), {200, 40, 217, 140});
    bar->setRange(0, 100, 10, false);
    bar->addListener(countEvents());
    for (int i = 0; i < 3; ++i) testdesk::click(208, 130);
    // Repeated clicks are how one scrolls, so none of the three may be lost.
    EXPECT_EQ(takeEvents(), 3);
}

} // namespace
