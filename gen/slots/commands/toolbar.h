#pragma once

#include "gen/slots/commands/link.h"

// The buttons of some links (scontextMenu) side by side, as a row of a form or as a part of a row.
class SToolbar : public Slot {
public:
    SToolbar& add(SContextMenu& entry);

    void realize(SlotMaster* master) override;
    using Slot::createView;
    IView* createView(IObjectPane* pane, void* record, bool readOnly, Views& views) override;

    vector<SContextMenu*> entries;
};

SToolbar& stoolbar();
