#pragma once

#include <string>
#include <vector>

#include "platform/desktop.h"

// The data behind a menu's handle, for the popup that shows the menu and for tests that choose from it.

struct MenuItem {
    UINT id = 0;
    std::string text, shortcut;
    std::size_t mnemonic = std::string::npos; // the index in `text` of the letter that chooses the item
    HMENU submenu = 0;
    bool separator = false, checked = false, greyed = false;

    bool canBeChosen() const { return !separator && !greyed; }
};

struct Menu {
    std::vector<MenuItem> items;
};

Menu* findMenu(HMENU menu); // null, with the error number set, when there is none
MenuItem* findMenuItem(HMENU menu, UINT item, bool byPosition); // a search by id includes submenus

const Menu* getOpenMenu();        // null while none is open
void chooseFromOpenMenu(UINT id); // chooses the item as a user would; 0 dismisses the menu
