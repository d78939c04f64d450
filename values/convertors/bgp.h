#pragma once

#include "base/iconvertor.h"
#include "base/ienum.h"

// The numbers of BGP: autonomous systems, "65001" or "1.10", and communities, "65000:100" or the name of a
// well-known community. A community is a NumberPair: `first` is the AS part or the value of a name, and
// `second` is the number after the colon.

IConvertor* asConvertor();
IConvertor* communityConvertor(IEnum* names); // `names` may be null

bool string2as(std::string_view text, unsigned* number); // writes only when the whole text is valid
