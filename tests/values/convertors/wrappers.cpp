/*
 * Tests convertors built around others: ones that pick a member, blank out zero, add text around a
 * value, join two fields or offer several forms for one setting. Such a convertor gets a pointer
 * to the whole structure and reaches a part by the offset in a `member`, so the small structures
 * here fix the layout that the cases rely on. Alternatives try their forms in order, and the form
 * that takes a text empties the others.
 */
#include "values/convertors/wrappers.h"

#include "tests/values/convertors/documented.h"
#include "values/convertors/addresses.h"
#include "values/convertors/alternatives.h"
#include "values/convertors/booleans.h"
#include "values/convertors/choices.h"
#include "values/convertors/enums.h"
#include "values/convertors/numbers.h"
#include "values/convertors/text.h"

namespace {

constexpr unsigned open = 0xFFFFFFFF;
IConvertor* number(unsigned min = 0) { return numberConvertor(10, min, open, 0, 0); }
template<class T> member at(std::size_t offset) { return member(offset, mbr_type<T>()); }

// memberConvertor is told the place of `value` alone, yet `present` decides whether there is a
// text, so the order of these fields matters.
struct Optional {
    bool present = false;
    unsigned value = 0;
    friend bool operator==(const Optional&, const Optional&) = default;
};

// Here the flag follows the value. tristateConvertor is given no offsets, so this order matters
// too.
struct Negatable {
    unsigned value = 0;
    bool negated = false;
    friend bool operator==(const Negatable&, const Negatable&) = default;
};

TEST(Wrappers, ShowAndReadTheirParts) {
    const member value = at<unsigned>(offsetof(Optional, value));
    expectAsDocumented<Optional>({
        {.convertor = memberConvertor(value, number(1)),
         .expects = "decimal number greater then 0",
         .bothWays = {{{true, 5}, "5"}},
         .onlyShows = {{{false, 5}, ""}},
         .refuses = {"", "x"}},
    });
    // Zero is where these differ: the plain prefix shows "rx 0", the one with a member and `true`
    // shows nothing, and the postfix is added even to a blank number. Addresses hold their first
    // octet in the lowest byte, so 0x0100000a is 10.0.0.1.
    expectAsDocumented<unsigned>({
        {.convertor = blankConvertor(ipConvertor(false)),
         .expects = "non zero ip address",
         .bothWays = {{0x0100000a, "10.0.0.1"}, {0, ""}},
         .refuses = {"0.0.0.0"}},
        {.convertor = prefixConvertor(number(), "rx "),
         .expects = "decimal number",
         .onlyShows = {{5, "rx 5"}, {0, "rx 0"}},
         .refuses = {"rx 5", "5"}},
        {.convertor = prefixConvertor(at<unsigned>(0), number(), "rx ", true),
         .expects = "decimal number",
         .onlyShows = {{5, "rx 5"}, {0, ""}}},
        {.convertor = postfixConvertor(blankConvertor(number()), " ms"),
         .expects = "decimal number",
         .onlyShows = {{5, "5 ms"}, {0, " ms"}},
         .refuses = {"5 ms"}},
    });
    const member first = at<unsigned>(0), second = at<unsigned>(sizeof(unsigned));
    // The separator belongs to the second field: when that is blank, 10 is shown alone, and it is
    // read with or without the trailing separator.
    expectAsDocumented<NumberPair>({
        {.convertor = doubleFieldConvertor(first, number(), second, blankConvertor(number()), " / "),
         .expects = "double field",
         .bothWays = {{{10, 7}, "10 / 7"}, {{10, 0}, "10"}},
         .alsoReads = {{"10 / ", {10, 0}}, {"", {0, 0}}},
         .refuses = {"10/7", "10 / 7 / 7"}},
        {.convertor = doubleFieldConvertor(first, notConvertor(), second, number(), ""),
         .expects = "double field",
         .onlyShows = {{{1, 7}, "!7"}, {{0, 7}, "7"}},
         .refuses = {"!7"}},
    });
    expectAsDocumented<Negatable>({
        {.convertor = tristateConvertor(number()),
         .expects = "decimal number",
         .onlyShows = {{{5, true}, "!5"}, {{5, false}, "5"}},
         .refuses = {"5"}},
    });
}

TEST(Wrappers, OrderAndMarkTheirParts) {
    Reference<IConvertor> optional = memberConvertor(at<unsigned>(offsetof(Optional, value)), number());
    // A missing value sorts first, whatever number lies behind the flag.
    expectOrder<Optional>(optional, {{false, 9}, {true, 1}, {true, 2}});
    // Negated values come after plain ones: !1 follows 2.
    expectOrder<Negatable>(tristateConvertor(number()), {{1, false}, {2, false}, {1, true}});
    expectOrder<NumberPair>(doubleFieldConvertor(at<unsigned>(0), number(), at<unsigned>(4), number(), ""),
                            {{1, 9}, {2, 1}, {2, 2}});
    Optional value;
    // `present` is false here, so the answer is about the convertor and not about this value.
    EXPECT_TRUE(optional->hasOptValue(&value));
    optional->clear(&value);
    EXPECT_TRUE(optional->isSet(&value));
}

// What a pool setting looks like: an address, the name of a pool, or a number that is also the selector.
struct Source {
    unsigned kind = 0, address = 0, count = 0;
    string name = {};
    friend bool operator==(const Source&, const Source&) = default;
};
// Matches forms() by position: address, count, name. The two lists have to be changed together.
const vector<member> parts = {at<unsigned>(offsetof(Source, address)), at<unsigned>(offsetof(Source, count)),
                              at<string>(offsetof(Source, name))};
// Text comes last because it takes whatever is not empty; placed earlier, it would take "300" from
// the number form.
vector<Reference<IConvertor>> forms() { return {ipConvertor(false), number(1), textConvertor(1, open)}; }
constexpr unsigned localhost = 0x0100007f;

TEST(Alternatives, GiveATextToTheFirstFormThatTakesIt) {
    // Without a selector the first form in use is shown, so an address wins over a count and a
    // name. With one, reading stores 4, 5 or 6 in `kind` and showing follows it: {6, localhost} is
    // empty because its name is. The unlisted 9 still shows the address.
    expectAsDocumented<Source>({
        {.convertor = altConvertor(parts, forms()),
         .expects = "non zero ip address or decimal number greater then 0 or non empty text",
         .bothWays = {{{0, localhost}, "127.0.0.1"}, {{0, 0, 300}, "300"}, {{0, 0, 0, "pool"}, "pool"}},
         .onlyShows = {{{}, "0.0.0.0"}, {{0, localhost, 300, "pool"}, "127.0.0.1"}},
         .refuses = {""}},
        {.convertor = altConvertor(at<unsigned>(0), parts, forms(), {4, 5, 6}),
         .expects = "non zero ip address or decimal number greater then 0 or non empty text",
         .bothWays = {{{4, localhost}, "127.0.0.1"}, {{5, 0, 300}, "300"}, {{6, 0, 0, "pool"}, "pool"}},
         .onlyShows = {{{6, localhost}, ""}, {{9, localhost}, "127.0.0.1"}},
         .refuses = {""}},
    });
    // With no forms there is nothing to look at, so even a null value gives an empty text.
    EXPECT_EQ(Reference<IConvertor>(altConvertor({}, {}))->toString(nullptr), "");
}

TEST(Alternatives, ClearTheFormsThatAreNotInUse) {
    Reference<IConvertor> convertor = altConvertor(parts, forms());
    Source source = {0, localhost, 5, "pool"};
    convertor->parse(&source, "300");
    EXPECT_EQ(source, (Source{0, 0, 300}));
    convertor->parse(&source, "");
    // No form takes the empty text, and afterwards none of them holds a value.
    EXPECT_FALSE(convertor->isSet(&source));

    // Two forms in one place: the one that takes the text isn't cleared by the other.
    Reference<IConvertor> shared = altConvertor({parts[0], parts[0]}, {ipConvertor(false), number()});
    shared->parse(&source, "127.0.0.1");
    EXPECT_EQ(source.address, localhost);
}

TEST(Alternatives, CompareChoicesWithoutListingThem) {
    struct Odd : IEnum {
        // isSet and less have to manage with offers(); asking for the list fails the test.
        void values(vector<unsigned>&) override { ADD_FAILURE() << "the list may be long"; }
        bool name(unsigned, string*) override { return true; }
        bool offers(unsigned value) override { return value % 2; }
    };
    static const char* reserved[] = {"", "", "two", nullptr};
    static const MapEntry four[] = {{4, "four"}, {0, nullptr}};
    IEnum* tables = unionEnum(createEnum(reserved), createEnum(four));
    IEnum* names = extraValueEnum(unionEnum(new Odd, tables), 6, "six");
    const Reference<IConvertor> convertor = altConvertor({at<unsigned>(0)}, {enumConvertor(names, 0, true)});
    // Odd offers 1, 3, 5 and 7, the tables 2 and 4, and the extra value is 6, which leaves 0 and
    // 8. In `reserved` the index is the value, and an empty name offers nothing.
    for (unsigned value = 0; value <= 8; ++value)
        EXPECT_EQ(convertor->isSet(&value), value % 8 != 0) << value;
    const unsigned one = 1, six = 6;
    EXPECT_TRUE(convertor->less(&one, &six));
}

TEST(Alternatives, OrderFormsByTheirTexts) {
    // The form decides first, then the value within it, so 30 comes before 200 as a number. Adding
    // 1 << 24 raises the last octet, giving 127.0.0.2.
    expectOrder<Source>(
        altConvertor(parts, forms()),
        {{0, localhost}, {0, localhost + (1 << 24)}, {0, 0, 30}, {0, 0, 200}, {0, 0, 0, "pool"}});
    expectOrder<Source>(altConvertor(parts, forms()), // as texts, 9 would come after 10.0.0.1
                        {{}, {0, localhost}, {0, 0, 9}, {0, 0, 10}, {0, 0, 0, "1"}});
    expectOrder<Source>(altConvertor(at<unsigned>(0), parts, forms(), {4, 5, 6}),
                        {{4, localhost}, {5, 0, 9}, {5, 0, 10}, {6, 0, 0, "1"}});
    const Source unknown = {9};
    Reference<IConvertor> selecting = altConvertor(at<unsigned>(0), parts, forms(), {4, 5, 6});
    // 9 is not among 4, 5 and 6, so the value counts as not set.
    EXPECT_FALSE(selecting->isSet(&unknown));
}

} // namespace
