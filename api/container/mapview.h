/*
 * Lets callers use a derived view of a map just as they use the map itself. Content, permissions
 * and requests go to `source`; questions about rows go to `rows`, the same object behind another
 * interface. Row listeners and iterate() go through the view itself, so that overrides take effect
 * there too. The view keeps no ids and no listeners, so a subclass that changes which rows exist
 * has to override the methods that depend on this together.
 */
#pragma once

#include "api/container/irowsource.h"
#include "api/container/snapshotiterator.h"

// A map that shows the objects of another map, its source. Whatever a subclass doesn't override is passed on
// to the source.
class MapView : public IGenericMap, public IRowSource {
public:
    // The forwards use `rows` without a test, so the source has to be an IRowSource as well, as an
    // ObjectMap is by its cast().
    explicit MapView(IGenericMap* source);

    // The listener is entered at the source, so an ObjectMap as source tells it events that name
    // the source, not this view. A subclass that overrides this must override removeListener too:
    // ObjectMap::leave checks that the pair of listener and object was entered.
    void addListener(IObject* object, EventListener* listener) override {
        source->addListener(object, listener);
    }
    void removeListener(IObject* object, EventListener* listener) override {
        source->removeListener(object, listener);
    }
    void save(IObject* object, EventListener* done) override { source->save(object, done); }
    void refresh(IObject* object, unsigned details) override { source->refresh(object, details); }
    bool hasPolicies() override { return source->hasPolicies(); }
    bool isSetPermitted() override { return source->isSetPermitted(); }
    string getObjectType() override { return source->getObjectType(); }
    void changed(IObject* object) override { source->changed(object); }

    bool canGetAll() override { return source->canGetAll(); }
    bool canGetObject() override { return source->canGetObject(); }
    bool canSet() override { return source->canSet(); }
    bool canAdd() override { return source->canAdd(); }
    bool canRemove() override { return source->canRemove(); }
    bool canMove() override { return source->canMove(); }
    bool isAddPermitted() override { return source->isAddPermitted(); }
    bool isRemovePermitted() override { return source->isRemovePermitted(); }
    bool isGetAllPermitted() override { return source->isGetAllPermitted(); }
    bool isMovePermitted() override { return source->isMovePermitted(); }
    // The parent of the whole map; the overload with an object, further down, asks `rows` for the
    // parent of one row.
    unsigned getParentID() override { return source->getParentID(); }
    bool isMarked() override { return source->isMarked(); }
    bool isOrdered() override { return source->isOrdered(); }
    IObjectFactory* getFactory() override { return source->getFactory(); }
    IPacker* getPacker() override { return source->getPacker(); }
    IObject* create(const nv::message& message, unsigned id) override { return source->create(message, id); }
    void collectIDs(vector<unsigned>& ids) override { source->collectIDs(ids); }
    IObject* find(unsigned id) override { return source->find(id); }
    // This can change the source: an ObjectMap creates and lists an empty object for an id that it
    // doesn't have.
    IObject* obtain(unsigned id) override { return source->obtain(id); }
    void reload() override { source->reload(); }
    void refreshAll(unsigned details) override { source->refreshAll(details); }
    void watch(IObject* object) override { source->watch(object); }
    void unwatch(IObject* object) override { source->unwatch(object); }
    void saveObject(IObject* object, EventListener* done) override { source->saveObject(object, done); }
    void remove(IObject* object, EventListener* done) override { source->remove(object, done); }
    void move(IObject* object, unsigned nextID, EventListener* done) override {
        source->move(object, nextID, done);
    }
    void addPolicyListener(EventListener* listener) override { source->addPolicyListener(listener); }
    void removePolicyListener(EventListener* listener) override { source->removePolicyListener(listener); }
    void addFailureListener(EventListener* listener) override { source->addFailureListener(listener); }
    void removeFailureListener(EventListener* listener) override { source->removeFailureListener(listener); }

    unsigned getID(IObject* object) override { return rows->getID(object); }
    unsigned getNextID(IObject* object) override { return rows->getNextID(object); }
    unsigned getParentID(IObject* object) override { return rows->getParentID(object); }
    int getLevel(IObject* object) override { return rows->getLevel(object); }
    unsigned getRowCount() override { return rows->getRowCount(); }
    // The iterator is given the view, not the source, so that what it asks goes through the
    // subclass's overrides.
    IObjectIterator* iterate() override { return createSnapshotIterator(this); }
    string getStatus(bool* isOverLimit) override { return rows->getStatus(isOverLimit); }
    void describeRow(IObject* object, RowLook& look) override { rows->describeRow(object, look); }
    string getComment(IObject* object) override { return rows->getComment(object); }
    void getAbout(IObject* object, void* texts) override { rows->getAbout(object, texts); }
    // A null object stands for the whole map. The call is virtual, so a subclass that overrides
    // addListener gets the row listeners as well.
    void addRowListener(EventListener* listener) override { addListener(nullptr, listener); }
    void removeRowListener(EventListener* listener) override { removeListener(nullptr, listener); }
    // The filters are set in the source itself, so they aren't private to this view.
    void setFilters(const vector<IBase*>& filters) override { rows->setFilters(filters); }

protected:
    const Reference<IGenericMap> source;
    const Reference<IRowSource> rows; // the source as an IRowSource
};

IRowSource* getRows(IGenericMap* map);
