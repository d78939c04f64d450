#pragma once

#include "api/message/member.h"
#include "api/packer/field.h"
#include "base/iconvertor.h"
#include "base/reference.h"
#include "values/convertors/accessors.h"
#include "values/filters/ifilter.h"

// The filters of each kind of field. The member says where the field lies in a record; lists of names may be
// null.

// Numbers, compared in size. They read what the convertors of the same kinds read.
IFilter* numberFilter(const member& m, unsigned base, IEnum* names);
IFilter* integerFilter(const member& m);
IFilter* bigNumberFilter(const member& m);
IFilter* fixedPointFilter(const member& m, unsigned divisor);
IFilter* intervalFilter(const member& m, unsigned divisor);
IFilter* ageFilter(const member& m, unsigned divisor = 1); // never happened: it only "is not" of any age

// A NumberPair of bounds contains a number, or lies below or above it as a whole.
IFilter* rangeFilter(const member& m);
IFilter* integerRangeFilter(const member& m);

// Texts and names, by parts or whole; capitals count.
IFilter* textFilter(const member& m, IEnum* names);
IFilter* objectTypeFilter(const member& m, IConvertor* shown, IEnum* names); // by what `shown` prints
IFilter* enumValueFilter(const member& m, IEnum* names);
IFilter* setFilter(const member& m, IEnum* names); // whether a named value is in a word of bits
IFilter* boolFilter(const member& m);
IFilter* invBoolFilter(const member& m);             // "yes": the field is false
IFilter* bitFilter(const member& m, unsigned value); // "yes": the field is this value

// Addresses that lie in a range, a network, or behind the beginning of a MAC address.
IFilter* ipAddressFilter(const member& m);
IFilter* networkFilter(const member& m); // a NumberPair of the first and the last address
// A NumberPair of address and mask. With the field's binder the router gets the condition too. Like a slot's,
// that binder is given the network itself, not the record around it.
IFilter* networkEnumFilter(const member& m, IField* binder);
IFilter* macAddressFilter(const member& m);

// Filters around others.
IFilter* optFilter(const member& presence, IFilter* inner); // an absent value passes the negative operators
IFilter* notFilter(const member& m, IFilter* inner);        // the value alone counts, negated or not
// "contains" wants one element that passes, all other operators want all of them to pass. The element
// filter's member lies at offset 0.
IFilter* multiFilter(const member& list, IAccessor* accessor, IFilter* element);
IFilter* unionFilter(const vector<Reference<IFilter>>& parts); // the first part that can read the text
