#pragma once

#include "base/iconvertor.h"

// Durations: "1d 02:03:04.50", or typed as a plain number of seconds. A value counts parts of a second; the
// divisor says how many make one (1, 100 or 1000).

IConvertor* intervalConvertor(unsigned min, unsigned max, unsigned divisor); // limits in stored parts

string interval2string(unsigned value, unsigned divisor);
// Writes only when the whole text is right.
bool string2interval(std::string_view text, unsigned* value, unsigned divisor);
