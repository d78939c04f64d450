#pragma once

#include "base/iconvertor.h"
#include "base/ienum.h"

// Values that people know by name. Any list of names may be null, which is an empty one.

// One of the listed values; anything else shows as "unknown". Sorted by name, or by number.
IConvertor* enumConvertor(IEnum* names, unsigned defaultValue, bool byNumber);

// A listed value by its name, any other through the inner convertor: "disabled" or "00:00:30".
IConvertor* namedValueConvertor(IEnum* names, IConvertor* inner);

// A number with its name behind it: "1500 (jumbo)". Cast to IEnum it lists the numbers in this form.
IConvertor* namedNumberConvertor(IEnum* names, IConvertor* inner);

// The names of the members of a set, for a NumberPair of bits: what is in the set, and what is left out on
// purpose. Nobody types it.
IConvertor* setConvertor(IEnum* names);
