#pragma once

#include "gen/type/slot.h"

// The arguments of commands and actions keep what was last typed, but a password must not come back. With
// this among them, the slot of that name and the value within it start over in each new form.
Slot& sforget(const char* slotName);
