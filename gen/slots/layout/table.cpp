#include "gen/slots/layout/table.h"

#include "api/message/message.h"
#include "api/object/iobject.h"
#include "base/ienum.h"
#include "gen/slots/kit/innertable.h"
#include "gen/slots/kit/standaloneowner.h"
#include "gen/type/citem.h"
#include "gen/type/cmap.h"
#include "gen/type/views.h"
#include "ui/objwin/iobjectpane.h"

namespace {

// Copies the selected row into an item, whose views stand below the table, and again when the row changes.
class EmbeddedTableView : public InnerTableView {
public:
    EmbeddedTableView(CMap* rowType, IObject* item) : InnerTableView(rowType, nullptr), item(item) {
        map->activate();
        table->setSingleSelection(true);
        table->addSelectionListener(selectionListener);
        map->addListener(nullptr, rowListener);
    }
    ~EmbeddedTableView() override {
        map->removeListener(nullptr, rowListener);
        table->removeSelectionListener(selectionListener);
    }

    void load() override {
        vector<unsigned> keys;
        const unsigned key = table->getSelection(keys) ? keys[0] : noID;
        nv::message fields;
        if (IObject* row = map->find(key)) row->pack(fields);
        item->setToDefaults(); // no value of the previously selected row may stay
        item->unpack(fields);
        if (std::exchange(shownKey, key) != key) forgetEdits();
        item->getOwner()->changed(item);
    }

    Views itemViews;

private:
    void onRowEvent(IEnumEvent* event) {
        if (shownKey != noID && event->getType() == IEnumEvent::Changed && event->getValue() == shownKey)
            load();
    }
    void forgetEdits() {
        for (IView* view : itemViews)
            if (view) view->load();
    }
    void setShown(bool shown) override {
        InnerTableView::setShown(shown);
        for (IView* view : itemViews) {
            if (!view) continue;
            shown ? view->resume() : view->suspend();
            shown ? view->show() : view->hide();
        }
    }

    const Reference<IObject> item;
    const Reference<EventListener> selectionListener = bindFunction([this](IEvent*) { load(); });
    const Reference<EventListener> rowListener = bindMember(this, &EmbeddedTableView::onRowEvent);
    unsigned shownKey = noID;
};

} // namespace

STable& stable() { return declareSlot<STable>(""); }

STable::STable() : tableType(&declareInnerRows()), itemType(&citem("")), nestedType(tableType) {}

STable& STable::path(unsigned first, unsigned second) {
    tableType->path(first, second);
    return *this;
}

STable& STable::add(Slot& slot) {
    nestedType->add(slot);
    return *this;
}

STable& STable::add(SlotCondition& condition) {
    nestedType->add(condition);
    return *this;
}

STable& STable::details() {
    nestedType = itemType;
    return *this;
}

void STable::realize(SlotMaster*) {
    formPart = FormPart::row;
    section = itemType;
    tableType->realize();
    itemType->path(tableType->routerPath);
    itemType->realize();
}

void STable::addView(IObjectPane* pane, void*, bool, Views& views) {
    const Reference<IObject> item = itemType->create();
    giveStandaloneOwner(item);
    const Reference<EmbeddedTableView> view = new EmbeddedTableView(tableType, item);
    views.add(this, view);
    pane->addView(name, view, "");

    IObject* before = pane->setObject(item);
    view->itemViews = itemType->addViews(pane, item, false);
    pane->setObject(before);
}
