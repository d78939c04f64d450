#pragma once

#include "gen/holders/cenum.h"
#include "gen/type/slot.h"

// A choice above a table that narrows its rows: "all", then those for which a condition holds, then for each
// name of a list those whose slot shows that name. A row that is added under such a name starts with it.
class SFilter : public Slot {
public:
    struct Term {
        const char* condition;
        SlotCondition* resolved;
        const char* label;
    };

    SFilter& on(const char* conditionName, const char* text);

    void realize(SlotMaster* master) override;
    void addColumn(ITablePane* pane) override;

    const char* slotName = nullptr;
    Slot* filterSlot = nullptr;
    CEnum* choices = nullptr; // may stay null
    vector<Term> terms;
};

SFilter& sfilter(const char* slotName, ValueList choices);
