/*
 * Stores paths as rows closed by endOfPath, and looks up live maps by them.
 */
#include "gen/holders/path.h"

#include "api/container/iobjectmap.h"
#include "gen/declaration.h"

unsigned* path(unsigned first, unsigned second, unsigned third) {
    return declareRows({first, second, third}, endOfPath);
}

// Without the `::`, the member itself would hide the global function.
IObjectMap* ObjectMapRef::getObjectMap() const { return ::getObjectMap(path); }
