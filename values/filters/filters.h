#pragma once

#include "api/message/member.h"
#include "api/packer/field.h"
#include "base/iconvertor.h"
#include "base/reference.h"
#include "values/convertors/accessors.h"
#include "values/filters/ifilter.h"

// The filters of each kind of field. The member says where the field lies in a record; lists of names may be
// null.

// Filters that compare numbers. Each reads the same texts as the convertor for its kind of number.
IFilter* numberFilter(const member& m, unsigned base, IEnum* names);
IFilter* integerFilter(const member& m);
IFilter* bigNumberFilter(const member& m);
IFilter* fixedPointFilter(const member& m, unsigned divisor);
IFilter* intervalFilter(const member& m, unsigned divisor);
// The age of something that never happened passes only the operator "is not".
IFilter* ageFilter(const member& m, unsigned divisor = 1);
IFilter* countdownFilter(const member& m, unsigned divisor); // the same for the time that remains

// The field is a range, a NumberPair of bounds. The filters test whether the range contains the typed number,
// begins with it ("is"), or lies wholly below or above it.
IFilter* rangeFilter(const member& m);
IFilter* integerRangeFilter(const member& m);

// Filters on texts and names, which match a part of the text or all of it, and are case-sensitive.
IFilter* textFilter(const member& m, IEnum* names);
IFilter* objectTypeFilter(const member& m, IConvertor* shown, IEnum* names); // by what `shown` prints
IFilter* enumValueFilter(const member& m, IEnum* names);
IFilter* setFilter(const member& m, IEnum* names); // whether a named value is in a word of bits
IFilter* boolFilter(const member& m);
IFilter* invBoolFilter(const member& m);             // "yes": the field is false
IFilter* bitFilter(const member& m, unsigned value); // "yes": the field is this value

// Filters for addresses that lie in the typed range or network, or that begin with the typed part of a MAC
// address.
IFilter* ipAddressFilter(const member& m);
IFilter* networkFilter(const member& m); // the field is a NumberPair: first and last address
// The field is a NumberPair of address and mask. If `binder` isn't null, the condition is also sent to the
// router. Like a slot's binder, `binder` is called with the address of the value itself, not of the record
// around it.
IFilter* networkEnumFilter(const member& m, IField* binder);
IFilter* macAddressFilter(const member& m);

// Filters that wrap other filters.
IFilter* optFilter(const member& presence, IFilter* inner); // an absent value passes only negative operators
IFilter* notFilter(const member& m, IFilter* inner);        // ignores whether the value is negated
// For a field that holds a list. With "contains" one element must pass; with any other operator all must. An
// empty list passes only negative operators. `element` is given single elements, so its member must have the
// offset 0.
IFilter* multiFilter(const member& list, IAccessor* accessor, IFilter* element);
// Uses the first part that offers the operator and can read the text.
IFilter* unionFilter(const vector<Reference<IFilter>>& parts);
