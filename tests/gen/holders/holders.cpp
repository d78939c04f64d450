/*
 * Tests lists of numbered names, from fixed tables to lists that the router computes. A holder
 * gives lists: get() without an object, getFor() for an object and the form that shows it. Such a
 * list follows its sources, so the tests keep one reference, change the router, the object or a
 * field, let both sides talk, and read it again with listed. Heard counts the events in between.
 * Holders supplies two cards and a settings form, and RouterLists adds a command that computes
 * channels.
 */
#include "tests/gen/gentest.h"

namespace {

constexpr sample::Text name{1};
constexpr sample::Number kind{2}, channel{3}, band{4}, shift{5}, card{6};
constexpr sample::Numbers channels{7};
constexpr sample::Texts channelNames{8};

// As "0=none 1=ether1"; "?" for a value without a name.
std::string listed(Reference<IEnum> list) {
    if (!list) return "(no list)";
    vector<unsigned> all;
    list->values(all);
    std::string text;
    for (unsigned value : all) {
        string shown = "?";
        list->name(value, &shown);
        EXPECT_TRUE(list->offers(value)) << value;
        text += (text.empty() ? "" : " ") + std::to_string(value) + "=" + shown.c_str();
    }
    return text;
}

// Counts what a list tells, while it lives.
struct Heard {
    explicit Heard(IEnum* list) : source(list->getEventSource()) { source->addListener(listener); }
    ~Heard() { source->removeListener(listener); }
    // Resets the count as well, so the next check sees only newer events.
    int take() { return std::exchange(count, 0); }

    int count = 0;
    const Reference<EventListener> listener = bindFunction([this](IEvent*) { ++count; });
    // Keeps the source alive until the destructor has taken the listener off, even if the list
    // goes first; the listener points back to this object and must not outlast it.
    const Reference<IEventSource> source;
};

TEST(ValueLists, AreMadeFromTablesAndFromEachOther) {
    static const char* const names[] = {"off", "", "on", nullptr};
    static const MapEntry rows[] = {{9, "nine"}, {2, "two"}, {}};
    // An empty name uses up its number but is not listed, so "on" is 2. A joined list keeps
    // duplicates: 2 appears twice, and both times with the name from the first list, "on" and not
    // "two".
    const std::pair<ValueList, const char*> cases[] = {
        {names, "0=off 2=on"},
        {rows, "9=nine 2=two"},
        {ValueList({"only"}), "0=only"},
        {ValueList({{254, "main"}}), "254=main"},
        {joinEnums(names, rows), "0=off 2=on 9=nine 2=on"},
        {defenum(rows, 0, "none"), "0=none 9=nine 2=two"},
    };
    for (auto& [list, expected] : cases) {
        EXPECT_EQ(listed(list.holder->get()), expected);
        EXPECT_EQ(list.holder->get(), list.holder->getFor(nullptr, nullptr)) << "it is made once";
    }
}

TEST(IconLists, LoadTheFirstIconOfAKeyOnce) {
    // Picture 9999 cannot be loaded: key 3 still has 2100, key 4 has nothing else and gives null,
    // and key 0 was never added.
    CIconList& icons = createIconList().add(2100, 3).add(9999, 3).add(9999, 4).add(2101, 5);
    ASSERT_TRUE(icons.lookup(3));
    EXPECT_EQ(icons.lookup(3), icons.lookup(3));
    EXPECT_NE(icons.lookup(5), icons.lookup(3));
    EXPECT_FALSE(icons.lookup(4)) << "the library has no such picture";
    EXPECT_FALSE(icons.lookup(0));
}

class Holders : public GenTest {
protected:
    // The cards get the ids 1 and 2. Their channels and names differ in number on purpose: wlan1
    // has a channel too many, wlan2 a name too many.
    Holders()
        : cards(router.add({.path = {200, 1}, .name = "card"},
                           {{name("wlan1"), kind(1), channels({10, 20, 30}), channelNames({"a", "b"})},
                            {name("wlan2"), kind(2), channels({40}), channelNames({"c", "d"})}})) {}

    CMap& serveCards() {
        return serve(cmap("Card").path(200, 1) |
                     with({
                         sstring("Name").id(1_string),
                         snumber("Kind").id(2_u32),
                         smultiNumber("Channels").id(7_u32s) | of(snumber()),
                         smultiString("Names").id(8_strings) | of(sstring()),
                     }) |
                     named("Card", "Name"));
    }

