#pragma once

#include "gen/type/slot.h"

// The arguments of commands and actions keep what was last typed, but a password must not come back. Put this
// among the arguments: the slot of that name and its children are then reset each time a form opens.
Slot& sforget(const char* slotName);
