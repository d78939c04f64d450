/*
 * Checks the slots for IPv4, IPv6 and link addresses. Most cases are rows for expectAsDeclared: a
 * slot, the fields that came, the text they show, edits with the fields these must produce, inputs
 * to refuse, and what a new object starts with and sends. The tests at the end work on records and
 * columns directly, for random defaults and for filters that a row cannot express.
 */
#include "tests/gen/slots/valuetest.h"

namespace valuetest {
namespace {

// The number in braces is the field's id and has to agree with the ids in the rows. Several
// constants share an id, as a row uses only those that fit its slot.
constexpr Address address{1}, mask{2};
constexpr Address6 address6{1};
constexpr Number second{2};
constexpr Mac mac{1}, macMask{2};
using AddressSlots = ValueTest;

// clang-format off
TEST_F(AddressSlots, OfVersion4) {
    expectAsDeclared({
        {.slot = sipAddress("address").id(1_be32) | nonZero | def(ip4(10, 0, 0, 9)),
         .came = {address("10.0.0.1")}, .cell = "10.0.0.1", .changes = {{{"10.2"}, {address("10.0.0.2")}}},
         .refused = {"0.0.0.0"}, .readOnlyForm = "(10.0.0.1)", .newForm = "10.0.0.9", .newSent = {address("10.0.0.9")},
         .filters = {{IFilter::In, "10.0.0.0/8", "11.0.0.0/8"}}},
        {.slot = sipAddress("optional").id(1_be32) | optional, .came = {address("10.0.0.1")}, .cell = "10.0.0.1",
         .changes = {{{upperButton()}, {address(0u)}}}, .newForm = "()", .newSent = {address(0u)}},
        {.slot = snetmask("irregular").id(1_be32), .came = {address("255.0.255.0")}, .cell = "255.0.255.0",
         .changes = {{{"24"}, {address("255.255.255.0")}}, {{"0"}, {address(0u)}}}, .refused = {"33"}},
        {.slot = sipAddressAndPort("flow").id(1_be32, 2_u32), .came = {address("10.0.0.1"), second(80)},
         .cell = "10.0.0.1:80", .form = "(10.0.0.1:80)", .filters = {{IFilter::In, "10.0.0.1", "10.0.0.2"}}},
        {.slot = snetwork("strict").id(1_be32, 2_be32), .came = {address("10.0.0.0"), mask("255.0.0.0")},
         .cell = "10.0.0.0/8", .refused = {"10.0.0.1/24"}, .newForm = "0.0.0.0/0", .newSent = {address(0u), mask(0u)},
         .filters = {{IFilter::In, "0.0.0.0/0", "10.0.0.0/16"}}},
        {.slot = snetwork("host").id(1_be32, 2_be32) | hostBits | nonZero, .came = {address("10.0.0.1"), mask("255.0.0.0")},
         .cell = "10.0.0.1/8", .changes = {{{"10.0.0.2/16"}, {address("10.0.0.2"), mask("255.255.0.0")}}},
         .refused = {"0.0.0.0/0"}},
        {.slot = snetwork("range").id(1_be32, 2_be32) | addressRange, .came = {address("10.0.0.1"), mask("10.0.0.4")},
         .cell = "10.0.0.1-10.0.0.4", .changes = {{{"10.0.0.0/30"}, {address("10.0.0.0"), mask("10.0.0.3")}}}},
    });
}

TEST_F(AddressSlots, OfVersion6) {
    // In a zoned address the second field is the number of an interface: 1 is ether1, 2 is wlan1
    // and 0 means no zone. Number 9 is not listed, so only the address is shown. In a network the
    // second field is the prefix length, and def(64) sets that length while the address stays
    // "::".
    expectAsDeclared({
        {.slot = sip6Address("address").id(1_addr6) | nonZero, .came = {address6("2001:db8::1")}, .cell = "2001:db8::1",
         .changes = {{{"::2"}, {address6("::2")}}}, .refused = {"::", "x"}},
        {.slot = sip6ZonedAddress("zoned").id(1_addr6, 2_u32), .came = {address6("fe80::1"), second(2)},
         .cell = "fe80::1%wlan1",
         .changes = {{{"fe80::2%ether1"}, {address6("fe80::2"), second(1)}}, {{"::3"}, {address6("::3"), second(0)}}},
         .refused = {"fe80::1%none"}, .newForm = "::", .newSent = {address6("::"), second(0)}},
        {.slot = sip6ZonedAddress("unlisted zone").id(1_addr6, 2_u32), .came = {address6("fe80::1"), second(9)},
         .cell = "fe80::1"},
        {.slot = snetwork6("network").id(1_addr6, 2_u32) | def(64), .came = {address6("2001:db8::"), second(32)},
         .cell = "2001:db8::/32", .changes = {{{"fc00::/7"}, {address6("fc00::"), second(7)}}}, .refused = {"::1/64"},
         .newForm = "::/64", .newSent = {address6("::"), second(64)}},
    });
}

TEST_F(AddressSlots, OfTheLink) {
    const Fields some = {mac("02:00:00:00:00:01")};
    // The default 0xFF fills all six bytes. An address typed without a mask gets a mask of all
    // ones, so it stands for exactly that address.
    expectAsDeclared({
        {.slot = smacAddress("address").id(1_raw), .came = some, .cell = "02:00:00:00:00:01",
         .changes = {{{"0:0:0:0:0:0"}, {mac("00:00:00:00:00:00")}}}, .refused = {"1:2:3"},
         .newForm = "00:00:00:00:00:00", .newSent = {mac("00:00:00:00:00:00")},
         .filters = {{IFilter::Is, "02:00:00:00:00:01", "02:00:00:00:00:02"}}},
        {.slot = smacAddress("required").id(1_raw) | required | def(0xFF), .came = some, .cell = "02:00:00:00:00:01",
         .refused = {"00:00:00:00:00:00"}, .newForm = "FF:FF:FF:FF:FF:FF", .newSent = {mac("FF:FF:FF:FF:FF:FF")}},
        {.slot = smacAddressAndMask("masked").id(1_raw, 2_raw), .came = {some, macMask("FF:FF:FF:00:00:00")},
         .cell = "02:00:00:00:00:01/FF:FF:FF:00:00:00",
         .changes = {{{"02:00:00:00:00:01"}, {some, macMask("FF:FF:FF:FF:FF:FF")}}}},
    });
}
// clang-format on

TEST(AddressRecords, RandomAddressesDifferAndAreLocal) {
    CType& type = typeOf({smacAddress("MAC").id(1_raw) | randomDefault});
    // Two objects of one type show that the default is drawn for each object and not once for the
    // type.
    const Reference<IObject> one = type.create(), other = type.create();
    EXPECT_NE(slotText(one, "MAC"), slotText(other, "MAC"));
    // The first byte 02 has the bit for locally administered addresses set and the multicast bit
    // clear.
    EXPECT_TRUE(slotText(one, "MAC").starts_with("02:"));
}

TEST(AddressRecords, APortHasAFilterOfItsOwn) {
    CType& type =
        typeOf({snumber("Before").id(3_u32), sipAddressAndPort("Src.").id(1_be32, 2_u32) | noColumn});
    // The slot asks for no column, yet its port is still offered for filtering, under the slot's
    // name with "/Port" added.
    const Reference<IFilterPredicate> web =
        columnOf(type, "Src./Port").filter->createPredicate(IFilter::Is, "80");
    EXPECT_TRUE(web->test(recordOf(type, {address("10.0.0.1"), second(80)})));
    // The number 80 is in the address field here and the port is 81, so a filter that read the
    // wrong field would be caught.
    EXPECT_FALSE(web->test(recordOf(type, {Number{1}(80), second(81)})));
}

TEST_F(AddressSlots, OnlyANetworkThatAsksForItIsFilteredByTheRouter) {
    CType& type =
        typeOf({snetwork("Here").id(1_be32, 2_be32), snetwork("There").id(3_be32, 4_be32) | fieldFilter});
    EXPECT_FALSE(columnOf(type, "Here").filter->routerSide());
    const Reference<IFilterPredicate> condition =
        columnOf(type, "There").filter->createPredicate(IFilter::In, "10.0.0.0/8");
    // The cast gives null for a condition that cannot be put to the router.
    auto* forRouter = castTo<IRouterPredicate>(condition);
    ASSERT_TRUE(forRouter);
    // The message uses the ids of the slot itself, 3 and 4, and spells the prefix /8 out as the
    // mask 255.0.0.0.
    EXPECT_TRUE(forRouter->message().includes(Fields{Address{3}("10.0.0.0"), Address{4}("255.0.0.0")}));
}

} // namespace
} // namespace valuetest
