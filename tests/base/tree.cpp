/*
 * Drives the project's tree and std::multimap with the same random operations and compares them
 * whenever the size has changed. Numbers derives from the tree to reach its nodes and check the
 * red-black rules, and expectSame adds size, order and values. Fixed seeds make a failure
 * repeatable. Smaller cases cover insertion hints and the map and set built on the tree.
 */
#include <gtest/gtest.h>

#include <map>
#include <random>

#include "base/map.h"
#include "base/string.h"
#include "tests/print.h"

namespace {

// Reaches the links, to see that the tree stays balanced.
struct Numbers : tree<unsigned, KeyAndValue<unsigned, unsigned>> {
    // The number of black nodes on every path, or -1 when the rules are broken.
    static int blackHeight(const Node* node) {
        if (!node) return 0;
        // Each child must point back to its parent, and a red node must have no red child. A
        // breach gives -1, which the callers above hand on to the root.
        for (const Node* child : node->child)
            if (child && (child->parent != node || (node->red && child->red))) return -1;
        const int height = blackHeight(node->child[left]);
        if (height < 0 || height != blackHeight(node->child[right])) return -1;
        // Adds 1 for a black node and 0 for a red one, after both sides have proved equally high.
        return height + !node->red;
    }
    // The header's parent is the root, or null in an empty tree. A root must be black, so a sound
    // tree has a height of at least 1.
    bool isSound() const { return !header.parent || (!header.parent->red && blackHeight(header.parent) > 0); }
};

void expectSame(Numbers& numbers, const std::multimap<unsigned, unsigned>& expected) {
    ASSERT_TRUE(numbers.isSound());
    ASSERT_EQ(numbers.size(), expected.size());
    auto position = numbers.begin();
    for (auto [key, value] : expected) {
        ASSERT_EQ(position->key, key);
        ASSERT_EQ((position++)->value, value);
    }
    ASSERT_EQ(position, numbers.end());
    // Starts from the end position reached above, so stepping back from behind the last element is
    // tested as well.
    for (auto i = expected.rbegin(); i != expected.rend(); ++i) ASSERT_EQ((--position)->value, i->second);
}

TEST(Tree, StaysSortedAndBalancedUnderRandomUse) {
    std::mt19937 random(1);
    Numbers numbers;
    std::multimap<unsigned, unsigned> expected;
    for (unsigned i = 0; i < 3000; ++i) {
        const unsigned key = random() % 200, size = expected.size();
        // The chance to erase grows with i, from none at 0 through a half at 1500 to nearly
        // certain at 2999. So the tree fills first and is then taken apart.
        if (random() % 3000 < i) {
            auto first = expected.lower_bound(key);
            const bool found = first != expected.end() && first->first == key;
            // Erases one element by its iterator, since the tree's erase(key) removes just the
            // first of equal keys; the multimap's own erase(key) would take them all.
            if (found) expected.erase(first);
            ASSERT_EQ(numbers.erase(key), found);
        } else if (i % 2) {
            numbers.insertEqual({key, i});
            expected.insert({key, i});
        } else {
            const bool isNew = !expected.contains(key);
            if (isNew) expected.insert({key, i});
            ASSERT_EQ(numbers.insertUnique({key, i}).second, isNew);
        }
        ASSERT_EQ(numbers.count(key), expected.count(key));
        if (expected.size() != size) expectSame(numbers, expected);
    }
    Numbers copy = numbers, other;
    expectSame(copy, expected);
    other.swap(copy);
    expectSame(copy, {});
    expectSame(other, expected);
    // The upper bound lies behind the last 150, so the keys from 50 to 150 go, both included.
    other.erase(other.lowerBound(50), other.upperBound(150));
    expected.erase(expected.lower_bound(50), expected.upper_bound(150));
    expectSame(other, expected);
}

TEST(Tree, FollowsAHintWhereItFits) {
    Numbers numbers;
    std::multimap<unsigned, unsigned> expected;
    std::mt19937 random(1);
    for (unsigned i = 0; i < 1000; ++i) {
        const unsigned key = random() % 500;
        // Half of the hints are right.
        const auto hint = numbers.lowerBound(i % 2 ? key : random() % 600);
        if (!expected.contains(key)) expected.insert({key, i});
        // A wrong hint must not spoil the order. For a key that exists already, its element is
        // returned and keeps its old value, as the comparison at the end confirms.
        ASSERT_EQ(numbers.insertUnique(hint, {key, i})->key, key);
    }
    expectSame(numbers, expected);

    numbers.clear();
    numbers.insertEqual(numbers.end(), {5, 1});
    const auto second = numbers.insertEqual(numbers.end(), {5, 3});
    // A hint among equal keys decides their order: {5, 2} lands right before {5, 3}. The 7 doesn't
    // fit there and goes to its sorted place, and the hint at the beginning puts {5, 0} first.
    numbers.insertEqual(second, {5, 2});
    numbers.insertEqual(second, {7, 4});
    numbers.insertEqual(numbers.begin(), {5, 0});
    expectSame(numbers, {{5, 0}, {5, 1}, {5, 2}, {5, 3}, {7, 4}});
}

TEST(Map, MakesMissingValues) {
    map<string, string> texts;
    texts["name"] = "ether1";
    EXPECT_EQ(texts["name"], "ether1");
    EXPECT_EQ(texts["comment"], "");
    // Merely reading texts["comment"] has created the entry, and it sorts before "name". find and
    // erase create nothing.
    EXPECT_EQ(texts.begin()->key, "comment");
    EXPECT_EQ(texts.find("mtu"), texts.end());
    EXPECT_EQ(texts.erase("mtu"), 0u);
    const map<string, string> copy = texts;
    texts.clear();
    EXPECT_TRUE(texts.empty());
    EXPECT_EQ(copy.find("name")->value, "ether1");
}

TEST(Map, SortsByTheKindOfItsKey) {
    set<unsigned> unsignedKeys;
    set<int> signedKeys;
    for (int i : {5, -1, 0}) {
        unsignedKeys.insertUnique(i);
        signedKeys.insertUnique(i);
    }
    // As an unsigned key -1 becomes 0xFFFFFFFF and sorts last, as a signed one it comes first.
    EXPECT_EQ(*--unsignedKeys.end(), 0xFFFFFFFF);
    EXPECT_EQ(*signedKeys.begin(), -1);
}

} // namespace
