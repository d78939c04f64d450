#pragma once

#include "api/message/protocol.h"
#include "gen/holders/path.h"
#include "gen/type/slot.h"

class CMap;

// Rows of a form that belong to a second object of the router, the status, which tells how the form's object
// is doing. The form polls the status. With a list command, the statuses of all objects are fetched as a map
// of their own, under the same ids as the objects; then the table has the status columns too.
class SStatus : public Slot {
public:
    SStatus();

    SStatus& path(unsigned first, unsigned second = endOfPath, unsigned third = endOfPath);
    SStatus& cmd(unsigned poll, unsigned list); // sets pollCmd and listCmd
    SStatus& add(Slot& slot);
    SStatus& add(SlotCondition& condition);

    void realize(SlotMaster* master) override;
    void addView(IObjectPane* pane, void* record, bool readOnly, Views& views) override;
    void addColumn(ITablePane* pane) override;
    void ctor(void* record) override;
    void dtor(void* record) override;
    void* remap(void* record) override; // the status object
    Slot* lookupSlot(const char* slotName) override;

    CMap* const statusType;               // holds the slots and conditions of the status
    const unsigned* statusPath = nullptr; // null: the path of the slot's type
    unsigned pollCmd = CMD_POLL;          // fetches the status of one object
    unsigned listCmd = noID;              // fetches all statuses; noID: there is no status map
    // Of the status map, in milliseconds; 0: nothing is polled, and the map fetches each status once.
    unsigned refreshPeriod = 2000;
    bool startWithServices = false; // the status map is fetched after the login, not when first needed
};

SStatus& sstatus(const char* name = nullptr);
