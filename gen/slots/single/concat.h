#pragma once

#include "gen/type/slotref.h"

// One part of a concat: the name of a slot of the object's type, or a slot itself.
struct ConcatPart : ASlotRef {
    ConcatPart(const char* slotName) : ASlotRef(slotName) {}
    ConcatPart(Slot& part) { slot = &part; }
    ConcatPart(Slot* part) { slot = part; }
};

// Joins the texts of two slots, to name objects by: "10.0.0.1->10.0.0.2". The separator stands only between
// two texts that aren't empty. A slot that its condition omits for the object counts as empty.
Slot& concat(ConcatPart first, ConcatPart second, const char* separator);
