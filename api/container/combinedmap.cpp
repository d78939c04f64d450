#include "api/container/derivedmaps.h"
#include "api/container/mapview.h"
#include "api/object/iobject.h"

namespace {

// The first map is MapView's `source`, and answers questions about the map as a whole. A call about one
// object goes to the map that owns the object.
class CombinedMap : public MapView {
public:
    CombinedMap(IGenericMap* first, IGenericMap* second)
        : MapView(first), second(second), secondRows(getRows(second)) {}

    void* cast(unsigned id) override {
        return id == IRowSource::castId ? static_cast<IRowSource*>(this) : nullptr;
    }

    void addListener(IObject* object, EventListener* listener) override {
        if (object) {
            ownerOf(object)->addListener(object, listener);
            return;
        }
        source->addListener(nullptr, listener);
        second->addListener(nullptr, listener);
    }
    void removeListener(IObject* object, EventListener* listener) override {
        if (object) {
            ownerOf(object)->removeListener(object, listener);
            return;
        }
        source->removeListener(nullptr, listener);
        second->removeListener(nullptr, listener);
    }
    void save(IObject* object, EventListener* done) override { ownerOf(object)->save(object, done); }
    void refresh(IObject* object, unsigned details) override { ownerOf(object)->refresh(object, details); }
    void changed(IObject* object) override { ownerOf(object)->changed(object); }
    void watch(IObject* object) override { ownerOf(object)->watch(object); }
    void unwatch(IObject* object) override { ownerOf(object)->unwatch(object); }
    void saveObject(IObject* object, EventListener* done) override {
        ownerOf(object)->saveObject(object, done);
    }
    void remove(IObject* object, EventListener* done) override { ownerOf(object)->remove(object, done); }
    void move(IObject* object, unsigned nextID, EventListener* done) override {
        ownerOf(object)->move(object, nextID, done);
    }

    void collectIDs(vector<unsigned>& ids) override {
        source->collectIDs(ids);
        second->collectIDs(ids);
    }
    IObject* find(unsigned id) override {
        IObject* object = source->find(id);
        return object ? object : second->find(id);
    }
    IObject* obtain(unsigned id) override {
        IObject* object = source->find(id);
        return object ? object : second->obtain(id);
    }
    void reload() override {
        source->reload();
        second->reload();
    }
    void refreshAll(unsigned details) override {
        source->refreshAll(details);
        second->refreshAll(details);
    }
    unsigned getRowCount() override { return rows->getRowCount() + secondRows->getRowCount(); }
    void setFilters(const vector<IBase*>&) override {}

private:
    static IGenericMap* ownerOf(IObject* object) {
        return static_cast<IGenericMap*>(object->getOwner()->cast(IGenericMap::castId));
    }

    const Reference<IGenericMap> second;
    const Reference<IRowSource> secondRows;
};

} // namespace

IGenericMap* createCombinedMap(IGenericMap* first, IGenericMap* second) {
    return new CombinedMap(first, second);
}
