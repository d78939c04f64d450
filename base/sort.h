#pragma once

#include <algorithm>
#include <iterator>
#include <type_traits>
#include <vector>

// Prefetches into the processor's cache the data of a row some places ahead: what the row points to, or the
// address that its `getCompared` returns.
template<class Row> void announceRow(const Row* row, const Row* end) {
    constexpr long ahead = 16;
    if (end - row <= ahead) return;
    if constexpr (std::is_pointer_v<Row>)
        __builtin_prefetch(row[ahead]);
    else if constexpr (requires { row->getCompared(); })
        __builtin_prefetch(row[ahead].getCompared());
}

// Sorts rows, or pointers to rows, and keeps equal rows in their order. `less` need not be transitive, and
// the order of names (naturalorder.h) isn't. Parts that fit the processor's cache are sorted one by one
// before they are merged, since what a pointer points to lies anywhere in memory.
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
        announceRow(&row, upper.data() + upper.size());
        while (middle < end && less(*middle, row)) {
            announceRow(middle, end);
            *begin++ = std::move(*middle++);
        }
        *begin++ = std::move(row);
    }
}
