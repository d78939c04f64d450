#pragma once

#include "base/vector.h"

// A packet of the link by MAC address, as it travels over UDP: a header of 22 bytes, then part of a chunk
// stream.
struct MacPacket {
    static constexpr unsigned port = 20561;
    static constexpr unsigned headerSize = 22, largestSize = 1472, largestPayload = largestSize - headerSize;
    enum Type : unsigned char { data = 1, acknowledgement = 2 };

    unsigned char type = data;
    vector<unsigned char> source, destination; // MAC addresses
    unsigned link = 0;
    // In a data packet: where in the stream the payload begins. In an acknowledgement: where the next
    // expected byte lies.
    unsigned sequence = 0;
    vector<unsigned char> payload;

    vector<unsigned char> encode() const;
    bool decode(const unsigned char* packet, unsigned size); // false: too short, or of another version
};
