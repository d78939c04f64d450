#include "gen/slots/status/status.h"

#include <memory>

#include "api/container/iobjectmap.h"
#include "api/object/iobject.h"
#include "api/services.h"
#include "gen/type/cmap.h"
#include "gen/type/views.h"
#include "ui/objwin/iobjectpane.h"
#include "ui/tablepane/itablepane.h"

namespace {

using StatusObject = Reference<IObject>; // the slot's member

// The status map is made only when it is first needed. getObjectMap finds the first map that was made at a
// path, and that must be the map of the objects themselves, not of their statuses.
CMap& prepared(CMap* statusType) {
    if (!statusType->hasMap()) statusType->init();
    return *statusType;
}

class StatusService : public IService {
public:
    explicit StatusService(CMap* type) : type(type) {}

    string getName() override { return {}; }
    void start() override { prepared(type).start(); }

private:
    CMap* const type;
};

} // namespace

SStatus& sstatus(const char* name) { return declareSlot<SStatus>(name); }

SStatus::SStatus() : statusType(&cmap()) { statusType->readOnly = true; }

SStatus& SStatus::path(unsigned first, unsigned second, unsigned third) {
    statusPath = ::path(first, second, third);
    return *this;
}

SStatus& SStatus::cmd(unsigned poll, unsigned list) {
    pollCmd = poll;
    listCmd = list;
    return *this;
}

SStatus& SStatus::add(Slot& slot) {
    statusType->add(slot);
    return *this;
}

SStatus& SStatus::add(SlotCondition& condition) {
    statusType->add(condition);
    return *this;
}

void SStatus::realize(SlotMaster* master) {
    if (!statusPath) statusPath = master->getType()->routerPath;
    master->allocateFor<StatusObject>(this, true);
    statusType->path(statusPath);
    statusType->listCommand = listCmd;
    statusType->refreshPeriod = refreshPeriod;
    statusType->autoStart = startWithServices;
    statusType->realize();
    section = statusType;
    if (listCmd != noID && startWithServices) getServiceManager()->addService(new StatusService(statusType));
}

void SStatus::ctor(void* record) { new (memberIn(record)) StatusObject; }
void SStatus::dtor(void* record) { std::destroy_at(&valueIn<StatusObject>(record)); }

// Where there is a status map, an object with an id uses the map's entry of that id. Any other object has a
// status object of its own.
void* SStatus::remap(void* record) {
    auto* object = static_cast<IObject*>(record);
    auto& status = valueIn<StatusObject>(record);
    if (object->hasID() && listCmd != noID && (!status || !status->hasID())) {
        IObjectMap* map = prepared(statusType).getMap();
        status = map->obtain(object->getID());
        if (status && !refreshPeriod) map->refresh(status, 0);
    }
    if (!status) status = statusType->create();
    return status.get();
}

Slot* SStatus::lookupSlot(const char* slotName) { return statusType->slot(slotName); }

// A status that has an owner is kept current by that owner already: by the status map, or by another form of
// the same object.
void SStatus::addView(IObjectPane* pane, void* record, bool readOnly, Views&) {
    auto* status = static_cast<IObject*>(remap(record));
    const bool needsPolling = refreshPeriod && !status->getOwner();
    IObject* before =
        needsPolling ? pane->attachObject(status, statusPath, pollCmd) : pane->setObject(status);
    statusType->addViews(pane, status, readOnly);
    pane->setObject(before);
}

void SStatus::addColumn(ITablePane* pane) {
    if (listCmd == noID) return;
    pane->addSource(prepared(statusType).getGenericMap());
    statusType->addColumns(pane);
    pane->addSource(nullptr);
}
