#pragma once

#include "gen/type/slot.h"

// The fields that most objects of the router have, under fixed numbers. None of them is a row of the form or
// a column. Each carries a StandardAttribute, through which windows enable, comment and mark the object. The
// four booleans (senable, sdynamic, sinvalid, spreset) also give the table a filter each.

Slot& senable();
Slot& scomment();

// The router alone sets these.
Slot& sdynamic(); // a dynamic object opens read-only
Slot& sinvalid();
Slot& spreset(); // the object is one of the router's defaults
Slot& sabout();  // red lines at the bottom of the object's window
