/*
 * Compares md5() with known digests, written as lowercase hexadecimal digits.
 */
#include "api/login/md5.h"

#include <gtest/gtest.h>

static std::string digestOf(std::string_view text) {
    const auto* bytes = reinterpret_cast<const unsigned char*>(text.data());
    std::string digits;
    for (unsigned char byte : md5({bytes, bytes + text.size()})) {
        // Two digits and the terminating null.
        char pair[3];
        std::snprintf(pair, sizeof pair, "%02x", byte);
        digits += pair;
    }
    return digits;
}

// The examples of the standard: none, one and two blocks.
TEST(Md5, GivesTheStandardsDigests) {
    EXPECT_EQ(digestOf(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(digestOf("abc"), "900150983cd24fb0d6963f7d28e17f72");
    // These 62 bytes fit into a block of 64, but the padding and the length need 9 more, so a
    // second block follows.
    EXPECT_EQ(digestOf("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789"),
              "d174ab98d277d9f5a5611c2c9f419d9f");
    EXPECT_EQ(digestOf("12345678901234567890123456789012345678901234567890123456789012345678901234567890"),
              "57edf4a22be3c955ac49da2e2107b67a");
}
