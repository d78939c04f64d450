#pragma once

#include <utility>

#include "base/reference.h"
#include "values/filters/ifilter.h"
#include "values/kit/valueconvertor.h"
#include "values/kit/wrapper.h"

// Filters and conditions differ in one function each; these make objects of them.

template<class Test> class Condition : public IFilterPredicate {
public:
    explicit Condition(Test holds) : holds(std::move(holds)) {}
    bool test(const void* record) override { return holds(record); }

private:
    const Test holds;
};

// Create makes the condition for an operator and a text, or null.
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

// The condition that `holds` is true for the T at the member.
template<class T, class Test> IFilterPredicate* createCondition(const member& m, Test holds) {
    return new Condition([=](const void* record) { return holds(valueAt<T>(partOf(record, m))); });
}
