#pragma once

#include <algorithm>
#include <iterator>
#include <vector>

// Sorts rows, or pointers to them, and keeps equal ones in their order. The order may run in a circle, as
// that of names does. Parts that fit the processor's cache are sorted one by one before they are merged,
// since what a pointer points to lies anywhere in memory.
template<class Row, class Less> void sortRows(Row* begin, Row* end, Less less) {
    constexpr long part = 2048;
    if (end - begin <= part) {
        std::stable_sort(begin, end, less);
        return;
    }
    Row* middle = begin + (end - begin) / 2;
    sortRows(begin, middle, less);
    sortRows(middle, end, less);
    std::vector<Row> upper(std::make_move_iterator(begin), std::make_move_iterator(middle));
    for (Row& row : upper) {
        while (middle < end && less(*middle, row)) *begin++ = std::move(*middle++);
        *begin++ = std::move(row);
    }
}
