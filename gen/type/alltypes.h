#pragma once

#include "base/vector.h"

class CType;

// Every type that has been realized, including the types that no service lists: kinds of interfaces, the rows
// of a query, the steps of a wizard. For tests that go through all declarations.
const vector<CType*>& getAllTypes();
