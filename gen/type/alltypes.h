#pragma once

#include "base/vector.h"

class CType;

// Every type that has been realized, also those that no service names: kinds of interfaces, the rows of a
// query, the steps of a wizard. For tests that must know all declarations without a list of their own.
const vector<CType*>& getAllTypes();
