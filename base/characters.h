#pragma once

#include "base/string.h"

// Characters, whatever the locale. Only A to Z have a lower case: other bytes stay as they are.

constexpr bool isDigit(char c) { return c >= '0' && c <= '9'; }

inline char toLowerCase(char c) { return c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c; }

inline string toLowerCase(string text) {
    for (char& c : text) c = toLowerCase(c);
    return text;
}

// For texts from outside that other programs are to show: a line end or an escape could deceive them.
inline string replaceControls(string text, char substitute) {
    for (char& c : text)
        if (static_cast<unsigned char>(c) < ' ' || c == '\x7F') c = substitute;
    return text;
}
