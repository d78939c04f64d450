#pragma once

#include "gen/type/slot.h"

// Around a slot whose every change goes to the router at once and alone, without OK or Apply. It goes to the
// type's path as a field of the message itself, so the slot can't lie in a nested message with an id.
// Conditions may name either of the two.
class SAutoset : public Slot {
public:
    void realize(SlotMaster* master) override;
    member getMbr() override;
    IConvertor* createConvertor() override;
    void addView(IObjectPane* pane, void* record, bool readOnly, Views& views) override;

    Slot* slot = nullptr;
    const unsigned* setPath = nullptr;
    const char* question = nullptr; // asked first, under the slot's name
};

SAutoset& sautoset(const char* name = nullptr);
