#pragma once

#include "gen/type/slot.h"

// Wraps a slot, and sends each change of that slot to the router at once and by itself, without OK or Apply.
// A slot that holds others, such as an option, is sent with all that it holds. The value goes to the type's
// path as a top-level field of the message, so the slot can't lie in a nested message (an smessage with an
// id). Conditions may name the wrapper or the wrapped slot.
class SAutoset : public Slot {
public:
    void realize(SlotMaster* master) override;
    member getMbr() override;
    IConvertor* createConvertor() override;
    void addView(IObjectPane* pane, void* record, bool readOnly, Views& views) override;

    Slot* slot = nullptr;              // the wrapped slot
    const unsigned* setPath = nullptr; // where changes are sent; realize sets it to the type's path
    const char* question = nullptr;    // asked before a change is sent, with this slot's name as the title
};

SAutoset& sautoset(const char* name = nullptr);
