/*
 * Opens message boxes over a main window and answers them with simulated keys and clicks. hear()
 * makes listeners that write name and answer into heard, which stroke() clears before a key and
 * returns after it, so a test reads what that key has led to. The box itself is found through the
 * focus, and the main window is expected to be disabled while one waits. Several tests advance the
 * clock, because a box that comes by itself ignores input for its first 500 ms.
 */
#include "wtk/winmgr/messagebox.h"

#include "base/eventlistener.h"
#include "platform/waitingkeys.h"
#include "tests/client.h"
#include "tests/wtk/windowtest.h"
#include "wtk/widget/widgets.h"
#include "wtk/window/timer.h"

namespace {

class MessageBoxes : public WindowTest {
protected:
    MessageBoxes() { setMainWindow(main); }
    ~MessageBoxes() override {
        setMainWindow(nullptr);
        main->destroy();
    }

    // The answer is added as a digit, so Yes or OK in a listener named box gives box1 and No gives
    // box0. Several answers line up in the order they came.
    EventListener* hear(const std::string& name) {
        return bindFunction([=, this](IEvent* event) {
            heard += name + std::to_string(dynamic_cast<IAnswerEvent*>(event)->getAnswer());
        });
    }
    // Each key stroke and what it leads to.
    std::string stroke(int key) {
        heard.clear();
        testdesk::stroke(key);
        return heard;
    }
    // The top window of whatever has the focus. Without an open box that can be the main window,
    // so a test has to know that one is there.
    static IWindow* openBox() {
        IWindow* focused = IWindow::getFocusWindow();
        return focused ? focused->getTopParent() : nullptr;
    }
    bool isMainEnabled() const { return IsWindowEnabled(main->getHandle()); }

