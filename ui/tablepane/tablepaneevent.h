#pragma once

#include "ui/tablepane/itablepane.h"
#include "wtk/bars/toolbar.h"

// The click on a button that a declaration has added to a table pane, or the choice from its menu.
class TablePaneEvent : public ToolbarEvent {
public:
    TablePaneEvent(const ToolbarEvent& click, ITablePane* pane)
        : ToolbarEvent(click.getToolbar(), click.getButtonId(), click.getChoice()), pane(pane) {}

    virtual ITablePane* getTablePane() const { return pane; }

private:
    Reference<ITablePane> pane;
};
