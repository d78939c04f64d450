#pragma once

#include "app/entry.h"
#include "tests/menus/menutest.h"

// For the tests of the system's menus.
class SystemMenu : public MenuTest {
protected:
    void openSystem(const Text& entry) { open("System", entry); }
    static void installAddon(const char* name) {
        registerCtor([] {}, name);
    }

    // As the end of one session and the start of the next do.
    void restoreWindows() {
        saveAllSettings();
        closeAll();
        loadAllSettings();
        talk();
    }

    // Of the named fields, those that can be edited.
    Text editableOf(const Text& names) {
        Texts found = split(names);
        std::erase_if(found, [this](const Text& name) { return !hasField(name) || !isEditable(name); });
        return join(found);
    }

    // Presses it, and answers the title of the box that refuses.
    Text refusalOf(const Text& button) {
        press(button);
        const Text shown = box();
        if (!shown.empty()) answer("OK");
        return shown.substr(0, shown.find('|'));
    }
};
