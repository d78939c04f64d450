#pragma once

#include "api/container/iobjectmap.h"

// Walks the ids that the map had when the iterator was made, and skips objects that have gone since.
IObjectIterator* createSnapshotIterator(IGenericMap* map);
IObjectIterator* createSnapshotIterator(IGenericMap* map, const vector<unsigned>& ids); // in their order
