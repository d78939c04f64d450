#pragma once

#include "api/container/irowsource.h"

// Rows for a table that come from no router: a plain list, in the order of adding. An object's place in it
// becomes the object's id, so an object belongs into one list, once.
class ITableData : public IRowSource {
public:
    virtual void add(IObject* object) = 0;
    virtual void clear() = 0;
};

ITableData* createTableData();
