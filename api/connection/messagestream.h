#pragma once

#include "api/message/message.h"

// Messages travel on a channel of their own. Each message is one write: two length bytes (the high byte
// first), then the flat message.

constexpr unsigned messageChannel = 1;

// False, with nothing written, when the message is too long for the two length bytes.
bool frameMessage(const nv::message& message, nv::bytes& out);

class MessageReader {
public:
    // Takes the channel's next chunk, and answers whether it completes a message.
    bool add(unsigned channelByte, const unsigned char* data, unsigned length);
    nv::message take(); // the completed message; of a damaged message, the fields before the damage

private:
    unsigned expected() const { return buffer[0] << 8 | buffer[1]; }

    nv::bytes buffer;
    bool taken = true; // true: chunks are dropped until a new message begins
};
