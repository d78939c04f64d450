#pragma once

#include <cstddef>
#include <malloc.h>

// Where the containers' memory comes from. No container stores its capacity: it asks the heap how large its
// block is. Every request is rounded up to a multiple of 8 bytes, and a process without memory ends.

// The block made at least that large, wherever it lies then, or a new one for null; it goes back with free.
// When there is no memory, the text goes to abortMessage and the process aborts.
void* growBlock(void* block, std::size_t bytes, const char* textWhenFull);

// The usable size of the block that begins there; 0 for null.
inline std::size_t blockCapacity(const void* block) { return malloc_usable_size(const_cast<void*>(block)); }

// The first address past the block; null for null.
inline void* blockEnd(void* block) { return static_cast<char*>(block) + blockCapacity(block); }

// What ended the process, for whoever reads its remains.
extern const char* abortMessage;
