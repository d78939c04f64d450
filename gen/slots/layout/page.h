#pragma once

#include "gen/type/slot.h"

// Slots that divide a form. The rows that follow a tab or a grid cell go into it, up to the next tab or cell.
// A type has tabs or cells, never both. A search for a slot by name skips them.

class STab : public Slot {
public:
    static constexpr unsigned lastOrder = 0xffffffff;

    void realize(SlotMaster* master) override;
    using Slot::createView;
    IView* createView(void* record, bool readOnly) override; // null unless `heading`
    void addView(IObjectPane* pane, void* record, bool readOnly, Views& views) override;
    bool isAlias() override { return true; }

    unsigned order = 0;   // tabs stand in ascending order, equal ones as they are declared
    bool reuse = false;   // the rows that follow go into the earlier tab of the same name
    bool heading = false; // no tab, but a title across the rows
};

STab& stab(const char* name);
Slot& sgridCell(const char* header = nullptr); // cells stand side by side, two by default
ASlot& sseparator();                           // a line across the rows
