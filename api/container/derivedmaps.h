#pragma once

#include "api/container/igenericmap.h"

class Predicate;

// Two maps as one: the first one's objects, then the second one's. It owns none of them.
IGenericMap* createCombinedMap(IGenericMap* first, IGenericMap* second);

// The objects of a map that pass. What is added through the view is made by its own factory (which may be
// null) and belongs to the map. The predicate outlives the view.
IGenericMap* createFilteredMap(IGenericMap* source, Predicate* predicate, IObjectFactory* factory,
                               bool editable);
