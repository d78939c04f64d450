#pragma once

#include "base/ienum.h"

// Lists of named values, made from tables or from other lists, and the functions that look values and names
// up in such lists. Tables are static data: only the pointer is kept.

struct MapEntry {
    unsigned value;
    const char* name; // null in the row that ends a table
};

// The names of the values 0, 1, ..., ended by a null. A value with an empty name is not offered.
IEnum* createEnum(const char** names);
IEnum* createEnum(const MapEntry* rows);
IEnum* unionEnum(IEnum* first, IEnum* second);
IEnum* extraValueEnum(IEnum* inner, unsigned value, const char* name); // the extra value comes first

// The following functions treat a null `names` as an empty list.
string enumValueName(IEnum* names, unsigned value); // "unknown" for a value without a name
bool string2enum(const string& text, IEnum* names, unsigned* value);
// Answers whether the value has a name; an empty name counts as none.
bool findName(IEnum* names, unsigned value, string* name);
bool hasValue(IEnum* names, unsigned value); // whether the list offers the value

// One event source that passes on the events of both, and keeps both alive. If one of them is null the result
// is the other, which may be null too.
IEventSource* joinEventSources(IEventSource* first, IEventSource* second);

// Makes a key from a name: cut to `length`, in lower case, with dashes for blanks. "Ether Port 12" gives
// "ether-port".
string name2key(const char* name, unsigned length = 10);
