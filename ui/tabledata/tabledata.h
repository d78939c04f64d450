#pragma once

#include "api/container/irowsource.h"

// Rows for a table that come from no router: a plain list, in the order of adding. An object's index in the
// list becomes its id, so an object may be added only once, and to only one list.
class ITableData : public IRowSource {
public:
    virtual void add(IObject* object) = 0;
    virtual void clear() = 0;
};

ITableData* createTableData();
