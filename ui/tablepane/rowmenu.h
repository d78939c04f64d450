#pragma once

#include "base/eventlistener.h"
#include "ui/tablepane/tablecommands.h"

// A table pane's part of the menu that a right click opens: the commands that the map offers and the router
// permits, then the entries that declarations have added.
class RowMenu {
public:
    RowMenu(ITable* table, TableCommands& commands) : table(table), commands(commands) {}

    void addItem(const string& text, EventListener* listener, bool needsRow);
    void removeItems() { items.clear(); }

    void fill(IRowEvent* target, IMenu* menu) const;
    void run(IRowEvent* target, int id);

private:
    struct Item {
        string text;
        Reference<EventListener> listener;
        bool needsRow;
    };

    void addCommands(IObject* objectOrNull, IMenu* menu) const;
    void addRowCommands(IObject* object, IMenu* menu) const;
    void runRowCommand(IObject* object, int id);

    ITable* const table; // owned, like `commands`, by the same pane as this menu
    TableCommands& commands;
    vector<Item> items;
};
