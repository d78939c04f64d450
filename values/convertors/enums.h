#pragma once

#include "base/ienum.h"

// Lists of named values made from tables and from each other, and the look-ups that every user of names
// shares. Tables are static data: only the pointer is kept.

struct MapEntry {
    unsigned value;
    const char* name; // null in the row that ends a table
};

IEnum* createEnum(const char** names); // values 0, 1, ... up to a null; an empty name reserves its number
IEnum* createEnum(const MapEntry* rows);
IEnum* unionEnum(IEnum* first, IEnum* second);
IEnum* extraValueEnum(IEnum* inner, unsigned value, const char* name); // the extra value comes first

// These take a null list for an empty one.
string enumValueName(IEnum* names, unsigned value); // "unknown" for a value without a name
bool string2enum(const string& text, IEnum* names, unsigned* value);
// False also for an empty name, which nobody can see.
bool findName(IEnum* names, unsigned value, string* name);
bool hasValue(IEnum* names, unsigned value); // whether the list offers it

// Both sources as one; null when neither side has any. The holder of the result keeps both alive.
IEventSource* joinEventSources(IEventSource* first, IEventSource* second);

// "Ether Port 12" gives "ether-port": the same name always the same key.
string name2key(const char* name, unsigned length = 10);
