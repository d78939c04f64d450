#include "values/convertors/choices.h"

#include "base/numberpair.h"
#include "tests/values/convertors/documented.h"
#include "values/convertors/enums.h"
#include "values/convertors/intervals.h"
#include "values/convertors/numbers.h"

namespace {

constexpr unsigned open = 0xFFFFFFFF;
const char* amounts[] = {"none", "all", nullptr};
const MapEntry sizes[] = {{1500, "jumbo"}, {open, "auto"}, {9000, "x (y)"}, {0, nullptr}};

TEST(Choices, ReadNamesAndFreeValues) {
    expectAsDocumented<unsigned>({
        {.convertor = enumConvertor(createEnum(amounts), 0, false),
         .expects = "selection",
         .bothWays = {{0, "none"}, {1, "all"}},
         .onlyShows = {{7, "unknown"}},
         .refuses = {"All", "all ", "1", "unknown", ""}},
        {.convertor = enumConvertor(nullptr, 0, false),
         .expects = "selection",
         .onlyShows = {{0, "unknown"}},
         .refuses = {"all"}},
        {.convertor = namedValueConvertor(createEnum(amounts), intervalConvertor(0, 60, 1)),
         .expects = "time interval in range [00:00:00;00:01:00]",
         .bothWays = {{0, "none"}, {30, "00:00:30"}},
         .alsoReads = {{"0:0:1", 1}},
         .refuses = {"None", "61"}},
        {.convertor = namedNumberConvertor(createEnum(sizes), numberConvertor(10, 1, 9000, 0, 0)),
         .expects = "decimal number in range [1;9000]",
         .bothWays = {{1500, "1500 (jumbo)"}, {64, "64"}, {open, "auto"}, {9000, "9000 (x (y))"}},
         .onlyShows = {{9001, "unknown"}},
         .alsoReads = {{"jumbo", 1500}, {"1500 (anything", 1500}, {"x (y)", 9000}},
         .refuses = {"9001", "9001 (jumbo)", "jumb", "64(x)"}},
    });
    expectAsDocumented<NumberPair>({
        {.convertor = setConvertor(createEnum(sizes)), // 1500 has bit 28, the largest number bit 31
         .expects = "set",
         .onlyShows = {{{1u << 28 | 1u << 31, 0}, "jumbo auto"}, {{4, 0}, ""}, {{0, open}, ""}},
         .refuses = {"jumbo", ""}},
        {.convertor = setConvertor(nullptr), .expects = "set", .onlyShows = {{{open, 0}, ""}}},
    });
}

TEST(Choices, OrderByNameOrNumber) {
    expectOrder<unsigned>(enumConvertor(createEnum(amounts), 0, false), {7, 1, 0});
    expectOrder<unsigned>(enumConvertor(createEnum(amounts), 0, true), {0, 1, 7});
    expectOrder<NumberPair>(setConvertor(nullptr), {{3, 3}, {3, 1}, {7, 0}});
    Reference<IConvertor> set = setConvertor(nullptr);
    const NumberPair a = {3, 1}, b = {2, 0};
    EXPECT_FALSE(set->less(&a, &b) || set->less(&b, &a));
}

TEST(Choices, AreTheirOwnCategories) {
    expectCategories<unsigned>(enumConvertor(createEnum(amounts), 0, false),
                               {{1, 1, "all"}, {7, 7, "unknown"}});
}

TEST(Choices, ClearToTheirDefault) {
    Reference<IConvertor> convertor = enumConvertor(createEnum(amounts), 1, false);
    unsigned value = 7;
    EXPECT_FALSE(convertor->isSet(&value));
    convertor->clear(&value);
    EXPECT_EQ(value, 1u);
    EXPECT_TRUE(convertor->isSet(&value));
    EXPECT_FALSE(convertor->parse(&value, "ALL"));
    EXPECT_EQ(value, open);
}

TEST(Choices, OfferNumbersWithTheirNames) {
    Reference<IConvertor> convertor =
        namedNumberConvertor(createEnum(sizes), numberConvertor(10, 1, 9000, 0, 0));
    auto* list = static_cast<IEnum*>(convertor->cast(IEnum::castId));
    string name;
    EXPECT_TRUE(list->name(1500, &name));
    EXPECT_EQ(name, "1500 (jumbo)");
    EXPECT_TRUE(list->name(open, &name));
    EXPECT_EQ(name, "auto");
    EXPECT_FALSE(list->name(9001, nullptr));
    EXPECT_EQ(convertor->cast(IConvertor::castId), static_cast<IConvertor*>(convertor));
    EXPECT_EQ(convertor->cast(1), nullptr);
}

} // namespace
