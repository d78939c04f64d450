#include "gen/slots/layout/slotgrid.h"

#include "base/check.h"
#include "gen/slots/kit/neighbours.h"
#include "gen/type/views.h"
#include "ui/objwin/iobjectpane.h"

SSlotGrid& sslotGrid(const char* name) { return declareSlot<SSlotGrid>(name); }

SSlotGrid& SSlotGrid::add(Slot& child) {
    children.push_back(&child);
    return *this;
}

void SSlotGrid::realize(SlotMaster* master) {
    formPart = FormPart::row;
    check(columns > 0);
    for (Slot* child : children) master->addChild(this, child);
}

void SSlotGrid::addView(IObjectPane* pane, void* record, bool readOnly, Views& views) {
    ObjectGrid* grid = pane->addGrid(label(), columns);
    views.add(this, grid);
    for (unsigned i = 0; i < children.size(); ++i) {
        if (i > 0 && i % columns == 0) grid->nextCell();
        Slot* const child = children[i];
        if (child->isOmitted(record)) continue;
        if (IView* view = child->createView(pane, record, isLocked(child, record, readOnly), views))
            grid->addView(view, {});
    }
}

void SSlotGrid::addColumn(ITablePane* pane) {
    if (width == noColumn) return;
    for (Slot* child : children) child->addColumn(pane);
}
