#include "values/convertors/lists.h"

#include "tests/values/convertors/documented.h"
#include "values/convertors/enums.h"

namespace {

using Numbers = vector<unsigned>;
constexpr unsigned open = 0xFFFFFFFF;
const MapEntry names[] = {{0, "any"}, {65535, "none"}, {7, "any more"}, {0, nullptr}};

TEST(Lists, ReadNumbersRangesAndNames) {
    expectAsDocumented<Numbers>({
        {.convertor = numberListConvertor(10, 1, 4094),
         .expects = "list of numbers",
         .bothWays = {{{1, 2, 3}, "1,2,3"}, {{}, ""}},
         .alsoReads = {{"1, 2 ,3", {1, 2, 3}}, {"5,", {5}}},
         .refuses = {"0", "4095", "1,,2", "1;2", ",1", "-1", "4294967297"}},
        {.convertor = numberListConvertor(16, 0, open),
         .expects = "list of numbers",
         .bothWays = {{{10, 255}, "a,ff"}}},
        {.convertor = rangeListConvertor(10, 0, 65535, 0, 65535, createEnum(names)),
         .expects = "list of ranges",
         .bothWays =
             {{{1, 5, 7, 7}, "1-5,any more"}, {{0, 0}, "any"}, {{0, 5}, "0-5"}, {{8, 8}, "8"}, {{}, ""}},
         .alsoReads = {{"1 - 5, 8", {1, 5, 8, 8}}, {"any , none", {0, 0, 65535, 65535}}, {"1-2,", {1, 2}}},
         .refuses = {"1-2-3", "3-", "3-,4", "65536", "Any", "anyone", "1 2", "any-5"}},
        {.convertor = rangeListConvertor(16, 0, open, 0, 0, nullptr),
         .expects = "list of ranges",
         .bothWays = {{{10, 255}, "a-ff"}}},
        {.convertor = countedListConvertor(2, 4, 10, 0, 100),
         .expects = "list of numbers in range [0;100] with at least 2 and at most 4 elements",
         .bothWays = {{{1, 2}, "1,2"}},
         .refuses = {"1", "1,2,3,4,5", "", "1,2,", "1,101"}},
        {.convertor = countedListConvertor(0, 4, 10, 5, open),
         .expects = "list of numbers greater then 4 with at most 4 elements"},
        {.convertor = countedIntegerListConvertor(1, open, 10, -2147483648, 2147483647),
         .expects = "list of numbers with at least 1 elements",
         .bothWays = {{{0u - 5, 7}, "-5,7"}}},
    });
}

TEST(Lists, CountTheFullRangeAsNotSet) {
    Reference<IConvertor> convertor = rangeListConvertor(10, 0, 65535, 0, 65535, nullptr);
    Numbers list = {1, 2};
    EXPECT_TRUE(convertor->isSet(&list));
    convertor->clear(&list);
    EXPECT_EQ(convertor->toString(&list), "0-65535");
    EXPECT_FALSE(convertor->isSet(&list));
    list.insert(list.end(), 2, 7);
    EXPECT_TRUE(convertor->isSet(&list));
}

TEST(Lists, OrderElementByElement) {
    expectOrder<Numbers>(numberListConvertor(10, 0, open), {{}, {1, 2}, {1, 2, 0}, {1, 3}, {open}});
    expectOrder<Numbers>(countedIntegerListConvertor(0, 9, 10, -9, 9), {{0u - 1}, {0}, {0, 0}});
    expectOrder<Numbers>(rangeListConvertor(10, 0, open, 0, 0, nullptr), {{1, 9}, {1, 2, 3, 3}, {2, 2}});
}

} // namespace
