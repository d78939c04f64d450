#pragma once

#include "api/container/iobjectmap.h"

// A live map for each key: the map's path is the container's path with the key appended. A map is made when
// it is first asked for, with the settings that the container has at that moment.
class IContainer : public virtual IBase {
public:
    virtual void setRefreshFlags(unsigned details) = 0;
    virtual void setRefresh(unsigned milliseconds, unsigned details) = 0;
    virtual void setRefetchAfterSave(bool refetch) = 0;
    virtual void start() = 0;
    virtual void stop() = 0;
    virtual IObjectMap* getMap(unsigned key) = 0;
};

IContainer* createContainerMap(ObjectMaker maker, const unsigned* path, bool editable);
IContainer* createOrderedContainerMap(ObjectMaker maker, const unsigned* path, bool editable);
