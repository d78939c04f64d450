/*
 * Checks that keys and clicks made while an answer is missing wait, and then arrive in their
 * order. The window procedure adds a sign to the global heard for what it is told. Tests raise
 * far.count to say that an answer is missing, type, and look at heardSoFar; heardThen sets the
 * count to zero, lets the loop run and returns what came. Both empty the string, so a check sees
 * just what was heard since the last one.
 */
#include "platform/waitingkeys.h"

#include <gtest/gtest.h>

#include "platform/desktop.h"
#include "platform/testing.h"
#include "tests/platform/windowclass.h"

namespace {

std::string
    heard; // letters, "t" for a timer, "<" for a press and ">" for a release of the mouse, "-" for its moves
HMENU menu = 0; // opens at an "m"
int chosen = 0;
HWND opened = 0; // by an "n", over the other window

// Stands in for the answers awaited. Tests set count directly; after forget nothing is missing
// until a test raises it again.
struct Far : MissingAnswers {
    bool isAnyMissing() override { return count > 0; }
    void forget() override { count = 0; }
    int count = 0;
};

LRESULT hear(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_CHAR) heard += static_cast<char>(wParam);
    // The call returns when the menu closes, so the keys that follow the "m" have to reach the
    // menu while this message is still being handled.
    if (message == WM_CHAR && wParam == 'm')
        chosen = TrackPopupMenuEx(menu, TPM_RETURNCMD | TPM_VERTICAL, 200, 200, window, nullptr);
    if (message == WM_CHAR && wParam == 'n') {
        opened = CreateWindowExA(0, "hearer", "", WS_CAPTION, 100, 100, 300, 300, 0, 0, nullptr, nullptr);
        ShowWindow(opened, SW_SHOWNORMAL);
    }
    // Killing the timer makes it fire once.
    if (message == WM_TIMER && KillTimer(window, static_cast<UINT>(wParam))) heard += 't';
    if (message == WM_LBUTTONDOWN) heard += '<';
    if (message == WM_LBUTTONUP) heard += '>';
    if (message == WM_MOUSEMOVE) heard += '-';
    return DefWindowProcA(window, message, wParam, lParam);
}

class WaitingKeys : public testing::Test {
protected:
    WaitingKeys() {
        testdesk::start();
        testdesk::typeAhead();
        registerClass("hearer", hear);
        window = CreateWindowExA(0, "hearer", "", WS_CAPTION, 100, 100, 300, 300, 0, 0, nullptr, nullptr);
        ShowWindow(window, SW_SHOWNORMAL);
        // The click activates the window, so that it gets the keys, and leaves the mouse over it.
        // Its own marks are cleared below.
        testdesk::click(200, 200);
        setMissingAnswers(&far);
        heard.clear();
    }
    ~WaitingKeys() override {
        // far is a member and must not be asked once the fixture is gone.
        setMissingAnswers(nullptr);
        DestroyWindow(window);
    }

    // What is heard while an answer is missing, and what is heard then.
    std::string heardSoFar() { return std::exchange(heard, {}); }
    std::string heardThen() {
        far.count = 0;
        testdesk::settle();
        return heardSoFar();
    }

    Far far;
    HWND window;
};

TEST_F(WaitingKeys, ComeInTheirOrderWithTheirShift) {
    far.count = 1;
    testdesk::type("aB");
    // A Shift pressed later must not turn the waiting "a" into a capital.
    testdesk::keyDown(VK_SHIFT);
    EXPECT_EQ(heardSoFar(), "");
    EXPECT_EQ(heardThen(), "aB");
    testdesk::type("c");
    EXPECT_EQ(heardSoFar(), "c");
}

TEST_F(WaitingKeys, LetWhatTheAnswersBringGoFirst) {
    far.count = 1;
    testdesk::type("ab");
    // The timer is set after both keys were typed but is heard before them.
    SetTimer(window, 1, 0, nullptr);
    EXPECT_EQ(heardThen(), "tab");
}

TEST_F(WaitingKeys, WaitASecondFromTheLastDeedAndAreThenPrompt) {
    testdesk::type("a");
    far.count = 1;
    testdesk::advance(300);
    testdesk::type("b");
    // The second runs from the "a", and typing "b" doesn't start it anew: 300 and 699 make 999,
    // and one more lets the "b" through.
    testdesk::advance(699);
    EXPECT_EQ(heardSoFar(), "a");
    testdesk::advance(1);
    EXPECT_EQ(heardSoFar(), "b");
    testdesk::type("c");
    EXPECT_EQ(heardSoFar(), "c");
}

TEST_F(WaitingKeys, AreOvertakenByTheFreeMouseAlone) {
    far.count = 1;
    testdesk::type("a");
    testdesk::moveMouse(210, 200);
    EXPECT_EQ(heardSoFar(), "-");
    // With the mouse captured, its moves and buttons wait behind the "a" as well.
    SetCapture(window);
    testdesk::moveMouse(220, 200);
    testdesk::press();
    testdesk::release();
    EXPECT_EQ(heardSoFar(), "");
    EXPECT_EQ(heardThen(), "a-<>");
}

TEST_F(WaitingKeys, DontWaitForWhatWasMissingAtAClick) {
    // The answer is missing before the press, so neither the click nor the key after it waits.
    far.count = 1;
    testdesk::press();
    testdesk::release();
    testdesk::type("a");
    EXPECT_EQ(heardSoFar(), "<>a");
}

TEST_F(WaitingKeys, BringNothingUnderAClickThatFollowsThem) {
    testdesk::advance(600); // no quick press after the last one
    far.count = 1;
    testdesk::type("n");
    testdesk::press();
    testdesk::release();
    // The "n" opens a window right where the press was made. The click was meant for what lay
    // there before, so it is dropped, and the next one is heard again.
    EXPECT_EQ(heardThen(), "n");
    testdesk::press();
    testdesk::release();
    EXPECT_EQ(heardSoFar(), "<>");
    DestroyWindow(opened);
}

TEST_F(WaitingKeys, DontGoOnWhenAHeldKeyWasReleased) {
    far.count = 1;
    for (int repeat = 0; repeat < 20; ++repeat) testdesk::keyDown('A');
    testdesk::keyUp('A');
    testdesk::type("a");
    // The twenty repeats shrink to one "a" once the key is up; the second comes from the separate
    // stroke.
    EXPECT_EQ(heardThen(), "aa");
}

TEST_F(WaitingKeys, ChooseFromTheMenuThatOneOfThemOpens) {
    menu = CreatePopupMenu();
    for (UINT id = 1; id <= 3; ++id) {
        MENUITEMINFOA info{};
        info.fMask = MIIM_ID | MIIM_TYPE;
        info.wID = id;
        info.dwTypeData = "entry";
        InsertMenuItemA(menu, id, true, &info);
    }
    far.count = 1;
    testdesk::type("m");
    testdesk::stroke(VK_DOWN);
    testdesk::stroke(VK_DOWN);
    // Two strokes down lead to the second entry, which this one chooses. The "a" after it goes to
    // the window again.
    testdesk::stroke(VK_RETURN);
    testdesk::type("a");
    EXPECT_EQ(heardThen(), "ma-"); // the mouse is on the window again
    EXPECT_EQ(chosen, 2);
    DestroyMenu(menu);
}

} // namespace
