#pragma once

#include "api/container/ifactory.h"
#include "api/object/iobjectowner.h"
#include "base/vector.h"

// Objects of the router in an order, observable: a live map, or a view of others.
class IGenericMap : public IObjectOwner {
public:
    static constexpr unsigned castId = 1005;

    // What the map has a command for, and then what the router permits this user.
    virtual bool canGetAll() = 0;
    virtual bool canGetObject() = 0;
    virtual bool canSet() = 0;
    virtual bool canAdd() = 0;
    virtual bool canRemove() = 0;
    virtual bool canMove() = 0;
    virtual bool isAddPermitted() = 0;
    virtual bool isRemovePermitted() = 0;
    virtual bool isGetAllPermitted() = 0;
    virtual bool isMovePermitted() = 0;

    virtual unsigned getParentID() = 0; // noID: the map isn't narrowed to one parent
    virtual bool isMarked() = 0;        // read-only, by declaration
    virtual bool isOrdered() = 0;       // keeps the router's order

    virtual IObjectFactory* getFactory() = 0;
    virtual IPacker* getPacker() = 0;
    virtual IObject* create(const nv::message& message, unsigned id) = 0; // owned by the map, but not in it

    virtual void collectIDs(vector<unsigned>& ids) = 0; // adds them all, in ascending order
    virtual IObject* find(unsigned id) = 0;
    virtual IObject* obtain(unsigned id) = 0; // finds it, or adds an empty one

    virtual void reload() = 0; // all of them, without the limit on their number
    virtual void refreshAll(unsigned details) = 0;
    virtual void watch(IObject* object) = 0; // fetches it every second, until it is unwatched as often
    virtual void unwatch(IObject* object) = 0;

    // `done` may be null. It hears once what became of it (IObjectEvent), but nothing when nothing was sent.
    virtual void saveObject(IObject* object, EventListener* done) = 0;
    virtual void remove(IObject* object, EventListener* done) = 0;
    virtual void move(IObject* object, unsigned nextID, EventListener* done) = 0; // noID: to the end

    virtual void addPolicyListener(EventListener* listener) = 0;
    virtual void removePolicyListener(EventListener* listener) = 0;
    virtual void addFailureListener(EventListener* listener) = 0;
    virtual void removeFailureListener(EventListener* listener) = 0;
};
