/*
 * Keeps all menus in one table and carries out the calls that build, change and destroy them. A
 * menu holds its items itself but its submenus only by handle, so searching and destroying go down
 * the tree through the table. Inserting and changing an item both go through `apply`.
 */
#include "platform/menu/menu.h"

#include <algorithm>
#include <utility>

#include "platform/handles.h"

static HandleTable<Menu>& menus() {
    static auto& menus = *new HandleTable<Menu>;
    return menus;
}

Menu* findMenu(HMENU menu) {
    Menu* found = menus().find(menu);
    if (!found) SetLastError(ERROR_INVALID_MENU_HANDLE);
    return found;
}

// A position counts in this menu alone, while an id is also sought in the submenus, each item
// before its own submenu. The pointer is good only until items are inserted or the menu is
// destroyed.
MenuItem* findMenuItem(HMENU handle, UINT item, bool byPosition) {
    Menu* menu = findMenu(handle);
    if (!menu) return nullptr;
    if (byPosition) return item < menu->items.size() ? &menu->items[item] : nullptr;
    for (MenuItem& candidate : menu->items) {
        if (candidate.id == item) return &candidate;
        if (MenuItem* inner = candidate.submenu ? findMenuItem(candidate.submenu, item, false) : nullptr)
            return inner;
    }
    return nullptr;
}

// "&" stands before the letter that chooses the item, and "&&" stands for one "&".
static void setText(MenuItem& item, const std::string& text) {
    item.text.clear();
    item.mnemonic = std::string::npos;
    for (std::size_t i = 0; i < text.size(); ++i) {
        // Steps over the "&" and looks at the character after it. "E&xit" becomes "Exit" with
        // mnemonic 1, and "A && B" becomes "A & B" with none. An "&" at the very end stays as
        // text, and of several mnemonics the last wins.
        if (text[i] == '&' && i + 1 < text.size() && text[++i] != '&') item.mnemonic = item.text.size();
        item.text += text[i];
    }
}

// Changes only the groups that fMask names. Within a group everything is replaced: MIIM_STATE
// without MFS_CHECKED removes the check mark.
static void apply(MenuItem& item, const MENUITEMINFOA& info) {
    if (info.fMask & MIIM_STATE) {
        item.checked = info.fState & MFS_CHECKED;
        item.greyed = info.fState & MF_GRAYED;
    }
    if (info.fMask & MIIM_ID) item.id = info.wID;
    if (info.fMask & MIIM_SUBMENU) item.submenu = info.hSubMenu;
    if (!(info.fMask & MIIM_TYPE)) return;
    item.separator = info.fType & MFT_SEPARATOR;
    // Exactly cch bytes are read, so the caller must set cch along with the text.
    const std::string text = info.dwTypeData ? std::string(info.dwTypeData, info.cch) : "";
    // Without a tab this is the whole length and the shortcut is empty. "Open\tCtrl+O" has its tab
    // at 4 and gives "Open" and "Ctrl+O".
    const std::size_t tab = std::min(text.find('\t'), text.size());
    setText(item, text.substr(0, tab));
    item.shortcut = tab < text.size() ? text.substr(tab + 1) : "";
}

HMENU CreateMenu() { return menus().add(std::make_unique<Menu>()); }

HMENU CreatePopupMenu() { return CreateMenu(); }

BOOL DestroyMenu(HMENU handle) {
    // Leaves the table before its submenus are visited, so the recursion ends even if a submenu
    // leads back here.
    const auto menu = menus().take(handle);
    if (!menu) {
        SetLastError(ERROR_INVALID_MENU_HANDLE);
        return false;
    }
    for (const MenuItem& item : menu->items)
        if (item.submenu) DestroyMenu(item.submenu);
    return true;
}

BOOL InsertMenuItemA(HMENU handle, UINT position, BOOL, const MENUITEMINFOA* info) {
    Menu* menu = findMenu(handle);
    if (!menu) return false;
    MenuItem item;
    apply(item, *info);
    // A position past the end appends: with 3 items, 0xFFFFFFFF becomes 3.
    const std::size_t place = std::min<std::size_t>(position, menu->items.size());
    menu->items.insert(menu->items.begin() + static_cast<std::ptrdiff_t>(place), std::move(item));
    return true;
}

BOOL SetMenuItemInfoA(HMENU menu, UINT position, BOOL byPosition, const MENUITEMINFOA* info) {
    MenuItem* item = findMenuItem(menu, position, byPosition);
    if (item) apply(*item, *info);
    return item != nullptr;
}

BOOL EnableMenuItem(HMENU menu, UINT id, UINT flags) {
    MenuItem* item = findMenuItem(menu, id, flags & MF_BYPOSITION);
    if (!item) return -1;
    // Returns the state before the call; -1 above means that there is no such item.
    return std::exchange(item->greyed, (flags & MF_GRAYED) != 0) ? MF_GRAYED : MF_ENABLED;
}

int GetMenuItemCount(HMENU handle) {
    const Menu* menu = findMenu(handle);
    // Tells a bad handle, -1, from an empty menu, 0.
    return menu ? static_cast<int>(menu->items.size()) : -1;
}
