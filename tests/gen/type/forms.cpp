#include "api/routing/inturn.h"
#include "tests/gen/gentest.h"

namespace {

constexpr sample::Text name{1};
constexpr sample::Number kind{2}, mtu{3}, rate{4};

class DeclaredForms : public GenTest {
protected:
    CMap& servePorts(SlotRows rows, std::initializer_list<sample::Fields> samples) {
        router.add({.path = path, .name = "port"}, samples);
        return serve(cmap("Port").path(200, 1) | with({sstring("Name").id(1_string), sdynamic()}) |
                     with(rows) | named("Port", "Name", "port"));
    }

    // "absent", "disabled", "read-only" or "editable"
    std::string stateOf(const string& label) {
        IWindow* widget = field(label);
        if (!widget) return "absent";
        if (!widget->isEnabled()) return "disabled";
        const std::string before = textOf(label);
        click(widget);
        testdesk::type("1");
        if (textOf(label) == before) return "read-only";
        enter(label, before);
        return "editable";
    }
};

TEST_F(DeclaredForms, EditAnObjectAndNameANewOne) {
    CMap& ports = servePorts({snumber("MTU").id(3_u32) | def(1500)}, {{name("port1"), mtu(1400)}});
    openForm(ports, 1);
    EXPECT_EQ(front()->getText(), "Port <port1>");
    enter("MTU", "9000");
    press("OK");
    EXPECT_TRUE(asked(CMD_SETOBJ).back().includes(sample::Fields{sample::id(1), name("port1"), mtu(9000)}));

    openNewForm(ports);
    EXPECT_EQ(front()->getText(), "New Port");
    press("OK");
    EXPECT_TRUE(asked(CMD_ADDOBJ).back().includes(sample::Fields{name("port2"), mtu(1500)}));
}

TEST_F(DeclaredForms, KeepTheNameThatAnObjectHas) {
    CMap& ports = servePorts({snumber("MTU").id(3_u32)}, {{name("lan")}});
    openForm(ports, 1);
    press("Copy");
    press("OK");
    EXPECT_EQ(name.of(asked(CMD_ADDOBJ).back()), "port1") << "a copy needs a name of its own";

    path = {200, 2};
    router.add({.path = path, .name = "board", .kind = Section::item}, {{name("home"), mtu(1400)}});
    CItem& board =
        serve(citem("Board").path(200, 2) | with({sstring("Name").id(1_string), snumber("MTU").id(3_u32)}) |
              named("Board", "Name", "board"));
    for (const char* newMTU : {"1401", "1402"}) {
        openForm(board);
        enter("MTU", newMTU);
        press("OK");
        EXPECT_EQ(name.of(asked(CMD_SET).back()), "home");
    }
}

TEST_F(DeclaredForms, ShowAUnitOnce) {
    CMap& ports = servePorts(
        {
            snumber("MTU").id(3_u32) | unit("bytes"), snumber("Rate").id(4_u32) | unit("ms") | readOnly,
            sdecimal("Kind").id(2_u32) | unit("p/s"), // which nobody can type
        },
        {{mtu(68), rate(12), kind(1234)}});
    openForm(ports, 1);
    EXPECT_EQ(textOf("MTU") + "|" + textOf("Rate") + "|" + textOf("Kind"), "68|12 ms|1 234 p/s");
    EXPECT_TRUE(find("bytes"));
    EXPECT_FALSE(find("ms") || find("p/s"));
    press("OK");
    EXPECT_FALSE(isOpen());
}

TEST_F(DeclaredForms, DecideSomeConditionsOnce) {
    CMap& ports = servePorts(
        {
            snumber("Kind").id(2_u32),
            snumber("MTU").id(3_u32) | when("present"),
            snumber("Rate").id(4_u32) | when("writable"),
            scond("present").on("Kind", createEqualPredicate(1)) | omitUnless,
            scond("writable").on("Kind", createEqualPredicate(1)) | readOnlyUnless,
        },
        {{kind(1)}, {kind(2)}});
    openForm(ports, 1);
    enter("Kind", "2");
    EXPECT_EQ(stateOf("MTU") + " " + stateOf("Rate"), "editable editable");
    press("Cancel");
    openForm(ports, 2);
    EXPECT_EQ(stateOf("MTU") + " " + stateOf("Rate"), "absent read-only");
}

TEST_F(DeclaredForms, SendWhatTheyShowAlthoughTheSameSaveEndsItsCondition) {
    CMap& ports = servePorts({snumber("Kind").id(2_u32) | def(1), snumber("MTU").id(3_u32) | when("present"),
                              scond("present").on("Kind", createEqualPredicate(1)) | omitUnless},
                             {{kind(1), mtu(1400)}});
    const auto sendBoth = [&](unsigned command) {
        enter("MTU", "9000");
        enter("Kind", "2");
        press("OK");
        ASSERT_FALSE(asked(command).empty());
        EXPECT_TRUE(asked(command).back().includes(sample::Fields{kind(2), mtu(9000)}));
    };
    openForm(ports, 1);
    sendBoth(CMD_SETOBJ);
    openForm(ports, 1);
    EXPECT_EQ(stateOf("MTU"), "absent");
    closeAll();
    openNewForm(ports);
    sendBoth(CMD_ADDOBJ);
    openNewForm(ports);
    press("Apply");
    sendBoth(CMD_SETOBJ);
}

TEST_F(DeclaredForms, SendWhatTheyHaveShownAlsoWhenTheyAreClosedMeanwhile) {
    CMap& ports = servePorts({snumber("Kind").id(2_u32), snumber("MTU").id(3_u32) | when("present"),
                              scond("present").on("Kind", createEqualPredicate(1)) | omitUnless},
                             {{kind(1), mtu(1400)}});
    constexpr unsigned undo = 0x80001, history[] = {17, noID};
    for (const bool isOpenedAgain : {false, true}) {
        SCOPED_TRACE(isOpenedAgain);
        router.set(*router.objects.find(path, false), 1, {kind(1), mtu(1400)});
        talk();
        openForm(ports, 1);
        router.delayNext(undo, 3000);
        requestInTurn(undo, history, {}, nullptr, Deed::history);
        enter("MTU", "9000");
        enter("Kind", "2");
        press("Apply");
        closeAll();
        if (isOpenedAgain) openForm(ports, 1);
        router.asked.clear();
        testdesk::advance(3000);
        talk();
        ASSERT_FALSE(asked(CMD_SETOBJ).empty());
        EXPECT_TRUE(asked(CMD_SETOBJ).back().includes(sample::Fields{kind(2), mtu(9000)}));
    }
}

TEST_F(DeclaredForms, LeaveAloneWhatAnEditHasShownAndHiddenAgain) {
    constexpr unsigned unnamed = 7;
    CMap& ports = servePorts({senum("Kind").id(2_u32) | values({"a", "b"}),
                              senum("Rate").id(4_u32) | values({"low", "high"}) | radio | when("b"),
                              scond("b").on("Kind", createEqualPredicate(1)) | hideViews},
                             {{kind(0), rate(unnamed)}});
    openForm(ports, 1);
    for (int steps : {1, -1}) choose("Kind", steps);
    press("OK");
    EXPECT_TRUE(asked(CMD_SETOBJ).back().includes(sample::Fields{kind(0), rate(unnamed)}));
}

TEST_F(DeclaredForms, SendAnEditAlsoWhenItsFieldStandsInTwoPlaces) {
    CMap& ports =
        servePorts({senum("Kind").id(2_u32) | values({"a", "b"}), snumber("MTU").id(3_u32),
                    salias("MTU") | when("b"), scond("b").on("Kind", createEqualPredicate(1)) | hideViews},
                   {{kind(0), mtu(1400)}});
    openForm(ports, 1);
    choose("Kind", 1);
    enter("MTU", "9000");
    press("OK");
    EXPECT_TRUE(asked(CMD_SETOBJ).back().includes(sample::Fields{kind(1), mtu(9000)}));
}

TEST_F(DeclaredForms, GiveACopyWhatItsOriginalHas) {
    constexpr unsigned gone = 7;
    CMap& ports = servePorts({senum("Rate").id(4_u32) | values({"low", "high"})}, {{rate(gone)}});
    openForm(ports, 1);
    const std::string shown = textOf("Rate");
    press("Copy");
    EXPECT_EQ(textOf("Rate"), shown);
    press("OK");
    ASSERT_EQ(asked(CMD_ADDOBJ).size(), 1u);
    EXPECT_EQ(rate.of(asked(CMD_ADDOBJ)[0]), gone);
}

TEST_F(DeclaredForms, FollowLiveConditionsAlongTheirAlternatives) {
    CMap& ports = servePorts(
        {
            senum("Kind").id(2_u32) | values({"a", "b", "c", "d"}),
            snumber("MTU").id(3_u32) | when("b"),
            snumber("Rate").id(4_u32) | when("not a"),
            scond("b").on("Kind", createEqualPredicate(1)).orOn("x"),
            scond("x").on("Kind", createEqualPredicate(9)).orOn("d"),
            scond("d").on("Kind", createEqualPredicate(3)),
            scond("not a").on("Kind", createNotEqualPredicate(0)) | hideViews,
        },
        {{kind(0)}, {kind(0), sample::dynamic}});
    openForm(ports, 1);
    for (const char* expected :
         {"disabled absent", "editable editable", "disabled editable", "editable editable"}) {
        EXPECT_EQ(stateOf("MTU") + " " + stateOf("Rate"), expected) << textOf("Kind");
        choose("Kind", 1);
    }
    press("Cancel");

    openForm(ports, 2);
    EXPECT_EQ(stateOf("MTU") + " " + stateOf("Rate"), "read-only absent") << "a read-only form only hides";
}

TEST_F(DeclaredForms, PassOverAnAlternativeThatIsDecidedOnce) {
    CMap& ports = servePorts(
        {
            senum("Kind").id(2_u32) | values({"a", "b"}),
            snumber("MTU").id(3_u32) | when("writable"),
            scond("writable").on("Kind", createEqualPredicate(0)).orOn("b") | readOnlyUnless,
            scond("b").on("Kind", createEqualPredicate(1)),
        },
        {{kind(0)}});
    openForm(ports, 1);
    EXPECT_EQ(stateOf("MTU"), "disabled");
    choose("Kind", 1);
    EXPECT_EQ(stateOf("MTU"), "editable");
}

TEST_F(DeclaredForms, SendWhatAConditionKeepsAsItCame) {
    auto kept = []() -> SNumber& { return snumber("MTU").id(3_u32) | optional | when("a"); };
    Slot* const places[] = {
        &kept(),
        &(stuple("MTU") | sideBySide | with({snumber().id(4_u32), kept()})),
        &sopt("MTU").id(1_bool).slot(kept()),
        &snot("MTU").id(1_bool).slot(kept()),
    };
    unsigned number = 0;
    for (Slot* place : places) {
        SCOPED_TRACE(++number);
        path = {201, number};
        router.add({.path = path, .name = "port", .kind = Section::item}, {{mtu(1400), sample::Flag{1}}});
        openForm(serve(citem("Port").path(201, number) |
                       with({senum("Kind").id(2_u32) | values({"a", "b"}), *place,
                             scond("a").on("Kind", createEqualPredicate(0)) | hideViews | keepsValues})));
        choose("Kind", 1);
        press("OK");
        ASSERT_EQ(asked(CMD_SET).size(), 1u);
        EXPECT_EQ(mtu.of(asked(CMD_SET)[0]), 1400u);
    }
}

TEST_F(DeclaredForms, AreReadOnlyForDynamicObjectsOfEveryKindAndWithoutTheRight) {
    router.add({.path = path, .name = "port"}, {{kind(1), sample::dynamic}, {kind(1)}});
    CMap& all = serve(cmap("Port").path(200, 1).generic("ports with rights", "Kind") | title("Port") |
                      with({snumber("Kind").id(2_u32) | hidden, sdynamic()}));
    serve(cmap("Serial").inherit("ports with rights", 1) | with({snumber("Rate").id(4_u32)}));
    for (auto [id, expected] : {std::pair{1, "read-only"}, {2, "editable"}}) {
        openForm(all, id);
        EXPECT_EQ(stateOf("Rate"), expected);
        closeAll();
    }

    router.add({.path = {200, 2}, .name = "port", .access = Section::readOnly}, {{rate(1)}});
    openForm(serve(cmap().path(200, 2) | title("Port") | with({snumber("Rate").id(4_u32)})), 1);
    EXPECT_EQ(stateOf("Rate"), "read-only");
}

TEST_F(DeclaredForms, AreReadOnlyWhereTheTypeIs) {
    openForm(servePorts({snumber("Rate").id(4_u32)}, {{rate(1)}}) | readOnly, 1);
    EXPECT_EQ(stateOf("Rate"), "read-only");
}

TEST_F(DeclaredForms, ThatOpenBeforeTheRightsAreKnownTurnReadOnlyWithoutThem) {
    router.add({.path = {200, 1}, .name = "port", .access = Section::readOnly}, {{rate(1)}});
    router.add({.path = {200, 2}, .name = "bus", .kind = Section::item, .access = Section::readOnly},
               {{rate(1)}});
    router.add({.path = {200, 3}, .name = "hub", .kind = Section::item}, {{rate(1)}});
    const auto openLate = [&](const std::function<IObject*()>& getObject) {
        router.delayNext(CMD_GETPOLICIES, 500);
        openWindow(getObject(), nullptr);
        talk();
        enter("Rate", "7");
        wait(500);
        const std::string shown = textOf("Rate") + " " + stateOf("Rate");
        closeAll();
        return shown;
    };
    const auto item = [&](unsigned number) {
        return serve(citem("Bus").path(200, number) | with({snumber("Rate").id(4_u32)})).getObject(false);
    };
    CMap& ports = serve(cmap().path(200, 1) | title("Port") | with({snumber("Rate").id(4_u32)}));
    EXPECT_EQ(openLate([&] { return fetch(ports), ports.findObject(1); }), "1 read-only");
    EXPECT_EQ(openLate([&] { return item(2); }), "1 read-only");
    EXPECT_EQ(openLate([&] { return item(3); }), "7 editable");
}

TEST_F(DeclaredForms, CanBeFilledInByWhoMayOnlyAdd) {
    for (const bool isKnown : {false, true}) {
        SCOPED_TRACE(isKnown ? "the rights are known" : "the rights come later");
        path = {200, unsigned(1 + isKnown)};
        router.add({.path = path, .name = "port", .access = Section::addable}, {{rate(1)}});
        CMap& ports =
            serve(cmap().path(200, 1 + isKnown) | title("Port") | with({snumber("Rate").id(4_u32)}));
        fetch(ports);
        if (isKnown) {
            openForm(ports, 1);
            EXPECT_EQ(stateOf("Rate"), "read-only");
            closeAll();
        }
        openNewForm(ports);
        EXPECT_EQ(stateOf("Rate"), "editable");
        enter("Rate", "7");
        press("OK");
        ASSERT_EQ(asked(CMD_ADDOBJ).size(), 1u);
        EXPECT_EQ(rate.of(asked(CMD_ADDOBJ)[0]), 7u);
        router.asked.clear();
    }
}

TEST_F(DeclaredForms, DoNotOpenForAnObjectWithoutAName) {
    router.add({.path = path, .name = "port"}, {{rate(1)}});
    openForm(serve(cmap("Port").path(200, 1) | with({snumber("Rate").id(4_u32)})), 1);
    EXPECT_FALSE(isOpen());
}

TEST_F(DeclaredForms, LayAGridOutInBlocks) {
    SSlotGrid& grid = sslotGrid("Collect");
    unsigned number = 10;
    for (const char* label : {"a", "b", "c", "d", "e"}) grid.add(snumber(label).id(nv::u32_id(++number)));
    openForm(servePorts({grid}, {{sample::Number{15}(5)}}), 1);
    auto place = [&](const char* label) {
        const Rect area = field(label)->getClientAreaBounds();
        return field(label)->toScreen({area.left, area.top});
    };
    EXPECT_TRUE(place("a").x == place("b").x && place("a").x == place("e").x && place("c").x == place("d").x);
    EXPECT_TRUE(place("a").y == place("c").y && place("a").y < place("b").y && place("b").y < place("e").y);
    EXPECT_LT(place("a").x, place("c").x);
    enter("d", "4");
    press("OK");
    EXPECT_TRUE(
        asked(CMD_SETOBJ).back().includes(sample::Fields{sample::Number{14}(4), sample::Number{15}(5)}));
}

TEST_F(DeclaredForms, HideAGridWithItsFrame) {
    openForm(servePorts({senum("Kind").id(2_u32) | values({"a", "b"}),
                         sslotGrid("Collect").add(snumber("MTU").id(3_u32)) | when("a"),
                         scond("a").on("Kind", createEqualPredicate(0)) | hideViews},
                        {{kind(0)}}),
             1);
    auto isFrameShown = [&] {
        return std::ranges::any_of(shownBelow(front()),
                                   [](IWindow* each) { return each->getText() == "Collect"; });
    };
    EXPECT_TRUE(isFrameShown() && field("MTU"));
    choose("Kind", 1);
    EXPECT_FALSE(isFrameShown() || field("MTU"));
}

} // namespace
