#pragma once

#include "api/message/member.h"
#include "base/iconvertor.h"
#include "base/reference.h"

// A value that may take one of several forms, each in its own part of the record: "an address or a name". A
// typed text goes to the first form that accepts it. Two values of one form compare as that form does, and
// values of different forms compare by their texts. So a < b < c < a is possible: sort with sortRows
// (base/sort.h), which tolerates that.

// The first form whose value is set is in use; reading a text into one form clears the other forms.
IConvertor* altConvertor(const vector<member>& parts, const vector<Reference<IConvertor>>& convertors);

// A number in the record says which form is in use.
IConvertor* altConvertor(const member& selector, const vector<member>& parts,
                         const vector<Reference<IConvertor>>& convertors,
                         const vector<unsigned>& selectorValues);
