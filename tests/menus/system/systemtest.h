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

    // Before the login: objects of the test's own in place of the samples.
    Section& serveList(const Path& path, std::initializer_list<sample::Fields> objects,
                       const vector<Section::Command>& commands = {}) {
        return router.add({.path = path, .name = "thing", .commands = commands}, objects);
    }
    Section& serveItem(const Path& path, const sample::Fields& fields) {
        return router.add({.path = path, .name = "settings", .kind = Section::item}, {fields});
    }

    // As the end of one session and the start of the next do.
    void restoreWindows() {
        saveAllSettings();
        closeAll();
        loadAllSettings();
        talk();
    }

    // Of the named fields, those that the window shows, and those that can be edited.
    Text shownOf(const Text& names) { return those(names, false); }
    Text editableOf(const Text& names) { return those(names, true); }

    // Presses it, and answers the title of the box that refuses.
    Text refusalOf(const Text& button) {
        press(button);
        const Text shown = box();
        if (!shown.empty()) answer("OK");
        return shown.substr(0, shown.find('|'));
    }

private:
    Text those(const Text& names, bool editable) {
        Texts found = split(names);
        std::erase_if(found,
                      [&](const Text& name) { return !hasField(name) || (editable && !isEditable(name)); });
        return join(found);
    }
};
