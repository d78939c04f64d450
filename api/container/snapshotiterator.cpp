#include "api/container/snapshotiterator.h"

#include "base/reference.h"

namespace {

class SnapshotIterator : public IObjectIterator {
public:
    SnapshotIterator(IGenericMap* map, const vector<unsigned>& ids) : map(map), ids(ids) {}

    IObject* next() override {
        while (position < ids.size())
            if (IObject* object = map->find(ids[position++])) return object;
        return nullptr;
    }
    void reset() override { position = 0; }

private:
    Reference<IGenericMap> map;
    vector<unsigned> ids;
    unsigned position = 0;
};

} // namespace

IObjectIterator* createSnapshotIterator(IGenericMap* map) {
    vector<unsigned> ids;
    map->collectIDs(ids);
    return createSnapshotIterator(map, ids);
}

IObjectIterator* createSnapshotIterator(IGenericMap* map, const vector<unsigned>& ids) {
    return new SnapshotIterator(map, ids);
}
