/*
 * Drives an edit control on a simulated desktop by keys, mouse and messages, and checks its text,
 * selection, scroll position, painting and what it tells its parent. The fixture creates an owner
 * window and a multiline control with the focus; a test that needs other styles calls make again,
 * which replaces the control. Notices of changes arrive in the owner's window procedure, which
 * counts them. Mouse positions are those of the desktop, where the tests take the control to begin
 * at column 110.
 */
#include <gtest/gtest.h>

#include <random>

#include "platform/desktop.h"
#include "platform/drawing.h"
#include "platform/testing.h"
#include "tests/platform/windowclass.h"

namespace {

// A control at (10, 10) of its window, for three rows of 13 pixels.
class EditControl : public testing::Test {
protected:
    EditControl() {
        testdesk::start();
        registerClass("edit owner", handle, 0, COLOR_BTNFACE + 1);
        owner = CreateWindowExA(0, "edit owner", "", WS_CAPTION, 100, 100, 400, 300, 0, 0, nullptr, nullptr);
        ShowWindow(owner, SW_SHOWNORMAL);
        make(ES_MULTILINE | ES_AUTOVSCROLL | ES_WANTRETURN | WS_VSCROLL);
    }
    ~EditControl() override { DestroyWindow(owner); }

    // Replaces the control, if there is one, and gives the new one the focus, since typed keys go
    // there. Settling comes before the count is cleared, so nothing from the creation counts as a
    // change.
    void make(DWORD style) {
        if (edit) DestroyWindow(edit);
        edit = CreateWindowExA(WS_EX_CLIENTEDGE, "EDIT", "", WS_CHILD | style, 10, 10, 200, 3 * 13 + 3 + 4,
                               owner, 5, nullptr, nullptr);
        ShowWindow(edit, SW_SHOWNA);
        SetFocus(edit);
        testdesk::settle();
        changes = 0;
    }
    static LRESULT handle(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
        // 5 is the identifier that make gives the control in place of a menu handle.
        if (message == WM_COMMAND && HIWORD(wParam) == EN_CHANGE && LOWORD(wParam) == 5) ++changes;
        return DefWindowProcA(window, message, wParam, lParam);
    }

    std::string text() const {
        std::string text(static_cast<std::size_t>(GetWindowTextLengthA(edit)), ' ');
        // The size passed includes the terminating null, which lands on the one the string already
        // has.
        GetWindowTextA(edit, text.data(), static_cast<int>(text.size()) + 1);
        return text;
    }
    std::pair<int, int> selection() const {
        LONG ends[2];
        SendMessageA(edit, EM_GETSEL, 0, reinterpret_cast<LPARAM>(ends));
        return {ends[0], ends[1]};
    }
    // An end of -1 stands for the end of the text, so 0 and -1 select everything.
    void select(int start, int end) { SendMessageA(edit, EM_SETSEL, static_cast<WPARAM>(start), end); }
    void set(const char* newText) { SetWindowTextA(edit, newText); }

