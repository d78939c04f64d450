#include "gen/slots/commands/rowcommand.h"

#include <algorithm>

#include "api/container/irowsource.h"
#include "api/object/iobject.h"
#include "gen/type/condition.h"
#include "ui/table/itable.h"
#include "ui/tablepane/itablewindow.h"

static ITablePane* paneOf(ITablePane* paneOrWindow) {
    auto* window = castTo<ITableWindow>(paneOrWindow);
    return window ? window->getPane() : paneOrWindow;
}

RowCommand::RowCommand(ITablePane* paneOrWindow, SlotCondition* condition)
    : pane(paneOf(paneOrWindow)), condition(condition) {}

RowCommand::~RowCommand() = default;

void RowCommand::addButton(const string& text, IIcon* icon) {
    buttonId = pane->addButton(this, text, icon);
    pane->setButtonEnabled(buttonId, false);
    if (ITable* table = pane->getTable())
        table->addSelectionListener(bindCounted(this, &RowCommand::onSelection));
}

void RowCommand::addMenuItem(const string& text) { pane->addMenuItem(text, this, true); }

void RowCommand::onSelection(IEvent*) { pane->setButtonEnabled(buttonId, isOffered()); }

// The rows may have changed since the button was enabled.
void RowCommand::onEvent(IEvent*) {
    const Reference<RowCommand> kept = this;
    const Rows rows = getSelected();
    if (accepts(rows)) run(rows);
}

RowCommand::Rows RowCommand::getSelected() {
    ITable* table = pane->getTable();
    IRowSource* source = table->getSource();
    vector<unsigned> keys;
    if (source) table->getSelectionInRowOrder(keys);
    Rows rows;
    for (const unsigned key : keys)
        if (IObject* object = source->find(key)) rows.push_back(object);
    return rows;
}

bool RowCommand::accepts(const Rows& rows) {
    const auto passes = [this](IObject* row) { return !condition || condition->holdsAny(row); };
    return !rows.empty() && rows.size() <= getMostRows() && std::all_of(rows.begin(), rows.end(), passes);
}
