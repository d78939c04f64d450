/*
 * Sorts the same rows with sortRows, by number alone, and with std::sort, by number and text, and
 * expects equal results.
 */
#include "base/sort.h"

#include <gtest/gtest.h>

#include <random>
#include <string>

TEST(SortRows, KeepsEqualRowsInTheirOrder) {
    std::mt19937 random(3);
    for (const unsigned count : {0u, 1u, 2048u, 2049u, 10000u}) {
        std::vector<std::pair<unsigned, std::string>> rows;
        // Counting from 100000 keeps the texts six digits long, so their alphabetical order is the
        // order of insertion, which a stable sort has to keep.
        for (unsigned i = 0; i < count; ++i) rows.push_back({random() % 100, std::to_string(100000 + i)});
        auto expected = rows;
        std::sort(expected.begin(), expected.end());
        sortRows(rows.data(), rows.data() + count, [](auto& a, auto& b) { return a.first < b.first; });
        EXPECT_EQ(rows, expected) << count;
    }
}
