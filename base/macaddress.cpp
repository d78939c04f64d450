/*
 * Reads the text once from left to right and converts one group at a time into a local array,
 * which is copied out at the end. Before each group it looks ahead at the digits that follow.
 */
#include "base/macaddress.h"

#include <algorithm>
#include <charconv>

// Where bytes stand without anything between them, each has two digits.
static bool lacksDigit(std::string_view text) {
    // When only digits remain the search returns npos, so min turns it into their count: "0011223"
    // gives 7, which is odd, and is refused.
    const auto run = std::min(text.find_first_not_of("0123456789abcdefABCDEF"), text.size());
    return run > 2 && run % 2;
}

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
            // The count is checked before from_chars writes to bytes[count], so a seventh group
            // can't write past the array.
            if (count == macSize || lacksDigit({at, end})) return false;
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
