#pragma once

#include "gen/type/slot.h"

class CItem;
class CMap;

// The objects of another path as a table inside a form, and below the table the details of the selected row.
// The details are filled by packing that row into a message. So each field of the details must also be a slot
// of the table, and must not be read-only there.
class STable : public Slot {
public:
    STable();

    STable& path(unsigned first, unsigned second);
    STable& add(Slot& slot);
    STable& add(SlotCondition& condition);
    STable& details(); // what is added from now on is no column, but a row below the table

    void realize(SlotMaster* master) override;
    void addView(IObjectPane* pane, void* record, bool readOnly, Views& views) override;

    CMap* const tableType; // holds the columns
    CItem* const itemType; // holds the details
    CType* nestedType;     // where add() goes: tableType, or itemType after details()
};

STable& stable();
