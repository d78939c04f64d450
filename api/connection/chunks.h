#pragma once

#include "base/vector.h"

// How several streams share one link: everything travels in chunks of a length byte, a channel byte and at
// most 255 bytes of data. The first chunk of each write carries the channel's number in its channel byte; the
// further chunks of that write carry 0xFF.

constexpr unsigned char continuedChunk = 0xFF;

void writeChunks(vector<unsigned char>& out, unsigned channel, const unsigned char* data, unsigned length);

struct Chunk {
    unsigned char channelByte;
    unsigned char length;
    unsigned char data[255];
};

// Finds the chunks in a stream that arrives in pieces of any size. Code that handles a chunk may call `add`
// and `take` again before it returns.
class ChunkReader {
public:
    void add(const unsigned char* data, unsigned length) { buffer.insert(buffer.end(), data, data + length); }
    bool take(Chunk& chunk); // false: the next chunk hasn't arrived whole yet
    void clear();

private:
    vector<unsigned char> buffer;
    unsigned taken = 0; // how many bytes at the buffer's front were handed out already
};
