#pragma once

#include "base/ienum.h"

class IGenericMap;

// A change of a map's objects: the value is the object's id, or noID when all may have changed. Failed brings
// the router's error code instead, and reaches the failure listeners only.
class IMapEvent : public IEnumEvent {
public:
    virtual IGenericMap* getSource() const = 0; // the live map; null for owners that are no maps
};

IMapEvent* createMapEvent(IGenericMap* source, unsigned type, unsigned value, bool more);
