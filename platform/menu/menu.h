#pragma once

#include <string>
#include <vector>

#include "platform/desktop.h"

// What stands behind a menu's handle, for the popup that shows it and for tests that choose from it.

struct MenuItem {
    UINT id = 0;
    std::string text, shortcut;
    std::size_t mnemonic = std::string::npos; // the letter of the text that chooses the item
    HMENU submenu = 0;
    bool separator = false, checked = false, greyed = false;

    bool canBeChosen() const { return !separator && !greyed; }
};

struct Menu {
    std::vector<MenuItem> items;
};

Menu* findMenu(HMENU menu); // null, with the error number set, when there is none
MenuItem* findMenuItem(HMENU menu, UINT item, bool byPosition); // by its number also in submenus

const Menu* getOpenMenu();        // null while none is open
void chooseFromOpenMenu(UINT id); // as a user would; 0 dismisses it
