#pragma once

#include "base/eventlistener.h"
#include "base/string.h"

class IObject;

// Tells of changes with an IMapEvent.
class IObjectNotifier : public virtual IBase {
public:
    // For events about one object, or about everything when the object is null.
    virtual void addListener(IObject* object, EventListener* listener) = 0;
    virtual void removeListener(IObject* object, EventListener* listener) = 0;
};

// An owner keeps objects of the router current and carries out what the user does with them. It is a live
// map, the holder of a single item, a query, an action, a setup or a command. Windows never talk to the
// router, only to the owner of the object they show. An operation that an owner doesn't support does nothing.
//
// An owner and its objects keep each other alive, so code that has made a temporary owner must call the
// owner's `close` before dropping it. Closing ends whatever the owner runs at the router, and may be done
// twice. The objects of a closed map still have the map as their owner; the objects of other closed owners
// have no owner.
class IObjectOwner : public IObjectNotifier {
public:
    // Sends the object; `done` may be null, and hears an IObjectEvent.
    virtual void save(IObject* object, EventListener* done) = 0;
    virtual void refresh(IObject* object, unsigned details) = 0; // fetches the object again
    virtual bool hasPolicies() { return true; } // whether the router has told what is permitted
    virtual bool isSetPermitted() { return true; }
    virtual string getObjectType() = 0;        // the name under which it provides its objects
    virtual void changed(IObject* object) = 0; // tells the listeners of a change; sends nothing

protected:
    void disown(IObject* object); // clears the object's owner, which may destroy this; accepts null
};

// An owner that fetches its objects, and so may hold outdated values for a while. savechange.h asks it before
// each save, since a save carries all fields.
class IFetchingOwner {
public:
    virtual bool isNew(IObject* object) = 0; // the router doesn't have it yet
    // Whether the object's next save has to wait: for a fetch without which the object may be outdated, or
    // for the answer to its add. If so, `answered` hears the reply with an IMessageEvent, once; then ask
    // again.
    virtual bool isAwaited(IObject* object, EventListener* answered) = 0;
    // The router doesn't answer the object's saves, or what they wait for. Fetches the object anew.
    virtual void giveUpSave(IObject* object) = 0;

protected:
    ~IFetchingOwner() = default;
};

// An owner whose objects hold nothing but defaults until the router has told their values.
class ITellingOwner {
public:
    virtual bool isTold() = 0;

protected:
    ~ITellingOwner() = default;
};

inline bool isTold(IObjectOwner* ownerOrNull) { // any other owner's objects hold their values from the start
    auto* const telling = dynamic_cast<ITellingOwner*>(ownerOrNull);
    return !telling || telling->isTold();
}

// The outcome of one request to an owner, such as a save or a removal.
class IObjectEvent : public IEvent {
public:
    virtual IObject* getObject() const = 0;
    virtual bool isFailed() const = 0;
};

IObjectEvent* createObjectEvent(IObject* object, bool failed);

// A query or an action has started or ended.
class IRunningEvent : public IEvent {
public:
    virtual bool isRunning() const = 0;
};

IRunningEvent* createRunningEvent(bool running);
