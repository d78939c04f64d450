#pragma once

#include "api/message/identifiers.h"
#include "gen/type/slot.h"

// Rows under a header that opens and closes them; without a name they are always open. With an id, being
// open is a field of the object. In a table each member has a column.
class SGroup : public Slot {
public:
    SGroup& id(nv::bool_id field);
    SGroup& add(ASlot& slot);
    SGroup& add(bool present, ASlot& slot);
    // A member that was added before. Its value opens the group, and is cleared when the user closes it.
    SGroup& key(const char* memberName);

    void realize(SlotMaster* master) override;
    member getMbr() override;
    void addView(IObjectPane* pane, void* record, bool readOnly, Views& views) override;
    void addColumn(ITablePane* pane) override;
    void copy(void* to, const void* from) override;
    string toString(void* record) override; // of its first member, unless the group is off

private:
    vector<ASlot*> members, keys;
};

SGroup& sgroup(const char* name = nullptr);
