#pragma once

#include "base/ienum.h"

class IGenericMap;

// A change of a map's objects: getValue is the object's id, or noID when all objects may have changed. In an
// event of the type Failed it is the router's error code; only the failure listeners get such events.
class IMapEvent : public IEnumEvent {
public:
    virtual IGenericMap* getSource() const = 0; // the live map; null for owners that are no maps
};

IMapEvent* createMapEvent(IGenericMap* source, unsigned type, unsigned value, bool more);
