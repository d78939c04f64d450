#pragma once

#include "gen/slots/list.h"

class CMap;

// Lists of numbers that a form shows in rows and columns.

// A number for each of so many positions. Those that the slot's values name get an editor, in two columns.
// They travel as pairs of position and number, without those that are 0.
class SGridMultiNumber : public SMultiNumber {
public:
    SGridMultiNumber();
    SGridMultiNumber& id(nv::u32_array_id field, unsigned count);

    void realize(SlotMaster* master) override;
    using SMultiNumber::createView;
    IView* createView(void* record, bool readOnlyWindow) override;
};

SGridMultiNumber& sgridMultiNumber(const char* name);

// Records back to back, shown as a table that nobody edits. Its columns are slots of plain numbers, without
// ids, in the order in which a record holds them.
class SNumberTable : public SMultiNumber {
public:
    SNumberTable();
    SNumberTable& id(nv::u32_array_id field) { return static_cast<SNumberTable&>(SMultiNumber::id(field)); }
    SNumberTable& add(Slot& column);

    void realize(SlotMaster* master) override;
    using SMultiNumber::createView;
    IView* createView(void* record, bool readOnlyWindow) override;

    CMap* const tableType;
};

SNumberTable& snumberTable(const char* name);
