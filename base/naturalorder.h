#pragma once

#include "base/sortprefix.h"
#include "base/string.h"

// The order in which people look for names: ether2 comes before ether10. Only the first number counts, and
// only where it stands at the same place in both; all else is compared byte by byte. Between names with and
// without numbers the order can run in a circle, so sort with something that bears it (sort.h).
bool less(const string& a, const string& b);
SortPrefix naturalPrefix(const string& text); // in that order
