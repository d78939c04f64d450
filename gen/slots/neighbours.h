#pragma once

#include "gen/type/slot.h"

// What a slot that stands among others, or holds them, needs of these.

// Of the master's type. A name that it lacks is a wrong declaration; the log tells who has asked.
Slot& slotNamed(SlotMaster* master, const char* name, const char* asker);
SlotCondition& conditionNamed(SlotMaster* master, const char* name, const char* asker);

// Whether the slot's view of the record is read-only in such a form, as its condition may decide.
bool isLocked(const Slot* slot, const void* record, bool readOnlyForm);
