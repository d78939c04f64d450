#pragma once

#include <algorithm>

#include "base/eventlistener.h"
#include "base/vector.h"

// Tells one listener, and keeps it and the event alive meanwhile. There may be no listener.
inline void tell(const Reference<EventListener>& listener, IEvent* event) {
    const Reference<EventListener> told = listener;
    const Reference<IEvent> kept = event;
    if (told) told->onEvent(event);
}

// The listeners of one thing, in the order in which they were added. While they are told they may add and
// remove each other: a removed one hears nothing more, a new one hears the next event. They may also destroy
// the thing, so it holds itself while it calls `tell`.
class Listeners {
public:
    bool empty() const { return all.empty(); }
    void add(EventListener* listener) { all.push_back(listener); }
    bool remove(EventListener* listener) { // whether it was there
        auto* found = find(listener);
        if (found == all.end()) return false;
        const Reference<EventListener> kept = *found; // its destructor may remove others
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