    // A form on settings of these rows, which the router has with those fields.
    IObjectPane* openSettings(SlotRows rows, const sample::Fields& fields) {
        router.add({.path = {200, 2}, .name = "settings", .kind = Section::item}, {fields});
        CItem& type = serve(citem("Settings").path(200, 2) | with(rows));
        // The object is fetched before the window opens, and stays in settings for tests that pass
        // it to getFor or change it.
        settings = type.getObject(false);
        talk();
        IBase* window = type.open(false);
        show(window);
        return castTo<ObjectPaneWindow>(window);
    }

    Section& cards;
    IObject* settings = nullptr;
};

TEST_F(Holders, ListTheObjectsOfAMapOnceItLives) {
    const unsigned* place = ::path(200, 1);
    CEnum* all = cenum(place);
    CEnum* some = cenum(mapfilter{place, pslot("Kind", createEqualPredicate(2))});
    CEnum* withNone = cenum(defenum(place, 0, "none"));
    const Reference<IEnum> lasting = all->getLasting();
    // Before the map lives, get() gives null, the list with an added entry gives just that entry,
    // and the lasting list exists but is empty. The lasting one fills in place: the same reference
    // shows both cards below.
    EXPECT_FALSE(all->get() || some->get());
    EXPECT_EQ(listed(withNone->get()), "0=none");
    EXPECT_EQ(listed(lasting), "");
    EXPECT_FALSE(ObjectMapRef(200, 1).getObjectMap());

    serveCards();
    Heard heard(withNone->get());
    talk();
    EXPECT_GT(heard.take(), 0);
    EXPECT_EQ(listed(all->get()), "1=wlan1 2=wlan2");
    EXPECT_EQ(listed(some->get()), "2=wlan2");
    EXPECT_EQ(listed(withNone->get()), "0=none 1=wlan1 2=wlan2");
    EXPECT_EQ(listed(lasting), "1=wlan1 2=wlan2");
    EXPECT_TRUE(ObjectMapRef(200, 1).getObjectMap());
}

TEST_F(Holders, TakeThreeNumbersOfALongerPath) {
    CMap& deep = serve(cmap().path(200, 1, 7));
    const unsigned longer[] = {200, 1, 7, 8, 9, noID};
    EXPECT_EQ(cenum(longer)->get(), deep.getMap()->getEnum());
    // The destructor of GenTest closes paths of two numbers, so this one of three has to be closed
    // here.
    deep.getMap()->close();
}

TEST_F(Holders, ReadAListFromTwoSlotsOfTheObject) {
    CMap& type = serveCards();
    fetch(type);
    // Values and names are paired by position, so 30 has no name and shows as "?". Without an
    // object there are no slots to read, and get() gives null.
    CEnum* holder = cenum(slotenum{"Channels", "Names"});
    EXPECT_FALSE(holder->get());
    const Reference<IEnum> list = holder->getFor(type.findObject(1), nullptr);
    EXPECT_EQ(listed(list), "10=a 20=b 30=?");
    EXPECT_FALSE(Reference<IEnum>(holder->getFor(type.findObject(2), nullptr))->name(41, nullptr))
        << "a name without a value is nobody's";

    Heard heard(list);
    // Only the channels change; the names stay a and b, so 50 now takes the first of them.
    router.set(cards, 1, {channels({50})});
    talk();
    EXPECT_EQ(heard.take(), 1);
    EXPECT_EQ(listed(list), "50=a");
}

TEST_F(Holders, FilterAndShiftAListByTheObject) {
    CType& type = typeOf({snumber("Kind").id(2_u32), snumber("Shift").id(5_u32)});
    const Reference<IObject> object = recordOf(type, {kind(1)});
    CEnum* filtered = cenum(enumfilter(
        {"a", "b", "c", "d"},
        {{3}, {1, pslot("Kind", createEqualPredicate(1))}, {2, pslot("Kind", createEqualPredicate(2))}}));
    // The entries come in the order of the rules, not of the base list: 3 has no condition, then 1
    // needs Kind 1. Without an object nothing is filtered out.
    const Reference<IEnum> list = cenum(offsetenum(filtered, "Shift"))->getFor(object, nullptr);
    EXPECT_EQ(listed(filtered->get()), "0=a 1=b 2=c 3=d");
    EXPECT_EQ(listed(list), "3=d 1=b");
    EXPECT_FALSE(list->offers(0));
    EXPECT_EQ(list->tooltip(3), "");

    // The same list follows the object: Kind 2 replaces 1 by 2, and the Shift shows in the
    // tooltip, 3 + 5000 = 5003, while the value itself stays 3.
    object->unpack(sample::Fields{kind(2), shift(5000)});
    EXPECT_EQ(listed(list), "3=d 2=c");
    EXPECT_EQ(list->tooltip(3), "5003");
}

TEST_F(Holders, FollowTheObjectThatAnotherFieldShows) {
    fetch(serveCards());
    const unsigned* place = ::path(200, 1);
    IObjectPane* pane = openSettings({senum("Card").id(6_u32) | values(place)}, {card(1)});
    // A field name that the form does not have gives no list at all.
    EXPECT_FALSE(cenum(remapenum(slotenum{"Channels", "Names"}, "Cart", place))->getFor(settings, pane));
    const Reference<IEnum> list =
        cenum(remapenum(slotenum{"Channels", "Names"}, "Card", place))->getFor(settings, pane);
    Heard heard(list);
    EXPECT_EQ(listed(list), "10=a 20=b 30=?");

    // This 1 is a position counted from 0, not an id, so it picks wlan2.
    choose("Card", 1);
    EXPECT_EQ(heard.take(), 1);
    EXPECT_EQ(listed(list), "40=c");
    router.set(cards, 1, {channels({11})});
    talk();
    // Card 1 is no longer shown. Whether its change was heard is left open, and the count is
    // dropped so that the next check is about card 2 alone.
    heard.take();
    router.set(cards, 2, {channels({41})});
    talk();
    EXPECT_GT(heard.take(), 0);
    EXPECT_EQ(listed(list), "41=c");

    router.change(cards, 2, {});
    // The reload drops the choice made in the form, so the field shows the stored card 1 again,
    // whose channel is 11 by now.
    pane->reload();
    talk();
    EXPECT_EQ(listed(list), "11=a");
}

// The router computes channels from a band and a kind: band * 100 + kind, and the next, which it marks.
class RouterLists : public Holders {
protected:
    static constexpr unsigned compute = 7;

