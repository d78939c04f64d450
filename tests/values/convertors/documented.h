#pragma once

#include <gtest/gtest.h>

#include "base/iconvertor.h"
#include "base/reference.h"
#include "base/vector.h"
#include "tests/print.h"

// What a convertor does, as its documentation would tell it: which text each value has, what else people may
// type, and what is refused with which phrase.
template<class T> struct Documented {
    struct Shown {
        T value;
        const char* text;
    };
    struct Typed {
        const char* text;
        T value;
    };

    Reference<IConvertor> convertor;
    const char* expects;
    vector<Shown> bothWays = {};
    vector<Shown> onlyShows = {};
    vector<Typed> alsoReads = {};
    vector<const char*> refuses = {};
};

template<class T> void expectAsDocumented(std::initializer_list<Documented<T>> kinds) {
    for (auto& [convertor, expects, bothWays, onlyShows, alsoReads, refuses] : kinds) {
        SCOPED_TRACE(expects);
        EXPECT_EQ(convertor->describe(), expects);
        auto shows = [&](auto& row) { EXPECT_EQ(convertor->toString(&row.value), row.text); };
        auto reads = [&](auto& row) {
            T value{};
            EXPECT_TRUE(convertor->isValid(row.text)) << row.text;
            EXPECT_TRUE(convertor->parse(&value, row.text)) << row.text;
            EXPECT_TRUE(value == row.value) << row.text << " reads as " << convertor->toString(&value);
        };
        for (auto& row : bothWays) shows(row), reads(row);
        for (auto& row : onlyShows) shows(row);
        for (auto& row : alsoReads) reads(row);
        for (const char* text : refuses) EXPECT_FALSE(convertor->isValid(text)) << text;
    }
}

// The values are given in their order; each comes before all that follow it, and before nothing else.
template<class T> void expectOrder(Reference<IConvertor> convertor, const vector<T>& values) {
    for (auto& a : values)
        for (auto& b : values) {
            SCOPED_TRACE(testing::Message() << convertor->toString(&a) << convertor->toString(&b));
            EXPECT_EQ(convertor->less(&a, &b), &a < &b);
            const SortPrefix ofA = convertor->getSortPrefix(&a), ofB = convertor->getSortPrefix(&b);
            EXPECT_TRUE(!ofA.decidesAgainst(ofB) || (ofA < ofB) == (&a < &b));
        }
}

template<class T>
void expectCategories(Reference<IConvertor> convertor,
                      std::initializer_list<std::tuple<T, int, const char*>> categories) {
    for (auto& [value, key, name] : categories) {
        EXPECT_EQ(convertor->getCategory(&value), key) << convertor->toString(&value);
        EXPECT_EQ(convertor->getCategoryName(&value), name);
    }
}
