#pragma once

#include "base/iconvertor.h"
#include "base/ienum.h"

// Lists of numbers in one text, "1,2,3", and lists of ranges, "1-5,7", in which names may stand for single
// values. A list of numbers is a vector<unsigned>; a list of ranges holds the two bounds of each in turn.

IConvertor* numberListConvertor(unsigned base, unsigned min, unsigned max);
// A list of nothing but the full range counts as not set; equal full bounds: there is none. `names` may be
// null.
IConvertor* rangeListConvertor(unsigned base, unsigned min, unsigned max, unsigned fullFrom, unsigned fullTo,
                               IEnum* names);

// With limits on the number of elements; a largest count of 0xFFFFFFFF is none.
IConvertor* countedListConvertor(unsigned minCount, unsigned maxCount, unsigned base, unsigned min,
                                 unsigned max);
IConvertor* countedIntegerListConvertor(unsigned minCount, unsigned maxCount, unsigned base, int min,
                                        int max);

// These answer whether the whole text is right; the list then holds what it says, else what was read so far.
bool string2numberList(std::string_view text, vector<unsigned>* list, unsigned base);
bool string2rangeList(std::string_view text, vector<unsigned>* list, unsigned base, IEnum* names);
