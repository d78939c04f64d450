#pragma once

#include "ui/tablepane/itablepane.h"

class SlotCondition;

// Something that the user does with the selected rows of a table. It is offered while at least one row and at
// most getMostRows() are selected, and the condition holds for each. The table's pane keeps the command
// alive, and releases it when the window is destroyed.
class RowCommand : public IRowCommand {
public:
    using Rows = vector<Reference<IObject>>; // in the table's order; a row that is removed loses its id

    void addButton(const string& text, IIcon* icon);
    void addMenuItem(const string& text);

    bool isOffered() override { return accepts(getSelected()); }
    void onEvent(IEvent*) override;

protected:
    // While a table window is being filled, the window may be passed for its current pane. The condition may
    // be null.
    RowCommand(ITablePane* paneOrWindow, SlotCondition* condition);
    ~RowCommand() override;

    virtual unsigned getMostRows() = 0;
    virtual void run(const Rows& rows) = 0;

    const Reference<ITablePane> pane;

private:
    Rows getSelected();
    bool accepts(const Rows& rows);
    void onSelection(IEvent*);

    SlotCondition* const condition;
    int buttonId = 0;
};
