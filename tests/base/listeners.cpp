#include "base/listeners.h"

#include <gtest/gtest.h>

#include <string>

namespace {

struct Told {
    Listeners listeners;
    std::string names;
    Reference<EventListener> a, b, c;

    Told() {
        a = bindFunction([this](IEvent*) { names += 'a'; });
        c = bindFunction([this](IEvent*) { names += 'c'; });
    }
    void tellAll() {
        for (EventListener* listener : {a.get(), b.get(), c.get()}) listeners.add(listener);
        listeners.tell(nullptr);
    }
};

TEST(Listeners, SkipNobodyWhenOneRemovesItself) {
    Told told;
    told.b = bindFunction([&](IEvent*) {
        told.names += 'b';
        told.listeners.remove(told.a);
        told.listeners.remove(told.b);
        told.b = nullptr; // the last reference
    });
    told.tellAll();
    told.listeners.tell(nullptr);
    EXPECT_EQ(told.names, "abcc");
}

TEST(Listeners, TellNobodyWhoWasRemovedOnTheWay) {
    Told told;
    told.b = bindFunction([&](IEvent*) {
        told.listeners.remove(told.c);
        told.listeners.add(told.a);
    });
    told.tellAll();
    EXPECT_EQ(told.names, "a");
}

} // namespace
