#pragma once

#include "api/routing/proxy.h"

class IHandler;

// Moves messages between the client's handlers and the router. A path's first number is 0 for the client
// itself, with the number of one of its handlers behind it; every other first number is a handler of the
// router.
//
// Handlers get the lowest free number. If a handler has sent anything to the router, its number "rests" after
// the handler has gone: it isn't given out again until all the handler's requests are answered and 10 seconds
// have passed. So a late reply or notification can't reach another handler.
class ILooper : public virtual IBase {
public:
    virtual IProxy* getProxy() = 0; // made by the first message to the router
    virtual void setProxy(IProxy* proxy) = 0;

    virtual void registerHandler(IHandler* handler) = 0; // keeps no reference: handlers unregister themselves
    virtual void unregisterHandler(IHandler* handler) = 0;

    virtual void send(unsigned destination, nv::message& message) = 0;
    virtual void fromRemote(nv::message& message) = 0; // delivers a message that the router has sent
};

ILooper* getLooper();
