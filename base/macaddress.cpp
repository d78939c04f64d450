#include "base/macaddress.h"

#include <algorithm>
#include <charconv>

bool string2mac(std::string_view text, vector<unsigned char>* address, bool exact) {
    unsigned char bytes[macSize];
    unsigned count = 0;
    bool behindGroup = false;
    for (const char *at = text.begin(), *end = text.end(); at != end;) {
        if (*at == ' ') {
            ++at;
        } else if (behindGroup && (*at == ':' || *at == '-')) {
            behindGroup = false;
            ++at;
        } else {
            if (count == macSize) return false;
            const auto [stop, error] = std::from_chars(at, std::min(at + 2, end), bytes[count], 16);
            if (error != std::errc()) return false;
            at = stop;
            ++count;
            behindGroup = true;
        }
    }
    if (exact && count != 0 && count != macSize) return false;
    if (exact && count == 0)
        *address = vector<unsigned char>(macSize, 0);
    else
        address->assign(bytes, bytes + count);
    return true;
}
