/*
 * Runs frames on an MDI desktop through simulated keys, mouse and time, and checks which one is
 * active, where it lies and what it shows. Frames sets up the host, the desktop and a main loop
 * whose filter hands messages to processMDIKey first; open() adds a frame, and drag() and stroke()
 * act as the user. The results are read with getActive(), getBounds() and the like. Mouse points
 * and bounds can be compared directly, as the host and the desktop both start at 0, 0. Where a
 * test asks a frame about itself after it may have closed, it holds it in a Reference.
 */
#include "wtk/winmgr/mdidesktop.h"

#include "base/eventlistener.h"
#include "tests/client.h"
#include "tests/wtk/windowtest.h"
#include "wtk/bars/toolbar.h"
#include "wtk/edit/icombobox.h"
#include "wtk/edit/itextedit.h"
#include "wtk/winmgr/mdipane.h"
#include "wtk/winmgr/messagebox.h"

namespace {

// What a frame shows here: one field that takes all the room.
class Field : public Box {
public:
    Field() { setTabStop(true); }
    void onFocus() override {} // keeps it
    Point computeSize(int width, int height) override { return {std::max(width, 50), std::max(height, 20)}; }
    void paint(IDC* dc) override {
        Box::paint(dc);
        // Counts just the paints whose clip touches the field, so a repaint elsewhere doesn't
        // count for this one.
        if (dc->rectVisible(getBounds())) ++paints;
    }
    int paints = 0;
};

// One that grows while it is shown.
struct Form : Box {
    // Never less than needed, which a test raises on an open frame before it calls relayout().
    Point computeSize(int width, int height) override {
        return {std::max<int>(width, needed.x), std::max<int>(height, needed.y)};
    }
    Point needed;
};

// A desktop of 400 x 300 at the screen's corner. Captions are 21 high.
class Frames : public WindowTest {
protected:
    const Reference<IWindow> host = new HostWindow({0, 0, 500, 300});
    const Reference<MDIDesktop> desktop = createMDIDesktop();

    struct Application : Hooks {
        // Runs before the message goes to its window, so the keys for frames work whichever field
        // has the focus.
        bool filterMessage(const MSG& message) override { return processMDIKey(message); }
    } application;

    Frames() {
        // Replaces the step of WindowTest, whose plain hooks don't pass the keys to processMDIKey.
        testdesk::setStep([this] { processMessage(&application); });
        host->add(desktop);
        desktop->setBounds(nullptr, {0, 0, 400, 300}, 0);
    }
    ~Frames() override { host->destroy(); }

