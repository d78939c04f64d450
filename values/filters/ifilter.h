#pragma once

#include "api/container/ifilterpredicate.h"
#include "base/ienum.h"
#include "base/string.h"
#include "base/vector.h"

// What a column offers to the filter bar: operators, and a condition on the rows made from one of them and
// what the user typed. The condition is tested on the records that the table shows.
class IFilter : public IBase {
public:
    // In the order of their numbers; the second of each of the first three pairs is the opposite of the
    // first.
    enum Operator : unsigned { Contains, ContainsNot, Is, IsNot, In, NotIn, Below, UpTo, Above, From };
    static constexpr bool isNegative(unsigned op) { return op == ContainsNot || op == IsNot || op == NotIn; }

    // Appends them in the order in which the bar shows them.
    virtual void operators(vector<unsigned>& out) = 0;
    // Null for an unreadable text.
    virtual IFilterPredicate* createPredicate(unsigned op, const string& text) = 0;
    virtual IEnum* valueEnum() { return nullptr; } // values to choose from in place of typing
    virtual bool routerSide() { return false; }    // whether the router understands the conditions too
};
