#pragma once

#include "base/string.h"

class ColumnLayout;

// The user's changes to a table's columns, as the bytes of a setting: 4 bytes for each column that differs
// from its declaration or is a sort key. A column is identified by a hash of its name, so that a saved layout
// still works after the declaration gains or loses columns. Entries that match no column are ignored.
string saveLayout(const ColumnLayout& columns);
void restoreLayout(ColumnLayout& columns, const string& saved);
