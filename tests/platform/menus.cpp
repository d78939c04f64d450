/*
 * Opens a popup menu and works it by keys, mouse and passing time, then checks the identifier it
 * answers, where 0 means that nothing was chosen. Opening does not return until the menu has
 * closed, so a test hands its input to track, which registers it before the menu opens. The
 * owner's window procedure counts the messages that reach it, which shows what the menu keeps to
 * itself and what it lets through.
 */
#include <gtest/gtest.h>

#include "platform/desktop.h"
#include "platform/testing.h"
#include "tests/platform/windowclass.h"

namespace {

// A menu at (200, 200), whose rows are 19 high from 203 on:
//   1 Open (Ctrl+O), 2 Save (greyed), a line of 7, 3 Checked, 4 More > (10 First, 11 Second), 5 Options, 6
//   Out
class Menus : public testing::Test {
protected:
    Menus() {
        testdesk::start();
        registerClass("owner", handle);
        // The counters are static, since the window procedure has no fixture, and would otherwise
        // carry over from the test before.
        presses = releases = timers = keys = 0;
        owner = CreateWindowExA(0, "owner", "", WS_CAPTION, 100, 100, 500, 500, 0, 0, nullptr, nullptr);
        ShowWindow(owner, SW_SHOWNORMAL);
        testdesk::settle();

        submenu = CreateMenu();
        add(submenu, 10, "&First");
        add(submenu, 11, "&Second");
        menu = CreatePopupMenu();
        add(menu, 1, "&Open\tCtrl+O");
        add(menu, 2, "&Save");
        add(menu, 99, nullptr);
        add(menu, 3, "&Checked");
        add(menu, 4, "&More", submenu);
        add(menu, 5, "O&ptions");
        add(menu, 6, "Out");
        EnableMenuItem(menu, 2, MF_BYCOMMAND | MF_GRAYED);
        MENUITEMINFOA info{};
        info.fMask = MIIM_STATE | MIIM_ID;
        info.fState = MFS_CHECKED;
        // The mask includes the identifier, so this is written too and has to repeat the 3 by
        // which the item is found.
        info.wID = 3;
        SetMenuItemInfoA(menu, 3, false, &info);
    }
    ~Menus() override {
        // Takes the submenu along, so that one is not destroyed separately.
        DestroyMenu(menu);
        DestroyWindow(owner);
    }

    // Appends an item, as the position passed is the current count. Without a text it becomes a
    // separating line.
    static void add(HMENU menu, UINT id, const char* text, HMENU submenu = 0) {
        MENUITEMINFOA info{};
        info.fMask = MIIM_STATE | MIIM_ID | MIIM_TYPE | (submenu ? MIIM_SUBMENU : 0);
        info.fType = text ? MFT_STRING : MFT_SEPARATOR;
        info.wID = id;
        info.hSubMenu = submenu;
        info.dwTypeData = text;
        info.cch = text ? static_cast<UINT>(std::string(text).size()) : 0;
        InsertMenuItemA(menu, static_cast<UINT>(GetMenuItemCount(menu)), true, &info);
    }

    static LRESULT handle(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
        presses += message == WM_LBUTTONDOWN;
        releases += message == WM_LBUTTONUP;
        timers += message == WM_TIMER;
        keys += message == WM_KEYDOWN;
        return DefWindowProcA(window, message, wParam, lParam);
    }

    int track(std::function<void()> drive) {
        testdesk::whenMenuOpens(std::move(drive));
        // TPM_RETURNCMD makes the call return the chosen identifier instead of sending the owner a
        // command.
        return TrackPopupMenuEx(menu, TPM_RETURNCMD | TPM_VERTICAL, 200, 200, owner, nullptr);
    }

