#pragma once

#include <algorithm>

// The selected characters of a text: from `anchor`, where the selection began, to `end`, where the caret or
// the mouse went. The end may lie before the anchor.
struct TextSelection {
    unsigned anchor = 0, end = 0;

    unsigned first() const { return std::min(anchor, end); }
    unsigned last() const { return std::max(anchor, end); }
    unsigned length() const { return last() - first(); }
    bool empty() const { return anchor == end; }
    TextSelection within(unsigned length) const { return {std::min(anchor, length), std::min(end, length)}; }
    bool operator==(const TextSelection&) const = default;
};
