#pragma once

#include "base/numberpair.h"
#include "tests/ui/view/viewtest.h"

namespace viewtest {

// The fields that the samples edit. Each uses only one or two of them.
struct Record {
    string text{};
    unsigned number = 0, second = 0;
    bool flag = false;
    NumberPair pair{};
    vector<unsigned> list{};

    std::string print() const;
};

// One kind of view over the record, with a list of names that it may offer.
struct Sample {
    const char* name;
    IView* (*create)(Record& record, Names* names);
    Record usual;
    Record awkward;   // what a round trip through the widgets would spoil
    const char* keys; // that change it when it has the focus; null: it is only read
    const char* wrongKeys = nullptr;
};

const std::vector<Sample>& getSamples();

} // namespace viewtest
