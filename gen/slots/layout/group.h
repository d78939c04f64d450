#pragma once

#include "api/message/identifiers.h"
#include "gen/type/slot.h"

// Rows under a header that opens and closes them; a group without a name is always open. With an id, whether
// the group is open is a boolean field of the object. In a table each member of the group has a column.
class SGroup : public Slot {
public:
    SGroup& id(nv::bool_id field);
    SGroup& add(ASlot& slot);
    SGroup& add(bool present, ASlot& slot); // adds the slot only if `present`
    // Makes a member that was added before a key: the group opens when the key has a value, and the key is
    // cleared when the user closes the group.
    SGroup& key(const char* memberName);

    void realize(SlotMaster* master) override;
    member getMbr() override;
    void addView(IObjectPane* pane, void* record, bool readOnly, Views& views) override;
    void addColumn(ITablePane* pane) override;
    void copy(void* to, const void* from) override;
    string toString(void* record) override; // the first member's text; empty while the group's field is false

private:
    vector<ASlot*> members, keys;
};

SGroup& sgroup(const char* name = nullptr);
