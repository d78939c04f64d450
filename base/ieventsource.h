#pragma once

#include "base/ibase.h"

class EventListener;

// Something that changes and says so. Whoever adds a listener must keep the source alive until the listener
// is removed.
class IEventSource : public virtual IBase {
public:
    static constexpr unsigned castId = 201;

    virtual void addListener(EventListener* listener) = 0;
    virtual void removeListener(EventListener* listener) = 0;
};
