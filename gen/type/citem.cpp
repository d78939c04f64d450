#include "gen/type/citem.h"

#include "api/object/iobject.h"
#include "api/owners/iobjectholder.h"
#include "gen/type/formcheck.h"
#include "wtk/winmgr/provider.h"

CItem& citem(const char* name) { return declareType<CItem>(name); }

CItem::CItem() = default;
CItem::~CItem() = default;

void CItem::realize() {
    titleAfterType();
    CType::realize();
    if (namesObjects()) checkForm(FormWindow::object, {this});
}

void CItem::init() {
    check(routerPath);
    holder = createObjectHolder(create(), routerPath);
    if (!reopens) unregisterProvider(holder->getObjectType(), dynamic_cast<IObjectProvider*>(holder.get()));
    holder->setOrder(isOrder);
    if (refreshPeriod) holder->setRefresh(refreshPeriod, refreshArgument);
    if (setCommand != noID) holder->setSetCommand(setCommand, true);
    if (getCommand != noID) holder->setGetCommand(getCommand, true);
    if (readOnly) holder->setSetCommand(noID, false);
}

void CItem::start() {
    started = true;
    if (pending && holder) holder->subscribe();
}

IObject* CItem::getObject(bool) {
    if (!holder) return nullptr;
    if (started)
        holder->subscribe();
    else
        pending = true;
    return holder->getObject();
}

IObjectHolder* CItem::getHolder() const { return holder; }

void CItem::fillTable(ITablePane* pane) {
    if (isAvailable()) addOpenButton(pane);
}

IBase* CItem::open(bool embedded) {
    IObject* object = isAvailable() ? getObject(embedded) : nullptr;
    return object ? createWindow(object, embedded) : nullptr;
}
