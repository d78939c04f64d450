#include "api/container/derivedmaps.h"
#include "api/container/ifilterpredicate.h"
#include "api/container/mapview.h"
#include "api/object/iobject.h"
#include "base/ienum.h"
#include "base/listeners.h"
#include "base/predicate.h"

namespace {

// The source also asks its filters about objects that the view doesn't show, and that may lack the field.
class OwnFilter : public IRouterPredicate {
public:
    OwnFilter(Predicate* isShown, IRouterPredicate* filter) : isShown(isShown), filter(filter) {}

    nv::message message() override { return filter->message(); }
    bool test(const void* record) override { return isShown->test(record) && filter->test(record); }

private:
    Predicate* const isShown; // outlives the source
    const Reference<IRouterPredicate> filter;
};

class FilteredMap : public MapView {
public:
    FilteredMap(IGenericMap* source, Predicate* predicate, IObjectFactory* factory, bool editable)
        : MapView(source), predicate(predicate), factory(factory), editable(editable) {}
    ~FilteredMap() override {
        if (!listeners.empty()) rows->removeRowListener(sourceListener);
    }

    void* cast(unsigned id) override {
        return id == IRowSource::castId ? static_cast<IRowSource*>(this) : source->cast(id);
    }

    void addListener(IObject* object, EventListener* listener) override;
    void removeListener(IObject* object, EventListener* listener) override;

    bool canAdd() override { return editable && source->canAdd(); }
    bool canRemove() override { return editable && source->canRemove(); }
    IObjectFactory* getFactory() override { return factory; }
    IPacker* getPacker() override { return factory ? factory->getPacker() : nullptr; }
    IObject* create(const nv::message& message, unsigned id) override;
    void collectIDs(vector<unsigned>& ids) override;
    IObject* find(unsigned id) override { return ifPassing(source->find(id)); }
    IObject* obtain(unsigned id) override { return ifPassing(source->obtain(id)); }
    void setFilters(const vector<IBase*>& filters) override;

private:
    IObject* ifPassing(IObject* object) { return object && predicate->test(object) ? object : nullptr; }
    void onChanged(IEnumEvent* event);

    Predicate* predicate; // outlives the source
    const Reference<IObjectFactory> factory;
    const bool editable;
    Listeners listeners; // of the whole view; the view listens to the source only while it has listeners
    const Reference<EventListener> sourceListener = bindMember(this, &FilteredMap::onChanged);
};

} // namespace

void FilteredMap::addListener(IObject* object, EventListener* listener) {
    if (object) {
        source->addListener(object, listener);
        return;
    }
    const bool isFirst = listeners.empty();
    listeners.add(listener);
    if (isFirst) rows->addRowListener(sourceListener);
}

void FilteredMap::removeListener(IObject* object, EventListener* listener) {
    if (object) {
        source->removeListener(object, listener);
        return;
    }
    if (listeners.empty()) return;
    listeners.remove(listener);
    if (listeners.empty()) rows->removeRowListener(sourceListener);
}

void FilteredMap::onChanged(IEnumEvent* event) {
    const Reference<FilteredMap> self = this;
    const auto type = event->getType();
    const bool mustPass = type == IEnumEvent::Added || type == IEnumEvent::Changed;
    if (!mustPass || find(event->getValue())) listeners.tell(event);
}

IObject* FilteredMap::create(const nv::message& message, unsigned id) {
    IObject* object = factory ? factory->create(message) : nullptr;
    if (!object) return nullptr;
    object->setOwner(source);
    object->setID(id);
    return object;
}

void FilteredMap::collectIDs(vector<unsigned>& ids) {
    vector<unsigned> all;
    source->collectIDs(all);
    for (unsigned id : all)
        if (find(id)) ids.push_back(id);
}

void FilteredMap::setFilters(const vector<IBase*>& filters) {
    vector<Reference<IBase>> kept;
    vector<IBase*> own;
    for (IBase* filter : filters)
        if (auto* routers = static_cast<IRouterPredicate*>(filter->cast(IRouterPredicate::castId))) {
            own.push_back(new OwnFilter(predicate, routers));
            kept.push_back(own.back());
        }
    rows->setFilters(own);
}

IGenericMap* createFilteredMap(IGenericMap* source, Predicate* predicate, IObjectFactory* factory,
                               bool editable) {
    return new FilteredMap(source, predicate, factory, editable);
}
