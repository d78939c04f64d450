// Slots that are made of others: modifiers, tuples, unions and sections.

#include "tests/gen/slots/valuetest.h"

namespace valuetest {
namespace {

// The number in braces is the id of the field. Ids are counted apart by type, so given{1},
// number{1} and text{1} are three fields. An IPv4 address shares its ids with the numbers, though:
// second(0) is also what an empty address in 2_be32 sends.
constexpr Flag given{1}, negated{2};
constexpr Number number{1}, second{2}, third{3};
constexpr Text text{1};
constexpr Address address{1};
constexpr Address6 address6{2};
using CompositeSlots = ValueTest;

// Builds new slots at each call, so that no two unions share their alternatives.
SlotList& eitherAddress() { return slotList() | with({sipAddress().id(1_be32), sip6Address().id(2_addr6)}); }

// clang-format off
TEST_F(CompositeSlots, Modifiers) {
    // A case gives the fields that come, what cell and form show for them, and in changes what the
    // user does with what is then sent. In the matcher, given, negated and 80 show as "!80".
    // Ticking and typing 81 clears negated; upperButton switches the option off, which sends
    // given(false) but still sends negated and 80. With idInv the flag is turned round, so given
    // means off. An option without an id is on when its value has come, and switching it off sends
    // no field at all. An option that is off shows as "()".
    expectAsDeclared({
        {.slot = sopt("matcher").id(1_bool).slot(snot().id(2_bool).slot(snumber().id(1_u32))),
         .came = {given, negated, number(80)}, .cell = "!80", .form = "[x]|80",
         .changes = {{{tick(), "81"}, {given, negated(false), number(81)}}, {{upperButton()}, {given(false), negated, number(80)}}},
         .readOnlyForm = "(!80)", .newForm = "()", .newSent = {given(false), negated(false), number(0)},
         .filters = {{IFilter::Is, "80", "81"}}},
        {.slot = sopt("off").idInv(1_bool).slot(senum().id(1_u32) | values(interfaces()) | unit("up")),
         .came = {given, number(0)}, .cell = "", .form = "()", .changes = {{{upperButton()}, {given(false), number(1)}}},
         .readOnlyForm = "()"},
        {.slot = sopt("on at first").id(1_bool).slot(snumber().id(1_u32) | def(3) | unit("s")) | def(true),
         .came = {given, number(1)}, .cell = "1", .form = "1|s", .readOnlyForm = "(1 s)",
         .newForm = "3|s", .newSent = {given, number(3)}},
        {.slot = sopt("by presence").slot(sstring().id(1_string)), .came = {text("a")}, .cell = "a",
         .changes = {{{upperButton()}, {}}}, .newForm = "()"},
        {.slot = sopt("option by presence").slot(sopt().id(1_bool).slot(snumber().id(1_u32))), .came = {given}, .cell = "0",
         .form = "0", .kept = Fields{given, number(0)}, .changes = {{{upperButton()}, {given(false), number(0)}}}, .readOnlyForm = "(0)"},
        {.slot = sopt("tuple by presence").slot(stuple() | with({snumber().id(1_u32), snumber().id(2_u32)})),
         .came = {number(1), second(2)}, .cell = "1/2", .changes = {{{upperButton()}, {}}}, .readOnlyForm = "(1/2)"},
        {.slot = snot("negated tuple").id(2_bool).slot(stuple() | sideBySide | with({snumber().id(1_u32), snumber().id(2_u32)})),
         .came = {negated, number(1), second(2)}, .cell = "!1/2", .form = "[x]|1|/|2", .readOnlyForm = "(!1/2)"},
        {.slot = snot("alone").id(2_bool), .came = {negated}, .cell = "yes", .form = "[x] alone",
         .changes = {{{tick()}, {negated(false)}}}},
    });
}

// A tuple is one text with a separator between its parts, unless sideBySide gives each part an
// editor of its own. One text must be split again when it is typed, so "4/x/6" is refused as a
// whole because of its middle part.
TEST_F(CompositeSlots, Tuples) {
    // A part that is only read locks the whole text, as in "(1/a/2)", and isn't sent back, while
    // its neighbours 1 and 2 are. An optional part that is zero disappears from the text together
    // with its separator and unit, so 1 and 0 give "1s" and not "1s/0ms". An option at the end may
    // be left out when typing: "1/5" leaves it off and sends its old 9 along, but "1/2/3" switches
    // it on with the value 3.
    expectAsDeclared({
        {.slot = stuple("one text") | unit("dBm") | with({sinteger().id(1_u32), sinteger().id(2_u32), sinteger().id(3_u32)}),
         .came = {number(-1), second(2), third(3)}, .cell = "-1/2/3", .form = "-1/2/3|dBm",
         .changes = {{{"4/5/6"}, {number(4), second(5), third(6)}}}, .refused = {"4/x/6"}, .readOnlyForm = "(-1/2/3 dBm)"},
        {.slot = stuple("two editors") | sideBySide | separator("-") | with({snumber("a").id(1_u32), snumber("b").id(2_u32)}),
         .came = {number(1), second(2)}, .cell = "1|2", .form = "1|-|2", .changes = {{{typeIn(1, "7")}, {number(1), second(7)}}},
         .refused = {"x"}, .readOnlyForm = "(1)|-|(2)"},
        {.slot = stuple("read") | sideBySide | readOnly | with({snumber().id(1_u32) | readOnly, snumber().id(2_u32)}),
         .came = {number(1), second(2)}, .cell = "1|2", .form = "(1/2)", .kept = Fields{second(2)}},
        {.slot = stuple("prefixed") | prefix("0x") | separator(".") | with({snumber().id(1_u32) | hexadecimal, sstring().id(1_string)}),
         .came = {number(0x8000), text("a")}, .cell = "0x8000.a", .form = "(0x8000.a)"},
        {.slot = stuple("absent part") | with({snumber().id(1_u32) | unit("s"), snumber().id(2_u32) | optional | unit("ms")}),
         .came = {number(1), second(0)}, .cell = "1s", .form = "(1s)"},
        {.slot = stuple("single") | with({snumber().id(1_u32)}), .came = {number(4)}, .cell = "4",
         .changes = {{{"5"}, {number(5)}}}},
        {.slot = stuple("one with a text") | with({snumber().id(1_u32), sseparator()}), .came = {number(4)}, .cell = "4"},
        {.slot = stuple("option in a text") | with({snumber().id(1_u32), snumber().id(2_u32), sopt().id(1_bool).slot(snumber().id(3_u32))}),
         .came = {number(1), second(2), given(false), third(9)}, .cell = "1/2",
         .changes = {{{"1/5"}, {number(1), second(5), given(false), third(9)}}, {{"1/2/3"}, {number(1), second(2), given, third(3)}}}},
        {.slot = stuple("part that is only read") | with({snumber().id(1_u32), sstring().id(1_string) | readOnly, snumber().id(2_u32)}),
         .came = {number(1), text("a"), second(2)}, .cell = "1/a/2", .form = "(1/a/2)", .kept = Fields{number(1), second(2)}},
        {.slot = stuple("empty"), .form = ""},
    });
}

TEST_F(CompositeSlots, Unions) {
    // Typed text goes to the first alternative in declared order that accepts it. For the
    // selector, "65000:6" fits choice 2, which is declared first, so 2 goes into field 3, 65000
    // into field 4 and 6 into field 2. Alternatives that are only read or only shown are passed
    // over, so "7" lands in the string although a number stands before it. A selector that no
    // choice knows, such as 9, goes back unchanged without the other fields. With options as
    // alternatives, choosing one switches the other off but still sends its value.
    expectAsDeclared({
        {.slot = sunion("plain") | with({eitherAddress()}), .came = {address6("::1")}, .cell = "::1",
         .kept = Fields{address(0u), address6("::1")}, .changes = {{{"10.0.0.1"}, {address("10.0.0.1"), address6("::")}}},
         .refused = {"x"}},
        {.slot = sunion("kept") | keepsChoice | hostNames | with({eitherAddress()}),
         .came = {address("10.0.0.1"), address6("::1")}, .cell = "10.0.0.1", .kept = Fields{address("10.0.0.1")},
         .changes = {{{"::2"}, {address6("::2")}}}, .newForm = "0.0.0.0", .newSent = {address(0u)},
         .filters = {{IFilter::In, "10.0.0.0/8", "11.0.0.0/8"}}},
        {.slot = sunion("absent") | keepsChoice | optional | with({eitherAddress()}), .cell = "", .form = "()",
         .changes = {{{upperButton(), "::2"}, {address6("::2")}}}, .newForm = "()"},
        {.slot = sunion("cleared") | keepsChoice | optional | with({eitherAddress()}), .came = {address(0u)}, .cell = "",
         .form = "()"},
        {.slot = sunion("own values") | keepsChoice | choice(7, snumber().id(1_u32)) | choice(5, sstring().id(1_string)),
         .came = {text("a")}, .cell = "a", .changes = {{{"3"}, {number(3)}}}},
        {.slot = sunion("selector").id(3_u32)
             | choice(2, stuple() | separator(":") | with({sas().id(4_u32), snumber().id(2_u32)}))
             | choice(1, stuple() | separator(":") | with({sipAddress().id(1_be32), snumber().id(2_u32)})),
         .came = {third(1), address("10.0.0.1"), second(5)}, .cell = "10.0.0.1:5",
         .changes = {{{"65000:6"}, {third(2), Number{4}(65000), second(6)}}}},
        {.slot = sunion("unknown selector").id(3_u32) | with({snumber().id(1_u32)}), .came = {third(9), number(4)},
         .cell = "0", .kept = Fields{third(9)}},
        {.slot = sunion("boolean selector").id(1_bool) | with({snumber().id(1_u32), sstring().id(1_string)}),
         .came = {given, text("a")}, .cell = "a", .changes = {{{"3"}, {given(false), number(3)}}}},
        {.slot = sunion("first is only read") | with({snumber().id(1_u32) | readOnly, sstring().id(1_string), sipAddress().id(2_be32)}),
         .came = {number(5), text("a")}, .cell = "5", .kept = Fields{text("a"), second(0)},
         .changes = {{{"7"}, {text("7"), second(0)}}}},
        {.slot = sunion("first is only shown") | optional | with({sbytes().id(1_u32), sipAddress().id(2_be32)}),
         .came = {number(40960)}, .cell = "40.0 KiB", .kept = Fields{number(40960), second(0)},
         .changes = {{{"10.0.0.1"}, {number(0), Address{2}("10.0.0.1")}}, {{upperButton()}, {number(0), second(0)}}}},
        {.slot = sunion("options") | optional | with({sopt().id(1_bool).slot(snumber().id(1_u32)), sopt().id(2_bool).slot(sstring().id(1_string))}),
         .came = {given(false), number(7), negated, text("a")}, .cell = "a",
         .changes = {{{"b"}, {given(false), number(7), negated, text("b")}}, {{"5"}, {given, number(5), negated(false), text("a")}},
                     {{upperButton()}, {given(false), number(7), negated(false), text("a")}}}},
        {.slot = sunion("first can't be typed") | with({stuple() | with({snumber().id(1_u32) | readOnly}), sstring().id(1_string)}),
         .came = {number(0), text("a")}, .cell = "a", .kept = Fields{text("a")}, .changes = {{{"7"}, {text("7")}}}},
        {.slot = sunion("last is edited") | with({sstring().id(1_string) | readOnly, senum().id(1_u32) | values(interfaces())}),
         .came = {text("loaded"), number(1)}, .cell = "loaded", .form = "<ether1>", .kept = Fields{number(1)},
         .changes = {{{pickNext()}, {number(2)}}}, .readOnlyForm = "(loaded)"},
    });
}

// A value such as 40960 shows as "40.0 KiB", which no alternative would accept as typed text.
// Saving another field must still work, so text that the user hasn't touched may not be judged.
TEST_F(CompositeSlots, AUnionMayHoldAValueThatNobodyCanType) {
    const struct {
        const char* name;
        Slot& slot;
        Fields came;
    } cases[] = {
        {"shown only", sunion("Limit") | keepsChoice | with({sbytes().id(1_u32), sipAddress().id(2_be32)}), {number(40960)}},
        {"host names", sunion("Limit") | keepsChoice | hostNames | with({sbytes().id(1_u32), sipAddress().id(2_be32)}), {number(40960)}},
        {"suggestions", sunion("Limit") | keepsChoice | with({sbytes().id(1_u32), snumber().id(2_u32) | values({{7, "seven"}})}), {number(40960)}},
        {"nested", sunion("Limit") | keepsChoice | with({sunion() | keepsChoice | with({sbytes().id(1_u32), snumber().id(2_u32)}), sipAddress().id(4_be32)}), {number(40960)}},
        {"option in a text", sunion("Limit") | keepsChoice | with({sopt().id(1_bool).slot(sunion() | with({sbytes().id(1_u32), snumber().id(2_u32)})), sipAddress().id(4_be32)}), {given, number(40960), second(0)}},
        {"tuple", stuple("Limit") | with({sunion() | with({sbytes().id(1_u32), snumber().id(2_u32)}), snumber().id(4_u32)}), {number(40960), second(0), Number{4}(1)}},
        {"negated", sunion("Limit") | keepsChoice | with({snot().id(1_bool).slot(snumber().id(1_u32)), sipAddress().id(2_be32)}), {given, number(80)}},
    };
    for (const auto& [name, slot, came] : cases) {
        SCOPED_TRACE(name);
        // Port comes first, so the plain "5" typed below goes to it and the slot under test is
        // editor 1.
        const Reference<IObject> record = recordOf(typeOf({snumber("Port").id(3_u32) | atMost(9), slot}), came);
        open(record);
        user({"5"});
        EXPECT_TRUE(pane->apply(false));
        // The record has to send exactly what came, with only the port added. A union that read
        // its own text again would lose or change its value here.
        Fields sent = came;
        third.set(sent, 5);
        EXPECT_TRUE(sendsExactly(record, sent));
        user({typeIn(1, "x")});
        EXPECT_FALSE(pane->apply(false)) << "what is typed is still judged";
    }
}

// What isn't sent can't be edited.
TEST_F(CompositeSlots, PartsThatTheirConditionLeavesOutAreNotInTheForm) {
    // Field 1 stands under the condition and field 2 doesn't. They are made by functions because
    // each case needs slots of its own.
    const auto part = []() -> SNumber& { return snumber().id(1_u32) | when("some"); };
    const auto kept = []() -> SNumber& { return snumber().id(2_u32); };
    const struct {
        const char* name;
        SlotRow row;
        const char* form;
        // Left empty for the cases in which typing 7 isn't tried.
        Fields sentFor7;
    } cases[] = {
        {"alias", slotList() | with({snumber("Part").id(1_u32) | when("some"), salias("Part")}), "", {}},
        {"autoset", sautoset("Part") | wrapping(part()), "", {}},
        {"grid", sslotGrid("Grid") | with({part(), kept()}), "6", {second(7)}},
        {"option", sopt("Option").id(1_bool).slot(part()), "", {}},
        {"negation", snot("Not").id(1_bool).slot(part()), "", {}},
        {"negated option", sopt("Option").id(1_bool).slot(snot().id(2_bool).slot(part())), "", {}},
        {"tuple", stuple("Tuple") | with({part(), kept(), snumber().id(4_u32)}), "6/0", {}},
        {"tuple of one", stuple("Tuple") | with({part(), kept()}), "6", {second(7)}},
        {"two editors", stuple("Tuple") | sideBySide | with({part(), kept()}), "6", {second(7)}},
        {"union", sunion("Union") | with({part(), kept()}), "6", {second(7)}},
        {"union with suggestions", sunion("Union") | with({part(), kept() | values({{7, "seven"}})}), "6", {second(7)}},
        {"pairs", smultiTuple("Pairs") | with({smultiNumber().id(1_u32s) | when("some") | of(snumber()), smultiNumber().id(2_u32s) | of(snumber())}), "", {}},
        {"union of none", sunion("Union") | with({part()}), "", {}},
    };
    for (const auto& [name, row, form, sentFor7] : cases) {
        SCOPED_TRACE(name);
        // No Kind comes with the record, so it isn't 1, the condition fails and omitUnless takes
        // the part out. With parts 2 and 4 left, the tuple shows "6/0"; with only one left there
        // is no separator either. A modifier round a part that is left out goes with it, even
        // though its flag has come as set.
        CType& type = typeOf({snumber("Kind").id(3_u32) | hidden, row, scond("some").on("Kind", createEqualPredicate(1)) | omitUnless});
        const Reference<IObject> record = recordOf(type, {number(5), second(6), given, negated});
        open(record, true);
        EXPECT_EQ(shown(), *form ? "(" + std::string(form) + ")" : "");
        std::string cells;
        // The cells of all columns together must give the same text as the form, so table and form
        // can't disagree about which parts are there.
        for (const DeclaredColumn& column : columnsOf(type)) cells += column.renderer->getText(record);
        EXPECT_EQ(cells, form);
        open(record);
        EXPECT_EQ(shown(), form);
        // Skips the cases that have nothing to edit, and the tuple of two remaining parts, for
        // which a single 7 isn't a whole text.
        if (!sentFor7.includes(second(7))) continue;
        user({"7"});
        ASSERT_TRUE(pane->apply(false));
        // Asks only for the edited field, so other fields may be sent as well.
        EXPECT_TRUE(sentBy(record).includes(sentFor7));
        EXPECT_EQ(shown(), "7");
    }
}

// Here the condition only locks the part, so its value stays visible in parentheses. Parts with
// editors of their own stay editable beside it, as in "(5)|6", but a tuple in one text is locked
// as a whole: "(6/5/0)".
TEST_F(CompositeSlots, PartsThatTheirConditionLocksAreOnlyRead) {
    const auto part = []() -> SNumber& { return snumber().id(1_u32) | when("some"); };
    const std::pair<SlotRow, const char*> cases[] = {
        {slotList() | with({snumber("Part").id(1_u32) | when("some") | unit("s"), salias("Part")}), "(5 s)|(5 s)"},
        {sautoset("Part") | wrapping(part()), "(5)"},
        {sslotGrid("Grid") | with({part(), snumber().id(2_u32)}), "(5)|6"},
        {sopt("Option").id(1_bool).slot(part() | unit("s")), "(5 s)"},
        {snot("Not").id(1_bool).slot(part()), "[x]|(5)"},
        {stuple("Tuple") | sideBySide | with({part(), snumber().id(2_u32)}), "(5)|/|6"},
        {stuple("Tuple") | with({snumber().id(2_u32), part(), snumber().id(4_u32)}), "(6/5/0)"},
        {sunion("Union") | with({part(), sstring().id(1_string)}), "(5)"},
    };
    for (const auto& [row, form] : cases) {
        // Kind doesn't come here either, so the condition fails; readOnlyUnless makes that a lock
        // where omitUnless would remove the part.
        CType& type = typeOf({snumber("Kind").id(3_u32) | hidden, row, scond("some").on("Kind", createEqualPredicate(1)) | readOnlyUnless});
        open(recordOf(type, {number(5), second(6), given}));
        EXPECT_EQ(shown(), form);
    }
}
// clang-format on

TEST(CompositeRecords, AnOptionWithoutAFieldIsSwitchedOnBySettingItsValue) {
    CType& type = typeOf({snumber("Before").id(2_u32), sopt("Password").slot(sstring().id(1_string))});
    const Reference<IObject> record = recordOf(type, {text("old")});
    // A message without the password means that the option is off, so the old text must not stay.
    record->unpack({});
    EXPECT_EQ(slotText(record, "Password"), "");

    const string password = "new";
    // The value is set through the packer by its field id, without a form. With no flag to set,
    // this alone has to switch the option on, or the new password wouldn't be sent.
    ASSERT_TRUE(record->getPacker()->set(id2unsigned(1_string), record, &password));
    EXPECT_TRUE(sendsExactly(record, {second(0), text("new")}));
}

TEST(CompositeRecords, NoFilterFindsTheValueOfAnOptionThatIsOff) {
    CType& type = typeOf({sopt("Port").id(1_bool).slot(snumber().id(1_u32))});
    const Reference<IFilterPredicate> web = columnOf(type, "Port").filter->createPredicate(IFilter::Is, "80");
    EXPECT_TRUE(web->test(recordOf(type, {given, number(80)})));
    // The 80 still comes with the option off, so the filter has to look at the flag and not only
    // at the number.
    EXPECT_FALSE(web->test(recordOf(type, {given(false), number(80)})));
}

TEST(CompositeRecords, ATupleHasComeWhenAllButItsOptionalPartsHave) {
    CType& type = typeOf({
        sopt("Some").slot(stuple() | with({snumber().id(1_u32), snumber().id(2_u32) | optional})),
        sopt("None").slot(stuple() | with({snumber().id(3_u32) | optional, snumber().id(4_u32) | optional})),
    });
    // The optional second part may be missing, so 1 alone switches Some on, and it then sends 0
    // for the part that didn't come.
    EXPECT_TRUE(sendsExactly(recordOf(type, {number(1)}), {number(1), second(0)}));
    // Field 2 is optional and can't switch Some on without field 1. None has no part that must
    // come, yet it stays off when nothing has come for it; otherwise it would send zeros here.
    EXPECT_TRUE(sendsExactly(recordOf(type, {second(2)}), {}));
}

TEST(CompositeRecords, ANegationShowsOnlyInRowsToWhichItsValueApplies) {
    CType& type =
        typeOf({sbool("TCP").id(1_bool), snot("Port").id(2_bool).slot(snumber().id(1_u32)) | when("tcp"),
                scond("tcp").on("TCP", createTruePredicate())});
    EXPECT_EQ(cellText(recordOf(type, {given, negated, number(80)}), "Port"), "!80");
    // The flag and the number have come as before, but not even the "!" may show when the
    // condition fails.
    EXPECT_EQ(cellText(recordOf(type, {given(false), negated, number(80)}), "Port"), "");
}

// The network takes two fields, address and prefix. With the address alone it doesn't count as
// having come, so the choice falls to the name; with the prefix 7 the network is chosen, as it is
// declared first.
TEST(CompositeRecords, ANetworkOfVersion6IsChosenOnlyWithItsPrefix) {
    CType& type = typeOf(
        {sunion("Net") | keepsChoice | with({snetwork6().id(2_addr6, 3_u32), sstring().id(1_string)})});
    EXPECT_EQ(slotText(recordOf(type, {address6("fc00::"), text("name")}), "Net"), "name");
    EXPECT_EQ(slotText(recordOf(type, {address6("fc00::"), third(7), text("name")}), "Net"), "fc00::/7");
}

TEST_F(CompositeSlots, SectionsTravelInTheirOwnMessageOrAmongTheOthers) {
    constexpr Nested inner{1};
    // The first two sections share message 1, while the third has no id and reads its field from
    // the record's own message. Field 1 inside message 1 and field 1 outside it are therefore
    // different values, here 1 and 3.
    CType& type = typeOf({
        smessage().id(1_message) | with({snumber("A").id(1_u32)}),
        smessage().id(1_message) | with({snumber("B").id(2_u32)}),
        smessage() | with({snumber("C").id(1_u32)}),
        snumber("Outer").id(2_u32),
    });
    const Reference<IObject> record = recordOf(type, {inner({number(1), second(2)}), number(3), second(4)});
    open(record);
    EXPECT_EQ(shown(), "1|2|3|4");

    record->unpack(number(5));
    EXPECT_EQ(shown(), "1|2|5|4") << "the sections hear of it by themselves";
    user({typeIn(1, "6"), typeIn(3, "7")});
    ASSERT_TRUE(pane->apply(false));
    // A and B must go back together in a single message 1. A is sent as well although only B was
    // edited.
    EXPECT_TRUE(sendsExactly(record, {inner({number(1), second(6)}), number(5), second(7)}));

    // Nothing is expected of the result; the loop only checks that a section being shown survives
    // whatever fields arrive.
    for (unsigned seed = 0; seed < 12; ++seed) record->unpack(anyFields(seed));
}

TEST_F(CompositeSlots, ASectionStaysWithARecordThatIsResetWhileItIsShown) {
    CType& type = typeOf({smessage() | with({snumber("A").id(1_u32) | def(5), snumber("B").id(2_u32)})});
    const Reference<IObject> record = recordOf(type, {number(1), second(2)});
    open(record);
    // The section must go on using this record after the reset. A falls back to its default of 5
    // and B gets 3 from the next message, so a section still bound to old values would show 1 and
    // 2.
    record->setToDefaults();
    record->unpack(second(3));
    pane->reload();
    EXPECT_EQ(shown(), "5|3");
    user({"6"});
    ASSERT_TRUE(pane->apply(false));
    EXPECT_TRUE(sendsExactly(record, {number(6), second(3)}));
}

// The same reset with one more level, where the inner section must follow the record through the
// outer one.
TEST_F(CompositeSlots, ASectionWithinASectionStaysWithItsRecordToo) {
    CType& type =
        typeOf({smessage() | with({snumber("A").id(1_u32), smessage() | with({snumber("B").id(2_u32)})})});
    const Reference<IObject> record = recordOf(type, {number(1), second(2)});
    open(record);
    record->setToDefaults();
    record->unpack(Fields{number(3), second(4)});
    pane->reload();
    EXPECT_EQ(shown(), "3|4");
    EXPECT_TRUE(sendsExactly(record, {number(3), second(4)}));
}

// Fields of a hidden section are neither judged nor taken from the form, so the record sends the
// values it had.
TEST_F(CompositeSlots, AHiddenSectionGoesBackAsItCame) {
    CType& type = typeOf({
        sbool("AP").id(1_bool),
        smessage() | when("ap") |
            with({sstring("SSID").id(1_string) | optional, snumber("Channel").id(1_u32) | atMost(13),
                  snumber("Key").id(2_u32) | when("high"),
                  scond("high").on("Channel", createEqualPredicate(13)) | hideViews}),
        scond("ap").on("AP", createTruePredicate()) | hideViews,
    });
    const Reference<IObject> record = recordOf(type, {given, text("home"), number(1), second(9)});
    open(record);
    // 99 is above the channel's limit of 13 and would stop the apply, but unticking AP hides the
    // section, so the typed text is dropped and channel 1 goes back.
    user({typeIn(1, "99"), tick()});
    EXPECT_EQ(shown(), "[ ] AP");
    EXPECT_TRUE(pane->apply(false));
    EXPECT_TRUE(sendsExactly(record, {given(false), text("home"), number(1), second(9)}));

    pane->reload();
    // Channel 13 meets the inner condition, so Key appears now. This message has no key, so the 9
    // is still the one that came at first.
    record->unpack(Fields{given, text("home"), number(13)});
    pane->update();
    EXPECT_EQ(shown(), "[x] AP|home|13|9");
}

// Without hideViews the section stays in view but is disabled. What was typed before it was
// disabled is dropped too, so "home" is sent and not "other".
TEST_F(CompositeSlots, ADisabledSectionGoesBackAsItCame) {
    CType& type = typeOf({
        sbool("AP").id(1_bool),
        smessage() | when("ap") | with({sstring("SSID").id(1_string) | optional}),
        scond("ap").on("AP", createTruePredicate()),
    });
    const Reference<IObject> record = recordOf(type, {given, text("home")});
    open(record);
    user({"other", tick()});
    EXPECT_TRUE(pane->apply(false));
    EXPECT_TRUE(sendsExactly(record, {given(false), text("home")}));
}

// Google Test runs suites whose names end in DeathTest before the others.
TEST(WrongValueSlotsDeathTest, StopTheStartAndAreNamed) {
    // The texts are regular expressions, which is why the parentheses in the first one are
    // escaped.
    const std::pair<Slot&, const char*> cases[] = {
        {senum("Kind").id(1_u32), "senum\\(\"Kind\"\\) does not have values"},
        {sset("Days").id(1_u32), "ERROR: sset Days has no enum!"},
        {smultiNumber("List").id(1_u32s), "<List> has no element"},
        {smultiNumber("List").id(1_u32s) | of(sstring()), "<List> has an element slot of another kind"},
        {smulti("List").id(1_messages) | of(smultiNumber().id(1_u32s) | of(snumber())),
         "<List> has a list as"},
        {smulti("List") | of(snumber().id(1_u32)), "<List> has no id"},
        {smulti("List").id(1_messages) | of(snumber()), "<List> has no id"},
        {smultiTuple("Pairs") | with({smultiNumber().id(1_u32s) | of(snumber())}), "<Pairs> must have two"},
        {sopt("Option").slot(snumber()), "<Option> has no id"},
        {sunion("Either") | keepsChoice | with({sunion()}), "<Either> has no id"},
        {schangeRate("Rate") | rateOf("Big"), "no counter <Big> for rate <Rate>"},
    };
    // The statement runs in a child process, whose error output is matched, so the log has to be
    // sent there first. The extra parentheses keep the comma from splitting the macro's arguments.
    // Big is present in each type, so the rate is refused because Big isn't a counter and not
    // because it is missing.
    for (const auto& [slot, text] : cases)
        EXPECT_DEATH((sendLogToErrors(), typeOf({sbigNumber("Big").id(1_u64), slot})), text);
}

} // namespace
} // namespace valuetest
