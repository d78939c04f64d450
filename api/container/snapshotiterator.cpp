#include "api/container/snapshotiterator.h"

#include "base/reference.h"

namespace {

class SnapshotIterator : public IObjectIterator {
public:
    explicit SnapshotIterator(IGenericMap* map) : map(map) { map->collectIDs(ids); }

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

IObjectIterator* createSnapshotIterator(IGenericMap* map) { return new SnapshotIterator(map); }
