#pragma once

#include "api/container/igenericmap.h"

class Predicate;

// Two maps as one: the first map's objects, then the second map's. The objects keep their own maps as owners.
IGenericMap* createCombinedMap(IGenericMap* first, IGenericMap* second);

// A view of the objects of `source` that pass the predicate. An object that is added through the view is made
// by `factory` (which may be null) and belongs to `source`. The predicate must outlive `source`.
IGenericMap* createFilteredMap(IGenericMap* source, Predicate* predicate, IObjectFactory* factory,
                               bool editable);
