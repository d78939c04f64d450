#pragma once

#include "base/eventlistener.h"
#include "base/map.h"
#include "platform/desktop.h"

class TableView;

// A table's keyboard, and the keys that its owner has asked for. The find field passes on the keys that it
// doesn't use: those still move through the rows and open them, but letters don't count as commands. The
// repeat of a held key neither opens a row nor reaches the owner. While the mouse moves rows, no key does
// anything but Escape, which calls the move off.
class TableKeys {
public:
    explicit TableKeys(TableView& view) : view(view) {} // its owner

    void addHandler(int key, EventListener* listener, void* value);
    void clearHandlers() { handlers.clear(); }

    // Both answer whether the key was handled.
    bool onKeyDown(int key, bool repeats);
    bool onChar(char c);
    int getDialogCode(const MSG* message) const;

private:
    struct Handler {
        Reference<EventListener> listener;
        void* value = nullptr;
    };

    bool moveFocus(int key);
    void pageUp();
    void pageDown();
    bool runShortcut(int letter, bool repeats);
    bool tellOwner(int key, bool repeats);

    TableView& view;
    map<int, Handler> handlers;
};
