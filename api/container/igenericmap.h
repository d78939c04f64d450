#pragma once

#include "api/container/ifactory.h"
#include "api/object/iobjectowner.h"
#include "base/vector.h"

// A list of the router's objects whose changes can be listened to: a live map, or a view of other maps.
class IGenericMap : public IObjectOwner {
public:
    static constexpr unsigned castId = 1005;

    // can...: the map supports the command. is...Permitted: the router permits the command to this user.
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
    virtual bool isMarked() = 0;        // whether the map was declared read-only
    virtual bool isOrdered() = 0;       // keeps the router's order

    virtual IObjectFactory* getFactory() = 0;
    virtual IPacker* getPacker() = 0;
    // A new object that has the map as its owner, but isn't in the map's list.
    virtual IObject* create(const nv::message& message, unsigned id) = 0;

    virtual void collectIDs(vector<unsigned>& ids) = 0; // appends all ids, in ascending order
    virtual IObject* find(unsigned id) = 0;
    virtual IObject* obtain(unsigned id) = 0; // finds the object, or adds an empty object with that id

    virtual void reload() = 0; // fetches all objects, ignoring the limit on their number
    virtual void refreshAll(unsigned details) = 0;
    // Fetches the object every second, until each watch has had its unwatch.
    virtual void watch(IObject* object) = 0;
    virtual void unwatch(IObject* object) = 0;

    // `done` may be null. It is told the outcome at most once (an IObjectEvent). It may hear nothing if no
    // request was sent, or if the object has gone meanwhile.
    virtual void saveObject(IObject* object, EventListener* done) = 0;
    virtual void remove(IObject* object, EventListener* done) = 0;
    virtual void move(IObject* object, unsigned nextID, EventListener* done) = 0; // noID: to the end

    virtual void addPolicyListener(EventListener* listener) = 0;
    virtual void removePolicyListener(EventListener* listener) = 0;
    virtual void addFailureListener(EventListener* listener) = 0;
    virtual void removeFailureListener(EventListener* listener) = 0;
};
