#pragma once

#include "base/iconvertor.h"
#include "base/ienum.h"

// Lists of numbers in one text, "1,2,3", and lists of ranges, "1-5,7", in which names may stand for single
// values. A list of numbers is a vector<unsigned>; a list of ranges holds the lower and the upper bound of
// each range in turn.

IConvertor* numberListConvertor(unsigned base, unsigned min, unsigned max);
// A list that holds only the range fullFrom-fullTo counts as not set; pass two equal numbers if no range is
// to count so. `names` may be null.
IConvertor* rangeListConvertor(unsigned base, unsigned min, unsigned max, unsigned fullFrom, unsigned fullTo,
                               IEnum* names);

// Lists with limits on the number of elements; a maxCount of 0xFFFFFFFF means no upper limit.
IConvertor* countedListConvertor(unsigned minCount, unsigned maxCount, unsigned base, unsigned min,
                                 unsigned max);
IConvertor* countedIntegerListConvertor(unsigned minCount, unsigned maxCount, unsigned base, int min,
                                        int max);

// These functions answer whether the whole text is valid. If it isn't, `list` holds the numbers that were
// read before the error.
bool string2numberList(std::string_view text, vector<unsigned>* list, unsigned base);
bool string2rangeList(std::string_view text, vector<unsigned>* list, unsigned base, IEnum* names);
