/*
 * Takes a byte stream apart into chunks, the chunks into messages and these into flat bytes, once
 * fed whole and once in pieces, and demands the same list both times.
 */
#include <algorithm>
#include <cstdint>

#include "api/connection/chunks.h"
#include "api/connection/messagestream.h"
#include "base/check.h"
#include "tests/fuzz/quiet.h"

static vector<nv::bytes> readMessages(const uint8_t* data, size_t size, size_t piece) {
    ChunkReader chunks;
    MessageReader messages;
    vector<nv::bytes> found;
    for (size_t at = 0; at < size; at += piece) {
        chunks.add(data + at, std::min(piece, size - at));
        for (Chunk chunk; chunks.take(chunk);)
            if (messages.add(chunk.channelByte, chunk.data, chunk.length)) {
                found.push_back({});
                messages.take().flatten(found.back());
            }
    }
    return found;
}

// The router's bytes bring the same messages in whatever pieces they arrive.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    silenceLog();
    if (size < 2) return 0;
    const vector<nv::bytes> whole = readMessages(data + 1, size - 1, size);
    // The first byte sets the piece, from 1 to 256, so the step is never zero and a 0 means byte
    // by byte.
    check(readMessages(data + 1, size - 1, 1 + data[0]) == whole);
    return 0;
}
