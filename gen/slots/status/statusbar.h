#pragma once

#include "gen/holders/path.h"
#include "gen/type/slot.h"

class CItem;

// Values at the bottom of a window, each behind its name. Without a path, the values belong to the form's own
// object, and are plain columns in its table. With a path, they belong to the single object at that path, and
// only the table shows them, in its own status bar.
class SStatusBar : public Slot {
public:
    SStatusBar& add(ASlot& item); // makes the slot read-only
    SStatusBar& path(unsigned first, unsigned second = endOfPath, unsigned third = endOfPath);
    SStatusBar& path(const unsigned* numbers);
    SStatusBar& refresh(unsigned milliseconds); // polls the object at the path
    SStatusBar& track(unsigned getCommand); // fetches the object at the path with this command, not CMD_GET

    void realize(SlotMaster* master) override;
    IConvertor* createConvertor() override;
    void addView(IObjectPane* pane, void* record, bool readOnly, Views& views) override;
    void addColumn(ITablePane* pane) override;

    CItem* itemType = nullptr; // the type of the object at the path; null without a path
    bool noLabels = false;     // the values are shown without their names

private:
    CItem& ownItem();

    vector<ASlot*> items;
};

SStatusBar& sstatusBar();
