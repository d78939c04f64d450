#pragma once

#include "base/sortprefix.h"
#include "base/string.h"

// The order in which people look for names: ether2 comes before ether10. Only the first number counts, and
// only where it stands at the same place in both names; all else is compared byte by byte. Between names with
// and without numbers the order is not always transitive (a < b < c < a can occur), so sort with sortRows
// (sort.h), which tolerates that.
bool less(const string& a, const string& b);
SortPrefix naturalPrefix(const string& text); // a sort prefix that agrees with `less`