    RouterLists() {
        auto run = [](DemoRouter&, Section&, const Request& request) {
            // Band 2 and kind 1 give 201 and 202 in field 1, and the marked 202 in field 2. The
            // last two arguments of queryenum in computed() name these fields.
            const unsigned first = band.of(request.fields) * 100 + kind.of(request.fields);
            return Answer{.fields = sample::Fields{sample::Numbers{1}({first, first + 1}),
                                                   sample::Numbers{2}({first + 1})}};
        };
        router.add(
            {.path = path, .name = "list", .kind = Section::commandsOnly, .commands = {{compute, run}}});
    }
    CEnum* computed(const char* view = "Band") {
        // Each pair ties a field of the form to the number its value has in the request. The
        // member path hides the function, hence ::path.
        return cenum(queryenum{{{view, band.number}, {"Kind", kind.number}}, ::path(200, 3), compute, 1, 2});
    }
    IObjectPane* openRadio(CEnum* list, const sample::Fields& fields) {
        return openSettings(
            {
                senum("Channel").id(3_u32) | values(list), // before the fields that it depends on
                senum("Band").id(4_u32) | values({{2, "2GHz"}, {5, "5GHz"}}),
                snumber("Kind").id(2_u32) | hidden,
            },
            fields);
    }
    unsigned requests() { return router.getAsked(path, compute).size(); }

