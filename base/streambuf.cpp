/*
 * Holds the default transfers between a caller's memory and the two character areas. Both loops
 * copy whole blocks with memcpy, and call a virtual operation only when an area is used up. A
 * derived class therefore needs to supply just underflow and overflow to get working block
 * transfers.
 */
#include "base/streambuf.h"

#include <algorithm>
#include <cstring>

int streambuf::seekoff(int, Direction, int) { return -1; }
int streambuf::seekpos(int, int) { return -1; }

void streambuf::setg(char* begin, char* next, char* end) {
    getBegin = begin;
    getNext = next;
    getEnd = end;
}

void streambuf::setp(char* begin, char* end) {
    putBegin = putNext = begin;
    putEnd = end;
}

int streambuf::uflow() {
    // underflow refills the area without consuming the character; the step past it happens here.
    return underflow() == endOfFile || getNext == getEnd ? endOfFile : byteOf(*getNext++);
}

int streambuf::xsgetn(char* to, int n) {
    int done = 0;
    while (done < n) {
        if (getNext == getEnd) {
            const int c = uflow();
            if (c == endOfFile) break;
            to[done++] = static_cast<char>(c);
        }
        // The area may still be empty after uflow; count is then 0 and the loop asks again.
        const int count = std::min(static_cast<int>(getEnd - getNext), n - done);
        if (count > 0) std::memcpy(to + done, getNext, count);
        getNext += count;
        done += count;
    }
    return done;
}

int streambuf::xsputn(const char* from, int n) {
    int done = 0;
    while (done < n) {
        if (putNext == putEnd) {
            // overflow takes this one character itself, so the copy below starts behind it.
            if (overflow(byteOf(from[done])) == endOfFile) break;
            ++done;
        }
        const int count = std::min(static_cast<int>(putEnd - putNext), n - done);
        if (count > 0) std::memcpy(putNext, from + done, count);
        putNext += count;
        done += count;
    }
    return done;
}
