/*
 * Checks slots whose value is picked from named choices: lists, radio buttons, sets of boxes and
 * yes or no. Rows for expectAsDeclared cover a slot by itself, from the fields that come to those
 * that are sent; in their form texts "<a>" is a list, "[x] a" a ticked box and "(a)" a value that
 * cannot be edited. The later tests open whole records, where another field decides which choices
 * are offered or where the choice moves into the window's title.
 */
#include "tests/gen/slots/valuetest.h"

namespace valuetest {
namespace {

constexpr Number number{1}, second{2};
constexpr Flag flag{1};
// An optional enum that is cleared sends this unless unsetValue names another number. In the row
// "other" it is a choice like the rest, called "timeout".
constexpr unsigned none = 0xFFFFFFFF;
// The empty entry ends the list. The numbers have a gap, and their order differs from that of the
// names, so tests can tell the two orders apart.
constexpr MapEntry sizes[] = {{1, "small"}, {2, "medium"}, {4, "large"}, {}};
using ChoiceSlots = ValueTest;

// clang-format off
TEST_F(ChoiceSlots, OneOfSeveral) {
    // After "medium" comes "small" when the list is ordered by name, and "large" when it is
    // ordered by value. The nameless radio entry 0 gets no button, so tick(1) is "b" with the
    // value 2, and a new object starts at 1. A number that is not listed shows as "unknown",
    // unless otherwise() gives a slot that can print and edit it. Where both the enum and that
    // inner slot have a default, the enum's counts: 4 and not 5.
    expectAsDeclared({
        {.slot = senum("listed").id(1_u32) | values(sizes) | byValue | def(2), .came = {number(1)}, .cell = "small",
         .form = "<small>", .changes = {{{pickNext()}, {number(2)}}}, .readOnlyForm = "(small)",
         .newForm = "<medium>", .newSent = {number(2)}, .filters = {{IFilter::Is, "small", "large"}}},
        {.slot = senum("by name").id(1_u32) | values(sizes), .came = {number(2)}, .cell = "medium", .form = "<medium>",
         .changes = {{{pickNext()}, {number(1)}}}},
        {.slot = senum("gone").id(1_u32) | values(interfaces()), .came = {number(9)}, .cell = "unknown",
         .form = "<unknown>", .newForm = "<ether1>", .newSent = {number(1)}},
        {.slot = senum("boolean").id(1_bool) | values({"no", "yes"}), .came = {flag(false)}, .cell = "no", .form = "<no>",
         .changes = {{{pickNext()}, {flag}}}},
        {.slot = senum("radio").id(1_u32) | values({"", "a", "b"}) | radioPlain, .came = {number(7)}, .cell = "unknown",
         .form = "[ ] a|[ ] b", .changes = {{{tick(1)}, {number(2)}}}, .newForm = "[x] a|[ ] b", .newSent = {number(1)}},
        {.slot = senum("other").id(1_u32) | values({{none, "timeout"}}) | otherwise(snumber() | range(1, 99) | def(5) | unit("ms")),
         .came = {number(12)}, .cell = "12ms", .form = "12",
         .changes = {{{"timeout"}, {number(none)}}, {{"99"}, {number(99)}}}, .refused = {"100"}, .readOnlyForm = "(12ms)",
         .newForm = "5", .newSent = {number(5)}, .filters = {{IFilter::Above, "11", "12"}}},
        {.slot = senum("own default").id(1_u32) | values(sizes) | def(4) | otherwise(sunit() | def(5)),
         .came = {number(64000)}, .cell = "64k", .newForm = "large", .newSent = {number(4)}},
        {.slot = senum("optional").id(1_u32) | values(sizes) | optional | def(none), .came = {number(2)}, .cell = "medium",
         .form = "<medium>", .changes = {{{upperButton()}, {number(none)}}}, .newForm = "()", .newSent = {number(none)}},
        {.slot = senum("unset as none").id(1_u32) | values(defenum(interfaces(), 0, "none")) | optional | def(none) | unsetValue(0),
         .came = {number(2)}, .cell = "wlan1", .form = "<wlan1>", .changes = {{{upperButton()}, {number(0)}}}},
        {.slot = senum("carried").id(1_u32) | values(sizes) | hidden, .came = {number(1)}, .form = ""},
    });
}

TEST_F(ChoiceSlots, Sets) {
    // The value 0x81 has bit 7 set, for which there is no box; ticking "b" adds 2 and gives 0x83,
    // so the unknown bit survives. With two fields the first holds the ticked boxes and the second
    // the unticked ones, so swapping the ticks turns 1 and 2 into 2 and 1. The array keeps the
    // same pair in one field. With fromLogin a new object starts with the rights of the login, not
    // with def(1).
    expectAsDeclared({
        {.slot = sset("bits without a box").id(1_u32) | values({"a", "b"}) | def(2), .came = {number(0x81)}, .cell = "a",
         .form = "[x] a|[ ] b", .changes = {{{tick(1)}, {number(0x83)}}}, .readOnlyForm = "(a)",
         .newForm = "[ ] a|[x] b", .newSent = {number(2)}, .filters = {{IFilter::Contains, "a", "b"}}},
        {.slot = sset("two fields").id(1_u32, 2_u32) | values({"a", "b"}) | compact | unit("days"),
         .came = {number(1), second(2)}, .cell = "a", .form = "[x] a|[ ] b|days",
         .changes = {{{tick(0), tick(1)}, {number(2), second(1)}}}, .completes = true},
        {.slot = sset("array").id(1_u32s) | values({"a", "b"}) | inOneRow, .came = {Numbers{1}({2, 1})}, .cell = "b",
         .form = "[ ] a|[x] b", .completes = true},
        {.slot = sset("rights").id(1_u32) | values({"a", "b"}) | def(1) | fromLogin, .came = {number(0)}, .cell = "",
         .form = "[ ] a|[ ] b", .newForm = "[ ] a|[x] b", .newSent = {number(router.policy)}},
    });
}

TEST_F(ChoiceSlots, YesOrNo) {
    // With idInv the field holds the opposite of the box. In the tuple 5 is 1 + 4: "a" is ticked
    // by bit 1, and "b" is not, because its bit 4 is set. Ticking "b" clears that bit and leaves
    // 1. The read-only box sends no field at all.
    expectAsDeclared({
        {.slot = sbool("on").id(1_bool) | def(true), .came = {flag(false)}, .cell = "no", .form = "[ ] on",
         .changes = {{{tick()}, {flag}}}, .newForm = "[x] on", .newSent = {flag}, .filters = {{IFilter::Is, "no", "yes"}}},
        {.slot = sbool("inverted").idInv(1_bool), .came = {flag(false)}, .cell = "yes", .form = "[x] inverted",
         .changes = {{{tick()}, {flag}}}},
        {.slot = sbool("number").id(1_u32), .came = {number(1)}, .cell = "yes", .form = "[x] number",
         .changes = {{{tick()}, {number(0)}}}},
        {.slot = sbool("read").id(1_bool) | readOnly, .came = {flag}, .cell = "yes", .form = "[x] read", .kept = Fields{}},
        {.slot = stuple("bits") | sideBySide | separator(" ") | with({sbool("a").id(1_u32, 1), sbool("b").idInv(1_u32, 4)}),
         .came = {number(5)}, .cell = "yes|no", .form = "[x] a|[ ] b", .changes = {{{tick(1)}, {number(1)}}}},
    });
}
// clang-format on

TEST_F(ChoiceSlots, AFormOffersWhatAppliesToItsObject) {
    CType& type = typeOf({
        snumber("bands").id(2_u32) | hidden,
        senum("Size").id(1_u32) | byValue |
            values(enumfilter(sizes, {{1}, {2, pslot("bands", createEqualPredicate(1))}, {4}})),
    });
    // From "small" the next choice by value is "medium" if bands is 1. Otherwise that entry is
    // left out and the next one is "large".
    for (auto [bands, next] : {std::pair{1u, "<medium>"}, {0u, "<large>"}}) {
        open(recordOf(type, {number(1), second(bands)}));
        user({pickNext()});
        EXPECT_EQ(shown(), next);
    }
}

TEST_F(ChoiceSlots, ASetHasBoxesOnlyForWhatAppliesToItsObject) {
    CType& type = typeOf({
        snumber("bands").id(2_u32) | hidden,
        sset("Rates").id(1_u32) |
            values(enumfilter({"a", "b"}, {{0}, {1, pslot("bands", createEqualPredicate(1))}})),
    });
    // The value 3 has both bits set in either case, so it is bands alone that decides whether "b"
    // has a box.
    for (auto [bands, boxes] : {std::pair{1u, "[x] a|[x] b"}, {0u, "[x] a"}}) {
        open(recordOf(type, {number(3), second(bands)}));
        EXPECT_EQ(shown(), boxes);
    }
}

TEST_F(ChoiceSlots, OneInTheTitleIsATextWhileThereIsNoChoice) {
    // Each case has a place of its own, so that every setup is served from a separate path.
    const auto titleOf = [&](unsigned place, ValueList modes) {
        router.add({.path = {200, place}, .name = "setup", .kind = Section::item}, {{number(0)}});
        openForm(serve(citem("Setup").path(200, place) |
                       with({senum("Mode").id(1_u32) | values(modes) | unit("Quick Set") | inTitle})));
        // Copied as text before closeAll takes the window away.
        const std::string title = front()->getText().c_str();
        EXPECT_FALSE(field("Mode"));
        closeAll();
        return title;
    };
    // A single choice is put before the unit as plain text, and a nameless one reads "unknown".
    // With two choices the title has only the unit.
    EXPECT_EQ(titleOf(1, {"AP"}), "AP Quick Set");
    EXPECT_EQ(titleOf(2, {""}), "unknown Quick Set");
    EXPECT_EQ(titleOf(3, {"AP", "CPE"}), "Quick Set");
}

} // namespace
} // namespace valuetest
