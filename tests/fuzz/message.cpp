#include "api/message/message.h"

#include <cstdint>

#include "base/check.h"
#include "tests/fuzz/quiet.h"

// Any bytes make a message; what it holds survives being written and read again.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    silenceLog();
    const nv::message message(data, size);
    message.dump(cout, "", 0);

    nv::bytes flat;
    if (message.flatten(flat)) {
        nv::message again;
        check(again.unflatten(flat.begin(), flat.size()));
        check(again.includes(message) && message.includes(again));
    }

    nv::message changed = message;
    changed.merge(nv::message(data, size / 2));
    changed.erase(0, 0x01);
    return 0;
}
