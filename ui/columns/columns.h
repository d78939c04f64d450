#pragma once

#include "api/message/member.h"
#include "ui/columns/icolumn.h"

class IConvertor;

// The columns that declarations choose from. Each is returned with a reference count of 0, copies the
// `member` that it is given, and holds the convertor and the columns that it is given.

// A member as its convertor writes it
IColumn* createValueColumn(const member& value, IConvertor* convertor, bool leftAligned);
// Empty where the value is not set.
IColumn* createOptionalValueColumn(const member& value, IConvertor* convertor, bool leftAligned);
IColumn* createSecretColumn(const member& value, IConvertor* convertor); // masked while passwords are hidden

// Columns made from the texts of other columns. An empty text gets neither separator nor suffix.
IColumn* createJoinedColumn(IColumn* first, IColumn* second, const string& separator);
IColumn* createSuffixColumn(IColumn* inner, const string& suffix);

// Columns that show `inner` only in the rows where a bool is true, a number has the given value, or the
// predicate holds. For other conditions, derive from GuardColumn (guardcolumn.h).
IColumn* createGuardedColumn(const member& flag, IColumn* inner);
IColumn* createMatchColumn(const member& field, unsigned value, IColumn* inner);
IColumn* createPredicateColumn(bool (*predicate)(void* row), IColumn* inner);

// An int as a number (divided by `scale`) and a bar. The bar is full when the int plus `bias` reaches
// `maximum`.
IColumn* createBarColumn(const member& field, int scale, int bias, unsigned maximum);

// A vector<unsigned> as small bars, the newest at the right. A bar has the colour of the first threshold that
// lies above its sample plus `bias`, or else the last colour. `count` is the length of both arrays, and may
// be 0.
IColumn* createGraphColumn(const member& history, int bias, int maximum, const int* thresholds,
                           const Color* colors, unsigned count);
