#pragma once

#include "gen/slots/single/range.h"

// A BGP community: "65000:100", or the name of a well-known community. For the element of a
// smultiNumberRange.
SNumberRange& scommunity(const char* name = nullptr);
