#pragma once

#include "api/login/boards.h"
#include "gen/menu.h"
#include "menus/shared/addresses.h"

// What several of the system's menus declare alike.

inline Predicate* isX86() { return createBoardPredicate(boards::x86); }
inline Predicate* isNotX86() { return createNotPredicate(isX86()); }

// clang-format off
// The object's id, for the conditions that tell a new one: that has noID.
inline SNumber& objectID() { return snumber("id").id(0xfe0001_u32) | hidden | readOnly | range(noID, noID); }
// clang-format on
