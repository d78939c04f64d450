/*
 * Checks filters against tables of expected results. A table names the operators a filter offers,
 * rows of an operator and a text with values that pass or fail, and texts that can't be read.
 * expectFilters turns a row into a predicate with createPredicate and runs it on a Record around
 * the value, which the filter finds through the member that field() makes. Two checks do without a
 * table: In on a text filter, and the message that a network filter writes for the router.
 */
#include "values/filters/filters.h"

#include <gtest/gtest.h>

#include "api/message/message.h"
#include "base/address.h"
#include "tests/print.h"
#include "values/convertors/choices.h"
#include "values/convertors/enums.h"

namespace {

using enum IFilter::Operator;
using Bytes = vector<unsigned char>;

// The header keeps the field away from offset 0, so a filter that ignored its member's offset
// would read the header's 0 instead of the value.
template<class T> struct Record {
    unsigned header = 0;
    T field = {};
};
template<class T> member field() { return member(offsetof(Record<T>, field), mbr_type<T>()); }

template<class T> struct Row {
    unsigned op;
    const char* text;
    vector<T> passes, fails;

    Row(unsigned op, const char* text, const vector<T>& passes, const vector<T>& fails = {})
        : op(op), text(text), passes(passes), fails(fails) {}
};

// What a filter does, as its documentation would tell it.
template<class T> struct DocumentedFilter {
    Reference<IFilter> filter;
    // Their order counts too: the digits are compared in the order in which operators() fills its
    // list, and the first operator is the one that tries the unreadable texts.
    const char* offers; // the numbers of the operators
    vector<Row<T>> rows = {};
    vector<const char*> unreadable = {};
};

template<class T> void expectFilters(std::initializer_list<DocumentedFilter<T>> filters) {
    for (auto& [filter, offers, rows, unreadable] : filters) {
        SCOPED_TRACE(&filter - &filters.begin()->filter);
        vector<unsigned> operators;
        filter->operators(operators);
        string offered;
        // One character stands for one operator, which works for numbers up to 9.
        for (unsigned op : operators) offered += static_cast<char>('0' + op);
        EXPECT_EQ(offered, offers);

        for (auto& row : rows) {
            SCOPED_TRACE(row.text);
            const Reference<IFilterPredicate> condition = filter->createPredicate(row.op, row.text);
            // The lambda below calls through this pointer, so null has to stop here. ASSERT leaves
            // the whole function: later rows and filters of the same call then go untested.
            ASSERT_TRUE(condition) << row.op;
            auto test = [&](const T& field) {
                const Record<T> record = {0, field};
                return condition->test(&record);
            };
            for (auto& field : row.passes)
                EXPECT_TRUE(test(field)) << row.op << " passes " << &field - row.passes.begin();
            for (auto& field : row.fails)
                EXPECT_FALSE(test(field)) << row.op << " fails " << &field - row.fails.begin();
        }
        // Unreadable means that createPredicate gives null. Just the first operator is tried, so a
        // filter with such texts must offer at least one.
        for (const char* text : unreadable) EXPECT_FALSE(filter->createPredicate(operators[0], text)) << text;
    }
}

// A value is the position of its name: 0, 1 or 2. "red" is also a part of "dark red", which tells
// Contains from Is.
const char* colours[] = {"red", "green", "dark red", nullptr};

// A "k" counts 1000, not 1024, so "2k" is 2000. "4294967296" is one more than 32 bits hold, and
// "5000M" is beyond them as well; both must be refused rather than wrapped. Contains on a number
// still gives a predicate, but one that passes neither 5 nor 4.
TEST(Filters, CompareNumbers) {
    const member m = field<unsigned>();
    // The ages and countdowns fit a present of 100000 seconds: 99939 is 61 seconds old and above
    // 60, 99940 is exactly 60. With a scale of 100 the same moments are 9993900 and 9994000.
    // 0xFFFFFFFF lies far ahead; an unsigned subtraction would wrap to an age of 100001, yet it
    // must not count as above 60. The interval "0:0:1.5" at 100 units a second is 150.
    expectFilters<unsigned>({
        {.filter = numberFilter(m, 10, nullptr),
         .offers = "236789",
         .rows = {{Is, "2k", {2000}, {1999}},
                  {IsNot, "2k", {1999}, {2000}},
                  {Below, "5", {4}, {5, 0xFFFFFFFF}},
                  {UpTo, "5", {5}, {6}},
                  {Above, "5", {6, 0xFFFFFFFF}, {5}},
                  {From, "5", {5}, {4}},
                  {Contains, "5", {}, {5, 4}}},
         .unreadable = {"2kb", "k2", "-1", "5000M", "4294967296"}},
        {.filter = numberFilter(m, 16, nullptr),
         .offers = "236789",
         .rows = {{Is, "ff", {255}}},
         .unreadable = {"", "fg"}},
        {.filter = numberFilter(m, 10, createEnum(colours)),
         .offers = "236789",
         .rows = {{Is, "green", {1}, {0}}, {Is, "7", {7}}}},
        {.filter = intervalFilter(m, 100),
         .offers = "236789",
         .rows = {{Is, "0:0:1.5", {150}}},
         .unreadable = {"x"}},
        {.filter = ageFilter(m),
         .offers = "236789",
         .rows = {{Above, "60", {99939}, {99940, 0xFFFFFFFF}},
                  {IsNot, "60", {99939, 0xFFFFFFFF}, {99940, 100060}}},
         .unreadable = {"1.5"}},
        {.filter = ageFilter(m, 100),
         .offers = "236789",
         .rows = {{Above, "60", {9993900}, {9994000, 0xFFFFFFFF}}}},
        {.filter = countdownFilter(m, 1),
         .offers = "236789",
         .rows = {{Below, "60", {100059, 99000}, {100060, 0xFFFFFFFF}}}},
    });
    // Signed fields order negative values below zero, so -4 is above -5. With a scale of 10,
    // "-0.5" is stored as -5.
    expectFilters<int>({
        {.filter = integerFilter(field<int>()),
         .offers = "236789",
         .rows = {{Above, "-5", {-4, 0}, {-5, -6}}},
         .unreadable = {"", "5x"}},
        {.filter = fixedPointFilter(field<int>(), 10), .offers = "236789", .rows = {{Is, "-0.5", {-5}}}},
    });
    // "10g" needs more than 32 bits. A suffix without digits reads as 0, while an empty text is
    // refused. "18446744074G" lies just above the largest 64-bit value, 18446744073709551615.
    expectFilters<unsigned long long>({
        {.filter = bigNumberFilter(field<unsigned long long>()),
         .offers = "236789",
         .rows = {{Is, "10g", {10000000000}}, {Is, "k", {0}}},
         .unreadable = {"", "1.5k", "-5", "18446744074G"}},
    });
}

TEST(Filters, CompareRangesAsAWhole) {
    // Subtracting from 0u wraps to the bit patterns of -20 and -10. The unsigned filter takes them
    // for huge numbers, the integer filter for a range below zero.
    const NumberPair range = {10, 20}, negative = {0u - 20, 0u - 10};
    // Below and UpTo judge a range by its upper end, Above and From by its lower one: 10 to 20 is
    // below 21 but not below 20, and from 10 but not above 10. Is compares with the lower end, so
    // "10" matches and "20" doesn't.
    expectFilters<NumberPair>({
        {.filter = rangeFilter(field<NumberPair>()),
         .offers = "2016789",
         .rows = {{Contains, "15", {range}, {negative}},
                  {ContainsNot, "15", {negative}, {range}},
                  {Is, "10", {range}},
                  {Is, "20", {}, {range}},
                  {Below, "21", {range}},
                  {Below, "20", {}, {range}},
                  {UpTo, "20", {range}},
                  {From, "10", {range}},
                  {Above, "10", {}, {range}},
                  {IsNot, "5", {}, {range}}},
         .unreadable = {"", "1-2"}},
        {.filter = integerRangeFilter(field<NumberPair>()),
         .offers = "2016789",
         .rows = {{Contains, "-15", {negative}, {range}}, {Below, "0", {negative}, {range}}}},
    });
}

TEST(Filters, FindTextsAndNames) {
    // Case matters, so "eth" isn't found in "Ether". An empty text with Contains passes any of the
    // tested fields that isn't empty itself.
    expectFilters<string>({
        {.filter = textFilter(field<string>(), nullptr),
         .offers = "0123",
         .rows = {{Contains, "eth", {"ether1"}, {"Ether", "ETH", ""}},
                  {Contains, "", {"a"}, {""}},
                  {ContainsNot, "eth", {""}, {"ether1"}},
                  {Is, "ether1", {"ether1"}, {"Ether1", "ether10"}},
                  {IsNot, "ether1", {"ether10"}, {"ether1"}}}},
    });
    Reference<IEnum> names = createEnum(colours);
    // Used for two filters, which therefore have to agree. 7 has no name: it passes ContainsNot
    // and fails both Contains and Is.
    const vector<Row<unsigned>> byName = {
        {Contains, "red", {0, 2}, {1, 7}}, {ContainsNot, "red", {1, 7}, {0}}, {Is, "red", {0}, {2, 7}}};
    // In a set, a name stands for the bit at its position: "dark red" is 1 << 2, so 4 and 7 pass
    // and 3 doesn't. Its texts must be whole names in the right case. bitFilter compares the whole
    // value with 4: 5 has that bit too, but counts as "false".
    expectFilters<unsigned>({
        {.filter = enumValueFilter(field<unsigned>(), names), .offers = "0123", .rows = byName},
        {.filter = objectTypeFilter(field<unsigned>(), enumConvertor(names, 0, false), names),
         .offers = "0123",
         .rows = byName},
        {.filter = enumValueFilter(field<unsigned>(), names),
         .offers = "0123",
         .rows = {{IsNot, "", {7, 0}}}},
        {.filter = setFilter(field<unsigned>(), names),
         .offers = "01",
         .rows = {{Contains, "dark red", {4, 7}, {3, 0}}, {ContainsNot, "red", {2, 0}, {1}}},
         .unreadable = {"Red", "dark", ""}},
        {.filter = bitFilter(field<unsigned>(), 4),
         .offers = "2",
         .rows = {{Is, "yes", {4}, {5}}, {Is, "false", {5, 0}, {4}}},
         .unreadable = {"Yes", "1", ""}},
    });
    expectFilters<unsigned char>({
        {.filter = boolFilter(field<unsigned char>()),
         .offers = "2",
         .rows = {{Is, "true", {1}, {0}}, {Is, "no", {0}, {1}}}},
    });
    // A text filter refuses In with null, unlike the number filter above, which answers Contains
    // with a predicate that passes neither value.
    EXPECT_FALSE(Reference<IFilter>(textFilter(field<string>(), nullptr))->createPredicate(In, "a"));
}

// EXPECT instead of ASSERT, since ASSERT can't be used in a function that returns a value; after a
// failure the test goes on with whatever address holds.
unsigned ip(const char* text) {
    unsigned address = 0;
    EXPECT_TRUE(parseIp4(&address, text));
    return address;
}

TEST(Filters, FindAddresses) {
    expectFilters<unsigned>({
        {.filter = ipAddressFilter(field<unsigned>()),
         .offers = "45",
         .rows = {{In, "10.0.0.0/8", {ip("10.1.2.3")}, {ip("11.0.0.1")}},
                  {NotIn, "10.0.0.0/8", {ip("11.0.0.1")}, {ip("10.1.2.3")}},
                  {In, "10.0.0.5-10.0.0.9", {ip("10.0.0.7"), ip("10.0.0.9")}, {ip("10.0.0.10")}}},
         .unreadable = {"10.0.0.1/8", "x"}},
    });
    const NumberPair small = {ip("192.168.1.0"), ip("255.255.255.0")};
    expectFilters<NumberPair>({
        {.filter = networkFilter(field<NumberPair>()),
         .offers = "45",
         .rows =
             {{In, "10.0.0.0/24", {{ip("10.0.0.2"), ip("10.0.0.3")}}, {{ip("10.0.0.250"), ip("10.0.1.2")}}}}},
        {.filter = networkEnumFilter(field<NumberPair>(), nullptr),
         .offers = "425",
         .rows = {{In, "192.168.0.0/16", {small}},
                  {Is, "192.168.0.0/16", {}, {small}},
                  {Is, "192.168.1.0/24", {small}},
                  {In, "192.168.1.0/25", {}, {small}},
                  {NotIn, "192.168.0.0/16", {}, {small}}},
         .unreadable = {"192.168.1.0/16", "192.168.1.0/"}},
    });
    const Bytes vendor = {0, 0, 0x5e, 1, 2, 3}, other = {0, 0x01, 0x5e, 1, 2, 3};
    // The text is a prefix of the address, and an empty one also passes an empty field. Two bytes
    // are too few to pass: {0, 0} fails In "00:00" although it begins that way, and {0, 1} fails
    // NotIn although it doesn't. An empty field does pass NotIn.
    expectFilters<Bytes>({
        {.filter = macAddressFilter(field<Bytes>()),
         .offers = "45",
         .rows = {{In, "00:00", {vendor}, {other, {}, {0, 0}}},
                  {In, "", {vendor, {}}},
                  {NotIn, "00:00", {other, {}}, {vendor, {0, 1}}}},
         .unreadable = {"1:2:3:4:5:6:7", "x"}},
    });
}

TEST(Filters, TellTheRouterWhichNetworksAreWanted) {
    const nv::u32_id address(1), mask(2), kind(0xfe0017);
    // With a pair field instead of null the filter works on the router's side, and NotIn is no
    // longer among its operators.
    Reference<IFilter> filter = networkEnumFilter(
        field<NumberPair>(), createU32PairField({0, field<NumberPair>().type}, address, mask));
    EXPECT_TRUE(filter->routerSide());
    vector<unsigned> operators;
    filter->operators(operators);
    EXPECT_EQ(operators, (vector<unsigned>{In, Is}));

    for (auto [op, expected] : {std::pair{In, 6u}, {Is, 0u}}) {
        Reference<IFilterPredicate> condition = filter->createPredicate(op, "10.0.0.0/8");
        // This is a plain pointer into the predicate, so condition has to stay alive while it is
        // used.
        auto* routers = static_cast<IRouterPredicate*>(condition->cast(IRouterPredicate::castId));
        ASSERT_TRUE(routers);
        const nv::message message = routers->message();
        // The fallback 9 differs from both expected values; a missing field would otherwise look
        // like the 0 of Is.
        EXPECT_EQ(message.getU32(kind.tag(), 9), expected);
        EXPECT_EQ(message.getU32(address.tag()), ip("10.0.0.0"));
        EXPECT_EQ(message.getU32(mask.tag()), ip("255.0.0.0"));
    }
}

struct Optional {
    unsigned value = 0;
    bool present = false;
};

TEST(Filters, LookIntoOtherFilters) {
    // The inner filter gets an element of the list, not the record, hence offset 0; the list
    // itself is found through the record.
    const member value(0, mbr_type<unsigned>()), list = field<vector<unsigned>>();
    // The inner number filter reads at the field's own offset, which works because value is the
    // first member of Optional. An absent value never equals: {5, false} fails Is and passes
    // IsNot.
    expectFilters<Optional>({
        {.filter = optFilter(member(offsetof(Record<Optional>, field.present), mbr_type<bool>()),
                             numberFilter(field<unsigned>(), 10, nullptr)),
         .offers = "236789",
         .rows = {{Is, "5", {{5, true}}, {{5, false}, {6, true}}},
                  {IsNot, "5", {{5, false}, {6, true}}, {{5, true}}}}},
    });
    // Is wants a list with elements that are all 2, IsNot one without any 2. So {1, 2, 3} fails
    // Is, {1, 2} fails IsNot, and an empty list passes IsNot alone.
    expectFilters<vector<unsigned>>({
        {.filter = multiFilter(list, arrayAccessor(), numberFilter(value, 10, nullptr)),
         .offers = "236789",
         .rows = {{Is, "2", {{2, 2}}, {{1, 2, 3}, {}}}, {IsNot, "2", {{1, 3}, {}}, {{1, 2}}}}},
    });
    // For Contains one matching element is enough; ContainsNot allows none and so passes an empty
    // list.
    expectFilters<vector<string>>({
        {.filter = multiFilter(field<vector<string>>(), stringArrayAccessor(),
                               textFilter(member(0, mbr_type<string>()), nullptr)),
         .offers = "0123",
         .rows = {{Contains, "c", {{"ab", "cd"}}, {{"ab"}, {}}},
                  {ContainsNot, "c", {{"ab"}, {}}, {{"ab", "cd"}}}}},
    });
    const member m = field<unsigned>();
    // notFilter gives the same result here as the filter inside it. A union lists its parts'
    // operators one after the other, "45" and then "236789", so Below reaches the number and In
    // the address.
    expectFilters<unsigned>({
        {.filter = notFilter(m, numberFilter(m, 10, nullptr)),
         .offers = "236789",
         .rows = {{Is, "5", {5}, {6}}}},
        {.filter = unionFilter({ipAddressFilter(m), numberFilter(m, 10, nullptr)}),
         .offers = "45236789",
         .rows = {{Below, "10", {9}, {10}}, {In, "10.0.0.0/8", {ip("10.0.0.1")}}},
         .unreadable = {"x"}},
    });
}

} // namespace
