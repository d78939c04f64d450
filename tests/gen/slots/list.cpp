/*
 * Checks slots that hold lists, from plain numbers to nested messages, by declaring each with the
 * fields that come from the router and what must follow. expectAsDeclared() takes such rows: the
 * text of a table cell, the controls of the form, and the fields after a series of edits. In the
 * expected forms '|' parts the controls and '/' the members of a tuple, round brackets mark what
 * is read-only or empty, and angle brackets a choice. The last tests work on records and an open
 * pane directly.
 */
#include "tests/gen/slots/valuetest.h"

namespace valuetest {
namespace {

// The number in braces is the field ID. number and numbers, or flag and messages, share ID 1
// without clashing because their types differ.
constexpr Number number{1}, second{2};
constexpr Numbers numbers{1}, more{2};
constexpr Addresses addresses{1};
constexpr NestedList messages{1};
constexpr Flag flag{1};
using ListSlots = ValueTest;

// clang-format off
TEST_F(ListSlots, OfPlainElements) {
    // Controls count from 0, and a new row goes below the one whose lower button is pressed: {1,
    // 2} with lowerButton() and 7 typed into control 1 gives {1, 7, 2}. The limits bind the
    // buttons, not what has come: the choices {9, 2, 1} all show in spite of maxEntries(2), and
    // once two are removed, the added one takes the first value, which gives {9, 1}. Ranges lie in
    // the list as pairs of start and end, so typing 2 over 1-3 stores 2, 2.
    expectAsDeclared({
        {.slot = smultiNumber("numbers").id(1_u32s) | of(snumber() | atMost(9) | def(5)) | initialEntries(2),
         .came = {numbers({1, 2})}, .cell = "1, 2", .form = "1|2",
         .changes = {{{lowerButton(), typeIn(1, "7")}, {numbers({1, 7, 2})}}, {{upperButton(), upperButton()}, {numbers({})}}},
         .refused = {"10"}, .readOnlyForm = "(1)|(2)", .newForm = "5|5", .newSent = {numbers({5, 5})}},
        {.slot = smultiNumber("choices").id(1_u32s) | of(senum() | values(interfaces())) | maxEntries(2),
         .came = {numbers({9, 2, 1})}, .cell = "unknown, wlan1, ether1", .form = "<unknown>|<wlan1>|<ether1>",
         .changes = {{{upperButton(2), upperButton(1), lowerButton()}, {numbers({9, 1})}}}},
        {.slot = smultiNumber("one or two").id(1_u32s) | of(snumber()) | minEntries(1) | maxEntries(2),
         .came = {numbers({4})}, .cell = "4",
         .changes = {{{upperButton()}, {numbers({4})}}, {{lowerButton(), lowerButton()}, {numbers({4, 0})}}}},
        {.slot = smultiNumber("booleans").id(1_bools) | of(snumber()), .came = {Flags{1}({true, false})}, .cell = "1, 0",
         .form = "1|0"},
        {.slot = smultiNumberRange("ranges").id(1_u32s) | of(snumberRange()), .came = {numbers({1, 3, 7, 9})},
         .cell = "1-3, 7-9", .form = "1-3|7-9", .changes = {{{"2"}, {numbers({2, 2, 7, 9})}}},
         .filters = {{IFilter::Contains, "8", "5"}}},
        {.slot = smultiIPAddress("addresses").id(1_be32s) | of(sipAddress() | optional),
         .came = {addresses({0u, "10.0.0.1"})}, .cell = "10.0.0.1", .form = "()|10.0.0.1"},
        {.slot = smultiNetwork("networks").id(1_be32s) | of(snetwork()), .came = {addresses({"10.0.0.0", "255.0.0.0"})},
         .cell = "10.0.0.0/8", .newForm = "()", .newSent = {addresses({})}},
        {.slot = smultiIP6Address("version 6").id(1_addr6s) | of(sip6Address()), .came = {Addresses6{1}({"::1"})},
         .cell = "::1", .changes = {{{"::2"}, {Addresses6{1}({"::2"})}}}},
        {.slot = smultiBigNumber("big").id(1_u64s) | of(sbigNumber()), .came = {BigNumbers{1}({1ull << 32})},
         .cell = "4294967296", .changes = {{{"1"}, {BigNumbers{1}({1})}}}},
        {.slot = smultiString("texts").id(1_strings) | of(sstring()), .came = {Texts{1}({" a", "b"})}, .cell = " a, b",
         .form = " a|b", .changes = {{{typeIn(1, "c")}, {Texts{1}({" a", "c"})}}}, .filters = {{IFilter::Contains, "b", "c"}}},
        {.slot = smultiRaw("raw").id(1_raws) | of(smacAddress()), .came = {Macs{1}({"02:00:00:00:00:01"})},
         .cell = "02:00:00:00:00:01", .changes = {{{"2:0:0:0:0:2"}, {Macs{1}({"02:00:00:00:00:02"})}}}},
    });
}

TEST_F(ListSlots, InsideOtherSlots) {
    const auto list = []() -> SMultiNumber& { return smultiNumber().id(1_u32s) | of(snumber()); };
    // An optional list can be empty in two ways. Removing both rows leaves the flag true with an
    // empty list, while upperButton(2), which comes after the buttons of the rows, clears the flag
    // and leaves {1, 2} in the message.
    expectAsDeclared({
        {.slot = sopt("optional").id(1_bool).slot(list()), .came = {flag, numbers({1, 2})}, .cell = "1, 2", .form = "1|2",
         .changes = {{{typeIn(1, "7")}, {flag, numbers({1, 7})}}, {{lowerButton()}, {flag, numbers({1, 0, 2})}},
                     {{upperButton(), upperButton()}, {flag, numbers({})}}, {{upperButton(2)}, {flag(false), numbers({1, 2})}}},
         .readOnlyForm = "(1, 2)", .newForm = "()", .newSent = {flag(false), numbers({})}},
        {.slot = sopt("empty").id(1_bool).slot(list()), .came = {flag, numbers({})}, .cell = "", .form = "()",
         .changes = {{{lowerButton(), "5", lowerButton()}, {flag, numbers({5, 0})}}}},
        {.slot = snot("negated").id(1_bool).slot(list()), .came = {flag, numbers({1})}, .cell = "!1", .form = "[x]|1",
         .changes = {{{tick(), "2"}, {flag(false), numbers({2})}}}, .readOnlyForm = "(!1)"},
        {.slot = stuple("joined") | sideBySide | with({list(), snumber().id(2_u32)}), .came = {numbers({1, 3}), second(2)},
         .cell = "1, 3|2", .form = "1|3|/|2", .changes = {{{typeIn(1, "4")}, {numbers({1, 4}), second(2)}}},
         .readOnlyForm = "(1)|(3)|/|(2)"},
    });
}

TEST_F(ListSlots, OfBitsAndPairs) {
    // A value's position here is its bit number: 10 is 8 + 2, bits 3 and 1, and so reads "fin,
    // urg".
    const ValueList flags = {"ack", "fin", "syn", "urg"};
    // Picking the next value turns fin into syn, so 8 + 2 becomes 8 + 4 = 12. The tristate slots
    // keep plain and negated values in two fields: ticking ack moves bit 0 across, from 1 and 4 to
    // 0 and 5. The arrays hold positions instead of bits. Lists in a tuple pair up to the end of
    // the shorter one, so {1, 2, 3} with two texts shows two rows, and a save drops the 3.
    expectAsDeclared({
        {.slot = smultiBits("bits").id(1_u32) | of(senum() | values(flags)), .came = {number(10)}, .cell = "fin, urg",
         .form = "<fin>|<urg>", .changes = {{{pickNext()}, {number(12)}}}},
        {.slot = smultiTristate("tristate").id(1_u32, 2_u32) | of(stristate() | values(flags)),
         .came = {number(1), second(4)}, .cell = "ack, !syn", .form = "[ ]|<ack>|[x]|<syn>",
         .changes = {{{tick()}, {number(0), second(5)}}}, .readOnlyForm = "(ack)|(!syn)"},
        {.slot = smultiTristateArray("arrays").id(1_u32s, 2_u32s) | of(stristate() | values(flags)),
         .came = {numbers({3}), more({1})}, .cell = "urg, !fin", .form = "[ ]|<urg>|[x]|<fin>",
         .changes = {{{tick(1)}, {numbers({3, 1}), more({})}}}},
        {.slot = smultiTuple("pairs") | with({smultiNumber().id(1_u32s) | of(snumber()), smultiString().id(2_strings) | of(sstring())}),
         .came = {numbers({1, 2, 3}), Texts{2}({"a", "b"})}, .cell = "1/a, 2/b", .form = "1|/|a|2|/|b",
         .changes = {{{typeIn(3, "c")}, {numbers({1, 2}), Texts{2}({"a", "c"})}}}},
        {.slot = smultiTuple("a first pair") | with({
             smultiNumberRange().id(1_u32s) | of(snumberRange() | def(1, 3)) | initialEntries(1),
             smultiNumber().id(2_u32s)      | of(snumber() | def(5))         | initialEntries(1)}),
         .came = {numbers({7, 9}), more({2})}, .cell = "7-9/2", .form = "7-9|/|2",
         .newForm = "1-3|/|5", .newSent = {numbers({1, 3}), more({5})}},
    });
}

TEST_F(ListSlots, OfMessages) {
    // What a save sends can differ from what came. An element without its text is sent with the
    // default, a field that no slot knows, such as number(3), is lost, and read-only members are
    // left out. The bool beside the messages tells whether there are any, so removing both rows
    // sends false with an empty list.
    expectAsDeclared({
        {.slot = smulti("negated").id(1_messages) | of(snot().id(1_bool).slot(snumber().id(2_u32) | def(80))),
         .came = {messages({{flag, second(22)}})}, .cell = "!22", .form = "[x]|22",
         .changes = {{{lowerButton()}, {messages({{flag, second(22)}, {flag(false), second(80)}})}}},
         .readOnlyForm = "(!22)", .newForm = "()", .newSent = {messages({})}},
        {.slot = smulti("with a flag").id(1_messages, 1_bool) | of(sstring().id(2_string) | def("none")),
         .came = {messages({{}, {Text{2}("a"), number(3)}})}, .cell = "none, a", .form = "none|a",
         .kept = Fields{flag, messages({{Text{2}("none")}, {Text{2}("a")}})},
         .changes = {{{upperButton(), upperButton()}, {flag(false), messages({})}}},
         .filters = {{IFilter::Contains, "a", "b"}}},
        {.slot = smulti("with a state").id(1_messages) | of(stuple() | sideBySide | with({
             snumber().id(1_u32), stuple() | readOnly | with({snumber().id(2_u32)})})),
         .came = {messages({{number(1), second(2)}})}, .cell = "1/2", .form = "1|/|(2)", .kept = Fields{messages({{number(1)}})}},
        {.slot = smulti("nested").id(1_messages) | readOnly | of(stuple() | with({smulti().id(1_messages) | of(sstring().id(1_string))})),
         .came = {messages({{messages({{Text{1}("a")}, {Text{1}("b")}})}})}, .cell = "a, b", .form = "(a, b)",
         .kept = Fields{}},
    });
}

// A gateway is typed in one of four forms, and the router adds how it reaches it.
SMulti& gateways(ValueList interfaces) {
    return smulti("Gateway").id(1_messages) | of(stuple() | sideBySide | firstGrows | separator(" ") | with({
        sunion() | keepsChoice | def(2) | with({
            stuple() | separator("%") | with({sipAddress().id(1_be32) | nonZero, senum().id(3_u32) | values(interfaces)}),
            stuple() | separator("@") | with({sipAddress().id(1_be32) | nonZero, senum().id(9_u32) | values({{254, "main"}})}),
            sipAddress().id(1_be32) | nonZero,
            senum().id(3_u32) | values(interfaces),
        }),
        stuple() | readOnly | separator(" ") | with({
            sprefix("on ").slot(sstring().id(4_string) | readOnly | optional),
            senum().id(5_u32) | readOnly | def(3) | values({"unreachable", "reachable", "recursive", " "}),
            sprefix("via ").slot(smultiIPAddress().id(6_be32s) | readOnly | optional | of(sipAddress())),
            smultiNumber().id(8_u32s) | readOnly | of(senum() | values(interfaces)),
        }),
    }));
}

TEST_F(ListSlots, OfGateways) {
    constexpr Address address{1};
    constexpr Number interface{3}, table{9}, state{5};
    const Fields reached = {address("10.0.0.1"), Text{4}("vrf"), state(2), Addresses{6}({"10.0.0.2", "10.0.0.3"}), Numbers{8}({1, 2})};
    const Fields first = {address("10.0.0.1")}, gone = {interface(7)};
    // Interface 7 has no name among the values and reads "unknown", yet it keeps its 7 when the
    // other row is edited.
    expectAsDeclared({{
        .slot = gateways(interfaces()),
        .came = {messages({reached, {gone, state(0)}})},
        .cell = "10.0.0.1 on vrf recursive via 10.0.0.2, 10.0.0.3 ether1, wlan1, unknown unreachable",
        .form = "10.0.0.1|(on vrf recursive via 10.0.0.2, 10.0.0.3 ether1, wlan1)|unknown|(unreachable)",
        .kept = Fields{messages({first, gone})},
        .changes = {
            {{"10.0.0.9%wlan1"}, {messages({{address("10.0.0.9"), interface(2)}, gone})}},
            {{"10.0.0.9@main"}, {messages({{address("10.0.0.9"), table(254)}, gone})}},
            {{"ether1"}, {messages({{interface(1)}, gone})}},
            {{lowerButton(), typeIn(1, "10.0.0.9"), upperButton(2)}, {messages({first, {address("10.0.0.9")}})}},
        },
        .refused = {"0.0.0.0", "10.0.0.9%", "10.0.0.9@other"},
        .newForm = "()", .newSent = {messages({})},
    }});
}
// clang-format on

TEST_F(ListSlots, InsideANegationLeaveTheKeysToWhatTakesTheFieldsPlace) {
    const Reference<IObject> record =
        recordOf(typeOf({snot("List").id(1_bool).slot(smultiNumber().id(1_u32s) | of(snumber()))}),
                 {flag, numbers({1, 2})});
    open(record);
    // The typed 2 equals the stored one, so no value changes, but the keys now go to the second
    // row, which the lists below take away.
    user({typeIn(1, "2")});
    // Reloads after each list, so the pane passes through every state. The calls share one record
    // and pane, and each starts from what the last one left.
    const auto typeAfter = [&](std::initializer_list<Fields> news) {
        for (const Fields& fields : news) {
            record->unpack(fields);
            pane->reload();
        }
        testdesk::type("7");
        return shown();
    };
    EXPECT_NE(typeAfter({numbers({1})}).find('7'), std::string::npos) << "the second row has gone";
    EXPECT_EQ(typeAfter({numbers({})}), "[x]|7") << "a key in the empty list begins its first row";
    EXPECT_NE(typeAfter({numbers({}), numbers({1})}).find('7'), std::string::npos) << "a row has come";
}

TEST(ListRecords, MessagesStayUnlessTheRouterSendsOthersOrSaysThatThereAreNone) {
    CType& type = typeOf({smulti("List").id(1_messages, 1_bool) | of(snumber().id(1_u32))});
    const Reference<IObject> record = recordOf(type, {messages({{number(4)}})});
    // The order matters, as all three act on one record: an absent field and a true flag leave the
    // 4, and the false flag then empties the list.
    for (auto& [fields, text] : {std::pair{Fields{}, "4"}, {Fields{flag}, "4"}, {Fields{flag(false)}, ""}}) {
        record->unpack(fields);
        EXPECT_EQ(slotText(record, "List"), text);
    }

    nv::message broken;
    // Neither element yields a number, yet both stay as rows with 0 instead of being skipped.
    broken.setMessageArray(nv::message_array_id(1).tag(), {{'M', '2', 1}, {}});
    record->unpack(broken);
    EXPECT_EQ(slotText(record, "List"), "0, 0");
}

TEST(ListRecords, AnElementThatIsTooLongForTheWireKeepsItsWholeMessageBack) {
    CType& type = typeOf({smulti("List").id(1_messages) | of(sstring().id(1_string))});
    const Reference<IObject> record = type.create();
    // Appends to the record's list directly, so the 70000 characters pass no form. The message as
    // a whole then fails to flatten; the text isn't cut short.
    IAccessor* const elements = type.slot("List")->accessor();
    const string text = std::string(70000, 'x').c_str();
    elements->append(type.slot("List")->memberIn(static_cast<void*>(record)), &text);
    nv::bytes flat;
    EXPECT_FALSE(sentBy(record).flatten(flat));
}

TEST_F(ListSlots, OfTwoOnOneFieldTheOneThatIsShownIsStored) {
    CType& type = typeOf({
        sbool("Bridge").id(2_bool),
        smultiNumber("Servers").id(1_u32s) | of(snumber()) | sharedField | when("routing"),
        salias("Servers") | when("bridge"),
        scond("routing").on("Bridge", createFalsePredicate()) | hideViews,
        scond("bridge").on("Bridge", createTruePredicate()) | hideViews,
    });
    for (const bool bridge : {false, true}) {
        // Both slots show field 1, and the conditions leave one of them in the form at a time. If
        // the hidden one were stored too, the old 1 could replace the typed 7.
        const Reference<IObject> record = recordOf(type, {Flag{2}(bridge), numbers({1})});
        open(record);
        user({"7"});
        ASSERT_TRUE(pane->apply(false));
        EXPECT_TRUE(sendsExactly(record, {Flag{2}(bridge), numbers({7})}));
    }
}

} // namespace
} // namespace valuetest
