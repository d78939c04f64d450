#pragma once

#include <initializer_list>
#include <limits>
#include <utility>

#include "values/kit/valueconvertor.h"
#include "values/kit/writer.h"

// The phrases from which a convertor with limits builds its describe() text.
struct LimitPhrases {
    std::string_view above;  // "number greater then ": used when there is a lower limit only
    std::string_view within; // "number in range "
    std::string_view any;    // "number"
};

template<class T, class Print>
void describeLimits(ShortText& text, const LimitPhrases& phrases, T min, T max, Print print) {
    using Limits = std::numeric_limits<T>;
    if (max != Limits::max())
        text << phrases.within << '[' << print(min) << ';' << print(max) << ']';
    else if (min != Limits::min())
        text << phrases.above << print(static_cast<T>(min - 1));
    else
        text << phrases.any;
}

template<class T> string describeLimits(const LimitPhrases& phrases, T min, T max) {
    ShortText text;
    describeLimits(text, phrases, min, max, [](T limit) { return limit; });
    return text;
}

// The first bound that the value doesn't exceed, or -1 (no category) above them all.
template<class T> int categoryUpTo(std::initializer_list<int> bounds, T value) {
    for (int bound : bounds)
        if (std::cmp_less_equal(value, bound)) return bound;
    return -1;
}

// A number that has to lie between two limits.
template<class T> class LimitedConvertor : public ValueConvertor<T> {
public:
    LimitedConvertor(T min, T max) : min(min), max(max) {}

protected:
    bool accepts(const T& value) override { return min <= value && value <= max; }

    const T min, max;
};
