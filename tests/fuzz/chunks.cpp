#include <cstdint>

#include "api/connection/chunks.h"
#include "api/connection/messagestream.h"
#include "base/check.h"
#include "tests/fuzz/quiet.h"

// Every message on the link, when its bytes arrive in pieces of one size.
static vector<nv::bytes> read(const uint8_t* data, size_t size, size_t piece) {
    ChunkReader chunks;
    MessageReader messages;
    vector<nv::bytes> found;
    for (size_t at = 0; at < size; at += piece) {
        chunks.add(data + at, std::min(piece, size - at));
        for (Chunk chunk; chunks.take(chunk);) {
            if (!messages.add(chunk.channelByte, chunk.data, chunk.length)) continue;
            found.push_back({});
            messages.take().flatten(found.back());
        }
    }
    return found;
}

// What the bytes say doesn't depend on how they arrive. The first byte is the size of the pieces.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    silenceLog();
    if (size < 2) return 0;
    check(read(data + 1, size - 1, data[0] + 1) == read(data + 1, size - 1, size));
    return 0;
}
