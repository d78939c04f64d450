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
    // An object stays in its own map: when it is dropped among the other map's rows, it goes to the end that
    // is nearest to them.
    void move(IObject* object, unsigned nextID, EventListener* done) override {
        const bool isOfFirst = isInFirst(object);
        if (nextID != noID && !(isOfFirst ? source : second)->find(nextID))
            nextID = isOfFirst ? noID : getFirstOfSecond();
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
    // Objects of the second map have no place of their own (getLevel), so a table keeps them in the order of
    // `iterate`, behind those of the first.
    IObjectIterator* iterate() override {
        vector<unsigned> ids = idsInOrder(rows);
        for (unsigned id : idsInOrder(secondRows)) ids.push_back(id);
        return createSnapshotIterator(this, ids);
    }
    int getLevel(IObject* object) override { return isInFirst(object) ? rows->getLevel(object) : -1; }
    unsigned getNextID(IObject* object) override {
        if (!isInFirst(object)) return secondRows->getNextID(object);
        const unsigned next = rows->getNextID(object);
        return next == noID ? getFirstOfSecond() : next;
    }
    unsigned getRowCount() override { return rows->getRowCount() + secondRows->getRowCount(); }
    void setFilters(const vector<IBase*>&) override {}

private:
    static IGenericMap* ownerOf(IObject* object) {
        return static_cast<IGenericMap*>(object->getOwner()->cast(IGenericMap::castId));
    }
    bool isInFirst(IObject* object) { return source->find(object->getID()) == object; }
    unsigned getFirstOfSecond() {
        const vector<unsigned> ids = idsInOrder(secondRows);
        return ids.empty() ? noID : ids[0];
    }
    static vector<unsigned> idsInOrder(IRowSource* part);

    const Reference<IGenericMap> second;
    const Reference<IRowSource> secondRows;
};

// A view of an ordered map doesn't iterate in the map's order, but knows each object's place.
vector<unsigned> CombinedMap::idsInOrder(IRowSource* part) {
    vector<std::pair<unsigned, unsigned>> places;
    const Reference<IObjectIterator> objects = part->iterate();
    while (IObject* object = objects->next())
        places.push_back({unsigned(part->getLevel(object)), part->getID(object)});
    std::ranges::stable_sort(places, {}, &std::pair<unsigned, unsigned>::first);
    vector<unsigned> ids;
    for (const auto& [level, id] : places) ids.push_back(id);
    return ids;
}

} // namespace

IGenericMap* createCombinedMap(IGenericMap* first, IGenericMap* second) {
    return new CombinedMap(first, second);
}
