#pragma once

#include "gen/type/slot.h"

// Slots that hold no value, and so have no member in a record and no column.

Slot& slabel(const char* text); // a fixed text in the place of an editor
Slot& sfile(const char* name);  // only a placeholder: nothing is shown, stored or sent
