#pragma once

#include "tests/menus/menutest.h"

// For tests that put objects of their own at a path, and name the demo router's interfaces.
class IpTest : public MenuTest {
protected:
    Section& serve(const Path& path, std::initializer_list<sample::Fields> objects = {}) {
        return router.add({.path = path, .name = "object"}, objects);
    }
    Section& serveSettings(const Path& path, const sample::Fields& fields) {
        return router.add({.path = path, .name = "settings", .kind = Section::item}, {fields});
    }

    // The elements of a list have these fields, and no others.
    static void expectElements(const vector<sample::Fields>& sent, const vector<sample::Fields>& expected) {
        ASSERT_EQ(sent.size(), expected.size());
        for (unsigned i = 0; i < sent.size(); ++i)
            EXPECT_TRUE(sent[i].includes(expected[i]) && expected[i].includes(sent[i])) << "element " << i;
    }

    // "OK" names the field as wrong, and nothing is sent.
    void expectRefused(const Text& field) {
        takeRequests();
        press("OK");
        EXPECT_TRUE(box().starts_with("Wrong " + field + "|")) << field << ": " << box();
        EXPECT_EQ(takeRequests(), "");
        if (findMessageBox()) answer("OK");
    }
};
