#pragma once

#include <algorithm>

// Whether a vector or a list holds the value. The search is linear, so it is meant for short collections.
template<class Values, class Value> bool contains(const Values& values, const Value& value) {
    return std::find(values.begin(), values.end(), value) != values.end();
}
