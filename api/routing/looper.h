#pragma once

#include "api/routing/proxy.h"

class IHandler;

// Moves messages between the client's handlers and the router. A path's first number is 0 for the client
// itself, with the number of one of its handlers behind it; every other first number is a handler of the
// router.
//
// Numbers are given out lowest first. One whose handler has sent anything to the router rests after it is
// given up, until nothing of it is unanswered and 10 seconds have passed: a late reply or notification must
// not reach another handler.
class ILooper : public virtual IBase {
public:
    virtual IProxy* getProxy() = 0; // made by the first message to the router
    virtual void setProxy(IProxy* proxy) = 0;

    virtual void registerHandler(IHandler* handler) = 0; // the handler is not counted: it unregisters itself
    virtual void unregisterHandler(IHandler* handler) = 0;

    virtual void send(unsigned destination, nv::message& message) = 0;
    virtual void fromRemote(nv::message& message) = 0; // what the router has sent
};

ILooper* getLooper();
