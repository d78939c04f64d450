#pragma once

#include "api/object/iobjectowner.h"

namespace nv {
class message;
}

// Keeps a single item of the router current: settings that have a path of their own. The holder follows the
// rule of api/container/latestsave.h.
class IObjectHolder : public IObjectOwner {
public:
    static constexpr unsigned castId = 1004;

    virtual void close() = 0;
    // For a path that has an item for each of several objects: `fetch` and `store` send `value` in `field` to
    // say which item they mean. While the value is noID they send nothing.
    virtual void setKey(unsigned field, unsigned value) = 0;
    virtual unsigned getKey() = 0;
    virtual void setRefresh(unsigned milliseconds, unsigned details) = 0; // polls instead of subscribing
    virtual IObject* getObject() = 0;

    virtual void setGetCommand(unsigned command, bool allowed) = 0;
    virtual void setSetCommand(unsigned command, bool allowed) = 0;
    virtual void addPolicyListener(EventListener* listener) = 0;
    virtual void removePolicyListener(EventListener* listener) = 0;
    virtual bool canGet() = 0;
    virtual bool canSet() = 0;

    // After the router has refused a fetch or the subscription, each new listener of the object makes the
    // holder fetch the item again.
    virtual bool subscribe() = 0; // starts the holder; false when it has started already
    virtual bool unsubscribe() = 0;
    virtual void fetch(unsigned details) = 0;
    // Saves the object. If the router has never sent the item and has refused the last fetch, nothing is
    // saved: this fails with the fetch's error, and the item is fetched again. An order (see setOrder) is
    // sent even then.
    virtual void store(EventListener* done) = 0;

    // An "order" is an object that tells the router to do something, and is no copy of the router's settings.
    // Its form sends it even when nothing was edited.
    virtual void setOrder(bool order) = 0;
    virtual bool isOrder() = 0;

    // True while the next save has to wait for a fetch, since the object may be outdated without it.
    // `answered` then hears the reply, with an IMessageEvent.
    virtual bool isAwaited(EventListener* answered) = 0;

    // Sends only these fields of the item; the caller has changed them in the object too. The listener gets
    // the reply, and must itself report a refusal to the user.
    virtual void storeFields(nv::message& fields, EventListener* onReply) = 0;

    // Whether the object holds only what was entered: it is an order, or the router has no values to tell.
    virtual bool isCommand() = 0;

    // Whether the object holds only defaults, and the router may yet tell its values. Its form can't be
    // edited meanwhile, for a minute at most. The listeners hear of the end of that.
    virtual bool isFirstAwaited() = 0;
};

IObjectHolder* createObjectHolder(IObject* object, const unsigned* path);

// The existing holder for a path, or null.
IObjectHolder* getObjectHolder(const unsigned* path);
