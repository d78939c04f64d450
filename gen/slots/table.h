#pragma once

#include "gen/type/slot.h"

class CItem;
class CMap;

// The objects of another path as a table inside a form, and below it the details of the selected one. The
// details get what a row would send: so the table must have their fields too, and not read-only.
class STable : public Slot {
public:
    STable();

    STable& path(unsigned first, unsigned second);
    STable& add(Slot& slot);
    STable& add(SlotCondition& condition);
    STable& details(); // what is added from now on is no column, but a row below the table

    void realize(SlotMaster* master) override;
    void addView(IObjectPane* pane, void* record, bool readOnly, Views& views) override;

    CMap* const tableType;
    CItem* const itemType;
    CType* nestedType; // the one of the two that is being declared
};

STable& stable();
