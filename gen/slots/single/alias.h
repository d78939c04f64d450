#pragma once

#include "gen/type/slot.h"

// Slots without a member of their own, which show what the object has anyway. An alias has the same name as
// its original, a slot of the same type that may be declared before or after the alias.

ASlot& salias(const char* name);       // the original's editor again, as on another page of a deck
ASlot& scolumnAlias(const char* name); // the original's column, here; give the original noColumn

ATextSlot& sobjectType(const char* name); // shows the name of the object's type, as an interface's kind
