#pragma once

#include "tests/menus/menutest.h"

// For the tests of the IP menus.
class IpTest : public MenuTest {
protected:
    // The elements of a list have these fields, and no others.
    static void expectElements(const vector<sample::Fields>& sent, const vector<sample::Fields>& expected) {
        ASSERT_EQ(sent.size(), expected.size());
        for (unsigned i = 0; i < sent.size(); ++i)
            EXPECT_TRUE(sent[i].includes(expected[i]) && expected[i].includes(sent[i])) << "element " << i;
    }
};
