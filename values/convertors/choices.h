#pragma once

#include "base/iconvertor.h"
#include "base/ienum.h"

// Values that people know by name. Any list of names may be null, which counts as an empty list.

// One of the listed values; anything else shows as "unknown". Sorted by name, or by number.
IConvertor* enumConvertor(IEnum* names, unsigned defaultValue, bool byNumber);

// Shows a listed value by its name, and any other value through the inner convertor: "disabled" or
// "00:00:30".
IConvertor* namedValueConvertor(IEnum* names, IConvertor* inner);

// A number with its name behind it: "1500 (jumbo)". Casting the convertor to IEnum gives a list of the named
// numbers, written in this form.
IConvertor* namedNumberConvertor(IEnum* names, IConvertor* inner);

// Shows the names of a set's members, and reads no text. The value is a NumberPair of bits: `first` has the
// members, `second` has what is left out on purpose.
IConvertor* setConvertor(IEnum* names);
