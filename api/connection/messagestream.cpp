#include "api/connection/messagestream.h"

#include "api/connection/chunks.h"

bool frameMessage(const nv::message& message, nv::bytes& out) {
    nv::bytes framed(2 + message.flatSize());
    unsigned length = framed.size() - 2;
    if (!message.flatten(framed.begin() + 2, length) || length > 0xFFFF) return false;
    framed.resize(2 + length);
    framed[0] = static_cast<unsigned char>(length >> 8);
    framed[1] = static_cast<unsigned char>(length);
    out.swap(framed);
    return true;
}

bool MessageReader::add(unsigned channelByte, const unsigned char* data, unsigned length) {
    if (channelByte != continuedChunk) {
        buffer.clear();
        taken = false;
    }
    if (taken) return false;
    buffer.insert(buffer.end(), data, data + length);
    if (buffer.size() < 2 || buffer.size() < 2 + expected()) return false;
    taken = expected() == 0; // an empty message is skipped
    return !taken;
}

nv::message MessageReader::take() {
    taken = true;
    return nv::message(buffer.begin() + 2, expected());
}
