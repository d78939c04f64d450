#pragma once

#include <algorithm>

// Whether a value is among those of a vector or a list. It looks at each in turn: for short ones.
template<class Values, class Value> bool contains(const Values& values, const Value& value) {
    return std::find(values.begin(), values.end(), value) != values.end();
}
