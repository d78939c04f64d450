/*
 * Builds a form's table from a row type, which supplies both the map of rows and the columns.
 */
#include "gen/slots/kit/innertable.h"

#include "gen/type/cmap.h"
#include "ui/tablepane/itablepane.h"
#include "wtk/panes/framedpane.h"

static constexpr int preferredRows = 10;

CMap& declareInnerRows() {
    CMap& type = cmap("").path(endOfPath, endOfPath);
    type.readOnly = type.noTable = true;
    return type;
}

static IWindow* framed(IWindow* window, const char* title) {
    if (!title) return window;
    IFramedPane* frame = createFramedPane(title);
    frame->setCenter(window);
    return frame;
}

InnerTableView::InnerTableView(CMap* rowType, const char* title)
    : InnerTableView(rowType, title, createTablePane(false, true)) {}

// The pane comes in as a parameter because the base class needs its window, framed or not, before
// the members exist, and the table is taken from the same pane afterwards.
InnerTableView::InnerTableView(CMap* rowType, const char* title, ITablePane* pane)
    : WideView(framed(castTo<IWindow>(pane), title)), map(rowType->createContainer()),
      table(pane->getTable()) {
    table->setPreferredRows(preferredRows);
    pane->setMap(map);
    rowType->addColumns(pane);
}

InnerTableView::~InnerTableView() { map->close(); }
