#pragma once

#include "base/vector.h"

// How several streams share one link: everything travels in chunks of a length byte, a channel byte and at
// most 255 bytes of data. What was written at once begins with its channel's number; its further chunks carry
// 0xFF.

constexpr unsigned char continuedChunk = 0xFF;

void writeChunks(vector<unsigned char>& out, unsigned channel, const unsigned char* data, unsigned length);

struct Chunk {
    unsigned char channelByte;
    unsigned char length;
    unsigned char data[255];
};

// Finds the chunks in a stream that arrives in pieces of any size. Whoever handles a chunk may add and take
// more before it returns.
class ChunkReader {
public:
    void add(const unsigned char* data, unsigned length) { buffer.insert(buffer.end(), data, data + length); }
    bool take(Chunk& chunk); // false: the rest of the next one has yet to arrive
    void clear();

private:
    vector<unsigned char> buffer;
    unsigned taken = 0; // bytes at the front that are done with
};
