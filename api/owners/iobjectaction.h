#pragma once

#include "api/object/iobjectowner.h"

// Runs a command that takes a while, and polls the router for a result that changes until it is finished.
class IObjectAction : public IObjectOwner {
public:
    static constexpr unsigned castId = 1012;

    using IObjectOwner::addListener;
    using IObjectOwner::removeListener;

    virtual void fetchPolicies() = 0;
    virtual void setPollPeriod(unsigned milliseconds) = 0;
    virtual void setStateListener(EventListener* listener) = 0; // an IRunningEvent at each start and end
    virtual void clearStateListener() = 0;

    virtual IObject* getArguments() = 0;
    virtual IObject* getObject() = 0; // the result

    virtual void setStartCommand(unsigned command, bool allowed) = 0;
    virtual void setPollCommand(unsigned command, bool allowed) = 0;
    virtual void setCancelCommand(unsigned command, bool allowed) = 0;
    virtual void setObjectID(unsigned id) = 0; // the STD_ID to start with; noID: taken from the arguments

    virtual void start(EventListener* done) = 0;
    virtual void stop(EventListener* done) = 0;
    virtual void addListener(EventListener* listener) = 0; // told when the result changes
    virtual void removeListener(EventListener* listener) = 0;

    virtual void close() = 0; // stops the action for good; no listener is told
};

IObjectAction* createObjectAction(IObject* arguments, IObject* result, const unsigned* path);
