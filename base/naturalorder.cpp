#include "base/naturalorder.h"

#include <cstring>

static bool isDigit(char c) { return c >= '0' && c <= '9'; }

// Steps over the number. One that is too long counts as the largest.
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

    // Characters before numbers that stand at the same place compare as unsigned ones, all others as signed.
    // That is the same in ASCII.
    if (*atA >= 0 && *atB >= 0) return *atA < *atB;
    const char* digits = "0123456789";
    const unsigned number = a.find_first_of(digits);
    if (number == string::npos || number != b.find_first_of(digits)) return a < b;
    return static_cast<unsigned char>(*atA) < static_cast<unsigned char>(*atB);
}
