#pragma once

#include "base/ibase.h"
#include "base/string.h"

class IWindowProducer;

// Gets what a provider has found, or null if that has gone for good.
class IObjectConsumer : public virtual IBase {
public:
    virtual void consume(IWindowProducer* object) = 0;
    // It can't be had now, but may be there in the next run: the router didn't answer, or refused to tell.
    virtual void lookupFailed() { consume(nullptr); }
};

// Finds the objects of one type again, perhaps only after the router has answered.
class IObjectProvider : public virtual IBase {
public:
    virtual void provide(const string& subtype, unsigned id, IObjectConsumer* consumer) = 0;
};

// The first provider registered for a type stays until it is unregistered. Providers are not held: each must
// unregister before it is destroyed. When a type has no provider, the consumer is never called.
void registerProvider(const string& type, IObjectProvider* provider);
void unregisterProvider(const string& type, IObjectProvider* provider);
bool hasProvider(const string& type);
void lookupObject(const string& type, const string& subtype, unsigned id, IObjectConsumer* consumer);
