#pragma once

#include "api/object/iobjectowner.h"

namespace nv {
class message;
}

// Keeps a single item of the router current: settings that have a path of their own. It keeps the rule of
// api/container/latestsave.h.
class IObjectHolder : public IObjectOwner {
public:
    static constexpr unsigned castId = 1004;

    virtual void close() = 0;
    // One more number in every request, for a path that has an item for each of several objects. While the
    // value is noID nothing is sent.
    virtual void setKey(unsigned field, unsigned value) = 0;
    virtual unsigned getKey() = 0;
    virtual void setRefresh(unsigned milliseconds, unsigned details) = 0; // polls in place of following
    virtual IObject* getObject() = 0;

    virtual void setGetCommand(unsigned command, bool allowed) = 0;
    virtual void setSetCommand(unsigned command, bool allowed) = 0;
    virtual void addPolicyListener(EventListener* listener) = 0;
    virtual void removePolicyListener(EventListener* listener) = 0;
    virtual bool canGet() = 0;
    virtual bool canSet() = 0;

    // After a refused fetch or subscription, each new listener of the object makes the holder fetch it anew.
    virtual bool subscribe() = 0; // starts it; false when it has started already
    virtual bool unsubscribe() = 0;
    virtual void fetch(unsigned details) = 0;
    // While the router has told nothing of the item and has refused its fetch, this fails with the same
    // error, and the item is fetched again. An order is always sent.
    virtual void store(EventListener* done) = 0;

    // The object is an order to the router, and no copy of what that has: its form sends it also unedited.
    virtual void setOrder(bool order) = 0;
    virtual bool isOrder() = 0;

    // True while the object is not yet as the router has it, since the start or a pause in the polling. The
    // listener then hears when the router has answered, well or badly.
    virtual bool isAwaited(EventListener* answered) = 0;

    // Sets only these fields of the item, which the caller has changed in the object too. The listener gets
    // the reply, and reports a refusal.
    virtual void storeFields(nv::message& fields, EventListener* onReply) = 0;
};

IObjectHolder* createObjectHolder(IObject* object, const unsigned* path);

// The holder that lives at a path, or null.
IObjectHolder* getObjectHolder(const unsigned* path);
