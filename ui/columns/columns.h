#pragma once

#include "api/message/member.h"
#include "ui/columns/icolumn.h"

class IConvertor;

// The columns that declarations choose from. Each comes with a count of 0, copies its member, and holds the
// convertor and the columns that it is given.

// A member as its convertor writes it
IColumn* createValueColumn(const member& value, IConvertor* convertor, bool leftAligned);
// Empty where the value is not set.
IColumn* createOptionalValueColumn(const member& value, IConvertor* convertor, bool leftAligned);
IColumn* createSecretColumn(const member& value, IConvertor* convertor); // masked while passwords are hidden

// The texts of other columns. An empty text brings neither separator nor suffix.
IColumn* createJoinedColumn(IColumn* first, IColumn* second, const string& separator);
IColumn* createSuffixColumn(IColumn* inner, const string& suffix);

// Another column, only in the rows where a bool is true, a number has that value, or the function agrees.
// guardcolumn.h is for other conditions.
IColumn* createGuardedColumn(const member& flag, IColumn* inner);
IColumn* createMatchColumn(const member& field, unsigned value, IColumn* inner);
IColumn* createPredicateColumn(bool (*predicate)(void* row), IColumn* inner);

// An int, written divided by the scale, beside a bar that is full when the int plus the bias is the maximum.
IColumn* createBarColumn(const member& field, int scale, int bias, unsigned maximum);

// A vector<unsigned> as small bars, the newest at the right. Each has the colour of the first threshold that
// its sample plus the bias is below, or else the last colour. There are `count` of both, perhaps none.
IColumn* createGraphColumn(const member& history, int bias, int maximum, const int* thresholds,
                           const Color* colors, unsigned count);
