#include "base/heap.h"

#include <cstdlib>

const char* abortMessage = nullptr;

void* growBlock(void* block, std::size_t bytes, const char* textWhenFull) {
    // The containers count in 32 bits: a larger block could not be addressed.
    constexpr std::size_t largest = 0xFFFFFFF8;
    void* grown = bytes <= largest ? std::realloc(block, (bytes + 7) & ~std::size_t(7)) : nullptr;
    if (grown) return grown;
    abortMessage = textWhenFull;
    std::abort();
}
