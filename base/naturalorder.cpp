#include "base/naturalorder.h"

#include <cstdlib>
#include <cstring>

bool less(const string& a, const string& b) {
    const char* digits = "0123456789";
    const unsigned number = a.find_first_of(digits);
    if (number == string::npos || number != b.find_first_of(digits)) return a < b;

    const int beforeNumber = std::strncmp(a.c_str(), b.c_str(), number);
    if (beforeNumber != 0) return beforeNumber < 0;
    char *restOfA, *restOfB;
    const unsigned long numberInA = std::strtoul(a.c_str() + number, &restOfA, 10);
    const unsigned long numberInB = std::strtoul(b.c_str() + number, &restOfB, 10);
    if (numberInA != numberInB) return numberInA < numberInB;
    return std::strcmp(restOfA, restOfB) < 0;
}
