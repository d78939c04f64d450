#include "values/convertors/age.h"

#include "base/client.h"
#include "base/listeners.h"
#include "tests/values/convertors/documented.h"
#include "wtk/window/timer.h"

// Doubles of the router's uptime, and of the one timer that an age needs.
unsigned getUptime() { return 100000; }

static Reference<EventListener> running;
static unsigned started = 0;

unsigned addTimer(unsigned milliseconds, EventListener* listener, void*, bool repeat) {
    EXPECT_TRUE(!running && milliseconds == 1000 && !repeat);
    running = listener;
    return started++;
}
bool hasTimer(EventListener* listener, void*) { return running.get() == listener; }
void removeTimer(EventListener* listener, void* data) {
    if (hasTimer(listener, data)) running = nullptr;
}

namespace {

constexpr unsigned never = 0xFFFFFFFF;

void tick() { tell(std::exchange(running, nullptr), nullptr); }

TEST(Age, ShowsTheTimeSinceOrUntil) {
    expectAsDocumented<unsigned>({
        {.convertor = ageConvertor(1),
         .expects = "age",
         .onlyShows = {{99000, "00:16:40"}, {10000, "1d 01:00:00"}, {100005, "00:00:05"}, {never, ""}},
         .refuses = {"00:16:40", ""}},
        {.convertor = ageConvertor(100), .expects = "age", .onlyShows = {{9900000, "00:16:40"}, {never, ""}}},
    });
    expectAsDocumented<unsigned>({{.convertor = countdownConvertor(1),
                                   .expects = "age",
                                   .onlyShows = {{100005, "00:00:05"}, {99000, "00:00:00"}, {never, ""}}}});
    Reference<IConvertor> age = ageConvertor(100);
    EXPECT_FALSE(age->isSet(&never));
    expectOrder<unsigned>(age, {1, 2, never});
}

TEST(Age, TicksWhileSomebodyListens) {
    Reference<IConvertor> age = ageConvertor(1);
    IEventSource* source = age->getEventSource();
    string told;
    Reference<EventListener> first = bindFunction([&](IEvent*) { told += '1'; });
    Reference<EventListener> second = bindFunction([&](IEvent*) { told += '2'; });
    source->addListener(first);
    source->addListener(second);
    tick();
    tick();
    EXPECT_EQ(told, "1212");
    source->removeListener(first);
    source->removeListener(first);
    tick();
    EXPECT_EQ(told, "12122");
    source->removeListener(second);
    EXPECT_FALSE(running);
    source->addListener(first);
    EXPECT_TRUE(running);
    age = nullptr;
    EXPECT_FALSE(running);
}

TEST(Age, BearsWhatListenersDoDuringATick) {
    Reference<IConvertor> age = ageConvertor(1);
    IEventSource* source = age->getEventSource();
    Reference<EventListener> other = bindFunction([](IEvent*) {});
    Reference<EventListener> replacing = bindFunction([&](IEvent*) {
        source->removeListener(replacing);
        source->addListener(other);
    });
    source->addListener(replacing);
    tick(); // the double expects that no second timer is started
    EXPECT_TRUE(running);
    source->removeListener(other);

    Reference<EventListener> closing = bindFunction([&](IEvent*) { age = nullptr; });
    source->addListener(closing);
    tick();
    EXPECT_FALSE(running);
}

} // namespace
