#pragma once

#include <utility>

#include "base/reference.h"
#include "values/filters/ifilter.h"
#include "values/kit/valueconvertor.h"
#include "values/kit/wrapper.h"

// Most filters, and most conditions, differ from each other in a single function. These templates make a
// filter or a condition from that function.

template<class Test> class Condition : public IFilterPredicate {
public:
    explicit Condition(Test holds) : holds(std::move(holds)) {}
    bool test(const void* record) override { return holds(record); }

private:
    const Test holds;
};

// `create` makes the condition for an operator and a text, or answers null if it can't read the text.
template<class Create> class FilterOf : public IFilter {
public:
    FilterOf(std::initializer_list<unsigned> offered, IEnum* names, Create create)
        : offered(offered), names(names), create(std::move(create)) {}

    void operators(vector<unsigned>& out) override { out.insert(out.end(), offered.begin(), offered.end()); }
    IFilterPredicate* createPredicate(unsigned op, const string& text) override { return create(op, text); }
    IEnum* valueEnum() override { return names; }

private:
    const vector<unsigned> offered;
    const Reference<IEnum> names;
    const Create create;
};

// A condition that applies `holds` to the field of type T that lies at `m` in the record.
template<class T, class Test> IFilterPredicate* createCondition(const member& m, Test holds) {
    return new Condition([=](const void* record) { return holds(valueAt<T>(partOf(record, m))); });
}
