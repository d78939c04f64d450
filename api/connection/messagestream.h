#pragma once

#include "api/message/message.h"

// Messages travel on a channel of their own: each is written at once, as two length bytes (the high one
// first) and the flat message.

constexpr unsigned messageChannel = 1;

// False, with nothing written, when the message is longer than its length can tell.
bool frameMessage(const nv::message& message, nv::bytes& out);

class MessageReader {
public:
    // Takes the channel's next chunk, and answers whether it completes a message.
    bool add(unsigned channelByte, const unsigned char* data, unsigned length);
    nv::message take(); // the completed one, as far as it makes sense

private:
    unsigned expected() const { return buffer[0] << 8 | buffer[1]; }

    nv::bytes buffer;
    bool taken = true; // whatever comes before the next beginning is dropped
};
