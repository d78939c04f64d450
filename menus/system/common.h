#pragma once

#include "api/login/boards.h"
#include "gen/menu.h"

// What several of the system's menus declare alike.

inline Predicate* isX86() { return createBoardPredicate(boards::x86); }
inline Predicate* isNotX86() { return createNotPredicate(isX86()); }

// clang-format off
// An address of either family, which travels in the field of its own.
inline SUnion& eitherAddress(const char* name, nv::be32_id v4, nv::addr6_id v6) {
    return sunion(name) | keepsChoice | with({sipAddress().id(v4), sip6Address().id(v6)});
}

// One that must be given, and may be typed as a host's name.
inline SUnion& serverAddress(const char* name, nv::be32_id v4, nv::addr6_id v6) {
    return sunion(name) | keepsChoice | hostNames | with({sipAddress().id(v4) | nonZero, sip6Address().id(v6) | nonZero});
}

// The object's id, for the conditions that tell a new one: that has noID.
inline SNumber& objectID() { return snumber("id").id(0xfe0001_u32) | hidden | readOnly | range(noID, noID); }
// clang-format on
