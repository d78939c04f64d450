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

    void showButtonsOfMap(); // only the lack of a map hides those for enabling and comments again
    void showCopyButton();
    void showPasteButton();
    void showFilterBar();
    void updateStates();

private:
    void cancelUpdate();
    void updateStatesNow(IEvent*);
    void onButton(ToolbarEvent* event);
    void onKey(IKeyEvent* event);

    const Reference<Toolbar> toolbar;
    const Reference<ITable> table; // lets go of its listeners when its window is destroyed
    TableCommands& commands;       // the pane's, as this is
    unsigned selectedCount = 0;    // when the states were last set
    unsigned updateTimer = noTimer;
};
