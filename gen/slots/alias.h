#pragma once

#include "gen/type/slot.h"

// Slots without a member of their own, which show what the object has anyway. An alias bears the name of a
// slot of its type, which may stand before or behind it.

ASlot& salias(const char* name);       // that slot's editor once more, as on another page of a deck
ASlot& scolumnAlias(const char* name); // that slot's column in this place; the slot itself says noColumn

ATextSlot& sobjectType(const char* name); // the name of the object's type: which kind of interface it is
