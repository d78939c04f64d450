#pragma once

#include "base/string.h"

// Only A to Z have a lower case here, whatever the locale: other bytes stay as they are.

inline char toLowerCase(char c) { return c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c; }

inline string toLowerCase(string text) {
    for (char& c : text) c = toLowerCase(c);
    return text;
}
