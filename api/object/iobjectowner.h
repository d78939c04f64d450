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

// Who keeps objects of the router current and carries out what the user does with them: a live map, the
// holder of a single item, a query, an action, a setup, a command. Windows never talk to the router, only to
// the owner of the object they show. What an owner doesn't support does nothing.
//
// An owner and its objects keep each other alive, so whoever made one for a while calls its `close` before
// he lets it go. That ends what it runs at the router, and may be done twice. A map's objects keep it as
// their owner; those of the other owners have none afterwards.
class IObjectOwner : public IObjectNotifier {
public:
    // Sends the object; `done` may be null, and hears an IObjectEvent.
    virtual void save(IObject* object, EventListener* done) = 0;
    virtual void refresh(IObject* object, unsigned details) = 0; // asks the router for it again
    virtual bool hasPolicies() { return true; } // whether the router has told what is permitted
    virtual bool isSetPermitted() { return true; }
    virtual string getObjectType() = 0;        // the name under which it provides its objects
    virtual void changed(IObject* object) = 0; // tells the listeners and sends nothing

protected:
    void disown(IObject* object); // may destroy the owner; there may be no object
};

// What became of one thing that an owner was asked to do.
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
