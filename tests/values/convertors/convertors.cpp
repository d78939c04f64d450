#include <gtest/gtest.h>

#include <random>

#include "tests/values/convertors/readingback.h"

// A short run of what tests/fuzz tries for as long as one likes.
TEST(Convertors, ReadBackWhatTheyShow) {
    std::mt19937 random(1);
    unsigned char bytes[96];
    for (unsigned run = 0; run < 40000; ++run) {
        for (unsigned char& byte : bytes) byte = static_cast<unsigned char>(random());
        ASSERT_EQ(findReadingFault(bytes, sizeof bytes), "") << "run " << run;
    }
}
