#include "values/convertors/enums.h"

#include <gtest/gtest.h>

#include "base/eventlistener.h"
#include "base/reference.h"
#include "tests/print.h"

namespace {

const char* directions[] = {"", "rx", "tx", nullptr};
const MapEntry modes[] = {{5, "slow"}, {5, "fast"}, {7, "off"}, {0, nullptr}};

// "1=rx 2=tx": what a combo box would offer.
string list(Reference<IEnum> names) {
    vector<unsigned> values;
    names->values(values);
    string text;
    for (unsigned value : values) {
        string name;
        EXPECT_TRUE(names->name(value, &name));
        EXPECT_TRUE(names->name(value, nullptr));
        if (!text.empty()) text += ' ';
        text += std::to_string(value) + '=' + name.c_str();
    }
    return text;
}

TEST(Enums, ListTheirValues) {
    const char* nothing[] = {nullptr};
    EXPECT_EQ(list(createEnum(directions)), "1=rx 2=tx");
    EXPECT_EQ(list(createEnum(nothing)), "");
    EXPECT_EQ(list(createEnum(modes)), "5=slow 5=slow 7=off");
    EXPECT_EQ(list(unionEnum(createEnum(modes), createEnum(directions))), "5=slow 5=slow 7=off 1=rx 2=tx");
    EXPECT_EQ(list(extraValueEnum(createEnum(modes), 7, "auto")), "7=auto 5=slow 5=slow 7=auto");
}

TEST(Enums, KnowReservedAndUnknownValues) {
    Reference<IEnum> names = createEnum(directions);
    string name = "before";
    EXPECT_FALSE(names->name(3, &name));
    EXPECT_EQ(name, "before");
    EXPECT_TRUE(names->name(0, &name));
    EXPECT_EQ(name, "");
    EXPECT_EQ(enumValueName(names, 0), "unknown");
    EXPECT_EQ(enumValueName(nullptr, 1), "unknown");

    unsigned value = 9;
    EXPECT_FALSE(string2enum("TX", names, &value));
    EXPECT_FALSE(string2enum("tx", nullptr, &value));
    EXPECT_EQ(value, 9u);
    EXPECT_TRUE(string2enum("tx", names, &value));
    EXPECT_EQ(value, 2u);
}

struct Source : IEventSource {
    void addListener(EventListener* added) override { listener = added; }
    void removeListener(EventListener*) override { listener = nullptr; }
    Reference<EventListener> listener;
};

TEST(Enums, JoinTheSourcesOfTheirChanges) {
    Reference<Source> first = new Source, second = new Source;
    EXPECT_EQ(joinEventSources(nullptr, nullptr), nullptr);
    EXPECT_EQ(joinEventSources(first, nullptr), first.get());
    EXPECT_EQ(joinEventSources(nullptr, second), second.get());

    Reference<IEventSource> joined = joinEventSources(first, second);
    Reference<EventListener> listener = bindFunction([](IEvent*) {});
    joined->addListener(listener);
    EXPECT_EQ(first->listener.get(), listener.get());
    EXPECT_EQ(second->listener.get(), listener.get());
    joined->removeListener(listener);
    EXPECT_FALSE(first->listener || second->listener);
}

struct LiveNames : IEnum {
    void values(vector<unsigned>&) override {}
    bool name(unsigned, string*) override { return false; }
    IEventSource* getEventSource() override { return source; }
    Reference<Source> source = new Source;
};

TEST(Enums, MayStandOnBothSidesOfAnother) {
    Reference<IEnum> shared = unionEnum(new LiveNames, new LiveNames);
    Reference<IEnum> names = unionEnum(shared, extraValueEnum(shared, 0, "none"));
    Reference<IEventSource> source = names->getEventSource();
    Reference<EventListener> listener = bindFunction([](IEvent*) {});
    source->addListener(listener);
    source->removeListener(listener);
}

TEST(Enums, MakeKeysFromNames) {
    EXPECT_EQ(name2key("Ether Port 12"), "ether-port");
    EXPECT_EQ(name2key("DNS"), "dns");
    EXPECT_EQ(name2key(""), "");
}

} // namespace
