#pragma once

#include "ui/tablepane/tablecommands.h"
#include "wtk/window/timer.h"

class Toolbar;
class ToolbarEvent;

// The buttons of an editable table pane, and the keys that press them. A button is shown when the map offers
// its command, and enabled when the router permits it and the selection suits it.
class EditBar : public IBase {
public:
    EditBar(Toolbar* toolbar, ITable* table, TableCommands& commands);
    ~EditBar() override;

    // Once shown, Enable, Disable and Comment are hidden again only when there is no map.
    void showButtonsOfMap();
    void showCopyButton();
    void showPasteButton();
    void showFilterBar(bool shows);
    void updateStates();

private:
    void cancelUpdate();
    void updateStatesNow(IEvent*);
    void onButton(ToolbarEvent* event);
    void onKey(IKeyEvent* event);
    bool isDoubleClick(int button);

    const Reference<Toolbar> toolbar;
    const Reference<ITable> table; // lets go of its listeners when its window is destroyed
    TableCommands& commands;       // owned by the same pane as this bar
    unsigned selectedCount = 0;    // the size of the selection when the states were last set
    unsigned updateTimer = noTimer;
    bool isFilterShown = false;
    int lastButton = -1;
    DWORD pressedAt = 0; // that button
};
