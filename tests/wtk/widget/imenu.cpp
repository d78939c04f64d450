/*
 * Checks popup menus through the number that track returns, which is 0 when nothing was chosen,
 * and checks how long submenus live.
 */
#include "wtk/widget/imenu.h"

#include "tests/wtk/windowtest.h"

namespace {

class MenuTest : public WindowTest {
protected:
    const Reference<IWindow> host = new HostWindow;
    const Reference<IMenu> menu = createPopupMenu();

    unsigned choose(int id) {
        // Has to be set up before track, which returns only when the menu has closed.
        testdesk::whenMenuOpens([=] { testdesk::chooseMenuItem(id); });
        return menu->track(host, Point(20, 20));
    }
    ~MenuTest() override { host->destroy(); }
};

TEST_F(MenuTest, AnswersWhatTheUserChose) {
    menu->addItem(1, "Copy\tCtrl+C", false);
    menu->addSeparator(0);
    menu->addItem(2, "Paste", true);
    menu->enableItem(1, false);
    EXPECT_EQ(GetMenuItemCount(menu->getHandle()), 3);
    EXPECT_EQ(choose(2), 2u);
    EXPECT_EQ(choose(1), 0u);
    menu->checkItem(1, false); // enables it
    EXPECT_EQ(choose(1), 1u);
    EXPECT_EQ(menu->track(host, 20, 20), 0u); // Escape
}

TEST_F(MenuTest, KeepsItsSubmenusAndTakesThemAlong) {
    Reference<IMenu> outer = createPopupMenu();
    const Reference<IMenu> inner = createMenu();
    inner->addItem(7, "Inner", false);
    outer->addSubmenu(1, "More", inner);
    // One count is held here and one by the outer menu. When the outer menu goes, Windows destroys
    // the submenu's handle with it, hence the -1 below.
    EXPECT_EQ(inner->getCount(), 2);
    outer = nullptr;
    EXPECT_EQ(inner->getCount(), 1);
    EXPECT_EQ(GetMenuItemCount(inner->getHandle()), -1);
}

} // namespace
