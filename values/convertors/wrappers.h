#pragma once

#include "api/message/member.h"
#include "base/iconvertor.h"

// Convertors around others: for parts of a record, for values that may be absent, and with words before or
// behind. Members say where a part lies from the start of the value.

IConvertor* partConvertor(const member& part, IConvertor* inner); // the one part stands for the whole

// An optional value: a byte that says whether there is one, and the value itself at the member.
IConvertor* memberConvertor(const member& part, IConvertor* inner);

// Shows nothing for a value that is not set, and an empty text clears it.
IConvertor* blankConvertor(IConvertor* inner);

// Two parts in one text, joined by a separator when both have one.
IConvertor* doubleFieldConvertor(const member& firstPart, IConvertor* first, const member& secondPart,
                                 IConvertor* second, const string& separator);

// These only show: a "!" before a negated value of 32 bits (the byte behind it says so), a label, a unit.
IConvertor* tristateConvertor(IConvertor* inner);
IConvertor* prefixConvertor(IConvertor* inner, const string& label);
IConvertor* prefixConvertor(const member& part, IConvertor* inner, const string& label, bool onlyWhenSet);
IConvertor* postfixConvertor(IConvertor* inner, const string& unit);
