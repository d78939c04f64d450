/*
 * Types into the wrapper of the native edit control inside a frame window and checks text, events,
 * scrolling and settings. showEdit() adds the control to the frame, places it, gives it the focus
 * and lets the messages settle, so the strokes that follow reach it. Settings are tried before
 * that call as well as after, as they must hold in both cases.
 */
#include "wtk/edit/nativetextedit.h"

#include "tests/wtk/widgettest.h"
#include "wtk/window/events.h"

namespace {

class NativeTextEditTest : public WidgetTest {
protected:
    const Reference<IWindow> frame = new FrameWindow;

    NativeTextEdit* showEdit(NativeTextEdit* edit) {
        frame->add(edit);
        edit->setBounds(nullptr, {10, 10, 210, 60}, 0); // three lines
        edit->requestFocus();
        testdesk::settle();
        return edit;
    }
    ~NativeTextEditTest() override { frame->destroy(); }
};

TEST_F(NativeTextEditTest, EnterBreaksTheLineOrIsLeftToTheFrame) {
    // With `enterToDialog` the Enter key adds nothing to the text, so the letters stay on one
    // line.
    for (auto [enterToDialog, text] : {std::pair{false, "a\r\nb"}, {true, "ab"}}) {
        NativeTextEdit* edit = showEdit(new NativeTextEdit(true, enterToDialog, false));
        testdesk::type("a");
        testdesk::stroke(VK_RETURN);
        testdesk::type("b");
        EXPECT_EQ(edit->getText(), text);
        edit->destroy();
    }
    // Comes last because Escape closes the frame that the other edits need.
    showEdit(new NativeTextEdit(true, false, false));
    testdesk::stroke(VK_ESCAPE);
    EXPECT_FALSE(frame->isRealized());
}

TEST_F(NativeTextEditTest, TellsWhatHappens) {
    std::string told;
    const auto tell = [&](char letter) { return bindFunction([&told, letter](IEvent*) { told += letter; }); };
    const Reference<NativeTextEdit> edit = new NativeTextEdit(true, false, false);
    edit->addFocusListener(tell('f'));
    edit->addFocusLostListener(tell('l'));
    edit->addKeyListener(tell('k'));
    edit->addCharListener(tell('c'));
    // Kept in a reference because the very same listener has to be given again to remove it.
    const Reference<EventListener> change = tell('!');
    edit->addChangeListener(change);
    showEdit(edit);
    testdesk::type("x");
    edit->removeChangeListener(change);
    testdesk::type("y");
    edit->setText("z");
    showEdit(new NativeTextEdit(false, false, false));
    // The x tells focus, key, character and change. The y tells only key and character, since the
    // change listener is gone, and the second edit then takes the focus away.
    EXPECT_EQ(told, "fkc!kcl");
}

TEST_F(NativeTextEditTest, ANewTextLeavesTheReadersPlace) {
    NativeTextEdit* edit = showEdit(new NativeTextEdit(true, false, false));
    edit->setText("1\r\n2\r\n3\r\n4\r\n5\r\n6\r\n7\r\n8");
    edit->sendMessage(EM_LINESCROLL, 0, 4);
    edit->setSelection(3, 5);
    // Scrolls once more, since selecting text near the top may have moved the view back there.
    edit->sendMessage(EM_LINESCROLL, 0, 4);
    const int line = GetScrollPos(edit->getHandle(), SB_VERT);
    EXPECT_GT(line, 0);
    edit->setText("1\r\n2\r\n3\r\n4\r\n5\r\n6\r\n7\r\n8\r\n9\r\n10");
    unsigned start, end;
    edit->getSelection(&start, &end);
    // The first eight lines are the same in both texts, so 3 to 5 is still the place of the second
    // line.
    EXPECT_EQ(start, 3u);
    EXPECT_EQ(end, 5u);
    EXPECT_EQ(GetScrollPos(edit->getHandle(), SB_VERT), line);
}

TEST_F(NativeTextEditTest, TakesItsSettingsBeforeAndAfterItIsMade) {
    const Reference<NativeTextEdit> edit = new NativeTextEdit(false, false, false);
    edit->setText("secret");
    // Password character and read-only state are set while the control is not yet shown, and must
    // be in force once it is.
    edit->setPasswordChar('*');
    edit->setEditable(false);
    showEdit(edit);
    const auto masked = testdesk::window(frame->getHandle()).pixels;
    testdesk::type("x");
    EXPECT_EQ(edit->getText(), "secret");
    edit->setText("public");
    testdesk::settle();
    // "public" has as many letters as "secret", so behind the mask both give the same picture.
    EXPECT_EQ(testdesk::window(frame->getHandle()).pixels, masked);
    EXPECT_EQ(pixel(150, 30), 0xD4D0C8u); // nothing to be typed here
    edit->setEditable(true);
    edit->setSelection(0, 6);
    testdesk::type("x");
    EXPECT_EQ(edit->getText(), "x");
    // The typed x replaced the selected text in one step, and one undo brings it all back.
    edit->undo();
    EXPECT_EQ(edit->getText(), "public");
    EXPECT_EQ(pixel(150, 30), 0xFFFFFFu);
}

TEST_F(NativeTextEditTest, TakesAllTheHeightWhenItHasManyLines) {
    const Reference<ITextEdit> edit = createTextEdit(true, false);
    edit->setRows(4);
    // Four rows of 13 and 7 for the border make 59. That holds when no height is offered; an
    // offered height is taken whole.
    EXPECT_EQ(edit->computeSize(0, 0).y, 4 * 13 + 7);
    EXPECT_EQ(edit->computeSize(0, 500).y, 500);
}

} // namespace