    // Static because the window procedure has no fixture to reach. It outlives a test, so make has
    // to clear it.
    static inline int changes = 0;
    HWND owner, edit = 0;
};

TEST_F(EditControl, TakesWhatIsTypedAndTellsItsParent) {
    testdesk::type("ab");
    testdesk::stroke(VK_RETURN);
    testdesk::type("c");
    EXPECT_EQ(text(), "ab\r\nc");
    // One notice for each of "a", "b", Return and "c"; the line break counts once although it is
    // two characters.
    EXPECT_EQ(changes, 4);
    testdesk::stroke(VK_BACK);
    testdesk::stroke(VK_BACK); // the whole line break
    EXPECT_EQ(text(), "ab");
    testdesk::stroke(VK_LEFT);
    testdesk::stroke(VK_DELETE);
    EXPECT_EQ(text(), "a");
    changes = 0;
    set("program");
    // A text set by the program is not reported as a change, and it puts the caret at the start.
    EXPECT_EQ(changes, 0);
    EXPECT_EQ(selection(), (std::pair{0, 0}));
}

TEST_F(EditControl, MovesTheCaretByKeys) {
    // The first line ends at 7 and its break takes 7 and 8. "three" starts at 9, its lone line
    // feed is at 14, and "four" runs from 15 to 19. So Right from 7 skips the pair and gives 9,
    // and Page Down from 0 stops at the last line, at 15.
    const char* lines = "one two\r\nthree\nfour";
    const struct {
        int from;
        std::vector<int> keys;
        bool shift, control;
        std::pair<int, int> selected;
    } cases[] = {
        {7, {VK_RIGHT}, false, false, {9, 9}},    {9, {VK_LEFT}, false, false, {7, 7}},
        {14, {VK_RIGHT}, false, false, {15, 15}}, // a lone line feed breaks lines too
        {0, {VK_RIGHT}, false, true, {4, 4}},     {7, {VK_LEFT}, true, true, {4, 7}},
        {5, {VK_DOWN}, false, false, {14, 14}},   {12, {VK_HOME}, true, false, {9, 12}},
        {9, {VK_END}, false, false, {14, 14}},    {3, {VK_END}, true, true, {3, 19}},
        {19, {VK_HOME}, false, true, {0, 0}},     {0, {VK_NEXT}, false, false, {15, 15}},
    };
    for (const auto& [from, keys, shift, control, selected] : cases) {
        set(lines);
        // Puts the caret at the start of the case without a selection. With Shift, what the key
        // passes over is selected, and the smaller end is reported first even when moving left.
        select(from, from);
        for (int key : keys) testdesk::stroke(key, shift, control);
        EXPECT_EQ(selection(), selected) << from << " key " << keys[0];
    }
}

TEST_F(EditControl, UndoesWhatWasTypedTogether) {
    set("start");
    select(5, 5);
    testdesk::type("abc");
    // Moving the selection ends the typing of "abc" as one step, so "X" in place of "s" becomes a
    // step of its own.
    select(0, 1);
    testdesk::type("X");
    EXPECT_EQ(text(), "Xtartabc");
    testdesk::stroke('Z', false, true);
    EXPECT_EQ(text(), "startabc");
    testdesk::stroke('Z', false, true);
    EXPECT_EQ(text(), "start");
    // Both steps are gone by now, and the text that the program set is not itself a step to undo.
    testdesk::stroke('Z', false, true);
    EXPECT_EQ(text(), "start");
}

TEST_F(EditControl, SharesTheClipboard) {
    set("one\r\ntwo");
    select(0, -1);
    testdesk::stroke('C', false, true);
    select(8, 8);
    testdesk::stroke('V', false, true);
    EXPECT_EQ(text(), "one\r\ntwoone\r\ntwo");
    // Takes the first line with its break, five characters, so the clipboard then holds "one\r\n".
    select(0, 5);
    SendMessageA(edit, WM_CUT, 0, 0);
    EXPECT_EQ(text(), "twoone\r\ntwo");

    SendMessageA(edit, EM_SETREADONLY, 1, 0);
    select(0, -1);
    // Nothing changes the text, but the cut still copies the selection: the paste below brings the
    // whole text, not the "one\r\n" from before.
    for (UINT message : {WM_CUT, WM_PASTE, WM_CLEAR, WM_UNDO}) SendMessageA(edit, message, 0, 0);
    testdesk::type("x");
    testdesk::stroke(VK_DELETE);
    EXPECT_EQ(text(), "twoone\r\ntwo");

    SendMessageA(edit, EM_SETREADONLY, 0, 0);
    set("");
    SendMessageA(edit, WM_PASTE, 0, 0); // what the read-only text gave
    EXPECT_EQ(text(), "twoone\r\ntwo");
    SendMessageA(edit, EM_SETPASSWORDCHAR, '*', 0);
    select(0, 3);
    SendMessageA(edit, WM_COPY, 0, 0); // a hidden text gives nothing away
    set("");
    // Had the password text been copied, this would paste "two"; the clipboard still has the
    // earlier text.
    SendMessageA(edit, WM_PASTE, 0, 0);
    EXPECT_EQ(text(), "twoone\r\ntwo");
}

TEST_F(EditControl, KeepsItsPlaceWhenTheProgramRestoresIt) {
    set("1\r\n2\r\n3\r\n4\r\n5\r\n6");
    EXPECT_EQ(GetScrollPos(edit, SB_VERT), 0);
    SendMessageA(edit, EM_LINESCROLL, 0, 2);
    EXPECT_EQ(GetScrollPos(edit, SB_VERT), 2);
    // Six lines in three rows can scroll by 3 at most, so the 99 is cut down to that.
    SendMessageA(edit, EM_LINESCROLL, 0, 99);
    EXPECT_EQ(GetScrollPos(edit, SB_VERT), 3); // all three rows stay filled
    // Setting the selection alone does not scroll. A program can thus restore both selection and
    // scroll position, and asks with EM_SCROLLCARET when it wants the caret in view.
    select(0, 0);
    EXPECT_EQ(GetScrollPos(edit, SB_VERT), 3);
    SendMessageA(edit, EM_SCROLLCARET, 0, 0);
    EXPECT_EQ(GetScrollPos(edit, SB_VERT), 0);
    testdesk::moveMouse(120, 130);
    // One notch of the wheel moves three lines, here from 0 to 3.
    testdesk::turnWheel(-120);
    EXPECT_EQ(GetScrollPos(edit, SB_VERT), 3);
    testdesk::click(110 + 200 - 10, 115); // the upper arrow
    EXPECT_EQ(GetScrollPos(edit, SB_VERT), 2);
}

TEST_F(EditControl, SelectsWithTheMouse) {
    set("alpha beta");
    testdesk::moveMouse(113, 120);
    testdesk::press();
    // Far to the right of the control, which still gets the movement while the button is down and
    // selects up to the end.
    testdesk::moveMouse(400, 120);
    testdesk::release();
    EXPECT_EQ(selection(), (std::pair{0, 10}));
    testdesk::advance(1000);
    testdesk::doubleClick(125, 120);
    // A double click takes the word with the space after it: "alpha " is 0 to 6.
    EXPECT_EQ(selection(), (std::pair{0, 6}));
    EXPECT_EQ(GetCapture(), 0u);

    // The choice has to be set up before the click, because the click itself opens the menu.
    testdesk::whenMenuOpens([] { testdesk::chooseMenuItem(WM_CLEAR); });
    testdesk::click(125, 120, MK_RBUTTON);
    EXPECT_EQ(text(), "beta");
    EXPECT_EQ(changes, 1);
}

TEST_F(EditControl, SelectsNoFurtherWhenTheMouseIsTakenAway) {
    set("alpha beta");
    testdesk::moveMouse(113, 120);
    testdesk::press();
    // Takes the mouse away while the button is down. The later movement must not extend the
    // selection, and the capture must be gone.
    cancelMouse();
    testdesk::moveMouse(150, 120);
    EXPECT_EQ(selection(), (std::pair{0, 0}));
    EXPECT_EQ(GetCapture(), 0u);
}

TEST_F(EditControl, LeavesEnterToTheDialogWhenAsked) {
    // Without ES_WANTRETURN a plain Return leaves the text alone, and only Control with Return
    // breaks the line.
    make(ES_MULTILINE | ES_AUTOVSCROLL);
    EXPECT_EQ(SendMessageA(edit, WM_GETDLGCODE, 0, 0), 0x8D);
    testdesk::type("a");
    testdesk::stroke(VK_RETURN);
    EXPECT_EQ(text(), "a");
    testdesk::stroke(VK_RETURN, false, true);
    EXPECT_EQ(text(), "a\r\n");
    make(ES_AUTOHSCROLL);
    EXPECT_EQ(SendMessageA(edit, WM_GETDLGCODE, 0, 0), 0x89);
}

TEST_F(EditControl, PaintsAllThatAChangeTouches) {
    // The fixed seed gives the same steps in every run, so a failing step can be repeated.
    std::mt19937 random(7);
    auto any = [&](std::size_t count) { return random() % count; };
    // Backspace and Return are listed twice to come up more often. Z is the one key always struck
    // with Control, as undo.
    const int keys[] = {VK_LEFT, VK_RIGHT, VK_UP, VK_DOWN, VK_HOME,   VK_END,    VK_PRIOR, VK_NEXT,
                        VK_BACK, VK_BACK,  'Z',   VK_TAB,  VK_RETURN, VK_RETURN, VK_DELETE};
    set("one two three four five six seven eight nine ten\r\neleven\r\n\r\ntwelve");
    for (int step = 0; step < 120; ++step) {
        // Drawn in every step, even where letters or a click are used instead, so the key in a
        // failure message may not have been struck.
        const int key = keys[any(std::size(keys))];
        if (any(2))
            testdesk::type(std::string(1 + any(6), static_cast<char>('a' + any(26))) + (any(2) ? " " : ""));
        else if (any(8) == 0)
            testdesk::click(115 + static_cast<int>(any(170)), 115 + static_cast<int>(any(38)));
        else
            testdesk::stroke(key, any(3) == 0, key == 'Z');
        // What the control painted by itself after the step. Repainting all of it must give the
        // same pixels; a difference means that the step left an outdated part on the screen.
        const auto grown = testdesk::window(edit).pixels;
        InvalidateRect(edit, nullptr, false);
        testdesk::settle();
        ASSERT_EQ(grown, testdesk::window(edit).pixels) << "step " << step << " key " << key;
    }
}

TEST_F(EditControl, MayBeClosedByWhatItTells) {
    // Static because the lambda serves as a window procedure and so cannot capture anything.
    static HWND doomed;
    doomed = edit;
    SetWindowLongA(owner, GWL_WNDPROC,
                   reinterpret_cast<long>(+[](HWND window, UINT message, WPARAM w, LPARAM l) {
                       // Destroys the control while it is still telling its parent about the typed
                       // letter, so it must not touch its own state after the notice.
                       if (message == WM_COMMAND) DestroyWindow(doomed);
                       return DefWindowProcA(window, message, w, l);
                   }));
    testdesk::type("a");
    EXPECT_FALSE(IsWindow(edit));
    edit = 0;
}

} // namespace
