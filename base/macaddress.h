#pragma once

#include "base/string.h"
#include "base/vector.h"

constexpr unsigned macSize = 6;

// Reads a network card's address as people type it: groups of one or two hexadecimal digits with ":", "-" or
// nothing between them. With `exact` the text must give all 6 bytes, or none, which means the zero address;
// without it the beginning of an address will do. Changes `address` only when the whole text is valid.
bool string2mac(std::string_view text, vector<unsigned char>* address, bool exact);
