#pragma once

#include "gen/type/slot.h"

// Lets the slot of a password or a secret keep the rule in api/object/passwords.h: each record of its type
// gets a member for what the rule has to remember, and the slot a binder that follows it. The slot has its
// own member by then. Answers the new member's slot; null where the password isn't a field of a type's own.
Slot* addPasswordState(Slot& password, SlotMaster* master);

// What the password's view sets when it stores an edit. Null without a state.
bool* editMarkIn(const Slot* stateOrNull, void* record);
