#include "base/log.h"

#include <cstdio>

#include "base/buffers.h"
#include "platform/system.h"

namespace {

// Writes control characters as \xNN. Texts come through xsputn and are escaped; the line feed of endl comes
// through sputc and is not.
class LogBuffer : public consolebuf {
public:
    using consolebuf::consolebuf;

    int xsputn(const char* from, int n) override {
        for (int i = 0; i < n; ++i) {
            const auto byte = static_cast<unsigned char>(from[i]);
            const bool isControl = byte < 0x20 || (byte >= 0x7F && byte < 0xA0);
            char shown[5] = {from[i]};
            const int length = isControl ? std::snprintf(shown, sizeof shown, "\\x%02x", byte) : 1;
            if (consolebuf::xsputn(shown, length) < length) return i;
        }
        return n;
    }
};

} // namespace

// Built before all other global objects, and destroyed after them. The buffers are never destroyed: an ending
// process may still write to the log.
[[gnu::init_priority(101)]] ostream cout(new LogBuffer(STD_OUTPUT_HANDLE));
[[gnu::init_priority(101)]] ostream cerr(new LogBuffer(STD_ERROR_HANDLE));
