#pragma once

#include "base/iconvertor.h"
#include "base/numberpair.h"

// A range of numbers, "100-200" or "-5..-1"; a single number is the range from itself to itself. The range
// from the minimum to the maximum counts as not set.

// A `max` of 0 means no upper limit; "10-0" is then valid, and stands for all numbers from 10 on.
IConvertor* rangeConvertor(unsigned base, unsigned min, unsigned max);
IConvertor* integerRangeConvertor(int min, int max);

// These functions write the bounds only when the whole text is valid. They don't check that from <= to.
bool string2range(std::string_view text, unsigned* from, unsigned* to, unsigned base);
bool string2intRange(std::string_view text, int* from, int* to);
