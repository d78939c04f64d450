#pragma once

#include <algorithm>

#include "base/eventlistener.h"
#include "base/vector.h"

// Calls one listener, and keeps the listener and the event alive during the call. The listener may be null.
inline void tell(const Reference<EventListener>& listener, IEvent* event) {
    const Reference<EventListener> told = listener;
    const Reference<IEvent> kept = event;
    if (told) told->onEvent(event);
}

// The listeners of one object, called in the order in which they were added. During `tell` they may add and
// remove listeners: a removed listener hears nothing more, and a new listener starts with the next event.
// They may also destroy the object that owns this list, so that object must hold a reference to itself while
// it calls `tell`.
class Listeners {
public:
    bool empty() const { return all.empty(); }
    void add(EventListener* listener) { all.push_back(listener); }
    bool remove(EventListener* listener) { // false: the listener was not in the list
        auto* found = find(listener);
        if (found == all.end()) return false;
        const Reference<EventListener> kept = *found; // the listener's destructor may remove other listeners
        all.erase(found);
        return true;
    }
    void clear() { const vector<Reference<EventListener>> leaving = std::move(all); }

    void tell(IEvent* event) {
        const Reference<IEvent> kept = event;
        const vector<Reference<EventListener>> told = all;
        for (auto& listener : told)
            if (find(listener) != all.end()) listener->onEvent(event);
    }

private:
    Reference<EventListener>* find(EventListener* listener) {
        return std::find_if(all.begin(), all.end(), [=](auto& other) { return other.get() == listener; });
    }

    vector<Reference<EventListener>> all;
};
