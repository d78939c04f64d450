#include "base/vector.h"

void vector_base::reserve_raw(std::size_t bytes, const char* textWhenFull) {
    if (bytes <= blockCapacity(first)) return;
    const std::size_t used = last - first;
    first = static_cast<char*>(growBlock(first, bytes, textWhenFull));
    last = first + used;
}

void* vector_base::insertGap(void* pos, std::size_t count, std::size_t elementSize) {
    const std::size_t bytes = count * elementSize, offset = static_cast<char*>(pos) - first;
    if (bytes == 0) return pos;
    reserve_raw(last - first + bytes);
    char* gap = first + offset;
    std::memmove(gap + bytes, gap, last - gap);
    last += bytes;
    return gap;
}

void* vector_base::erase(void* from, void* to) {
    if (from != to) {
        std::memmove(from, to, last - static_cast<char*>(to));
        last -= static_cast<char*>(to) - static_cast<char*>(from);
    }
    return from;
}
