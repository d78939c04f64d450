#include "wtk/widget/imenu.h"

#include "base/reference.h"
#include "base/vector.h"
#include "wtk/window/iwindow.h"

namespace {

class Menu : public IMenu {
public:
    explicit Menu(HMENU menu) : menu(menu) {}
    ~Menu() override { DestroyMenu(menu); } // fails harmlessly for a submenu destroyed with its parent

    HMENU getHandle() const override { return menu; }

    void addItem(unsigned id, const string& text, bool checked) override {
        MENUITEMINFOA item = describe(id, text);
        item.fState = checked ? MFS_CHECKED : 0;
        append(item);
    }

    void addSubmenu(unsigned id, const string& text, IMenu* submenu) override {
        MENUITEMINFOA item = describe(id, text);
        item.fMask |= MIIM_SUBMENU;
        item.hSubMenu = submenu->getHandle();
        append(item);
        submenus.push_back(submenu);
    }

    void addSeparator(unsigned id) override {
        MENUITEMINFOA item{};
        item.fMask = MIIM_ID | MIIM_TYPE;
        item.fType = MFT_SEPARATOR;
        item.wID = id;
        append(item);
    }

    void enableItem(unsigned id, bool enabled) override {
        EnableMenuItem(menu, id, MF_BYCOMMAND | (enabled ? MF_ENABLED : MF_GRAYED));
    }

    void checkItem(unsigned id, bool checked) override {
        MENUITEMINFOA item{};
        item.cbSize = sizeof item;
        item.fMask = MIIM_STATE | MIIM_ID;
        item.fState = checked ? MFS_CHECKED : 0;
        item.wID = id;
        SetMenuItemInfoA(menu, id, false, &item);
    }

    unsigned track(IWindow* owner, int x, int y) override {
        const Reference<IMenu> kept = this; // the menu's message loop may drop the last reference
        return TrackPopupMenuEx(menu, TPM_RETURNCMD | TPM_VERTICAL, x, y, owner->getHandle(), nullptr);
    }

    unsigned track(IWindow* owner, const Point& screen) override { return track(owner, screen.x, screen.y); }

private:
    static MENUITEMINFOA describe(unsigned id, const string& text) {
        MENUITEMINFOA item{};
        item.fMask = MIIM_STATE | MIIM_ID | MIIM_TYPE;
        item.fType = MFT_STRING;
        item.wID = id;
        item.dwTypeData = text.c_str();
        item.cch = text.size();
        return item;
    }

    void append(MENUITEMINFOA& item) {
        item.cbSize = sizeof item;
        InsertMenuItemA(menu, GetMenuItemCount(menu), true, &item);
    }

    const HMENU menu;
    vector<Reference<IMenu>> submenus;
};

} // namespace

IMenu* createPopupMenu() { return new Menu(CreatePopupMenu()); }

IMenu* createMenu() { return new Menu(CreateMenu()); }