    // The new frame ends up in front with the focus, so opening C, B, A in this order leaves A on
    // top. settle() lets the messages this causes run before the test goes on.
    MDIPane* open(const string& title, const Rect& place, IWindow* content = new Field) {
        MDIPane* pane = createMDIPane(title, nullptr, 0, 0);
        pane->setCenter(content);
        desktop->add(pane);
        pane->setBounds(nullptr, place, 0);
        pane->setVisible(true);
        pane->requestFocus();
        testdesk::settle();
        return pane;
    }
    // Waits first, since a press soon after the last one could count as a double click, which
    // maximizes a frame.
    static void drag(const Point& from, const Point& to) {
        testdesk::advance(1000); // since the last press
        testdesk::moveMouse(from.x, from.y);
        testdesk::press();
        testdesk::moveMouse(to.x, to.y);
        testdesk::release();
    }
    // The title of the active frame, or none. The suffix tells that the keyboard is in another top
    // window, such as a message box, or nowhere.
    std::string getActive() {
        IWindow* active = desktop->getActivePane();
        IWindow* focused = IWindow::getFocusWindow();
        if (!active) return "none";
        return std::string(active->getText().c_str()) +
               (focused && focused->getTopParent() == active ? "" : " without focus");
    }
    std::string stroke(int key, bool shift = false, bool control = false) {
        testdesk::stroke(key, shift, control);
        return getActive();
    }
};

TEST_F(Frames, AreReachedAndClosedWithKeys) {
    EXPECT_EQ(stroke(VK_F4), "none");
    for (const char* title : {"C", "B", "A"}) open(title, {10, 10, 200, 200});
    // From the top the frames lie A, B, C. Going forward puts the front one at the back: B, C, A
    // and then C, A, B. With Shift the last one comes to the front again: B, C, A.
    EXPECT_EQ(stroke(VK_TAB, false, true), "B");
    EXPECT_EQ(stroke(VK_F6), "C");
    EXPECT_EQ(stroke(VK_F6, true), "B");
    EXPECT_EQ(stroke(VK_F4), "C"); // which lies above A
    EXPECT_EQ(stroke(VK_ESCAPE), "A");

    Field* outside = new Field;
    host->add(outside);
    outside->requestFocus();
    EXPECT_EQ(getActive(), "A without focus");
    // A is the one frame left, so F6 has no other to change to and brings the focus back into it.
    EXPECT_EQ(stroke(VK_F6), "A");
    EXPECT_EQ(stroke(VK_F4, false, true), "none");
}

TEST_F(Frames, AHeldKeyClosesOnlyOne) {
    for (const char* title : {"D", "C", "B", "A"}) open(title, {10, 10, 200, 200});
    // Presses without a release between them are what a held key sends. One frame closes per hold:
    // A, then B, then C, which leaves D.
    const auto hold = [&](int key) {
        for (int press = 0; press < 3; ++press) testdesk::keyDown(key);
        testdesk::keyUp(key);
        return getActive();
    };
    EXPECT_EQ(hold(VK_ESCAPE), "B");
    EXPECT_EQ(hold(VK_F4), "C");
    testdesk::keyDown(VK_CONTROL);
    EXPECT_EQ(hold(VK_F4), "D");
}

// Frames A and B behind a question
class FramesBehindABox : public Frames {
protected:
    FramesBehindABox() {
        // Set before the box opens, so that the box finds the host as its main window.
        setMainWindow(host);
        for (const char* title : {"B", "A"}) open(title, {10, 10, 200, 200});
        showQuestionBox("Title", "Text", bindFunction([this](IEvent* event) {
                            answer = dynamic_cast<IAnswerEvent*>(event)->getAnswer() ? "Yes" : "No";
                        }));
    }
    // Runs before the destructor of Frames destroys the host, so that no destroyed window stays
    // the main one.
    ~FramesBehindABox() override { setMainWindow(nullptr); }

