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
    // Sends the values and goes on to the step that the router names. If `unchanged`, and the next step was
    // reached before, goes there without a request.
    virtual void next(bool unchanged) = 0;
    virtual void back() = 0;

    virtual void setStateListener(EventListener* listener) = 0; // gets each ISetupStepEvent
    virtual void clearStateListener(EventListener* listener) = 0;

    virtual void close() = 0;
};

// What the setup's window is to do. If isClose, it closes, and the text is the router's last message or an
// error. Otherwise an empty text means: show the current step; any other text says why the step was refused.
class ISetupStepEvent : public IEvent {
public:
    virtual bool isClose() const = 0;
    virtual string getText() const = 0;
};

ISetupManager* createSetupManager(ObjectMaker maker, const unsigned* path);
ISetupManager* createSetupManagerFor(IObject* object, const unsigned* path);
