#pragma once

#include "api/message/protocol.h"
#include "gen/holders/path.h"
#include "gen/type/slot.h"

class CMap;

// Rows of a form that belong to a second object of the router, which tells how the first is doing. The form
// polls it. With a list command all of them are fetched as a map of their own, whose objects have the ids of
// the rows; then the table has their columns too.
class SStatus : public Slot {
public:
    SStatus();

    SStatus& path(unsigned first, unsigned second = endOfPath, unsigned third = endOfPath);
    SStatus& cmd(unsigned poll, unsigned list);
    SStatus& add(Slot& slot);
    SStatus& add(SlotCondition& condition);

    void realize(SlotMaster* master) override;
    void addView(IObjectPane* pane, void* record, bool readOnly, Views& views) override;
    void addColumn(ITablePane* pane) override;
    void ctor(void* record) override;
    void dtor(void* record) override;
    void* remap(void* record) override; // the status object
    Slot* lookupSlot(const char* slotName) override;

    CMap* const statusType;
    const unsigned* statusPath = nullptr; // null: its type's
    unsigned pollCmd = CMD_POLL;
    unsigned listCmd = noID;        // noID: there is no map
    unsigned refreshPeriod = 2000;  // of the map, in milliseconds; 0: each status is fetched once, by the map
    bool startWithServices = false; // the map doesn't wait until it is needed
};

SStatus& sstatus(const char* name = nullptr);
