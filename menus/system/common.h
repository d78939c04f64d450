#pragma once

#include "api/login/boards.h"
#include "gen/menu.h"
#include "menus/shared/addresses.h"

// What several of the system's menus declare alike.

inline Predicate* isX86() { return createBoardPredicate(boards::x86); }
inline Predicate* isNotX86() { return createNotPredicate(isX86()); }

// clang-format off
// The object's id as a hidden slot, so that conditions can recognize a new object: its id is noID.
inline SNumber& objectID() { return snumber("id").id(0xfe0001_u32) | hidden | readOnly | range(noID, noID); }
// clang-format on
