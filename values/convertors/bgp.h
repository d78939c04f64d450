#pragma once

#include "base/iconvertor.h"
#include "base/ienum.h"

// The numbers of BGP: autonomous systems, "65001" or "1.10", and communities, "65000:100" or the name of a
// well-known one. A community is a NumberPair: the AS part or the named value, then the number.

IConvertor* asConvertor();
IConvertor* communityConvertor(IEnum* names); // may be null

bool string2as(std::string_view text, unsigned* number); // writes only when the whole text is right
