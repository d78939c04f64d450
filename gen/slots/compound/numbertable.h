#pragma once

#include "gen/slots/compound/list.h"

class CMap;

// Lists of numbers that a form shows in rows and columns.

// A number for each of `count` positions. The positions that the slot's `values` name get an editor, in two
// columns. The numbers travel as pairs of position and number; numbers that are 0 are left out.
class SGridMultiNumber : public SMultiNumber {
public:
    SGridMultiNumber();
    SGridMultiNumber& id(nv::u32_array_id field, unsigned count);

    void realize(SlotMaster* master) override;
    using SMultiNumber::createView;
    IView* createView(void* record, bool readOnlyWindow) override;
};

SGridMultiNumber& sgridMultiNumber(const char* name);

// An array of numbers that holds records back to back, shown as a read-only table. The columns are slots of
// plain numbers, without ids, in the order in which a record holds them.
class SNumberTable : public SMultiNumber {
public:
    SNumberTable();
    SNumberTable& id(nv::u32_array_id field) { return static_cast<SNumberTable&>(SMultiNumber::id(field)); }
    SNumberTable& add(Slot& column);

    void realize(SlotMaster* master) override;
    using SMultiNumber::createView;
    IView* createView(void* record, bool readOnlyWindow) override;

    CMap* const tableType; // the type of the rows, which holds the columns
};

SNumberTable& snumberTable(const char* name);
