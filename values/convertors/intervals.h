#pragma once

#include "base/iconvertor.h"

// Durations: "1d 02:03:04.50", or typed as a plain number of seconds. A value is stored in units of 1/divisor
// second; the divisor is 1, 100 or 1000.

IConvertor* intervalConvertor(unsigned min, unsigned max, unsigned divisor); // limits in stored units

string interval2string(unsigned value, unsigned divisor);
// Writes `value` only when the whole text is valid.
bool string2interval(std::string_view text, unsigned* value, unsigned divisor);
