#pragma once

#include "gen/holders/path.h"
#include "gen/type/slot.h"

class CItem;

// Values at the bottom of a window, each behind its name. They are those of the form's own object, and plain
// columns in its table. Or the bar has a path: then they are those of the item there, and only the table
// shows them, in its own status bar.
class SStatusBar : public Slot {
public:
    SStatusBar& add(ASlot& item); // which becomes read-only
    SStatusBar& path(unsigned first, unsigned second = endOfPath, unsigned third = endOfPath);
    SStatusBar& path(const unsigned* numbers);
    SStatusBar& refresh(unsigned milliseconds);
    SStatusBar& track(unsigned getCommand); // fetches the item with it

    void realize(SlotMaster* master) override;
    IConvertor* createConvertor() override;
    void addView(IObjectPane* pane, void* record, bool readOnly, Views& views) override;
    void addColumn(ITablePane* pane) override;

    CItem* itemType = nullptr;
    bool noLabels = false;

private:
    CItem& ownItem();

    vector<ASlot*> items;
};

SStatusBar& sstatusBar();
