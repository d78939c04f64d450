#pragma once

#include <string>

#include "base/stream.h"

// Keeps what a stream writes.
struct TextBuffer : streambuf {
    int overflow(int byte) override {
        text += char(byte);
        return byte;
    }

    std::string text;
};
