#pragma once

#include "gen/type/slot.h"

// Makes the slot of a password or a secret follow the rule in api/object/passwords.h: each record of the type
// gets a member for what the rule has to remember, and the slot gets a binder that applies the rule. Call
// this after the slot has got its own member. Returns the new member's slot, or null if the password has no
// field of its own. `Text` is the member's type: string, or vector<string> for a list of passwords.
template<class Text> Slot* addPasswordState(Slot& password, SlotMaster* master);

// The same for a number that goes on by itself, as the router's clock does: what the router has told of it is
// never sent back.
Slot* addRunningState(Slot& number, SlotMaster* master);

// Whether the router has told the password. True if the state slot is null.
bool isTold(const Slot* stateOrNull, const void* record);
// The flag in the record that the password's view sets when it stores an edit. Null if the state slot is
// null.
bool* editMarkIn(const Slot* stateOrNull, void* record);
