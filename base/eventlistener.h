#pragma once

#include <concepts>
#include <type_traits>

#include "base/check.h"
#include "base/ievent.h"
#include "base/reference.h"

// The interface of every callback in the client. onEvent may destroy the listener, or the window or object
// that sent the event, so the caller must hold a reference to whatever it touches afterwards.
class EventListener : public virtual IBase {
public:
    virtual void onEvent(IEvent* event) = 0;
};

// The bind functions below make a listener (with a reference count of 0) that calls a member function or a
// plain function. That function's parameter is the event: IEvent*, or a derived type if no other kind of
// event will ever come. Binding twice makes two different listeners, so keep the pointer if you want to
// remove the listener later.

namespace binding {

template<class Call> class BoundListener : public EventListener {
public:
    explicit BoundListener(Call call) : call(call) {}
    void onEvent(IEvent* event) override { call(event); }

private:
    Call call;
};

template<class Event> Event* expect(IEvent* event) {
    if constexpr (std::same_as<Event, IEvent>) {
        return event;
    } else {
        auto* expected = dynamic_cast<Event*>(event);
        check(expected || !event);
        return expected;
    }
}

} // namespace binding

// The object must outlive every call.
template<class T, class Declaring, class Event>
EventListener* bindMember(T* object, void (Declaring::*method)(Event*)) {
    return new binding::BoundListener(
        [=](IEvent* event) { (object->*method)(binding::expect<Event>(event)); });
}

// As above, but also passes `argument` to the member function. The listener keeps the argument alive.
template<class T, class Declaring, class Event, class Argument>
EventListener* bindMember(T* object, void (Declaring::*method)(Event*, Argument*),
                          std::type_identity_t<Argument>* argument) {
    return new binding::BoundListener([object, method, kept = Reference<Argument>(argument)](IEvent* event) {
        const Reference<Argument> used = kept; // the call may destroy the listener
        (object->*method)(binding::expect<Event>(event), used);
    });
}

// Like bindMember, but the listener keeps the object alive.
template<class T, class Declaring, class Event>
EventListener* bindCounted(T* object, void (Declaring::*method)(Event*)) {
    return new binding::BoundListener([kept = Reference<T>(object), method](IEvent* event) {
        const Reference<T> called = kept; // the call may destroy the listener
        (called.get()->*method)(binding::expect<Event>(event));
    });
}

template<class Event> EventListener* bindFunction(void (*function)(Event*)) {
    return new binding::BoundListener([=](IEvent* event) { function(binding::expect<Event>(event)); });
}

template<std::invocable<IEvent*> Function> EventListener* bindFunction(Function function) {
    return new binding::BoundListener(function);
}
