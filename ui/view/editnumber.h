#pragma once

#include <algorithm>

// The user goes on editing while a save is on its way. So each edit gets a number, higher than all before it:
// a save notes the last number that it carries, and its answer ends no edit with a higher one.
using EditNumber = unsigned;

constexpr EditNumber noEdit = 0;

inline EditNumber countEdit() {
    static EditNumber last = noEdit;
    return ++last;
}

// Of views, or of groups of views.
template<class Range> EditNumber getLastEditOf(const Range& holders) {
    EditNumber last = noEdit;
    for (const auto& holder : holders) last = std::max(last, holder->getLastEdit());
    return last;
}
