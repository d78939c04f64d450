#include "api/connection/chunks.h"

void writeChunks(vector<unsigned char>& out, unsigned channel, const unsigned char* data, unsigned length) {
    unsigned char channelByte = static_cast<unsigned char>(channel);
    do {
        const unsigned part = std::min(length, 255u);
        out.push_back(static_cast<unsigned char>(part));
        out.push_back(channelByte);
        out.insert(out.end(), data, data + part);
        data += part;
        length -= part;
        channelByte = continuedChunk;
    } while (length > 0);
}

bool ChunkReader::take(Chunk& chunk) {
    const unsigned left = buffer.size() - taken;
    const unsigned char* next = buffer.begin() + taken;
    if (left < 2 || left < next[0] + 2u) {
        buffer.erase(buffer.begin(), buffer.begin() + taken);
        taken = 0;
        return false;
    }
    chunk.length = next[0];
    chunk.channelByte = next[1];
    std::copy(next + 2, next + 2 + chunk.length, chunk.data);
    taken += chunk.length + 2;
    return true;
}

void ChunkReader::clear() {
    buffer.clear();
    taken = 0;
}
