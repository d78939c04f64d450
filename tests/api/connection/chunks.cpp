/*
 * Checks the two layers that carry messages. writeChunks() cuts bytes into chunks, each headed by
 * a length and a channel byte, and ChunkReader finds them again; frameMessage() makes the bytes
 * that go into such chunks, and MessageReader joins them back into a message. Both readers are fed
 * in pieces of many sizes, so that no result rests on where the input happens to be split.
 */
#include "api/connection/chunks.h"

#include <gtest/gtest.h>

#include "api/connection/messagestream.h"
#include "api/message/protocol.h"

namespace {

using Bytes = vector<unsigned char>;

// Values repeat only after 256 bytes, so a lost or swapped piece shows up in a comparison. Index
// 37 gives 259, stored as 3.
Bytes counting(unsigned length) {
    Bytes bytes(length);
    for (unsigned i = 0; i < length; ++i) bytes[i] = static_cast<unsigned char>(i * 7);
    return bytes;
}

// What each chunk says of itself: its length and its channel byte.
Bytes headers(const Bytes& stream) {
    Bytes headers;
    // The step is the data's length plus the two header bytes: after a full chunk at 0 the next
    // starts at 257.
    for (unsigned at = 0; at < stream.size(); at += stream[at] + 2)
        headers.insert(headers.end(), &stream[at], &stream[at] + 2);
    return headers;
}

TEST(Chunks, CutWhatIsWrittenIntoPiecesOf255Bytes) {
    struct Case {
        unsigned length;
        Bytes headers;
    } cases[] = {{0, {0, 1}}, {255, {255, 1}}, {256, {255, 1, 1, 255}}, {600, {255, 1, 255, 255, 90, 255}}};
    // 600 bytes make 255 + 255 + 90, with channel byte 255 from the second chunk on. Empty data
    // still makes one chunk, while exactly 255 bytes get no empty one after them.
    for (auto& [length, expected] : cases) {
        Bytes stream;
        writeChunks(stream, 1, counting(length).begin(), length);
        EXPECT_TRUE(headers(stream) == expected) << length;
    }
}

TEST(Chunks, AreFoundHoweverTheirBytesArrive) {
    const Bytes data = counting(300);
    Bytes stream;
    writeChunks(stream, 1, data.begin(), data.size());
    writeChunks(stream, 4, nullptr, 0);
    for (unsigned piece = 1; piece <= stream.size(); ++piece) {
        ChunkReader reader;
        Bytes channels, arrived;
        for (unsigned at = 0; at < stream.size(); at += piece) {
            reader.add(&stream[at], std::min(piece, stream.size() - at));
            // One piece can complete several chunks, so they are taken until none is left.
            for (Chunk chunk; reader.take(chunk);) {
                channels.push_back(chunk.channelByte);
                arrived.insert(arrived.end(), chunk.data, chunk.data + chunk.length);
            }
        }
        EXPECT_TRUE(channels == Bytes({1, 255, 4})) << piece;
        EXPECT_TRUE(arrived == data) << piece;
    }
}

// A message of the router as it travels: all objects of the path {20, 0} asked for by handler 5.
TEST(MessageStream, WritesTheBytesThatRoutersRead) {
    nv::message message;
    message.setU32(SYS_CMD, CMD_GETALL);
    message.setBool(SYS_REPLYEXP, true);
    message.setU32(SYS_REQID, 1);
    message.setU32Array(SYS_TO, {20, 0});
    message.setU32Array(SYS_FROM, {0, 5});
    Bytes framed, stream;
    ASSERT_TRUE(frameMessage(message, framed));
    writeChunks(stream, messageChannel, framed.begin(), framed.size());
    EXPECT_TRUE(stream == Bytes({0x31, 0x01, 0x00, 0x2F, 0x4D, 0x32, 0x05, 0x00, 0xFF, 0x01, 0x06, 0x00, 0xFF,
                                 0x09, 0x01, 0x07, 0x00, 0xFF, 0x08, 0x04, 0x00, 0xFE, 0x00, 0x02, 0x00, 0xFF,
                                 0x88, 0x02, 0x00, 0x00, 0x00, 0x00, 0x00, 0x05, 0x00, 0x00, 0x00, 0x01, 0x00,
                                 0xFF, 0x88, 0x02, 0x00, 0x14, 0x00, 0x00, 0x00, 0x00, 0x00, 0x00, 0x00}));
}

TEST(MessageStream, FindsMessagesInChunksOfAnySize) {
    nv::message message;
    message.setString(STD_DESCR, string(500, 'x'));
    Bytes framed;
    ASSERT_TRUE(frameMessage(message, framed));
    // The small sizes split the message within its first bytes, or give it an empty first chunk.
    for (unsigned first : {0u, 1u, 2u, 3u, 255u}) {
        MessageReader reader;
        // A continued chunk with no beginning must be ignored and must not disturb the message
        // that follows.
        EXPECT_FALSE(reader.add(continuedChunk, framed.begin(), 10)) << "the end of something older";
        EXPECT_FALSE(reader.add(messageChannel, framed.begin(), first));
        EXPECT_FALSE(reader.add(continuedChunk, framed.begin() + first, 200));
        EXPECT_TRUE(reader.add(continuedChunk, framed.begin() + first + 200, framed.size() - first - 200));
        EXPECT_TRUE(reader.take().includes(message));
        EXPECT_FALSE(reader.add(continuedChunk, framed.begin(), 100)) << "more than the length said";
    }
    MessageReader reader;
    const unsigned char nothing[] = {0, 0, 77};
    EXPECT_FALSE(reader.add(messageChannel, nothing, sizeof nothing));
}

TEST(MessageStream, RefusesWhatIsTooLong) {
    nv::message message;
    // Three fields of 30000 bytes make 90000, and a refused message must leave nothing behind in
    // framed.
    for (unsigned field = 1; field <= 3; ++field) message.setRaw(field, Bytes(30000));
    Bytes framed;
    EXPECT_FALSE(frameMessage(message, framed));
    EXPECT_TRUE(framed.empty());
}

} // namespace
