#pragma once

#include "api/container/ifilterpredicate.h"
#include "base/ienum.h"
#include "base/string.h"
#include "base/vector.h"

// What a column offers to the filter bar: its operators, and a way to make a condition from an operator and
// the text that the user typed. The condition is tested on the records that the table shows.
class IFilter : public IBase {
public:
    // The order matters: filters compare operators by their numbers.
    enum Operator : unsigned { Contains, ContainsNot, Is, IsNot, In, NotIn, Below, UpTo, Above, From };
    static constexpr bool isNegative(unsigned op) { return op == ContainsNot || op == IsNot || op == NotIn; }

    // Appends the offered operators, in the order in which the bar shows them.
    virtual void operators(vector<unsigned>& out) = 0;
    // Null for an unreadable text.
    virtual IFilterPredicate* createPredicate(unsigned op, const string& text) = 0;
    virtual IEnum* valueEnum() { return nullptr; } // values to choose from in place of typing
    virtual bool routerSide() { return false; }    // whether the router understands the conditions too
};