    static inline int presses, releases, timers, keys;
    HWND owner;
    HMENU menu, submenu;
};

// The key that has dropped a button's menu may still be down.
TEST_F(Menus, TheRepeatOfAKeyPicksNothing) {
    for (int key : {VK_RETURN, int('C')}) {
        testdesk::keyDown(key);
        const int chosen = track([=] {
            testdesk::stroke(VK_DOWN);
            // The key went down before the menu opened, so this is only a repeat. Taken as a
            // press, Return would choose the selected Open, 1, and C would choose Checked, 3.
            testdesk::keyDown(key);
        });
        testdesk::keyUp(key);
        EXPECT_EQ(chosen, 0) << key;
    }
}

TEST_F(Menus, AHeldKeyEndsWithTheMenuThatGotItsPress) {
    const int chosen = track([] {
        testdesk::stroke(VK_DOWN);
        testdesk::keyDown(VK_RETURN);
    });
    EXPECT_EQ(chosen, 1);
    // The key that chose the item is still down, so its repeats must not reach the owner. After it
    // is released, a new press and its repeat both do, which makes the 2 below.
    testdesk::keyDown(VK_RETURN);
    EXPECT_EQ(keys, 0);
    testdesk::keyUp(VK_RETURN);
    testdesk::keyDown(VK_RETURN);
    testdesk::keyDown(VK_RETURN);
    testdesk::keyUp(VK_RETURN);
    EXPECT_EQ(keys, 2);
}

TEST_F(Menus, CloseWhenTheMouseIsTakenAway) {
    bool hasStayed = false;
    track([&] {
        cancelMouse();
        // Would run only if the menu were still open after the mouse was taken away.
        testdesk::whenMenuOpens([&] { hasStayed = true; });
    });
    EXPECT_FALSE(hasStayed);
}

TEST_F(Menus, AnswerWhatTheMouseChose) {
    const struct {
        POINT at;
        int chosen;
    } cases[] = {{{250, 210}, 1}, {{250, 230}, 0}, {{250, 244}, 0}, {{250, 250}, 3}, {{150, 150}, 0}};
    for (auto [at, chosen] : cases)
        EXPECT_EQ(track([at = at] { testdesk::click(at.x, at.y); }), chosen) << at.x << "," << at.y;
    EXPECT_EQ(presses + releases, 0); // not even of the click outside
}

TEST_F(Menus, AnswerWhatTheKeysChose) {
    const struct {
        std::vector<int> keys;
        int chosen;
    } cases[] = {
        {{VK_DOWN, VK_RETURN}, 1},
        {{VK_DOWN, VK_DOWN, VK_RETURN}, 3}, // past the greyed one and the line
        {{VK_UP, VK_RETURN}, 6},
        {{VK_ESCAPE}, 0},
        {{VK_RETURN, VK_ESCAPE}, 0},
        {{'C'}, 3},
        {{'S', VK_ESCAPE}, 0}, // greyed
        {{'M', VK_DOWN, VK_RETURN}, 11},
        {{'M', 'S'}, 11},
        {{'M', VK_LEFT, VK_DOWN, VK_RETURN}, 5},
        {{'M', VK_ESCAPE, VK_RETURN, VK_RETURN}, 10},
        {{'O', 'O', VK_RETURN}, 6}, // two answer to it
    };
    // M opens the submenu with First selected, so one Down reaches Second, 11. Left and Escape
    // close only the submenu and leave More selected: Down then goes to Options, and Return opens
    // the submenu again. Open and Out both answer to O, so the key only moves between them and
    // Return has to choose.
    for (auto& [keys, chosen] : cases)
        EXPECT_EQ(track([&keys = keys] {
                      for (int key : keys) testdesk::stroke(key);
                  }),
                  chosen)
            << keys[0] << " " << keys.size();
    EXPECT_EQ(track([] { testdesk::chooseMenuItem(11); }), 11);
    EXPECT_EQ(track([] { testdesk::chooseMenuItem(2); }), 0);
}

TEST_F(Menus, OpenSubmenusUnderARestingMouse) {
    EXPECT_EQ(track([] {
                  // Row 272 belongs to More, and resting there opens its submenu without a click.
                  // The next position is on First in that submenu.
                  testdesk::moveMouse(250, 272);
                  testdesk::advance(400);
                  testdesk::moveMouse(360, 280);
                  testdesk::press();
                  testdesk::release();
              }),
              10);
}

TEST_F(Menus, StayOpenWhenTheClickThatOpenedThemEnds) {
    // Above the menu, so the button goes down outside it. Letting go there must not close the
    // menu, while dragging to an item and letting go chooses it.
    testdesk::moveMouse(250, 190);
    testdesk::press();
    EXPECT_EQ(track([] {
                  testdesk::release();
                  testdesk::click(250, 210);
              }),
              1);
    testdesk::moveMouse(250, 190);
    testdesk::press();
    EXPECT_EQ(track([] {
                  testdesk::moveMouse(250, 250); // with the button down
                  testdesk::release();
              }),
              3);
    EXPECT_EQ(releases, 0);
}

TEST_F(Menus, LetTheClientGoOn) {
    SetTimer(owner, 1, 100, nullptr);
    EXPECT_EQ(track([] { testdesk::advance(300); }), 0);
    // The timer fires every 100, so in 300 the owner gets three messages while the menu is open.
    EXPECT_EQ(timers, 3);
    EXPECT_EQ(track([&] { DestroyWindow(owner); }), 0);
}

TEST_F(Menus, ThatAreTooHighScroll) {
    // Sixty more rows of 19 need 1140 pixels, more than the height of 768 used below. End has to
    // scroll to the last one, 159.
    for (UINT id = 100; id < 160; ++id) add(menu, id, "Column");
    EXPECT_EQ(track([] {
                  testdesk::stroke(VK_END);
                  testdesk::click(250, 768 - 3 - 13 - 5);
              }),
              159);
}

TEST_F(Menus, TakeTheirSubmenusAlongOnce) {
    EXPECT_TRUE(DestroyMenu(menu));
    EXPECT_FALSE(DestroyMenu(submenu));
    EXPECT_EQ(GetLastError(), ERROR_INVALID_MENU_HANDLE);
    // The new menu replaces the dead handle, which the destructor would otherwise destroy again,
    // and must not get the number of the old submenu.
    EXPECT_NE(menu = CreatePopupMenu(), submenu);
}

} // namespace
