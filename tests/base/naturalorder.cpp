#include "base/naturalorder.h"

#include <gtest/gtest.h>
#include <vector>

TEST(NaturalOrder, CountsTheFirstNumber) {
    for (auto [first, second] : {std::pair{"ether2", "ether10"},
                                 {"wlan1", "wlan1a"},
                                 {"ether1.20", "ether1.9"},
                                 {"ab10", "b2"},
                                 {"a9", "b1"},
                                 {"", "1"},
                                 {"ether", "ether1"},
                                 {"7 days", "10 days"},
                                 {"a1", "\xe9"
                                        "1"}, // accents come behind letters only before numbers
                                 {"\xe9", "a"}}) {
        EXPECT_TRUE(less(first, second)) << first << " and " << second;
        EXPECT_FALSE(less(second, first)) << first << " and " << second;
    }
    EXPECT_FALSE(less("ether01", "ether1"));
    EXPECT_FALSE(less("ether1", "ether01"));
}

TEST(NaturalOrder, PrefixesNeverContradictItAndDecideBetweenUsualNames) {
    std::vector<string> texts;
    for (const char* start : {"", "e", "e-", "e:", "\xe9", "fourteen chars", "a text of more than 16"})
        for (const char* number :
             {"", "0", "007", "7", "10", "99999999", "100000000", "99999999999999999999999"})
            for (const char* rest : {"", ".9", ".20", "\xe9"}) texts.push_back(string(start) + number + rest);
    for (const string& a : texts)
        for (const string& b : texts) {
            const SortPrefix ofA = naturalPrefix(a), ofB = naturalPrefix(b);
            ASSERT_TRUE(!ofA.decidesAgainst(ofB) || (ofA < ofB) == less(a, b))
                << a.c_str() << " and " << b.c_str();
        }
    for (const char* other : {"ether2", "ether10", "customer-123456", "ether"})
        EXPECT_TRUE(naturalPrefix("ether2").decidesAgainst(naturalPrefix(other))) << other;
}
