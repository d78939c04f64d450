#pragma once

#include "base/string.h"

// The kinds of boards that routers are built on. Menus ask for a family or for one board's name, and the demo
// router is one of them.

// The family of a board, from what the router says of itself: "x86" for all that are not known here.
string familyOfBoard(const string& board, const string& boardName);

// The name of a board's extension card as menus know it; empty for none.
string nameOfDaughter(const string& reported);
