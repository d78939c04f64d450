#include "api/container/functionfactory.h"
#include "api/container/handlerpath.h"
#include "api/container/icontainer.h"
#include "base/map.h"
#include "base/reference.h"

namespace {

class ContainerMap : public IContainer {
public:
    ContainerMap(ObjectMaker maker, const unsigned* path, bool editable, bool ordered)
        : factory(createFunctionFactory(maker)), path(path), editable(editable), ordered(ordered) {}

    void setRefreshFlags(unsigned details) override { defaultDetails = details; }
    void setRefresh(unsigned milliseconds, unsigned details) override {
        period = milliseconds;
        periodDetails = details;
    }
    void setRefetchAfterSave(bool refetch) override { refetchAfterSave = refetch; }
    void start() override {
        active = true;
        for (auto& [key, element] : maps) element->activate();
    }
    void stop() override {
        active = false;
        for (auto& [key, element] : maps) element->suspend();
    }
    IObjectMap* getMap(unsigned key) override {
        auto known = maps.find(key);
        return known != maps.end() ? known->value : maps[key] = createMap(key);
    }

private:
    Reference<IObjectMap> createMap(unsigned key);

    const Reference<IObjectFactory> factory;
    const HandlerPath path;
    const bool editable, ordered;
    map<unsigned, Reference<IObjectMap>> maps;
    unsigned defaultDetails = 0, period = 0, periodDetails = 0;
    bool refetchAfterSave = false;
    bool active = false;
};

} // namespace

Reference<IObjectMap> ContainerMap::createMap(unsigned key) {
    const Reference<IObjectMap> element = ordered ? createOrderedObjectMap(factory, path, editable, true)
                                                  : createObjectMap(factory, path, editable);
    element->setParent(noID, key);
    if (defaultDetails) element->setRefreshFlags(defaultDetails);
    if (period) element->setRefresh(period, periodDetails);
    element->setRefetchAfterSave(refetchAfterSave);
    if (active) element->activate();
    return element;
}

IContainer* createContainerMap(ObjectMaker maker, const unsigned* path, bool editable) {
    return new ContainerMap(maker, path, editable, false);
}
IContainer* createOrderedContainerMap(ObjectMaker maker, const unsigned* path, bool editable) {
    return new ContainerMap(maker, path, editable, true);
}
