#pragma once

#include "base/string.h"

class ColumnLayout;

// What the user has made of a table's columns, as the bytes of a setting: 4 for each column that differs from
// its declaration or is a sort key. Columns are known by a hash of their name, so that a layout outlives
// declarations that gain or lose some. Whatever doesn't fit the columns is ignored.
string saveLayout(const ColumnLayout& columns);
void restoreLayout(ColumnLayout& columns, const string& saved);