    const Path path{200, 3};
};

TEST_F(RouterLists, AskAgainWhenTheFormShowsOtherValues) {
    CEnum* holder = computed();
    EXPECT_EQ(listed(holder->get()), "");
    EXPECT_EQ(enumValueName(holder->get(), 42), "42");

    IObjectPane* pane = openRadio(holder, {channel(202), band(2), kind(1)});
    talk();
    EXPECT_EQ(textOf("Channel"), "202");
    const Reference<IEnum> list = holder->getFor(settings, pane);
    EXPECT_EQ(listed(list), "") << "the router has not answered yet";
    talk();
    EXPECT_EQ(listed(list), "201=201 202=202");
    // One number checks both marks: 0 for 201 and 1 for 202 make 0 * 10 + 1.
    EXPECT_EQ(list->attrs(201) * 10 + list->attrs(202), 1u);
    EXPECT_FALSE(list->name(203, nullptr));

    const unsigned before = requests();
    // The form shows the same values after the reload, so no new request may go out.
    pane->reload();
    talk();
    EXPECT_EQ(requests(), before);
    // Position 1 is 5GHz, and 5 * 100 + 1 = 501.
    choose("Band", 1);
    EXPECT_EQ(listed(list), "501=501 502=502");
}

TEST_F(RouterLists, AskWithTheStoredValueOfAFieldWithoutAnEditor) {
    IObjectPane* pane = openSettings(
        {
            senum("Channel").id(3_u32) | values(computed()),
            senum("Band").id(4_u32) | values({{2, "2GHz"}, {5, "5GHz"}}) | when("never"),
            senum("Kind").id(2_u32) | values({"a", "b"}) | hidden,
            scond("never").on(createBoardPredicate("no such board")) | omitUnless,
        },
        {band(2), kind(1)});
    const Reference<IEnum> list = computed()->getFor(settings, pane);
    // Read for its effect only: this sets the request going, and the answer comes with the next
    // talk.
    listed(list);
    talk();
    EXPECT_EQ(listed(list), "201=201 202=202");
    // Band has no editor because its condition never holds, so the value changes in the object
    // itself, and the owner has to announce it before the list asks again.
    settings->unpack(band(5));
    settings->getOwner()->changed(settings);
    talk();
    EXPECT_EQ(listed(list), "501=501 502=502");
}

TEST_F(RouterLists, CompareWithWhatWasReallyAsked) {
    // Channel gets a fixed list here, so the requests counted below come from the one list under
    // test.
    IObjectPane* pane = openRadio(ValueList({"auto"}).holder, {band(2), kind(1)});
    const Reference<IEnum> list = computed()->getFor(settings, pane);
    listed(list);
    talk();
    auto show = [&](const sample::Fields& fields) {
        settings->unpack(fields);
        pane->reload();
        talk();
    };
    // With Kind unset, Band 5 leads to no request. Once Kind is 1 again, the pair 5 and 1 differs
    // from the last one asked, 2 and 1, and a new request goes out.
    show({kind(noID)});
    show({band(5)});
    EXPECT_EQ(requests(), 1u) << "nothing is asked while a field is unset";
    show({kind(1)});
    EXPECT_EQ(listed(list), "501=501 502=502");

    // A refused request leaves the last good list in place.
    router.refuseNext(compute, ERROR_FAILED);
    show({kind(2)});
    EXPECT_EQ(listed(list), "501=501 502=502");

    // The answer for Kind 3 arrives after the one for Kind 4, and the wait outlasts the delay; 5 *
    // 100 + 4 = 504 has to survive it.
    router.delayNext(compute, 300);
    show({kind(3)});
    show({kind(4)});
    wait(400);
    EXPECT_EQ(listed(list), "504=504 505=505") << "a late answer is of no use";
}

TEST_F(RouterLists, MayGoBeforeTheAnswerComes) {
    router.delayNext(compute, 300);
    openRadio(computed(), {band(2), kind(1)});
    talk();
    EXPECT_GT(requests(), 0u);
    closeAll();
    // Waits past the delay, so that the answer arrives when the form and its list are gone.
    wait(400);
}

TEST_F(RouterLists, CarryTheObjectsId) {
    const Reference<IObject> object = recordOf(typeOf({}), {});
    // The query names no view, yet the request carries the object's own id, here 1.
    listed(cenum(queryenum{{{nullptr, 0}}, ::path(200, 3), compute, 1})->getFor(object, nullptr));
    talk();
    ASSERT_EQ(requests(), 1u);
    EXPECT_EQ(router.getAsked(path, compute)[0].getU32(STD_ID), 1u);
}

TEST_F(RouterLists, NeedTheirViews) {
    IObjectPane* pane = openRadio(ValueList({"auto"}).holder, {});
    const Reference<IEnum> list = computed("Bend")->getFor(settings, pane);
    // A wrong view name passes getFor and is refused only when the list is read and time moves on.
    EXPECT_REFUSED((listed(list), testdesk::advance(50)), "unknown view <Bend>");
}

} // namespace
