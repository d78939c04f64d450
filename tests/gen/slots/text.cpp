/*
 * Tests the slots that hold text: plain, suggested, multiline, script, password, secret and
 * version strings, and an array of strings. The first test is a table of cases that
 * expectAsDeclared() takes through cell, filter, form and wire; the others cover what a case can't
 * express, such as a global setting, an order between two records, or a password that is dropped
 * later. Those open a form on a record, type into its first edit, apply, and compare what the
 * record would send.
 */
#include "tests/client.h"
#include "tests/gen/slots/valuetest.h"

namespace valuetest {
namespace {

constexpr Text text{1};
using TextSlots = ValueTest;

// clang-format off
TEST_F(TextSlots, TravelShowAndStore) {
    // Blanks count when a value is left alone but not when it is typed: " ab " goes back as it
    // came, while " xyz ", five characters against a limit of 4, is stored as "xyz". A read-only
    // slot sends nothing, whereas a hidden one returns what came. The slot with noID for its
    // number has a form and a cell but sends nothing even after an edit.
    expectAsDeclared({
        {.slot = sstring("limited").id(1_string) | minLength(2) | maxLength(4) | def("new"),
         .came = {text(" ab ")}, .cell = " ab ",
         .changes = {{{" xyz "}, {text("xyz")}}}, .refused = {"x", "xxxxx"},
         .readOnlyForm = "( ab )", .newForm = "new", .newSent = {text("new")},
         .filters = {{IFilter::Contains, "b", "c"}}},
        {.slot = sstring("user").id(1_string) | def("other") | fromLogin,
         .came = {text("a")}, .cell = "a", .newForm = "admin", .newSent = {text("admin")}},
        {.slot = sstring("optional").id(1_string) | optional,
         .came = {text("a")}, .cell = "a", .changes = {{{upperButton()}, {text("")}}},
         .newForm = "()", .newSent = {text("")}},
        {.slot = sstring("suggested").id(1_string) | values({"main", "backup"}),
         .came = {text("other")}, .cell = "other", .changes = {{{"any"}, {text("any")}}}},
        {.slot = sstring("read").id(1_string) | readOnly | unit("ms"),
         .came = {text("12")}, .cell = "12", .form = "(12 ms)", .kept = Fields{}},
        {.slot = sstring("carried").id(1_string) | hidden, .came = {text("a")}, .form = ""},
        {.slot = sscript("script").id(1_string), .came = {text("put 1")}, .cell = "put 1",
         .changes = {{{"put 2"}, {text("put 2")}}}},
        {.slot = smultilineString("lines").id(1_string) | lines(3) | maxLength(3), .came = {text("a")}, .cell = "a",
         .changes = {{{"b"}, {text("b")}}}, .refused = {"long"}},
        {.slot = spassword("password").id(1_string), .came = {text(" s ")}, .form = " s ",
         .changes = {{{"t"}, {text("t")}}}, .readOnlyForm = ""},
        {.slot = ssecret("local").id(nv::string_id(noID)), .cell = "*****", .form = "_", .changes = {{{"key"}, {}}}},
        {.slot = ssecret("optional secret").id(1_string) | optional, .came = {text("a")}, .cell = "*****", .form = "a",
         .changes = {{{upperButton()}, {text("")}}}, .newForm = "()", .newSent = {text("")}},
        {.slot = sstringArray("array").id(1_strings), .came = {Texts{1}({"a", "b"})}, .cell = "a, b", .form = "(a, b)",
         .filters = {{IFilter::Contains, "b", "c"}}},
    });
}
// clang-format on

TEST_F(TextSlots, ASecretIsMaskedWhilePasswordsAreHiddenAndFixedInAReadOnlyForm) {
    const Reference<IObject> record = recordOf(typeOf({ssecret("Key").id(1_string)}), {text("secret")});
    setHidingPasswords(true);
    EXPECT_EQ(cellText(record, "Key"), "*****");
    // The setting changes how the same record is drawn, not what it holds.
    setHidingPasswords(false);
    EXPECT_EQ(cellText(record, "Key"), "secret");

    open(record, true);
    // Typing needs an edit to be there, so the read-only form still has one; it just doesn't take
    // the keys.
    user({"other"});
    EXPECT_EQ(shown(), "secret");
}

TEST(TextRecords, VersionsSortByTheirNumbers) {
    CType& type = typeOf({sversion("Version").id(1_string)});
    const auto beta = recordOf(type, {text("6.10beta2")}), final = recordOf(type, {text("6.10")});
    // Compared as plain text, "6.10" would come first, being the beginning of "6.10beta2". The
    // column's own order puts the beta before the final version.
    EXPECT_TRUE(columnOf(type, "Version").renderer->less(beta, final));
}

TEST_F(TextSlots, AFirstPasswordIsSentOnceAndThenForgotten) {
    const Reference<IObject> record = typeOf({spassword("Password").id(1_string) | untilAdded}).create();
    open(record);
    user({"first"});
    ASSERT_TRUE(pane->apply(false));
    EXPECT_TRUE(sendsExactly(record, {text("first")}));

    // The record now has an id, and the message that follows doesn't mention the password. From
    // then on the typed text must neither show nor be sent again.
    record->setID(7);
    record->unpack({});
    EXPECT_EQ(slotText(record, "Password"), "");
    EXPECT_TRUE(sendsExactly(record, {}));
}

TEST_F(TextSlots, APasswordThatIsNoLongerAskedForIsForgotten) {
    constexpr Flag asked{1};
    CType& type = typeOf({sbool("Asked").id(1_bool) | readOnly | hidden,
                          spassword("Password").id(1_string) | when("asked") | whileAskedFor,
                          scond("asked").on("Asked", createTruePredicate()) | hideViews});
    // The flag is hidden, which leaves the password as the first edit for user() to find, and
    // read-only, which keeps it out of what is sent.
    const Reference<IObject> record = recordOf(type, {asked});
    open(record);
    user({"first"});
    ASSERT_TRUE(pane->apply(false));
    EXPECT_TRUE(sendsExactly(record, {text("first")}));

    // Withdrawing the flag is enough to drop the password, although the message carries no text
    // field.
    record->unpack(asked(false));
    EXPECT_EQ(slotText(record, "Password"), "");
    EXPECT_TRUE(sendsExactly(record, {}));
}

} // namespace
} // namespace valuetest
