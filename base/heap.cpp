#include "base/heap.h"

#include <cstdlib>

const char* abortMessage = nullptr;

void* allocateBlock(std::size_t bytes, const char* textWhenFull) {
    // The containers count in 32 bits: a larger block could not be addressed.
    constexpr std::size_t largest = 0xFFFFFFF8;
    void* block = bytes <= largest ? std::malloc((bytes + 7) & ~std::size_t(7)) : nullptr;
    if (block) return block;
    abortMessage = textWhenFull;
    std::abort();
}
