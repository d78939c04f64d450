/*
 * Serves a plain list of objects as table rows without hierarchy, status or filters. An object's
 * id is its index, so a lookup is a bounds check and an array access, and the enumerator counts
 * ids upwards through find. Adding and clearing change the list before they tell the listeners,
 * who can therefore look up the new state.
 */
#include "ui/tabledata/tabledata.h"

#include "api/object/iobject.h"
#include "base/ienum.h"
#include "base/listeners.h"

namespace {

class TableDataEnumerator : public IObjectIterator {
public:
    explicit TableDataEnumerator(IRowSource* rows) : rows(rows) {}

    // Past the end find answers null, which ends the iteration.
    IObject* next() override { return rows->find(position++); }
    void reset() override { position = 0; }

private:
    const Reference<IRowSource> rows;
    unsigned position = 0;
};

class TableData : public ITableData {
public:
    IObject* find(unsigned id) override { return id < objects.size() ? objects[id].get() : nullptr; }
    unsigned getID(IObject* object) override { return object->getID(); }
    unsigned getNextID(IObject* object) override {
        // The last object has no successor: with three objects, id 2 asks for 3, finds null and
        // gives noID.
        return object->hasID() && find(object->getID() + 1) ? object->getID() + 1 : noID;
    }
    unsigned getParentID(IObject*) override { return noID; }
    int getLevel(IObject*) override { return -1; }
    unsigned getRowCount() override { return objects.size(); }
    IObjectIterator* iterate() override { return new TableDataEnumerator(this); }

    string getStatus(bool* isOverLimit) override {
        if (isOverLimit) *isOverLimit = false;
        return {};
    }
    void reload() override {}

    void describeRow(IObject* object, RowLook& look) override {
        getFlags(object, look.flags);
        look.icon = object->getIcon();
        look.color = object->getColor();
    }
    string getComment(IObject*) override { return {}; }
    void getAbout(IObject*, void*) override {}

    void addRowListener(EventListener* listener) override { listeners.add(listener); }
    void removeRowListener(EventListener* listener) override { listeners.remove(listener); }
    void setFilters(const vector<IBase*>&) override {}

    void add(IObject* object) override {
        // Taken before the push, the size is the index that the object will get: 0 for the first,
        // 1 for the second.
        object->setID(objects.size());
        objects.push_back(object);
        announce(IEnumEvent::Added, object->getID());
    }
    void clear() override {
        objects.clear();
        announce(IEnumEvent::Settled, noID);
    }

    void* cast(unsigned id) override { return id == castId ? static_cast<IRowSource*>(this) : nullptr; }

private:
    void announce(IEnumEvent::EventType type, unsigned id) {
        if (listeners.empty()) return; // the list may be filled at count 0, when `kept` would delete it
        // A listener may release the last other reference during the call; `kept` holds the list
        // until all have been told.
        const Reference<IBase> kept = this;
        listeners.tell(createEnumEvent(type, id));
    }

    vector<Reference<IObject>> objects;
    Listeners listeners;
};

} // namespace

ITableData* createTableData() { return new TableData; }