    const Reference<IWindow> main = new HostWindow;
    std::string heard;
};

TEST_F(MessageBoxes, TheMainWindowWaitsForTheAnswer) {
    const struct {
        IMessageBox* (*show)(const string&, const string&, EventListener*);
        const char* heard;
    } boxes[] = {{showMessageBox, "box1"}, {showProgressBox, "box1"}, {showQuestionBox, "box1"}};
    for (const auto& [show, answer] : boxes) {
        const Reference<IMessageBox> box = show("Title", "Text", hear("box"));
        EXPECT_FALSE(isMainEnabled());
        EXPECT_EQ(openBox()->getText(), "Title");
        // Escape gives no answer, and the main window goes on waiting.
        EXPECT_EQ(stroke(VK_ESCAPE), "");
        EXPECT_EQ(stroke(VK_RETURN), answer);
        EXPECT_TRUE(isMainEnabled());
        EXPECT_TRUE(main->isActive());
    }
}

TEST_F(MessageBoxes, NoIsTheOtherAnswerOfAQuestion) {
    showQuestionBox("Title", "Text", hear("box"));
    const Rect place = openBox()->getBounds();
    // No is the rightmost button, at the lower right corner of the box.
    testdesk::click(place.right - 20, place.bottom - 15);
    EXPECT_EQ(heard, "box0");
}

TEST_F(MessageBoxes, TabAndTheArrowsGoAroundTheButtons) {
    const struct {
        int key;
        bool shift;
        const char* visited;
    } ways[] = {{VK_TAB, false, "No Own Yes "},  {VK_RIGHT, false, "No Own Yes "},
                {VK_DOWN, false, "No Own Yes "}, {VK_TAB, true, "Own No Yes "},
                {VK_LEFT, false, "Own No Yes "}, {VK_UP, false, "Own No Yes "}};
    const Reference<IMessageBox> box = createQuestionBox("Title", "Text");
    box->setListener(hear("box"));
    box->addSeparator();
    box->addButton(hear("own"), "Own");
    box->show();
    // The buttons stand in the order Yes, No, Own. Three steps go once around and end on Yes, so
    // each way starts from the same button.
    for (const auto& [key, shift, expected] : ways) {
        string visited;
        for (int step = 0; step < 3; ++step) {
            testdesk::stroke(key, shift);
            visited += IWindow::getFocusWindow()->getText() + " ";
        }
        EXPECT_EQ(visited, expected) << key;
    }
    // From Yes to No, which Return then presses: 0 for the box's listener, and nothing for the one
    // of Own.
    stroke(VK_TAB);
    EXPECT_EQ(stroke(VK_RETURN), "box0");
}

TEST_F(MessageBoxes, TheChosenButtonStaysChosenWhileTheKeysAreElsewhere) {
    showQuestionBox("Title", "Text", hear("box"));
    const HWND question = openBox()->getHandle();
    stroke(VK_TAB);
    testdesk::switchTo(0);
    testdesk::switchTo(question);
    showMessageBox("Above", "Text", hear("above"));
    EXPECT_EQ(stroke(VK_RETURN), "above1");
    // No was chosen with Tab before the focus went to another program and to a second box, and it
    // is still the one that Return presses.
    EXPECT_EQ(stroke(VK_RETURN), "box0");
}

TEST_F(MessageBoxes, TheTextOfABigBoxKeepsItsArrows) {
    showBigMessageBox("Title", "one\ntwo");
    IWindow* const text = openBox()->getChild(nullptr);
    // The first child is the text. The arrows stay in it, while Tab leaves it for the button.
    text->requestFocus();
    for (int key : {VK_DOWN, VK_RIGHT, VK_UP, VK_LEFT}) {
        stroke(key);
        EXPECT_EQ(IWindow::getFocusWindow(), text);
    }
    stroke(VK_TAB);
    EXPECT_EQ(IWindow::getFocusWindow()->getText(), "OK");
    stroke(VK_RETURN);
    EXPECT_TRUE(isMainEnabled());
}

TEST_F(MessageBoxes, AHeldKeyAnswersOnlyOne) {
    for (int key : {VK_RETURN, VK_SPACE}) {
        heard.clear();
        showQuestionBox("Below", "Text", hear("below"));
        showMessageBox("Above", "Text", hear("above"));
        // The first press answers the upper box, which gives the focus to the one below. The
        // repeated presses arrive there and must not answer it, even after it is activated once
        // more; that takes a release and a new press.
        testdesk::keyDown(key);
        ASSERT_TRUE(openBox());
        testdesk::switchTo(openBox()->getHandle()); // as a window manager tells it
        testdesk::keyDown(key);
        testdesk::keyDown(key);
        EXPECT_EQ(heard, "above1");
        testdesk::keyUp(key);
        EXPECT_EQ(stroke(key), "below1");
    }
}

TEST_F(MessageBoxes, RunningTextAnswersNoneThatComesByItself) {
    stroke('A');
    const auto comes = [this](IEvent*) { showQuestionBox("Title", "Text", hear("box")); };
    addTimer(100, bindFunction(comes), nullptr, false);
    testdesk::advance(100);
    ASSERT_TRUE(openBox());
    // Text keys start the 500 ms anew, so Space comes 499 after A and Return 499 after Space, and
    // all three are ignored. Return doesn't prolong the wait: 1 ms later, 500 after Space, the box
    // takes Tab and Return.
    for (int key : {int('A'), VK_SPACE, VK_RETURN}) {
        testdesk::advance(499);
        EXPECT_EQ(stroke(key), "");
        EXPECT_EQ(IWindow::getFocusWindow()->getText(), "Yes");
    }
    testdesk::advance(1);
    EXPECT_EQ(stroke(VK_TAB), "");
    EXPECT_EQ(stroke(VK_RETURN), "box0");
}

// Far from the router, the key that asks for a box waits, and so does what is pressed behind it.
TEST_F(MessageBoxes, AKeyFromBeforeAnswersNone) {
    struct : MissingAnswers {
        bool isAnyMissing() override { return isMissing; }
        void forget() override { isMissing = false; }
        bool isMissing = true;
    } answers;
    showMessageBox("First", "Text",
                   bindFunction([this](IEvent*) { showQuestionBox("Second", "Text", hear("second")); }));
    stroke(VK_TAB); // what it has asked for is missing
    setMissingAnswers(&answers);
    testdesk::typeAhead();
    // Both are held back while an answer is missing, so the first box stays open. Once nothing is
    // missing, the first Return answers it and brings the second box; the other Return was pressed
    // before that box came and leaves it alone.
    for (int i = 0; i < 2; ++i) {
        testdesk::stroke(VK_RETURN);
        testdesk::advance(100);
    }
    EXPECT_EQ(openBox()->getText(), "First");
    answers.forget();
    testdesk::settle();
    // The object is local to this test, so it must not stay registered.
    setMissingAnswers(nullptr);
    EXPECT_EQ(openBox()->getText(), "Second");
    EXPECT_EQ(stroke(VK_RETURN), "second1");
}

TEST_F(MessageBoxes, SeveralThatComeByThemselvesAreEnteredAway) {
    const auto come = [this](IEvent*) {
        // The last one shown lies on top, so they are answered as a, b, c.
        for (const char* name : {"c", "b", "a"}) showMessageBox("Title", "Text", hear(name));
    };
    addTimer(100, bindFunction(come), nullptr, false);
    testdesk::advance(100);
    std::string all;
    // Return comes every 100 ms from the moment the boxes appear. The presses at 0 to 400 are
    // ignored, which gives five blanks; those at 500, 600 and 700 answer one box each, so an
    // uncovered box doesn't wait anew.
    for (int i = 0; i < 8; ++i) {
        all += stroke(VK_RETURN) + " ";
        testdesk::advance(100);
    }
    EXPECT_EQ(all, "     a1 b1 c1 ");
}

TEST_F(MessageBoxes, AClickAnswersNoneThatHasJustComeByItself) {
    const auto comes = [this](IEvent*) { showQuestionBox("Title", "Text", hear("box")); };
    addTimer(100, bindFunction(comes), nullptr, false);
    testdesk::advance(100);
    ASSERT_TRUE(openBox());
    const Rect place = openBox()->getBounds();
    const auto clickNo = [&] { testdesk::click(place.right - 20, place.bottom - 15); };
    clickNo();
    testdesk::advance(499);
    clickNo();
    EXPECT_EQ(heard, "");
    testdesk::advance(1);
    clickNo(); // an impatient user needn't pause
    EXPECT_EQ(heard, "box0");
}

TEST_F(MessageBoxes, OwnButtonsAnswerToTheirOwnListeners) {
    for (int button : {0, 1}) {
        heard.clear();
        const Reference<IMessageBox> box = createMessageBox("Title", "Text");
        box->setListener(hear("box"));
        box->addSeparator();
        box->addButton(hear("first"), "First");
        box->addButton(hear("second"), "Second");
        box->show();
        const Rect place = openBox()->getBounds();
        // First lies 30 from the left edge and Second 65 further. Each reports its place, 0 or 1,
        // to its own listener, and the box's listener hears nothing.
        testdesk::click(place.left + 30 + 65 * button, place.bottom - 15);
        EXPECT_EQ(heard, button ? "second1" : "first0");
    }
}

TEST_F(MessageBoxes, AListenerMayShowTheNextBox) {
    const Reference<EventListener> next =
        bindFunction([this](IEvent*) { showMessageBox("Next", "Text", hear("next")); });
    showMessageBox("Title", "Text", next);
    // Nothing is heard yet, as this listener just shows the next box, for which the main window
    // stays disabled.
    EXPECT_EQ(stroke(VK_SPACE), "");
    EXPECT_EQ(openBox()->getText(), "Next");
    EXPECT_FALSE(isMainEnabled());
    EXPECT_EQ(stroke(VK_SPACE), "next1");
    EXPECT_TRUE(isMainEnabled());
}

TEST_F(MessageBoxes, TheOneBelowGetsTheKeysNext) {
    showMessageBox("Below", "Text", hear("below"));
    showMessageBox("Above", "Text", hear("above"));
    EXPECT_EQ(stroke(VK_RETURN), "above1");
    EXPECT_FALSE(IsWindowEnabled(main->getHandle())) << "a frame could take the keys from the box";
    EXPECT_EQ(stroke(VK_RETURN), "below1");
    EXPECT_TRUE(IsWindowEnabled(main->getHandle()));
    EXPECT_TRUE(main->isActive());
}

TEST_F(MessageBoxes, StayWhereTheyAreWithANewTextUnlessItLeavesTheScreen) {
    const Reference<IMessageBox> box = showProgressBox("Title", "Text", hear("box"));
    IWindow* window = openBox();
    const Rect small = window->getBounds();
    // Centred on a screen of 1024 x 768: both edges together give its width, or 1 off when the
    // rest is odd.
    EXPECT_NEAR(small.left + small.right, 1024, 1);
    EXPECT_NEAR(small.top + small.bottom, 768, 1);
    box->setText("A text that takes some more room than the first one");
    const Rect large = window->getBounds();
    EXPECT_EQ(large.corner(), small.corner());
    EXPECT_GT(large.width(), small.width());
    // Far wider than the screen, so the box is limited to 1014, 10 less than the screen, and moves
    // to fit.
    box->setText(string(1000, 'x'));
    EXPECT_EQ(window->getBounds().width(), 1014);
    EXPECT_LE(window->getBounds().right, 1024);
    // Closing from the program is no answer, so the listener isn't called.
    box->close();
    EXPECT_EQ(heard, "");
    EXPECT_TRUE(isMainEnabled());
}

TEST_F(MessageBoxes, ABigBoxShowsLinesHoweverTheyEnd) {
    showBigMessageBox("Title", "\none\r\ntwo\nthree");
    // A lone line feed gets its carriage return, and one that has it already isn't doubled.
    EXPECT_EQ(openBox()->getChild(nullptr)->getText(), "\r\none\r\ntwo\r\nthree");
    EXPECT_EQ(stroke(VK_RETURN), "");
    EXPECT_TRUE(isMainEnabled());
}

TEST_F(MessageBoxes, ABigBoxClosesWhenItsListenerHasHeard) {
    bool wasOpen = false;
    const Reference<IMessageBox> box = createBigMessageBox("Title", "Text");
    box->show();
    const Reference<IWindow> window = openBox();
    // While the listener runs, the window still exists and the main window is already enabled. The
    // window goes after that.
    box->setListener(bindFunction([&](IEvent*) { wasOpen = window->isRealized() && isMainEnabled(); }));
    stroke(VK_RETURN);
    EXPECT_TRUE(wasOpen);
    EXPECT_FALSE(window->isRealized());
}

TEST_F(MessageBoxes, OneThatIsNotThereKeepsNobodyWaiting) {
    // The window can't be created, so nobody could answer. The box object is still returned and
    // takes further calls.
    testdesk::failNext("CreateWindowExA");
    const Reference<IMessageBox> box = showMessageBox("Title", "Text", nullptr);
    EXPECT_TRUE(isMainEnabled());
    box->setText("Another text");
    box->close();
}

TEST_F(MessageBoxes, HaveRoomForTheirTitle) {
    showMessageBox("What the user reads first", "No!", nullptr);
    const int title = widgets::measureText(openBox(), openBox()->getText()).x;
    EXPECT_GT(openBox()->getBounds().width(), title + 100); // beside the window manager's buttons
}

TEST_F(MessageBoxes, NeedNoMainWindow) {
    setMainWindow(nullptr);
    showMessageBox("Title", "Text", nullptr);
    stroke(VK_RETURN);
    // With no box and no main window, nothing is left to have the focus.
    EXPECT_EQ(openBox(), nullptr);
}

} // namespace
