#include "base/naturalorder.h"

#include "base/characters.h"

#include <cstring>

// Reads the number and moves `text` past it. A number too large for 64 bits counts as the largest.
static unsigned long long takeNumber(const char*& text) {
    constexpr unsigned long long largest = ~0ull;
    unsigned long long number = 0;
    for (; isDigit(*text); ++text) number = number < largest / 10 ? number * 10 + (*text - '0') : largest;
    return number;
}

bool less(const string& a, const string& b) {
    const char *atA = a.c_str(), *atB = b.c_str();
    while (*atA == *atB && *atA && !isDigit(*atA)) ++atA, ++atB;
    if (isDigit(*atA) && isDigit(*atB)) {
        const unsigned long long numberInA = takeNumber(atA), numberInB = takeNumber(atB);
        return numberInA != numberInB ? numberInA < numberInB : std::strcmp(atA, atB) < 0;
    }

    // When the first numbers of both texts start at the same index, the characters before them compare as
    // unsigned bytes; otherwise characters compare as signed. For ASCII that makes no difference.
    if (*atA >= 0 && *atB >= 0) return *atA < *atB;
    const char* digits = "0123456789";
    const unsigned number = a.find_first_of(digits);
    if (number == string::npos || number != b.find_first_of(digits)) return a < b;
    return static_cast<unsigned char>(*atA) < static_cast<unsigned char>(*atB);
}

// The prefix is the start of the text, with one digit put before its first number: that number's count of
// digits, without leading zeros. So a shorter number sorts before a longer number.
SortPrefix naturalPrefix(const string& text) {
    constexpr unsigned size = 16, mostDigits = 8;
    unsigned char bytes[size] = {};
    unsigned length = 0;
    const char* at = text.c_str();
    for (; *at && !isDigit(*at) && length < size; ++at) {
        if (*at < 0) return {}; // not ASCII: signed or unsigned order depends on the other text
        bytes[length++] = *at;
    }
    if (*at && length < size) {
        while (*at == '0') ++at;
        unsigned digits = 0;
        while (isDigit(at[digits]) && digits <= mostDigits) ++digits;
        bytes[length++] = '0' + digits;
        while (*at && length < size) bytes[length++] = digits > mostDigits ? 0xFF : *at++;
    }

    SortPrefix prefix;
    for (unsigned i = 0; i < size / 2; ++i) {
        prefix.high = prefix.high << 8 | bytes[i];
        prefix.low = prefix.low << 8 | bytes[size / 2 + i];
    }
    return prefix;
}
