#pragma once

#include "demo/sample.h"

// The words for what rules test, and for other values that lie in several fields.
namespace sample {

// A test that a rule may use, and turn into its opposite.
struct Matcher {
    Flag used, negated;

    Fields is(const Fields& values) const { return {used, negated(false), values}; }
    Fields isNot(const Fields& values) const { return {used, negated, values}; }
};

// A value that counts only while its flag is set.
template<class Value> struct Option {
    Flag used;
    Field<Value> value;

    Fields operator()(const Value& given) const { return {used, value(given)}; }
};

// A value in two fields: the ends of a range, an address and its mask, an address and its port.
template<class First, class Second = First> struct Both {
    Field<First> first;
    Field<Second> second;

    Fields operator()(const First& one, const Second& other) const { return {first(one), second(other)}; }
};
using Range = Both<unsigned>;
using Network = Both<Ip>;
using Network6 = Both<Ip6, unsigned>;
using Endpoint = Both<Ip, unsigned>;

// Sets a range of flags to false. A client keeps the old value of a field that a message leaves out, so an
// undo can switch a flag off again only if the sample has that flag as false.
inline Fields allOff(unsigned firstFlag, unsigned lastFlag) {
    Fields flags;
    for (unsigned flag = firstFlag; flag <= lastFlag; ++flag) flags.setBool(flag, false);
    return flags;
}

} // namespace sample
