#pragma once

#include "gen/type/slot.h"

// Helpers for a slot that refers to other slots of its type, or holds other slots.

// These look a name up in the master. An unknown name is a wrong declaration, which is logged with `asker`.
Slot& slotNamed(SlotMaster* master, const char* name, const char* asker);
SlotCondition& conditionNamed(SlotMaster* master, const char* name, const char* asker);

// Whether the slot's view of the record is read-only: the whole form is, or the slot's condition locks it.
bool isLocked(const Slot* slot, const void* record, bool readOnlyForm);
