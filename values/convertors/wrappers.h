#pragma once

#include "api/message/member.h"
#include "base/iconvertor.h"

// Convertors that wrap other convertors: for parts of a record, for values that may be absent, and to add
// words before or after a text. A member gives the offset of a part from the start of the value.

IConvertor* partConvertor(const member& part, IConvertor* inner); // applies `inner` to that part alone

// An optional value: its first byte says whether it is present, and the value itself lies at `part`.
IConvertor* memberConvertor(const member& part, IConvertor* inner);

// For texts that are only shown: a value that nobody may read at present, as IConvertor::getSecrecy or
// `atLeast` says, tells nothing of itself. Without any secrecy this is `inner` itself.
IConvertor* maskedConvertor(IConvertor* inner, Secrecy atLeast = Secrecy::None);

// Shows nothing for a value that is not set, and an empty text clears it.
IConvertor* blankConvertor(IConvertor* inner);

// Two parts in one text, joined by the separator when neither part's text is empty.
IConvertor* doubleFieldConvertor(const member& firstPart, IConvertor* first, const member& secondPart,
                                 IConvertor* second, const string& separator);

// These convertors read no text. They add a "!" before a negated 32-bit value (the byte after the value says
// whether it is negated), a label before the text, or a unit after it.
IConvertor* tristateConvertor(IConvertor* inner);
IConvertor* prefixConvertor(IConvertor* inner, const string& label);
IConvertor* prefixConvertor(const member& part, IConvertor* inner, const string& label, bool onlyWhenSet);
IConvertor* postfixConvertor(IConvertor* inner, const string& unit);
