#pragma once

#include "gen/slots/range.h"

// A community of BGP, as the element of a list of ranges: "65000:100", or the name of a well-known one.
SNumberRange& scommunity(const char* name = nullptr);
