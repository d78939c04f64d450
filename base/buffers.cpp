#include "base/buffers.h"

#include <algorithm>
#include <cstring>
#include <unistd.h>

#include "platform/system.h"

constexpr int largeBlock = 128;

bool OutputBuffer::deliver() {
    const int pending = static_cast<int>(putNext - putBegin);
    const int sent = pending ? send(putBegin, pending) : 0;
    std::memmove(putBegin, putBegin + sent, pending - sent);
    putNext -= sent;
    return sent == pending;
}

int OutputBuffer::overflow(int c) {
    if (c == endOfFile) return endOfFile;
    *putNext++ = static_cast<char>(c);
    if (deliver()) return c;
    --putNext;
    return endOfFile;
}

consolebuf::consolebuf(int which) : console(GetStdHandle(which)) {}

int consolebuf::send(const char* bytes, int n) { return writeToConsole(console, bytes, n) ? n : 0; }

int filebuf_out::send(const char* bytes, int n) {
    int sent = 0;
    while (sent < n) {
        const auto count = ::write(file, bytes + sent, n - sent);
        if (count <= 0) break;
        sent += static_cast<int>(count);
    }
    return sent;
}

int filebuf_out::xsputn(const char* from, int n) {
    if (n < largeBlock) return OutputBuffer::xsputn(from, n);
    return deliver() ? send(from, n) : 0;
}

int filebuf_out::seekoff(int offset, Direction direction, int) {
    return deliver() ? static_cast<int>(::lseek(file, offset, direction)) : -1;
}

int filebuf_in::underflow() {
    if (getNext < getEnd) return byteOf(*getNext);
    const bool keepsLast = getNext > getBegin;
    const char last = keepsLast ? getNext[-1] : '\0';
    const auto count = ::read(file, area + 1, sizeof area - 1);
    if (count <= 0) return endOfFile;
    area[0] = last;
    setg(keepsLast ? area : area + 1, area + 1, area + 1 + count);
    return byteOf(*getNext);
}

int filebuf_in::xsgetn(char* to, int n) {
    if (n < largeBlock) return streambuf::xsgetn(to, n);
    int done = std::min(n, static_cast<int>(getEnd - getNext));
    std::memcpy(to, getNext, done);
    getNext += done;
    if (done == n) return n;

    while (done < n) {
        const auto count = ::read(file, to + done, n - done);
        if (count <= 0) break;
        done += static_cast<int>(count);
    }
    empty();
    if (done > 0) {
        area[0] = to[done - 1];
        getBegin = area;
    }
    return done;
}

int filebuf_in::seekoff(int offset, Direction direction, int) {
    if (direction == fromCurrent) offset -= static_cast<int>(getEnd - getNext);
    const auto position = ::lseek(file, offset, direction);
    if (position >= 0) empty();
    return static_cast<int>(position);
}
