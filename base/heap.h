#pragma once

#include <cstddef>
#include <malloc.h>

// Where the containers' memory comes from. No container stores its capacity: it asks the heap how large its
// block is. Every request is rounded up to a multiple of 8 bytes, and a process without memory ends.

// Like realloc: returns the block, perhaps moved, with at least that many bytes, or a new block for null.
// Release it with free. When there is no memory, abortMessage is set to `textWhenFull` and the process
// aborts.
void* growBlock(void* block, std::size_t bytes, const char* textWhenFull);

// The usable size of a block in bytes; 0 for null.
inline std::size_t blockCapacity(const void* block) { return malloc_usable_size(const_cast<void*>(block)); }

// The first address past the block; null for null.
inline void* blockEnd(void* block) { return static_cast<char*>(block) + blockCapacity(block); }

// Why the process aborted, for whoever looks at it in a debugger or a core dump.
extern const char* abortMessage;
