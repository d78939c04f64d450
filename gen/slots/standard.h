#pragma once

#include "gen/type/slot.h"

// The fields that most objects of the router have, under fixed numbers. None of them is a row of the form or
// a column: they give the object its StandardAttribute, through which windows enable, comment and mark it,
// and the four switches among them give its table a filter.

Slot& senable();
Slot& scomment();

// The router alone sets these.
Slot& sdynamic(); // such an object opens read-only
Slot& sinvalid();
Slot& spreset();
Slot& sabout(); // red lines at the bottom of the object's window