    std::string answer;
};

TEST_F(FramesBehindABox, GetNoneOfItsKeys) {
    showMessageBox("Above", "Text", nullptr);
    for (const char* box : {"the upper box", "the question, which is left with an enabled main window"}) {
        SCOPED_TRACE(box);
        EXPECT_EQ(stroke(VK_F6), "A without focus");
        EXPECT_EQ(stroke(VK_TAB, false, true), "A without focus");
        EXPECT_EQ(stroke(VK_F4), "A without focus");
        EXPECT_EQ(stroke(VK_F4, false, true), "A without focus");
        // Answers the box of this round, first the upper one and then the question. With both
        // gone, F4 reaches the frames again and closes A.
        stroke(VK_RETURN);
    }
    EXPECT_EQ(stroke(VK_F4), "B");
}

TEST_F(FramesBehindABox, LeaveItTheFocusWhenOneOfThemCloses) {
    desktop->closeActivePane(); // as the late answer to its OK does
    // Goes from Yes to No, provided that the box still has the focus. Had frame B taken it when A
    // closed, neither key would reach the question.
    stroke(VK_TAB);
    stroke(VK_RETURN);
    EXPECT_EQ(answer, "No");
}

TEST_F(FramesBehindABox, AreNotClosedByAClickBesideIt) {
    stroke(VK_RETURN);
    testdesk::moveMouse(188, 20); // the button is highlighted when the next box comes
    showMessageBox("Title", "Text", nullptr);
    // The mouse still rests where A has its close button, 12 from its right edge at 200, but the
    // box keeps the click from it.
    testdesk::press();
    testdesk::release();
    EXPECT_EQ(getActive(), "A without focus");
}

TEST_F(Frames, TheKeysGoThroughTheirFieldsAndPressTheirButtons) {
    auto* field = new Field;
    MDIPane* pane = open("A", {0, 0, 300, 200}, field);
    Toolbar* buttons = createToolbar(true, 16);
    buttons->addButton(1, "OK", nullptr, nullptr, "");
    buttons->addButton(2, "Cancel", nullptr, nullptr, "");
    buttons->setDefaultButton(1);
    buttons->setButtonListener(1, bindFunction([=](IEvent*) { pane->destroy(); }));
    pane->setRight(buttons);
    pane->relayout();
    testdesk::advance(10);
    std::string visited;
    for (int i = 0; i < 3; ++i) {
        testdesk::stroke(VK_TAB);
        visited += IWindow::getFocusWindow()->getText().c_str() + std::string(" ");
    }
    // A Field has no text, so the third stop adds an empty name and its blank: hence two blanks at
    // the end.
    EXPECT_EQ(visited, "OK Cancel  ");
    EXPECT_TRUE(field->hasFocus());

    buttons->setButtonListener(2, bindFunction([](IEvent*) { FAIL() << "is disabled"; }));
    testdesk::stroke(VK_TAB, true);
    buttons->setButtonEnabled(2, false); // and keeps the focus
    // Goes to Cancel, whose listener would report a failure if it still ran. Return then presses
    // the default button, although the focus is on Cancel.
    testdesk::stroke(VK_SPACE);
    EXPECT_EQ(stroke(VK_RETURN), "none"); // presses OK
}

// Both fill the desktop, so their buttons lie at the same place.
TEST_F(Frames, TheOneThatIsSeenIsClosed) {
    const std::function<void()> ways[] = {[] { testdesk::stroke(VK_F6); },
                                          [] { testdesk::stroke(VK_TAB, false, true); },
                                          [] { testdesk::stroke(VK_F6, true); }};
    for (const auto& bringToFront : ways) {
        const Reference<MDIPane> lower = open("A", {0, 0, 200, 200}), upper = open("B", {0, 0, 200, 200});
        for (MDIPane* pane : {lower.get(), upper.get()}) pane->maximize(true);
        // On the close button of a maximized frame, 10 from the desktop's right edge at 400.
        testdesk::moveMouse(390, 10);
        // A comes to the front under a resting mouse, so the click has to reach its button and not
        // the one of B, which was there before. A closes and B is left.
        bringToFront();
        testdesk::press();
        testdesk::release();
        EXPECT_EQ(getActive(), "B");
        upper->destroy();
        // Keeps the next round's click from counting as the second of a double click.
        testdesk::advance(1000);
    }
}

TEST_F(Frames, WhatAFrameThatGetsCoveredWasDraggedForEndsWithoutEffect) {
    const Rect place(100, 100, 300, 200);
    const Reference<MDIPane> pane = open("A", place), other = open("B", {350, 250, 390, 290});
    // In turn the caption, the corner for sizing, the button that maximizes and the one that
    // closes.
    for (Point from : {Point(150, 110), Point(299, 199), Point(270, 110), Point(290, 110)}) {
        // B is in front since the last round, so A has to come back first.
        pane->requestFocus();
        testdesk::moveMouse(from.x, from.y);
        testdesk::press();
        testdesk::moveMouse(from.x + 5, from.y + 5);
        // B comes forward while the mouse button is held. That ends the capture, and A keeps its
        // old bounds although the mouse has moved by 5 each way.
        testdesk::stroke(VK_F6);
        EXPECT_FALSE(GetCapture());
        testdesk::release();
        testdesk::advance(1000);
        ASSERT_TRUE(pane->isRealized());
        EXPECT_FALSE(pane->isMaximized());
        EXPECT_EQ(pane->getBounds(), place);
        EXPECT_EQ(getActive(), "B");
    }
}

TEST_F(Frames, TheFocusComesBackToWhereItWas) {
    MDIPane* pane = open("A", {0, 0, 200, 200});
    auto* last = new Field;
    pane->setBottom(last);
    last->requestFocus();
    open("B", {100, 100, 300, 300});
    // A comes forward with the field that had its focus last, not with the one in its centre.
    stroke(VK_F6);
    EXPECT_TRUE(last->hasFocus());

    testdesk::switchTo(0);
    EXPECT_FALSE(last->hasFocus());
    testdesk::switchTo(host->getHandle());
    desktop->requestFocus();
    EXPECT_TRUE(last->hasFocus());

    // The field that A remembers can't take the focus any more, so another place in A has to, or
    // getActive() would add its suffix.
    last->setVisible(false);
    pane->requestFocus();
    EXPECT_EQ(getActive(), "A");
}

TEST_F(Frames, WhoComesBackTypesOnWhereHeWas) {
    struct NoValues : IEnum {
        void values(vector<unsigned>&) override {}
        bool name(unsigned, string*) override { return false; }
    };
    IComboBox* const combo = createComboBox(new NoValues, true);
    // With each field goes the edit to type in: the combo box hands out its own, and null means
    // that the field itself is cast.
    const std::pair<IWindow*, ITextEdit*> fields[] = {{combo, combo->getTextEdit()},
                                                      {createTextEdit(true, false), nullptr},
                                                      {createTextEdit(false, false), nullptr}};
    MDIPane* const pane = open("A", {0, 0, 200, 150});
    pane->setTop(fields[0].first);
    pane->setCenter(fields[1].first);
    pane->setBottom(fields[2].first);
    open("B", {220, 100, 350, 200});
    // Ways to leave A and come back. For the mouse, (250, 150) lies in B and (30, 10) on the
    // caption of A, so the click back doesn't hit a field.
    const std::pair<const char*, std::function<void()>> looks[] = {
        {"another program",
         [&] {
             testdesk::switchTo(0);
             testdesk::switchTo(host->getHandle());
             desktop->requestFocus();
         }},
        {"another frame, by keys",
         [&] {
             stroke(VK_F6);
             stroke(VK_F6);
         }},
        {"another frame, by the mouse",
         [&] {
             testdesk::click(250, 150);
             testdesk::click(30, 10);
         }},
    };
    for (const auto& [field, inner] : fields)
        for (const auto& [elsewhere, look] : looks) {
            ITextEdit* const edit = inner ? inner : castTo<ITextEdit>(field);
            edit->requestFocus();
            edit->setText("192.168.");
            // Behind the eighth character, which is the end. If coming back selected the whole
            // text, typing would leave 5.1 instead of 192.168.5.1.
            edit->setSelection(8, 8);
            look();
            testdesk::type("5.1");
            EXPECT_EQ(edit->getText(), "192.168.5.1") << elsewhere;
            // Selects 192, which 10 then replaces, so a selection survives the absence as well as
            // a caret does.
            edit->setSelection(0, 3);
            look();
            testdesk::type("10");
            EXPECT_EQ(edit->getText(), "10.168.5.1") << elsewhere;

            testdesk::click(250, 150); // and from there to another field of the frame
            // Picks a field other than the tested one: the third for the second, and the second
            // for the other two.
            fields[field == fields[1].first ? 2 : 1].first->requestFocus();
            // Entering the field anew selects its whole text, unlike coming back to it, so the 1
            // replaces everything.
            ASSERT_TRUE(tryFocus(edit, true));
            testdesk::type("1");
            EXPECT_EQ(edit->getText(), "1") << elsewhere;
        }
}

TEST_F(Frames, AClickRaisesAFrameAndGivesItTheFocus) {
    open("A", {0, 0, 200, 200});
    MDIPane* upper = open("B", {100, 100, 300, 300});
    // At x = 50 there is just A, as B starts at 100. The point (150, 150) lies in both and shows
    // which one is in front.
    testdesk::click(50, 100);
    EXPECT_EQ(getActive(), "A");
    EXPECT_EQ(IWindow::findWindowAt({150, 150})->getTopParent()->getText(), "A");
    desktop->requestFocus();
    EXPECT_EQ(getActive(), "A");
    upper->destroy();
    EXPECT_EQ(getActive(), "A");
}

TEST_F(Frames, MoveByTheirCaptionWhichStaysWithinReach) {
    MDIPane* pane = open("A", {100, 100, 300, 200});
    // The drag starts at (150, 110), so going to (160, 120) moves the frame by 10 each way. The
    // far targets show the limits: the right edge stops at 44, the left one at 400 - 16 = 384, and
    // the top at 0 and at 300 - 21 = 279, where the caption just fits.
    const struct {
        Point to;
        Rect place;
    } cases[] = {
        {{160, 120}, {110, 110, 310, 210}}, {{-500, 110}, {-156, 100, 44, 200}},
        {{900, 110}, {384, 100, 584, 200}}, {{150, -300}, {100, 0, 300, 100}},
        {{150, 900}, {100, 279, 300, 379}},
    };
    for (const auto& [to, place] : cases) {
        pane->setBounds(nullptr, {100, 100, 300, 200}, 0);
        drag({150, 110}, to);
        EXPECT_EQ(pane->getBounds(), place);
        EXPECT_EQ(pane->getRestoreBounds(), place);
    }
}

TEST_F(Frames, AreSizedByTheirEdgesAndCornersAsFarAsTheyCan) {
    MDIPane* pane = open("A", {100, 100, 300, 200});
    // An edge follows the mouse in its own direction alone: the left one ignores the 5 downwards.
    // The smallest size is the field's 50 x 20 with 7 for the border and 21 for the caption, so 57
    // x 48; the left edge stops at 300 - 57 = 243 and the upper one at 200 - 48 = 152.
    const struct {
        Point from, by;
        Rect place;
    } cases[] = {
        {{101, 150}, {-20, 5}, {80, 100, 300, 200}},    // left
        {{200, 198}, {5, 30}, {100, 100, 300, 230}},    // bottom
        {{299, 199}, {30, 20}, {100, 100, 330, 220}},   // a corner
        {{299, 186}, {30, 20}, {100, 100, 330, 220}},   // and near it
        {{200, 101}, {0, -300}, {100, 0, 300, 200}},    // to the desktop's edge
        {{101, 101}, {300, 300}, {243, 152, 300, 200}}, // to the smallest size: the other edges stay
    };
    for (const auto& [from, by, place] : cases) {
        pane->setBounds(nullptr, {100, 100, 300, 200}, 0);
        drag(from, from + by);
        EXPECT_EQ(pane->getBounds(), place);
    }
}

TEST_F(Frames, KeepTheirCaptionWithinReachWhenTheyAreSized) {
    MDIPane* pane = open("A", {100, 100, 300, 200});
    // Sizing has the same limits as moving. In the third case the right edge would go to 100 - 198
    // = -98 and stops at 44; in the fourth the upper one would go to 250 + 48 = 298 and stops at
    // 279. The last frame is 30 high, less than the smallest 48, and can still be made higher.
    const struct {
        Rect start;
        Point from, to;
        Rect place;
    } cases[] = {
        {{-156, 100, 44, 200}, {42, 150}, {-100, 150}, {-156, 100, 44, 200}}, // the right edge
        {{384, 100, 584, 200}, {386, 150}, {399, 150}, {384, 100, 584, 200}}, // the left edge
        {{-100, 100, 100, 200}, {98, 150}, {-100, 150}, {-100, 100, 44, 200}},
        {{100, 250, 300, 350}, {200, 251}, {200, 299}, {100, 279, 300, 350}}, // the upper edge
        {{100, 10, 300, 40}, {200, 11}, {200, 1}, {100, 0, 300, 40}},         // of one that is cut off
    };
    for (const auto& [start, from, to, place] : cases) {
        pane->setBounds(nullptr, start, 0);
        drag(from, to);
        EXPECT_EQ(pane->getBounds(), place);
    }
}

TEST_F(Frames, MoveBackWhenTheyGrowOverTheEdge) {
    const auto grown = [this](const Rect& place, const Point& needed) {
        auto* form = new Form;
        MDIPane* pane = open("A", place, form);
        form->needed = needed;
        pane->relayout();
        testdesk::advance(10);
        return pane->getBounds();
    };
    // With border and caption the form takes 157 x 128, which fits from (100, 100), so the frame
    // stays there.
    EXPECT_EQ(grown({100, 100, 200, 200}, {150, 100}).corner(), Point(100, 100));
    // Needs 307 x 228, which from (200, 150) would end at (507, 378), so the frame moves left and
    // up until it ends at the desktop's corner.
    const Rect large = grown({200, 150, 300, 250}, {300, 200});
    EXPECT_EQ(Point(large.right, large.bottom), Point(400, 300));
    EXPECT_EQ(grown({200, 150, 300, 250}, {500, 400}).corner(), Point(0, 0)) << "the caption stays in reach";
    // This one lay across the right edge before it grew, so growing doesn't move it.
    EXPECT_EQ(grown({350, 50, 450, 150}, {200, 20}).corner(), Point(350, 50)) << "as the user has put it";
}

TEST_F(Frames, FillTheDesktopAndComeBack) {
    // A maximized frame reaches past the desktop by 2 on the left, 3 above, 3 on the right and 5
    // below. At 300 x 250 that gives (-2, -3, 303, 255).
    const Rect place(100, 100, 300, 200), all(-2, -3, 403, 305);
    MDIPane* pane = open("A", place);
    testdesk::doubleClick(150, 112);
    EXPECT_EQ(pane->getBounds(), all);
    drag({150, 10}, {200, 60});
    EXPECT_EQ(pane->getBounds(), all);
    pane->relayout();
    testdesk::advance(10);
    desktop->setBounds(nullptr, {0, 0, 300, 250}, 0);
    EXPECT_EQ(pane->getBounds(), Rect(-2, -3, 303, 255));
    testdesk::doubleClick(150, 10);
    EXPECT_EQ(pane->getBounds(), place);

    testdesk::click(270, 110); // the button
    EXPECT_TRUE(pane->isMaximized());
}

TEST_F(Frames, ComeBackAsLargeAsTheirFormHasBecomeMeanwhile) {
    auto* form = new Form;
    MDIPane* pane = open("A", {100, 180, 300, 280}, form);
    pane->maximize(true);
    // The frame now needs 150 + 21 + 7 = 178 in height. From 180 it would end at 358, so it comes
    // back at 300 - 178 = 122. Its width stays 200, as 157 is enough.
    form->needed = {150, 150};
    pane->relayout();
    testdesk::advance(10);
    pane->maximize(false);
    EXPECT_EQ(pane->getBounds(), Rect(100, 122, 300, 300)); // 21 for the caption, and 7 for the border
    EXPECT_EQ(pane->getRestoreBounds(), pane->getBounds());
}

TEST_F(Frames, StayWithinReachInANarrowerDesktop) {
    MDIPane* pane = open("A", {-250, 100, 100, 200});
    desktop->setBounds(nullptr, {0, 0, 150, 300}, 0);
    // The same right edge at which a caption dragged out to the left stops.
    EXPECT_EQ(pane->getBounds().right, 44);
}

TEST_F(Frames, ReturnToTheirPlaceWhenTheDesktopGrowsAgain) {
    const Rect place(250, 200, 390, 290);
    MDIPane* pane = open("A", place);
    desktop->setBounds(nullptr, {0, 0, 200, 100}, 0);
    // The left edge goes to 200 - 16 = 184 and the upper one to 100 - 21 = 79, while the other two
    // stay.
    EXPECT_EQ(pane->getBounds(), Rect(184, 79, 390, 290));
    desktop->setBounds(nullptr, {0, 0, 400, 300}, 0);
    EXPECT_EQ(pane->getBounds(), place);
}

TEST_F(Frames, CloseWhenTheirButtonIsPressedAndReleased) {
    const Reference<IWindow> pane = open("A", {100, 100, 300, 200});
    // Pressed on the button but released beside it, which closes nothing.
    drag({290, 110}, {250, 150});
    EXPECT_TRUE(pane->isRealized());
    drag({290, 110}, {292, 111});
    EXPECT_FALSE(pane->isRealized());
    EXPECT_EQ(getActive(), "none");
}

TEST_F(Frames, ALongTitleLeavesTheButtonsWhereTheyAre) {
    const Reference<IWindow> pane =
        open("A title that is a good deal longer than its frame", {100, 100, 300, 200});
    drag({290, 110}, {290, 110});
    EXPECT_FALSE(pane->isRealized());
}

TEST_F(Frames, MayBeClosedByTheFieldThatAClickOnThemLeaves) {
    ITextEdit* field = createTextEdit(false, false);
    open("A", {0, 0, 150, 150}, field);
    const Reference<IWindow> pane = open("B", {200, 100, 390, 200});
    // Brings A forward again, so that the click on B takes the focus from this field. Its listener
    // then destroys B while B is being clicked, and the mouse must not stay captured for it.
    field->requestFocus();
    field->addFocusLostListener(bindFunction([pane](IEvent*) { pane->destroy(); }));
    testdesk::click(250, 112);
    EXPECT_FALSE(pane->isRealized());
    EXPECT_FALSE(GetCapture());
}

TEST_F(Frames, ShowHowTheMouseWouldSizeThem) {
    open("A", {100, 100, 300, 200});
    const auto cursorAt = [](int x, int y) {
        testdesk::moveMouse(x, y);
        return GetCursor();
    };
    EXPECT_EQ(cursorAt(102, 150), HCURSOR(IDC_SIZEWE));
    EXPECT_EQ(cursorAt(298, 198), HCURSOR(IDC_SIZENWSE));
    EXPECT_EQ(cursorAt(298, 102), HCURSOR(IDC_SIZENESW));
    EXPECT_EQ(cursorAt(200, 150), HCURSOR(IDC_ARROW));
    EXPECT_EQ(cursorAt(200, 101), HCURSOR(IDC_SIZENS));
    EXPECT_EQ(cursorAt(102, 50), HCURSOR(IDC_ARROW)); // straight out of the band along the left edge
    EXPECT_FALSE(GetCapture());
}

TEST_F(Frames, TheCursorOfAHeldCaptionEndsWithItsFrame) {
    const Reference<IWindow> pane = open("A", {100, 100, 300, 200});
    // A short click isn't a hold: long after it the arrow is still there, while a press that lasts
    // shows the cursor for moving.
    testdesk::click(150, 110);
    testdesk::advance(1000);
    EXPECT_EQ(GetCursor(), HCURSOR(IDC_ARROW));
    testdesk::press();
    testdesk::advance(1000);
    EXPECT_EQ(GetCursor(), HCURSOR(IDC_SIZEALL));
    testdesk::release();
    testdesk::press();
    // The frame goes while its caption is held. Nothing is compared afterwards; what counts is
    // that time runs on without it.
    pane->destroy();
    testdesk::advance(1000);
}

TEST_F(Frames, AMovedFrameIsNotPaintedAnew) {
    auto* lower = new Field;
    auto* upper = new Field;
    open("A", {0, 0, 150, 150}, lower);
    open("B", {200, 100, 300, 200}, upper);
    lower->paints = upper->paints = 0;
    // B moves from (200, 100) to (250, 140) and doesn't touch A, which ends at x = 150, so neither
    // field has anything new to show.
    drag({230, 110}, {280, 150});
    EXPECT_EQ(upper->paints, 0);
    EXPECT_EQ(lower->paints, 0);
}

} // namespace
