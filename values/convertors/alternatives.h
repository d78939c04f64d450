#pragma once

#include "api/message/member.h"
#include "base/iconvertor.h"
#include "base/reference.h"

// A value that may take one of several forms, each in its own part of the record: "an address or a name". A
// typed text goes to the first form that accepts it. The order between forms is that of their texts, so sort
// with something that bears orders that run in a circle (base/sort.h).

// The form that is set is the one in use; reading a text clears the others.
IConvertor* altConvertor(const vector<member>& parts, const vector<Reference<IConvertor>>& convertors);

// A number in the record says which form is in use.
IConvertor* altConvertor(const member& selector, const vector<member>& parts,
                         const vector<Reference<IConvertor>>& convertors,
                         const vector<unsigned>& selectorValues);
