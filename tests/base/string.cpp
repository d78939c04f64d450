/*
 * Fixes how the project's string treats memory, ranges and order, above all where it differs from
 * std::string. The first cases watch the address of the block to see when one is made or kept. The
 * others give it its own text as source, let ranges run past the end, and search for empty texts.
 */
#include "base/string.h"

#include <gtest/gtest.h>

#include "tests/print.h"

namespace {

TEST(String, OwnsNoBlockUntilItReceivesOne) {
    string s;
    EXPECT_EQ(s.capacity(), 0u);
    EXPECT_STREQ(s.c_str(), "");
    s.assign(string());
    EXPECT_EQ(s.begin(), nullptr);
    // Copying makes a block even for an empty source, whereas the assignment above made none.
    EXPECT_NE(string(s).begin(), nullptr);
}

TEST(String, GrowsByWhatItNeedsAndNeverShrinks) {
    string s;
    for (unsigned n = 1; n <= 100; ++n) {
        s.append('x');
        ASSERT_EQ(s.size(), n);
        // The first character already brings room for 15, and the zero behind the text is not
        // counted in size.
        ASSERT_GE(s.capacity(), std::max(n, 15u));
        ASSERT_EQ(s.c_str()[n], 0);
    }
    const char* block = s.begin();
    s.resize(3);
    s.assign("ab");
    s.clear();
    EXPECT_EQ(s.begin(), block);
    EXPECT_STREQ(s.c_str(), "");
}

TEST(String, IsEmptiedByEmptyBraces) {
    string text = "full";
    // Empty braces could also initialise a null const char*; the assignment has to give an empty
    // string.
    text = {};
    EXPECT_TRUE(text.empty());
}

// The source lies in the block being changed, so it must be read before it is moved or
// overwritten. The insert takes the last two of 32 characters, "ef". The replace swaps 3 of 34
// characters for the 31 behind them, which makes 62, and the assign keeps the two from index 60
// on.
TEST(String, TakesItsOwnTextAsSource) {
    string s = "0123456789abcdef";
    s.append(s);
    EXPECT_EQ(s, "0123456789abcdef0123456789abcdef");
    s.insert(1, s, 30, string::npos);
    EXPECT_EQ(s, "0ef123456789abcdef0123456789abcdef");
    s.replace(0, 3, s, 3, 100);
    EXPECT_EQ(s, "123456789abcdef0123456789abcdef123456789abcdef0123456789abcdef");
    s = s;
    EXPECT_EQ(s.size(), 62u);
    s.assign(s, 60, 9);
    EXPECT_EQ(s, "ef");
}

TEST(String, ReplacesAndErasesUpToTheEnd) {
    string s = "interface";
    EXPECT_EQ(s.replace(5, string::npos, "net"), "internet");
    EXPECT_EQ(s.replace(0, 5, 1, 'x'), "xnet");
    EXPECT_EQ(s.replace(0, 1, "sub"), "subnet");
    EXPECT_EQ(s.replace(s.begin(), s.begin() + 3, 2, 'x'), "xxnet");
    const char sub[] = "submarine";
    EXPECT_EQ(s.replace(s.begin(), s.begin() + 2, sub, sub + 3), "subnet");
    EXPECT_EQ(s.erase(3), "sub");
    EXPECT_EQ(s.substr(3), "");
    char copy[] = "....";
    // Asked for 9 characters, copy gives the 2 that exist and adds no zero, so the dots stay.
    EXPECT_EQ(s.copy(copy, 9, 1), 2u);
    EXPECT_STREQ(copy, "ub..");
}

// Bytes count as signed: \x80 is -128 and comes before 'a', while std::string would put it behind.
// If one text begins with the other, the shorter comes first, whatever byte follows.
TEST(String, ComparesSignedBytesAndShorterFirst) {
    struct {
        string a, b;
        int order;
    } cases[] = {
        {"a", "ab", -1},
        {"ab", "a", 1},
        {"b", "ab", 1},
        {"", "", 0},
        {"\x80", "a", -1},
        {"12345678\xFF", "12345678", 1},
        {"123456789\xFF", "1234567890", -1},
        {string("a\0b", 3), string("a\0c", 3), -1},
    };
    for (auto& [a, b, order] : cases) {
        EXPECT_EQ(a.compare(b), order) << a << " and " << b;
        EXPECT_EQ(b.compare(a), -order) << a << " and " << b;
    }
    EXPECT_EQ(string("ether10").compare(5, 9, "ether1", 9), -1);
}

TEST(String, SearchesFromEitherSide) {
    const string s = "a.b.c", none;
    const unsigned npos = string::npos;
    // An empty text is found at 4 but not at 5, the end, nor in an empty string, though
    // std::string finds it there. Backwards, a start of 9 is cut to the length 5. A last argument
    // of 1 shortens the text sought, so ".x" means just ".".
    struct {
        unsigned found, expected;
    } cases[] = {
        {s.find('.'), 1},
        {s.find(".", 2), 3},
        {s.find("", 4), 4},
        {s.find("", 5), npos},
        {none.find(""), npos},
        {s.find(".c."), npos},
        {s.rfind('.'), 3},
        {s.rfind(".b", 0), npos},
        {s.rfind("", 9), 5},
        {none.rfind(""), npos},
        {s.find_first_of("cb"), 2},
        {s.find_first_of("a", 5), npos},
        {s.find_last_of("ab"), 2},
        {s.find_last_of('.', 2), 1},
        {s.find_first_not_of("a."), 2},
        {s.find_first_not_of("", 3), 3},
        {s.find_last_not_of("c."), 2},
        {s.find(".x", 2, 1), 3},
        {s.find_last_of("bc", 4, 1), 2},
        {none.find_last_not_of("x"), npos},
    };
    for (unsigned i = 0; i < std::size(cases); ++i)
        EXPECT_EQ(cases[i].found, cases[i].expected) << "case " << i;
}

} // namespace
