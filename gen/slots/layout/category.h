#pragma once

#include "gen/holders/cenum.h"
#include "gen/type/slot.h"

// A drop-down list above a table that narrows its rows. It offers "all"; then an entry for each `on`, which
// keeps the rows for which that condition holds; then each name in `choices`, which keeps the rows whose slot
// `slotName` shows that name. A row that is added while such a name is chosen starts with the name in that
// slot.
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
    Slot* filterSlot = nullptr; // the slot that slotName names, once realized
    CEnum* choices = nullptr;   // may stay null
    vector<Term> terms;
};

SFilter& sfilter(const char* slotName, ValueList choices);
