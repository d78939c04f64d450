#include "api/container/mapview.h"

#include "base/check.h"

IRowSource* getRows(IGenericMap* map) {
    auto* rows = static_cast<IRowSource*>(map->cast(IRowSource::castId));
    check(rows);
    return rows;
}

MapView::MapView(IGenericMap* source) : source(source), rows(getRows(source)) {}
