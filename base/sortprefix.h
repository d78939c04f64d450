#pragma once

#include <cstdint>

// A short sort key for a value: 16 bytes that compare like one number. A long list is sorted by these
// prefixes, and two values themselves are compared only where their prefixes don't decide.
//
// A prefix must never contradict the values' own order. All zero means "unknown", and may be given for any
// value. A last byte of zero means that the prefix is complete: two values with the same complete prefix are
// equal.
struct SortPrefix {
    std::uint64_t high = 0, low = 0;

    bool isKnown() const { return high | low; }
    // Whether the two prefixes alone settle the order of their values.
    bool decidesAgainst(const SortPrefix& other) const {
        return isKnown() && other.isKnown() && (high != other.high || low != other.low || !(low & 0xFF));
    }
    bool operator<(const SortPrefix& other) const {
        return high != other.high ? high < other.high : low < other.low;
    }
};

inline SortPrefix numberPrefix(std::uint64_t number) { return {number, 0x100}; }
