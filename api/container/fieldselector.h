#pragma once

#include "api/container/iobjectmap.h"

// Narrows a map to the objects that carry the parent's id in a number field.
IMapSelector* createFieldSelector(unsigned field, unsigned parentID);
