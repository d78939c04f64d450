#include "base/naturalorder.h"

#include <gtest/gtest.h>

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
