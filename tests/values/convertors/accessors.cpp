/*
 * Checks accessors, which present a record as a row of elements, and the convertors that
 * multiConvertor builds from an accessor and a convertor for one element. expectElements() takes a
 * value apart and rebuilds it through append(), so reading and writing are tested against each
 * other. The later tests cover lists of unequal length, placement in memory, and how whole lists
 * are shown, ordered and grouped.
 */
#include "values/convertors/accessors.h"

#include "base/ip6address.h"
#include "tests/values/convertors/documented.h"
#include "values/convertors/addresses.h"
#include "values/convertors/choices.h"
#include "values/convertors/mac.h"
#include "values/convertors/numbers.h"
#include "values/convertors/ranges.h"
#include "values/convertors/text.h"
#include "values/convertors/wrappers.h"

namespace {

using Numbers = vector<unsigned>;
using Bytes = vector<unsigned char>;
constexpr unsigned open = 0xFFFFFFFF;
IConvertor* number() { return numberConvertor(10, 0, open, 0, 0); }

// Reads all elements of one value, appends them to an empty one, and expects them to be the same.
template<class T, class E> void expectElements(IAccessor* kind, T value, const vector<E>& elements) {
    Reference<IAccessor> accessor = kind;
    T copy = {};
    // Stops here when the counts differ, because the loop below goes by the expected number and
    // would read elements the value does not have.
    ASSERT_EQ(accessor->count(&value), elements.size());
    EXPECT_EQ(accessor->elementSize(), sizeof(E));
    Element scratch(accessor);
    for (unsigned i = 0; i < elements.size(); ++i) {
        const void* element = scratch.take(&value, i);
        EXPECT_TRUE(*static_cast<const E*>(element) == elements[i]) << i;
        accessor->append(&copy, element);
    }
    EXPECT_TRUE(copy == value);
    accessor->clear(&value);
    EXPECT_EQ(accessor->count(&value), 0u);
}

struct TwoLists {
    Numbers first, second;
    friend bool operator==(const TwoLists&, const TwoLists&) = default;
};

TEST(Accessors, ReadAndAppendElements) {
    expectElements<Numbers, unsigned>(arrayAccessor(), {5, 6}, {5, 6});
    expectElements<vector<unsigned long long>, unsigned long long>(bigArrayAccessor(), {1ull << 40},
                                                                   {1ull << 40});
    expectElements<vector<string>, string>(stringArrayAccessor(), {"a", ""}, {"a", ""});
    expectElements<vector<Bytes>, Bytes>(rawArrayAccessor(), {{1, 2}, {}}, {{1, 2}, {}});
    expectElements<vector<IP6Address>, IP6Address>(ip6ArrayAccessor(), {{{1}}, {}}, {{{1}}, {}});
    expectElements<Numbers, NumberPair>(pairArrayAccessor(), {1, 2, 3, 4}, {{1, 2}, {3, 4}});
    // The first word holds the set bits: 0x16 is 2 + 4 + 16, which gives 1, 2 and 4, and the top
    // bit gives 31.
    expectElements<NumberPair, unsigned>(bitsAccessor(), {0x80000016, 0}, {1, 2, 4, 31});
    expectElements<NumberPair, Tristate>(tristateAccessor(), {1, 4}, {{0, false}, {2, true}});
    // Elements of the first list come out with false, those of the second with true, and append()
    // has to put them back into the right list.
    expectElements<TwoLists, Tristate>(tristateArrayAccessor(), {{7}, {9, 11}},
                                       {{7, false}, {9, true}, {11, true}});

    // The second part of a pair lies 4 bytes into the element, behind the first unsigned. The
    // lists {1, 2} and {3, 4} are read crosswise, as {1, 3} and {2, 4}.
    const member second(offsetof(TwoLists, second), nullptr), here;
    expectElements<TwoLists, NumberPair>(
        tupleAccessor(member(4, nullptr), arrayAccessor(), here, arrayAccessor(), second), {{1, 2}, {3, 4}},
        {{1, 3}, {2, 4}});
}

TEST(Accessors, BearUnevenLists) {
    const Numbers words = {5, 6, 7};
    Reference<IAccessor> pairs = pairArrayAccessor();
    // The odd 7 still counts as a pair of its own, so three words make two elements.
    EXPECT_EQ(pairs->count(&words), 2u);
    EXPECT_EQ(static_cast<NumberPair*>(Element(pairs).take(&words, 1))->first, 7u);

    const TwoLists lists = {{1, 2, 3}, {4, 5}};
    Reference<IAccessor> tuple = tupleAccessor(member(4, nullptr), arrayAccessor(), member(), arrayAccessor(),
                                               member(offsetof(TwoLists, second), nullptr));
    // The shorter list decides: 3 and 2 entries make two elements, and the 3 in the first list is
    // left out.
    EXPECT_EQ(tuple->count(&lists), 2u);

    // Bit 3 is the 8 in the second word. Appending it sets it in the first word and must also
    // clear it in the second.
    NumberPair bits = {0, 8};
    const unsigned bit = 3;
    Reference<IAccessor>(bitsAccessor())->append(&bits, &bit);
    EXPECT_EQ(bits, (NumberPair{8, 0}));
}

// As in records, where long numbers may begin behind a short one.
TEST(Accessors, PutLongNumbersAtAnyMultipleOfFour) {
    struct Lists {
        Numbers ports = {80};
        vector<unsigned long long> bytes = {1ull << 40};
    } lists;
    Reference<IAccessor> tuple = tupleAccessor(member(4, nullptr), arrayAccessor(), member(),
                                               bigArrayAccessor(), member(offsetof(Lists, bytes), nullptr));
    // The temporary Element lives until the statement ends, so what take() returned is still valid
    // while append() copies it into the same lists.
    tuple->append(&lists, Element(tuple).take(&lists, 0));
    EXPECT_EQ(lists.bytes, (vector<unsigned long long>{1ull << 40, 1ull << 40}));
}

TEST(MultiValues, ShowTheirElements) {
    // The last argument decides about empty elements: false keeps their place, as in ", b", and
    // true drops them with their comma. Reading is refused even for "a", which the element's own
    // convertor would take.
    expectAsDocumented<vector<string>>({
        {.convertor = multiConvertor(stringArrayAccessor(), textConvertor(0, open), false),
         .expects = "text",
         .onlyShows = {{{"a", "b", "c"}, "a, b, c"}, {{"", "b"}, ", b"}, {{}, ""}},
         .refuses = {"", "a"}},
        {.convertor = multiConvertor(stringArrayAccessor(), textConvertor(0, open), true),
         .expects = "text",
         .onlyShows = {{{"", "b", "", "c"}, "b, c"}, {{""}, ""}}},
    });
    // A pair with equal ends is shown as one number, so 3, 3 becomes 3 and not 3-3.
    expectAsDocumented<Numbers>({
        {.convertor = multiConvertor(pairArrayAccessor(), rangeConvertor(10, 0, open), false),
         .expects = "range",
         .onlyShows = {{{1, 2, 3, 3}, "1-2, 3"}}},
    });
    expectAsDocumented<TwoLists>({
        {.convertor = multiConvertor(tristateArrayAccessor(), tristateConvertor(number()), false),
         .expects = "decimal number",
         .onlyShows = {{{{7}, {9}}, "7, !9"}}},
    });
}

TEST(MultiValues, OrderAndGroupByTheirElements) {
    // The first difference decides, so {1, 2, 9} comes before {1, 3}, and a list comes before its
    // own continuations.
    expectOrder<Numbers>(multiConvertor(arrayAccessor(), number(), false),
                         {{}, {1, 2}, {1, 2, 0}, {1, 2, 9}, {1, 3}});
    // The first address sets the group by its leading three bytes, whatever follows it. An empty
    // list has no first element and gets -1 with no name.
    expectCategories<vector<Bytes>>(
        multiConvertor(rawArrayAccessor(), macConvertor(true), false),
        {{{{0, 0x00, 0x5e, 1, 2, 3}, {}}, 0x00005e, "00:00:5E..."}, {{}, -1, ""}});
}

} // namespace
