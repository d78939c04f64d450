#include "base/log.h"

#include <cstdio>

#include "base/buffers.h"
#include "platform/system.h"

namespace {

// Texts come through xsputn; the line feed of endl doesn't.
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

// Built before all other global objects, and destroyed after them. The buffers are never destroyed: the last
// words of a dying process may come late.
[[gnu::init_priority(101)]] ostream cout(new LogBuffer(STD_OUTPUT_HANDLE));
[[gnu::init_priority(101)]] ostream cerr(new LogBuffer(STD_ERROR_HANDLE));
