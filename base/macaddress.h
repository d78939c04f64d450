#pragma once

#include "base/string.h"
#include "base/vector.h"

constexpr unsigned macSize = 6;

// Reads a network card's address as people type it: groups of one or two digits with ":", "-" or nothing
// between them. Exact: 6 bytes, or none for the zero address; otherwise the beginning of an address will do.
// Writes only when the whole text is right.
bool string2mac(std::string_view text, vector<unsigned char>* address, bool exact);
