#pragma once

#include "api/container/igenericmap.h"
#include "api/message/identifiers.h"

class IEnum;
class Predicate;

// Walks the objects of a map, which it keeps alive.
class IObjectIterator : public virtual IBase {
public:
    virtual IObject* next() = 0; // null at the end
    virtual void reset() = 0;
};

// Narrows a map to the objects of one parent.
class IMapSelector : public virtual IBase {
public:
    virtual void apply(nv::message& request) = 0;
    virtual bool matches(const nv::message& object) = 0;
};

// The live list of the objects at one path of the router. It fetches them when it is active and has a
// listener, and follows the router's notifications from then on. The objects it holds keep it alive: whoever
// made a map for a while closes it before he lets it go.
class IObjectMap : public IGenericMap {
public:
    struct Item {
        unsigned id;
        IObject* object;
    };

    virtual void close() = 0;

    // Set up before it is activated. Without a field, the parent is one more number at the end of the path.
    virtual void setParent(unsigned field, unsigned parentID) = 0;
    virtual void setSelector(IMapSelector* selector) = 0;
    virtual void setFetchArgument(unsigned limit, const string& textWhenExceeded) = 0;
    virtual void setRefetchAfterSave(bool refetch) = 0;
    virtual void setRefreshFlags(unsigned details) = 0;
    virtual void setRefresh(unsigned milliseconds, unsigned details) = 0; // polls it while somebody listens

    virtual void activate() = 0;
    virtual bool suspend() = 0; // only a map that polls; whether the router was told
    virtual bool isConnected() = 0;

    virtual void setGetAllCommand(unsigned command, bool supported) = 0;
    virtual void setGetObjectCommand(unsigned command, bool supported) = 0;
    virtual void setSetCommand(unsigned command, bool supported) = 0;
    virtual void setAddCommand(unsigned command, bool supported) = 0;
    virtual void setRemoveCommand(unsigned command, bool supported) = 0;
    virtual void setMoveCommand(unsigned command, bool supported) = 0;
    virtual void setMarked(bool marked) = 0;

    virtual IObjectIterator* iterate() = 0;
    virtual IEnum* getEnum() = 0;                        // ids and names, as the choices of a field
    virtual IEnum* createEnum(Predicate* predicate) = 0; // those that pass; the predicate outlives it
    virtual void addMapListener(EventListener* listener) = 0;
    virtual void removeMapListener(EventListener* listener) = 0;

    // What the map's content is made of. These four tell nobody.
    virtual void insert(unsigned id, IObject* object) = 0;
    virtual void erase(unsigned id, IObject* object) = 0;
    virtual bool place(IObject* object, unsigned nextID) = 0; // whether it moved
    virtual bool placeAfter(IObject* object, unsigned previousID) = 0;

    virtual void added(unsigned id, IObject* object) = 0;
    virtual void setAll(const vector<Item>& objects) = 0;
    virtual void removeAll() = 0;
    virtual string makeUniqueName(const string& prefix) = 0; // the prefix and the lowest free number
};

// The path is an array up to noID. `editable` maps support adding and removing, `movable` ones moving. A
// factory that is a plain function may tell kinds apart by a field.
IObjectMap* createObjectMap(IObjectFactory* factory, const unsigned* path, bool editable);
IObjectMap* createObjectMap(ObjectMaker maker, const unsigned* path, bool editable);
IObjectMap* createObjectMap(ObjectMaker maker, nv::u32_id kind, const unsigned* path, bool editable);
IObjectMap* createOrderedObjectMap(IObjectFactory* factory, const unsigned* path, bool editable,
                                   bool movable);
IObjectMap* createOrderedObjectMap(ObjectMaker maker, const unsigned* path, bool editable, bool movable);
IObjectMap* createOrderedObjectMap(ObjectMaker maker, nv::u32_id kind, const unsigned* path, bool editable,
                                   bool movable);

// The map that lives at a path, or null. None is made.
IObjectMap* getObjectMap(const unsigned* path);
