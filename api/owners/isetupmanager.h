#pragma once

#include "api/container/ifactory.h"
#include "api/object/iobjectowner.h"

// A setup whose steps the router decides. The window shows the page of the current step.
class ISetupManager : public IObjectOwner {
public:
    static constexpr unsigned castId = 1008;

    using IObjectOwner::addListener;
    using IObjectOwner::removeListener;

    virtual void addListener(EventListener* listener) = 0;
    virtual void removeListener(EventListener* listener) = 0;
    virtual IObject* getObject() = 0;

    virtual unsigned getStep() = 0; // 1 is the first
    virtual string getStepTitle() = 0;
    virtual bool isFirstStep() = 0;

    virtual void restart() = 0;
    virtual void next(bool unchanged) = 0; // unchanged: a step that was reached before needs no request
    virtual void back() = 0;

    virtual void setStateListener(EventListener* listener) = 0; // an ISetupStepEvent after every answer
    virtual void clearStateListener(EventListener* listener) = 0;

    virtual void close() = 0;
};

// Not closing and without a text: show the current step. With a text: show that; the step was refused.
class ISetupStepEvent : public IEvent {
public:
    virtual bool isClose() const = 0;
    virtual string getText() const = 0;
};

ISetupManager* createSetupManager(ObjectMaker maker, const unsigned* path);
ISetupManager* createSetupManagerFor(IObject* object, const unsigned* path);
