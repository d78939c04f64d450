#pragma once

#include "gen/type/slot.h"

// Lays its slots out in columns side by side, in a frame titled with its name. `columns` is also how many
// consecutive slots go into one column before the next column begins.
class SSlotGrid : public Slot {
public:
    SSlotGrid& add(Slot& child);

    void realize(SlotMaster* master) override;
    void addView(IObjectPane* pane, void* record, bool readOnly, Views& views) override;
    void addColumn(ITablePane* pane) override;

    unsigned columns = 2;

private:
    vector<Slot*> children;
};

SSlotGrid& sslotGrid(const char* name = nullptr);
