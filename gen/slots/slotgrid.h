#pragma once

#include "gen/type/slot.h"

// Lays its slots out side by side, in a frame with its name. Each column of the form takes as many slots in a
// row as there are columns.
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
