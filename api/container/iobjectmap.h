#pragma once

#include "api/container/igenericmap.h"
#include "api/message/identifiers.h"

class IEnum;
class Predicate;

// Walks the objects of a map, and keeps that map alive.
class IObjectIterator : public virtual IBase {
public:
    virtual IObject* next() = 0; // null at the end
    // Starts again with what the map holds by then. The iterator of a combined or filtered map skips objects
    // that have come since it was made.
    virtual void reset() = 0;
};

// Narrows a map to the objects of one parent.
class IMapSelector : public virtual IBase {
public:
    virtual void apply(nv::message& request) = 0;
    virtual bool matches(const nv::message& object) = 0;
};

// The live list of the objects at one path of the router. The map fetches the objects when it is active and
// has a listener, and follows the router's notifications from then on. Its objects keep the map alive, so
// code that has made a temporary map must close the map before dropping it.
class IObjectMap : public IGenericMap {
public:
    struct Item {
        unsigned id;
        IObject* object;
    };

    virtual void close() = 0;

    // Call these before `activate`. With noID as the field, setParent appends the parent's id to the path.
    virtual void setParent(unsigned field, unsigned parentID) = 0;
    virtual void setSelector(IMapSelector* selector) = 0;
    // The router refuses to list more than `limit` objects (0: no limit); the text is then the map's status.
    virtual void setFetchArgument(unsigned limit, const string& textWhenExceeded) = 0;
    virtual void setRefetchAfterSave(bool refetch) = 0;
    virtual void setRefreshFlags(unsigned details) = 0; // the STD_DETAILS that requests ask for by default
    virtual void setRefresh(unsigned milliseconds, unsigned details) = 0; // polls while the map has listeners

    virtual void activate() = 0;
    virtual bool suspend() = 0; // unsubscribes a map that polls; returns whether the router was told
    virtual bool isConnected() = 0;

    virtual void setGetAllCommand(unsigned command, bool supported) = 0;
    virtual void setGetObjectCommand(unsigned command, bool supported) = 0;
    virtual void setSetCommand(unsigned command, bool supported) = 0;
    virtual void setAddCommand(unsigned command, bool supported) = 0;
    virtual void setRemoveCommand(unsigned command, bool supported) = 0;
    virtual void setMoveCommand(unsigned command, bool supported) = 0;
    virtual void setMarked(bool marked) = 0; // true: the map is read-only

    virtual IObjectIterator* iterate() = 0;
    virtual IEnum* getEnum() = 0; // ids and names, as the choices of a field
    // The same for only the objects that pass. The predicate must outlive the enumeration.
    virtual IEnum* createEnum(Predicate* predicate) = 0;
    virtual void addMapListener(EventListener* listener) = 0;
    virtual void removeMapListener(EventListener* listener) = 0;

    // The basic changes of the map's content. These four tell no listener.
    virtual void insert(unsigned id, IObject* object) = 0;
    virtual void erase(unsigned id, IObject* object) = 0;
    virtual bool place(IObject* object, unsigned nextID) = 0; // returns whether the object moved
    virtual bool placeAfter(IObject* object, unsigned previousID) = 0;

    virtual void added(unsigned id, IObject* object) = 0; // inserts a new object and tells the listeners
    virtual void setAll(const vector<Item>& objects) = 0;
    virtual void removeAll() = 0;
    virtual string makeUniqueName(const string& prefix) = 0; // the prefix and the lowest free number
};

// The path is an array that ends with noID. `editable` maps support adding and removing, `movable` maps
// moving. `kind` is the field that tells the kinds of objects apart (functionfactory.h).
IObjectMap* createObjectMap(IObjectFactory* factory, const unsigned* path, bool editable);
IObjectMap* createObjectMap(ObjectMaker maker, const unsigned* path, bool editable);
IObjectMap* createObjectMap(ObjectMaker maker, nv::u32_id kind, const unsigned* path, bool editable);
IObjectMap* createOrderedObjectMap(IObjectFactory* factory, const unsigned* path, bool editable,
                                   bool movable);
IObjectMap* createOrderedObjectMap(ObjectMaker maker, const unsigned* path, bool editable, bool movable);
IObjectMap* createOrderedObjectMap(ObjectMaker maker, nv::u32_id kind, const unsigned* path, bool editable,
                                   bool movable);

// The existing map for a path, or null: this never makes a map.
IObjectMap* getObjectMap(const unsigned* path);
