#pragma once

#include <cstdint>

// The beginning of a value's place in its order, as 16 bytes that compare like one number. A long list is
// sorted by these, and needs to look at two values only where their prefixes don't decide.
//
// It must never contradict the values' own order. All zero says nothing, so it may be given for any value. A
// last byte of zero says that this is all: values with the same such prefix are equal.
struct SortPrefix {
    std::uint64_t high = 0, low = 0;

    bool isKnown() const { return high | low; }
    bool decidesAgainst(const SortPrefix& other) const {
        return isKnown() && other.isKnown() && (high != other.high || low != other.low || !(low & 0xFF));
    }
    bool operator<(const SortPrefix& other) const {
        return high != other.high ? high < other.high : low < other.low;
    }
};

inline SortPrefix numberPrefix(std::uint64_t number) { return {number, 0x100}; }
