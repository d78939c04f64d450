#pragma once

#include <algorithm>

// The user may go on editing while a save is on its way. So each edit gets a number, higher than all before
// it. A save notes the number of the last edit that it carries, and the reload after the router's answer
// leaves edits with higher numbers alone.
using EditNumber = unsigned;

constexpr EditNumber noEdit = 0;

// Answers the number for a new edit.
inline EditNumber countEdit() {
    static EditNumber last = noEdit;
    return ++last;
}

// The newest edit in a range of views, or of groups of views.
template<class Range> EditNumber getLastEditOf(const Range& holders) {
    EditNumber last = noEdit;
    for (const auto& holder : holders) last = std::max(last, holder->getLastEdit());
    return last;
}
