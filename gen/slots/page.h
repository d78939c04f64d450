#pragma once

#include "gen/type/slot.h"

// What divides a form. The rows that follow a tab or a cell go there, up to the next. A type has tabs or
// cells, never both; nobody finds either by its name.

class STab : public Slot {
public:
    static constexpr unsigned lastOrder = 0xffffffff;

    void realize(SlotMaster* master) override;
    using Slot::createView;
    IView* createView(void* record, bool readOnly) override; // of a heading
    void addView(IObjectPane* pane, void* record, bool readOnly, Views& views) override;
    bool isAlias() override { return true; }

    unsigned order = 0;   // tabs stand in ascending order, equal ones as they are declared
    bool reuse = false;   // goes on with the earlier tab of its name
    bool heading = false; // no tab, but a title across the rows
};

STab& stab(const char* name);
Slot& sgridCell(const char* header = nullptr); // two of them stand side by side
ASlot& sseparator();                           // a line across the rows
