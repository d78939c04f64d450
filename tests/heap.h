#pragma once

#include <cstddef>

extern "C" std::size_t __sanitizer_get_current_allocated_bytes();

// All that the process has allocated and not freed. Unlike the leak check at its end, this also sees what
// piles up in a list that somebody still holds.
inline std::size_t bytesOnHeap() { return __sanitizer_get_current_allocated_bytes(); }
