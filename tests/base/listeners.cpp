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

TEST(Listeners, LetADyingOneRemoveAnother) {
    struct Removing : EventListener {
        Removing(Listeners& listeners, EventListener* other) : listeners(listeners), other(other) {}
        ~Removing() override { listeners.remove(other); }
        void onEvent(IEvent*) override {}
        Listeners& listeners;
        Reference<EventListener> other;
    };
    Told told;
    auto* removing = new Removing(told.listeners, told.a);
    told.listeners.add(removing);
    told.listeners.add(told.a);
    told.listeners.remove(removing);
    EXPECT_TRUE(told.listeners.empty());

    told.listeners.add(new Removing(told.listeners, told.a));
    told.listeners.add(told.a);
    told.listeners.clear();
    EXPECT_TRUE(told.listeners.empty());
    EXPECT_EQ(told.a->getCount(), 1);
}

} // namespace
