#pragma once

#include <compare>

// Two numbers that make one value: the bounds of a range, an address and its mask, a date and its time of
// day, the members that a set includes and the members that it excludes.
struct NumberPair {
    unsigned first = 0;
    unsigned second = 0;

    friend bool operator==(const NumberPair&, const NumberPair&) = default;
    friend auto operator<=>(const NumberPair&, const NumberPair&) = default;
};

inline bool numPairLess(const NumberPair* a, const NumberPair* b) { return *a < *b; }
