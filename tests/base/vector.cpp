/*
 * Fixes when the project's vector allocates, how much, and what happens to its elements. Block
 * addresses and capacities show the growth, and reference counts show whether elements are copied
 * and released in balance. Several calls take their arguments from the vector they change. Vectors
 * of bytes have cases of their own for their growth and the zeroed room behind the end.
 */
#include "base/vector.h"

#include <gtest/gtest.h>

#include "base/reference.h"
#include "base/string.h"

namespace {

TEST(Vector, DoublesOnPushBackOnly) {
    vector<unsigned> pushed;
    unsigned blocks = 0;
    for (unsigned i = 0; i < 1000; ++i) {
        const unsigned* block = pushed.begin();
        pushed.push_back(i);
        blocks += pushed.begin() != block;
        ASSERT_EQ(pushed[i], i);
    }
    // Doubling from 2 reaches 1024 with the tenth block, so the limit leaves no room for growth in
    // small steps. A resize, by contrast, takes little more than it needs.
    EXPECT_LE(blocks, 10u);

    vector<unsigned> resized;
    resized.resize(1000, 7);
    EXPECT_LT(resized.capacity(), 1010u);
    EXPECT_EQ(resized.back(), 7u);
}

TEST(Vector, OwnsNoBlockWhenEmpty) {
    const vector<unsigned> empty;
    vector<unsigned> copy = empty;
    // Inserting nothing, by count or by range, must not allocate.
    copy.insert(copy.end(), 0, 1);
    copy.insert(copy.end(), empty.begin(), empty.end());
    EXPECT_EQ(copy.begin(), nullptr);
    EXPECT_EQ(vector<unsigned char>(0).capacity(), 0u);
}

TEST(Vector, TakesItsOwnElementsAsValues) {
    vector<string> names = {"ether1", "a much longer name that needs a larger block"};
    // The argument lies in the block that push_back may replace, so its value must be secured
    // before the old block goes.
    for (int i = 0; i < 20; ++i) names.push_back(names[0]);
    EXPECT_EQ(names.back(), "ether1");
    names.insert(names.begin(), 3, names[1]);
    EXPECT_EQ(names[2], names[4]);
    // 2 + 20 + 3 = 25 names are inserted into themselves at index 1, which makes 50. The elements
    // 1 to 4 are then the old first four: three long names and "ether1".
    names.insert(names.begin() + 1, names.begin(), names.end());
    EXPECT_EQ(names.size(), 50u);
    names.assign(names.begin() + 1, names.begin() + 5);
    EXPECT_EQ(names, (vector<string>{names[0], names[0], names[0], "ether1"}));
    names.assign(2, names[3]);
    EXPECT_EQ(names, (vector<string>{"ether1", "ether1"}));
    names.resize(4);
    names = names;
    EXPECT_EQ(names.size(), 4u);
}

TEST(Vector, CountsReferencesOfWhatEntersAndLeaves) {
    struct Counted : IBase {};
    const Reference<Counted> object = new Counted;
    {
        vector<Reference<Counted>> all(3, object);
        all.push_back(object);
        // One for object itself, three from the constructor and one pushed.
        EXPECT_EQ(object->getCount(), 5);
        all.erase(all.begin() + 1, all.begin() + 3);
        EXPECT_EQ(object->getCount(), 3);
        vector<Reference<Counted>> moved = std::move(all);
        // Two elements left behind in the source would make this 5.
        EXPECT_EQ(object->getCount(), 3);
    }
    EXPECT_EQ(object->getCount(), 1);
}

TEST(Vector, OfBytesGrowsGeometrically) {
    vector<unsigned char> bytes;
    bytes.insert(bytes.end(), 1, 5);
    EXPECT_GE(bytes.capacity(), 16u);
    // Fills the block to the brim, so that the next byte has to bring a new one.
    bytes.resize(bytes.capacity(), 6);
    const unsigned full = bytes.size();
    bytes.insert(bytes.begin() + 1, 1, 7);
    EXPECT_GE(bytes.capacity(), 2 * full);
    EXPECT_EQ(bytes.subvector(0, 3), (vector<unsigned char>{5, 7, 6}));
    // The vector holds full + 1 bytes, so of the 100 wanted from index full just one exists.
    EXPECT_EQ(bytes.subvector(full, 100).size(), 1u);
}

TEST(Vector, OfBytesReadsAsZeroBehindTheEndOnceGrown) {
    vector<unsigned char> bytes(3, 1);
    bytes.growZeroed(100);
    EXPECT_EQ(bytes.size(), 3u);
    for (const unsigned char* p = bytes.end(); p < bytes.begin() + 100; ++p) ASSERT_EQ(*p, 0);
    *bytes.end() = 9;
    // There is room for 100 already, so a call for 50 must leave the bytes behind the end as they
    // are.
    bytes.growZeroed(50);
    EXPECT_EQ(*bytes.end(), 9);
}

TEST(Vector, ComparesCountsAndElements) {
    EXPECT_EQ(vector<string>(), vector<string>());
    EXPECT_FALSE(vector<unsigned>(2) == vector<unsigned>(3));
    // Both numbers have the same lower 32 bits, so a comparison cut to those would call them
    // equal.
    EXPECT_FALSE((vector<unsigned long long>{1} == vector<unsigned long long>{(1ull << 32) + 1}));
}

} // namespace
