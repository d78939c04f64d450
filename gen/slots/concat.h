#pragma once

#include "gen/type/slotref.h"

// A slot of the object's type by its name, or any slot itself.
struct ConcatPart : ASlotRef {
    ConcatPart(const char* slotName) : ASlotRef(slotName) {}
    ConcatPart(Slot& part) { slot = &part; }
    ConcatPart(Slot* part) { slot = part; }
};

// The texts of two slots as one, by which objects are named: "10.0.0.1->10.0.0.2". The separator stands only
// between two texts that aren't empty; a slot that is left out for the object has none.
Slot& concat(ConcatPart first, ConcatPart second, const char* separator);
